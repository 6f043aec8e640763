// A full fight: 400 bullets that fly, turn and leave trails among 40 enemies and 1,000 trigger volumes. Nobody is hit,
// so that all of them stay in flight.

#include <atomic>
#include <benchmark/benchmark.h>
#include <cstdlib>

#include "app/asset_bundle_loader.h"
#include "app/data/affix_config.h"
#include "combat/buff_factory.h"
#include "combat/bullets/bullet_group.h"
#include "combat/bullets/bullet_group_manager.h"
#include "combat/property.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "foundation/game_const.h"
#include "foundation/singleton.h"
#include "platform/core/random.h"
#include "platform/engine.h"
#include "platform/physics/collider.h"

// Only the total matters and no other data depends on it, so relaxed order is enough.
static std::atomic<int64_t> allocations;
// Replaces new for the whole program. The default array form ends here too, while over-aligned
// types use another operator and aren't counted.
void* operator new(size_t size) {
    allocations.fetch_add(1, std::memory_order_relaxed);
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
// The memory came from malloc, so both forms of delete must hand it to free.
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace {

using namespace Tessar;
using platform::SceneObject;
using platform::Vector3;

Vector3 Anywhere(float height = 0) {
    return {platform::random::Range(-15.f, 15.f), height, platform::random::Range(-15.f, 15.f)};
}

void AddEnemies(int count) {
    // All enemies share this one configuration. It is permanent, so the buff doesn't run out while
    // frames are measured.
    auto slow = std::make_shared<BuffGroupConfig>();
    slow->timeType = Buff::BuffTimeType::Permanent;
    slow->buffs.push_back({Buff::BuffType::ST_IceSpdDown, {"30"}});
    for (int i = 0; i < count; ++i) {
        auto enemy = platform::Make<Enemy>(1);
        auto body = SceneObject::Create("enemy");
        body->SetTag(GameTag::Enemy);
        body->SetLayer(GameLayer::Enemy);
        body->transform()->SetPosition(Anywhere());
        body->AddComponent<platform::CapsuleCollider>()->SetCenter({0, 1, 0});
        enemy->SetGameObject(body);
        // The enemy is put together by hand, so it gets its managers here, before the buff is
        // added below.
        enemy->propertyMgr = std::make_unique<Property::PropertyMgr>();
        enemy->propertyMgr->UnitProperty.hp = 100;
        enemy->buffMgr = std::make_unique<Buff::BuffMgr>();
        enemy->bIsActive = true;
        // The pool takes over the enemy. After the move only the returned reference may be used.
        auto added = EnemyManager::Instance().AddToPool(std::move(enemy));
        Buff::BuffHelper::AddBuffGroup(slow, nullptr, {added});
    }
}

void BulletsInFlight(benchmark::State& state) {
    platform::Engine engine;
    AssetBundleLoader::AnswerAssets();
    // A fixed seed puts everything in the same places on each run, which keeps results comparable.
    platform::random::Seed(1);
    AddEnemies(40);
    for (int i = 0; i < 1000; ++i) {
        auto volume = SceneObject::Create("volume");
        volume->transform()->SetPosition(Anywhere());
        volume->AddComponent<platform::BoxCollider>()->SetTrigger(true);
    }
    auto enemies = EnemyManager::Instance().GetAliveEnemyList();
    for (int64_t i = 0; i < state.range(0); ++i) {
        auto group = BulletGroupManager::Instance().SpwanBulletGroup(11);
        group->transform()->SetPosition(Anywhere(1));
        group->transform()->SetEulerAngles({0, platform::random::Range(0.f, 360.f), 0});
        // Targets are dealt out in turn: with 40 enemies in the list, bullets 0, 40 and 80 share
        // the first, and 400 bullets make ten for each. The remainder needs a list that isn't
        // empty, so the enemies must be added first.
        group->target = enemies[static_cast<size_t>(i) % enemies.size()];
        BulletGroupData data;
        data.bulletSpeed = 5;
        data.bulletLifeTime = 1e9f;
        data.bThroughWall = data.isThroughChar = true;
        data.follow = {true, false, 0, 1e9f};
        group->SetGroupData(data, {});
        group->StartMove();
    }
    // One second of flight (50 frames of 0.02 s) passes before counting starts, so that
    // allocations from the start of the fight stay out of the result.
    for (int i = 0; i < 50; ++i) engine.Frame(0.02f);
    int64_t before = allocations;
    for (auto _ : state) engine.Frame(0.02f);
    state.counters["allocations"] = benchmark::Counter(static_cast<double>(allocations - before), benchmark::Counter::kAvgIterations);
    // Must come before the end of the function, while the engine still exists.
    EndAllSingletons();
}
BENCHMARK(BulletsInFlight)->Arg(0)->Arg(400)->Unit(benchmark::kMicrosecond);

} // namespace
