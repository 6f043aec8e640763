/*
 * Flattens an award into one list by turning its currency amounts into items with fixed ids. One
 * form keeps plain ids and amounts, the other builds full items from the game's tables.
 */
#include "services/award_helper.h"

#include "app/data/data_loader.h"
#include "services/item_vo.h"

namespace Tessar {

namespace {

std::vector<CommonAwardItemVo> Currencies(const CommonAwardVo& award) {
    std::vector<CommonAwardItemVo> list;
    // An amount of 0 or less gives no entry, so 100 gold and no diamonds make one entry. The order
    // here is the order in both lists.
    for (auto [id, amount] : {std::pair(CurrencyItem::Gold, award.gold),
                              {CurrencyItem::Diamond, award.diamond},
                              {CurrencyItem::TzCoin, award.tzCoin},
                              {CurrencyItem::YzCoin, award.yzCoin}})
        if (amount > 0) list.push_back({.itemId = id, .itemNum = amount});
    return list;
}

} // namespace

std::vector<CommonAwardItemVo> AwardHelper::ToFullList(const CommonAwardVo& awardVo) {
    auto list = awardVo.items;
    for (auto& currency : Currencies(awardVo)) list.push_back(currency);
    return list;
}

std::vector<std::shared_ptr<ItemVo>> AwardHelper::AwardToItems(const CommonAwardVo& awardVo) {
    auto all = Currencies(awardVo);
    all.insert(all.end(), awardVo.items.begin(), awardVo.items.end());
    std::vector<std::shared_ptr<ItemVo>> items;
    for (auto& award : all) {
        auto row = DataLoader::Instance().GetItem(award.itemId);
        // An id without a table row is dropped, so the result may be shorter than the award.
        if (!row) continue;
        auto& item = items.emplace_back(std::make_shared<ItemVo>());
        item->Init(row);
        item->itemNum = award.itemNum;
    }
    return items;
}

} // namespace Tessar
