/*
 * Builds by hand a small battlefield in a stepped World: a hero with weapons, state machine and
 * 100 points of health, published as GameContext::hero, and targets that AddTarget hands over to
 * EnemyManager. Damage that reaches a target ends in its two lists, where a test reads it. OneBuff
 * makes the config of a buff in code, so that no asset has to be written for it.
 */
#pragma once
// Units for tests of the combat rules: a hero whose weapons are real, and enemies that only count what they take.

#include <gtest/gtest.h>

#include "app/data/player_config.h"
#include "app/game.h"
#include "app/game_context.h"
#include "combat/effects/affix.h"
#include "combat/effects/buff_factory.h"
#include "combat/property.h"
#include "combat/skills/affix_skill_ctrl.h"
#include "combat/weapons/weapon_base.h"
#include "combat/weapons/weapon_ctrl.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "foundation/fsm.h"
#include "tests/support/log_capture.h"
#include "tests/support/world.h"
#include "units/player.h"
#include "units/player_guide_ctrl.h"
#include "units/player_state.h"

namespace Tessar {

class Target : public Enemy {
public:
    Target();
    std::vector<int> hits; // total of each
    // Grows together with `hits`: the same index in both lists means the same blow.
    std::vector<Battle::DamageAttr> elements;
    // Doesn't call Enemy's version, so a target loses no health here and can be struck as often as
    // a test likes.
    void TakeDamage(Battle::Damage& damage) override {
        hits.push_back(damage.CalcTotalDamage());
        elements.push_back(damage.GetMainDamageAttr());
    }
};

struct Fight : testing::Test {
    explicit Fight(std::map<std::string, std::string> files = {}) : world(std::move(files)) {
        platform::SceneObject::Create("game")->AddComponent<Game>()->SetEnabled(false); // only its configuration
        auto body = platform::SceneObject::Create("hero");
        for (auto* bone : {"right", "left", "back", "fire"}) platform::SceneObject::Create(bone, body->transform());
        hero->SetGameObject(body);
        hero->Type = Unit::TYPE_HERO;
        // The qualified name runs Unit's own version, even where a derived class overrides it.
        hero->Unit::InitComponents();
        hero->FSM = std::make_unique<FSM::FSMCtrl>();
        hero->FSM->MakeTrigger(FSM::Player::PlayerFSMParam::Idle);
        auto config = std::make_shared<PlayerConfig>();
        // The same four names as the children of the hero's body above; keep both lists alike.
        config->playerPoint = {"right", "left", "back", "fire"};
        hero->playerConfig = config;
        auto stats = std::make_unique<Property::PlayerPropertyMgr>();
        stats->UnitProperty.atk = 10;
        stats->UnitProperty.hp = stats->UnitProperty.hpMax = 100;
        stats->UnitProperty.ep = stats->UnitProperty.epMax = 100;
        // The move empties `stats`, so the values have to be filled in before it.
        hero->propertyMgr = std::move(stats);
        hero->WeaponCtrl = std::make_unique<WeaponCtrl>(hero.get());
        hero->WeaponCtrl->UpdateWeaponTransform();
        hero->PlayerGuideCtrl = std::make_unique<PlayerGuideCtrl>(hero.get());
        GameContext::hero = hero.get();
    }

    // The reference lasts as long as this propertyMgr does; take a new one after replacing it.
    Property::UnitProperty& Stats() { return hero->propertyMgr->UnitProperty; }

    platform::Ref<Target> AddTarget(platform::Vector3 position) {
        auto target = platform::Make<Target>();
        target->SetGameObject(platform::SceneObject::Create("target"));
        target->transform()->SetPosition(position);
        target->Type = Unit::TYPE_ENEMY;
        target->Unit::InitComponents();
        target->propertyMgr = std::make_unique<Property::EnemyPropertyMgr>();
        target->propertyMgr->UnitProperty.hp = target->propertyMgr->UnitProperty.hpMax = 400;
        target->propertyMgr->UnitProperty.atkSpd = 2;
        target->bIsActive = true;
        platform::Ref<Target> added = target.get();
        EnemyManager::Instance().AddToPool(std::move(target));
        return added;
    }

    // Members are made in this order and destroyed in reverse. The hero therefore finds the engine
    // running when he is made, and is gone before World resets GameContext and ends the
    // singletons.
    World world;
    LogCapture log;
    platform::Own<Player> hero = platform::Make<Player>();
};

// A buff group of one buff, without a file.
inline std::shared_ptr<BuffGroupConfig> OneBuff(Buff::BuffType type, std::vector<std::string> params,
                                                float duration = 0) {
    auto config = std::make_shared<BuffGroupConfig>();
    // A duration of 5 gives a limited buff. The default of 0, like a negative number, gives a
    // permanent one.
    config->timeType = duration > 0 ? Buff::BuffTimeType::LimitedTime : Buff::BuffTimeType::Permanent;
    config->duration = duration;
    config->buffs.push_back({type, std::move(params)});
    return config;
}

} // namespace Tessar
