/*
 * Carries a boss from his set-up through the fight to what follows his death. Spawning resets the
 * state of one life, and EnterSearchState sets Sensitize, before which hits are ignored and he
 * isn't counted as fighting. TakeDamage then keeps the hit points, the bar, the energy drop and
 * the state machine in step. Death comes in through OnDieStateEnter and ends in OnDeathEnd, which
 * either leaves his body or plays a death model. Both ways call Beaten, take him out of the enemy
 * manager and finish with GoOn.
 */
#include "enemies/bosses/boss_common.h"

#include <limits>

#include "app/audio_manager.h"
#include "app/data/boss_config.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/holds.h"
#include "app/scene_main.h"
#include "app/venue.h"
#include "combat/property.h"
#include "dungeon/drop_manager.h"
#include "dungeon/dungeon.h"
#include "dungeon/room_manager.h"
#include "enemies/behaviour/enemy_fsm.h"
#include "enemies/enemy_manager.h"
#include "foundation/debugger.h"
#include "foundation/engine_wrappers.h"
#include "foundation/random_mananger.h"
#include "foundation/shader_util.h"
#include "foundation/timer.h"
#include "platform/animation/animator.h"
#include "platform/assets/template.h"
#include "platform/core/time.h"
#include "platform/render/renderer.h"
#include "ui/ui.h"
#include "ui/ui_hud.h"
#include "ui/ui_main.h"
#include "units/model_render_ctrl.h"
#include "units/player.h"
#include "units/unit_anim_events.h"
#include "units/unit_physics.h"

namespace Tessar {

using platform::Ref;
using platform::Transform;
using platform::Vector3;
using utils::Debugger;

namespace {

// Does nothing while the main panel isn't there.
void ShowBossHp(bool show, int hp, int maxHp) {
    if (auto main = UI::Panel<UIMain>()) main->ShowBossHp(show, hp, maxHp);
}

// One whose fight has begun, or null: in a city others may still be waiting.
Ref<Boss_Common> WhoFights() {
    for (auto& enemy : EnemyManager::Instance().GetAliveEnemyList())
        if (auto boss = platform::RefCast<Boss_Common>(enemy); boss && boss->Sensitize) return boss;
    return nullptr;
}

// After one has fallen the bar is that of the next.
void PassOnHpBar() {
    auto next = WhoFights();
    if (!next) return ShowBossHp(false, 0, 0);
    ShowBossHp(true, next->propertyMgr->UnitProperty.hp, next->HpMax());
}

} // namespace

// ---- set-up

void Boss_Common::InitComponents() {
    Enemy::InitComponents();
    transform()->SetLocalEulerAngles({0, 180, 0});
}

// Data of another type is replaced by a default BossConfig, so the rest of the class can use
// _bossCfg without a check. The list of turning parts is emptied first, as reading again would
// enter them twice. A part that isn't found is logged and left out.
void Boss_Common::ReadConfig() {
    Enemy::ReadConfig();
    _bossCfg = std::dynamic_pointer_cast<const BossConfig>(enemyData_);
    if (!_bossCfg) _bossCfg = std::make_shared<BossConfig>();
    _rotateNodes.clear();
    for (auto& config : _bossCfg->rotateNodes) {
        auto& node = _rotateNodes.emplace_back(config.rotateOffset, config.RotateAxis);
        for (auto& path : config.transformPaths) {
            if (auto part = transform()->Find(path)) node.nodes.push_back(part);
            else Debugger::LogError("boss {0} has no part {1} to turn", id, path);
        }
    }
}

void Boss_Common::InitFSM() {
    SetLayers(platform::Make<FSM::BossNormalFSM>(0, this), platform::Make<FSM::EnemyMoveFSM>(0, this));
}

void Boss_Common::OnSpwan() {
    Enemy::OnSpwan();
    // Assigns only the BossLife part of the object, which puts its fields back to their initial
    // values. A field that belongs to one life is reset by being declared there; hasDropEg is not
    // among them.
    static_cast<BossLife&>(*this) = {};
}

// The dead leave their body. One who is taken away alive ends like any other enemy.
void Boss_Common::OnDespwan() {
    if (IsAlive()) Enemy::OnDespwan();
    // Cleared for the dead as well; Die::OnUpdate tells the end of a death only while this is set.
    bIsActive = false;
}

void Boss_Common::EnterSearchState() {
    Enemy::EnterSearchState();
    if (!Sensitize) Cry(); // not before: he may have stood there since the place was built
    // Set after the cry, so he cries once a life. From here on TakeDamage accepts hits, and
    // WhoFights can find him.
    Sensitize = true;
}

// ---- each frame

void Boss_Common::StayInFight() {
    // He is put back only if he is outside again or still when more than a second has passed since
    // he was first found there. Coming back in between doesn't stop the timer, so a short leap
    // over the edge goes uncorrected. Without a room the general rule for enemies applies.
    constexpr float PutBackAfter = 1, Deepest = 10;
    if (!room || !room->gameObject()) return Enemy::StayInFight();
    Vector3 low = room->transform()->position(), at = transform()->position();
    // The room's position is its lowest corner; SizeX counts cells along x and SizeY along z.
    Vector3 high =
        low + Vector3(static_cast<float>(room->SizeX), 0, static_cast<float>(room->SizeY)) * RoomConst::RoomSize;
    bool fallen = at.y < low.y - Deepest;
    bool outside = at.x < low.x || at.x > high.x || at.z < low.z || at.z > high.z || fallen;
    if (!_outRoom) {
        if (!outside) return;
        _outRoom = true;
        _outRoomTimer = 0;
        Debugger::LogError("Boss坐标位置错误，待修正");
    }
    _outRoomTimer += platform::time::Delta();
    if (_outRoomTimer <= PutBackAfter) return;
    _outRoom = false;
    if (!outside) return;
    // Only a fall of more than 10 units below the floor brings him back to floor height; otherwise
    // he keeps the height he has.
    float height = fallen ? low.y : at.y;
    transform()->SetPosition(InFight({at.x, height, at.z}));
    Debugger::LogError("Boss坐标位置已修正");
}

// ---- behaviour

const std::vector<ActionGroupWrapper>& Boss_Common::ActionGroups() const {
    // While he backs off, PreDecision::ChoosePlan thus draws from the groups meant for it.
    return backAction ? _bossCfg->backActionGroups : Enemy::ActionGroups();
}

std::optional<Vector3> Boss_Common::BackDirection() const {
    // A value here also makes BackOff leave him alone, so that two ways of retreating don't
    // compete.
    return backAction ? std::optional(backDirection) : std::nullopt;
}

void Boss_Common::UpdateFreeMove() {
    if (!backAction && FixedMovePoints.empty()) Enemy::UpdateFreeMove();
}

// With turning parts, the body stays as it is and each part is set to its angle at once; `t`
// counts only for the body.
void Boss_Common::RotateToTarget(Vector3 position, float t) {
    if (_rotateNodes.empty()) return Enemy::RotateToTarget(position, t);
    float body = transform()->localEulerAngles().y;
    for (auto& [offset, axis, nodes] : _rotateNodes)
        for (auto& node : nodes) {
            Vector3 way = position - node->position();
            // Only the direction on the ground counts, so a higher or lower target doesn't tilt
            // the result.
            way.y = 0;
            if (platform::Length(way) < 0.01f) continue;
            // The angle of a part is set locally, so the turn of the body is taken off: a target
            // at 90 degrees, with the body at 30 and an offset of 10, gives 70. It goes to the
            // configured axis and leaves the other two as they are.
            float angle = platform::ToEuler(platform::LookRotation(way)).y - body + offset;
            Vector3 angles = node->localEulerAngles();
            (axis == RotateAxis::x ? angles.x : axis == RotateAxis::y ? angles.y : angles.z) = angle;
            node->SetLocalEulerAngles(angles);
        }
}

void Boss_Common::RandomAttackInterval() {
    auto& range = _bossCfg->attackIntervalRange;
    // The speed is the inverse of the interval: 2 seconds give 0.5 attacks a second. The range
    // must therefore stay above 0.
    propertyMgr->UnitProperty.atkSpd = 1 / RandomMananger::Instance().Next(range.min, range.max);
}

void Boss_Common::Announce(Ref<platform::SceneObject> place, platform::Action fight) {
    constexpr float Seconds = 3;
    UI::Open(UI::BOSS_WARNING);
    auto waits = std::make_shared<Hold>(Holds::controls); // goes with the timer, if the place does
    waits->Take();
    auto timer = Util::TimerManager::Instance().Create(Util::Timer::DEC, Seconds, place, false);
    // The warning is closed and the hold on the controls released before `fight` runs, so the
    // fight starts with neither in place.
    timer->EndHandler = [fight, waits] {
        UI::Close(UI::BOSS_WARNING);
        waits->Release();
        fight();
    };
}

// ---- hits

int Boss_Common::StepHp() const { return static_cast<int>(static_cast<float>(HpMax()) * _bossCfg->bossStepHpRate); }
// The smallest int sets no limit, so his hit points may fall below 0. A boss who must survive a
// hit overrides this.
int Boss_Common::LeastHp() const { return std::numeric_limits<int>::min(); }

// Nothing protects him, and nothing interrupts him. He is hit so often that solid paint would hide what he is up to.
void Boss_Common::TakeDamage(Battle::Damage& damage) {
    constexpr platform::Color HitPaint{1, 0, 0, 0.4f};
    // Such a hit leaves no trace: no number, no skills, no drop.
    if (!IsStepAlive() || !Sensitize) return;
    Ref<Unit> self = this;
    auto& config = GameContext::game->config;
    auto& drops = DropManager::Instance();
    auto color = damage.GetColor();
    int value = damage.CalcTotalDamage();
    // Noted before the loss, as OnHpChange at the end needs both values.
    int old = propertyMgr->UnitProperty.hp;
    LoseHp(value);
    // Applied before the bar, the drops and the check for death, so that they all see the limited
    // value.
    propertyMgr->UnitProperty.hp = std::max(propertyMgr->UnitProperty.hp, LeastHp());
    // The heavier he is, the less a shock moves him: 50 against a weight of 100 gives 0.5.
    shiftBackRate = static_cast<float>(damage.shock) / propertyMgr->UnitProperty.weight;
    Vector3 at = transform()->position();
    if (auto hud = UIHud()) hud->ShowHudNum(at, value, color, false, damage.GetMainDamageAttr());
    if (value >= 1) {
        if (damage.CloseAttack && RandomMananger::Instance().Next(0.0f, 1.0f) < config.CloseAttackEpDropRate)
            drops.DropEnergy(100, at, true, 0);
        // His own skills answer before those of the attacker, who may be missing. A hit below 1
        // triggers neither.
        TriggerSkill(TriggerSkillType::BeDamagedPost, {&damage, self, damage.source});
        if (damage.source) damage.source->TriggerSkill(TriggerSkillType::DmgPost, {&damage, self, damage.source});
    }
    int hp = propertyMgr->UnitProperty.hp; // those skills may have hit him again
    ShowBossHp(true, hp, HpMax());
    // The exchange is reached only once he is at or below the limit, so the flag is set by the
    // same hit that drops the energy, and later hits drop none.
    if (hp <= EnergyHp() && !std::exchange(hasDropEg, true)) drops.DropEnergy(200, at, true, 0);
    if (IsStepAlive()) RenderCtrl->ChangeMaterialColor(ShaderUtil::HitId, HitPaint, config.enemyMatColorTime);
    else FSM->SetTrigger(FSM::Enemy::EnemyFSMParam::Damage, true);
    OnHpChange(static_cast<float>(old), static_cast<float>(hp));
}

void Boss_Common::OnHpChange(float oldHp, float newHp) {
    auto step = static_cast<float>(StepHp());
    // True only for a hit that crosses the limit. With 1000 hit points and a rate of 0.4 it is
    // 400: going from 450 to 380 counts, from 380 to 300 doesn't. Without the points,
    // UpdateFreeMove works for him again.
    if (oldHp > step && newHp <= step) FixedMovePoints.clear(); // from now on he hunts
}

// ---- death

void Boss_Common::PlayMusicAfterFight() {
    if (SceneMain::Instance().BossTrainScene) return; // the next one waits there
    if (WhoFights()) return;
    auto& audio = AudioManager::Instance();
    auto& music = *audio.BGMConfig;
    auto& dungeon = SceneMain::Instance().Dungeon;
    // Outside of a dungeon the city's music returns; inside, the first entry with the style of the
    // current layer wins, and the default stays when none has it.
    if (!dungeon) return audio.PlayBGM(music.CityId);
    int id = music.DefaultBgm;
    for (auto& effect : music.styleEffects)
        if (dungeon->CurrentLayer && effect.style == dungeon->CurrentLayer->Style.smallStyle) {
            id = effect.bgmId;
            break;
        }
    audio.PlayBGM(id);
}

void Boss_Common::OnDieStateEnter() {
    Enemy::OnDieStateEnter();
    Venue::Here().BossFalls();
    // Ends the death at once, without a model swap. Die::OnUpdate will still ask for the end two
    // seconds later, which OnDeathEnd then ignores.
    if (_bossCfg->dieDirectCollection) return OnDeathEnd();
    if (auto config = _bossCfg->dieConfig.get()) SwapModel(*config);
}

void Boss_Common::SwapModel(const EnemyDieConfig& config) {
    auto model = config.dieModel.get();
    auto kept = transform()->Find(config.keepPoint);
    // The template itself is searched for the attachment point, so a swap that couldn't be
    // completed isn't even scheduled.
    if (!model || !kept || !model->object()->transform()->Find(config.keepPointAtDieModel)) return;
    Ref<Boss_Common> self = this;
    auto timer = Util::TimerManager::Instance().Create(Util::Timer::DEC, config.delay, gameObject(), false);
    timer->EndHandler = [self, model, kept, config = _bossCfg->dieConfig.get()] {
        // The renderers are collected before anything changes: if one path is missing, the swap is
        // given up with his look still whole. A part without a renderer is merely passed over.
        std::vector<Ref<platform::Renderer>> hidden;
        for (auto& path : config->hideRenders) {
            auto part = self->transform()->Find(path);
            if (!part) return;
            if (auto renderer = part->gameObject()->GetComponent<platform::Renderer>()) hidden.push_back(renderer);
        }
        auto shown = model->Instantiate(self->transform());
        shown->GetOrAddComponent<UnitAnimEvents>(); // his death is told by himself alone
        for (auto& renderer : hidden) renderer->SetEnabled(false);
        // What hangs on the kept point moves over to the new model and follows its animation from
        // now on.
        kept->SetParent(shown->transform()->Find(config->keepPointAtDieModel));
    };
}

// Only waits a frame and removes nothing; what becomes of the body is settled by GoOn.
platform::Routine Boss_Common::DieDestroy() { co_await platform::NextFrame{}; }

Ref<Transform> Boss_Common::Place() const { return Venue::Here().Grave(*this); }

void Boss_Common::OnDeathEnd() {
    // Reached both from OnDieStateEnter and from the Die state, so only the first call of a life
    // counts.
    if (std::exchange(_ended, true)) return;
    if (auto model = _bossCfg->deathModel.get()) return EndWithModel(*model);
    // His body moves to its resting place before he leaves the manager and the story goes on.
    transform()->SetParent(Place());
    Beaten();
    hasDropEg = false;
    PassOnHpBar();
    EnemyManager::Instance().DespwanBoss(this);
    GoOn();
}

// The boss is hidden but not destroyed, as his position and rotation are still read for the model
// and FinishModel is yet to run on him. The fight goes on only through the end event of the
// animation, so a death model needs an Animator that sends one.
void Boss_Common::EndWithModel(const platform::Template& model) {
    Physics->SetEnabled(false);
    gameObject()->SetActive(false);
    PassOnHpBar();
    auto shown = model.Instantiate(Place());
    shown->transform()->SetPosition(transform()->position());
    shown->transform()->SetRotation(transform()->rotation());
    auto animator = shown->GetComponentInChildren<platform::Animator>(true);
    if (!animator) return Debugger::LogError("没有对应的Animator组件");
    auto events = animator->gameObject()->GetOrAddComponent<EngineNative::AnimationEventWrapper>();
    events->AnimationEndAction = {this, &Boss_Common::FinishModel};
}

// Does for a death model what the rest of OnDeathEnd does for a body, once the animation has
// played.
void Boss_Common::FinishModel() {
    Beaten();
    EnemyManager::Instance().DespwanEnemy(this);
    GoOn();
}

void Boss_Common::GoOn() {
    // Holds the body rather than the boss, and checks it when called, since the venue may call
    // this later, when the body is already gone.
    auto removeBody = [body = gameObject()] {
        if (body) body->Destroy();
    };
    // True means that the venue has taken over, and the body with it; only otherwise does the
    // boss's own setting decide whether it is removed.
    if (Venue::Here().GoOn(*this, removeBody)) return;
    if (_bossCfg->detoryBossBody) removeBody();
}

} // namespace Tessar
