#pragma once

#include <set>

#include "platform/core/math.h"

namespace Tessar {

// The hands of those who play by themselves: scripts, tests and tools. Keys go the way of a person's.
class Hands {
public:
    // Their places on the keyboard.
    static constexpr int KeyA = 4, KeyD = 7, KeyE = 8, KeyQ = 20, KeyS = 22, KeyW = 26, KeySpace = 44;

    static void Press(int key, bool down);
    void Hold(const std::set<int>& keys); // just these, of those that they have pressed

    // The keys that lead a way over the ground, in one of eight directions.
    static std::set<int> KeysOf(platform::Vector3 way);

private:
    std::set<int> held_;
};

} // namespace Tessar
