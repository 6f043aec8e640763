/*
 * Runs the active skills as actions hung on the unit's skill state. Using one starts the cooldown
 * in the base class, leaves the actions for the later stages with the skill manager, and only then
 * calls EnterSkill. The roll also counts its own time each frame, so that it ends even if its
 * animation doesn't. The volley and the summoning hold the unit still on entry and let it walk
 * again on exit. A skill must have its configuration before it is used, as the methods read it
 * without asking.
 */
#include "combat/skills/char_skill.h"

#include <fmt/core.h>

#include "app/audio_manager.h"
#include "app/data/char_skill_config.h"
#include "app/resource_manager.h"
#include "app/scene_main.h"
#include "combat/bullets/bullet_curve_base.h"
#include "combat/effects/affix_helper.h"
#include "combat/effects/buff_factory.h"
#include "combat/property.h"
#include "dungeon/dungeon.h"
#include "dungeon/position_util.h"
#include "enemies/pets/pet.h"
#include "enemies/pets/pet_manager.h"
#include "platform/animation/clip.h"
#include "platform/assets/template.h"
#include "platform/core/time.h"
#include "platform/render/sprite.h"
#include "ui/ui_main.h"
#include "units/unit.h"
#include "units/unit_skill_manager.h"

namespace Tessar {

namespace {

// The id is the file name: skill 3 is read from Prefabs/Config/CharSkill/3.asset.
template <class Config> std::shared_ptr<const Config> Load(int id) {
    return ResourceManager::Instance().SyncLoad<Config>(fmt::format("Prefabs/Config/CharSkill/{}.asset", id), 0, true);
}

} // namespace

// ---- CharSkillBase

CharSkillBase::CharSkillBase(int id, UnitSkillManager& owner, std::shared_ptr<const CharSkillConfigBase> config)
    : SkillId(id), _baseConfig(std::move(config)), _onwer(owner) {}

void CharSkillBase::ResetSkill() { CDTimer.Reset(); }

std::shared_ptr<const platform::Sprite> CharSkillBase::GetSkillIcon() const { return _baseConfig->skillIcon; }

// The dungeon's affixes change the time by a percentage, which may be negative: 10 seconds at -20
// become 8. Outside a dungeon the configured time holds.
float CharSkillBase::Cooldown() const {
    auto& dungeon = SceneMain::Instance().Dungeon;
    if (!dungeon) return _baseConfig->skillCd;
    int percent = Battle::Affix::AffixHelper::GetFeatureIntValue(dungeon->affixConfigs,
                                                                 AffixFeatureType::CharSkillDurationChangePct);
    return _baseConfig->skillCd + _baseConfig->skillCd * percent / 100;
}

// The two flags are set even when there is no clip, so that a value left by an earlier use doesn't
// linger. The trigger for other skills comes last, when the cooldown is already running.
void CharSkillBase::UseSkill() {
    if (_baseConfig->skillPreAnim) _onwer.OverrideAnim("dodge1", _baseConfig->skillPreAnim);
    _onwer.SetUnitAnimBool("HasSkillPre", static_cast<bool>(_baseConfig->skillPreAnim));
    if (_baseConfig->skillReleaseAnim) _onwer.OverrideAnim("CharSkillUse", _baseConfig->skillReleaseAnim);
    _onwer.SetUnitAnimBool("HasSkillUse", static_cast<bool>(_baseConfig->skillReleaseAnim));
    CDTimer.Start(Cooldown());
    ShowMask(true);
    _onwer.SkillOwner->TriggerSkill(TriggerSkillType::UseCharSkillPost, {.unit = _onwer.SkillOwner});
}

// The mask shows what is left, not what has passed: at a progress of 0.25 it gets 0.75.
void CharSkillBase::DoUpdate() {
    CDTimer.DoUpdate();
    if (!CDTimer.IsCD()) ShowMask(false);
    else if (auto panel = _onwer.UIMain()) panel->FreshSkillCdMask(SkillIndex, 1 - CDTimer.progress);
}

// Calls the panel only on a change. As _masked starts out true, the first tick of a ready skill
// really does switch the mask off.
void CharSkillBase::ShowMask(bool show) {
    if (_masked == show) return;
    _masked = show;
    if (auto panel = _onwer.UIMain()) panel->SetSkillMaskEnable(SkillIndex, show);
}

void CharSkillBase::Prepare() {
    _onwer.SetOwnerCanWalk(false);
    _onwer.SetUnitAnimTrigger("SkillPre");
}

void CharSkillBase::WalkAgain() { _onwer.SetOwnerCanWalk(true); }

// ---- CharSkillRoll

CharSkillRoll::CharSkillRoll(int id, UnitSkillManager& owner)
    : CharSkillBase(id, owner, Load<CharSkillConfigRoll>(id)) {
    _skillRollCfg = std::static_pointer_cast<const CharSkillConfigRoll>(_baseConfig);
    // The roll lasts as long as its clip; without one the time stays 0.
    if (auto clip = _skillRollCfg ? _skillRollCfg->skillPreAnim.get() : nullptr) _rollTimer = clip->length;
}

void CharSkillRoll::UseSkill() {
    CharSkillBase::UseSkill();
    if (auto panel = _onwer.UIMain()) panel->SetSkillAni(false);
    AudioManager::Instance().PlayHeroSE(&AudioConfigPlayer::RollClip);
    // The actions must be in place before EnterSkill, which starts the state that uses them.
    _onwer.EnterSkillStateAction = {this, &CharSkillRoll::Enter};
    _onwer.ExitSkillStateAction = {this, &CharSkillRoll::Exit};
    _onwer.EnterSkill();
    _rollTime = 0;
    _forceQuite = false;
    _isInSkilling = true;
}

// The old speed has to be saved before the roll's speed replaces it, because Exit puts it back.
void CharSkillRoll::Enter() {
    _preMoveSpeed = _onwer.SkillOwner->propertyMgr->UnitProperty.mvSpd;
    _onwer.SetUnitMoveSpeed(_skillRollCfg->rollSpeed);
    if (_skillRollCfg->skillBuffId > 0)
        Buff::BuffHelper::AddBuffGroup(_skillRollCfg->skillBuffId, _onwer.SkillOwner, {_onwer.SkillOwner});
    _onwer.SetUnitAnimTrigger("SkillPre");
    _onwer.MoveForward(_skillRollCfg->rollSpeed);
}

void CharSkillRoll::DoUpdate() {
    CharSkillBase::DoUpdate();
    if (!_isInSkilling) return;
    _rollTime += platform::time::Delta();
    // The extra 0.1 seconds give the animation the chance to end the roll first: a clip of 0.5
    // seconds is cut off at about 0.6. Once _forceQuite is set, later frames don't call OnRollEnd
    // again.
    if (_rollTime < _rollTimer + 0.1f || _forceQuite) return;
    _forceQuite = true;
    _onwer.SkillOwner->OnRollEnd();
}

// Clearing the flag also stops the clock in DoUpdate, so a roll that ended by itself isn't ended a
// second time.
void CharSkillRoll::Exit() {
    _isInSkilling = false;
    _onwer.StopMove();
    _onwer.SetUnitMoveSpeed(_preMoveSpeed);
}

// ---- CharSkillBullet

CharSkillBullet::CharSkillBullet(int id, UnitSkillManager& owner)
    : CharSkillBase(id, owner, Load<CharSkillConfigBullet>(id)) {
    _skillbulletCfg = std::static_pointer_cast<const CharSkillConfigBullet>(_baseConfig);
    if (!_skillbulletCfg) return;
    auto unit = owner.SkillOwner;
    if (unit->transform())
        _skillBullet = BulletCurveBase::Make(std::to_string(_skillbulletCfg->curveId), unit->transform());
    // Without a curve the skill can still be used, but fires nothing.
    if (!_skillBullet) return;
    auto model = unit->UnitModel->transform();
    auto firePoint = model->Find(_skillbulletCfg->releasePoint); // a path, or the name of a bone at any depth
    if (!firePoint) firePoint = model->FindDeep(_skillbulletCfg->releasePoint);
    // If the model has no such point, the shots start from the unit itself.
    _skillBullet->InitBulletCurve(unit->transform(), firePoint ? firePoint : unit->transform(),
                                  unit->Type == Unit::TYPE_HERO, 0, false);
}

CharSkillBullet::~CharSkillBullet() {
    // It hangs on the unit, which gets new skills with a new model.
    if (_skillBullet) _skillBullet->gameObject()->Destroy();
}

void CharSkillBullet::UseSkill() {
    CharSkillBase::UseSkill();
    _onwer.EnterSkillStateAction = {this, &CharSkillBullet::Prepare};
    _onwer.ShootSpecialBulletAction = {this, &CharSkillBullet::Shoot};
    _onwer.ExitSkillStateAction = {this, &CharSkillBullet::WalkAgain};
    _onwer.EnterSkill();
}

// The behaviour is reset even when there is no curve to fire, so that the unit doesn't stay in the
// skill.
void CharSkillBullet::Shoot() {
    if (_skillBullet) _skillBullet->CreateBullet();
    _onwer.ResetUnitBehave();
}

// ---- CharSkillSummon

CharSkillSummon::CharSkillSummon(int id, UnitSkillManager& owner)
    : CharSkillBase(id, owner, Load<CharSkillConfigSummon>(id)) {
    _skillSummonCfg = std::static_pointer_cast<const CharSkillConfigSummon>(_baseConfig);
}

void CharSkillSummon::UseSkill() {
    CharSkillBase::UseSkill();
    _onwer.EnterSkillStateAction = {this, &CharSkillSummon::Prepare};
    // The pets come when the skill ends, not on entry, so the wind-up is over by then.
    _onwer.SkillEndAction = {this, &CharSkillSummon::Summon};
    _onwer.ExitSkillStateAction = {this, &CharSkillSummon::WalkAgain};
    _onwer.EnterSkill();
}

// Only a hero gets pets; for another unit the use is still counted and the behaviour reset. Pets
// of other skills stay, since the old ones are picked by the skill id in the configuration.
void CharSkillSummon::Summon() {
    auto unit = _onwer.SkillOwner;
    auto& config = *_skillSummonCfg;
    if (unit->Type == Unit::TYPE_HERO) {
        auto& pets = PetManager::Instance();
        for (auto& pet : pets.GetPetList()) // else their number would grow for ever
            if (pet->SkillId == config.skillId) pets.DespwanPet(pet);
        for (int i = 0; i < config.petNum; ++i)
            pets.CreatePet(config.petId, config.skillId, _skillIndex,
                           utils::PositionUtil::GetRandomNearPos(unit->transform()->position()), nullptr);
    }
    // Raised after the loop, so pets called together share a number: those of the first use have
    // 1, those of the second 2.
    ++_skillIndex;
    _onwer.ResetUnitBehave();
}

} // namespace Tessar
