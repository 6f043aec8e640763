/*
 * Keeps the hero's weapons: scene objects for those in hand and on the back, mere items with their
 * parts for those in the pack. One slot number covers both, held slots first.
 * UpdateWeaponTransform must run before the rest, since it finds the bones and sizes both lists.
 * New weapons come from MakeWeapon or WeaponFrom and go through InstallWeapon, which sets owner,
 * place, stats, animations and main screen; UninstallWeapon takes them out again. Weapons that
 * aren't in hand may bring a pet, to which their parts lend affixes while both are there.
 */
#include "combat/weapons/weapon_ctrl.h"

#include <algorithm>

#include "app/audio_manager.h"
#include "app/data/data_loader.h"
#include "app/data/item_tables.h"
#include "app/data/player_config.h"
#include "app/data/weapon_data.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "combat/effects/affix_helper.h"
#include "combat/property.h"
#include "combat/weapons/weapon_base.h"
#include "dungeon/position_util.h"
#include "enemies/pets/pet.h"
#include "enemies/pets/pet_manager.h"
#include "foundation/debugger.h"
#include "foundation/fsm.h"
#include "platform/animation/clip.h"
#include "services/item_vo.h"
#include "services/pack_ctrl.h"
#include "services/player_vo.h"
#include "ui/ui.h"
#include "ui/ui_main.h"
#include "units/player.h"
#include "units/player_state.h"

namespace Tessar {

namespace {

// Slots from here on mean the pack: if WeaponNum were 2, slot 2 would be pack index 0 and slot 3
// index 1.
constexpr int FirstPackSlot = WeaponCtrl::WeaponNum;
constexpr const char* NoPet = "未找到武器Id{0}第{1}格子对应的宠物";

// The pet gets an affix of its own at the configured level, without the dungeon's change that
// Part::OnActive adds. The part is given as the source, so that RemoveBySource can take it back.
void GivePartAffix(Part& part, platform::Ref<Pet> pet) {
    if (part.Affix())
        Battle::Affix::AffixHelper::CreateAffix(part.CfgData->AffixConfig, part.CfgData->level, &part, pet);
}

platform::Ref<WeaponBase> WeaponFrom(const std::string& path) {
    auto object = ResourceManager::Instance().Instantiate(path);
    if (!object) return nullptr;
    object->place().SetLocalPosition({0, 0, 0});
    auto weapon = object->GetComponent<WeaponBase>();
    if (!weapon) {
        utils::Debugger::LogError("{0} is no weapon", path);
        object->Destroy();
    }
    return weapon;
}

} // namespace

std::shared_ptr<WeaponPacked> WeaponPacked::FromItemVo(std::shared_ptr<ItemVo> itemVo) {
    auto packed = std::make_shared<WeaponPacked>();
    if (itemVo->weapon)
        for (auto& item : itemVo->weapon->parts) {
            // Empty or unknown parts are kept as null, so that positions agree with the item's
            // list: A, none, B give three entries.
            auto part = item ? PartHelper::CreatePart(item->itemId) : nullptr;
            if (part) part->itemVo = item;
            packed->parts.push_back(std::move(part));
        }
    packed->itemVo = std::move(itemVo);
    return packed;
}

// ---- set-up

void WeaponCtrl::UpdateWeaponTransform() {
    auto& names = Owner->GetPlayerConfig()->playerPoint;
    auto find = [&](platform::Ref<platform::Transform>& place, const std::string& name) {
        // A bone that isn't found leaves the former place as it was.
        if (auto bone = Owner->UnitModel->transform()->FindDeep(name)) place = bone;
        else utils::Debugger::LogError("the hero's model has no \"{0}\"", name);
    };
    find(leftHandPoint, names.leftHandBone);
    find(rightHandPoint, names.rightHandBone);
    find(backPoint, names.backPointBone);
    find(firePoint, names.firePoint);
    // Filled lists mean that this isn't the first call but a change of model.
    if (!weaponList.empty()) {
        HangOnBones();
        return;
    }
    weaponList.resize(WeaponNum);
    packWeaponList.resize(PackWeaponNum);
}

// The model has changed: the weapons move over to the new one.
void WeaponCtrl::HangOnBones() {
    for (int slot = 0; slot < WeaponNum; ++slot) {
        auto weapon = weaponList[slot];
        if (!weapon) continue;
        if (slot != MainWeaponIndex) {
            weapon->transform()->SetParent(backPoint, false);
            continue;
        }
        weapon->SetWeaponOwner(Owner); // a blade's emitter is bound by this, the others' by the next
        weapon->SetWeaponTransform();
        UpdateFirePosition(weapon);
    }
}

void WeaponCtrl::InitialWeapon() {
    if (GameContext::playerData) InitialWeapon(GameContext::playerData->weapons);
}

void WeaponCtrl::InitialWeapon(const std::vector<std::shared_ptr<ItemVo>>& weaponItemVos) {
    // Pack weapons go through PackWeaponUninstall rather than being overwritten, so that their
    // pets leave with them.
    for (int slot = 0; slot < PackWeaponNum; ++slot)
        if (packWeaponList[slot]) PackWeaponUninstall(slot);
    std::vector<platform::Ref<WeaponBase>> weapons(WeaponNum);
    for (auto& item : weaponItemVos) {
        if (!CheckSlot(*item)) continue;
        // If two items name the same slot, the first one made stays in a held slot, but the last
        // one in the pack.
        if (item->cellId >= FirstPackSlot) PutIntoPack(item);
        else if (!weapons[item->cellId]) weapons[item->cellId] = MakeWeapon(item);
    }
    ResetWeapon(weapons);
    UpdateSwitchBtnState();
}

bool WeaponCtrl::CheckSlot(const ItemVo& item) {
    if (item.cellId >= 0 && item.cellId < FirstPackSlot + PackWeaponNum) return true;
    utils::Debugger::LogError("weapon {0} is for slot {1}, which isn't there", item.itemId, item.cellId);
    return false;
}

void WeaponCtrl::PutIntoPack(std::shared_ptr<ItemVo> item) {
    int index = item->cellId - FirstPackSlot;
    if (packWeaponList[index]) PackWeaponUninstall(index);
    EquipPackWeapons(index, item);
}

platform::Ref<WeaponBase> WeaponCtrl::MakeWeapon(std::shared_ptr<ItemVo> item) const {
    auto row = DataLoader::Instance().GetItem(item->itemId);
    auto weapon = row ? WeaponFrom("Prefabs/" + row->prefab) : nullptr;
    if (!weapon) return nullptr;
    weapon->itemVo = item;
    weapon->ShowGradeEffect(true);
    // Gives slots by grade; if the item has weapon data, the length of its parts list decides
    // instead, below.
    weapon->InitInlay();
    if (!item->weapon) return weapon;
    auto parts = item->weapon->parts; // installing writes into the item's list
    weapon->InLayParts.clear();
    weapon->InLayParts.resize(parts.size());
    for (auto& partItem : parts) {
        auto part = partItem ? PartHelper::CreatePart(partItem->itemId) : nullptr;
        if (!part) continue;
        part->itemVo = partItem;
        // There is no owner yet, so this only fills slots and item; effects, main screen and pets
        // follow in InstallWeapon.
        weapon->InstallPart(partItem->cellId, std::move(part));
    }
    return weapon;
}

// ---- in hand and on the back

platform::Ref<WeaponBase> WeaponCtrl::GetCurWeapon() const {
    // The list is empty until UpdateWeaponTransform has run; later, the result is still null if
    // the main slot is empty.
    return weaponList.empty() ? nullptr : weaponList[MainWeaponIndex];
}

void WeaponCtrl::ResetWeapon(const std::vector<platform::Ref<WeaponBase>>& weapons) {
    // The old ones leave before the first new one comes, because InstallWeapon refuses a slot that
    // is taken.
    for (int slot = 0; slot < WeaponNum; ++slot)
        if (weaponList[slot]) UninstallWeapon(slot, true);
    for (size_t slot = 0; slot < weapons.size(); ++slot)
        if (weapons[slot]) InstallWeapon(static_cast<int>(slot), weapons[slot]);
}

void WeaponCtrl::InstallWeapon(int index, platform::Ref<WeaponBase> weapon) {
    // A slot out of range throws; a taken one is logged, and the new weapon is left as it is, not
    // destroyed.
    if (weaponList.at(index)) {
        utils::Debugger::LogError("该武器位已存在武器");
        return;
    }
    weapon->ShowGradeEffect(false);
    // Has to be entered before the steps below, because InHand, PetId and GetCurWeapon look in
    // this list.
    weaponList[index] = weapon;
    if (weapon->itemVo) weapon->itemVo->cellId = index;
    weapon->SetWeaponOwner(Owner);
    if (index == MainWeaponIndex) {
        weapon->SetWeaponTransform();
        if (!Owner->PlayerCarrier) weapon->OnActive(); // else when he gets out
        UpdateFirePosition(weapon);
        UpdateCurWeaponProperty(weapon);
        SetWeaponEnergy(Owner->EpCost());
        SetMainUIPartsInfo();
        // Called directly, since ChangeToNormalState does nothing for a weapon that is already
        // Normal, while the hero may still have the last one's animations.
        if (Owner->EgEnough()) ChangeActionByWeapon();
        else weapon->ChangeToNoEgState(true);
    } else {
        weapon->transform()->SetParent(backPoint, false);
        weapon->SetWeaponBackTransform();
        if (weapon->PetId()) SummomPetByWeapon(index, weapon->itemVo);
    }
    UpdateSwitchBtnState();
}

void WeaponCtrl::UninstallWeapon(int index, bool destroyGameObject) {
    auto weapon = weaponList.at(index);
    // The pet goes first, while the slot still leads to the parts whose affixes it has to lose.
    // OnDisactive needs the owner and so comes before SetWeaponOwner(nullptr).
    if (int pet = weapon->PetId()) DesummonPetByWeapon(pet, index);
    weapon->OnDisactive();
    weapon->RestoreMaterial();
    weapon->SetWeaponOwner(nullptr);
    if (destroyGameObject) weapon->gameObject()->Destroy();
    weaponList[index] = nullptr;
    UpdateSwitchBtnState();
}

void WeaponCtrl::ReplaceWeapon(std::shared_ptr<ItemVo> weaponVo) {
    if (!CheckSlot(*weaponVo)) return;
    if (weaponVo->cellId >= FirstPackSlot) return PutIntoPack(weaponVo);
    // If the new weapon can't be made, the slot stays empty, as the old one is gone by then.
    if (weaponList[weaponVo->cellId]) UninstallWeapon(weaponVo->cellId, true);
    if (auto weapon = MakeWeapon(weaponVo)) InstallWeapon(weaponVo->cellId, weapon);
}

void WeaponCtrl::UpdateWeapon(std::shared_ptr<ItemVo> weaponVo) {
    ReplaceWeapon(weaponVo);
    // For a pack slot HasWeapon is false, so only a weapon in hand or on the back triggers the
    // skills.
    if (HasWeapon(weaponVo->cellId)) Owner->TriggerSkill(TriggerSkillType::SwitchWeaponPost, {.unit = Owner});
    PackCtrl::Instance().SyncCheckRedPoint(); // it may be one to upgrade, and needs no cell of the pack
}

void WeaponCtrl::GetWeapon(int id) {
    auto weapon = WeaponFrom(fmt::format("Prefabs/Weapon/Weapon_{}.prefab", id));
    if (!weapon) return;
    weapon->InitInlay();
    if (auto row = DataLoader::Instance().GetItem(id)) { // the pack shows it, too
        weapon->itemVo = std::make_shared<ItemVo>();
        weapon->itemVo->Init(row);
        // Gives the item's list as many cells as there are slots, because InstallPart skips
        // writing to cells beyond its end.
        if (weapon->itemVo->weapon) weapon->itemVo->weapon->parts.resize(weapon->InLayParts.size());
    }
    GetWeapon(weapon);
}

void WeaponCtrl::GetWeapon(platform::Ref<WeaponBase> weapon) {
    if (!weapon) return;
    Owner->FSM->SetTrigger(FSM::Player::PlayerFSMParam::Idle, true);
    int index = FindEmptyWeaponIndex();
    // With all slots full, the weapon in hand is destroyed to make room; otherwise the new one
    // goes into the first empty slot, which may be on the back.
    if (index < 0) {
        index = MainWeaponIndex;
        AudioManager::Instance().PlayHeroSE(&AudioConfigPlayer::SwitchWeaponClip);
        UninstallWeapon(index, true);
    }
    InstallWeapon(index, weapon);
    Owner->TriggerSkill(TriggerSkillType::SwitchWeaponPost, {.unit = Owner});
}

int WeaponCtrl::FindEmptyWeaponIndex() const {
    for (int slot = 0; slot < static_cast<int>(weaponList.size()); ++slot)
        if (!weaponList[slot]) return slot;
    return -1;
}

void WeaponCtrl::RemoveWeaponByOid(int oid) {
    int slot = GetWeaponIndexByOid(oid);
    if (slot >= FirstPackSlot) PackWeaponUninstall(slot - FirstPackSlot);
    else if (slot >= 0) UninstallWeapon(slot, true);
}

// ---- in the pack

void WeaponCtrl::EquipPackWeapons(int index, std::shared_ptr<ItemVo> packageItem) {
    // Stored before the pet is called, because the callback looks up the parts in this slot.
    packWeaponList.at(index) = WeaponPacked::FromItemVo(packageItem);
    SummomPetByWeapon(index + FirstPackSlot, packageItem);
}

void WeaponCtrl::PackWeaponUninstall(int index) {
    // The slot has to be filled, and is emptied only after the pet has left, as
    // DesummonPetByWeapon still reads its parts.
    if (int pet = PetIdOf(*packWeaponList.at(index)->itemVo)) DesummonPetByWeapon(pet, index + FirstPackSlot);
    packWeaponList[index] = nullptr;
}

void WeaponCtrl::PackWeaponInstallPart(int index, std::shared_ptr<ItemVo> partVo, platform::Own<Part> part) {
    auto& packed = *packWeaponList.at(index);
    int type = packed.itemVo->config ? packed.itemVo->config->pType : 0;
    if (!DataLoader::Instance().GetWeapon(type)) {
        utils::Debugger::LogError("武器{0}未在Weapon表中配置", type);
        return;
    }
    // A negative cell turns into a huge number and is refused below. Both lists are checked there,
    // as they are written side by side.
    auto slot = static_cast<size_t>(partVo->cellId);
    if (slot >= packed.parts.size() || slot >= packed.itemVo->weapon->parts.size()) {
        utils::Debugger::LogError("weapon {0} has no part slot {1}", packed.itemVo->itemId, partVo->cellId);
        return;
    }
    packed.itemVo->weapon->parts[slot] = partVo;
    packed.parts[slot] = std::move(part);
    // No OnActive is called in the pack: here the part works through the pet. It is read from the
    // slot, since part is empty after the move.
    if (int pet = PetIdOf(*packed.itemVo)) InstallPetPart(index + FirstPackSlot, pet, packed.parts[slot].get());
}

void WeaponCtrl::PackWeaponUninstallPart(int index, int partOid) {
    auto& packed = *packWeaponList.at(index);
    auto part = std::ranges::find_if(packed.parts,
                                     [&](auto& part) { return part && part->itemVo && part->itemVo->oid == partOid; });
    if (part == packed.parts.end()) return;
    // The pet loses the affix while the part, its source, still exists; only then are slot and
    // item emptied.
    if (int pet = PetIdOf(*packed.itemVo)) UninstallPetPart(index + FirstPackSlot, pet, part->get());
    part->reset();
    auto& items = packed.itemVo->weapon->parts;
    auto item = std::ranges::find_if(items, [&](auto& item) { return item && item->oid == partOid; });
    if (item != items.end()) *item = nullptr;
}

// ---- pets

int WeaponCtrl::PetIdOf(const ItemVo& weapon) {
    auto row = weapon.config ? DataLoader::Instance().GetWeapon(weapon.config->pType) : nullptr;
    // Negative pet ids count as none: -1 becomes 0, which is also the answer without a
    // configuration or row.
    return row ? std::max(row->petId, 0) : 0;
}

// Points into the live list, so the result is good only until the weapon in that slot changes.
const std::vector<platform::Own<Part>>* WeaponCtrl::PartsAt(int index) const {
    if (index >= FirstPackSlot) {
        auto& packed = packWeaponList.at(index - FirstPackSlot);
        return packed ? &packed->parts : nullptr;
    }
    return HasWeapon(index) ? &weaponList[index]->InLayParts : nullptr;
}

void WeaponCtrl::GivePartAffixes(const std::vector<platform::Own<Part>>& parts, platform::Ref<Pet> pet) {
    for (auto& part : parts)
        if (part) GivePartAffix(*part, pet);
}

void WeaponCtrl::SummomPetByWeapon(int index, std::shared_ptr<ItemVo> packageItem) {
    int petId = packageItem ? PetIdOf(*packageItem) : 0;
    if (!petId) return;
    // The callback keeps a reference and a slot instead of the parts themselves, so it copes with
    // a controller that is gone or a slot that has been emptied in the meantime.
    platform::Ref<WeaponCtrl> self = this;
    PetManager::Instance().CreatePet(petId, packageItem->config->id, index,
                                     utils::PositionUtil::GetRandomNearPos(Owner->transform()->position()),
                                     [self, index](platform::Ref<Pet> pet) {
                                         if (auto* parts = self ? self->PartsAt(index) : nullptr)
                                             GivePartAffixes(*parts, pet);
                                     });
}

void WeaponCtrl::DesummonPetByWeapon(int petId, int index) {
    auto pet = PetManager::Instance().GetPetByIndex(petId, index);
    if (!pet) {
        utils::Debugger::LogWarning(NoPet, petId, index);
        return;
    }
    if (auto* parts = PartsAt(index))
        for (auto& part : *parts)
            if (part) pet->AffixMgr->RemoveBySource(part.get());
    PetManager::Instance().DespwanPet(pet);
}

void WeaponCtrl::InstallPetPart(int index, int petId, platform::Ref<Part> part) {
    if (auto pet = PetManager::Instance().GetPetByIndex(petId, index)) GivePartAffix(*part, pet);
    else utils::Debugger::LogError(NoPet, petId, index);
}

void WeaponCtrl::UninstallPetPart(int index, int petId, platform::Ref<Part> part) {
    if (auto pet = PetManager::Instance().GetPetByIndex(petId, index)) pet->AffixMgr->RemoveBySource(part);
    else utils::Debugger::LogError(NoPet, petId, index);
}

// ---- what follows from the weapon in hand

void WeaponCtrl::UpdateFirePosition(platform::Ref<WeaponBase> weapon) {
    if (firePoint) firePoint->SetLocalPosition(weapon->GetWeaponData()->weaponFirePos);
}

void WeaponCtrl::UpdateCurWeaponProperty(platform::Ref<WeaponBase> weapon) {
    // Stays empty without a weapon, and is passed on like that to tell the manager so.
    std::optional<Property::WeaponProperty> stats;
    if (weapon) {
        auto data = weapon->GetWeaponData();
        stats.emplace();
        stats->atk = platform::ToInt(data->weaponAtk);
        stats->energyCost = data->attackEnCost;
        stats->critRate = data->critRate;
        stats->critAtkRate = data->critAtkRate;
        stats->viewRg = data->viewRange;
    }
    // The cast to a reference throws if the owner has another kind of manager.
    dynamic_cast<Property::PlayerPropertyMgr&>(*Owner->propertyMgr).UpdateWeapon(stats);
}

void WeaponCtrl::UpdateCurWeaponPartAffix() {
    auto weapon = GetCurWeapon();
    if (!weapon || Owner->PlayerCarrier) return;
    // Off and on again makes the parts reckon their levels anew; OnActive alone would return at
    // once. On a carrier this is skipped, as the weapon's effects wait until he gets out.
    weapon->OnDisactive();
    weapon->OnActive();
}

void WeaponCtrl::ChangeActionToNoEgState() {
    auto data = GetCurWeapon()->GetWeaponData();
    Owner->OverrideAnimClip(data->noEgOverrideAni.animKey, data->noEgOverrideAni.animClip);
    Owner->SetAniFloat("AttackSpeed", data->noEgAtkAniSpeed);
}

void WeaponCtrl::ChangeActionByWeapon() {
    auto data = GetCurWeapon()->GetWeaponData();
    for (auto& anim : data->overrideAnimList) Owner->OverrideAnimClip(anim.animKey, anim.animClip);
    Owner->SetAniFloat("AttackSpeed", data->aniSpeed);
}

// ---- main screen

void WeaponCtrl::SetMainUIPartsInfo() {
    auto weapon = GetCurWeapon();
    auto panel = UI::Panel<UIMain>();
    if (weapon && panel) panel->SetPartInfo(weapon->InLayParts);
}

void WeaponCtrl::SetWeaponEnergy(int cost) {
    if (auto panel = UI::Panel<UIMain>()) panel->SetWeaponEnergyCost(cost);
}

void WeaponCtrl::UpdateSwitchBtnState() {
    // The button's state is true once no held slot is empty: one weapon in two slots gives false.
    if (auto panel = UI::Panel<UIMain>()) panel->SetSwitchBtnState(FindEmptyWeaponIndex() < 0);
}

// ---- queries

bool WeaponCtrl::HasWeapon(int index) const {
    return index >= 0 && index < static_cast<int>(weaponList.size()) && weaponList[index];
}

int WeaponCtrl::SlotOf(const WeaponBase* weapon) const {
    auto found = std::ranges::find_if(weaponList, [&](auto& held) { return held && held == weapon; });
    return found == weaponList.end() ? -1 : static_cast<int>(found - weaponList.begin());
}

std::vector<int> WeaponCtrl::GetWeaponIds() const {
    std::vector<int> ids;
    for (auto& weapon : weaponList)
        if (weapon) ids.push_back(weapon->GetWeaponData()->weaponId);
    return ids;
}

// Held slots are searched before the pack; a find in the pack gets FirstPackSlot added, so the
// result fits RemoveWeaponByOid and PartsAt.
int WeaponCtrl::GetWeaponIndexByOid(int oid) const {
    for (size_t slot = 0; slot < weaponList.size(); ++slot)
        if (weaponList[slot] && weaponList[slot]->itemVo && weaponList[slot]->itemVo->oid == oid)
            return static_cast<int>(slot);
    for (size_t slot = 0; slot < packWeaponList.size(); ++slot)
        if (packWeaponList[slot] && packWeaponList[slot]->itemVo->oid == oid)
            return static_cast<int>(slot) + FirstPackSlot;
    return -1;
}

std::shared_ptr<ItemVo> WeaponCtrl::GetItemByOid(int oid) const {
    // The oid may be the weapon's own or that of a part in it.
    auto search = [oid](const std::shared_ptr<ItemVo>& weapon, const std::vector<platform::Own<Part>>& parts) {
        if (weapon && weapon->oid == oid) return weapon;
        for (auto& part : parts)
            if (part && part->itemVo && part->itemVo->oid == oid) return part->itemVo;
        return std::shared_ptr<ItemVo>();
    };
    for (auto& weapon : weaponList)
        if (auto item = weapon ? search(weapon->itemVo, weapon->InLayParts) : nullptr) return item;
    for (auto& packed : packWeaponList)
        if (auto item = packed ? search(packed->itemVo, packed->parts) : nullptr) return item;
    return nullptr;
}

std::shared_ptr<ItemVo> WeaponCtrl::ItemAt(int index) const {
    if (HasWeapon(index)) return weaponList[index]->itemVo;
    auto packed = static_cast<size_t>(index - FirstPackSlot);
    // The index is compared first, because below FirstPackSlot the subtraction is negative and the
    // cast makes it huge.
    return index >= FirstPackSlot && packed < packWeaponList.size() && packWeaponList[packed]
               ? packWeaponList[packed]->itemVo
               : nullptr;
}

} // namespace Tessar
