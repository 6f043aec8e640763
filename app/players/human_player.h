#pragma once
// Plays as a person does: by keys and by touching what is on the screen. He fights whoever comes, follows every hint of
// the tutorial, walks on to whatever waits for him there, in dungeons and in the city, and comes back when he has died.

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "app/players/fighter.h"
#include "app/players/hands.h"

namespace Tessar {

class HumanPlayer {
public:
    bool skips = false;    // every cutscene, as soon as he can
    bool careless = false; // closes every window at once, without having done what it is for
    int deaths = 0;

    explicit HumanPlayer(std::function<void()> frame) : frame_(std::move(frame)) {} // `frame` runs one of 1/30 s

    void Frame();                                                     // looks, acts, and one frame passes
    bool PlayUntil(const std::function<bool()>& done, float minutes); // false when they are over before
    void Step();                                                      // one frame passes, whatever he holds
    bool Fight();                         // whoever is near, in the next frame; false when there is nobody
    void WalkTo(platform::Vector3 place); // likewise a bit further on the way there
    void LetGo() { hands_.Hold({}); }

private:
    void GoOn();
    std::optional<platform::Vector3> Loot();
    bool Use();
    bool Touches(); // answers what lies over the game
    void TouchHint();
    void UsePack();

    bool Tap(const std::string& path); // false when there is nothing to tap
    void TapAt(platform::Vector2 place);
    void Drag(const std::string& from, const std::string& to);

    std::function<void()> frame_;
    Hands hands_;
    int frames_ = 0;
    int uses_ = 0;          // of what is offered where he stands
    bool packUsed_ = false; // since it was opened
    Fighter fighter_;
    int health_ = 0;                            // of all whom he fights, with their shields, a frame ago
    int lastHit_ = 0;                           // frame in which that changed
    std::optional<platform::Vector3> cityGoal_; // where he is going in the city
    std::vector<platform::Vector3> way_;        // that he is walking, from behind him to the goal
    int lookAgain_ = 0;                         // frame in which he looks for the way anew
    int lostUntil_ = 0;                         // frame up to which he strolls about, since he got stuck
    std::map<uint64_t, int> tried_;             // frames that he has walked towards a thing, by its id
    platform::Vector3 before_{0};               // where he stood a moment ago
};

} // namespace Tessar
