/*
 * Tells whether a collider belongs to the hero, and whether he carries his tag at the moment.
 */
#include "units/game_util.h"

#include "app/game_context.h"
#include "foundation/game_const.h"
#include "platform/physics/collider.h"
#include "units/player.h"

namespace Tessar {

bool GameUtil::CheckPlayer(platform::Ref<platform::Collider> other, bool checkTag) {
    if (checkTag) return other->gameObject()->tag() == GameTag::Player;
    auto hero = GameContext::hero ? GameContext::hero->transform() : nullptr;
    // Without a hero the answer is false, as it is for a collider two levels below him.
    return hero && (other->transform() == hero || other->transform()->parent() == hero);
}

bool GameUtil::CheckPlayerTag() {
    return GameContext::hero && GameContext::hero->gameObject() &&
           GameContext::hero->gameObject()->tag() == GameTag::Player;
}

} // namespace Tessar
