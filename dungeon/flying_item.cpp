/*
 * Brings a dropped item to the hero. Start readies the object for a drop, DoUpdate lets it rest
 * and then moves it frame by frame, and OnTouchTarget ends the flight and reports it.
 */
#include "dungeon/flying_item.h"

#include <algorithm>

#include "app/game_context.h"
#include "platform/core/time.h"
#include "units/player.h"

namespace Tessar {

void FlyingItem::Start(int num, platform::Vector3 pos) {
    itemNum = num;
    // The object is reused, so traces of its last drop must go. Whoever wants manualControl or
    // effectItem has to set it after Start.
    awakeDelay = 0;
    delayOver = manualControl = effectItem = false;
    BIsAwake = true;
    target = GameContext::hero ? GameContext::hero->transform() : nullptr;
    transform()->SetPosition(pos);
    gameObject()->SetActive(true);
}

void FlyingItem::DoUpdate() {
    constexpr float Rest = 1, Reach = 5, Touch = 0.2f;
    if (manualControl) return;
    if (!delayOver) {
        awakeDelay += platform::time::Delta();
        delayOver = effectItem || awakeDelay >= Rest;
        if (!delayOver) return;
    }
    if (!target) return;
    float distance = platform::Distance(transform()->position(), target->position());
    // Checked each frame: at 4.9 units it flies, and at 5 or more it stops again until he is near.
    if (distance >= Reach && !effectItem) return;
    if (distance <= Touch) return OnTouchTarget();
    transform()->LookAt(target->position());
    // Not beyond him: in long frames it would fly to and fro.
    transform()->Translate({0, 0, std::min(distance, flySpeed * platform::time::Delta())});
}

void FlyingItem::OnTouchTarget() {
    // Put out of play before the callback, which may therefore start it again.
    BIsAwake = false;
    gameObject()->SetActive(false);
    if (auto action = touchCallback) action(this);
}

} // namespace Tessar
