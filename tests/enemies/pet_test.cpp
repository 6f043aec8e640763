/*
 * Plays the hero's pets in a running hall scene: how they attack, get knocked out, recover, follow
 * the hero and answer to beacons. Pets come through PetManager and are dismissed through it, so
 * one pet object can live through several summonings, and several tests check that nothing of its
 * former life is left. Time moves only through the frame helpers, and a state or a number of hit
 * points tells when something has happened. The cat is the exception: it is built from its prefab
 * and updated by the test itself.
 */
#include "app/data/pet_config.h"
#include "enemies/pets/pet_kinds.h"

#include "app/data/data_loader.h"
#include "app/transition_helper.h"
#include "enemies/pets/cat.h"
#include "enemies/pets/pet_fsm.h"
#include "enemies/pets/pet_manager.h"
#include "platform/assets/template.h"
#include "platform/physics/collider.h"
#include "services/item_vo.h"
#include "tests/support/in_the_hall.h"
#include "tests/support/item.h"
#include "units/unit_physics.h"

namespace Tessar {
namespace {

using platform::Ref;
using platform::Vector3;
using State = PetBehaveType;

// Configuration ids as CreatePet takes them and as PetConfig->petId gives them back. The beacon
// test also meets 7011 and 7022, which have no name here.
constexpr int Crystal = 7001, Drone = 7002, Bomber = 7003, Coil = 7004, Tank = 7005, Cannon = 7006;

struct PetTest : InTheHall {
    // The new pet is taken from the end of the manager's list, so this relies on CreatePet adding
    // it there. An empty list is reported with the id and gives null.
    Ref<Pet> Summon(int id, int index = 1) {
        PetManager::Instance().CreatePet(id, 1, index, hero->transform()->position() + Vector3(1, 0, 0), nullptr);
        auto pets = PetManager::Instance().GetPetList();
        EXPECT_FALSE(pets.empty()) << id;
        return pets.empty() ? nullptr : pets.back();
    }
    void Dismiss(Ref<Pet> pet) { PetManager::Instance().DespwanPet(pet); }
    // One that stands still and takes what comes.
    Ref<Enemy> Dummy(float distance = 3) {
        auto enemy = AddEnemy(hero->transform()->position() + Vector3(distance, 0, 0));
        // High enough to outlast a test, and also the mark for an unhurt dummy: less than 9999
        // means that something hit it.
        enemy->propertyMgr->UnitProperty.hp = enemy->propertyMgr->UnitProperty.hpMax = 9999;
        enemy->ForceBanAtk = true;
        auto body = enemy->gameObject();
        body->SetTag(GameTag::Enemy);
        body->SetLayer(GameLayer::Enemy);
        body->AddComponent<platform::CapsuleCollider>()->SetCenter({0, 1, 0});
        return enemy;
    }
};

TEST_F(PetTest, ShootersHurtWhoComesNear) {
    // The bomber and the tank hurt in their own ways and have their own tests below.
    for (int id : {Crystal, Drone, Coil, Cannon}) {
        SCOPED_TRACE(id);
        auto enemy = Dummy();
        auto pet = Summon(id);
        EXPECT_TRUE(FramesUntil(8, [&] { return Hp(*enemy) < 9999; }));
        Dismiss(pet);
        // The next pet gets a fresh dummy, so a hit by the last one can't be counted for it.
        EnemyManager::Instance().DespwanEnemy(enemy);
        Seconds(2);
    }
}

TEST_F(PetTest, NobodyFightsOnAgainstOneThatWasDismissed) {
    // Not a Dummy, because this enemy has to choose targets by itself.
    auto enemy = EnemyManager::Instance().SyncSpwanEnemyById(1002, hero->transform()->position() + Vector3(4, 0, 0),
                                                             nullptr, OpenCity::EnemyBorthType::Direct);
    auto pet = Summon(Tank);
    // The enemy stands 4 units from the hero and the pet 1 unit from the enemy, which makes the
    // pet the nearer of the two.
    pet->transform()->SetPosition(enemy->transform()->position() - Vector3(1, 0, 0));
    ASSERT_TRUE(FramesUntil(3, [&] { return enemy->GetTarget() == pet; }));
    Dismiss(pet);
    EXPECT_TRUE(FramesUntil(3, [&] { return enemy->GetTarget() == hero; }));
}

TEST_F(PetTest, KnockedOutItLiesUntilItIsWellAgain) {
    // The bomber is missing because it passes through Bomb before it recovers, as its own test
    // shows.
    for (int id : {Crystal, Drone, Coil, Tank, Cannon}) {
        SCOPED_TRACE(id);
        auto pet = Summon(id);
        Seconds(0.3f);
        // Parent and height are noted before the fall, since recovery has to bring back both. The
        // first child is measured because it can hover above the pet's own transform.
        auto parent = pet->transform()->parent();
        float hover = pet->transform()->GetChild(0)->position().y;
        // With one point left, the strike of 3 is sure to knock it out.
        pet->propertyMgr->UnitProperty.hp = 1;
        Strike(*pet, 3);
        Seconds(1);
        EXPECT_TRUE(pet->FSM->IsInState(State::Recover));
        // Read rather than taken to be zero, so the check holds whatever the value is while it
        // lies there.
        int hp = Hp(*pet);
        Strike(*pet, 3);
        EXPECT_EQ(Hp(*pet), hp) << "nobody hits who lies there";
        EXPECT_TRUE(FramesUntil(20, [&] { return !pet->FSM->IsInState(State::Recover); }));
        EXPECT_EQ(Hp(*pet), pet->PetConfig->petHp);
        Seconds(1);
        EXPECT_EQ(pet->transform()->parent(), parent);
        EXPECT_NEAR(pet->transform()->GetChild(0)->position().y, hover, 0.3f);
        // The y of the up vector is the cosine of the tilt, so 0.001 allows about 2.5 degrees.
        EXPECT_NEAR(pet->transform()->up().y, 1, 0.001f);
        Dismiss(pet);
    }
}

TEST_F(PetTest, ADroneDismissedOnTheGroundLeavesNoWreck) {
    auto pet = Summon(Drone);
    Seconds(0.3f);
    // The second round works on the pet that was summoned again at the end of the first, so it
    // also shows that a reused drone can fall once more.
    for (float seconds : {0.2f, 1.5f}) { // while it falls, and after it
        pet->propertyMgr->UnitProperty.hp = 1;
        Strike(*pet, 3);
        Seconds(seconds);
        Dismiss(pet);
        Seconds(1);
        auto wreck = pet->transform()->Find("DieObj");
        ASSERT_TRUE(wreck);
        // This holds if either the wreck or the pet above it is switched off. Once the pet is
        // active again, activeSelf below shows that the wreck itself is off.
        EXPECT_FALSE(wreck->gameObject()->activeInHierarchy());
        EXPECT_EQ(Summon(Drone), pet) << "the same one comes again";
        Seconds(0.3f);
        EXPECT_TRUE(pet->gameObject()->activeInHierarchy());
        EXPECT_FALSE(wreck->gameObject()->activeSelf());
        EXPECT_NEAR(pet->transform()->up().y, 1, 0.001f);
        EXPECT_EQ(Hp(*pet), pet->PetConfig->petHp);
    }
}

TEST_F(PetTest, AWreckGoesAndComesWithItsHero) {
    auto pet = Summon(Drone);
    Seconds(0.3f);
    // Fetched once for both rounds, which works only because the drone summoned again is the same
    // object with the same wreck.
    auto wreck = pet->transform()->Find("DieObj")->gameObject();
    for (float seconds : {0.2f, 1.5f}) { // hidden while it falls, and after it
        pet->propertyMgr->UnitProperty.hp = 1;
        Strike(*pet, 3);
        Seconds(seconds);
        hero->HidePlayer(false);
        // Hiding has to last: a fall or a recovery that goes on meanwhile must not switch anything
        // back on.
        Seconds(1);
        EXPECT_FALSE(wreck->activeInHierarchy());
        EXPECT_FALSE(pet->gameObject()->activeInHierarchy());
        hero->transform()->SetPosition(hero->transform()->position() + Vector3(0, 0, -1));
        hero->ShowPlayer(false);
        Frame();
        // The drone is still down at this point, 1.2 or 2.5 seconds after the strike, so its wreck
        // has to show again along with the pet.
        EXPECT_TRUE(wreck->activeInHierarchy());
        EXPECT_TRUE(pet->gameObject()->activeInHierarchy());
        EXPECT_LT(pet->DistanceToHero(), 2);
        Dismiss(pet);
        pet = Summon(Drone);
        Seconds(0.3f);
    }
}

TEST_F(PetTest, NobodyStaysBehindADoorThatIsShut) {
    auto here = hero->transform()->position();
    auto far = Summon(Drone, 1), near = Summon(Cannon, 2);
    auto door = platform::SceneObject::Create("door");
    door->SetLayer(GameLayer::Wall);
    // The wall is 0.4 thick and centred 2 units away, so its near face is at 1.8. An x below that
    // means the pet is on the hero's side.
    door->transform()->SetPosition(here + Vector3(2, 0, 0));
    door->AddComponent<platform::BoxCollider>()->SetSize({0.4f, 6, 20});
    far->PutAt(here + Vector3(4, 0, 0));
    near->PutAt(here + Vector3(0, 0, -1.5f));
    // No frame runs between this call and the checks, so the call itself has to move the pet.
    PetManager::CallThroughDoor();
    EXPECT_LT(far->transform()->position().x, here.x + 1.8f);
    EXPECT_LT(far->DistanceToHero(), 2);
    EXPECT_NEAR(near->transform()->position().z, here.z - 1.5f, 0.01f) << "it was here already";
}

TEST_F(PetTest, ABomberBlowsUpWhenItIsKnockedOutButNotWhenDismissed) {
    auto enemy = Dummy(5);
    auto pet = Summon(Bomber);
    // The dismissed round comes first and leaves a newly summoned bomber for the round that does
    // explode.
    for (bool dismissed : {true, false}) {
        Seconds(0.3f);
        int before = Hp(*enemy);
        Strike(*pet, 99);
        // Two frames give the state machine time to pass from the strike to Bomb.
        Frame();
        Frame();
        ASSERT_TRUE(pet->FSM->IsInState(State::Bomb));
        if (dismissed) {
            Dismiss(pet);
            pet = Summon(Bomber);
            // The new bomber must not carry on with the explosion that the dismissal cut short.
            Seconds(2);
            EXPECT_EQ(Hp(*enemy), before);
        } else {
            EXPECT_TRUE(FramesUntil(6, [&] { return Hp(*enemy) < before; }));
            EXPECT_TRUE(pet->FSM->IsInState(State::Recover));
        }
    }
}

TEST_F(PetTest, ATankRunsIntoEnemiesAndSoaksUpHits) {
    auto enemy = Dummy();
    auto pet = Summon(Tank);
    int full = pet->PetConfig->petHp, unhurt = Hp(*enemy);
    ASSERT_TRUE(FramesUntil(3, [&] { return pet->FSM->IsInState(State::Tank); }));
    // Entering the state adds 10 points, and a hit then costs one point whatever its strength. The
    // first 50 leaves full + 9, the second comes too soon to count, and the one after 0.6 seconds
    // leaves full + 8.
    EXPECT_EQ(Hp(*pet), full + 10);
    Strike(*pet, 50);
    Strike(*pet, 50);
    EXPECT_EQ(Hp(*pet), full + 9) << "a moment passes between two hits";
    Seconds(0.6f);
    Strike(*pet, 50);
    EXPECT_EQ(Hp(*pet), full + 8);
    EXPECT_TRUE(FramesUntil(4, [&] { return Hp(*enemy) < unhurt; })) << "it drives at nobody";
    Dismiss(pet);
    // The same pet comes back, so extra points from the last ride would show in its hit points or
    // their maximum.
    EXPECT_EQ(Summon(Tank), pet);
    Frame();
    Frame();
    EXPECT_EQ(Hp(*pet), full);
    EXPECT_EQ(pet->propertyMgr->UnitProperty.hpMax, full);
    ASSERT_TRUE(FramesUntil(3, [&] { return pet->FSM->IsInState(State::Tank); }));
    // Longer than a ride lasts. The raised maximum has to go with it.
    Seconds(6.5f);
    EXPECT_FALSE(pet->FSM->IsInState(State::Tank));
    EXPECT_EQ(pet->propertyMgr->UnitProperty.hpMax, full);
}

TEST_F(PetTest, ItComesBackToTheHero) {
    auto pet = Summon(Drone);
    Seconds(0.3f);
    for (float away : {9, 40}) { // on foot, and left behind
        pet->transform()->SetPosition(hero->transform()->position() + Vector3(away, 0, 0));
        EXPECT_TRUE(FramesUntil(4, [&] { return pet->DistanceToHero() <= 3.6f; })) << away;
        // Waited for separately, because the pet can be near the hero before its layer is Pet
        // again.
        EXPECT_TRUE(FramesUntil(2, [&] { return pet->gameObject()->layer() == GameLayer::Pet; }));
    }
}

TEST_F(PetTest, EachBeaconOnTheBackOrInThePackBringsItsPet) {
    for (auto [beacon, pet] : {std::pair{47012, Crystal},
                               {47021, Drone},
                               {47032, Bomber},
                               {47043, Coil},
                               {47053, Tank},
                               {47064, Cannon},
                               {47014, 7011},
                               {47026, 7022}})
        for (int cell : {1, 2}) {
            SCOPED_TRACE(fmt::format("{} in {}", beacon, cell));
            hero->WeaponCtrl->InitialWeapon({MakeItem(41071), MakeItem(beacon, 0, cell)});
            Seconds(0.5f);
            auto pets = PetManager::Instance().GetPetList();
            ASSERT_EQ(pets.size(), 1u);
            EXPECT_EQ(pets[0]->PetConfig->petId, pet);
            // The cell that holds the beacon comes back as the pet's skill index.
            EXPECT_EQ(pets[0]->SkillIndex, cell);
            // A beacon in the pack is taken out by its pack slot, while one on the back goes when
            // the hero is equipped anew without it. No frame follows, so the pet has to leave at
            // once.
            if (cell == 2) hero->WeaponCtrl->PackWeaponUninstall(0);
            else hero->WeaponCtrl->InitialWeapon({MakeItem(41071)});
            EXPECT_TRUE(PetManager::Instance().GetPetList().empty());
        }
}

// In the middle of an attack, and lying on the ground.
TEST_F(PetTest, ItFollowsTheHeroIntoTheNextScene) {
    // Gives the fighter somebody to attack, without which it would not reach Attack.
    Dummy();
    auto fighter = Summon(Coil), fallen = Summon(Drone);
    ASSERT_TRUE(FramesUntil(5, [&] { return fighter->FSM->IsInState(State::Attack); }));
    Strike(*fallen, 99);
    Seconds(0.8f);
    TransitionHelper::ToBossScene(7301);
    ASSERT_TRUE(StandsFreeIn(SceneType::Boss));
    Seconds(3);
    for (auto& pet : {fighter, fallen}) {
        // Asserted before it is used, since a body destroyed with the old scene would compare as
        // null.
        ASSERT_TRUE(pet->gameObject());
        EXPECT_TRUE(pet->gameObject()->activeInHierarchy());
    }
    EXPECT_LT(fighter->DistanceToHero(), 10);
}

TEST_F(PetTest, TheCatRunsAfterTheHeroAndIdlesBesideHim) {
    auto cat = platform::Make<Cat>();
    cat->SetGameObject(platform::assets::Load<platform::Template>("Assets/Res/Prefabs/Pet/1002.prefab")->Instantiate());
    cat->Init(Unit::TYPE_PET);
    Vector3 at = hero->transform()->position();
    // Far enough away that the cat has to run before it can idle.
    cat->transform()->SetPosition(at + Vector3(30, 0, 0));
    std::set<int> seen;
    for (int frame = 0; frame < 6000 && seen.size() < 3; ++frame) { // how it idles is left to chance
        Frame();
        // PetManager doesn't know this cat, so the test makes both of its updates after each
        // frame.
        cat->DoUpdate();
        cat->DoFixedUpdate();
        for (int state : {CatBehave::Follow, CatBehave::IdleAnim, CatBehave::IdleMove})
            if (cat->FSM->IsInState(state)) seen.insert(state);
    }
    EXPECT_EQ(seen.size(), 3u);
    EXPECT_LT(platform::Distance(cat->transform()->position(), at), 6);
}

} // namespace
} // namespace Tessar
