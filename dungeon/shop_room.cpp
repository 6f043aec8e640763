/*
 * Stocks the shop and sells its goods to the hero. Generate draws up to three items from a source
 * that depends on the kind of run and sets one on each table found in the room's template. A table
 * shows its item and price, makes its offer through the room when the hero steps up, and empties
 * itself once he has paid. The tables share the room's nearTable, which tells whose offer stands
 * when he passes from one to the next.
 */
#include "dungeon/shop_room.h"

#include "app/audio_manager.h"
#include "app/data/data_loader.h"
#include "app/data/difficulty_helper.h"
#include "app/data/difficulty_tables.h"
#include "app/data/drop_tables.h"
#include "app/data/item_tables.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "app/scene_helper.h"
#include "combat/effects/affix_helper.h"
#include "combat/weapons/weapon_base.h"
#include "combat/weapons/weapon_ctrl.h"
#include "dungeon/drop_manager.h"
#include "dungeon/dungeon.h"
#include "foundation/debugger.h"
#include "foundation/math_utils.h"
#include "foundation/random_mananger.h"
#include "platform/animation/animator.h"
#include "platform/core/random.h"
#include "platform/render/world_text.h"
#include "services/item_helper.h"
#include "services/item_vo.h"
#include "services/package_mgr.h"
#include "ui/item_text.h"
#include "ui/tip_helper.h"
#include "ui/ui_main.h"
#include "units/player.h"

namespace Tessar {
namespace {

constexpr int Tables = 3;
constexpr int MedicineBox = 3003; // in a training one table has it

// Some of the items, or all when there are too few.
template <class Items> Items Some(const Items& items) {
    // Without a result from the draw the whole list is returned, so callers may get fewer than
    // three items and must go by size().
    auto drawn = RandomMananger::Instance().RandomSelectIndex(Tables, static_cast<int>(items.size()));
    if (!drawn) return items;
    Items some;
    for (int index : *drawn) some.push_back(items[index]);
    return some;
}

} // namespace

// ---- what is sold

void ShopRoom::Generate() {
    EventRoom::Generate();
    if (!ElementGo) return;
    if (auto trader = ElementGo->transform()->Find("orobot"))
        _traderAnimator = trader->gameObject()->GetComponent<platform::Animator>();
    // A completed room keeps its trader but gets no tables, so _tables stays empty.
    if (complete) return;

    // One table is picked for the medicine box; -1 then cancels it outside training, or when the
    // draw already holds one. The box replaces that table's item and adds none: with two items and
    // `special` at 2, no table gets it.
    int special = platform::random::Range(0, Tables);
    auto items = DrawItems();
    if (!SceneHelper::IsTraining() || std::ranges::any_of(items, [](auto& item) { return item->id == MedicineBox; }))
        special = -1;
    for (size_t i = 0; i < items.size(); ++i) {
        // Table names count from 1, so item 0 goes to table_1. An item whose table is missing from
        // the template is left out.
        auto place = ElementGo->transform()->Find("shelves/table_" + std::to_string(i + 1));
        if (!place) continue;
        auto table = place->gameObject()->AddComponent<ShopTable>();
        table->Room = this;
        table->InitItem(static_cast<int>(i) == special ? DataLoader::Instance().GetItem(MedicineBox) : items[i]);
        _tables.push_back(table);
    }
}

// Outside training the city's levels decide. In training the level's drop group goes before the
// general trader list, and both of these leave out what HeroWeapons names; the city's goods are
// not filtered.
ShopRoom::Items ShopRoom::DrawItems() const {
    if (!SceneHelper::IsTraining()) return DrawCityItems();
    if (DifficultyHelper::GetCurLevelDifficultyCo()) return DrawLevelItems();
    Items items = DataLoader::Instance().GetTraderItems();
    auto own = DropManager::HeroWeapons();
    std::erase_if(items, [&](auto& item) { return std::ranges::find(own, item->id) != own.end(); });
    return Some(items);
}

// Uses the difficulty row without a check, so call it only when there is one, as DrawItems does.
ShopRoom::Items ShopRoom::DrawLevelItems() const {
    int groupId = DifficultyHelper::GetCurLevelDifficultyCo()->weaponDropGroupID;
    auto group = DataLoader::Instance().GetDropGroup(groupId);
    if (!group) {
        utils::Debugger::LogError("未配置掉落组{0}", groupId);
        return {};
    }
    auto goods = DropItemConfig::ParseList(group->goods);
    auto own = DropManager::HeroWeapons();
    std::erase_if(goods, [&](auto& entry) { return std::ranges::find(own, entry.itemId) != own.end(); });
    Items items;
    // A weighted draw without replacement: each drawn entry is erased, so it can't be drawn again.
    // An entry whose id has no item row is used up without filling a table, and the result may
    // then be shorter than three.
    while (items.size() < Tables && !goods.empty()) {
        int drawn = RandomMananger::Instance().RandomWeights(goods, [](auto& entry) { return entry.itemWeight; });
        if (drawn < 0) break;
        if (auto item = DataLoader::Instance().GetItem(goods[drawn].itemId)) items.push_back(item);
        goods.erase(goods.begin() + drawn);
    }
    return items;
}

ShopRoom::Items ShopRoom::DrawCityItems() const {
    auto city = DifficultyHelper::GetCurCityLevelDifficultyCo();
    if (!city || city->vendorDropLevels.size() < 2) return {};
    int first = city->vendorDropLevels[0], last = city->vendorDropLevels[1];
    Items items = DataLoader::Instance().GetCityTraderItems(first, last);
    // Too few goods are logged but still sold: Some passes them all on, and the tables left over
    // are not set up.
    if (items.size() < Tables) utils::Debugger::LogError("可售出的等级{0}-{1}的物品数量小于3", first, last);
    return Some(items);
}

void ShopRoom::PlaySuccessAnim() {
    if (_traderAnimator) _traderAnimator->SetTrigger("BuySuccess");
}

bool ShopRoom::IsSoldOut() const {
    return std::ranges::all_of(_tables, [](auto& table) { return table->IsEmpty(); });
}

// ---- a table

void ShopTable::OnCreate() {
    _itemPos = transform()->Find("ItemPos");
    if (auto price = transform()->Find("Price")) _priceText = price->gameObject()->GetComponent<platform::WorldText>();
}

// _price keeps its old value, but it is not used while _item is null.
void ShopTable::Clear() {
    if (_itemObj) _itemObj->Destroy();
    if (_priceText) _priceText->text.clear();
    _item = nullptr;
}

void ShopTable::InitItem(std::shared_ptr<const ItemCo> itemCo) {
    Clear();
    if (!itemCo) return;
    _item = std::make_shared<ItemVo>();
    _item->Init(itemCo);
    auto place = _itemPos ? _itemPos : transform();
    // Without a prefab just the model is lacking. _item and _price are set all the same, so the
    // thing can still be bought.
    if (itemCo->prefab.empty()) utils::Debugger::LogError("Item {0} 未配置prefab", itemCo->id);
    else _itemObj = ResourceManager::Instance().Instantiate("Prefabs/" + itemCo->prefab, place);
    if (_itemObj) {
        _itemObj->transform()->SetLocalPosition(platform::Vector3(0));
        if (auto weapon = _itemObj->GetComponent<WeaponBase>()) {
            // On the table the weapon is there to be looked at, so its component is switched off.
            weapon->SetEnabled(false);
            weapon->ShowGradeEffect(true);
        }
    }
    _price = PriceOf(*itemCo);
    if (_priceText) _priceText->text = fmt::format("${}", _price);
}

int ShopTable::PriceOf(const ItemCo& itemCo) const {
    using Battle::Affix::AffixHelper;
    int percent = AffixHelper::GetFeatureIntValue(Dungeon::CurrentAffixes(), AffixFeatureType::ShopPrice);
    // The floor of -100 keeps a price from turning negative. A buyPrice of 80 at -25 percent gives
    // 80 - 20 = 60; at -130 it is free, not -24.
    percent = std::max(-100, percent);
    auto price = static_cast<float>(itemCo.buyPrice);
    return MathUtils::RoundToInt(price + price * static_cast<float>(percent) * 0.01f);
}

void ShopTable::OnPlayerEnter() {
    if (!_item || !Room) return;
    if (auto sounds = AudioManager::Instance().GetAudioCfg<AudioConfigEnv>(AudioType::EnvCfg))
        AudioManager::Instance().PlaySE(sounds->ShopTableInfo, false);
    Room->nearTable = this;
    TipHelper::ShowTip(ItemText::Short(*_item->config, GameContext::hero->WeaponCtrl->ItemAt(0).get()),
                       {1, 1, 1, 1}); // its model alone tells little
    Room->Offer(HandleType::ShopMan, {this, &ShopTable::BuyItem}, _price);
}

void ShopTable::OnPlayerExit() {
    // The next table's enter may come before this one's exit. Taking back here without the test
    // would remove the offer the next table has just made.
    if (!Room || Room->nearTable != this) return; // he stands at the next one already
    Room->nearTable = nullptr;
    Room->TakeBack();
}

void ShopTable::BuyItem() {
    if (!_item) return;
    bool needsRoom = _item->config->gType != ItemType::Drug;
    // Space is checked before payment, so a full package costs no gold. Drugs skip the check.
    if (needsRoom && PackageMgr::Instance().PackageFull()) return EventRoom::Complain("背包已满");
    if (!EventRoom::Pay(_price)) return;
    // InitItem(nullptr) drops the table's own pointer, so this copy keeps the item alive until it
    // is handed over. The table must be empty before IsSoldOut is asked, or the last sale would
    // not count.
    auto bought = _item;
    InitItem(nullptr);
    if (Room && Room->IsSoldOut()) Room->Given();
    ItemHelper::GetItem(bought);
    if (!Room) return;
    Room->PlaySuccessAnim();
    Room->TakeBack();
}

} // namespace Tessar

RECORD(Tessar::ShopTable)
