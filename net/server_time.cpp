/*
 * Runs the server's clock on real time: a login stores its time beside the local one, and later
 * readings add what has passed.
 */
#include "net/server_time.h"

#include <algorithm>

#include "platform/core/time.h"

namespace Tessar {

namespace {

int64_t RealMilliseconds() { return static_cast<int64_t>(platform::time::Real() * 1000.0f); }

} // namespace

void ServerTime::SetLoginServerTime(int64_t serverTime) {
    loginServerTime = serverTime;
    realClientTime = RealMilliseconds();
}

int64_t ServerTime::GetServerTime() { return RealMilliseconds() + loginServerTime - realClientTime; }

int ServerTime::SecondsUntil(int64_t time) {
    // Rounds up: 1 or 1000 milliseconds left give 1 second, 1001 give 2.
    return static_cast<int>((std::max<int64_t>(time - GetServerTime(), 0) + 999) / 1000);
}

int ServerTime::SecondsLeft(int pause, int64_t since) {
    return SecondsUntil(std::min(since, GetServerTime()) + pause * int64_t(1000)); // the server's clock may be ahead
}

} // namespace Tessar
