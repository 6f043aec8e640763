/*
 * Carries out the special actions that go with enemy attacks, with one class for each kind of
 * skill. SkillCtrl makes a skill for an action's configuration, keeps it and hands out the same
 * object at the next use, so OnEnter has to reset timers and flags. OnStay then advances the skill
 * by the frame time, and Stop ends it through OnExit. Whatever a skill changes on its owner, such
 * as speed, layer, buffs or animator values, it must put back on every way out, also when it is
 * cut short.
 */
#include "enemies/behaviour/enemy_skill.h"

#include <algorithm>

#include "app/data/enemy_config.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "combat/effects/buff.h"
#include "combat/effects/buff_factory.h"
#include "combat/property.h"
#include "dungeon/decorate.h"
#include "enemies/behaviour/plans.h"
#include "enemies/bosses/boss_common.h"
#include "enemies/enemy_manager.h"
#include "foundation/debugger.h"
#include "foundation/follow_target.h"
#include "foundation/game_const.h"
#include "foundation/math_utils.h"
#include "foundation/random_mananger.h"
#include "foundation/string_utils.h"
#include "platform/animation/animator.h"
#include "platform/assets/template.h"
#include "platform/core/time.h"
#include "platform/physics/character_controller.h"
#include "platform/physics/physics.h"
#include "platform/scene/layers.h"
#include "units/game_util.h"
#include "units/player.h"
#include "units/unit_physics.h"

namespace Tessar::Skill::Enemy {

using platform::Ref;
using platform::SceneObject;
using platform::Vector3;

void EnemySkill::Stop() {
    // Running is cleared before OnExit is called, so a second Stop, even one from within OnExit,
    // does nothing.
    if (std::exchange(Running, false)) OnExit();
}

namespace {

// Jumps onto the target.
class Skill_Jumper : public EnemySkill {
public:
    void OnEnter() override {
        // Has to come first: curYSpeed below starts from the jumpYSpeed that it reads.
        InitJumpConfig();
        if (auto target = Owner->GetTarget()) Owner->RotateToTarget(target->transform()->position(), 1);
        hasCrash = false;
        curYSpeed = jumpYSpeed;
        Owner->SetAniTrigger("BIsJump");
        Owner->Physics->Fly = true;
    }
    void OnStay() override {
        curYSpeed += jumpAcc * platform::time::Delta();
        Owner->MoveAt(jumpSpeed, Owner->transform()->forward() * jumpSpeed + Vector3(0, curYSpeed, 0));
        auto target = Owner->GetTarget();
        constexpr float Touch = 0.8f;
        if (!target || hasCrash) return;
        if (platform::Distance(Owner->transform()->position(), target->transform()->position()) > Touch) return;
        // A hero without the Player tag isn't hit. hasCrash stays false then, so the jump can
        // still hit in a later frame.
        if (target->Type == Unit::TYPE_HERO && target->gameObject()->tag() != GameTag::Player) return;
        hasCrash = true;
        Hit(*Owner, *target);
    }
    void OnExit() override {
        Owner->Physics->Fly = false;
        Owner->RestoreMoveSpeed();
        Vector3 at = Owner->transform()->position();
        // Frame steps don't add up to exactly the height of the start, and the jump may be cut
        // short in the air, so the enemy is set down explicitly.
        Owner->transform()->SetPosition(MathUtils::Flat(at));
    }

private:
    // It comes down again when the clip is over.
    void InitJumpConfig() {
        auto& config = *Owner->GetEnemyData();
        jumpSpeed = config.jumpSpeed;
        jumpYSpeed = config.jumpYSpeed;
        auto clips = Owner->Animator->controller->AllClips();
        auto jump = std::ranges::find(clips, "Jump", [](auto& clip) { return clip->name; });
        // The clip's length at the speed it is played with: 1 second at a rate of 2 takes 0.5
        // seconds. Without a "Jump" clip it is -1, which the next check catches together with zero
        // and NaN.
        float time = jump == clips.end() ? -1 : (*jump)->length / config.jumpAniSpeed;
        if (!(time > 0))
            return utils::Debugger::LogError("enemy jump length read error of id " + std::to_string(Owner->id));
        Owner->SetAniFloat("JumpRate", config.jumpAniSpeed);
        // Chosen so that the height is back at zero when the clip ends: v * t + a * t * t / 2 = 0
        // gives a = -2 * v / t. With a speed of 6 and 1.5 seconds that is 6 / -0.75 = -8; the
        // enemy is highest after 0.75 seconds, at 2.25.
        jumpAcc = jumpYSpeed / (-0.5f * time);
    }

    bool hasCrash = false; // it has hit in this jump
    float curYSpeed = 0, jumpSpeed = 0, jumpYSpeed = 0, jumpAcc = 0;
};

// Runs straight ahead until something is in the way, then steps back.
class Skill_Charge : public EnemySkill {
public:
    // The warning comes before the charge itself. Its effect is made once, as a child of the
    // owner, and afterwards only shown and hidden.
    void OnPreEnter() override {
        auto& effect = Config->ChargeParam.warningEffectPref;
        if (!warningEffect && effect) {
            warningEffect = effect->Instantiate(Owner->transform());
            warningEffect->transform()->SetLocalPosition({0, 0.25f, 0});
            warningEffect->transform()->SetLocalEulerAngles(Vector3(0));
        }
        Show(warningEffect, true);
    }
    void OnEnter() override {
        if (!chargeSpeedLine)
            if (auto line = Owner->transform()->Find("ChargeSpeedLine")) chargeSpeedLine = line->gameObject();
        Show(chargeSpeedLine, true);
        Show(warningEffect, false);
        // The two flags make up the phases: isCharging while it runs, needBack while it steps
        // back, and neither once it is done.
        isCharging = true;
        needBack = false;
        chargeTime = backTimer = 0;
        // On another layer it can pass through characters. EndCharge puts the layer back, so each
        // way out of a charge must lead through it.
        if (Config->ChargeParam.isThroughChar) Owner->gameObject()->SetLayer(GameLayer::VirtualEnemy);
        Owner->Physics->SetOnControllerAction({this, &Skill_Charge::OnControllerEnter});
    }
    void OnStay() override {
        if (isCharging) return ChargingUpdate();
        if (!needBack) return;
        backTimer += platform::time::Delta();
        if (backTimer >= backTime) EndBack();
        else Owner->MoveAt(-Owner->BaseMoveSpeed(), Owner->transform()->forward());
    }
    void OnExit() override {
        // EndCharge sets needBack, so the next line ends that phase as well: a charge that is cut
        // short has no step back. The order of the two matters.
        if (isCharging) EndCharge();
        if (needBack) EndBack();
        Show(warningEffect, false);
    }
    // EndAll calls this also for a skill that isn't running, so a warning shown by OnPreEnter
    // disappears even if OnEnter never followed. After a normal exit both flags are false and
    // little is left to do.
    void OnAllExit() override { OnExit(); }

private:
    static void Show(Ref<SceneObject> object, bool on) {
        if (object) object->SetActive(on);
    }

    void ChargingUpdate() {
        auto& config = Owner->GetEnemyData()->enemyProperty;
        chargeTime += platform::time::Delta();
        if (chargeTime >= config.enemyChargeTime) return EndCharge();
        Vector3 ahead = Owner->transform()->forward();
        // All has every bit set, so the XOR takes these three layers out. The ray doesn't see
        // other enemies, bullets or walls.
        constexpr uint32_t obstacles =
            platform::layers::All ^ platform::layers::Set({GameLayer::Enemy, GameLayer::Bullet, GameLayer::Wall});
        auto hit = platform::physics::Raycast(Owner->transform()->position() + platform::Up * 0.5f, ahead,
                                              config.enemyChargeRaycastRange, {.layers = obstacles});
        if (hit && GameUtil::CheckPlayer(hit->collider, true)) {
            Hit(*Owner, *GameContext::hero, ahead);
            // A charge through characters goes on after the hit, until its time is up or an
            // obstacle ends it.
            if (!Config->ChargeParam.isThroughChar) EndCharge();
            return;
        }
        if (hit && !RunsOver(*hit->collider->gameObject())) return EndCharge();
        Owner->MoveAt(config.enemyChargeSpeed, ahead);
    }

    // Says whether the charge goes on in spite of what the ray has met. The tag alone is enough
    // for an object without Decorate; one with it must also be of the Breakable type.
    static bool RunsOver(SceneObject& object) {
        if (object.tag() != GameTag::Breakable) return false;
        auto prop = object.GetComponent<Decorate>();
        return !prop || prop->type == DecorateType::Breakable;
    }

    // Ends the run but not the skill: with needBack set, OnStay goes on with the step back.
    void EndCharge() {
        isCharging = false;
        Owner->RestoreMoveSpeed();
        Show(chargeSpeedLine, false);
        // Not every animator has this parameter, so it is asked for first.
        if (Owner->HasParam("ChargeEnd")) Owner->SetAniTrigger("ChargeEnd");
        needBack = true;
        if (Config->ChargeParam.isThroughChar) Owner->gameObject()->SetLayer(GameLayer::Enemy);
        Owner->Physics->SetOnControllerAction(nullptr);
    }

    void EndBack() {
        backTimer = 0;
        needBack = false;
        Owner->RestoreMoveSpeed();
    }

    // Called when the body touches something. The ray lets the charge run on towards breakable
    // props, and here they break on contact.
    void OnControllerEnter(const platform::ControllerHit& hit) {
        auto object = hit.collider->gameObject();
        auto prop = object->tag() == GameTag::Breakable ? object->GetComponent<Decorate>() : nullptr;
        if (!isCharging || !prop) return;
        // It takes a hit but stays whole, and no KillUnit skills are triggered for it.
        if (prop->type == DecorateType::Unbreakable) return prop->Hit(0);
        prop->BreakDecorate(0);
        Owner->TriggerSkill(TriggerSkillType::KillUnit, {.prop = prop});
    }

    bool isCharging = false, needBack = false;
    float chargeTime = 0, backTimer = 0; // seconds
    static constexpr float backTime = 0.5f;
    Ref<SceneObject> warningEffect, chargeSpeedLine; // or null
};

// Moves along during an attack.
class Skill_MoveAttack : public EnemySkill {
public:
    void OnEnter() override {
        // Set once at the start and in force until OnExit restores the speed, so no OnStay is
        // needed.
        Owner->MoveAt(Config->forward ? Config->skillMoveSpeed : -Config->skillMoveSpeed,
                      Owner->transform()->forward());
    }
    void OnExit() override { Owner->RestoreMoveSpeed(); }
};

// Leaps up, and lands where its mark on the ground has followed the target.
class Skill_FlyFall : public EnemySkill {
public:
    void OnEnter() override {
        // The skill names itself as the source, so that OnExit can remove the invincibility of
        // this leap and leave one from elsewhere alone.
        Buff::BuffHelper::AddBuffGroup(7, this, {Owner});
        // Stays at 0 until Land sets it back to 1.
        Owner->SetAniFloat("AttackSpeed", 0);
        _timer = 0;
        auto target = Owner->GetTarget();
        auto& effect = Config->FlyFallParam.warningEffectPref;
        // Without an effect or a target there is no mark, and Land then leaves the enemy where it
        // is.
        if (flyFallWarningEffect || !effect || !target) return;
        flyFallWarningEffect = effect->Instantiate();
        flyFallWarningEffect->transform()->SetPosition(target->transform()->position());
        followScript = flyFallWarningEffect->AddComponent<FollowTarget>();
        followScript->target = target->transform();
    }
    void OnStay() override {
        auto& times = Config->FlyFallParam;
        float before = _timer;
        _timer += platform::time::Delta();
        // Each time counts from the one before. With 1, 0.5 and 0.2 seconds the mark stops at 1.0,
        // the enemy lands at 1.5 and the damage comes at 1.7. A long frame may pass several of
        // them at once, so they are handled in this order.
        float follow = times.warningEffectFollowTime, land = follow + times.warningEffectTime;
        if (Passes(follow, before, _timer)) StopFollowing();
        if (Passes(land, before, _timer)) Land();
        if (!Passes(land + times.takeDamageTime, before, _timer)) return;
        auto target = Owner->GetTarget();
        if (!target) return;
        Vector3 way = target->transform()->position() - Owner->transform()->position();
        if (platform::Length(way) <= times.takeDamageRange) Hit(*Owner, *target, platform::Normalize(way));
    }
    void OnExit() override {
        // If the leap is cut short, the enemy still needs a proper place to come down. After a
        // normal landing the mark is gone, and these two calls move nothing.
        StopFollowing();
        Land();
        Owner->buffMgr->RemoveBuffByTypeAndSource(Buff::BuffType::ST_Invincible, this);
    }

private:
    // From now on it shows where he will land: never behind a barrier from where he couldn't come back.
    void StopFollowing() {
        if (!followScript) return;
        flyFallWarningEffect->RemoveComponent(followScript);
        auto mark = flyFallWarningEffect->transform();
        Vector3 target = MathUtils::Flat(mark->position()), near = Owner->InFight(target);
        // A way to a corner may end on the other side of the room's wall.
        Vector3 end = Owner->InFight(Owner->Physics->WayEnd(near));
        auto wall = platform::physics::Raycast(end + platform::Up, near - end, platform::Distance(end, near),
                                               {.layers = 1u << GameLayer::Wall});
        // The nearer point is kept unless a wall stands between it and the end of the way there;
        // then that end is taken, because the enemy can reach it on foot. Fits may still shift the
        // result.
        Vector3 place = Fits(wall ? end : near, target);
        mark->SetPosition({place.x, mark->position().y, place.z});
    }

    // The place, or else the one around it that is nearest to the target and has room for its body. Between props and
    // walls it would be stuck, and lie on who is there.
    Vector3 Fits(Vector3 place, Vector3 target) const {
        constexpr float Step = 0.2f, Furthest = 2.4f;
        constexpr int Directions = 12;
        constexpr uint32_t solid = platform::layers::Set({GameLayer::Default, GameLayer::Wall, GameLayer::Decorate});
        auto body = Owner->Physics->CharCtrl();
        if (!body) return place;
        auto isFree = [&](Vector3 at) {
            // The body's capsule, lifted by 0.1 so that the floor doesn't count as an obstacle.
            // With height 2 and radius 0.5 the centre is at 1.1 and the straight part reaches 0.5
            // up and down, which leaves the lowest point at 0.1.
            platform::physics::Shape shape{.center = at + platform::Up * (body->height / 2 + 0.1f),
                                           .radius = body->radius};
            // A body lower than twice its radius would give a negative value; it becomes a sphere
            // instead.
            shape.half.y = std::max(body->height / 2 - body->radius, 0.0f);
            return platform::physics::OverlapAll(shape, {.layers = solid}).empty();
        };
        if (isFree(place)) return place;
        std::optional<Vector3> best;
        // Goes outwards in rings, with directions 30 degrees apart. The first free spot isn't the
        // answer, since what counts is the distance to the target and not to the place, so all
        // rings are searched.
        for (float far = Step; far <= Furthest; far += Step)
            for (int i = 0; i < Directions; ++i) {
                Vector3 way = platform::FromEuler({0, i * 360.0f / Directions, 0}) * platform::Forward;
                Vector3 at = place + way * far;
                // This comparison is cheap and spares the physics queries for spots that couldn't
                // win.
                if (best && platform::Distance(at, target) >= platform::Distance(*best, target)) continue;
                if (!isFree(at)) continue;
                // A free spot may lie behind a wall, so the straight line from the place must be
                // clear too.
                if (!platform::physics::Raycast(place + platform::Up, way, far, {.layers = 1u << GameLayer::Wall}))
                    best = at;
            }
        // With no room anywhere around, it lands at the place itself.
        return best.value_or(place);
    }

    void Land() {
        if (flyFallWarningEffect) {
            Owner->transform()->SetPosition(MathUtils::Flat(flyFallWarningEffect->transform()->position()));
            flyFallWarningEffect->Destroy();
        }
        Owner->SetAniFloat("AttackSpeed", 1);
    }

    Ref<SceneObject> flyFallWarningEffect; // the mark; null once it has landed
    Ref<FollowTarget> followScript;
    float _timer = 0;
};

// Blows up, and hurts everybody around, itself included.
class Skill_Bomber : public EnemySkill {
public:
    void OnEnter() override {
        // Made at the first use and only switched on and off later. If it can't be made, the blast
        // still does its damage.
        if (!bombEffect) {
            bombEffect = ResourceManager::Instance().Instantiate("Prefabs/Effect/bomb03.prefab", Owner->transform());
            if (bombEffect) bombEffect->transform()->SetLocalPosition(Vector3(0));
        }
        if (bombEffect) bombEffect->SetActive(true);
        _timer = 0;
    }
    void OnStay() override {
        float before = _timer;
        _timer += platform::time::Delta();
        if (Passes(Config->BomberParam.damageDelay, before, _timer)) BombDamage();
    }
    void OnExit() override {
        if (bombEffect) bombEffect->SetActive(false);
    }

private:
    void BombDamage() {
        auto hero = GameContext::hero;
        Vector3 at = Owner->transform()->position();
        Battle::Damage damage;
        damage.AddOne(Config->BomberParam.damageValue, Battle::DamageAttr::None).SetShock(20).SetSource(Owner);
        if (hero) damage.SetHurtDir(hero->transform()->position() - at);
        auto near = [&](const Unit& unit) {
            return platform::Distance(unit.transform()->position(), at) <= Config->BomberParam.damageRange;
        };
        if (GameUtil::CheckPlayerTag() && near(*hero)) hero->TakeDamage(damage);
        // The owner is at distance 0, so while it is in this list the blast hits it too.
        for (auto& enemy : EnemyManager::Instance().GetAliveEnemyList())
            if (enemy && near(*enemy)) enemy->TakeDamage(damage);
    }

    Ref<SceneObject> bombEffect;
    float _timer = 0;
};

// Calls others, of one kind at each use.
class Skill_CallEnemy : public EnemySkill {
public:
    void Init() override {
        std::string_view list = Config->callEnemyId;
        while (!list.empty()) {
            auto part = list.substr(0, list.find(','));
            // Takes the comma along with the number; min is for the last part, which has no comma
            // after it. "12,x,7" gives 12 and 7, since what isn't a number is skipped.
            list.remove_prefix(std::min(list.size(), part.size() + 1));
            if (auto id = ReadInt(part)) enemyIds.push_back(*id);
        }
    }
    void OnEnter() override {
        // 0 stands for nobody to call, and CallEnemy returns at once on it.
        _randomEnemyId = enemyIds.empty() ? 0 : RandomMananger::Instance().Select(enemyIds);
        _firePoint = Config->firePoint.empty() ? nullptr : Owner->transform()->FindDeep(Config->firePoint);
        if (!_firePoint) _firePoint = Owner->transform();
        _time = _lastRunTime = 0;
        CallEnemy();
    }
    void OnStay() override {
        _time += platform::time::Delta();
        if (_time < _lastRunTime + Config->callEnemyGap) return;
        // Adds the gap rather than taking over _time, so late frames don't push later calls back.
        // With a gap of 2 seconds the calls are due at 0, 2 and 4, the first of them from OnEnter.
        _lastRunTime += Config->callEnemyGap;
        CallEnemy();
    }

private:
    void CallEnemy() {
        auto& manager = EnemyManager::Instance();
        if (_randomEnemyId <= 0) return;
        // Counts all living enemies of this kind, whoever called them, so several callers share
        // the limit.
        if (manager.GetAliveEnemyCountById(_randomEnemyId) >= Owner->GetEnemyData()->callEnemyLimit) return;
        constexpr float Room = 1.5f;                                           // that it keeps before a wall
        float ahead = GameContext::game->config.openCityConfig.runToBattleDis; // it runs there, from here
        auto eyes = Owner->transform()->position() + platform::Up;
        // The ray is longer than the run by Room, to find walls just beyond its end. For a run of
        // 6 it reaches 7.5: a wall at 7 shortens the run to 5.5, and one at 1 shortens it to 0.
        if (auto wall = platform::physics::Raycast(eyes, _firePoint->forward(), ahead + Room,
                                                   {.layers = 1u << GameLayer::Wall}))
            ahead = std::max(wall->distance - Room, 0.0f);
        Vector3 heading = _firePoint->eulerAngles();
        manager.CreateEnemyById(
            _randomEnemyId, _firePoint->position() + _firePoint->forward() * ahead,
            [heading](Ref<Tessar::Enemy> enemy) { enemy->transform()->SetEulerAngles(heading); },
            OpenCity::EnemyBorthType::RunToPoint);
    }

    std::vector<int> enemyIds;
    int _randomEnemyId = 0;
    Ref<platform::Transform> _firePoint;
    float _time = 0, _lastRunTime = 0; // seconds
};

// Null means that the action has no skill object of its own. AddSkill and GetOrAddSkill pass that
// on, so their callers must expect it.
platform::Own<EnemySkill> MakeSkill(EnemySkillType type) {
    switch (type) {
    case EnemySkillType::Jumper: return platform::Make<Skill_Jumper>();
    case EnemySkillType::Charge: return platform::Make<Skill_Charge>();
    case EnemySkillType::MoveAttack: return platform::Make<Skill_MoveAttack>();
    case EnemySkillType::FlyFall: return platform::Make<Skill_FlyFall>();
    case EnemySkillType::Bomber: return platform::Make<Skill_Bomber>();
    case EnemySkillType::CallEnemy: return platform::Make<Skill_CallEnemy>();
    case EnemySkillType::None:
    case EnemySkillType::Affix: break; // the attack itself triggers that one
    }
    return nullptr;
}

} // namespace

Ref<EnemySkill> SkillCtrl::GetSkill(const SingleAction& skillActionConfig) const {
    // Compares addresses, not contents: two actions with equal values still get a skill each.
    auto found = std::ranges::find(Skills, &skillActionConfig, [](auto& skill) { return skill->Config.get(); });
    return found == Skills.end() ? nullptr : found->get();
}

Ref<EnemySkill> SkillCtrl::AddSkill(std::shared_ptr<const SingleAction> skillActionConfig) {
    auto skill = MakeSkill(skillActionConfig->skillId);
    if (!skill) return nullptr;
    skill->Owner = Owner;
    skill->Config = std::move(skillActionConfig);
    // Init may read Config, as Skill_CallEnemy does, so both members are set before it.
    skill->Init();
    Skills.push_back(std::move(skill));
    return Skills.back().get();
}

Ref<EnemySkill> SkillCtrl::GetOrAddSkill(std::shared_ptr<const SingleAction> skillActionConfig) {
    auto skill = GetSkill(*skillActionConfig);
    return skill ? skill : AddSkill(std::move(skillActionConfig));
}

// Callers loop over this copy, so a skill that changes the list from one of its callbacks doesn't
// disturb the loop.
std::vector<Ref<EnemySkill>> SkillCtrl::Snapshot() const {
    std::vector<Ref<EnemySkill>> skills;
    for (auto& skill : Skills) skills.emplace_back(skill.get());
    return skills;
}

void SkillCtrl::EndAll() {
    // Everything that runs is stopped before the first OnAllExit, which then reaches the idle
    // skills as well. The second snapshot includes skills that were added in the meantime.
    for (auto& skill : Snapshot()) skill->Stop();
    for (auto& skill : Snapshot()) skill->OnAllExit();
}

} // namespace Tessar::Skill::Enemy
