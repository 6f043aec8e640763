/*
 * Turns items into FlatBuffers records for the network and back. Weapons and their parts nest both
 * ways: ToItemPo and ToWeaponPo call each other for mounted parts, and so do ToItemVo and
 * ReadWeapon when reading. Reading can fill an item that already exists, so whoever holds it sees
 * the change. Which kind an item has comes from its row in the item table, not from the records
 * that the message carries.
 */
#include "services/item_proto_converter.h"

#include <algorithm>

#include "app/data/data_loader.h"
#include "app/data/item_tables.h"
#include "foundation/debugger.h"
#include "net/proto/records_generated.h"
#include "net/proto_read.h"
#include "services/item_vo.h"

namespace Tessar {

using flatbuffers::FlatBufferBuilder;
using flatbuffers::Offset;
using utils::Debugger;

namespace {

constexpr int MostWeaponHoles = 100; // far more than any weapon has: a larger number is damage

// Parts already on the weapon are found by oid and refilled, others are made anew, and `mounted`
// keeps them alive while the slots are cleared. A part that the message leaves out drops off the
// weapon.
void ReadWeapon(const Proto::WeaponPo& weaponPo, WeaponVo& weapon) {
    std::vector<std::shared_ptr<ItemVo>> mounted;
    for (auto* partPo : Each(weaponPo.parts())) {
        auto known = std::ranges::find_if(weapon.parts, [&](auto& part) { return part && part->oid == partPo->oid(); });
        auto part = known == weapon.parts.end() ? std::make_shared<ItemVo>() : *known;
        ItemProtoConverter::ToItemVo(*partPo, *part);
        mounted.push_back(std::move(part));
    }
    // The number of slots comes from the message, so -1 gives none and 500 gives 100. With 3
    // slots, a part with cellId 1 lands in parts[1], while one with cellId 3 is logged and left
    // off.
    weapon.parts.assign(std::clamp(weaponPo.weaponHole(), 0, MostWeaponHoles), nullptr);
    for (auto& part : mounted) {
        if (part->cellId >= 0 && part->cellId < static_cast<int>(weapon.parts.size()))
            weapon.parts[part->cellId] = part;
        else
            Debugger::LogError("part {0} names slot {1} of a weapon with {2}", part->oid, part->cellId,
                               weapon.parts.size());
    }
    weapon.affixIds = ToList(weaponPo.affixIds());
    weapon.composeExp = weaponPo.composeExp();
}

} // namespace

Offset<Proto::ItemPo> ItemProtoConverter::ToItemPo(FlatBufferBuilder& builder, const ItemVo& item) {
    // FlatBuffers can't build a table while another is being built, so the nested records must be
    // finished before ItemPoBuilder starts. An offset of 0 leaves its field out, and the reader
    // finds null there.
    auto weapon = item.weapon ? ToWeaponPo(builder, *item.weapon) : 0;
    auto key = item.key ? ToKeyPo(builder, *item.key) : 0;
    auto part = item.part ? ToPartPo(builder, *item.part) : 0;
    Proto::ItemPoBuilder itemPo(builder);
    itemPo.add_oid(item.oid);
    itemPo.add_cellId(item.cellId);
    itemPo.add_itemId(item.itemId);
    itemPo.add_itemNum(item.itemNum);
    itemPo.add_weapon(weapon);
    itemPo.add_key(key);
    itemPo.add_part(part);
    return itemPo.Finish();
}

Offset<Proto::WeaponPo> ItemProtoConverter::ToWeaponPo(FlatBufferBuilder& builder, const WeaponVo& weapon) {
    auto affixIds = builder.CreateVector(weapon.affixIds);
    std::vector<Offset<Proto::ItemPo>> mounted;
    // Empty slots aren't sent: the reader restores them from weaponHole and the cellId of the
    // parts. Three slots with only the last one filled go out as weaponHole 3 and one part, whose
    // cellId must be 2.
    for (auto& part : weapon.parts)
        if (part) mounted.push_back(ToItemPo(builder, *part));
    auto parts = builder.CreateVector(mounted);
    Proto::WeaponPoBuilder weaponPo(builder);
    weaponPo.add_weaponHole(static_cast<int>(weapon.parts.size()));
    weaponPo.add_affixIds(affixIds);
    weaponPo.add_parts(parts);
    weaponPo.add_composeExp(weapon.composeExp);
    return weaponPo.Finish();
}

Offset<Proto::PartPo> ItemProtoConverter::ToPartPo(FlatBufferBuilder& builder, const PartVo& part) {
    return Proto::CreatePartPo(builder, part.exp);
}

Offset<Proto::KeyPo> ItemProtoConverter::ToKeyPo(FlatBufferBuilder& builder, const KeyVo& key) {
    return Proto::CreateKeyPo(builder, key.affixId);
}

std::shared_ptr<ItemVo> ItemProtoConverter::ToItemVo(const Proto::ItemPo& itemPo) {
    auto item = std::make_shared<ItemVo>();
    ToItemVo(itemPo, *item);
    return item;
}

void ItemProtoConverter::ToItemVo(const Proto::ItemPo& itemPo, ItemVo& item) {
    item.config = DataLoader::Instance().GetItem(itemPo.itemId());
    item.oid = itemPo.oid();
    item.cellId = itemPo.cellId();
    item.itemId = itemPo.itemId();
    item.itemNum = itemPo.itemNum();
    // Without a row the kind is unknown. The plain fields above are already set, but the weapon,
    // key and part records stay as they were.
    if (!item.config) {
        Debugger::LogError("the server names item {0}, which the item table lacks", item.itemId);
        return;
    }
    // A record is made only where it is missing, so holders of an old one see the new values. A
    // key or part without data falls back to 0; a weapon without data keeps what it had.
    switch (item.config->gType) {
    case ItemType::Key:
        if (!item.key) item.key = std::make_shared<KeyVo>();
        item.key->affixId = itemPo.key() ? itemPo.key()->affixId() : 0;
        break;
    case ItemType::Part:
        if (!item.part) item.part = std::make_shared<PartVo>();
        item.part->exp = itemPo.part() ? itemPo.part()->exp() : 0;
        break;
    case ItemType::Weapon:
        if (!item.weapon) item.weapon = std::make_shared<WeaponVo>();
        if (itemPo.weapon()) ReadWeapon(*itemPo.weapon(), *item.weapon);
        else Debugger::LogError("the server sends weapon {0} without its data", item.oid);
        break;
    }
}

} // namespace Tessar
