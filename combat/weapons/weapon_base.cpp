/*
 * Runs a single weapon: it loads the configuration, takes an owner, switches parts and built-in
 * affixes on and off, times attacks, strikes in melee and manages the part slots. SetWeaponOwner
 * or InitInlay has to come first, since they load the configuration that the other methods read
 * unchecked. MarkAttack blocks the next attack until OnFrame has counted out the interval.
 * OnActive and OnDisactive enclose the time in which the weapon is in effect, and the owner must
 * stay set throughout. Slot changes are also written to the item and passed on to the hero's
 * controller.
 */
#include "combat/weapons/weapon_base.h"

#include <algorithm>
#include <utility>

#include "app/audio_manager.h"
#include "app/camera_controller.h"
#include "app/data/data_loader.h"
#include "app/data/item_tables.h"
#include "app/data/weapon_data.h"
#include "app/effect_manager.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "combat/bullets/bullet_curve_base.h"
#include "combat/bullets/bullet_group_manager.h"
#include "combat/bullets/strike.h"
#include "combat/effects/affix.h"
#include "combat/effects/buff.h"
#include "combat/weapons/part.h"
#include "combat/weapons/weapon_ctrl.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "foundation/debugger.h"
#include "foundation/fsm.h"
#include "foundation/math_utils.h"
#include "platform/core/time.h"
#include "platform/render/renderer.h"
#include "services/item_vo.h"
#include "ui/ui_hud_tip.h"
#include "units/player.h"
#include "units/player_state.h"

namespace Tessar {

using Buff::BuffType;

WeaponBase::WeaponBase() = default;
WeaponBase::~WeaponBase() = default;

void WeaponBase::OnCreate() {
    if (auto grade = transform()->Find("Grade")) _gradeEff = grade->gameObject();
    // Remembers the materials the meshes came with, for RestoreMaterial. Renderers of other kinds
    // are left out and so keep theirs in ChangeMaterial.
    for (auto& renderer : gameObject()->GetComponentsInChildren<platform::Renderer>(true))
        if (platform::RefCast<platform::MeshRenderer>(renderer) ||
            platform::RefCast<platform::SkinnedMeshRenderer>(renderer))
            _originMats.emplace_back(renderer, renderer->SharedMaterial());
}

// ---- who holds it

void WeaponBase::LoadWeaponData() {
    if (weaponData_) return;
    weaponData_ =
        ResourceManager::Instance().SyncLoad<WeaponData>(fmt::format("Prefabs/Config/Weapon/{}.asset", gunId), 0, true);
    if (!weaponData_) weaponData_ = std::make_shared<WeaponData>(); // the loader has told
    NatureAffix = MakeNatureAffix(weaponData_->affix, weaponData_->affixLevel);
    NatureAffix2 = MakeNatureAffix(weaponData_->affix2, weaponData_->affix2Level);
}

platform::Own<Battle::Affix::Affix> WeaponBase::MakeNatureAffix(std::shared_ptr<const AffixConfig> config, int level) {
    if (!config) return nullptr;
    auto affix = platform::Make<Battle::Affix::Affix>();
    affix->config = std::move(config);
    affix->level = level;
    affix->source = this;
    return affix;
}

// Null puts the weapon down. The data must be loaded first, as that creates the affixes that get
// their target below.
void WeaponBase::SetWeaponOwner(platform::Ref<Player> player) {
    LoadWeaponData();
    owner = player;
    if (!player) TakeCurveHome();
    for (auto* affix : {NatureAffix.get(), NatureAffix2.get()})
        if (affix) affix->target = player;
}

platform::Ref<platform::Transform> WeaponBase::GetOwner() const { return owner ? owner->transform() : nullptr; }

void WeaponBase::SetWeaponTransform() {
    auto& ctrl = *owner->WeaponCtrl;
    auto place = transform();
    place->SetParent(weaponData_->weapponHand == WeaponHand::LEFT ? ctrl.leftHandPoint : ctrl.rightHandPoint, false);
    place->SetLocalPosition(weaponData_->weaponPoint);
    place->SetLocalEulerAngles(weaponData_->weaponEulerAngle);
    place->SetLocalScale(weaponData_->weaponScale);
}

void WeaponBase::SetWeaponBackTransform() {
    auto place = transform();
    place->SetLocalPosition(weaponData_->weaponBackPoint);
    place->SetLocalEulerAngles(weaponData_->weaponBackEulerAngle);
    place->SetLocalScale(weaponData_->weaponBackScale);
    TakeCurveHome();
}

bool WeaponBase::InHand() const { return owner && owner->WeaponCtrl && owner->WeaponCtrl->GetCurWeapon() == this; }

void WeaponBase::OnActive() {
    // A second call does nothing; otherwise parts and affixes would be entered twice. To have them
    // reckoned anew, OnDisactive has to come in between, as in
    // WeaponCtrl::UpdateCurWeaponPartAffix.
    if (std::exchange(_active, true)) return;
    for (auto& part : InLayParts)
        if (part) part->OnActive();
    for (auto* affix : {NatureAffix.get(), NatureAffix2.get()})
        if (affix) affix->OnEnter();
}

void WeaponBase::OnDisactive() {
    // Returns before touching the owner if the weapon wasn't in effect, so it can be called for
    // one on the back. If it was, the owner must still be set.
    if (!std::exchange(_active, false)) return;
    BreakOffHold();
    owner->SetAtkAniLoopState(false); // what moves on it comes to rest
    for (auto& part : InLayParts)
        if (part) part->OnDisactive();
    for (auto* affix : {NatureAffix.get(), NatureAffix2.get()})
        if (affix) affix->OnExit();
    owner->buffMgr->RemoveBuffBySource(this);
}

// The hero would keep his stance, and the next weapon wouldn't fire until the button is pressed anew.
void WeaponBase::BreakOffHold() {
    if (!owner->FSM->IsInState(PlayerState::STOREFORCE)) return;
    owner->FSM->SetTrigger(FSM::Player::PlayerFSMParam::Idle, true);
    owner->PlayAnimByName("AttackEnd", 0, 0);
}

// ---- attacks

// Whoever keeps firing loses nothing by frames and states in between: what this attack comes late is taken off the next
// interval.
void WeaponBase::MarkAttack() {
    constexpr float Pause = 0.5f; // seconds; no halt of a frame is longer
    // With an interval of 0.4 and an attack 0.1 late, the timer starts at 0.1 and 0.3 are left.
    // From 0.5 on, the delay counts as a pause and the timer starts at 0; so it does for the very
    // first attack, as sinceReady_ begins at 1.
    attackTimer = sinceReady_ < Pause ? sinceReady_ : 0;
    hasAttacked = true;
    canAttack = false;
    ++attacks;
    // Has to come last, because it may turn both flags back: at an interval of 0.1 and 0.3 late,
    // the weapon is ready again at once, with 0.2 left over.
    UpdateReadiness(); // it may be so late that the next one is due
}

void WeaponBase::SendDemage() { MarkAttack(); }

void WeaponBase::OnFrame() {
    if (hasAttacked) return UpdateAttackTimer();
    // InHand comes first, since it also proves that there is an owner to ask.
    bool charges = InHand() && owner->FSM->IsInState(PlayerState::STOREFORCE); // so the next attack isn't late
    if (!charges) sinceReady_ += platform::time::Delta();
}

void WeaponBase::UpdateAttackTimer() {
    attackTimer += platform::time::Delta();
    UpdateReadiness();
}

void WeaponBase::UpdateReadiness() {
    float interval = curWeaponState == WeaponState::NoEg ? weaponData_->noEgAtkInterval : weaponData_->attackInterval;
    int percent = owner ? owner->buffMgr->GetIntValueByType(BuffType::ST_AtkSpd) : 0;
    // Attack speed is a percentage: 50 turns 0.6 seconds into 0.4, and -50 turns them into 1.2.
    // From -100 down the divisor would be zero or negative, so such values leave the interval as
    // it is.
    if (percent >= -99) interval /= 1 + percent * 0.01f;
    if (attackTimer < interval) return;
    // What ran over the interval isn't lost, as MarkAttack credits it to the next attack: at 0.4,
    // a timer of 0.41 leaves 0.01.
    sinceReady_ = attackTimer - interval;
    hasAttacked = false;
    canAttack = true;
}

void WeaponBase::ChangeToNoEgState(bool forceChange) {
    // InstallWeapon forces this, because the hero's animations have to follow a new weapon even if
    // its state is already NoEg. The controller takes the clips from the weapon in hand, so this
    // one has to be it.
    if (curWeaponState == WeaponState::NoEg && !forceChange) return;
    curWeaponState = WeaponState::NoEg;
    owner->ResetComboState();
    owner->WeaponCtrl->ChangeActionToNoEgState();
}

void WeaponBase::ChangeToNormalState() {
    if (curWeaponState == WeaponState::Normal) return;
    curWeaponState = WeaponState::Normal;
    owner->WeaponCtrl->ChangeActionByWeapon();
}

void WeaponBase::BindCurve() {
    bulletCurve_->source = owner;
    bulletCurve_->InitBulletCurve(owner->transform(), owner->WeaponCtrl->firePoint, true, 0, false);
}

// Some emitters move to the hero's muzzle when they are bound. They must neither stay there nor go with his model.
void WeaponBase::TakeCurveHome() {
    if (bulletCurve_) bulletCurve_->transform()->SetParent(transform(), false);
}

void WeaponBase::Shake() const {
    if (weaponData_->shakeForce > 0 && weaponData_->shakeTime > 0 && GameContext::cameraCtrl)
        GameContext::cameraCtrl->ShakeCamera(weaponData_->shakeTime, weaponData_->shakeForce);
}

void WeaponBase::AimAndFire() {
    auto place = owner->transform();
    // The emitter gets its values anew for each shot, before CreateBullet, since the target can
    // change in between. targetPos is a point 100 units ahead of the hero, one Up above his
    // position.
    bulletCurve_->target = owner->GetTarget();
    bulletCurve_->targetPos = place->position() + platform::Up + place->forward() * 100.0f;
    bulletCurve_->source = owner;
    bulletCurve_->damageAttr = weaponData_->damageAttr;
    bulletCurve_->CreateBullet();
}

// ---- the melee strike

void WeaponBase::UseCloseAtk() {
    // The state picks reach, attack and angle as a set; buffs for range and melee damage come on
    // top in both states. A reach of 2 with a buff of 0.5 strikes up to 2.5.
    bool noEnergy = curWeaponState == WeaponState::NoEg;
    if (noEnergy) UIHUDTip::Show("能量不足", {1, 0, 0, 1}, 20);
    auto& buffs = *owner->buffMgr;
    float reach =
        (noEnergy ? weaponData_->noEgAtkDis : weaponData_->atkRange) + buffs.GetFloatValueByType(BuffType::ST_AtkRg);
    float atk =
        (noEnergy ? weaponData_->noEgAtk : weaponData_->weaponAtk) + buffs.GetIntValueByType(BuffType::ST_CloseAtkDmg);
    // Measured to each side of the facing: 60 covers an arc of 120 degrees.
    float halfAngle = noEnergy ? weaponData_->noEgAtkAngel : weaponData_->checkAngel;
    StrikeDecorates(reach, atk, halfAngle);
    StrikeEnemies(reach, platform::ToInt(atk), halfAngle);
    if (buffs.HasBuffType(BuffType::ST_CloseAtkRebound))
        BulletGroupManager::Instance().BounceBullet(transform()->position(), reach);
}

void WeaponBase::StrikeDecorates(float reach, float atk, float halfAngle) {
    auto forward = transform()->forward();
    Strike::EachDecorate(transform()->position(), reach, [&](Decorate& prop, platform::Vector3 way) {
        // Up to a distance of 1 the direction doesn't matter, so a prop right beside the weapon is
        // hit even if it lies behind.
        if (platform::Length(way) <= 1 || platform::Angle(MathUtils::Flat(way), forward) < halfAngle)
            Strike::HitDecorate(prop, atk, owner);
    });
}

void WeaponBase::StrikeEnemies(float reach, int atk, float halfAngle) {
    if (!EnemyManager::Exist()) return;
    auto from = owner->transform();
    // Picked out before the first blow falls: damage may change the list of living enemies while
    // it is walked, and the references show which ones are gone by their turn.
    std::vector<platform::Ref<Enemy>> struck;
    for (auto& enemy : EnemyManager::Instance().GetAliveEnemyList()) {
        auto way = enemy->transform()->position() - from->position();
        if (platform::Length(way) <= reach && platform::Angle(way, from->forward()) <= halfAngle)
            struck.push_back(enemy);
    }
    Battle::Damage damage;
    damage.AddOne(atk, Battle::DamageAttr::None).SetSource(owner).SetCloseAttack(true);
    for (auto& enemy : struck)
        if (enemy) enemy->TakeDamage(damage);
}

// ---- looks

void WeaponBase::SetEffectFlag(bool flag) {
    // Without energy the shot's effect stays off and the melee one is shown instead; a false flag
    // just switches the shot's effect off.
    bool enough = owner->EgEnough();
    if (firEffect) {
        firEffect->SetActive(false); // a switch in mid-shot may have left it on: it starts anew
        firEffect->SetActive(flag && enough);
    }
    if (flag && !enough) ShowCloseAtkEffect();
}

void WeaponBase::ShowCloseAtkEffect() const {
    auto& audio = AudioManager::Instance();
    if (auto clips = audio.GetAudioCfg<AudioConfigWeapon>(AudioType::WeaponCfg)) audio.PlaySE(clips->axeCutClip, false);
    auto& ids = weaponData_->closeAtkFxIdList;
    if (ids.empty()) return;
    // Combo steps have an effect each, and steps past the end of the list use the first: with 3
    // ids, step 2 takes the third and step 3 the first again.
    size_t step = owner->ComboIndex;
    EffectManager::Instance().SpwanEffect(ids[step < ids.size() ? step : 0], 2,
                                          owner->transform()->position() + platform::Up * 0.5f, owner->transform());
}

void WeaponBase::ShowGradeEffect(bool show) {
    if (_gradeEff) _gradeEff->SetActive(show);
}

void WeaponBase::ChangeMaterial(std::shared_ptr<const platform::Material> material) {
    if (!material) return;
    for (auto& [renderer, origin] : _originMats)
        if (renderer) renderer->SetMaterial(material);
}

void WeaponBase::RestoreMaterial() {
    for (auto& [renderer, origin] : _originMats)
        if (renderer) renderer->SetMaterial(origin);
}

// ---- part slots

void WeaponBase::InitInlay() {
    LoadWeaponData();
    for (auto* affix : {NatureAffix.get(), NatureAffix2.get()})
        if (affix) affix->target = owner;
    constexpr int slots[] = {2, 3, 4, 5, 6, 2}; // red ones really have two
    InLayParts.clear();
    // Grade 3 gives 5 slots; a grade outside 0 to 5 is clamped, so 9 is read as 5 and gives 2.
    // Since the list was cleared before, the slots all start empty.
    InLayParts.resize(slots[std::clamp(static_cast<int>(weaponData_->weaponGrade), 0, 5)]);
}

void WeaponBase::InstallPart(int index, platform::Own<Part> part) {
    if (index < 0 || index >= static_cast<int>(InLayParts.size())) {
        utils::Debugger::LogError("weapon {0} has no part slot {1}", gunId, index);
        return;
    }
    // Taken before the move, which leaves part empty. The owner is set next because OnActive
    // reaches the hero through it.
    platform::Ref<Part> added = part.get();
    InLayParts[index] = std::move(part);
    added->Owner = this;
    if (itemVo && itemVo->weapon && added->itemVo) {
        auto& items = itemVo->weapon->parts;
        // The item's list goes by the part's own cell, not by index. A negative cell becomes huge
        // in the cast and fails the check.
        auto cell = static_cast<size_t>(added->itemVo->cellId);
        if (cell < items.size()) items[cell] = added->itemVo;
    }
    // Without an owner only slots and item are filled; the rest follows when the hero's controller
    // installs the weapon.
    if (!owner) return;
    if (_active) added->OnActive();
    if (InHand()) owner->WeaponCtrl->SetMainUIPartsInfo();
    if (int pet = PetId()) owner->WeaponCtrl->InstallPetPart(owner->WeaponCtrl->SlotOf(this), pet, added);
}

void WeaponBase::UninstallPart(int index) {
    if (index >= 0 && index < static_cast<int>(InLayParts.size()) && InLayParts[index])
        UninstallPart(InLayParts[index].get());
}

void WeaponBase::UninstallPart(platform::Ref<Part> part) {
    // The check of own keeps a null part from matching an empty slot.
    auto slot = std::ranges::find_if(InLayParts, [&](auto& own) { return own && part == own.get(); });
    if (slot == InLayParts.end()) {
        utils::Debugger::LogError("武器上不存在对应组件，无法卸载");
        return;
    }
    // Moved out, so the slot is already empty for the main screen, while the part lives to the end
    // of the method for OnDisactive and the pet's clean-up.
    auto removed = std::move(*slot);
    if (itemVo && itemVo->weapon && removed->itemVo) {
        auto& items = itemVo->weapon->parts;
        // Found by oid; the entry is emptied, not erased, so that the others keep their cells.
        auto item = std::ranges::find_if(items, [&](auto& item) { return item && item->oid == removed->itemVo->oid; });
        if (item != items.end()) *item = nullptr;
    }
    if (!owner) return;
    if (_active) removed->OnDisactive();
    if (int pet = PetId()) owner->WeaponCtrl->UninstallPetPart(owner->WeaponCtrl->SlotOf(this), pet, removed.get());
    if (InHand()) owner->WeaponCtrl->SetMainUIPartsInfo();
}

bool WeaponBase::ContainsPartSlot() const {
    return std::ranges::any_of(InLayParts, [](auto& part) { return !part; });
}

platform::Ref<Part> WeaponBase::GetPartByPtype(int partType) const {
    for (auto& part : InLayParts) {
        // The type is in the item row, not in the part's configuration. The first part of that
        // type is the result.
        auto item = part ? DataLoader::Instance().GetItem(part->CfgData->id) : nullptr;
        if (item && item->pType == partType) return part.get();
    }
    return nullptr;
}

bool WeaponBase::CheckContainMaxLevelPartType(int partType) const {
    return std::ranges::any_of(InLayParts, [&](auto& part) {
        auto item = part ? DataLoader::Instance().GetItem(part->CfgData->id) : nullptr;
        // A nextLvId of -1 means that no higher level follows.
        return item && item->pType == partType && item->nextLvId == -1;
    });
}

// In hand it calls nobody.
int WeaponBase::PetId() const { return itemVo && !InHand() ? WeaponCtrl::PetIdOf(*itemVo) : 0; }

// ---- configuration

WeaponStyle WeaponBase::GetWeaponStyle() const { return weaponData_->weaponType; }
float WeaponBase::GetWeaponAtkSpeedRate() const { return weaponData_->atkMoveSpeedRate; }
float WeaponBase::GetWeaponAtkMoveSpeedRate() const { return weaponData_->moveAniSpeed; }
float WeaponBase::GetWeaponNormalMoveSpeedRate() const { return weaponData_->normalMoveAniSpeed; }

int WeaponBase::GetWeaponCost() const { return weaponData_->attackEnCost; }
float WeaponBase::GetWeaponMeleeMoveSpeedRate() const { return weaponData_->meleeMoveAniSpeed; }
float WeaponBase::GetWeaponAniSpeed() const { return weaponData_->aniSpeed; }

} // namespace Tessar

RECORD(Tessar::WeaponBase)
