/*
 * Takes an enemy through its lives in a pool. InitComponents builds the parts that last,
 * InitPoolStatus parks it, OnSpwan begins a life and OnDespwan ends it. As the same object is used
 * again, OnSpwan first wipes the last life, then sets fresh stats, builds the states and adds
 * affixes, in that order. The stats in propertyMgr are the common ground: difficulty, shield,
 * buffs and movement all work on them. DoUpdate does the work of each frame while it is spawned,
 * and buff events arrive through OnBuffUpdate, which changes hp or the look of the body.
 */
#include "enemies/enemy.h"

#include <algorithm>
#include <fmt/core.h>

#include "app/audio_manager.h"
#include "app/data/affix_config.h"
#include "app/data/difficulty_helper.h"
#include "app/data/difficulty_tables.h"
#include "app/data/enemy_config.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "app/scene_helper.h"
#include "app/scene_main.h"
#include "app/venue.h"
#include "city/city_area_block_manager.h"
#include "combat/bullets/bullet_curve_ctrl.h"
#include "combat/effects/affix_helper.h"
#include "combat/effects/buff.h"
#include "combat/property.h"
#include "combat/shield_ctrl.h"
#include "dungeon/dungeon.h"
#include "enemies/behaviour/enemy_fsm.h"
#include "enemies/behaviour/enemy_skill.h"
#include "enemies/behaviour/plans.h"
#include "enemies/enemy_manager.h"
#include "foundation/debugger.h"
#include "foundation/event_dispatcher.h"
#include "foundation/math_utils.h"
#include "foundation/random_mananger.h"
#include "foundation/shader_util.h"
#include "platform/animation/animator.h"
#include "platform/assets/template.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/physics/character_controller.h"
#include "platform/render/renderer.h"
#include "platform/tween/tween.h"
#include "ui/ui.h"
#include "ui/ui_hud.h"
#include "units/game_util.h"
#include "units/model_render_ctrl.h"
#include "units/player.h"
#include "units/ragdoll_ctrl.h"
#include "units/unit_physics.h"

namespace Tessar {

using Battle::Affix::AffixHelper;
using Buff::BuffType;
using Enums::ModelRenderType;
using platform::Ref;
using platform::SceneObject;
using platform::Vector3;

namespace {

// An empty path or a missing child gives null, so parts named in the configuration are optional.
Ref<SceneObject> ChildObject(const Enemy& enemy, const std::string& path) {
    auto child = path.empty() ? nullptr : enemy.transform()->Find(path);
    return child ? child->gameObject() : nullptr;
}

// A controller of states that was replaced, but may still be running this very moment.
struct Retired : platform::Tracked {
    explicit Retired(std::unique_ptr<FSM::FSMCtrl> ctrl) : ctrl(std::move(ctrl)) {}
    std::unique_ptr<FSM::FSMCtrl> ctrl;
};

} // namespace

Enemy::Enemy(int id) : id(id) {}
// Members are initialised in the order of their declaration: id is read before enemyData_ takes
// the pointer away. ReadConfig then finds the configuration present and loads nothing.
Enemy::Enemy(std::shared_ptr<const EnemyConfig> enemyConfig)
    : id(enemyConfig->enemyId), enemyData_(std::move(enemyConfig)) {}
// Defined here because the header only declares the types that its unique_ptr members own, and
// deleting them needs the full types.
Enemy::~Enemy() = default;

// ---- set-up

void Enemy::InitComponents() {
    Unit::InitComponents();
    SetAnimator();
    // Has to exist before ReadConfig, which hands it the death curve.
    BulletCurveCtrl = std::make_unique<Tessar::BulletCurveCtrl>(this);
    SkillCtrl = std::make_unique<Skill::Enemy::SkillCtrl>(this);
    ReadConfig();
    if (auto track = ChildObject(*this, enemyData_->trackMaterialConfig.transformPath))
        _track = track->GetComponent<platform::Renderer>();
    eventDispatcher->Add(Event::EventType::BuffUpdate, {this, &Enemy::OnBuffUpdate});
}

void Enemy::ReadConfig() {
    // Kept when it is already there; whoever wants another configuration sets enemyData_ to null
    // first, as Enemy7001 does. A failed load leaves a default one, so the code below can rely on
    // a value.
    if (!enemyData_) {
        auto path = fmt::format("Prefabs/Config/Enemy/{}.asset", GetEnemyConfigId());
        enemyData_ = ResourceManager::Instance().SyncLoad<EnemyConfig>(path, 0, true);
        if (!enemyData_) enemyData_ = std::make_shared<EnemyConfig>(); // the loader has told
    }
    auto& audio = AudioManager::Instance();
    enemyClip = audio.GetEnemyClipById(enemyData_->enemyId);
    if (!enemyClip) enemyClip = audio.GetEnemyClipById(9999);
    attackSign = ChildObject(*this, enemyData_->atkWarningObj);
    selected = ChildObject(*this, enemyData_->selectedObj);

    // A second call makes a new manager, so no reference to the old UnitProperty may be held
    // across it.
    propertyMgr = std::make_unique<Property::EnemyPropertyMgr>();
    propertyMgr->InitByUnitId(GetEnemyConfigId());
    if (enemyData_->enemyDeathCurve)
        BulletCurveCtrl->AddBulletCurve(*enemyData_->enemyDeathCurve, transform(), nullptr, false);
}

void Enemy::InitFSM() {
    SetLayers(platform::Make<FSM::EnemyTestFSM>(0, this), platform::Make<FSM::EnemyMoveFSM>(0, this));
}

// Layer 0 is the behaviour and layer 1 the movement; both are in place before Start runs.
void Enemy::SetLayers(platform::Own<FSM::FSMBase> behaviour, platform::Own<FSM::FSMBase> movement) {
    if (FSM) platform::Make<Retired>(std::move(FSM));
    FSM = std::make_unique<FSM::FSMCtrl>();
    FSM->SetLayerFSM(0, std::move(behaviour));
    FSM->SetLayerFSM(1, std::move(movement));
    FSM->Start();
}

void Enemy::InitPoolStatus(Ref<EnemyManager> owner, int poolIndex) {
    bIsActive = false;
    _owner = owner;
    _mapIndex = poolIndex;
    gameObject()->SetActive(false);
}

// The override is made once for each controller. When another controller has been set meanwhile,
// the old override no longer matches and a new one is built upon the one in use, without the clips
// replaced before.
const std::shared_ptr<platform::AnimatorController>& Enemy::OverrideAnimtor() {
    auto inUse = Animator->controller.get();
    if (!_overrideAnimator || inUse != _overrideAnimator) {
        _overrideAnimator = platform::AnimatorController::MakeOverride(inUse);
        Animator->SetController(_overrideAnimator);
    }
    return _overrideAnimator;
}

Ref<UIHUD> Enemy::UIHud() {
    if (!_uiHud) _uiHud = UI::Panel<UIHUD>();
    return _uiHud;
}

// ---- spawn and despawn

void Enemy::OnSpwan() {
    // Old affixes and buffs must go before ResetProperty, or their removal could change the fresh
    // stats. The new affixes come after it, because it would overwrite what they add.
    ClearEarlierLife();
    Ragdoll->Enable(false);
    ResetProperty();
    RenderCtrl->SetEnable(true);
    RenderCtrl->SetShadowActive(true);
    bIsActive = true;
    InitFSM();
    GiveAffixes();
    // A boss is shown at once; the others get the Borth trigger, which needs the state machine
    // that InitFSM has just made.
    if (enemyData_->enemyGrade == EnemyGrade::Boss) gameObject()->SetActive(true);
    else FSM->SetTrigger(FSM::Enemy::EnemyFSMParam::Borth, true);
}

void Enemy::Cry() {
    if (enemyClip) AudioManager::Instance().PlaySE(enemyClip->spwanClip, false);
}

void Enemy::OnDespwan() {
    bIsActive = false;
    // The states leave first, while buffs, target and scene object are still there for their
    // OnExit.
    EndBehaviour();
    ReleaseHurtPoint();
    HideArrow();
    if (ShieldCtrl) ShieldCtrl->HideBar();
    BulletCurveCtrl->StopAllBullet();
    buffMgr->RemoveAll();
    platform::tween::Kill(transform()); // it may still fly from its last blow
    gameObject()->SetActive(false);
}

// Whatever it was doing ends: a charge, a jump or a warning must not go on in its next life.
void Enemy::EndBehaviour() {
    for (int layer = 0; layer < FSM->GetLayerCount(); ++layer)
        if (auto* fsm = FSM->GetFSM(layer)) platform::Guarded("end of an enemy's behaviour", [&] { fsm->OnExit(); });
    SkillCtrl->EndAll();
}

// Each removal has to shorten the list, or this would not end.
void Enemy::ClearEarlierLife() {
    while (!AffixMgr->Affixs.empty()) AffixMgr->RemoveAffix(AffixMgr->Affixs.back().get());
    buffMgr->RemoveAll();
    RenderCtrl->ChangeMaterial(ModelRenderType::Custom, nullptr, 0);
    // The dissolving of its last death would otherwise leave it unseen.
    if (Ragdoll->HasRagdoll()) RenderCtrl->SetMaterialFloat(ShaderUtil::DissolveThresholdId, 0);
    if (Animator) Animator->speed = 1;
    _target = nullptr;
    ReleaseHurtPoint();
    HideArrow();
    // Replaces only the EnemyLife part; configuration, pool place and controllers stay. It comes
    // last because HideArrow still needs the arrowIndex that is reset here.
    static_cast<EnemyLife&>(*this) = {};
}

// Affixes come from up to three places: the dungeon layer, the city's global list, and the enemy's
// own row in the difficulty table. Training takes only the row and skips the city's list.
void Enemy::GiveAffixes() {
    auto& dungeon = SceneMain::Instance().Dungeon;
    auto layer = dungeon ? dungeon->CurrentLayer.get() : nullptr;
    auto forMonsters = [](const AffixConfig& config) {
        // AffectTarget is a set of bits, so an affix for several kinds of target passes too, as
        // long as the monster bit is among them.
        return static_cast<int>(config.AffectTarget) & static_cast<int>(AffectTarget::Monster);
    };
    if (layer)
        for (auto& config : layer->AffixConfigs)
            if (forMonsters(*config)) AffixHelper::CreateAffix(config, 0, layer, this);

    std::shared_ptr<const EnemyDifficultyCo> row;
    SourceId source = layer;
    if (SceneHelper::IsTraining()) {
        row = DifficultyHelper::GetCurEnemyDifficultyCo(id);
    } else if (auto city = DifficultyHelper::GetCurCityLevelDifficultyCo()) {
        SourceId block = &OpenCity::CityAreaBlockManager::Instance();
        // The row's affixes belong to the layer when there is one, otherwise to the city block;
        // the global ones below belong to the block in either case.
        if (!layer) source = block;
        for (int affixId : city->globalAffix) {
            if (affixId <= 0) continue;
            auto config = AffixHelper::GetAffixConfig(affixId);
            if (!config) utils::Debugger::LogError("没有此词缀：{0}", affixId);
            else if (forMonsters(*config)) AffixHelper::CreateAffix(config, 0, block, this);
        }
        row = DifficultyHelper::GetCurCityEnemyDifficultyCo(id);
    }
    if (!row) return;
    for (int affixId : row->localAffix)
        if (affixId > 0) AffixHelper::CreateAffix(affixId, 0, source, this);
}

void Enemy::EnterSearchState() { FSM->SetTrigger(FSM::Enemy::EnemyFSMParam::Search, true); }

// ---- stats

void Enemy::ResetProperty() {
    // Starts from the configured values each time, so that the random parts and the difficulty do
    // not pile up from life to life.
    propertyMgr->InitByUnitId(GetEnemyConfigId());
    auto& stats = propertyMgr->UnitProperty;
    auto& random = RandomMananger::Instance();
    stats.atkRg += random.Next(0.0f, 1.0f);
    // With a configured 8, the view range ends between 7 and 9, while the attack and safe ranges
    // only grow, to between 8 and 9.
    stats.viewRg += random.Next(-1.0f, 1.0f);
    stats.safeRg += random.Next(0.0f, 1.0f);

    if (auto row = Venue::Here().Difficulty(id)) ApplyDifficulty(*row);
    // After the difficulty, since the shield is a share of the full hp.
    ResetShield();

    SetAttackSignFlag(false);
    Physics->SetAutoPathEnable(false);
    Physics->SetMovingDir(Vector3(0));
    Physics->Fly = false;
    Physics->SetEnabled(true);
    SetBodyEnabled(true);
}

// Damage is added as it is, hp by percent: 200 hp with hpPct 50 gain 100, and hpMax gains the same
// 100. The product is taken in 64 bits, as large hp times a percentage could overflow an int.
void Enemy::ApplyDifficulty(const EnemyDifficultyCo& row) {
    auto& stats = propertyMgr->UnitProperty;
    stats.atk += row.damage;
    int extra = MathUtils::RoundToInt(static_cast<float>(int64_t{stats.hp} * row.hpPct) * 0.01f);
    stats.hp += extra;
    // With hpPct -100 nothing is left, and it would enter the fight already dead.
    if (stats.hp == 0 && !SceneHelper::IsTraining()) stats.hp = 1;
    stats.hpMax += extra;
    float interval = enemyData_->enemyProperty.enemyAtkInterval + static_cast<float>(row.atkInterval);
    // Seconds between attacks become attacks a second: 1.5 and 0.5 more give 0.5. The floor of 0.1
    // prevents a division by zero and limits the speed to 10.
    stats.atkSpd = 1 / std::max(interval, 0.1f);
}

// An affix of the run or of its layer can give all enemies one.
void Enemy::ResetShield() {
    // A pooled enemy may still carry the shield of an earlier life, so without the feature it is
    // taken away.
    if (!AffixHelper::HasFeature(Dungeon::LayerAffixes(), AffixFeatureType::Shield)) {
        if (ShieldCtrl) ShieldCtrl->HideBar();
        ShieldCtrl = nullptr;
        return;
    }
    if (!ShieldCtrl) ShieldCtrl = std::make_unique<Tessar::ShieldCtrl>(this);
    ShieldCtrl->Init();
    auto& stats = propertyMgr->UnitProperty;
    float share = static_cast<float>(HpMax()) * GameContext::game->config.EnemyShieldRate;
    // At least 1, even where the share rounds to 0: 30 hp at a rate of 0.01 give 0.3.
    stats.es = stats.esMax = std::max(1, MathUtils::RoundToInt(share));
}

void Enemy::SetBodyEnabled(bool on) {
    // Either body may be missing, so each is switched only where it exists.
    if (auto controller = Physics->CharCtrl()) controller->SetEnabled(on);
    if (auto capsule = GetComponent<platform::CapsuleCollider>()) capsule->SetEnabled(on);
}

float Enemy::GetExtraWarningTime() const {
    auto row = DifficultyHelper::GetRunEnemyDifficultyCo(id);
    return row ? static_cast<float>(row->warningTime) : 0;
}

// ---- elements

void Enemy::OnBuffUpdate(const std::any& param) {
    auto update = std::any_cast<Buff::BuffUpdate>(param);
    if (update.type == BuffType::ST_HpMax) {
        // Only the adding of the buff gives hp; its end takes none away here.
        if (update.added) propertyMgr->UnitProperty.hp += update.buff->Params_int.at(0);
        return;
    }
    ShowElement(update.type);
}

// Asks which buffs are present now, not what the event said, so that the same path puts a cover on
// and takes it off.
void Enemy::ShowElement(BuffType type) {
    auto cover = [&](ModelRenderType render, Battle::DamageAttr attr, std::initializer_list<BuffType> types) {
        bool present = std::ranges::any_of(types, [&](BuffType each) { return buffMgr->HasBuffType(each); });
        RenderCtrl->ChangeMaterial(render, present ? GetElementMaterial(attr) : nullptr, 0);
    };
    switch (type) {
    case BuffType::ST_FireFlag: return cover(ModelRenderType::Fire, Battle::DamageAttr::Fire, {type});
    case BuffType::ST_PoisonAmplifyDamage: return cover(ModelRenderType::Poison, Battle::DamageAttr::Poison, {type});
    case BuffType::ST_LightningStun: cover(ModelRenderType::Lightning, Battle::DamageAttr::Lightning, {type}); break;
    case BuffType::ST_IceSpdDown:
    case BuffType::ST_IceFreeze:
        // Both ice buffs share one cover: when the slowing ends while the freeze lasts, the ice
        // stays.
        cover(ModelRenderType::Ice, Battle::DamageAttr::Ice, {BuffType::ST_IceSpdDown, BuffType::ST_IceFreeze});
        break;
    default: return;
    }
    // Reached only for lightning and ice. The state is asked for again, because one of them may
    // end while the other still holds it.
    if (Animator) Animator->speed = IsHeldByElement() ? 0 : 1;
}

// The enemy's own material wins, and the game's common one fills the gap; the result is null when
// both are missing.
std::shared_ptr<const platform::Material> Enemy::GetElementMaterial(Battle::DamageAttr attr) const {
    auto choose = [&](auto member) -> std::shared_ptr<const platform::Material> {
        auto own = (enemyData_->ElementMaterials.*member).get();
        return own ? own : (GameContext::game->config.EnemyElementMaterials.*member).get();
    };
    switch (attr) {
    case Battle::DamageAttr::Fire: return choose(&ElementMaterials::Fire);
    case Battle::DamageAttr::Ice: return choose(&ElementMaterials::Ice);
    case Battle::DamageAttr::Poison: return choose(&ElementMaterials::Poison);
    case Battle::DamageAttr::Lightning: return choose(&ElementMaterials::Lightning);
    case Battle::DamageAttr::None: break;
    }
    return nullptr;
}

// ---- each frame

void Enemy::DoUpdate() {
    Unit::DoUpdate();
    // Unit::DoUpdate can despawn it, and the rest would work on a parked enemy.
    if (!bIsActive) return; // its death has ended just now
    _atkCdTimer.DoUpdate();
    StayInFight();
    if (enemyData_->colliderDamage) TouchHero();
    if (enemyData_->enemyGrade != EnemyGrade::Boss) UpdateArrow();
}

void Enemy::TouchHero() {
    auto hero = GameContext::hero;
    constexpr float Touch = 0.5f;
    if (!GameUtil::CheckPlayerTag()) return;
    // Nothing here spaces the hits out: Hit is called in each frame that the two are within half a
    // unit.
    if (platform::Distance(transform()->position(), hero->transform()->position()) <= Touch) Hit(*this, *hero);
}

// Points to the last enemies out of view. With a limit of 3 and four alive no new arrow appears;
// once one has died, each of the rest gets its own while it is off screen.
void Enemy::UpdateArrow() {
    auto hud = UIHud();
    if (!hud || !_owner) return;
    int most = Venue::Here().MostArrows(*this);
    Vector3 at = transform()->position();
    bool onScreen = hud->CheckIsInScreen(at);
    if (arrowIndex >= 0 && (onScreen || most == 0)) return HideArrow();
    if (onScreen || !IsAlive() || _owner->GetAliveEnemyCount() > most) return;
    if (arrowIndex < 0) arrowIndex = hud->ShowEnemyArrow();
    hud->MoveEnemyArrow(arrowIndex, at);
}

// May be called at any time: the index of -1 means no arrow, and it is restored even when the HUD
// is gone.
void Enemy::HideArrow() {
    if (arrowIndex >= 0 && UIHud()) UIHud()->HideEnemyArrow(arrowIndex);
    arrowIndex = -1;
}

void Enemy::OnMove() {
    // Asked for each time: an element covers the tracks with another one, and leaves a new one behind.
    auto material = _track ? _track->material(enemyData_->trackMaterialConfig.materialIndex) : nullptr;
    if (!material || !material->Has(ShaderUtil::UVMap)) return;
    auto offset = material->GetTextureOffset(ShaderUtil::UVMap);
    offset.y -= platform::time::Delta() * MvSpd();
    // Starts over after a whole texture length. At speed 4 and 0.02 s a frame the offset falls by
    // 0.08, so the 13th frame passes -1 and goes back to 0.
    if (offset.y <= -1) offset.y = 0;
    material->SetTextureOffset(ShaderUtil::UVMap, offset);
}

} // namespace Tessar
