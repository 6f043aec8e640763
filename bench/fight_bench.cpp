// A full fight without drawing: 400 bullets that fly, turn and leave trails among 1,000 trigger volumes and 40
// wandering enemies with buffs and affixes. Nobody is hit, so that all bullets stay in flight.

#include <benchmark/benchmark.h>

#include "app/asset_bundle_loader.h"
#include "app/data/affix_config.h"
#include "app/game.h"
#include "bench/allocations.h"
#include "combat/bullets/bullet_group.h"
#include "combat/bullets/bullet_group_manager.h"
#include "combat/effects/affix.h"
#include "combat/effects/buff_factory.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "foundation/random_mananger.h"
#include "foundation/singleton.h"
#include "platform/core/random.h"
#include "platform/engine.h"
#include "platform/physics/collider.h"

namespace {

using namespace Tessar;
using platform::SceneObject;
using platform::Vector3;

// A point in a square of 30 by 30 around the origin, which lies well within the floor.
Vector3 Anywhere(float height = 0) {
    return {platform::random::Range(-15.f, 15.f), height, platform::random::Range(-15.f, 15.f)};
}

// The limit of 1e9 seconds is never reached in a measurement, so the buff stays in place
// throughout. The group is const once returned, and many enemies can share it.
std::shared_ptr<const BuffGroupConfig> LongBuff(Buff::BuffType type, const char* value) {
    auto group = std::make_shared<BuffGroupConfig>();
    group->timeType = Buff::BuffTimeType::LimitedTime;
    group->duration = 1e9f;
    group->buffs.push_back({type, {value}});
    return group;
}

void AddEnemies(int count) {
    auto slow = LongBuff(Buff::BuffType::ST_IceSpdDown, "30");
    auto fire = std::make_shared<SkillConfig>();
    fire->type = Skill::SkillType::FireFlag;
    fire->TriggerSkillType = TriggerSkillType::BulletHit;
    fire->paramStrings = {"90", "2.5", "34", "40", "50"};
    // One configuration serves all affixes. Each enemy gets an Affix of its own that points to it.
    auto affixConfig = std::make_shared<AffixConfig>();
    affixConfig->buffs = {LongBuff(Buff::BuffType::ST_AtkFire, "5"), LongBuff(Buff::BuffType::ST_MvSpdPct, "10")};
    affixConfig->skills.emplace_back(fire);
    for (int i = 0; i < count; ++i) {
        // Two kinds of enemy take turns: even numbers get 1002, odd ones 1001, so 40 enemies are
        // 20 of each.
        int id = i % 2 ? 1001 : 1002;
        auto added =
            EnemyManager::Instance().SyncSpwanEnemyById(id, Anywhere(), nullptr, OpenCity::EnemyBorthType::Direct);
        Buff::BuffHelper::AddBuffGroup(slow, nullptr, {added});
        auto affix = platform::Make<Battle::Affix::Affix>();
        affix->config = affixConfig;
        // The target is set before the affix is moved into the enemy's manager, as the local
        // pointer is given away there.
        affix->target = added;
        added->AffixMgr->AddAffix(std::move(affix));
    }
}

void AddSurroundings() {
    auto floor = SceneObject::Create("floor");
    // The box is 1 high and its centre lies at -0.5, so its upper side is at height 0, where the
    // enemies are placed.
    floor->transform()->SetPosition({0, -0.5f, 0});
    floor->AddComponent<platform::BoxCollider>()->SetSize({100, 1, 100});
    for (int i = 0; i < 1000; ++i) {
        auto volume = SceneObject::Create("volume");
        volume->transform()->SetPosition(Anywhere());
        // As triggers the volumes report contact but block nobody's way.
        volume->AddComponent<platform::BoxCollider>()->SetTrigger(true);
    }
}

// Call it after AddEnemies: targets come from the list of living enemies, and with an empty list
// the remainder below would divide by zero.
void AddBullets(int64_t count) {
    auto enemies = EnemyManager::Instance().GetAliveEnemyList();
    for (int64_t i = 0; i < count; ++i) {
        auto group = BulletGroupManager::Instance().SpwanBulletGroup(11);
        group->transform()->SetPosition(Anywhere(1));
        group->transform()->SetEulerAngles({0, platform::random::Range(0.f, 360.f), 0});
        // Goes round the list, so 400 bullets on 40 living enemies give each of them ten.
        group->target = enemies[static_cast<size_t>(i) % enemies.size()];
        BulletGroupData data;
        data.bulletSpeed = 5;
        // Bullets neither run out of time nor stop at walls or characters, so their number stays
        // the same from the first frame to the last.
        data.bulletLifeTime = 1e9f;
        data.bThroughWall = data.isThroughChar = true;
        data.follow = {true, false, 0, 1e9f};
        group->SetGroupData(data, {});
        group->StartMove();
    }
}

// A frame at 30 a second.
void Frame(platform::Engine& engine) {
    EnemyManager::Instance().DoUpdate();
    EnemyManager::Instance().DoFixedUpdate();
    engine.Frame(1 / 30.0f);
}

// The order of the setup matters: seeds come before anything placed at random, assets before what
// is loaded, enemies before the bullets that aim at them.
void FullFight(benchmark::State& state) {
    RandomMananger::Instance().Init(1);
    platform::Engine engine;
    AssetBundleLoader::AnswerAssets();
    platform::random::Seed(1);
    SceneObject::Create("game")->AddComponent<Game>()->SetEnabled(false); // only its configuration
    AddSurroundings();
    AddEnemies(40);
    AddBullets(state.range(0));
    // That is four seconds of the fight.
    for (int i = 0; i < 120; ++i) Frame(engine); // until pools and lists have their size
    int64_t before = Allocations();
    for (auto _ : state) Frame(engine);
    auto taken = static_cast<double>(Allocations() - before);
    state.counters["allocations"] = benchmark::Counter(taken, benchmark::Counter::kAvgIterations); // a frame
    // The singletons go while the engine is still there, and the next call of the benchmark starts
    // afresh.
    EndAllSingletons();
}
// The run with 0 bullets gives the cost of enemies and surroundings alone, to be subtracted from
// the other.
BENCHMARK(FullFight)->ArgName("bullets")->Arg(0)->Arg(400)->Unit(benchmark::kMicrosecond);

} // namespace
