/*
 * Turns a wish to hold certain keys, or to walk some way, into key events posted to the window.
 */
#include "app/players/hands.h"

#include "platform/window/window.h"

namespace Tessar {

using platform::Vector3;

void Hands::Press(int key, bool down) {
    using platform::window::Event;
    platform::window::Post({.kind = down ? Event::Kind::KeyDown : Event::Kind::KeyUp, .key = key});
}

void Hands::Hold(const std::set<int>& keys) {
    // Only changes are posted, so a key in both sets stays down without a new event.
    for (int key : held_)
        if (!keys.contains(key)) Press(key, false);
    for (int key : keys)
        if (!held_.contains(key)) Press(key, true);
    held_ = keys;
}

std::set<int> Hands::KeysOf(Vector3 way) {
    std::set<int> keys;
    way.y = 0;
    if (platform::Length(way) < 0.01f) return keys;
    way = platform::Normalize(way);
    // After (1, 0, 0.3) is normalized, z is 0.29 and only D is held; (1, 0, 1) gives 0.71 twice,
    // so D and W.
    constexpr float Slant = 0.38f; // sine of half the angle between two directions
    if (way.x > Slant) keys.insert(KeyD);
    if (way.x < -Slant) keys.insert(KeyA);
    if (way.z > Slant) keys.insert(KeyW);
    if (way.z < -Slant) keys.insert(KeyS);
    return keys;
}

} // namespace Tessar
