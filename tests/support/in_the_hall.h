/*
 * Starts the whole game and runs it until the hero can be steered in the hall, then lets tests
 * press keys, deal damage, give buffs and add enemies. These helpers act at once on the live
 * objects; what the game makes of them over time shows after the frames that a test runs through
 * WholeGame.
 */
#pragma once
// A whole game whose hero stands in the hall, as the player meets him.

#include "app/game.h"
#include "app/players/hands.h"
#include "combat/effects/buff.h"
#include "combat/effects/buff_factory.h"
#include "combat/property.h"
#include "combat/weapons/weapon_base.h"
#include "combat/weapons/weapon_ctrl.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "foundation/fsm.h"
#include "foundation/game_const.h"
#include "platform/animation/animator.h"
#include "platform/window/window.h"
#include "tests/support/whole_game.h"
#include "units/player_state.h"

namespace Tessar {

struct InTheHall : WholeGame {
    static constexpr int KeyB = 5, KeyD = 7, KeyE = 8, KeyQ = 20, KeySpace = 44; // their places on the keyboard
    using Param = FSM::Player::PlayerFSMParam;

    // The wait may run out without a hero. Its result is not used here, since a constructor can't
    // hold a fatal assertion; SetUp makes that check before the test body runs.
    InTheHall() {
        Start();
        StandsFreeIn(SceneType::Hall);
        hero = GameContext::hero;
    }
    // A fixture that overrides this has to call it first, or its tests may use an empty hero.
    void SetUp() override { ASSERT_TRUE(hero) << "nobody stands in the hall"; }

    void Key(int key, bool down) { Hands::Press(key, down); }
    bool Is(int state) const { return hero->FSM->IsInState(state); }
    Property::UnitProperty& Stats() { return hero->propertyMgr->UnitProperty; }

    // Without a direction hurtDir stays empty, which is not the same as a zero vector.
    void Hit(int value, std::optional<platform::Vector3> direction = {}) {
        Battle::Damage damage;
        damage.AddOne(value, Battle::DamageAttr::None);
        damage.hurtDir = direction;
        hero->TakeDamage(damage);
    }
    void Strike(Unit& unit, int value, int shock = 0) { // the hero does
        unit.TakeDamage(Battle::Damage().AddOne(value, Battle::DamageAttr::None).SetShock(shock).SetSource(hero));
    }
    static int Hp(const Unit& unit) { return unit.propertyMgr->UnitProperty.hp; }
    void Give(Buff::BuffType type, std::vector<std::string> params, SourceId source = nullptr) {
        Buff::BuffHelper::AddPermanentBuff(type, std::move(params), source, hero);
    }
    // EnemyManager's pool owns the enemy; the caller gets a reference to it.
    platform::Ref<Enemy> AddEnemy(platform::Vector3 position, float fixedPlayerViewRange = 0);

    platform::Ref<Player> hero;
};

} // namespace Tessar
