/*
 * Gives each kind of pet its own looks and abilities on top of Pet. The states call the hooks,
 * such as EnterRecover and ExitRecover, while DoUpdate runs the clocks that go on beside the
 * states. A kind that is reused after a dismissal resets its own values in OnSpwan, after the base
 * has done its part. What a hook changes when a state begins, such as parents, collider size or
 * hit points, its counterpart has to put back when the state ends.
 */
#include "enemies/pets/pet_kinds.h"

#include "app/data/pet_config.h"
#include "app/effect_manager.h"
#include "combat/bullets/lightning_curve.h"
#include "combat/bullets/strike.h"
#include "combat/effects/buff.h"
#include "combat/property.h"
#include "dungeon/drop_manager.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "enemies/pets/pet_fsm.h"
#include "foundation/ticks.h"
#include "platform/animation/animator.h"
#include "platform/core/time.h"
#include "platform/physics/collider.h"

namespace Tessar {

using platform::Ref;
using platform::Vector3;

namespace {

// The path must exist in the template, since the result is used without a check.
Ref<platform::SceneObject> Child(const Pet& pet, const std::string& path) {
    return pet.transform()->Find(path)->gameObject();
}

} // namespace

// ---- normal

void PetNormal::InitComponents() {
    Pet::InitComponents();
    dieObj = Child(*this, "DieObj");
    dieObj->SetActive(false);
    petModelTrans = transform()->GetChild(0);
    petFanModel = petModelTrans->GetChild(0)->gameObject();
}

void PetNormal::EnterHurt() { SetAniTrigger("Hurt"); }

void PetNormal::EnterRecover() {
    SetBodyEnabled(false);
    // Position and angles are kept before the fall changes them, for ExitRecover to restore. Lie
    // follows half a second later, when the tween is complete.
    petModelOriginPos = petModelTrans->localPosition();
    petOriginAngel = transform()->localEulerAngles();
    Animator->SetEnabled(false);
    fall = platform::tween::MoveLocal(petModelTrans, {0, 0.15f, 0}, 0.5f).OnComplete({this, &PetNormal::Lie});
}

// The smoke carries the wreck, so that both stay together.
void PetNormal::Lie() {
    lies = true;
    // Parent and child change places: root, pet, DieObj becomes root, DieObj, pet. The smoke must
    // move up to the root first, or the pet would become the child of its own child.
    auto root = transform()->parent();
    petFanModel->SetActive(false);
    // While the pet is hidden together with the hero, the smoke stays hidden too.
    dieObj->SetActive(!_hasHide);
    dieObj->transform()->SetParent(root);
    transform()->SetParent(dieObj->transform());
    transform()->SetLocalEulerAngles({90, 0, 45});
    if (auto smoke = dieObj->GetComponent<platform::Animator>()) smoke->Play("Die");
}

void PetNormal::ExitRecover() {
    SetBodyEnabled(true);
    // If it gets up within the half second of its fall, killing the tween keeps Lie from running
    // afterwards. `lies` is then still false, and there is no swap of parents to undo.
    fall.Kill();
    if (std::exchange(lies, false)) {
        dieObj->SetActive(false);
        // The reverse of Lie, and again the order matters: the pet leaves the smoke before the
        // smoke becomes its child.
        transform()->SetParent(dieObj->transform()->parent());
        dieObj->transform()->SetParent(transform());
        dieObj->transform()->SetLocalPosition(Vector3(0));
        petFanModel->SetActive(true);
    }
    transform()->SetLocalEulerAngles(petOriginAngel);
    petModelTrans->SetLocalPosition(petModelOriginPos);
    Animator->SetEnabled(true);
}

// ---- crystal

CrystalHead::CrystalHead(Ref<platform::SceneObject> headObj) : animator(headObj->GetComponent<platform::Animator>()) {
    auto crystals = headObj->transform()->Find("Crystals");
    for (auto* crystal : crystals->Children()) crystalList.push_back(crystal->gameObject());
}

void CrystalHead::ResetCrystal() {
    for (auto& crystal : crystalList) crystal->SetActive(false);
}

void CrystalHead::SetCrystalNum(float ratio) {
    // Rounds down: with 10 crystals, a ratio of 0.25 shows 2. The limit of 1 keeps the loop inside
    // the list. Crystals are only switched on here; ResetCrystal alone takes them away.
    auto shown = static_cast<size_t>(std::min(ratio, 1.0f) * static_cast<float>(crystalList.size()));
    for (size_t i = 0; i < shown; ++i) crystalList[i]->SetActive(true);
}

void PetCrystal::InitComponents() {
    Pet::InitComponents();
    petCrystalConfig = std::dynamic_pointer_cast<const PetCrystalConfig>(PetConfig);
    m_CrystalHead = std::make_unique<CrystalHead>(Child(*this, petCrystalConfig->headPath));
}

void PetCrystal::OnSpwan(int skillId, int skillIndex) {
    Pet::OnSpwan(skillId, skillIndex);
    // Assigning a fresh PetCrystalLife clears the count and both clocks at once, and also covers
    // fields added to it later.
    static_cast<PetCrystalLife&>(*this) = {};
    m_CrystalHead->ResetCrystal();
}

void PetCrystal::DoUpdate() {
    Pet::DoUpdate();
    CrystalUpdate();
}

void PetCrystal::CrystalUpdate() {
    if (!gameObject()->activeInHierarchy()) return;
    // Both clocks stand still while it is knocked out or in its attack cycle, and go on from where
    // they were.
    if (FSM->IsInState(PetBehaveType::Recover) || FSM->IsInState(PetBehaveType::AttackSub)) return;
    auto& config = *petCrystalConfig;
    if (curCrystalNum < config.maxCrystalNum) {
        createCrystalTime += platform::time::Delta();
        if (int grown = TakeTicks(createCrystalTime, config.createCrystalInterval)) {
            // A long frame can yield several crystals: with 4 of 5 grown and 2 more due, it stops
            // at 5.
            curCrystalNum = std::min(curCrystalNum + grown, config.maxCrystalNum);
            m_CrystalHead->SetCrystalNum(static_cast<float>(curCrystalNum) / static_cast<float>(config.maxCrystalNum));
        }
    }
    // Energy comes on its own clock, also when the head is full, and uses up no crystals.
    dropCrystalTime += platform::time::Delta();
    if (!TakeTicks(dropCrystalTime, config.dropCrystalInterval)) return;
    StartAttackAnim();
    DropEnergy(5);
}

void PetCrystal::DropEnergy(int value) { DropManager::Instance().DropEnergy(value, transform()->position(), true, 0); }

void PetCrystal::StartMoveAnim() {
    Pet::StartMoveAnim();
    m_CrystalHead->animator->SetFloat("Speed", 1);
}

void PetCrystal::StopMoveAnim() {
    Pet::StopMoveAnim();
    m_CrystalHead->animator->SetFloat("Speed", 0);
}

void PetCrystal::StartAttackAnim() { m_CrystalHead->animator->Play("Attack"); }

void PetCrystal::EnterRecover() {
    Pet::EnterRecover();
    if (curCrystalNum <= 0) return;
    // Each crystal turns into one point of energy: 4 crystals drop 4. The count is zeroed in the
    // same step, so they can't be paid out twice.
    DropEnergy(std::exchange(curCrystalNum, 0));
    m_CrystalHead->ResetCrystal();
}

// ---- bomber

void PetBomber::InitComponents() {
    Pet::InitComponents();
    BomberConfig = std::dynamic_pointer_cast<const PetBomberConfig>(PetConfig);
}

platform::Own<FSM::FSMBase> PetBomber::MakeDecisions() { return platform::Make<FSM::PetFSMBomber>(0, this); }

void PetBomber::OnDespwan() {
    // A pet dismissed within 0.2 seconds of FireBomb no longer hurts anybody.
    blast.Kill();
    Pet::OnDespwan();
}

void PetBomber::FireBomb() {
    EffectManager::Instance().SpwanEffect(2001, 2.5f, transform()->position(), nullptr);
    blast = platform::tween::Delay(this, 0.2f, {this, &PetBomber::Blast});
    BeginActiveSkill();
    EndActiveSkill();
}

void PetBomber::Blast() {
    // Blast runs after a delay, and the enemies' manager may be gone by then.
    if (!EnemyManager::Exist()) return;
    Battle::DamageProperty offence;
    offence.AddAtk(Battle::DamageAttr::Fire, BomberConfig->bomberBaseDamage, true);
    offence.readyTime = BomberConfig->elementInterval;
    // The bomb's fire damage comes on top of the pet's own damage properties.
    offence = offence + DamageProperty();
    for (auto& enemy : EnemyManager::Instance().GetAliveEnemies()) {
        // Distances count at the moment of the blast, not at FireBomb. An enemy exactly at the
        // range is still hit.
        if (!enemy || !enemy->gameObject() || DistanceTo(*enemy) > BomberConfig->bomberDamgageRange) continue;
        auto damage = Strike::MakeDamage(offence, NatureDamageProperty(), this);
        damage.SetShock(BomberConfig->bomberDamgageShock);
        Strike::HitUnit(damage, *enemy);
    }
}

// ---- lightning

void PetLightning::InitComponents() {
    Pet::InitComponents();
    _lightningCurve = Child(*this, "LightningCurve")->GetComponent<LightningCurve>();
    auto firePoint = transform()->Find("FirePoint");
    _lightningCurve->InitBulletCurve(firePoint, firePoint, false, 0, false);
    _lightningCurve->source = this;
}

void PetLightning::StartCreateLighting() { _lightningCurve->CreateLightningLine(); }
void PetLightning::ExitAttak() { _lightningCurve->HideLightningLine(); }

// ---- tank

void PetTank::InitComponents() {
    Pet::InitComponents();
    PetTankCfg = std::dynamic_pointer_cast<const PetTankConfig>(PetConfig);
}

platform::Own<FSM::FSMBase> PetTank::MakeDecisions() { return platform::Make<FSM::PetTankFSM>(0, this); }

void PetTank::OnSpwan(int skillId, int skillIndex) {
    Pet::OnSpwan(skillId, skillIndex);
    _checkCollier->SetRadius(PetTankCfg->normalColliderSize);
    static_cast<PetTankLife&>(*this) = {};
    // A trigger set but not used up in the last summons would otherwise play at once in this one.
    for (auto* trigger : {"TransToTank", "TransToNarmal", "Die"}) Animator->ResetTrigger(trigger);
}

void PetTank::DoUpdate() {
    Pet::DoUpdate();
    if (!_canHurt && (_canHurtTimer += platform::time::Delta()) > PetTankCfg->damageInterval) {
        _canHurt = true;
        _canHurtTimer = 0;
    }
    // The cooldown starts on becoming a tank, not on changing back. With a tankCd of 10 and 4
    // seconds spent as a tank, 6 remain afterwards.
    if (!CanTransTank && (_tankCDTimer += platform::time::Delta()) >= PetTankCfg->tankCd) {
        CanTransTank = true;
        _tankCDTimer = 0;
    }
}

void PetTank::EnterTankState() {
    CanTransTank = false;
    _checkCollier->SetRadius(PetTankCfg->tankColliderSize);
    propertyMgr->UnitProperty.hpMax += PetTankCfg->tankModeHpAdd;
    // Both values rise by the same amount, so the wounds stay: 3 of 5 with 4 added becomes 7 of 9.
    propertyMgr->UnitProperty.hp += PetTankCfg->tankModeHpAdd;
    SetAniTrigger("TransToTank");
    _sinceRammed = 0;
}

// Its tracks hurt everybody whom it drives at.
void PetTank::Ram() {
    _sinceRammed += platform::time::Delta();
    // It strikes once, however many intervals have passed. As the clock starts at 0 in
    // EnterTankState, the first strike comes after a full interval.
    if (!EnemyManager::Exist() || !TakeTicks(_sinceRammed, PetTankCfg->atkInterval)) return;
    for (auto& enemy : EnemyManager::Instance().GetAliveEnemies()) {
        if (!enemy || !enemy->gameObject() || DistanceTo(*enemy) > AtkRange()) continue;
        auto damage = Strike::MakeDamage(DamageProperty(), NatureDamageProperty(), this);
        Strike::HitUnit(damage, *enemy);
    }
}

void PetTank::ExitTankeState() {
    _checkCollier->SetRadius(PetTankCfg->normalColliderSize);
    auto& stats = propertyMgr->UnitProperty;
    stats.hpMax -= PetTankCfg->tankModeHpAdd;
    // What is left of the extra hit points is cut off, not subtracted: 7 of 9 becomes 5 of 5,
    // while 4 of 9 becomes 4 of 5.
    stats.hp = std::min(stats.hp, stats.hpMax);
    if (IsAlive()) SetAniTrigger("TransToNarmal");
}

void PetTank::TakeDamage(Battle::Damage& damage) {
    if (!_canHurt || !IsAlive() || FSM->IsInState(PetBehaveType::Recover)) return;
    SkillMoment moment{.hit = &damage, .unit = this, .source = damage.source};
    if (!GetsThrough(moment)) return;
    // A hit of 37 costs 1 hit point, a hit of 0 costs none. Only one that costs something starts
    // the pause in which further hits are ignored.
    int cost = std::min(damage.CalcTotalDamage(), 1);
    if (cost >= 1) _canHurt = false;
    LoseHp(cost, moment);
}

// ---- the last one

void PetWZT::EnterRecover() {
    // A "DieUp" still pending from the last recovery would lift it right away.
    Animator->ResetTrigger("DieUp");
    Pet::EnterRecover();
}

// Doesn't call the base: it switches the body on itself and leaves the rising to the animation.
void PetWZT::ExitRecover() {
    SetBodyEnabled(true);
    SetAniTrigger("DieUp");
}

} // namespace Tessar
