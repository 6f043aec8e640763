/*
 * Gives the hero weapons through his weapon controller and checks where they go, what a shot
 * costs, how fast and how far they strike, and how lasers, flames and blades behave when they are
 * released or taken away. Weapons, their settings and the circle's prefab come from the table of
 * files below. Time moves only by the frames that a test asks for, so energy and hits can be
 * worked out exactly from the intervals. The last test leaves weapons aside and follows a magic
 * circle from entry to its end.
 */
#include <gmock/gmock.h>

#include "app/data/data_loader.h"
#include "app/scene_main.h"
#include "combat/bullets/bullet_curve.h"
#include "combat/effects/magic_circle.h"
#include "combat/weapons/weapon_kinds.h"
#include "dungeon/decorate.h"
#include "foundation/game_const.h"
#include "platform/physics/collider.h"
#include "services/item_vo.h"

#include "app/data/item_tables.h"
#include "tests/support/fight.h"

namespace Tessar {
namespace {

using Buff::BuffType;
using testing::ElementsAre;
using testing::IsEmpty;

// A weapon prefab finds its settings through gunId, not through its own number: Weapon_5 uses the
// settings of weapon 1 and adds a trail and an emitter. The weaponId inside the settings, 101 or
// 102, is a different number from the one that GetWeapon takes.
const std::map<std::string, std::string> files{
    {"Assets/Res/Prefabs/Config/Weapon/1.asset",
     R"({"class": "WeaponData", "weaponId": 101, "weaponGrade": "RED", "weaponAtk": 2.5, "attackInterval": 1,
         "attackEnCost": 4, "atkRange": 2, "checkAngel": 45, "noEgAtk": 7, "noEgAtkDis": 3, "noEgAtkAngel": 180,
         "noEgAtkInterval": 2})"},
    {"Assets/Res/Prefabs/Config/Weapon/2.asset", R"({"class": "WeaponData", "weaponId": 102, "attackEnCost": 200})"},
    {"Assets/Res/Prefabs/Weapon/Weapon_1.prefab", R"({"name": "Weapon_1", "WeaponInClose": {"gunId": 1}})"},
    {"Assets/Res/Prefabs/Weapon/Weapon_2.prefab", R"({"name": "Weapon_2", "WeaponInClose": {"gunId": 2}})"},
    {"Assets/Res/Prefabs/Config/Weapon/3.asset",
     R"({"class": "WeaponData", "weaponType": "LASER", "weaponAtk": 7, "attackEnCost": 2, "attackInterval": 0.1,
         "weaponScale": [1, 1, 1], "weaponFirePos": [0, 1, 0.5]})"},
    {"Assets/Res/Prefabs/Weapon/Weapon_3.prefab",
     R"({"name": "Weapon_3", "WeaponInLaser": {"gunId": 3, "bulletCurve_": "Curve"},
         "children": [{"name": "Curve", "LaserCurve": {"laserCurveData": {
             "laserNum": 1, "laserCost": 3, "laserStoreTime": 0.1, "laserWidth": 0.3, "laserDamageWidth": 0.4,
             "laserLenght": 14, "damageCheckInterval": 0.15}}}]})"},
    {"Assets/Res/Prefabs/Config/Weapon/4.asset",
     R"({"class": "WeaponData", "weaponType": "STORE", "attackEnCost": 2})"},
    {"Assets/Res/Prefabs/Weapon/Weapon_4.prefab",
     R"({"name": "Weapon_4", "WeaponInStoreForce": {"gunId": 4, "bulletCurve_": "Curve"},
         "children": [{"name": "Curve", "StoreForceCurveFire": {"storeCurveData": {"costCheckTimer": 0.1}}}]})"},
    {"Assets/Res/Prefabs/Weapon/Weapon_5.prefab",
     R"({"name": "Weapon_5", "WeaponInClose": {"gunId": 1, "firEffect": "Trail", "bulletCurve_": "Curve"},
         "children": [{"name": "Trail", "position": [0, 0, 1]}, {"name": "Curve", "BulletCurve": {}}]})"},
    {"Assets/Res/Prefabs/MagicCircle/MagicCircle_1.prefab",
     R"({"name": "circle", "SphereCollider": {"isTrigger": true}})"},
};

struct WeaponTest : Fight {
    WeaponTest() : Fight(files) {
        world.WriteTable("Item", R"({"id": 11, "prefab": "Weapon/Weapon_1.prefab", "pType": 5},
                                    {"id": 12, "prefab": "Weapon/Weapon_2.prefab", "pType": 6})");
        world.WriteTable("Weapon", R"({"id": 5}, {"id": 6})");
    }
    // Taken from the hero, whom the base class has already made by then.
    WeaponCtrl& weapons = *hero->WeaponCtrl;

    // id must be a row of the Item table written above, since the configuration is looked up at
    // once. oid tells apart items of the same kind, and cell is the slot asked for.
    static std::shared_ptr<ItemVo> Item(int id, int oid, int cell) {
        auto item = std::make_shared<ItemVo>();
        item->itemId = id;
        item->oid = oid;
        item->cellId = cell;
        item->config = DataLoader::Instance().GetItem(id);
        item->weapon = std::make_shared<WeaponVo>();
        item->weapon->parts.resize(2);
        return item;
    }
    // One name for each slot in order, with an empty string for a free one, so that positions can
    // be compared as well.
    std::vector<std::string> InHands() const {
        std::vector<std::string> names;
        for (auto& weapon : weapons.weaponList) names.push_back(weapon ? weapon->gameObject()->name() : "");
        return names;
    }
};

TEST_F(WeaponTest, TheServersWeaponsGoToTheirSlots) {
    weapons.InitialWeapon(
        {Item(11, 1, 0), Item(12, 2, 0), Item(12, 3, 1), Item(11, 4, 6), Item(11, 5, 7), Item(11, 6, -1)});
    EXPECT_EQ(weapons.GetCurWeapon()->itemVo->oid, 1) << "the first for a slot counts";
    // The weapon in slot 6 is held too, but isn't among these ids, or 101 would appear twice.
    EXPECT_THAT(weapons.GetWeaponIds(), ElementsAre(101, 102));
    EXPECT_EQ(weapons.GetWeaponIndexByOid(4), 6);
    EXPECT_EQ(weapons.GetWeaponIndexByOid(5), -1);
    // The second weapon for slot 0 is passed over without an error; otherwise there would be
    // three.
    EXPECT_EQ(log.errors.size(), 2u) << "there are no slots 7 and -1";
    EXPECT_EQ(weapons.GetCurWeapon()->transform()->parent(), weapons.rightHandPoint);
    EXPECT_EQ(weapons.weaponList[1]->transform()->parent(), weapons.backPoint);

    // A new model: the weapons move over.
    auto model = platform::SceneObject::Create("model");
    // The controller looks for its points by these names, so a model needs all four bones before
    // the weapons are moved.
    for (auto* bone : {"left", "right", "back", "fire"}) platform::SceneObject::Create(bone, model->transform());
    hero->UnitModel = model;
    weapons.UpdateWeaponTransform();
    EXPECT_TRUE(weapons.GetCurWeapon()->transform()->IsChildOf(model->transform()));
    EXPECT_TRUE(weapons.weaponList[1]->transform()->IsChildOf(model->transform()));
}

TEST_F(WeaponTest, AGrantedWeaponFillsAFreeHandOrReplacesTheOneInUse) {
    weapons.GetWeapon(1);
    EXPECT_EQ(weapons.GetCurWeapon()->InLayParts.size(), 2u);
    // The cost is the attackEnCost of the weapon in use.
    EXPECT_FLOAT_EQ(hero->EpCost(), 4);
    weapons.GetWeapon(1);
    // The first grant took slot 0 and the second the free slot 1. With both full, the third
    // replaces the weapon in use, in slot 0.
    weapons.GetWeapon(2);
    EXPECT_THAT(InHands(), ElementsAre("Weapon_2", "Weapon_1"));
    EXPECT_EQ(weapons.GetCurWeapon()->curWeaponState, WeaponState::NoEg) << "a shot costs more than the hero has";
    // Installing directly doesn't replace anything: a taken slot is refused and logged.
    weapons.InstallWeapon(0, weapons.weaponList[1]);
    EXPECT_TRUE(log.HasError("该武器位已存在武器"));
}

TEST_F(WeaponTest, BuffsShortenTheInterval) {
    struct Case {
        int percent;
        float interval;
    };
    weapons.GetWeapon(1);
    auto weapon = weapons.GetCurWeapon();
    // The interval of 1 is divided by 1 + percent / 100: 100 gives 0.5 and -50 gives 2. At -100
    // that would be a division by zero, and the interval stays 1.
    for (auto [percent, interval] : {Case{0, 1}, {100, 0.5f}, {-50, 2}, {-100, 1}}) {
        // Otherwise the buffs of earlier cases would add up with this one.
        hero->buffMgr->RemoveAll();
        Buff::BuffHelper::AddBuffGroup(OneBuff(BuffType::ST_AtkSpd, {std::to_string(percent)}), nullptr, {hero.get()});
        weapon->SendDemage();
        // Looks 0.01 before and 0.01 after the expected end, which pins the interval down from
        // both sides.
        world.Frame(interval - 0.01f);
        EXPECT_FALSE(weapon->CanAttack()) << percent;
        world.Frame(0.02f);
        EXPECT_TRUE(weapon->CanAttack()) << percent;
        world.Frame(1); // else the next one makes up for what this one came late
    }
}

TEST_F(WeaponTest, AStrikeReachesWhatIsAhead) {
    weapons.GetWeapon(1);
    auto weapon = weapons.GetCurWeapon();
    // The weapon reaches 2 ahead within a limited angle: 2 is still hit, 2.1 is not, and neither
    // is the enemy behind, though it is nearer.
    auto ahead = AddTarget({0, 0, 2}), tooFar = AddTarget({0, 0, 2.1f}), behind = AddTarget({0, 0, -1});
    auto prop = [](float z) {
        auto made = platform::SceneObject::Create("prop")->AddComponent<Decorate>();
        made->transform()->SetPosition({0, 0, z});
        made->init = true;
        made->curHp = 3;
        // The strike looks for props in the scene's list, so one made by hand has to be entered
        // there.
        SceneMain::Instance().SceneDecorates.push_back(made);
        return made;
    };
    auto close = prop(-1), back = prop(-1.5f);
    weapon->UseCloseAtk();
    EXPECT_THAT(ahead->hits, ElementsAre(2)); // 2.5, cut off
    EXPECT_THAT(tooFar->hits, IsEmpty());
    EXPECT_THAT(behind->hits, IsEmpty());
    // Props take the full 2.5, without the cutting off that units get: 3 - 2.5 = 0.5.
    EXPECT_FLOAT_EQ(close->curHp, 0.5f) << "props near by are hit all around";
    EXPECT_FLOAT_EQ(back->curHp, 3);

    // Lengthens the reach beyond 2.1, so the enemy just missed is now hit.
    Buff::BuffHelper::AddBuffGroup(OneBuff(BuffType::ST_AtkRg, {"0.2"}), nullptr, {hero.get()});
    weapon->UseCloseAtk();
    EXPECT_THAT(tooFar->hits, ElementsAre(2));
    // Without energy the weapon's other set of values holds: 7 damage, up to 3 away and at an
    // angle of 180, which takes in the enemy behind.
    weapon->ChangeToNoEgState(false);
    weapon->UseCloseAtk();
    EXPECT_THAT(behind->hits, ElementsAre(7));
    Buff::BuffHelper::AddBuffGroup(OneBuff(BuffType::ST_CloseAtkDmg, {"3"}), nullptr, {hero.get()});
    weapon->UseCloseAtk();
    // The buff's 3 is added to the 7 of the strike without energy.
    EXPECT_THAT(behind->hits, ElementsAre(7, 10));
}

TEST_F(WeaponTest, AHeldLaserEatsEnergyWhileThereIsSome) {
    weapons.GetWeapon(3);
    auto target = AddTarget({0, 0, 5});
    target->gameObject()->SetTag(GameTag::Enemy);
    target->gameObject()->SetLayer(GameLayer::Enemy);
    auto body = target->gameObject()->AddComponent<platform::CapsuleCollider>();
    // The beam leaves at a height of 1, so the body is raised to be met in its middle.
    body->center = {0, 1, 0};
    body->height = 2;
    auto weapon = weapons.GetCurWeapon();
    weapon->BeginToStoreForce();
    // 11 * 0.05 = 0.55 seconds: 0.1 of warming up leaves 0.45, enough for three burns. Each costs
    // the 3 of the laser's own data and not the weapon's 2, so 100 falls to 91.
    world.Frames(11, 0.05f); // 0.1 to warm up, then it burns every 0.15
    EXPECT_EQ(Stats().ep, 91);
    EXPECT_THAT(target->hits, ElementsAre(17, 17, 17)); // the hero's 10 and the weapon's 7
    // Enough for one burn, which leaves 1. The button is still held, but 1 doesn't pay for
    // another, so the hits stop at four.
    Stats().ep = 4;
    world.Frames(9, 0.05f);
    EXPECT_EQ(Stats().ep, 1);
    EXPECT_EQ(target->hits.size(), 4u);
    // With plenty of energy again, only the release can be the reason why nothing more is spent.
    Stats().ep = 50;
    weapon->ExitToStoreForce();
    world.Frames(9, 0.05f);
    EXPECT_EQ(Stats().ep, 50);
}

TEST_F(WeaponTest, AFlameEndsWhenItsWeaponIsPutOutOfAction) {
    weapons.GetWeapon(4);
    auto weapon = weapons.GetCurWeapon();
    weapon->BeginToStoreForce();
    world.Frames(3, 0.05f);
    int left = Stats().ep;
    EXPECT_LT(left, 100);
    // Comes without the release that normally ends the flame, so the weapon has to stop its
    // spending on its own.
    weapon->OnDisactive(); // as on boarding a vehicle
    world.Frames(9, 0.05f);
    EXPECT_EQ(Stats().ep, left);
    // The late release finds nothing to end: it must not charge again or leave the weapon blocked.
    weapon->ExitToStoreForce(); // the button is let go only now
    EXPECT_EQ(Stats().ep, left);
    EXPECT_TRUE(weapon->CanAttack());
}

TEST_F(WeaponTest, ABladeTakesItsTrailAlong) {
    weapons.GetWeapon(5);
    // While the blade is held its trail hangs on the hero, not on the weapon, and so has to be
    // brought back on removal.
    EXPECT_TRUE(hero->transform()->Find("Trail"));
    auto blade = weapons.GetCurWeapon();
    // Hero and hand are both moved while the trail is away. If it kept its place in the world on
    // its return, it would end up off the blade; it must get back the (0, 0, 1) of the prefab.
    hero->transform()->SetPosition({3, 0, 0});
    weapons.rightHandPoint->SetLocalPosition({0, 1, 0}); // he swings it
    weapons.UninstallWeapon(0, false);
    EXPECT_FALSE(hero->transform()->Find("Trail"));
    EXPECT_EQ(blade->transform()->Find("Trail")->localPosition(), platform::Vector3(0, 0, 1));
}

TEST_F(WeaponTest, ABladeStillThrowsAfterAChangeOfTheModel) {
    weapons.GetWeapon(5);
    auto model = platform::SceneObject::Create("model");
    for (auto* bone : {"left", "right", "back", "fire"}) platform::SceneObject::Create(bone, model->transform());
    hero->UnitModel = model;
    weapons.UpdateWeaponTransform();
    auto emitter = platform::RefCast<BulletCurve>(weapons.GetCurWeapon()->BulletCurve());
    // The emitter was given its muzzle when the weapon was taken up. Left alone, it would go on
    // shooting from the old model's point.
    EXPECT_EQ(emitter->bulletPoint, weapons.firePoint);
}

TEST_F(WeaponTest, ACircleGivesEnergyToTheHeroInside) {
    auto config = std::make_shared<MagicCircleConfig>();
    config->id = 1;
    config->TargetType = TargetType::Player;
    config->lifeCycle = TrapLifeCycle::LimitedTime;
    config->lifeTime = 5;
    config->interval = 1;
    config->buffGroups = {std::shared_ptr<const BuffGroupConfig>(OneBuff(BuffType::ST_EpRecover, {"5"}))};
    auto circle = MagicCircleHelper::CreateMagicCircle(config, {3, 2, 1});
    ASSERT_TRUE(circle);
    EXPECT_EQ(circle->transform()->position(), platform::Vector3(3, 0, 1));
    Stats().ep = 10;
    auto collider = hero->gameObject()->AddComponent<platform::CapsuleCollider>();
    // Called directly in place of the physics. The collider sits on the hero, and that is how the
    // circle knows who came in.
    circle->TriggerEnter({}, collider);
    auto pass = [&](float seconds) {
        world.Frame(seconds);
        // The frame only moves the clock; the circles' manager is run by hand after it.
        MagicCircleManager::Instance().DoUpdate();
    };
    pass(1.3f);
    EXPECT_EQ(Stats().ep, 15);
    // 1.3 seconds paid once and left 0.3 over. With 0.75 more that makes 1.05, enough for the
    // second payment; if the rest were dropped, 0.75 alone would give none.
    pass(0.75f);
    EXPECT_EQ(Stats().ep, 20) << "the rest of the first second counted";
    circle->TriggerExit({}, collider);
    EXPECT_FALSE(hero->buffMgr->HasBuffType(BuffType::ST_EpRecover));
    circle->TriggerEnter({}, collider);
    // Brings the circle to 6.05 seconds against a life of 5. The hero is still inside and no exit
    // is reported, so the circle must take its buff back as it ends.
    pass(4);
    EXPECT_TRUE(circle == nullptr);
    EXPECT_FALSE(hero->buffMgr->HasBuffType(BuffType::ST_EpRecover));
}

} // namespace
} // namespace Tessar
