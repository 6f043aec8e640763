#pragma once

#include <cstdint>

namespace Tessar {

// The server's clock: what it said at game login plus the real time since then. Milliseconds.
struct ServerTime {
    static void SetLoginServerTime(int64_t serverTime);
    static int64_t GetServerTime();
    static int SecondsUntil(int64_t time);              // begun ones count; 0 once it has come
    static int SecondsLeft(int pause, int64_t since);   // of a pause of so many seconds
    static bool Exist() { return loginServerTime > 0; } // a game login has told the time

    static inline int64_t loginServerTime = 0;
    static inline int64_t realClientTime = 0; // real time since the game's start, at that moment
};

} // namespace Tessar
