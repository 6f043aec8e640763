#pragma once

#include <cstdint>
#include <string>

#include "services/common_award_vo.h"

namespace Tessar {

namespace Proto {
enum class MailStatusPo : int8_t;
} // namespace Proto

// Times are Unix milliseconds.
struct MailVo {
    int64_t mailId = 0;
    Proto::MailStatusPo status = {};
    std::string subject;
    std::string content;
    int type = 0; // so far nothing reads it,
    int64_t createTime = 0;
    int64_t expireTime = 0; // nor this
    CommonAwardVo award;    // empty when there is nothing to take
};

} // namespace Tessar
