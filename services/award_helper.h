#pragma once

#include <memory>
#include <vector>

#include "services/common_award_vo.h"

namespace Tessar {

struct ItemVo;

// Lists of what was won, with the currencies as items.
struct AwardHelper {
    static std::vector<CommonAwardItemVo> ToFullList(const CommonAwardVo& awardVo);         // items first
    static std::vector<std::shared_ptr<ItemVo>> AwardToItems(const CommonAwardVo& awardVo); // currencies first
};

} // namespace Tessar
