#pragma once

#include <vector>

#include "foundation/singleton.h"
#include "platform/core/delegate.h"

namespace Tessar {

namespace Network {
struct ProtoWrapper;
}
namespace Proto {
struct AdsDailyAwardPo;
}

// The diamonds that the server pays for watched videos, a few times a day.
class AdsCtrl : public Singleton<AdsCtrl> {
public:
    using Listener = platform::Delegate<void(const Proto::AdsDailyAwardPo&)>;

    void TosDailyAwardData(); // how many were paid today, and when
    void TocDailyAwardData(const Network::ProtoWrapper& wrapper);
    void TosGetDailyAward(); // a video has been watched
    void TocGetDailyAward(const Network::ProtoWrapper& wrapper);

    // Listeners hear what the server answers to the first request, or to the second.
    void AddGetDailyAwardDateAction(Listener listener) { GetDailyAwardDataAction.push_back(std::move(listener)); }
    void RemoveGetDailyAwardDateAction(const Listener& listener) { std::erase(GetDailyAwardDataAction, listener); }
    void AddGetDailyAwardAction(Listener listener) { GetDailyAwardAction.push_back(std::move(listener)); }
    void RemoveGetDailyAwardAction(const Listener& listener) { std::erase(GetDailyAwardAction, listener); }

private:
    std::vector<Listener> GetDailyAwardDataAction, GetDailyAwardAction;
};

} // namespace Tessar
