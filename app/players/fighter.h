#pragma once

#include <map>
#include <set>
#include <vector>

#include "platform/core/math.h"
#include "platform/core/ref.h"

namespace Tessar {

class Enemy;

// Fights like a fair player: he sees shots, blasts and charges coming, a fifth of a second late, steps or rolls out of
// their way, keeps in range and takes the energy that lies about.
class Fighter {
public:
    std::set<int> Keys();                            // to hold in the next frame; ask before each one of the fight
    static std::vector<platform::Ref<Enemy>> Foes(); // in a street that is closed, only those who fight there

private:
    // What he sees coming.
    struct Danger {
        platform::Vector3 at, velocity{0};
        float radius;
        platform::Vector3 until{0}; // the other end of a beam, seen from `at`
        float DistanceTo(platform::Vector3 place, float seconds) const;
    };

    void Look();
    void Decide();
    float CostOf(platform::Vector3 at, platform::Vector3 way) const;
    float Wish(platform::Vector3 place) const;
    static float Range();
    bool TakesOtherWeapon(); // a blade on his back while he has no energy, and later the gun again
    bool LetsGo();           // what charges shoots when fire is let go

    bool rolls_ = false;                              // out of danger
    std::map<const void*, platform::Vector3> places_; // a frame ago
    std::vector<std::vector<Danger>> memory_;         // he acts on the oldest
    platform::Vector3 way_{0};
    int untilSwitch_ = 0;   // frames before he may take another again
    int charged_ = 0;       // frames that he has held fire
    int sinceDecision_ = 0; // frames until he thinks again
};

} // namespace Tessar
