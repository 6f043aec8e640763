#pragma once

#include "services/common_award_vo.h"
#include "services/mail_vo.h"

namespace Tessar {

namespace Proto {
struct AwardPo;
struct MailPo;
} // namespace Proto

struct MailProtoConverter {
    static MailVo ToMailVo(const Proto::MailPo& mailPo);
    // With `splitAward` each piece of an item is an entry of its own.
    static CommonAwardVo ToAwardVo(const Proto::AwardPo& awardPo, bool splitAward);
};

} // namespace Tessar
