#pragma once

#include <cstdint>
#include <vector>

#include "foundation/singleton.h"
#include "platform/core/delegate.h"

namespace Tessar {

namespace Network {
struct ProtoWrapper;
}

// The mail box on the server. Each request (Tos) changes nothing by itself; its answer (Toc) brings purse, pack and the
// mail panel up to date, or tells why not.
class MailCtrl : public Singleton<MailCtrl> {
public:
    using Answer = const Network::ProtoWrapper&;
    using RewardMailListener = platform::Delegate<void(bool any)>;

    void TosGetMail();                          // shows the mails; not before the tutorial is done
    void ForgetRequests() { _opening = false; } // their connection is gone, or the place
    void TosCheckContainRewardMail();           // tells the listeners whether any mail still holds something
    void RegisterCheckRewardMailState(RewardMailListener listener) { _listeners.push_back(std::move(listener)); }
    void UnRegisterCheckRewardMailState(const RewardMailListener& listener) { std::erase(_listeners, listener); }

    void TosGetMailAttachments(int64_t mailId);
    void TosOneKeyGet(); // what all mails hold
    void TosDeleteMail(int64_t mailId);
    void TosOneKeyDelete(); // all that hold nothing any more

    void TocGetMail(Answer wrapper);
    void TocGetMailAttachments(Answer wrapper);
    void TocOneKeyGet(Answer wrapper);
    void TocDeleteMail(Answer wrapper);
    void TocOneKeyDelete(Answer wrapper);

private:
    std::vector<RewardMailListener> _listeners;
    bool _opening = false; // the player waits for the panel
};

} // namespace Tessar
