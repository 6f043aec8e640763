#include "net/server_time.h"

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

} // namespace Tessar
