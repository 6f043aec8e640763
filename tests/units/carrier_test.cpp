/*
 * Puts the hero into vehicles in the running hall and checks what driving, shooting, breaking and
 * leaving do to him and to them. A vehicle is either placed empty and boarded through the main
 * panel's offered action, or he is put into it directly with EquipCarrier. While he is inside,
 * hero->PlayerCarrier refers to it and his stats carry its speed. Nothing advances between Frame
 * or Seconds calls, so each key press needs a wait before its effect can be checked.
 */
#include <set>

#include "app/data/carrier_co.h"
#include "app/holds.h"
#include "combat/bullets/bullet_group.h"
#include "combat/bullets/bullet_group_manager.h"
#include "tests/support/in_the_hall.h"
#include "ui/ui.h"
#include "ui/ui_main.h"
#include "units/carrier.h"
#include "units/carrier_ctrl.h"

namespace Tessar {
namespace {

using Carrier::CarrierCtrl;
using platform::Vector3;

struct CarrierTest : InTheHall {
    static constexpr int Tank = 1001, KeyA = 4;
    CarrierCtrl& Vehicles() { return CarrierCtrl::Instance(); }
};

TEST_F(CarrierTest, TheHeroBoardsDrivesAndLeavesIt) {
    // Both are read on foot, because the stats change while he drives and leaving has to bring
    // back exactly these values.
    float speed = Stats().mvSpd;
    int atk = Stats().atk;
    Vehicles().CreateEmptyCarrier(Tank, hero->transform()->position() + Vector3(1, 0, 0), Vector3(0, 90, 0));
    Seconds(0.1f);
    auto main = UI::Panel<UIMain>();
    ASSERT_TRUE(main->HaveHandleAction());
    main->DoHandleAction();
    // Boarding takes time. The assertion after it also keeps the later lines from going through an
    // empty PlayerCarrier.
    Seconds(0.7f);
    ASSERT_TRUE(hero->PlayerCarrier);
    EXPECT_FALSE(main->HaveHandleAction());
    EXPECT_EQ(Stats().mvSpd, hero->PlayerCarrier->CarrierDate.OriginCfg->carrierSpd);

    float from = hero->transform()->position().x;
    Key(KeyD, true);
    Seconds(0.5f);
    Key(KeyD, false);
    EXPECT_GT(hero->PlayerCarrier->CarrierVO.transform->position().x, from + 1);

    // While the controls are held, neither driving nor getting out may work, so the position has
    // to stay exactly equal. The keys go up again before Release, so that the press of Q further
    // down is a new one.
    Hold scene{Holds::controls};
    scene.Take();
    from = hero->transform()->position().x;
    for (int key : {KeyD, KeyQ}) Key(key, true);
    Seconds(0.5f);
    for (int key : {KeyD, KeyQ}) Key(key, false);
    EXPECT_EQ(hero->transform()->position().x, from);
    EXPECT_TRUE(hero->PlayerCarrier);
    scene.Release();

    Key(KeyQ, true);
    Seconds(0.1f);
    EXPECT_FALSE(hero->PlayerCarrier);
    EXPECT_EQ(Stats().mvSpd, speed);
    EXPECT_EQ(Stats().atk, atk);
    // A vehicle that is left stays where it is and keeps its index 0.
    EXPECT_TRUE(Vehicles().Find(Tank, 0));
    EXPECT_TRUE(hero->UnitModel->activeInHierarchy());
}

TEST_F(CarrierTest, DrivesAtItsOwnSpeedWhateverTheHeroDidBefore) {
    auto push = [&] { Hit(1, Vector3(1, 0, 0)); };
    auto roll = [&] { hero->InputSkill(0); };
    // Both acts interfere with his movement for a moment. He boards 0.1 s into them, so whatever
    // they put back when they end comes while he already drives, and must not replace the
    // vehicle's speed.
    for (auto& act : {std::function<void()>(push), std::function<void()>(roll)}) {
        Seconds(1);
        act();
        Seconds(0.1f);
        Vehicles().EquipCarrier(Tank, -1);
        Seconds(1);
        EXPECT_EQ(Stats().mvSpd, hero->PlayerCarrier->CarrierDate.OriginCfg->carrierSpd);
        Vehicles().ExitCarrier(true);
    }
}

TEST_F(CarrierTest, ShootsAsLongAsTheButtonIsHeld) {
    hero->transform()->SetPosition({0, 0, 0});
    Vehicles().EquipCarrier(Tank, -1);
    // A group stays active over many frames. The set of attack ids counts it once.
    std::set<uint64_t> groups;
    Key(KeySpace, true);
    // At 30 frames a second this is 2 s: shots at about 0, 0.8 and 1.6 s make three, and the next
    // would come at 2.4 s.
    for (int i = 0; i < 60; ++i) {
        Frame();
        for (auto& group : BulletGroupManager::Instance().GetTmpBulletGroups())
            if (group && group->IsActive) groups.insert(group->bulletAttackId);
    }
    EXPECT_EQ(groups.size(), 3u); // one each 0.8 seconds
    Key(KeySpace, false);
    Seconds(1);
    EXPECT_TRUE(Is(PlayerState::IDLE));
}

// The vehicle beside him offers to be boarded again, which takes a press of its own.
TEST_F(CarrierTest, HeCanLeaveItWhileHeShoots) {
    Vehicles().EquipCarrier(Tank, -1);
    Key(KeySpace, true);
    Seconds(0.2f);
    ASSERT_TRUE(Is(PlayerState::ATTACK));
    // Space stays down from here to the end, so leaving has to end an attack that is still being
    // asked for, and the held key must not put him back in.
    Key(KeyQ, true);
    Seconds(0.1f);
    Key(KeyQ, false);
    EXPECT_TRUE(Is(PlayerState::IDLE));
    Seconds(1);
    EXPECT_FALSE(hero->PlayerCarrier);
}

TEST_F(CarrierTest, ItTurnsAtItsOwnSpeedWhileItShoots) {
    Vehicles().EquipCarrier(Tank, -1);
    // The speed is in degrees a second and a frame is a thirtieth of one; 0.1 allows for rounding.
    float most = hero->PlayerCarrier->CarrierDate.OriginCfg->carrierRotateSped / 30 + 0.1f; // degrees a frame
    Key(KeySpace, true);
    for (int frame = 0; frame < 60; ++frame) {
        // The direction changes every ten frames: A in frames 0 to 9, D in 10 to 19, and so on. He
        // is therefore turning during most of the shooting.
        bool right = frame / 10 % 2;
        Key(KeyD, right);
        Key(KeyA, !right);
        float before = hero->FaceAngle();
        Frame();
        ASSERT_LE(std::abs(platform::DeltaAngle(before, hero->FaceAngle())), most) << "in frame " << frame;
    }
}

TEST_F(CarrierTest, AChargeNeedsNoEnergyAndEndsWithTheVehicle) {
    auto enemy = EnemyManager::Instance().SyncSpwanEnemyById(
        1001, hero->transform()->position() + hero->transform()->forward() * 4.0f, nullptr,
        OpenCity::EnemyBorthType::Direct);
    enemy->ForceBanAtk = true;
    // The enemy gets its 9999 hp back for each vehicle, so any loss comes from the charge of this
    // one.
    for (int id : {1003, 1004, 1005}) {
        enemy->propertyMgr->UnitProperty.hp = 9999;
        enemy->propertyMgr->UnitProperty.mvSpd = 0;
        Vehicles().EquipCarrier(id, -1);
        // Set after boarding and before the key goes down, so a charge that had to be paid for
        // could not start.
        Stats().ep = 0;
        Key(KeySpace, true);
        Seconds(0.5f);
        Key(KeySpace, false);
        Seconds(1.5f);
        int left = Hp(*enemy);
        EXPECT_LT(left, 9999) << id;
        Seconds(0.5f);
        EXPECT_EQ(Hp(*enemy), left) << id << " goes on by itself";
        Key(KeySpace, true);
        Seconds(0.5f);
        // Kept in a variable, as the vehicle is asked again after the hit that breaks it.
        auto vehicle = hero->PlayerCarrier;
        EXPECT_TRUE(vehicle->CarrierLogic.IsStoringForce) << id;
        Hit(1000);
        Seconds(0.2f);
        EXPECT_FALSE(vehicle->CarrierLogic.IsStoringForce) << id;
        for (auto& group : BulletGroupManager::Instance().GetTmpBulletGroups())
            EXPECT_FALSE(group && group->IsActive) << id;
        Key(KeySpace, false);
        Seconds(4);
        EXPECT_FALSE(hero->PlayerCarrier);
    }
}

TEST_F(CarrierTest, WhoAppearsInsideStaysHidden) {
    // This starts an appearance that is still to finish when he boards. It must not make his model
    // visible inside the vehicle.
    hero->ShowPlayer(true);
    Vehicles().EquipCarrier(Tank, -1);
    Seconds(1);
    EXPECT_FALSE(hero->UnitModel->activeSelf());
    EXPECT_TRUE(hero->EnableInput());
}

TEST_F(CarrierTest, ABrokenOneThrowsHimOutAndIsGone) {
    Vehicles().EquipCarrier(Tank, -1);
    Key(KeySpace, true);
    Seconds(0.2f);
    Hit(1000);
    EXPECT_EQ(hero->PlayerCarrier->CarrierDate.CurHp, 0);
    // Broken, it can't be found any more at once, although he still sits in it for about three
    // seconds.
    EXPECT_FALSE(Vehicles().Find(Tank, 0));
    // This reference turns false when the object is destroyed, which shows that the wreck outlasts
    // his exit but not the two seconds after it.
    auto wreck = hero->PlayerCarrier;
    Seconds(3.2f);
    EXPECT_FALSE(hero->PlayerCarrier);
    EXPECT_TRUE(Is(PlayerState::CommandAttack)) << "he fires on";
    EXPECT_TRUE(wreck);
    Seconds(2);
    EXPECT_FALSE(wreck);
    Vehicles().CreateEmptyCarrier(Tank, Vector3(9, 0, 9), Vector3(0));
    EXPECT_TRUE(Vehicles().Find(Tank, 1)); // the first one's place stays taken
}

TEST_F(CarrierTest, AnotherVehicleIsNotLeftWhenAnOldOneBreaks) {
    Vehicles().EquipCarrier(Tank, -1);
    Hit(1000);
    // He gets out before the broken one throws him out. Its sequence runs on, and the 5 s below
    // take it past the moment of the throw, when he already sits in the second.
    Vehicles().ExitCarrier(false);
    Vehicles().EquipCarrier(Tank, -1);
    auto second = hero->PlayerCarrier;
    Seconds(5);
    EXPECT_EQ(hero->PlayerCarrier, second);
}

TEST_F(CarrierTest, WhatIsClearedAwayIsNoLongerOffered) {
    Vehicles().CreateEmptyCarrier(Tank, hero->transform()->position(), Vector3(0));
    Seconds(0.1f);
    auto main = UI::Panel<UIMain>();
    ASSERT_TRUE(main->HaveHandleAction());
    main->DoHandleAction();
    Seconds(0.2f);
    // Comes 0.2 s into boarding, so the vehicle vanishes under him. He must get his input back all
    // the same.
    Vehicles().ClearAllCarrier();
    Seconds(1);
    EXPECT_FALSE(main->HaveHandleAction());
    EXPECT_TRUE(hero->EnableInput());
}

TEST_F(CarrierTest, AllGoWithTheirScene) {
    Vehicles().EquipCarrier(Tank, -1);
    Hit(1000);
    Vehicles().CreateEmptyCarrier(Tank, Vector3(5, 0, 5), Vector3(0));
    Vehicles().ClearAllCarrier();
    // No frame has passed since the clearing, so he has to be out of the broken vehicle
    // immediately.
    EXPECT_FALSE(hero->PlayerCarrier);
    Seconds(5); // the sequence of the broken one finds nothing any more
    EXPECT_TRUE(Vehicles().CarrierMap.empty());
}

} // namespace
} // namespace Tessar
