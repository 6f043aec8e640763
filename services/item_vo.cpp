/*
 * Makes, copies and compares items. Init gives an item the one extra record that its kind needs,
 * and the other methods rely on config and that record, each of which may be null.
 */
#include "services/item_vo.h"

#include "app/data/data_loader.h"
#include "app/data/item_tables.h"
#include "foundation/random_mananger.h"
#include "services/item_helper.h"

namespace Tessar {

namespace {

int Compare(int a, int b) { return a < b ? -1 : a > b ? 1 : 0; }

} // namespace

// The row must not be null. oid and cellId are left alone, so a fresh item stays unregistered with
// oid 0.
void ItemVo::Init(std::shared_ptr<const ItemCo> row) {
    config = std::move(row);
    itemId = config->id;
    itemNum = 1;
    switch (config->gType) {
    case ItemType::Part: part = std::make_shared<PartVo>(); break;
    case ItemType::Weapon:
        weapon = std::make_shared<WeaponVo>();
        weapon->parts.resize(static_cast<size_t>(ItemHelper::GetWeaponHole(config->quality)));
        break;
    case ItemType::Key:
        key = std::make_shared<KeyVo>();
        // The affix is drawn at random from those that the key's row allows. Without a row or
        // choices it stays 0.
        if (auto table = DataLoader::Instance().GetKey(itemId); table && !table->relateAffix.empty())
            key->affixId = RandomMananger::Instance().Select(table->relateAffix);
        break;
    }
}

std::shared_ptr<ItemVo> ItemVo::Clone() const {
    // The plain copy still shares the records, so each is replaced by its own copy; otherwise
    // experience given to the clone would show on the original. The oid is copied too.
    auto clone = std::make_shared<ItemVo>(*this);
    if (part) clone->part = std::make_shared<PartVo>(*part);
    if (weapon) clone->weapon = std::make_shared<WeaponVo>(*weapon);
    if (key) clone->key = std::make_shared<KeyVo>(*key);
    return clone;
}

int ItemVo::GetItemComposeExp() const {
    // Kind 0 matches no ItemType, so an item without a row yields 0 here, and SetItemComposeExp
    // does nothing to it.
    int kind = config ? config->gType : 0;
    if (kind == ItemType::Weapon && weapon) return weapon->composeExp;
    if (kind == ItemType::Part && part) return part->exp;
    return 0;
}

void ItemVo::SetItemComposeExp(int exp) {
    int kind = config ? config->gType : 0;
    if (kind == ItemType::Weapon && weapon) weapon->composeExp = exp;
    if (kind == ItemType::Part && part) part->exp = exp;
}

int ItemVo::CompareTo(const ItemVo& other) const {
    // Quality 2 with id 50 comes before quality 3 with id 10. Why rowless items break sorting:
    // take ids 1, 2 and 3 with quality 3, no row and quality 1. By id 1 precedes 2 and 2 precedes
    // 3, yet by quality 3 precedes 1.
    int byQuality = config && other.config ? Compare(config->quality, other.config->quality) : 0;
    return byQuality ? byQuality : Compare(itemId, other.itemId);
}

} // namespace Tessar
