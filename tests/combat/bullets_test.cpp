// Whole shots, from the emitter to those who are hit. Figures are worked out by hand.

#include <gmock/gmock.h>

#include "app/asset_bundle_loader.h"
#include "app/audio_manager.h"
#include "app/data/enemy_config.h"
#include "app/game.h"
#include "app/game_context.h"
#include "city/city_area_block_manager.h"
#include "city/normal_battle_grid.h"
#include "combat/bullets/bullet.h"
#include "combat/bullets/bullet_curve.h"
#include "combat/bullets/bullet_group_manager.h"
#include "combat/bullets/distribute_curve.h"
#include "combat/bullets/laser_curve_in_time.h"
#include "combat/bullets/lightning_curve.h"
#include "combat/bullets/store_force_curve_bullet.h"
#include "combat/bullets/store_force_curve_fire.h"
#include "combat/effects/buff_factory.h"
#include "combat/property.h"
#include "dungeon/decorate.h"
#include "dungeon/room_manager.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "foundation/game_const.h"
#include "foundation/random_mananger.h"
#include "foundation/singleton.h"
#include "platform/assets/template.h"
#include "platform/physics/collider.h"
#include "platform/physics/fractured_object.h"
#include "platform/physics/rigid_body.h"
#include "tests/support/log_capture.h"
#include "tests/support/world.h"
#include "units/player.h"
#include "units/unit_physics.h"

namespace Tessar {
namespace {

using platform::Ref;
using platform::SceneObject;
using platform::Vector3;
using testing::ElementsAre;
using testing::FloatNear;
using testing::IsEmpty;

// Stands in for a real enemy: damage is written down and not taken off its health, so a test can
// count hits without its target dying. Becoming active is the visible sign that it was spawned.
struct Dummy : Enemy {
    explicit Dummy(int id) : Enemy(id) {}
    void OnSpwan() override { bIsActive = true; }
    std::vector<int> hits; // total of each
    uint32_t attackId = 0;
    void TakeDamage(Battle::Damage& damage) override {
        hits.push_back(damage.CalcTotalDamage());
        attackId = damage.attackId;
    }
};

// Gives each test its own world of small assets. Bullets touch the Enemy, Bullet and Wall layers,
// so a target must lie on one of these to be struck. Group 1 carries a single bullet of radius
// 0.1. Group 2 has no bullet at all and merely marks where an emitter fired; BulletCurve_2 shoots
// it for one second.
struct BulletsTest : testing::Test {
    World world{{
        {"Assets/Settings/Layers.asset",
         R"({"class": "LayerTable", "layers": [{"number": 9, "name": "Enemy", "moves": true},
            {"number": 11, "name": "Bullet", "moves": true, "touches": ["Enemy", "Bullet", "Wall"]},
            {"number": 12, "name": "Wall"}]})"},
        {"Assets/Res/Prefabs/BulletGroup/BulletGroup_1.prefab", R"({"layer": "Bullet", "BulletGroup": {}, "children": [
            {"name": "Bullet", "layer": "Bullet", "Bullet": {"bulletDieEffectId": -1},
             "SphereCollider": {"isTrigger": true, "radius": 0.1}}]})"},
        {"Assets/Res/Prefabs/BulletGroup/BulletGroup_2.prefab", R"({"BulletGroup": {}})"},
        {"Assets/Res/Prefabs/BulletCurve/BulletCurve_2.prefab", R"({"name": "BulletCurve_2", "BulletCurve": {
            "bulletCurveData_": {"bulletGroupId": 2, "bulletNum": 1, "bulletGroupData": {"bulletLifeTime": 1}}}})"},
        {"Assets/Res/Prefabs/Effect/LaserStartEffect.prefab", "{}"},
        {"Assets/Res/Prefabs/Effect/LaserEndEffect.prefab", "{}"},
        {"Assets/Res/Prefabs/Effect/LaserLine.prefab", R"({"LineRenderer": {}})"},
    }};
    LogCapture log;
    platform::Own<Unit> shooter = platform::Make<Unit>();

    // The attack of 10 is added to what an emitter brings: a bullet of 5 hurts for 15. The log is
    // emptied last, so that the sounds missed here don't count against the test.
    BulletsTest() {
        shooter->SetGameObject(SceneObject::Create("shooter"));
        shooter->buffMgr = std::make_unique<Buff::BuffMgr>();
        shooter->propertyMgr = std::make_unique<Property::PropertyMgr>();
        shooter->propertyMgr->UnitProperty.atk = 10;
        AudioManager::Instance(); // misses its sounds
        log.errors.clear();
    }
    // An error left in the log fails the test, so a test that provokes one has to clear it before
    // its end.
    ~BulletsTest() override { EXPECT_THAT(log.errors, IsEmpty()); }

    void GiveBuff(Buff::BuffType type, std::vector<std::string> params = {}) {
        Buff::BuffHelper::AddPermanentBuff(type, std::move(params), nullptr, shooter.get());
    }
    // The default height of 1 is that of the capsule centres in AddEnemy, so level shots meet
    // their targets. The position has to be right before Bind, which copies it.
    template <class T> Ref<T> Make(Vector3 position = {0, 1, 0}) {
        auto curve = SceneObject::Create("curve")->AddComponent<T>();
        curve->transform()->SetPosition(position);
        curve->source = shooter.get();
        return curve;
    }
    // Shoots from where it stands.
    template <class T> void Bind(Ref<T> curve, bool isPlayer, bool once = false) {
        // The muzzle is an object of its own: moving the curve afterwards doesn't move it. Tests
        // that want another place move bulletPoint instead.
        auto muzzle = SceneObject::Create("muzzle")->transform();
        muzzle->SetPosition(curve->transform()->position());
        curve->InitBulletCurve(muzzle, muzzle, isPlayer, 0, once);
    }
    // The data is filled in before Bind, but tests go on changing it afterwards and expect the
    // next CreateBullet to follow the change.
    Ref<BulletCurve> Gun(float speed, float life, bool isPlayer = true) {
        auto gun = Make<BulletCurve>();
        auto& data = gun->bulletCurveData_;
        data.bulletGroupId = data.bulletNum = 1;
        data.bulletGroupData.bulletSpeed = speed;
        data.bulletGroupData.bulletLifeTime = life;
        data.bulletGroupData.bulletAtk = 5;
        Bind(gun, isPlayer);
        return gun;
    }
    // Tag, layer and collider make it something bullets can strike, and UnitPhysics ties the body
    // to the unit. Its health has to be above zero, as lightning lets go of a target that has none
    // left.
    Ref<Dummy> AddEnemy(Vector3 position, int id = 1) {
        auto enemy = platform::Make<Dummy>(id);
        auto body = SceneObject::Create("enemy");
        body->SetTag(GameTag::Enemy);
        body->SetLayer(GameLayer::Enemy);
        body->transform()->SetPosition(position);
        auto capsule = body->AddComponent<platform::CapsuleCollider>();
        capsule->SetCenter({0, 1, 0});
        enemy->SetGameObject(body);
        body->AddComponent<UnitPhysics>()->Init(enemy.get());
        enemy->propertyMgr = std::make_unique<Property::PropertyMgr>();
        enemy->propertyMgr->UnitProperty.hp = 100;
        enemy->bIsActive = true;
        // Taken before the move below, which leaves the owning pointer empty; from then on the
        // pool owns the enemy.
        Ref<Dummy> added = enemy.get();
        EnemyManager::Instance().AddToPool(std::move(enemy));
        return added;
    }
    // The default size is a thin pane across the z axis, along which most shots here fly. At z = 6
    // its near face is at 5.9.
    void AddWall(Vector3 position, Vector3 size = {4, 4, 0.2f}) {
        auto wall = SceneObject::Create("wall");
        wall->SetTag(GameTag::Wall);
        wall->SetLayer(GameLayer::Wall);
        wall->transform()->SetPosition(position);
        wall->AddComponent<platform::BoxCollider>()->SetSize(size);
    }
    // Pools keep their finished groups, so these are filtered out. The order is that of the pool,
    // and an id that was never shot gives an empty list.
    static std::vector<Ref<BulletGroup>> Flying(int id = 1) {
        std::vector<Ref<BulletGroup>> flying;
        if (auto* pool = BulletGroupManager::Instance().GetBulletGroupMap().Find(id))
            for (auto& group : *pool)
                if (group->IsActive) flying.push_back(group);
        return flying;
    }
};

TEST_F(BulletsTest, APiercingShotHurtsEachOnItsWayUpToTheWall) {
    GiveBuff(Buff::BuffType::Bullet_Through);
    shooter->propertyMgr->UnitProperty.critRate = 2; // certain
    shooter->propertyMgr->UnitProperty.critAtkRate = 0.5f;
    // All three stand on the line of fire, so it is the wall at 6 that spares the last one, not
    // the aim.
    auto near = AddEnemy({0, 0, 2}), far = AddEnemy({0, 0, 4}), behindWall = AddEnemy({0, 0, 8});
    AddWall({0, 1, 6});
    Gun(10, 2)->CreateBullet();
    world.Frames(90);
    EXPECT_THAT(near->hits, ElementsAre(23)); // 5 + 10, and half of it, 7.5, rounded up
    EXPECT_THAT(far->hits, ElementsAre(23));
    EXPECT_THAT(behindWall->hits, IsEmpty());
    // The group outlives its bullet for a while: the bullet is switched off at the wall, and the
    // group goes back to the pool within the following 15 frames.
    ASSERT_EQ(Flying().size(), 1u); // without its bullet
    EXPECT_FALSE(Flying()[0]->bulletList[0]->gameObject()->activeSelf());
    world.Frames(15);
    EXPECT_THAT(Flying(), IsEmpty());
}

TEST_F(BulletsTest, SomeShotsPassWallsAndHurtWhatStandsBehind) {
    AddWall({0, 1, 2});
    auto body = SceneObject::Create("prop");
    body->SetTag(GameTag::Breakable);
    // The layer makes bullets touch it, the tag makes it breakable.
    body->SetLayer(GameLayer::Wall);
    body->transform()->SetPosition({0, 1, 4});
    body->AddComponent<platform::BoxCollider>();
    auto prop = body->AddComponent<Decorate>();
    world.Frame(); // it misses its configuration
    log.errors.clear();
    // Set by hand, in place of the configuration that wasn't found.
    prop->init = true;
    prop->curHp = 100;
    // The order matters, as health isn't restored in between: the stopped shot leaves 100, then
    // the passing one takes 5 + 10 and leaves 85.
    for (bool passes : {false, true}) {
        auto gun = Gun(10, 1);
        gun->bulletCurveData_.bulletGroupData.bThroughWall = passes;
        gun->CreateBullet();
        world.Frames(60);
        EXPECT_FLOAT_EQ(prop->curHp, passes ? 85 : 100);
    }
}

TEST_F(BulletsTest, ASalvoSpreadsLikeAFanAndGrowsWithBuffs) {
    // One more than the 3 configured makes four to a salvo.
    GiveBuff(Buff::BuffType::Bullet_Number, {"1"});
    auto gun = Gun(0, 5);
    gun->bulletCurveData_.bulletNum = 3;
    gun->bulletCurveData_.bulletFireTimes = 2;
    gun->bulletCurveData_.timesInterval = 0.1f;
    gun->bulletCurveData_.bulletGroupData.curveAngel = 10;
    gun->CreateBullet();
    auto angles = [] {
        std::vector<float> all;
        // eulerAngles may give 345 for -15; DeltaAngle brings it back to a signed angle.
        for (auto& group : Flying()) all.push_back(platform::DeltaAngle(0, group->transform()->eulerAngles().y));
        return all;
    };
    auto near = [](float angle) { return FloatNear(angle, 0.01f); };
    // Four shots 10 degrees apart, centred on straight ahead: (0 - 1.5) * 10 = -15 up to (3 - 1.5)
    // * 10 = 15.
    EXPECT_THAT(angles(), ElementsAre(near(-15), near(-5), near(5), near(15)));
    world.Frames(7);
    ASSERT_EQ(Flying().size(), 8u);
    // First of the first salvo and last of the second: both salvos of one CreateBullet share an
    // attack id.
    EXPECT_EQ(Flying()[0]->bulletAttackId, Flying()[7]->bulletAttackId);

    BulletGroupManager::Instance().DespwanBulletGroup(Flying()[2]);
    gun->bulletCurveData_.bulletType = BulletType::SPECIALBULLET; // knows no such buff
    // One shot fits into the place that was just freed. Were the buff counted here too, a second
    // one would be needed and the pool would grow to nine.
    gun->bulletCurveData_.bulletShowNum = 1;
    gun->CreateBullet();
    EXPECT_EQ(BulletGroupManager::Instance().GetBulletGroupMap().Find(1)->size(), 8u); // the free one again
}

TEST_F(BulletsTest, BulletsFollowTheirSpeedCurveAndHomeWithinTheirWindow) {
    // Far to the right and hardly ahead, so that homing shows clearly in forward.x.
    auto enemy = AddEnemy({20, 0, 1});
    auto gun = Gun(2, 3);
    // The curve multiplies the speed of 2: by 1 at the start and by 3 from half a second on, which
    // gives the 6 checked below.
    gun->bulletCurveData_.speedCurve_.keys = {{0, 1, {}}, {0.5f, 3, {}}};
    gun->bulletCurveData_.bulletGroupData.follow = {true, false, 0.2f, 0.5f};
    gun->target = enemy;
    gun->CreateBullet();
    auto bullet = Flying()[0]->bulletList[0]->transform();
    world.Frames(9);
    // Flies straight until the window opens at 0.2; the next check finds it turning.
    EXPECT_FLOAT_EQ(bullet->forward().x, 0);
    world.Frames(6);
    EXPECT_GT(bullet->forward().x, 0.1f);
    world.Frames(25);
    EXPECT_FLOAT_EQ(Flying()[0]->bulletGroupData_.bulletSpeed, 6);
    auto forward = bullet->forward();
    world.Frames(10);
    // The enemy is still far off to the side, but the window is over, so the direction has to stay
    // exactly as it was.
    EXPECT_EQ(bullet->forward(), forward);
}

TEST_F(BulletsTest, ADeathEmitterOfAnEarlierShotIsForgotten) {
    auto gun = Gun(0, 0.1f, false);
    gun->bulletCurveData_.bulletGroupData.deathBulletCurveId = "2";
    gun->CreateBullet();
    world.Frame();
    // Ends the first shot before its bullet dies. Its group goes back to the pool with death
    // emitter 2 still set, and the next shot takes it up again.
    BulletGroupManager::Instance().ClearEnemyBullet();
    gun->bulletCurveData_.bulletGroupData.deathBulletCurveId = "";
    gun->CreateBullet();
    world.Frames(10);
    EXPECT_THAT(Flying(), IsEmpty());
    // There isn't even a pool for id 2, so nothing was fired from either shot. The third shot then
    // shows that the emitter does work when it is asked for.
    EXPECT_EQ(BulletGroupManager::Instance().GetBulletGroupMap().Find(2), nullptr);
    gun->bulletCurveData_.bulletGroupData.deathBulletCurveId = "2";
    gun->CreateBullet();
    world.Frames(10);
    EXPECT_EQ(Flying(2).size(), 1u);
}

TEST_F(BulletsTest, AllSalvosOfADeathEmitterLeaveFromWhereItsBulletEnded) {
    // Two salvos, 0.1 seconds apart. The bullet that causes them has ended before the second one
    // leaves, so the place must not depend on it.
    world.Write("Assets/Res/Prefabs/BulletCurve/BulletCurve_3.prefab", R"({"BulletCurve": {"bulletCurveData_": {
        "bulletGroupId": 2, "bulletNum": 1, "bulletFireTimes": 2, "timesInterval": 0.1,
        "bulletGroupData": {"bulletLifeTime": 1}}}})");
    auto gun = Gun(10, 0.2f);
    gun->bulletCurveData_.bulletGroupData.deathBulletCurveId = "3";
    gun->CreateBullet();
    world.Frames(20);
    auto left = Flying(2);
    ASSERT_EQ(left.size(), 2u);
    // One range for both: a second salvo from the muzzle, at z = 0, or from a bullet that flew on
    // would fall outside of it.
    for (auto& group : left) EXPECT_NEAR(group->transform()->position().z, 1.5f, 0.21f);
}

TEST_F(BulletsTest, ABuffLeavesAShotWhereABulletEndsButNoneAfterThat) {
    // Shoots group 1, whose bullets end like any others. If the buff counted for them as well,
    // each end would bring a new shot and the air would never be empty.
    world.Write("Assets/Res/Prefabs/BulletCurve/BulletCurve_3.prefab", R"({"BulletCurve": {"bulletCurveData_": {
        "bulletGroupId": 1, "bulletNum": 1, "bulletGroupData": {"bulletLifeTime": 0.5}}}})");
    GiveBuff(Buff::BuffType::Bullet_DeathCurveId, {"3"});
    Gun(0, 0.1f)->CreateBullet();
    world.Frames(20);
    EXPECT_EQ(Flying().size(), 1u);
    world.Frames(30);
    EXPECT_THAT(Flying(), IsEmpty());
}

TEST_F(BulletsTest, AGroupThatFailsDoesNotHoldUpTheOthers) {
    auto gun = Gun(10, 1);
    gun->CreateBullet();
    gun->CreateBullet();
    auto groups = Flying();
    // Pulls the object away from under its group, whose update then fails with an error in the
    // log. The second group comes later in the pool and has to move on all the same.
    groups[0]->bulletList[0]->gameObject()->Destroy();
    world.Frames(5);
    EXPECT_GT(groups[1]->bulletList[0]->transform()->position().z, 0.5f);
    EXPECT_FALSE(log.errors.empty());
    log.errors.clear();
}

TEST_F(BulletsTest, EnemiesLeftBehindStayWithinTheCityCellsThatAreFoughtFor) {
    using namespace OpenCity;
    auto config = std::make_shared<EnemyConfig>();
    // The one enemy it may call is set inactive again before each try below.
    config->callEnemyLimit = 1;
    auto caller = AddEnemy({50, 0, 0}), called = AddEnemy({50, 0, 0}, 3005);
    caller->enemyData_ = config;
    std::vector<platform::Own<NormalCityBattleGrid>> cells;
    // Ordered so that the first two lie side by side along x and all four form a square; the loop
    // below takes them from the front.
    for (Pt pt : {Pt{3, 3}, Pt{4, 3}, Pt{4, 4}, Pt{3, 4}}) {
        cells.push_back(
            platform::Make<NormalCityBattleGrid>(AreaBlockVo(), pt, CityAreaBlockManager::Instance().BattleCtrl));
    }
    cells[0]->battleGridObj = SceneObject::Create("area");
    CityAreaBlockManager::Instance().BattleCtrl.CurBattleArea = cells[0].get();
    // Global state, which has to be put back at the end of the test.
    GameContext::curScene = SceneType::City;
    auto gun = Gun(0, 9, false);
    gun->bulletCurveData_.bulletGroupData.deathEnemyId = 3005;
    gun->CreateBullet();
    auto bullet = Flying()[0]->bulletList[0];
    // The gun's source is the shooter, which has no enemy configuration; the limit is read from
    // the enemy put here instead.
    bullet->owner->source = caller;
    auto comes = [&](Vector3 position) {
        // The pooled enemy with id 3005 must be free to be spawned, and active again can then mean
        // just this call.
        called->bIsActive = false;
        bullet->transform()->SetPosition(position);
        // Called directly, so the same bullet can end in one place after another without being
        // shot anew.
        bullet->CreateDeathCurve();
        return called->bIsActive;
    };
    for (size_t count : {1u, 2u, 4u}) { // one, two side by side along x, a square
        SCOPED_TRACE(count);
        // Grows from pass to pass: the first cell itself, then its neighbour along x, then the two
        // that complete the square.
        auto& together = cells[0]->rangeBattleGrids;
        while (together.size() < count) together.emplace_back(cells[together.size()].get());
        // Inside for any number of cells. At 12 along x the second cell is needed, at 12 along z
        // the whole square, and 15 lies beyond all of them.
        EXPECT_TRUE(comes({6, 0, 6}));
        EXPECT_EQ(comes({12, 0, 0}), count >= 2);
        EXPECT_EQ(comes({0, 0, 12}), count == 4);
        EXPECT_FALSE(comes({15, 0, 0}));
    }
    GameContext::curScene = {};
}

TEST_F(BulletsTest, APreparedPropBurstsWhereItIsStruckAndMostOfItGoes) {
    auto prop = SceneObject::Create("prop");
    prop->transform()->SetPosition({0, 1, 4});
    prop->AddComponent<platform::BoxCollider>();
    auto pieces = SceneObject::Create("pieces", prop->transform());
    // The broken form lies ready but switched off below the whole prop, and takes its place when
    // struck.
    pieces->AddComponent<platform::FracturedObject>();
    for (int i = 0; i < 10; ++i) {
        auto chunk = SceneObject::Create("chunk", pieces->transform());
        // 0.1 apart and 0.05 wide, so the chunks don't overlap and push each other away at the
        // start.
        chunk->transform()->SetLocalPosition({0, 0, 0.1f * static_cast<float>(i)});
        chunk->AddComponent<platform::BoxCollider>()->SetSize(Vector3(0.05f));
        chunk->AddComponent<platform::RigidBody>()->SetKinematic(true);
    }
    pieces->SetActive(false);

    Gun(10, 0.1f)->CreateBullet();
    // The prop isn't on a layer that bullets touch, so the strike is told to the bullet directly.
    Flying()[0]->bulletList[0]->CheckAttackBreakable(*prop);
    auto last = pieces->transform()->GetChild(9);
    EXPECT_FALSE(prop->GetComponent<platform::BoxCollider>()->Enabled());
    world.Frames(50); // the bullet is long gone
    // It started at 4.9, so it was thrown along the direction of the shot. The burst has to go on
    // without the bullet that began it.
    EXPECT_GT(last->position().z, 10);
    world.Frames(55);
    auto rest = last->position();
    world.Frames(20);
    // The chunks come to rest first, all ten still there, and are thinned out after that.
    EXPECT_EQ(last->position(), rest);
    EXPECT_EQ(pieces->transform()->ChildCount(), 10);
    world.Frames(40);
    EXPECT_LT(pieces->transform()->ChildCount(), 6);
}

TEST_F(BulletsTest, EnemyBulletsAreClearedWithinASectorOrTurnedBack) {
    // The new bullet is the last of the pool as long as no earlier group is free to be used again;
    // a life of 9 keeps them all in the air.
    auto at = [&](Vector3 position) {
        auto gun = Gun(0, 9, false);
        gun->bulletPoint->SetPosition(position);
        gun->CreateBullet();
        return Flying().back()->bulletList[0];
    };
    // Reaches are level, and bullets fly higher than that.
    auto ahead = at({0, 1, 3}), behind = at({0, 1, -3}), close = at({0, 1, -0.2f}), east = at({6, 1, 0});
    world.Frame();
    auto& manager = BulletGroupManager::Instance();
    // Two are cleared: the one 3 ahead, inside the 60 degree sector, and the one 0.2 behind, since
    // within 0.25 the direction doesn't count. The one 3 behind is outside the sector, and the one
    // at 6 is beyond the reach of 5.
    EXPECT_EQ(manager.ClearEnemyBulletsByRange({0, 0, 0}, 0.25f, 5, {0, 0, 1}, 60), 2);
    EXPECT_FALSE(ahead->gameObject()->activeSelf());
    EXPECT_FALSE(close->gameObject()->activeSelf());
    EXPECT_TRUE(behind->gameObject()->activeSelf());

    // The bullet at 6 is 1 away when height is left out, so it changes sides and flies off away
    // from the centre, along +x.
    manager.BounceBullet({5, 0, 0}, 1.2f);
    EXPECT_TRUE(east->data.isPlayerBullet);
    EXPECT_FALSE(behind->data.isPlayerBullet);
    EXPECT_FLOAT_EQ(east->transform()->forward().x, 1);
    // From here, away from the centre would be -x. The bullet belongs to the player by now and
    // keeps its course.
    manager.BounceBullet({7, 0, 0}, 1.2f); // not again
    EXPECT_FLOAT_EQ(east->transform()->forward().x, 1);
}

TEST_F(BulletsTest, AChargedVolleyGrowsWithItsCharge) {
    // Records how each charge ended. It asks for no energy, so time alone decides the charge.
    struct Owner : platform::Tracked, IStoreForceCurveOwner {
        std::vector<bool> ended;
        void OnStoreOver(bool canShoot) override { ended.push_back(canShoot); }
        bool NeedCheckEpCost() const override { return false; }
        int GetOwnerEnergy() const override { return 0; }
        int GetOwnerEpCost() const override { return 0; }
        float GetAttackInterval() const override { return 0.25f; }
        void CostOnwerEnergy(int) override {}
    };
    auto owner = platform::Make<Owner>();
    auto cannon = Make<StoreForceCurveBullet>();
    auto& charge = cannon->storeCurveData;
    charge.storeTime = 1;
    charge.storeRate = 1;
    charge.maxStoreTime = 3;
    charge.bIsMustStoreOver = true;
    charge.storeChangeSize = true;
    charge.storeChangeSpeed = true;
    auto& data = cannon->bulletCurveData_;
    data.bulletGroupId = 1;
    data.bulletNum = 4;
    data.bulletGroupData.bulletSpeed = 20;
    data.bulletGroupData.bulletLifeTime = 2;
    data.bulletGroupData.bulletAtk = 10;
    data.bulletGroupData.curveAngel = 30;
    Bind(cannon, true);
    // Leaves a used group with a target in the pool. The volley takes that group up again and must
    // not inherit the target.
    auto gun = Gun(0, 0.01f);
    gun->target = AddEnemy({50, 0, 50});
    gun->CreateBullet(); // the same bullets, before
    world.Frames(3);
    cannon->SetOwner(Ref<IStoreForceCurveOwner>(owner.get()));

    cannon->BeginToStoreForce();
    // Half a second of the one that storeTime asks for.
    world.Frames(2, 0.25f);
    cannon->ExitToStoreForce();
    cannon->CreateBullet();
    EXPECT_THAT(owner->ended, ElementsAre(false)); // only half charged
    auto groups = Flying();
    ASSERT_EQ(groups.size(), 4u);
    // A centred fan of four would end at 45 degrees; this volley spreads differently from the
    // salvos of a plain gun.
    EXPECT_NEAR(groups[3]->transform()->eulerAngles().y, 60, 0.01f);
    EXPECT_FALSE(groups[0]->target) << "that was somebody else's";
    auto& shot = groups[0]->bulletGroupData_;
    EXPECT_FLOAT_EQ(shot.bulletSpeed, 15);
    EXPECT_FLOAT_EQ(shot.bulletLifeTime, 3);
    // The bullet's 10 and the shooter's 10. The stored part comes on top according to the charge:
    // half of 20 here, and the full 20 at the end of the test.
    EXPECT_EQ(shot.damageProperty.atk_none, 20);
    EXPECT_EQ(shot.damageProperty.atk_store_none, 10);
    EXPECT_FLOAT_EQ(shot.damageProperty.readyTime, 0.75f);
    EXPECT_FLOAT_EQ(groups[0]->bulletList[0]->transform()->localScale().x, 0.6f);

    cannon->storeCurveData.storeTime = 0; // nothing to wait for: always full
    // Released without a new beginning: the half charge from before must not carry over, nor may
    // the zero time be divided by.
    cannon->ExitToStoreForce();
    cannon->CreateBullet();
    EXPECT_EQ(Flying().back()->bulletGroupData_.damageProperty.atk_store_none, 20);
}

TEST_F(BulletsTest, LightningHoldsOnToTheFarthestThatItSees) {
    // Distances from the lightning are 3, about 5.1, about 7.1 and about 8.5, all within the range
    // of 9. The last one is the farthest, but the wall below stands in between.
    auto near = AddEnemy({0, 0, 3}), middle = AddEnemy({1, 0, 5}), far = AddEnemy({-1, 0, 7}),
         hidden = AddEnemy({6, 0, 6});
    AddWall({3, 1, 3}, {1, 4, 1});
    auto lightning = Make<LightningCurve>();
    auto& config = lightning->lightCurveData;
    config.lightningDamage = 4;
    config.searchNum = 2;
    config.searchRange = 9;
    config.damageInterval = 0.1f;
    lightning->damageAttr = Battle::DamageAttr::Lightning;
    Bind(lightning, false);
    lightning->CreateLightningLine();
    world.Frames(7);
    // Two targets are held, and the farthest visible ones are chosen. Each takes 4 + 10.
    EXPECT_THAT(far->hits, ElementsAre(14));
    EXPECT_THAT(middle->hits, ElementsAre(14));
    EXPECT_THAT(near->hits, IsEmpty());
    // Dead targets are let go, and the near one moves up into the free place.
    far->propertyMgr->UnitProperty.hp = 0;
    world.Frames(6);
    EXPECT_THAT(far->hits, ElementsAre(14));
    EXPECT_THAT(near->hits, ElementsAre(14));
    EXPECT_THAT(hidden->hits, IsEmpty());
    lightning->HideLightningLine();
    world.Frames(10);
    // Still the one hit from before: hidden lightning no longer hurts.
    EXPECT_EQ(near->hits.size(), 1u);
}

TEST_F(BulletsTest, ALaserFlashBouncesAndHitsTwice) {
    auto first = AddEnemy({0, 0, 3}), aside = AddEnemy({4, 0, 5});
    auto mirror = SceneObject::Create("mirror"); // sends it to the right
    mirror->SetTag(GameTag::Wall);
    mirror->SetLayer(GameLayer::Wall);
    mirror->AddComponent<platform::BoxCollider>()->SetSize({4, 4, 0.2f});
    // Turned by 45 degrees, the face of the 0.2 thick box lies 0.1 * 1.414 nearer along the beam,
    // so the beam meets it at z = 5 exactly and leaves along x towards the second enemy.
    mirror->transform()->SetPosition({0, 1, 5.1414f});
    mirror->transform()->SetEulerAngles({0, -45, 0});
    auto laser = Make<LaserCurve>();
    auto& config = laser->laserCurveData;
    config.laserType = LaserType::SINGLETYPE;
    config.laserDamage = 7.9f;
    config.laserNum = 1;
    config.laserWidth = 0.2f;
    config.laserDamageWidth = 0.2f;
    config.isReflect = true;
    // Otherwise the beam would end at the first enemy and never reach the mirror.
    config.isThroughEnemy = true;
    // Enough for the whole way: 5 to the mirror and 4 on to the second enemy.
    config.laserLenght = 12;
    Bind(laser, true, true);
    laser->CreateOnceLaser();
    world.Frames(2, 0.05f);
    // 7.9 + 10, with the fraction dropped.
    EXPECT_THAT(first->hits, ElementsAre(17));
    EXPECT_THAT(aside->hits, ElementsAre(17));
    world.Frames(4, 0.05f);
    EXPECT_EQ(first->hits.size(), 2u);
    EXPECT_FALSE(laser); // it was for one shot
    EXPECT_FALSE(platform::scenes::FindActive("BulletGroupManager/LaserLine"));
}

TEST_F(BulletsTest, AFlashHitsTwiceHoweverLongTheFramesAre) {
    // From many frames within one flash to single frames longer than the pause between its hits.
    // Neither may a hit be lost nor one be added.
    for (float frame : {0.01f, 0.033f, 0.045f, 0.07f, 0.15f, 0.25f}) {
        auto enemy = AddEnemy({0, 0, 3});
        auto laser = Make<LaserCurve>();
        auto& config = laser->laserCurveData;
        config.laserType = LaserType::SINGLETYPE;
        config.laserNum = 1;
        config.laserDamageWidth = 0.2f;
        config.laserLenght = 5;
        Bind(laser, true, true);
        laser->CreateOnceLaser();
        world.Frames(30, frame);
        EXPECT_EQ(enemy->hits.size(), 2u) << frame;
        // Clears the line of fire for the next pass, whose enemy stands in the same place.
        enemy->gameObject()->Destroy();
        enemy->bIsActive = false;
    }
}

TEST_F(BulletsTest, SalvosOfAGroupAllLeaveFromWhereItStood) {
    // The fire point lasts 0.1 seconds, but the emitter shoots at 0, 0.2 and 0.4, so two of the
    // three salvos leave after it is over.
    world.Write("Assets/Res/Prefabs/BulletGroup/BulletGroup_4.prefab", R"({
        "NewCurveGroup": {"FirePoint": "Muzzle", "firePointLifetime": 0.1, "bulletCurve": "Prefabs/Salvos.prefab"},
        "children": [{"name": "Muzzle", "position": [0, 1, 0]}]})");
    world.Write("Assets/Res/Prefabs/Salvos.prefab", R"({"BulletCurve": {"bulletCurveData_": {"bulletGroupId": 1,
        "bulletNum": 1, "bulletFireTimes": 3, "timesInterval": 0.2, "bulletGroupData": {"bulletLifeTime": 9}}}})");
    auto group = BulletGroupManager::Instance().SpwanBulletGroup(4);
    // Placed and turned before StartMove, away from the origin, so that a salvo falling back to
    // default values would show at x = 0 or facing along z.
    group->transform()->SetPosition({8, 0, 0});
    group->transform()->SetEulerAngles({0, 90, 0});
    group->SetGroupData({}, {});
    group->StartMove();
    world.Frames(40);
    ASSERT_EQ(Flying().size(), 3u);
    for (auto& salvo : Flying()) {
        EXPECT_NEAR(salvo->transform()->position().x, 8, 1e-4);
        EXPECT_NEAR(salvo->transform()->forward().x, 1, 1e-4);
    }
}

TEST_F(BulletsTest, ALaserOfAGroupOutlivesItAndThenGoes) {
    // The group is done after about 0.1 seconds, while its laser waits 0.2 before it flashes: the
    // laser has to live on by itself and keep position, source and damage.
    world.Write("Assets/Res/Prefabs/BulletGroup/BulletGroup_3.prefab", R"({
        "NewCurveGroup": {"FirePoint": "Muzzle", "fireDelay": 0.04, "firePointLifetime": 0.1,
                          "bulletCurve": "Prefabs/Laser.prefab"},
        "children": [{"name": "Muzzle", "position": [0, 1, 0]}]})");
    world.Write("Assets/Res/Prefabs/Laser.prefab", R"({"LaserCurveInTime": {"fireDelay": 0.2, "laserCurveData": {
        "laserType": "SINGLETYPE", "laserDamage": 3, "laserNum": 1, "laserDamageWidth": 0.2, "laserLenght": 5}}})");
    auto enemy = AddEnemy({8, 0, 3});
    // Hits add up over both passes, two for each flash. The second pass shows that a group that
    // has been used before brings its laser again.
    for (size_t shots : {2u, 4u}) {
        auto group = BulletGroupManager::Instance().SpwanBulletGroup(3);
        group->transform()->SetPosition({8, 0, 0});
        group->source = shooter.get();
        BulletGroupData data;
        data.isPlayerBullet = true;
        group->SetGroupData(data, {});
        group->StartMove();
        world.Frames(10);
        EXPECT_FALSE(group->IsActive);
        EXPECT_EQ(platform::scenes::FindComponents<LaserCurveInTime>().size(), 1u);
        world.Frames(15);
        EXPECT_EQ(enemy->hits.size(), shots);
        // Nothing else would remove a laser that has outlived its group, so it has to go by itself
        // after its flash.
        EXPECT_THAT(platform::scenes::FindComponents<LaserCurveInTime>(true), IsEmpty());
    }
}

TEST_F(BulletsTest, AWarningOrBeamGoesWithItsShooter) {
    auto laser = Make<LaserCurveInTime>();
    auto marker = SceneObject::Create("marker", laser->transform());
    marker->SetActive(false);
    laser->warningEff = marker;
    laser->warningTime = 0.2f;
    laser->laserCurveData.laserType = LaserType::SINGLETYPE;
    laser->laserCurveData.laserNum = 1;
    laser->laserCurveData.laserLenght = 5;
    Bind(laser, false);
    // Switching the object off and on is what happens to an emitter when its shooter falls and is
    // used again. The frames in between let each change take effect.
    auto fallAndRise = [&] {
        laser->gameObject()->SetActive(false);
        world.Frame();
        laser->gameObject()->SetActive(true);
        world.Frame();
    };
    laser->CreateBullet();
    world.Frames(2, 0.05f);
    EXPECT_TRUE(marker->activeSelf());
    // Within the 0.2 seconds of warning: the marker has to be off after coming back, although it
    // was on when the laser went.
    fallAndRise();
    EXPECT_FALSE(marker->activeSelf());

    laser->CreateBullet();
    world.Frame();
    // Stopped during the warning. The 0.4 seconds that follow would be enough for the beam to
    // appear if the wait were still running.
    laser->StopCreateBullet();
    world.Frames(8, 0.05f);
    EXPECT_FALSE(marker->activeSelf());
    EXPECT_FALSE(platform::scenes::FindActive("BulletGroupManager/LaserLine"));

    laser->CreateBullet();
    world.Frames(6, 0.05f);
    // The line hangs below the BulletGroupManager and isn't switched off along with the laser's
    // object, so the laser has to put it away itself.
    ASSERT_TRUE(platform::scenes::FindActive("BulletGroupManager/LaserLine")); // stands by itself
    fallAndRise();
    EXPECT_FALSE(platform::scenes::FindActive("BulletGroupManager/LaserLine"));
}

TEST_F(BulletsTest, BulletsBounceOffWallsAndRemoveThoseOfTheOtherSide) {
    AddWall({0, 1, 3});
    auto gun = Gun(10, 1);
    gun->bulletCurveData_.bulletGroupData.bReflect = true;
    gun->CreateBullet();
    auto bullet = Flying()[0]->bulletList[0];
    world.Frames(20);
    EXPECT_NEAR(bullet->transform()->forward().z, -1, 1e-3f);
    // Lets the life of the first shot run out, as the guard's group is expected at the front of
    // the list below.
    world.Frames(40);

    auto guard = Gun(0, 1); // lies in the way
    guard->bulletPoint->SetPosition({0, 1, 1});
    guard->bulletCurveData_.bulletGroupData.disableBullet = true;
    guard->CreateBullet();
    // Despite the name this is the guard's bullet, lying at z = 1 in the way of the enemy shot
    // from z = 0.
    auto wall = Flying()[0]->bulletList[0];
    Gun(10, 1, false)->CreateBullet();
    auto attack = Flying()[1]->bulletList[0];
    world.Frames(8);
    EXPECT_TRUE(wall->gameObject()->activeSelf());
    // The guard's bullet removes the other one and stays itself.
    EXPECT_FALSE(attack->gameObject()->activeSelf());
}

TEST_F(BulletsTest, BlastsHurtUpToTheirEdge) {
    world.Write("Assets/Res/Prefabs/Effect/bomb.prefab", "{}");
    world.Write("Assets/Res/Prefabs/BulletGroup/BulletGroup_3.prefab", R"({"ExploreGroup": {
        "exploreAttack": 9, "exlporeRange": 2, "exploreDelay": 0.1}, "children": [{"name": "Bullet", "layer": "Bullet",
        "Bullet": {"bulletDieEffectId": -1}, "SphereCollider": {"isTrigger": true, "radius": 0.1}}]})");
    world.Write("Assets/Res/Prefabs/BulletGroup/BulletGroup_4.prefab", R"({"FixedExploreGroup": {
        "exploreAttack": 7, "exlporeRange": 2, "readyDelay": 0.1, "exploreDelay": 0.1, "warningEffect": "Warning"},
        "children": [{"name": "Warning"}]})");
    AddWall({0, 1, 3.1f});
    // 2 and 2.3 to either side of where the bullet meets the wall, with a blast range of 2.
    auto edge = AddEnemy({2, 0, 3}), outside = AddEnemy({-2.3f, 0, 3});
    auto gun = Gun(10, 2);
    gun->bulletCurveData_.bulletGroupId = 3;
    gun->CreateBullet();
    world.Frames(16);
    EXPECT_THAT(edge->hits, IsEmpty()); // the fuse burns
    world.Frames(8);
    // The blast's own 9; neither the gun's 5 nor the shooter's 10 is added.
    EXPECT_THAT(edge->hits, ElementsAre(9));
    EXPECT_THAT(outside->hits, IsEmpty());

    gun->bulletCurveData_.bulletGroupId = 4;
    gun->bulletPoint->SetPosition({4, 0, 3}); // 2 from the edge one
    gun->CreateBullet();
    auto group = Flying(4)[0];
    // The warning is over by now but the second delay is still running, so there is no new hit
    // yet.
    world.Frames(9);
    EXPECT_THAT(edge->hits, ElementsAre(9));
    EXPECT_FALSE(group->transform()->Find("Warning")->gameObject()->activeSelf());
    world.Frames(3);
    EXPECT_THAT(edge->hits, ElementsAre(9, 7));
    world.Frames(51);
    // The group stays active for a while after its blast and then has to be returned to the pool.
    EXPECT_FALSE(group->IsActive);
}

TEST_F(BulletsTest, AFlameHitsOnceForEachOfItsConesAndKeepsItsWarmth) {
    auto enemy = AddEnemy({0, 1, 3});
    auto aside = AddEnemy({3, 1, 3});        // 45 degrees: within no cone
    // About 16 degrees aside when seen from above. With its height counted it would be nearly 45
    // degrees off and, like the one aside, in no cone.
    auto close = AddEnemy({0.3f, 0, 1.05f}); // on the ground, well below the muzzle: within two of them
    auto flame = Make<StoreForceCurveFire>();
    flame->storeCurveData.storeTime = 0.2f;
    flame->_checkDisPerFire = 5;
    flame->bulletCurveData_.bulletNum = 3;
    flame->bulletCurveData_.bulletGroupData.bulletAtk = 2;
    flame->bulletCurveData_.bulletGroupData.curveAngel = 40;
    Bind(flame, true);
    flame->BeginToStoreForce();
    // 0.15 seconds, short of the 0.2 it takes to warm up; two more frames get past that.
    world.Frames(3, 0.05f);
    EXPECT_THAT(enemy->hits, IsEmpty());
    world.Frames(2, 0.05f);
    // Straight ahead lies within all three cones, and each of them hurts for 2 + 10.
    EXPECT_THAT(enemy->hits, ElementsAre(12, 12, 12));
    EXPECT_EQ(close->hits.size(), 2u);
    flame->ExitToStoreForce();
    world.Frames(4, 0.05f);
    flame->BeginToStoreForce();
    // 0.1 seconds would be too short for a cold start. The three new hits show that the warmth of
    // the first time was kept over the pause.
    world.Frames(2, 0.05f);
    EXPECT_EQ(enemy->hits.size(), 6u);
    EXPECT_THAT(aside->hits, IsEmpty());
}

TEST_F(BulletsTest, ScatteredGroupsBeginNextToTheHeroAndTakeEachPlaceOnce) {
    auto hero = platform::Make<Player>();
    hero->SetGameObject(SceneObject::Create("hero"));
    hero->transform()->SetPosition({10, 0, 0});
    GameContext::hero = hero.get();
    auto room = platform::Make<Room>();
    room->SetGameObject(SceneObject::Create("room"));
    RoomManager::Instance().curRoom = room.get();
    auto rain = Make<DistributeCurve>();
    rain->bulletCurveData_.bulletGroupId = 1;
    rain->bulletCurveData_.bulletNum = {6, 7};
    rain->bulletCurveData_.bulletGroupData.bulletLifeTime = 5;
    Bind(rain, false);
    // The room has no points yet, so this reports an error and shoots nothing.
    rain->CreateBullet();
    EXPECT_TRUE(log.HasError("未配置刷怪点！"));
    log.errors.clear();

    auto points =
        SceneObject::Create("Monster", SceneObject::Create("Element", room->transform())->transform())->transform();
    // The hero is at 10, so 12 and 8 are equally near.
    for (float x : {0.f, 12.f, 8.f, -4.f}) SceneObject::Create("point", points)->transform()->SetPosition({x, 0, 0});
    rain->CreateBullet();
    std::vector<float> places;
    for (auto& group : Flying()) places.push_back(group->transform()->position().x);
    // Six or seven are asked for, but there are four points, and none is used twice.
    ASSERT_EQ(places.size(), 4u);
    EXPECT_EQ(places[0], 8); // as near as 12, but later in the list
    EXPECT_THAT(places, testing::UnorderedElementsAre(0, 12, 8, -4));

    rain->bulletCurveData_.bulletInterval = 0.1f;
    rain->CreateBullet();
    Bind(rain, false); // bound anew while it rains: nothing more is to fall
    world.Frames(20);
    // The four from before, which live for 5 seconds, and the first of the new rain, which falls
    // at once.
    EXPECT_EQ(Flying().size(), 5u);
}

TEST_F(BulletsTest, InARoomOnlyEnemiesNearTheHeroAreHitWhileHeIsHitAnywhere) {
    struct Hero : Player {
        int hits = 0;
        void TakeDamage(Battle::Damage& damage) override { hits += damage.CalcTotalDamage(); }
    };
    auto hero = platform::Make<Hero>();
    auto body = SceneObject::Create("hero");
    body->SetTag(GameTag::Player);
    // The layer table lets bullets touch Enemy but knows no layer for players; the tag still tells
    // what was struck.
    body->SetLayer(GameLayer::Enemy); // any that bullets touch
    body->AddComponent<platform::CapsuleCollider>()->SetCenter({0, 1, 0});
    body->transform()->SetPosition({0, 0, -9});
    hero->SetGameObject(body);
    body->AddComponent<UnitPhysics>()->Init(hero.get());
    GameContext::hero = hero.get();
    auto game = SceneObject::Create("game");
    game->SetActive(false); // only its configuration is asked
    GameContext::game = game->AddComponent<Game>();
    auto room = platform::Make<Room>();
    RoomManager::Instance().curRoom = room.get();
    // 10.9 and 13 away from the hero at z = -9, so the reach of 11 falls between them. The shots
    // themselves fly 6 units and would get to both.
    auto near = AddEnemy({0, 0, 1.9f}), far = AddEnemy({0, 0, 4});
    GiveBuff(Buff::BuffType::Bullet_Through);

    room->RoomStyle = RoomStyle::Battle; // the hero reaches 11 units
    Gun(10, 0.6f)->CreateBullet();
    world.Frames(35);
    EXPECT_THAT(near->hits, ElementsAre(15));
    EXPECT_THAT(far->hits, IsEmpty());
    // In this style the reach no longer holds the shot back: the same shot now hurts the far one
    // too.
    room->RoomStyle = RoomStyle::Boss;
    Gun(10, 0.6f)->CreateBullet();
    world.Frames(35);
    EXPECT_THAT(far->hits, ElementsAre(15));

    // The negative speed sends the bullet from the origin towards the hero, 9 units behind.
    auto enemyGun = Gun(-10, 2, false); // backwards
    enemyGun->CreateBullet();
    world.Frames(90);
    EXPECT_EQ(hero->hits, 15);
    // One from each of the player's two shots.
    EXPECT_EQ(near->hits.size(), 2u);
}

// With the real content: every emitter shoots what it names, for either side, and leaves nothing in the air.
TEST(BulletContentTest, EveryEmitterShoots) {
    World world;
    AssetBundleLoader::AnswerAssets();
    AudioManager::Instance();
    auto room = platform::Make<Room>();
    room->SetGameObject(SceneObject::Create("room"));
    // Emitters that scatter their groups look for such a point in the current room and report an
    // error without one.
    SceneObject::Create(
        "point",
        SceneObject::Create("Monster", SceneObject::Create("Element", room->transform())->transform())->transform());
    RoomManager::Instance().curRoom = room.get();
    platform::Package mapping(AssetBundleLoader::Instance().FullABPath(AssetBundleConst::Mapping));
    int emitters = 0;
    for (auto& [package, path] : AssetBundleLoader::ReadList(*mapping.Find(AssetBundleConst::MappingAsset))) {
        if (!path.starts_with("Assets/Res/Prefabs/BulletCurve/BulletCurve_")) continue;
        SCOPED_TRACE(path);
        // A log for each emitter, so that an error is reported under the path of the one that
        // caused it.
        LogCapture log;
        auto object = platform::assets::Load<platform::Template>(path)->Instantiate();
        auto curve = object->GetComponent<BulletCurveBase>();
        ASSERT_TRUE(curve);
        auto muzzle = SceneObject::Create("muzzle")->transform();
        curve->targetPos = {0, 1, 5};
        // Odd ones shoot for the player and even ones for the enemies.
        curve->InitBulletCurve(muzzle, muzzle, ++emitters % 2, 0, false);
        // Empty for an emitter of another kind. These kinds have calls of their own to start and
        // stop them, made around the 0.8 seconds below.
        auto held = platform::RefCast<StoreForceCurve>(curve);
        auto laser = platform::RefCast<LaserCurve>(curve);
        auto lightning = platform::RefCast<LightningCurve>(curve);
        if (held) held->BeginToStoreForce();
        if (laser) laser->CreateOnceLaser();
        if (lightning) lightning->CreateLightningLine();
        world.Frames(20, 0.04f);
        if (held) held->ExitToStoreForce();
        if (laser) laser->HideLaserLine();
        if (lightning) lightning->HideLightningLine();
        // Asked of every kind, also of those that don't answer with bullet groups.
        curve->CreateBullet();
        world.Frames(3, 0.04f);
        bool inTheAir = false;
        for (auto& [id, pool] : BulletGroupManager::Instance().GetBulletGroupMap())
            for (auto& group : pool) inTheAir |= group->IsActive;
        // Lasers, lightning and flames hurt directly and must leave no active group; all others
        // must have at least one in the air.
        EXPECT_EQ(inTheAir, !laser && !lightning && !platform::RefCast<StoreForceCurveFire>(curve));
        // Eight seconds, within which whatever was shot has to be over.
        world.Frames(200, 0.04f);
        for (auto& [id, pool] : BulletGroupManager::Instance().GetBulletGroupMap())
            for (auto& group : pool) EXPECT_FALSE(group->IsActive) << id;
        EXPECT_THAT(log.errors, IsEmpty());
        object->Destroy();
    }
    // Without this, a list with no matching paths would pass, as the loop would check nothing.
    EXPECT_GT(emitters, 30);
}

} // namespace
} // namespace Tessar
