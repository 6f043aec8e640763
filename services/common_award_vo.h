#pragma once

#include <vector>

namespace Tessar {

// Items that stand for money.
struct CurrencyItem {
    static constexpr int Gold = 1, Diamond = 2, YzCoin = 3, TzCoin = 4;
};

struct CommonAwardItemVo {
    int itemId = 0; // Item row
    int itemNum = 0;
    bool isNew = false; // shown with a mark
};

// Something won, for display.
struct CommonAwardVo {
    int gold = 0;
    int diamond = 0;
    int tzCoin = 0; // challenge medals
    int yzCoin = 0; // brave medals
    std::vector<CommonAwardItemVo> items;
};

} // namespace Tessar
