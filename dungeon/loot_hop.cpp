/*
 * Moves a coin's look around its parent without touching the parent. OnEnable draws a new
 * direction for each drop, and OnFrame works out the place from the elapsed time.
 */
#include "dungeon/loot_hop.h"

#include <algorithm>
#include <cmath>

#include "platform/core/random.h"
#include "platform/core/time.h"

namespace Tessar {

void LootHop::OnEnable() {
    _turn = platform::random::Range(0.0f, 360.0f);
    // With a reach of 0.9 it lands between 0.3 and 0.9 away.
    float angle = glm::radians(_turn), distance = platform::random::Range(reach / 3, reach);
    _aside = {std::cos(angle) * distance, 0, std::sin(angle) * distance};
    _time = 0;
    _apart = 1;
}

void LootHop::OnFrame() {
    constexpr float ClosingTime = 0.25f; // seconds
    auto coin = transform()->parent();
    if (!coin) return;
    if (_time == 0) _start = coin->position();
    float delta = platform::time::Delta();
    _time += delta;
    // Once the coin has left its start, the gap closes within a quarter second: a frame of 0.05
    // takes off 0.2.
    if (platform::Distance(coin->position(), _start) > 0.01f) _apart = std::max(0.0f, _apart - delta / ClosingTime);
    float way = std::clamp(_time / std::max(seconds, 0.01f), 0.0f, 1.0f);
    // The arc is 0 at both ends and highest halfway: 4 * 1.2 * 0.5 * 0.5 = 1.2, the full height.
    transform()->SetPosition(coin->position() + _aside * (way * _apart) +
                             platform::Vector3(0, 4 * height * way * (1 - way), 0));
    transform()->SetEulerAngles({0, _turn + _time * spin, 0});
}

} // namespace Tessar

RECORD(Tessar::LootHop)
