#pragma once

#include <vector>

#include "foundation/singleton.h"
#include "platform/core/delegate.h"

namespace Tessar {

namespace Network {
struct ProtoWrapper;
}

// The mail box on the server.
class MailCtrl : public Singleton<MailCtrl> {
public:
    using RewardMailListener = platform::Delegate<void(bool any)>;

    void TosGetMail();                 // shows the mails; not before the tutorial is done
    void TosCheckContainRewardMail();  // tells the listeners whether any mail still holds something
    void RegisterCheckRewardMailState(RewardMailListener listener) { _listeners.push_back(std::move(listener)); }
    void UnRegisterCheckRewardMailState(const RewardMailListener& listener) { std::erase(_listeners, listener); }

private:
    void TocGetMail(const Network::ProtoWrapper& wrapper);
    void TocCheckContainRewardMail(const Network::ProtoWrapper& wrapper);

    std::vector<RewardMailListener> _listeners;
};

} // namespace Tessar
