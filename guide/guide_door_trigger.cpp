/*
 * Plays the given animation state on a door when the hero enters or leaves the trigger, and does
 * nothing when the door or its animator can't be found.
 */
#include "guide/guide_door_trigger.h"

#include "app/game_context.h"
#include "app/scene_main.h"
#include "foundation/game_const.h"
#include "guide/guide_city_scene.h"
#include "platform/animation/animator.h"
#include "platform/physics/collider.h"

namespace Tessar {

void GuideDoorTrigger::Play(platform::Ref<platform::Collider> other, const char* state) {
    if (other->gameObject()->tag() != GameTag::Player) return;
    auto& stage = SceneMain::Instance().GuideCityScene;
    auto root = stage ? stage->transform() : nullptr;
    // In the hall the door is sought below this object's grandparent, even if a stage still
    // exists.
    if (GameContext::curScene == SceneType::Hall)
        root = transform()->parent() ? transform()->parent()->parent() : nullptr;
    auto door = root ? root->Find(doorPath.empty() ? "homeDoor" : doorPath) : nullptr;
    auto animator = door ? door->gameObject()->GetComponent<platform::Animator>() : nullptr;
    if (animator) animator->Play(state);
}

} // namespace Tessar

RECORD(Tessar::GuideDoorTrigger)
