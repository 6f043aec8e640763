/*
 * Copies mail and award records out of the network buffer into plain values. ToMailVo hands a
 * mail's award to ToAwardVo, which keeps stacks whole there and splits them only when asked.
 */
#include "services/mail_proto_converter.h"

#include <algorithm>

#include "foundation/debugger.h"
#include "net/proto/mail_generated.h"
#include "net/proto_read.h"

namespace Tessar {

namespace {

constexpr int MostPieces = 1000; // of one item: nobody looks at more entries

} // namespace

MailVo MailProtoConverter::ToMailVo(const Proto::MailPo& mailPo) {
    MailVo mail;
    mail.mailId = mailPo.mailId();
    mail.status = mailPo.status();
    mail.subject = ToText(mailPo.subject());
    mail.content = ToText(mailPo.content());
    mail.type = mailPo.type();
    mail.createTime = mailPo.createTime();
    mail.expireTime = mailPo.expireTime();
    // Without an award record the mail keeps its default, empty award.
    if (mailPo.award()) mail.award = ToAwardVo(*mailPo.award(), false);
    return mail;
}

CommonAwardVo MailProtoConverter::ToAwardVo(const Proto::AwardPo& awardPo, bool splitAward) {
    CommonAwardVo award{awardPo.gold(), awardPo.diamond(), awardPo.tzCoin(), awardPo.yzCoin(), {}};
    for (auto* item : Each(awardPo.items())) {
        if (splitAward) {
            // A count of 3 gives three entries of one piece, 5000 gives 1000. A negative count
            // becomes 0, as insert would otherwise take it for a huge unsigned number.
            int pieces = std::clamp(item->itemNum(), 0, MostPieces);
            award.items.insert(award.items.end(), pieces, {item->itemId(), 1, item->isNew()});
        } else {
            award.items.push_back({item->itemId(), item->itemNum(), item->isNew()});
        }
    }
    return award;
}

} // namespace Tessar
