#pragma once

#include "app/holds.h"
#include "units/player_trigger.h"

namespace Tessar {

class FollowTarget;

namespace OpenCity {

// The door of a safe house. It opens for whoever waits before it, and takes him inside.
class CityDoor : public PlayerTrigger {
public:
    static void Place(platform::Ref<platform::Transform> building, platform::Vector3 portalPoint);

    void OnPlayerEnter() override;
    void OnPlayerExit() override;
    void OnFrame() override;
    void OnDestroy() override;
    // Told by its animation: the hero has to be carried, he is inside.
    void AnimationTrigger();
    void AnimationEnd();
    FIELDS_OF(CityDoor, PlayerTrigger)
    METHODS(CityDoor, AnimationTrigger, AnimationEnd)

private:
    void LetGo();
    Hold controls_{Holds::controls};     // since it opened
    platform::Ref<FollowTarget> follow_; // on the hero, while he is carried
    float waited_ = 0;                   // seconds that he has stood here
    bool waits_ = false;
};

} // namespace OpenCity
} // namespace Tessar
