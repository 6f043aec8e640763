// Every kind of weapon in the hero's hand, used as a player uses it.

#include <set>

#include "app/data/enemy_config.h"
#include "tests/support/fight.h"
#include "tests/support/in_the_hall.h"

#include "app/data/data_loader.h"
#include "app/data/item_tables.h"
#include "app/data/weapon_data.h"
#include "combat/bullets/store_force_curve_fire.h"
#include "combat/bullets/store_force_laser_curve.h"
#include "combat/effects/magic_circle.h"
#include "combat/weapons/part.h"
#include "enemies/pets/pet.h"
#include "enemies/pets/pet_manager.h"
#include "foundation/game_const.h"
#include "net/proto/pack_generated.h"
#include "platform/animation/animator.h"
#include "platform/physics/collider.h"
#include "services/item_vo.h"
#include "services/pack_ctrl.h"
#include "tests/support/message.h"
#include "units/carrier_ctrl.h"
#include "units/unit_physics.h"

namespace Tessar {
namespace {

using platform::Vector3;

struct Arsenal : InTheHall {
    // Builds a target by hand instead of spawning an enemy from the tables. The capsule is 1.8
    // high with its middle at 0.9, so its feet are at the given position.
    platform::Ref<Target> AddTarget(platform::Vector3 position) {
        auto body = platform::SceneObject::Create("target");
        body->SetTag(GameTag::Enemy);
        body->SetLayer(GameLayer::Enemy);
        auto capsule = body->AddComponent<platform::CapsuleCollider>();
        capsule->center = {0, 0.9f, 0};
        capsule->height = 1.8f;
        capsule->radius = 0.35f;
        auto target = platform::Make<Target>();
        target->SetGameObject(body);
        target->Type = Unit::TYPE_ENEMY;
        // The qualified name calls the version of Unit even if a derived class has its own. The
        // object must be set before, as the components belong to it.
        target->Unit::InitComponents();
        target->transform()->SetPosition(position);
        target->propertyMgr = std::make_unique<Property::EnemyPropertyMgr>();
        target->propertyMgr->UnitProperty.hp = 1000;
        target->enemyData_ = std::make_shared<EnemyConfig>();
        target->bIsActive = true;
        // Taken before the move, since the pool owns the target afterwards and the local pointer
        // is empty. The caller gets a mere reference.
        platform::Ref<Target> added = target.get();
        EnemyManager::Instance().AddToPool(std::move(target));
        return added;
    }
    // Both slots are emptied first, so the order of the two calls decides: the first weapon lands
    // in the hand, the second on the back.
    void Arm(int inHand, int onBack) {
        auto& weapons = *hero->WeaponCtrl;
        for (int slot : {0, 1})
            if (weapons.HasWeapon(slot)) weapons.UninstallWeapon(slot, true);
        weapons.GetWeapon(inHand);
        weapons.GetWeapon(onBack);
        hero->FullEnergy();
        Seconds(0.5f);
    }
    // Both weapons are remembered before the slots are emptied. The false, where Arm passes true,
    // matters too: the same two objects are installed again, with their parts.
    void SwitchWeapons() {
        auto& weapons = *hero->WeaponCtrl;
        auto held = weapons.GetWeaponList()[0], other = weapons.GetWeaponList()[1];
        for (int slot : {0, 1}) weapons.UninstallWeapon(slot, false);
        weapons.InstallWeapon(0, other);
        weapons.InstallWeapon(1, held);
    }
};

TEST_F(Arsenal, EachKindOfWeaponHurtsWhoStandsAhead) {
    struct Case {
        int weapon;
        const char* name;
        float distance;
    };
    // The distance suits the reach of each weapon: the axe gets its target at 1.2, while most guns
    // must hit at 4. Two guns are also tried at 0.75, where the muzzle is almost at the target.
    constexpr Case cases[] = {
        {41011, "rifle", 4},     {41011, "rifle, close", 0.75f}, {41043, "sniper rifle, close", 0.75f},
        {42011, "axe", 1.2f},    {43012, "laser flash", 4},      {43024, "held laser", 4},
        {43033, "lightning", 4}, {44012, "charged shot", 4},     {44023, "flame", 2},
        {47021, "beacon", 1.2f},
    };
    for (auto [id, name, distance] : cases) {
        SCOPED_TRACE(name);
        hero->WeaponCtrl->UninstallWeapon(WeaponCtrl::MainWeaponIndex, true);
        Frame();
        // What an emitter leaves behind would hang there under the next weapon, so the muzzle must
        // be bare a frame after the old one is gone.
        EXPECT_EQ(hero->WeaponCtrl->firePoint->ChildCount(), 0) << "the weapon before left something at the muzzle";
        hero->WeaponCtrl->GetWeapon(id);
        hero->FullEnergy();
        auto target = AddTarget(hero->transform()->position() + hero->transform()->forward() * distance);
        Seconds(0.2f);
        Key(KeySpace, true);
        Seconds(1.5f);
        Key(KeySpace, false);
        Seconds(1);
        EXPECT_FALSE(target->hits.empty());
        // Both sides are yes or no: energy is missing exactly if an attack costs any. For a weapon
        // that costs nothing, both are false.
        EXPECT_EQ(Stats().ep<hero->EpMax(), hero->EpCost()> 0) << "of " << hero->EpCost() << " for each attack";
        // Dead and switched off, so that the target can't catch the shots meant for the next one.
        target->propertyMgr->UnitProperty.hp = 0;
        target->gameObject()->SetActive(false);
        Seconds(0.5f);
    }
}

TEST_F(Arsenal, WithoutEnergyNothingReachesFar) {
    for (int id : {41011, 43024, 44023})
        for (int attacks : {0, 3}) { // that there is energy for
            SCOPED_TRACE(fmt::format("{} with energy for {}", id, attacks));
            Arm(id, 41071);
            auto target = AddTarget(hero->transform()->position() + hero->transform()->forward() * 2.8f);
            // Exactly enough for the wanted number of attacks: at a cost of 4, three of them need
            // 12. With 0 the gun has nothing from the start.
            Stats().ep = hero->EpCost() * attacks;
            Key(KeySpace, true);
            Seconds(3);
            EXPECT_EQ(!target->hits.empty(), attacks > 0);
            // What is left must be too little for one more attack; it need not be zero.
            EXPECT_LT(Stats().ep, hero->EpCost());
            // The key is still down. With the hits cleared, any new one in the next second would
            // mean that the weapon goes on without energy.
            target->hits.clear();
            Seconds(1);
            EXPECT_TRUE(target->hits.empty()) << "it goes on";
            EXPECT_FALSE(Is(PlayerState::STOREFORCE));
            Key(KeySpace, false);
            target->gameObject()->SetActive(false);
            target->propertyMgr->UnitProperty.hp = 0;
            Seconds(1);
        }
}

// Enemies press him into corners and jump on him, where his muzzle is past them.
TEST_F(Arsenal, EachGunHitsWhoTouchesTheHeroAndNobodyBehindAWall) {
    // A place of its own, with its own ground, away from what stands in the hall.
    const Vector3 middle{300, 0, 300};
    auto box = [](Vector3 center, Vector3 size, int layer) {
        auto solid = platform::SceneObject::Create("box");
        solid->SetLayer(layer);
        if (layer == GameLayer::Wall) solid->SetTag(GameTag::Wall);
        solid->transform()->SetPosition(center);
        solid->AddComponent<platform::BoxCollider>()->SetSize(size);
        return solid;
    };
    // The box is 2 high and its middle lies 1 below, so the top is level with the hero's feet.
    box(middle - platform::Up, {40, 2, 40}, GameLayer::Ground);
    constexpr int Rockets = 4106;
    constexpr float None = 0;
    struct Case {
        const char* name;
        float heading;  // degrees, to the enemy
        float distance; // to his middle
        float radius = 0.4f;
        float wall = None; // so far from the hero, the way he looks; thin as that of a closed street
        float side = None; // one more, to his left
        bool isHit = true;
    };
    // In the last case the wall reaches from 0.37 to 0.77 and the enemy, 0.4 in radius, begins at
    // 1.3 - 0.4 = 0.9, so he is wholly behind it. The large one begins at 1.55 - 1.2 = 0.35, close
    // to the hero's body.
    constexpr Case cases[] = {
        {"before him", 0, 0.75f},
        {"half over him", 215, 0.35f},
        {"landed on him", 90, 0.01f},
        {"a large one", 140, 1.55f, 1.2f},
        {"between him and a wall", 270, 0.5f, 0.4f, 0.87f},
        {"in a corner", 30, 0.4f, 0.4f, 0.77f, 0.37f},
        {"beyond a wall", 180, 1.3f, 0.4f, 0.37f, None, false},
    };

    std::set<int> kinds;
    for (auto& item : DataLoader::Instance().GetItem()) {
        // Items 41011 and 41012 would both be kind 4101, and one of a kind is enough. A kind is
        // noted only after an emitter was found, so weapons without one don't count.
        int kind = item->id / 10; // the last digit is its grade
        if (item->gType != ItemType::Weapon || kinds.contains(kind)) continue;
        hero->WeaponCtrl->UninstallWeapon(WeaponCtrl::MainWeaponIndex, true);
        hero->WeaponCtrl->GetWeapon(item->id);
        auto weapon = hero->WeaponCtrl->GetCurWeapon();
        auto emitter = weapon->BulletCurve();
        if (!emitter) continue;
        kinds.insert(kind);
        bool charges = weapon->GetWeaponStyle() == WeaponStyle::STORE;
        for (auto& [name, heading, distance, radius, wall, side, isHit] : cases) {
            // Such weapons may well hurt somebody beyond a wall, so the case that expects no hit
            // is left out for them.
            bool goesAround =
                kind == Rockets || platform::RefCast<StoreForceCurveFire>(emitter); // flames do, and blasts
            if (!isHit && goesAround) continue;
            SCOPED_TRACE(fmt::format("{}: {}", item->id, name));
            auto turn = platform::FromEuler({0, heading, 0});
            auto ahead = turn * platform::Forward, left = turn * -platform::Right;
            hero->transform()->SetPosition(middle);
            hero->transform()->SetRotation(turn);
            hero->Physics->TurnTo(TurnType::Immediately, hero->FaceAngle());
            hero->FullEnergy();
            std::vector<platform::Ref<platform::SceneObject>> walls;
            for (auto& [way, far] : {std::pair(ahead, wall), {left, side}})
                if (far != None) {
                    // The wall is 0.4 thick and its middle lies 0.2 further out, so the face
                    // toward the hero is exactly at the given distance: for 0.87 the middle is at
                    // 1.07. It stands 4 high, from the ground up.
                    walls.push_back(
                        box(middle + platform::Up * 2.0f + way * (far + 0.2f), {8, 4, 0.4f}, GameLayer::Wall));
                    walls.back()->transform()->SetRotation(platform::LookRotation(way));
                }
            auto target = AddTarget(middle + ahead * distance);
            target->GetComponent<platform::CapsuleCollider>()->SetRadius(radius);
            Key(KeySpace, true);
            // A weapon that charges needs the key for longer before its release gives a shot.
            Seconds(charges ? 1.3f : 0.4f);
            Key(KeySpace, false);
            Seconds(0.4f);
            EXPECT_EQ(!target->hits.empty(), isHit);
            target->propertyMgr->UnitProperty.hp = 0;
            target->gameObject()->SetActive(false);
            for (auto& old : walls) old->Destroy();
            Seconds(1); // until the next shot
        }
    }
    // Keeps the loop honest: were items skipped by mistake, the cases inside would pass without
    // being run.
    EXPECT_EQ(kinds.size(), 15u);
}

// Neither the picture of an attack nor the time between two frames holds them up, on slow machines either.
TEST_F(Arsenal, WeaponsAreAsFastAsTheirTablesSay) {
    constexpr float Held = 5; // seconds
    for (int id : {41011, 41032, 41094, 42011, 42032})
        for (auto [faster, rate] : {std::pair{0, 30}, {35, 30}, {0, 15}}) { // percent; frames a second
            SCOPED_TRACE(fmt::format("{} +{} %, {} frames a second", id, faster, rate));
            Arm(id, 41071);
            // Otherwise the buffs of the round before would add to those given now.
            hero->buffMgr->RemoveAll();
            Give(Buff::BuffType::ST_AtkSpd, {std::to_string(faster)});
            Give(Buff::BuffType::ST_EpCost, {"100"}); // so that each attack can be told by what is left
            int attacks = 0;
            Key(KeySpace, true);
            for (int frame = 0; frame < Held * rate; ++frame) {
                // The energy is refilled before each frame, so any drop after it means an attack
                // in that frame. Two attacks within one frame would count as one.
                Stats().ep = 10'000;
                // The engine is driven directly, as the length of a frame is what changes here.
                game->engine().Frame(1.0f / rate);
                attacks += Stats().ep < 10'000;
            }
            Key(KeySpace, false);
            Seconds(1);
            float interval = hero->WeaponCtrl->GetCurWeapon()->GetWeaponData()->attackInterval;
            // With an interval of 0.5 s, 5 seconds give 10 attacks, and 35 % more speed makes
            // 13.5. The count may be off by 12 % of the 10, that is 1.2.
            EXPECT_NEAR(attacks, Held / interval * (1 + faster * 0.01f), 0.12f * Held / interval);
        }
}

// While it is charged it isn't late: else the weak shots would come so much faster that nobody charged it fully.
TEST_F(Arsenal, WhatIsChargedPausesAfterEachShot) {
    constexpr float Played = 15; // seconds
    Arm(44012, 41071);
    auto weapon = hero->WeaponCtrl->GetCurWeapon();
    for (float charged : {0.4f, 1.2f}) // seconds
        for (int rate : {60, 30, 15}) {
            SCOPED_TRACE(fmt::format("charged for {} s, {} frames a second", charged, rate));
            Seconds(2);
            int before = weapon->attacks;
            float held = 0;
            for (int frame = 0; frame < Played * rate; ++frame) {
                hero->FullEnergy();
                // Measures how long he has been charging, and starts again from zero as soon as he
                // leaves that state. The key is let go once the wanted time is reached and is
                // pressed again in the frame after the state has ended.
                held = Is(PlayerState::STOREFORCE) ? held + 1.0f / rate : 0;
                Key(KeySpace, held < charged);
                game->engine().Frame(1.0f / rate);
            }
            Key(KeySpace, false);
            // Each shot should take its charge and the full interval after it. With an interval of
            // 0.6 s and a charge of 0.4 s that would be 15 shots in 15 seconds, give or take 0.12
            // * 15 + 0.5 = 2.3.
            float usual = Played / (weapon->GetWeaponData()->attackInterval + charged);
            EXPECT_NEAR(weapon->attacks - before, usual, 0.12f * usual + 0.5f);
        }
}

TEST_F(Arsenal, AWeaponOnTheBackOutlivesAChangeOfTheModel) {
    Arm(43024, 41011); // the emitter of the first stands at the hero's muzzle
    SwitchWeapons();
    Frame();
    // Any model but the current one will do. The laser is on his back during the change, and must
    // still find its emitter at the muzzle of the new model afterwards.
    hero->ChangeCharModel(GameContext::game->config.curPlayerIndex == 1 ? 2 : 1);
    Frame();
    SwitchWeapons();
    hero->FullEnergy();
    auto target = AddTarget(hero->transform()->position() + hero->transform()->forward() * 4.0f);
    Key(KeySpace, true);
    Seconds(1);
    Key(KeySpace, false);
    EXPECT_FALSE(target->hits.empty());
}

// The server's answer to a switch comes late: by then he may hold fire.
TEST_F(Arsenal, ASwitchEndsAHoldOfFire) {
    for (int held : {43024, 43033, 44012, 44023}) {
        SCOPED_TRACE(held);
        Arm(held, 42011); // the other is an axe
        Key(KeySpace, true);
        Seconds(0.5f);
        // Without this the switch would find him idle, and there would be no hold to end.
        ASSERT_TRUE(Is(PlayerState::STOREFORCE));
        SwitchWeapons();
        Seconds(0.1f);
        // With the key still down he goes straight on with the axe, which is used by attacking and
        // not by holding.
        EXPECT_TRUE(Is(PlayerState::PREATTACK) || Is(PlayerState::ATTACK)) << "the button is still down";
        Key(KeySpace, false);
        Seconds(1.5f);
        // The picture must end along with the state, or he would stand there as if still firing.
        EXPECT_EQ(hero->Animator->CurrentState(), "Idle");
    }
}

TEST_F(Arsenal, AWeaponToBeHeldDoesNotGoOnWithTheAttackOfAnother) {
    for (int held : {43024, 44012}) {
        SCOPED_TRACE(held);
        Arm(41094, held); // a gatling, which attacks again and again
        Key(KeySpace, true);
        Seconds(0.4f);
        ASSERT_TRUE(Is(PlayerState::ATTACK));
        SwitchWeapons();
        // Taken right after the switch. Until he begins to charge the new weapon, it must neither
        // have attacked nor cost energy, though he was in the middle of an attack with the old
        // one.
        int energy = Stats().ep;
        EXPECT_TRUE(FramesUntil(1, [&] { return Is(PlayerState::STOREFORCE); }));
        EXPECT_EQ(hero->WeaponCtrl->GetCurWeapon()->attacks, 0);
        EXPECT_EQ(Stats().ep, energy);
        Key(KeySpace, false);
        Seconds(1);
    }
}

TEST_F(Arsenal, WhatMovesOnAWeaponRestsUntilItFires) {
    for (int id : {41094, 42032, 41082}) {
        SCOPED_TRACE(id);
        Arm(id, 41071);
        auto weapon = hero->WeaponCtrl->GetCurWeapon();
        auto animator = weapon->gameObject()->GetComponentInChildren<platform::Animator>();
        ASSERT_TRUE(animator);
        auto firing = [&] { return animator->IsInState("Attack"); };
        EXPECT_FALSE(firing());
        Key(KeySpace, true);
        EXPECT_TRUE(FramesUntil(1, firing));
        // Interrupted on purpose: a weapon that goes onto the back while it fires must come to
        // rest there.
        SwitchWeapons(); // in the middle
        Key(KeySpace, false);
        Seconds(0.1f);
        EXPECT_FALSE(firing()) << "on the back";
        Seconds(1);

        // Back in the hand, the same weapon must start again and also stop by itself once the key
        // is up.
        SwitchWeapons();
        Key(KeySpace, true);
        EXPECT_TRUE(FramesUntil(1, firing));
        Key(KeySpace, false);
        EXPECT_TRUE(FramesUntil(2, [&] { return !firing(); }));
    }
}

// After a flame he lowers his weapon a moment later, unless he does something else by then.
TEST_F(Arsenal, TheEndOfAFlameDisturbsNoRoll) {
    Arm(44023, 42011);
    Key(KeySpace, true);
    Seconds(0.5f);
    // He rolls while the fire key is still down, and lets go of it during the roll. The end of the
    // flame therefore falls into the roll.
    Key(KeyE, true);
    Seconds(0.1f);
    Key(KeyE, false);
    Key(KeySpace, false);
    Seconds(0.35f);
    // Still rolling, in state and picture, after the moment at which the weapon would have been
    // lowered.
    ASSERT_TRUE(Is(PlayerState::SKILL));
    EXPECT_EQ(hero->Animator->CurrentState(), "dodge1");
    Seconds(1);
    // The counterpart: a flame without a roll after it, where he does have to return to idle.
    Key(KeySpace, true);
    Seconds(0.5f);
    Key(KeySpace, false);
    Seconds(1);
    EXPECT_EQ(hero->Animator->CurrentState(), "Idle");
}

TEST_F(Arsenal, DeathAndVehiclesEndAHoldOfFire) {
    for (int held : {43024, 43033, 44012, 44023})
        for (bool dies : {true, false}) {
            SCOPED_TRACE(held);
            SCOPED_TRACE(dies);
            Arm(held, 42011);
            Key(KeySpace, true);
            Seconds(0.5f);
            ASSERT_TRUE(Is(PlayerState::STOREFORCE));
            // The state machine is told of the death directly, with no damage that a shield or a
            // buff could change.
            if (dies) hero->FSM->SetTrigger(Param::Die, true);
            else Carrier::CarrierCtrl::Instance().EquipCarrier(1001, -1);
            Seconds(0.1f);
            Key(KeySpace, false);
            // A fixed amount, so that a weapon still firing unseen would show by the energy it
            // takes. It must be exactly the same a second later.
            Stats().ep = 50;
            Seconds(1);
            EXPECT_EQ(Stats().ep, 50);
            // Undone before the next round, and he must be idle again whichever way the hold was
            // ended.
            if (dies) hero->FSM->SetTrigger(Param::Relive, true);
            else Carrier::CarrierCtrl::Instance().ExitCarrier(true);
            Seconds(1);
            EXPECT_TRUE(Is(PlayerState::IDLE));
            EXPECT_EQ(hero->Animator->CurrentState(), "Idle");
        }
}

TEST_F(Arsenal, AWeaponTakenInAVehicleCountsOnce) {
    Arm(41011, 42011);
    // Both weapons get the same part, so it makes no difference to the value which of them is in
    // hand after the switches.
    for (auto& weapon : hero->WeaponCtrl->GetWeaponList()) weapon->InstallPart(0, PartHelper::CreatePart(2001));
    auto fire = [&] { return hero->buffMgr->GetIntValueByType(Buff::BuffType::ST_AtkFire); };
    int usual = fire();
    EXPECT_GT(usual, 0);
    Carrier::CarrierCtrl::Instance().EquipCarrier(1001, -1);
    EXPECT_EQ(fire(), 0);
    // Two switches restore the order of the weapons. Were a part counted on being installed in the
    // vehicle, leaving it would count the part again, and the last line would see more than the
    // usual value.
    SwitchWeapons();
    SwitchWeapons();
    EXPECT_EQ(fire(), 0);
    Carrier::CarrierCtrl::Instance().ExitCarrier(true);
    EXPECT_EQ(fire(), usual);
}

// The values that grow with a part's level all have their place in its configuration.
TEST_F(Arsenal, EveryPartFitsTheWeaponInHand) {
    auto weapon = hero->WeaponCtrl->GetCurWeapon();
    ASSERT_TRUE(weapon);
    int parts = 0;
    for (auto& item : DataLoader::Instance().GetItem()) {
        if (item->gType != ItemType::Part) continue;
        SCOPED_TRACE(item->id);
        auto part = PartHelper::CreatePart(item->id);
        ASSERT_TRUE(part);
        weapon->InstallPart(0, std::move(part));
        // Having the part installed is not enough to use its figures. The trigger lets skills that
        // follow a character's skill run, so that a badly placed value shows up as an error.
        hero->TriggerSkill(TriggerSkillType::UseCharSkillPost, {.unit = hero});
        Frame();
        weapon->UninstallPart(0);
        // The hero must be as before, or the next part would be tested together with this one.
        EXPECT_TRUE(hero->Skills.empty());
        ASSERT_TRUE(log.errors.empty()) << log.errors.front();
        ++parts;
    }
    // Makes sure that the table was really walked through and not filtered empty.
    EXPECT_GT(parts, 50);
    // A reference to the live list, so the same name shows the circles now and, after their time
    // is over, none. They outlast the part that laid them.
    auto& circles = MagicCircleManager::Instance().magicCircles;
    EXPECT_FALSE(circles.empty()) << "one kind of part lays them";
    Seconds(11);
    EXPECT_TRUE(circles.empty());
}

// Whether a part fits depends on both: the fire part is refused by the axe and the saw but not by
// the beacon, and the energy part is accepted by the axe.
TEST_F(Arsenal, WhatChangesShotsFitsWhoeverShoots) {
    constexpr int Fire = 2001, Energy = 2049, Guard = 2139, Rifle = 41011, Axe = 42011, Saw = 42032, Beacon = 47021;
    for (auto& [part, weapon, fits] : {std::tuple(Fire, Rifle, true),
                                       {Fire, Axe, false},
                                       {Fire, Saw, false},
                                       {Energy, Axe, true},
                                       {Fire, Beacon, true}, // its pet shoots,
                                       {Guard, Rifle, true},
                                       {Guard, Beacon, false}}) // but has no pet itself
        EXPECT_EQ(PartHelper::Fits(part, weapon), fits) << part << " on " << weapon;
}

// In hand it calls nobody, and its parts are the hero's.
TEST_F(Arsenal, ABeaconHandsItsPartsOnToItsPet) {
    constexpr int Fire = 2001, Guard = 2139, Rifle = 41011, Beacon = 47021;
    // The beacon has to be on the back, as that is where it calls its pet.
    Arm(Rifle, Beacon);
    auto& pets = PetManager::Instance();
    ASSERT_EQ(pets.GetPetList().size(), 1u);
    auto pet = pets.GetPetList()[0];
    auto beacon = hero->WeaponCtrl->GetWeaponList()[1];
    auto fire = [](Unit& unit) { return unit.buffMgr->GetIntValueByType(Buff::BuffType::ST_AtkFire); };
    // The part goes into the beacon, and its 3 reach the pet while the hero gets nothing from a
    // weapon on his back.
    beacon->InstallPart(0, PartHelper::CreatePart(Fire));
    EXPECT_EQ(fire(*pet), 3);
    EXPECT_EQ(fire(*hero), 0);
    beacon->UninstallPart(0);
    EXPECT_EQ(fire(*pet), 0);

    beacon->InstallPart(0, PartHelper::CreatePart(Guard)); // as some had it before it was refused
    int health = Hp(*pet);
    Battle::Damage hit;
    // A hit of 1 costs the pet exactly 1, so the part that would have a pet guard its owner does
    // nothing for the pet.
    pet->TakeDamage(hit.AddOne(1, Battle::DamageAttr::None));
    EXPECT_EQ(Hp(*pet), health - 1);

    beacon->InstallPart(1, PartHelper::CreatePart(Fire));
    // Now the beacon is in hand: the pet leaves, and the same 3 count for the hero.
    SwitchWeapons();
    EXPECT_EQ(fire(*hero), 3);
    EXPECT_TRUE(pets.GetPetList().empty());
    // The part is exchanged while there is no pet. The one called next must get it exactly once:
    // 3, neither 0 nor 6.
    beacon->UninstallPart(1);
    beacon->InstallPart(1, PartHelper::CreatePart(Fire));
    SwitchWeapons();
    ASSERT_EQ(pets.GetPetList().size(), 1u);
    // The pet is fetched anew, since the earlier reference belongs to the one that left.
    EXPECT_EQ(fire(*pets.GetPetList()[0]), 3);
    EXPECT_THAT(log.errors, testing::IsEmpty());
}

TEST_F(Arsenal, TappingSwingsTheAxeBothWays) {
    constexpr int Axe = 42011;
    Arm(Axe, 41011);
    std::set<int> swings;
    for (int tap = 0; tap < 8; ++tap) {
        for (bool down : {true, false}) {
            Key(KeySpace, down);
            Seconds(0.2f);
            // The index is read during an attack alone, because at other times it needn't belong
            // to a swing.
            if (Is(PlayerState::ATTACK)) swings.insert(hero->ComboIndex);
        }
    }
    // Eight taps must show both swings and no third. A combo that starts over with each tap would
    // give one.
    EXPECT_EQ(swings.size(), 2u);
}

TEST_F(Arsenal, TheLightningOfAVehicleNeedsNoEnergy) {
    constexpr int Coil = 1005;
    Carrier::CarrierCtrl::Instance().EquipCarrier(Coil, -1);
    auto target = AddTarget(hero->transform()->position() + hero->transform()->forward() * 5.0f);
    // With none and with some energy alike, the vehicle must hit more than twice within a second,
    // and the hero's energy must stay exactly as it was set.
    for (int energy : {0, 50}) {
        target->hits.clear();
        Stats().ep = energy;
        Key(KeySpace, true);
        Seconds(1);
        Key(KeySpace, false);
        EXPECT_GT(target->hits.size(), 2u) << energy;
        EXPECT_EQ(Stats().ep, energy);
        Seconds(1);
    }
}

TEST_F(Arsenal, BlastsAndBeamsOfEnemiesHurtTheHero) {
    auto enemy = AddTarget(hero->transform()->position() - hero->transform()->forward() * 4.0f);
    enemy->propertyMgr->UnitProperty.atk = 3;
    for (auto* emitter : {"1061", "204"}) { // below him, and the sweep of a boss
        auto curve = BulletCurveBase::Make(emitter, enemy->transform());
        // Null for the emitter that isn't a beam; this decides below where the muzzle stands and
        // how the attack is started.
        auto beam = platform::RefCast<StoreForceLaserCurve>(curve);
        // The blast goes off where the hero is, while the beam has to come from the enemy, four
        // units behind him.
        auto from = beam ? enemy->transform() : hero->transform();
        auto muzzle = platform::SceneObject::Create("muzzle", from)->transform();
        muzzle->SetLocalPosition(platform::Up);
        curve->source = enemy;
        curve->targetPos = hero->transform()->position();
        curve->InitBulletCurve(muzzle, muzzle, false, 0, false);
        // Health and shield are added up, since it doesn't matter here which of them takes the
        // damage.
        int before = Stats().hp + Stats().es;
        if (beam) beam->StartStoreForce();
        else curve->CreateBullet();
        EXPECT_TRUE(FramesUntil(5, [&] { return Stats().hp + Stats().es < before; })) << emitter;
        muzzle->gameObject()->Destroy();
        Seconds(3);
    }
}

// The second move has nowhere to go, and so the first can't be done, either.
TEST_F(Arsenal, ABadAnswerToASwitchCostsNoWeapon) {
    Arm(41011, 42011);
    auto weapons = hero->WeaponCtrl->GetWeaponList();
    // Slots 7 and -1 don't exist, and 1 is where the weapon already is.
    for (int slot : {7, -1, 1}) {
        Proto::SwitchWeaponTocT toc;
        // The two moves depend on each other: slot 0 can go to 1 only if the weapon there finds
        // another place.
        for (auto [from, to] : {std::pair(0, 1), {1, slot}}) {
            toc.updateWeapons.push_back(std::make_unique<Proto::WeaponMovePoT>());
            toc.updateWeapons.back()->srcCellId = from;
            toc.updateWeapons.back()->targetCellId = to;
        }
        PackCtrl::Instance().TocSwitchWeapon(Message<Proto::SwitchWeaponToc>(toc));
        // Both weapons must be where they were; a switch done by halves would lose one of them.
        for (int i : {0, 1}) EXPECT_EQ(hero->WeaponCtrl->GetWeaponList()[i], weapons[i]) << slot;
        // Both moves are reported, the one without a target first. The errors are taken out of the
        // log, so the next round sees its own two and no more.
        EXPECT_THAT(log.TakeErrors(),
                    testing::ElementsAre(fmt::format("a weapon can't be moved from slot 1 to {}", slot),
                                         "a weapon can't be moved from slot 0 to 1"));
    }
}

TEST_F(Arsenal, AnEnergyCircleGivesAsLongAsItLasts) {
    auto circle = MagicCircleHelper::CreateMagicCircle(1, hero->transform()->position());
    ASSERT_TRUE(circle);
    // He is drained at the start and again after two seconds, and must have regained something
    // each time, so the circle still gives in its fourth second.
    for (int second : {2, 4}) {
        hero->CostEnergy(hero->EpMax());
        Seconds(2);
        EXPECT_GT(Stats().ep, 0) << "until second " << second;
    }
    Seconds(2);
    // Six seconds after the start the circle is over. Drained once more, he must stay at exactly
    // 0, which also shows that nothing else fills him up.
    hero->CostEnergy(hero->EpMax());
    Seconds(1);
    EXPECT_EQ(Stats().ep, 0);
}

} // namespace
} // namespace Tessar
