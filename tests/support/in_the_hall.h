#pragma once
// A whole game whose hero stands in the hall, as the player meets him.

#include <functional>
#include <gmock/gmock.h>

#include "app/game.h"
#include "app/game_context.h"
#include "app/run.h"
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
#include "platform/core/time.h"
#include "platform/window/window.h"
#include "tests/support/log_capture.h"
#include "tests/support/stored_data.h"
#include "units/player.h"
#include "units/player_state.h"

namespace Tessar {

struct InTheHall : testing::Test {
    static constexpr int KeyB = 5, KeyD = 7, KeyE = 8, KeyQ = 20, KeySpace = 44; // their places on the keyboard
    using Param = FSM::Player::PlayerFSMParam;

    InTheHall() {
        game = std::make_unique<GameRun>();
        for (int i = 0; i < 300 && !(GameContext::hero && GameContext::hero->EnableInput()); ++i) Frame();
        hero = GameContext::hero;
    }
    void SetUp() override { ASSERT_TRUE(hero) << "nobody stands in the hall"; }

    void Frame() { game->engine().Frame(1 / 30.0f); }
    void Seconds(float seconds) {
        for (int frames = platform::RoundToInt(seconds * 30); frames > 0; --frames) Frame();
    }
    bool FramesUntil(float seconds, const std::function<bool()>& reached) { // false when they are over before
        for (int frame = 0; frame < seconds * 30 && !reached(); ++frame) Frame();
        return reached();
    }
    void Key(int key, bool down) {
        using platform::window::Event;
        platform::window::Post({.kind = down ? Event::Kind::KeyDown : Event::Kind::KeyUp, .key = key});
    }
    bool Is(int state) const { return hero->FSM->IsInState(state); }
    Property::UnitProperty& Stats() { return hero->propertyMgr->UnitProperty; }

    void Hit(int value, std::optional<platform::Vector3> direction = {}) {
        Battle::Damage damage;
        damage.AddOne(value, Battle::DamageAttr::None);
        damage.hurtDir = direction;
        hero->TakeDamage(damage);
    }
    void Give(Buff::BuffType type, std::vector<std::string> params, SourceId source = nullptr) {
        Buff::BuffHelper::AddPermanentBuff(type, std::move(params), source, hero);
    }
    platform::Ref<Enemy> AddEnemy(platform::Vector3 position, float fixedPlayerViewRange = 0) {
        auto config = std::make_shared<EnemyConfig>();
        config->enemyId = 1001;
        config->fixedPlayerViewRange = fixedPlayerViewRange;
        auto enemy = platform::Make<Enemy>(config);
        auto body = platform::SceneObject::Create("enemy");
        body->AddComponent<platform::Animator>();
        enemy->SetGameObject(body);
        enemy->transform()->SetPosition(position);
        enemy->Init();
        enemy->propertyMgr->UnitProperty.hp = 10;
        enemy->bIsActive = true;
        platform::Ref<Enemy> added = enemy.get();
        EnemyManager::Instance().AddToPool(std::move(enemy));
        return added;
    }

    LogCapture log;
    StoredData stored;
    std::unique_ptr<GameRun> game;
    platform::Ref<Player> hero;
};

} // namespace Tessar
