/*
 * Fights the bosses and the tanks, in the hall, in their own arenas, in a dungeon and in the tank
 * war. A test either puts an enemy near the hero or lets a scene change bring it, then deals
 * damage directly and lets time pass in frames until the game has answered. A boss put down by
 * hand does nothing until EnterSearchState starts his fight, while one who comes with his scene
 * has an entrance, and the tests wait for Sensitize before they strike. What comes of it is read
 * from shared managers and panels, so enemies left over would disturb later counts.
 */
#include "app/audio_manager.h"
#include "app/data/boss_config.h"
#include "dungeon/drop_manager.h"
#include "enemies/bosses/enemy_7001.h"

#include "app/scene_main.h"
#include "app/transition_helper.h"
#include "dungeon/dungeon.h"
#include "dungeon/room_manager.h"
#include "enemies/behaviour/enemy_fsm.h"
#include "enemies/behaviour/enemy_states.h"
#include "enemies/enemy_tank.h"
#include "enemies/pets/pet.h"
#include "enemies/pets/pet_manager.h"
#include "enemies/tank_war/tank_war_ctrl.h"
#include "enemies/tank_war/tank_war_enemy.h"
#include "foundation/engine_wrappers.h"
#include "foundation/shader_util.h"
#include "guide/boss_scene.h"
#include "platform/render/renderer.h"
#include "platform/scene/scene.h"
#include "tests/support/in_the_hall.h"
#include "tests/support/run.h"
#include "ui/ui.h"
#include "ui/ui_hud.h"
#include "ui/ui_main.h"
#include "ui/ui_relive.h"
#include "units/carrier.h"
#include "units/carrier_ctrl.h"
#include "units/unit_physics.h"

namespace Tessar {
namespace {

using OpenCity::EnemyBorthType;
using platform::Ref;
using platform::Vector3;
using State = EnemyBehaveType;

// Begins in the hall with a hero who is ready, and adds the two ways to meet a boss: Spawn puts
// one beside him at once, EnterArena goes to the scene made for one.
struct BossTest : InTheHall {
    template <class T = Boss_Common> Ref<T> Spawn(int id, float distance = 6) {
        // The distance goes along the x axis, and a negative one puts the enemy on the other side.
        // That keeps several of them apart in one test.
        Vector3 place = hero->transform()->position() + Vector3(distance, 0, 0);
        return platform::RefCast<T>(
            EnemyManager::Instance().SyncSpwanEnemyById(id, place, nullptr, EnemyBorthType::Immediately));
    }
    void EnterArena(int bossId) {
        TransitionHelper::ToBossScene(bossId);
        // Exist is asked first, because there may be no manager while the scenes change. A failure
        // here leaves only this helper, and the test itself goes on.
        ASSERT_TRUE(
            FramesUntil(15, [] { return EnemyManager::Exist() && EnemyManager::Instance().GetAliveEnemyCount() > 0; }));
        // The tests wait for seconds at a time within reach of the boss, and the hero must not die
        // meanwhile.
        Give(Buff::BuffType::ST_Invincible, {});
    }
    // Can give nothing while the boss hasn't appeared, so whoever waits for him has to check that
    // first.
    static Ref<Boss_Common> Boss(int id) {
        return platform::RefCast<Boss_Common>(EnemyManager::Instance().GetEnemyById(id));
    }
};

TEST_F(BossTest, HisFightBeginsWhenHeIsToldTo) {
    auto boss = Spawn(7161);
    int hp = Hp(*boss);
    // Before EnterSearchState a blow must take nothing from him.
    Strike(*boss, 100);
    EXPECT_EQ(Hp(*boss), hp);
    // Two points of his own, so that it can be seen when he gives them up.
    boss->FixedMovePoints = {Vector3(0), Vector3(5)};
    boss->EnterSearchState();
    // Stops one point short of the half: of 1000 hit points 499 go and 501 stay, and the next
    // single point brings him to 500.
    Strike(*boss, hp / 2 - 1);
    EXPECT_FALSE(boss->hasDropEg);
    EXPECT_FALSE(boss->FixedMovePoints.empty());
    Strike(*boss, 1);
    EXPECT_TRUE(boss->hasDropEg) << "at half of his hit points";
    // Counts only crystals that are awake, since the list also keeps those that rest until they
    // are needed again.
    auto crystals = [] {
        auto& all = DropManager::Instance().flyItemMap[static_cast<size_t>(FlyItemType::Energy)];
        return std::ranges::count_if(all, [](auto& item) { return item->BIsAwake; });
    };
    auto once = crystals();
    EXPECT_GT(once, 0);
    // He is still below the half after this blow, but the crystals must fall only once.
    Strike(*boss, 1);
    EXPECT_EQ(crystals(), once);
    EXPECT_TRUE(boss->FixedMovePoints.empty()) << "from then on he hunts";
    // More than he has left, so this one kills him.
    Strike(*boss, hp);
    Seconds(0.5f);
    EXPECT_TRUE(boss->FSM->IsInState(State::DIE));
    EXPECT_TRUE(FramesUntil(3, [] { return EnemyManager::Instance().GetAliveEnemyCount() == 0; }));
    // The variable still exists, but it compares equal to null once the object behind it is gone.
    EXPECT_TRUE(boss == nullptr) << "nobody uses him again";
}

TEST_F(BossTest, WhoLeavesDuringTheWarningIsFree) {
    EnterArena(7301);
    Seconds(1);
    ASSERT_TRUE(UI::IsOpened(UI::BOSS_WARNING));
    // Opened by hand, so that a panel is in the way when he leaves: the change of scene has to
    // close it.
    UI::Open(UI::BattleResult);
    TransitionHelper::ToHall();
    EXPECT_FALSE(UI::IsOpened(UI::BattleResult));
    EXPECT_TRUE(StandsFreeIn(SceneType::Hall));
    // Longer than the rest of the warning, so anything it still had planned would have shown
    // itself in the hall by now.
    Seconds(4);
    EXPECT_FALSE(UI::IsOpened(UI::BOSS_WARNING));
    EXPECT_EQ(EnemyManager::Instance().GetAliveEnemyCount(), 0);
}

// Each arena: he is announced, fights, and the way out opens when he is dead.
TEST_F(BossTest, EveryBossCanBeBeatenInHisArena) {
    // Goes from one arena straight into the next, without the hall between.
    for (int id : {7301, 7311, 7271, 7001, 7061, 7222, 7231}) {
        SCOPED_TRACE(id);
        EnterArena(id);
        auto& arena = *SceneMain::Instance().BossScene;
        if (id == 7301) {
            Seconds(1.5f);
            EXPECT_FALSE(hero->EnableInput()) << "he waits for the end of the warning";
        }
        auto boss = Boss(id);
        // From here on he can be hurt. A blow during the entrance would be lost, and the wait for
        // the portal would fail.
        ASSERT_TRUE(FramesUntil(12, [&] { return boss->Sensitize; }));
        EXPECT_FALSE(UI::IsOpened(UI::BOSS_WARNING));
        EXPECT_FALSE(arena.PortalPoint->activeSelf());
        Strike(*boss, 99999);
        // This one rises again after his first death. Sensitize alone could still be left from the
        // first life, but full hit points show that the second has begun.
        if (id == 7001) {
            ASSERT_TRUE(FramesUntil(10, [&] { return boss->Sensitize && Hp(*boss) == boss->HpMax(); }));
            Strike(*boss, 99999);
        }
        EXPECT_TRUE(FramesUntil(8, [&] { return arena.PortalPoint->activeSelf(); }));
        // The next pass needs this too: EnterArena waits for any living enemy, and one left over
        // would end that wait too soon.
        EXPECT_EQ(EnemyManager::Instance().GetAliveEnemyCount(), 0);
        EXPECT_TRUE(hero->EnableInput());
    }
}

TEST_F(BossTest, MusicAndHealthBarEndWithTheLastWhoFights) {
    auto& audio = AudioManager::Instance();
    // The third is never told to fight. He stays alive to the end, and must not keep the music or
    // the bar going.
    auto first = Spawn(7161), second = Spawn(7171, -6), waiting = Spawn(7231, 9);
    ASSERT_TRUE(first && second && waiting);
    audio.PlayBGM(audio.BGMConfig->BossRoomId);
    for (auto& boss : {first, second}) boss->EnterSearchState();
    // Asks the panel anew each time instead of keeping the object.
    auto bar = [] { return UI::Panel<UIMain>()->_bossHpObj; };
    Strike(*first, 99999);
    Seconds(5);
    EXPECT_EQ(audio.GetCurBGMIndex(), audio.BGMConfig->BossRoomId);
    EXPECT_TRUE(bar()->activeSelf()) << "it is that of the second now";
    Strike(*second, 99999);
    Seconds(5);
    // Two are dead and one is alive but idle, and still the fight counts as over.
    EXPECT_NE(audio.GetCurBGMIndex(), audio.BGMConfig->BossRoomId);
    EXPECT_FALSE(bar()->activeSelf());
}

TEST_F(BossTest, WhoDiesAlongWithHisBossShowsNoHit) {
    auto boss = Spawn(7171);
    auto other = Spawn<Enemy>(1001, 3);
    ASSERT_TRUE(boss && other);
    // A number may be in either of the two containers, so both are counted.
    auto numbers = [] {
        auto hud = UI::Panel<UIHUD>();
        return hud->hudNums.size() + hud->hudNumMap.size();
    };
    Strike(*other, 1);
    EXPECT_EQ(numbers(), 1);
    Battle::Damage damage;
    // The boss is named as the source of the damage, which is what sets this death apart from an
    // ordinary one.
    damage.AddOne(99999, Battle::DamageAttr::None).SetSource(boss);
    other->TakeDamage(damage);
    EXPECT_FALSE(other->IsAlive());
    // No frame has passed since the first blow, so its number is still there, and the deadly one
    // has added none.
    EXPECT_EQ(numbers(), 1);
}

// Also the one with two lives, whose change happens in the middle of the room.
TEST_F(BossTest, ABossOfADungeonOpensItsPortal) {
    for (int id : {7171, 7001}) {
        SCOPED_TRACE(id);
        // Assigns and compares in one line: the first boss comes with his full entrance, the one
        // with two lives with the short one. So both settings are covered.
        bool isShort = GameContext::game->config.skipBossAnim = id == 7001;
        auto run = MakeRun(RoomHelper::GenLayerStyles({1}), {RoomStyle::Start, RoomStyle::Boss});
        auto& room = *run->curLayer->rooms[1];
        // The room's size and its boss have to be set before the battle is made from the run.
        room.sizeX = room.sizeY = 2;
        room.bossId = id;
        TransitionHelper::ToNewBattle(run);
        ASSERT_TRUE(StandsFreeIn(SceneType::Copy));
        // Leads straight to the second room, the one with the boss, past the start room.
        SceneMain::Instance().EnterCurLayer(1);
        hero->ShowPlayer(false);
        Give(Buff::BuffType::ST_Invincible, {});
        Seconds(1);
        // With the short entrance he may move after a second already, with the full one he may
        // not.
        EXPECT_EQ(hero->EnableInput(), isShort) << "he watches the entrance";
        EXPECT_FALSE(UI::IsOpened(UI::MAIN));
        // The boss appears only in the course of the entrance, so his existence is asked first in
        // each frame.
        ASSERT_TRUE(FramesUntil(20, [&] { return Boss(id) && Boss(id)->Sensitize; }));
        EXPECT_TRUE(hero->EnableInput());
        EXPECT_TRUE(UI::IsOpened(UI::MAIN));
        auto boss = Boss(id);
        Strike(*boss, 99999);
        if (id == 7001) {
            ASSERT_TRUE(FramesUntil(10, [&] { return boss->Sensitize && Hp(*boss) == boss->HpMax(); }));
            Strike(*boss, 99999);
        }
        // Looks among the children of the room that is current at that moment. The room inside
        // hides the one of the same name outside, which is only the data it was built from.
        auto portal = [] {
            auto room = RoomManager::Instance().curRoom;
            return std::ranges::any_of(room->transform()->Children(),
                                       [](auto* child) { return child->gameObject()->name() == "Portal"; });
        };
        // Right after the last blow there is none yet, so the one found next was opened by his
        // death.
        EXPECT_FALSE(portal());
        EXPECT_TRUE(FramesUntil(8, portal));
        EXPECT_TRUE(hero->EnableInput());
    }
}

// Without its mark a leap ends where it began, and the hero isn't warned.
TEST_F(BossTest, HeLandsWhereHisMarkWas) {
    EnterArena(7222);
    auto boss = Boss(7222);
    ASSERT_TRUE(FramesUntil(12, [&] { return boss->Sensitize; }));
    // The plan can be empty between two attacks, so that is checked before its path is read.
    auto leaps = [&] { return boss->ActionGroupPlan && boss->ActionGroupPlan->path.ends_with("BossFall.asset"); };
    // Finds the mark only while it is active, so nothing found means that he has landed or not yet
    // begun.
    auto mark = [] { return platform::scenes::FindActive("BossFallWarning"); };
    // He chooses among several attacks, so it can take a while until this one comes.
    ASSERT_TRUE(FramesUntil(60, [&] { return leaps() && mark(); }));
    // Moved after the mark has appeared: it has to come along, not stay where he stood at first.
    hero->transform()->SetPosition({5, 0, 5});
    Seconds(0.5f);
    Vector3 place = mark()->transform()->position();
    EXPECT_LT(platform::Distance(place, hero->transform()->position()), 0.5f) << "it follows him";
    // The mark goes when the leap is over, and only then is his position the landing place.
    ASSERT_TRUE(FramesUntil(3, [&] { return !mark(); }));
    Vector3 at = boss->transform()->position();
    // Heights are left out, since only the spot on the ground matters.
    EXPECT_LT(platform::Distance({at.x, 0, at.z}, {place.x, 0, place.z}), 1.5f);
}

TEST_F(BossTest, NobodySlipsPastTheBarrierOfAnArena) { // no boss could follow
    EnterArena(7311);
    for (Vector3 beside : {Vector3(6.6f, 0, 9.7f), Vector3(6.2f, 0, 11.6f)}) { // before and behind a pillar
        hero->transform()->SetPosition(beside);
        // Walks left into the barrier for a second and a half, and must still be on its near side,
        // beyond x = 4.
        Key(Hands::KeyA, true);
        Seconds(1.5f);
        Key(Hands::KeyA, false);
        EXPECT_GT(hero->transform()->position().x, 4) << "from " << beside.z;
    }
}

// Behind the barrier that keeps the way out shut, where he is too large to walk to, and from where he couldn't return.
TEST_F(BossTest, HeLeapsOnlyWhereHeCanWalk) {
    EnterArena(7311);
    // The entrance needs him inside the arena, so he goes behind the barrier only after it.
    hero->transform()->SetPosition({0, 0, -5.5f}); // he walks in
    auto boss = Boss(7311);
    ASSERT_TRUE(FramesUntil(12, [&] { return boss->Sensitize; }));
    auto mark = [] { return platform::scenes::FindActive("BossFallWarning"); };
    hero->transform()->SetPosition({0, 0, 11.5f});
    ASSERT_TRUE(FramesUntil(90, [&] { return mark() != nullptr; }));
    // Takes the mark's place anew in each frame, so when it vanishes the last one seen is kept.
    // Asking afterwards would find no mark.
    Vector3 place(0);
    ASSERT_TRUE(FramesUntil(5, [&] {
        if (mark()) place = mark()->transform()->position();
        return !mark();
    }));
    Vector3 at = boss->transform()->position();
    EXPECT_LT(platform::Distance({at.x, 0, at.z}, {place.x, 0, place.z}), 0.5f) << "his mark shows where he lands";
    // The hero goes to the far end. The boss has to follow him below z = 5, which he couldn't if
    // he had landed where he can't walk.
    hero->transform()->SetPosition({0, 0, -8});
    EXPECT_TRUE(FramesUntil(20, [&] { return boss->transform()->position().z < 5; })) << "he stands there";
}

TEST_F(BossTest, TheVehicleDrivesItsRounds) {
    EnterArena(7271);
    auto boss = Boss(7271);
    ASSERT_TRUE(FramesUntil(12, [&] { return boss->Sensitize; }));
    // A copy, as the boss may empty his own list during the fight.
    auto route = boss->FixedMovePoints;
    ASSERT_EQ(route.size(), 4u);
    // Begins with the second point, goes round past the last to the first and on again, so the
    // closing of the circle is tested as well.
    for (int next : {1, 2, 3, 0, 1}) {
        auto arrives = [&] { return platform::Distance(boss->transform()->position(), route[next]) < 0.5f; };
        EXPECT_TRUE(FramesUntil(8, arrives)) << "something is in the way to point " << next;
    }
}

// Some attacks are kept for the second half of the fight.
TEST_F(BossTest, HisAttacksFollowHisHitPoints) {
    auto boss = Spawn(7161);
    boss->EnterSearchState();
    ASSERT_TRUE(FramesUntil(5, [&] { return boss->ActionGroupPlan != nullptr; }));
    // The state that chooses an attack is made by hand and entered again and again, so no attack
    // has to be played to see the next choice.
    FSM::Enemy::PreDecision choice;
    choice.Owner = boss;
    auto fans = [&] { // of many attacks
        int count = 0;
        // One choice proves little where chance decides. Two hundred give an attack that is
        // allowed ample opportunity to turn up.
        for (int i = 0; i < 200; ++i) {
            choice.OnEnter();
            count += boss->ActionGroupPlan->path.ends_with("BossFan.asset");
        }
        return count;
    };
    EXPECT_EQ(fans(), 0);
    // Takes him to the half, where the other attacks come in.
    Strike(*boss, boss->HpMax() / 2);
    EXPECT_GT(fans(), 0);
}

TEST_F(BossTest, TheFortressAnswersFromAfar) {
    Give(Buff::BuffType::ST_Invincible, {});
    // Three times as far as usual. It can't walk in its first life, so it has to attack from where
    // it stands.
    auto boss = Spawn<Enemy7001>(7001, 18);
    boss->EnterSearchState();
    EXPECT_TRUE(FramesUntil(8, [&] { return boss->FSM->IsInState(State::ATTACK); }));
}

TEST_F(BossTest, TheFortressHasTwoLives) {
    auto boss = Spawn<Enemy7001>(7001);
    boss->EnterSearchState();
    auto place = boss->transform()->position();
    Seconds(4);
    EXPECT_LT(platform::Distance(boss->transform()->position(), place), 0.1f) << "it can't walk yet";
    // The direction to the hero as an angle about the vertical axis, to compare with where the
    // upper part looks.
    float toHero = platform::ToEuler(platform::LookRotation(hero->transform()->position() - place)).y;
    // DeltaAngle takes the short way round the circle, so 350 and 10 degrees are 20 apart, not
    // 340.
    EXPECT_LT(std::abs(platform::DeltaAngle(boss->FaceAngle(), toHero)), 30);
    EXPECT_NEAR(boss->transform()->localEulerAngles().y, 180, 0.1f) << "only its upper part turns";

    // The first life ends at a share of the hit points, not at zero: of 1000 with a rate of 0.5,
    // 500 would stay. The fraction is cut off.
    int left = static_cast<int>(static_cast<float>(boss->HpMax()) * boss->GetBossData()->bossStepHpRate);
    // Far more than it has, yet the blow must stop at that share and not reach into the second
    // life.
    Strike(*boss, 99999);
    EXPECT_EQ(Hp(*boss), left);
    EXPECT_TRUE(boss->hasDropEg);
    Seconds(0.5f);
    EXPECT_FALSE(hero->EnableInput());
    Strike(*boss, 99999);
    EXPECT_EQ(Hp(*boss), left) << "nothing hurts it while it changes";
    // Walking belongs to the second life only, and Sensitize says that the change is over.
    ASSERT_TRUE(FramesUntil(10, [&] { return boss->CanWalk() && boss->Sensitize; }));
    // It is the same object, but with the data of another enemy from now on.
    EXPECT_EQ(boss->GetEnemyData()->enemyId, 7002);
    EXPECT_EQ(Hp(*boss), boss->HpMax());
    EXPECT_TRUE(hero->EnableInput());
    // This test never gave him that buff, so if it were there it would be left from the change.
    EXPECT_FALSE(hero->buffMgr->HasBuffType(Buff::BuffType::ST_Invincible));
}

TEST_F(BossTest, TheFortressStandsStraightHoweverSoonItsLightEnds) {
    auto boss = Spawn<Enemy7001>(7001);
    boss->EnterSearchState();
    Seconds(4);
    auto upper = [&] { return boss->transform()->Find("Body/Mount/Upper")->localEulerAngles().z; };
    // Makes sure that the upper part is really turned aside, or standing straight at the end would
    // prove nothing.
    ASSERT_GT(std::abs(platform::DeltaAngle(upper(), 0)), 60) << "it looks at the hero";
    Strike(*boss, 99999);
    // The object with the light appears only with the next frame.
    Frame();
    auto light = platform::scenes::FindActive("7001SwitchAnim")->GetComponent<EngineNative::AnimationEventWrapper>();
    // Both events are called in a row, so the upper part gets no time to turn back by itself
    // between them.
    light->AnimationTriggerAction();
    light->AnimationEndAction();
    ASSERT_TRUE(FramesUntil(10, [&] { return boss->GetEnemyData()->enemyId == 7002; }));
    EXPECT_NEAR(platform::DeltaAngle(upper(), 0), 0, 0.1f);
}

// A trap, a pet or the last beam of the dead hero ends the first life in the frame that asks the player.
TEST_F(BossTest, TheChangeDoesntHideTheQuestionOfRevival) {
    constexpr int Shooter = 7001;
    PetManager::Instance().CreatePet(Shooter, 1, 1, hero->transform()->position(), nullptr);
    auto pet = PetManager::Instance().GetPetList().at(0);
    // No source, the pet and the hero: each stands for one way in which the last damage can come
    // when he is already down.
    for (Ref<Unit> source : {Ref<Unit>(), Ref<Unit>(pet), Ref<Unit>(hero)}) {
        auto boss = Spawn<Enemy7001>(7001);
        boss->EnterSearchState();
        Stats().es = 0;
        Hit(1000);
        ASSERT_TRUE(FramesUntil(5, [] { return UI::IsOpened(UI::RELIVE); }));
        Battle::Damage last;
        // Struck as soon as the question is open, with no frame between.
        boss->TakeDamage(last.AddOne(99999, Battle::DamageAttr::None).SetSource(source));
        // Time for the change to begin and to close or cover other panels, which must not include
        // this one.
        Seconds(2);
        ASSERT_TRUE(UI::IsOpened(UI::RELIVE));
        EXPECT_FALSE(UI::IsOpened(UI::MAIN)) << "the rest gives way";
        UI::Panel<UIRelive>()->OnFreeReliveClick();
        // He gets his control back only when both the revival and the change are done with.
        ASSERT_TRUE(FramesUntil(12, [&] { return hero->EnableInput(); }));
        EXPECT_TRUE(boss->CanWalk()) << "he waits for the change";
        EXPECT_TRUE(UI::IsOpened(UI::MAIN));
        // Each pass makes its own boss, and the old one must not be there to fight along.
        EnemyManager::Instance().ClearAllEnemies();
    }
}

TEST_F(BossTest, ATankAimsWithItsTurretAndLeavesAWreck) {
    auto tank = Spawn<EnemyTank>(2061, 5);
    tank->EnterSearchState();
    EXPECT_TRUE(FramesUntil(5, [&] {
        Vector3 way = hero->transform()->position() - tank->transform()->position();
        // The turret's own angle is compared, not that of the hull, and has to come within five
        // degrees.
        return std::abs(platform::DeltaAngle(tank->FaceAngleT(), platform::ToEuler(platform::LookRotation(way)).y)) < 5;
    }));
    auto wreck = tank->transform()->Find("TankDieObj")->gameObject();
    Strike(*tank, 99999);
    Seconds(3);
    // Three seconds after its death the tank is still in use, because it shows its wreck. Only
    // then is it given back.
    EXPECT_TRUE(wreck->activeSelf());
    EXPECT_TRUE(tank->bIsActive);
    EXPECT_TRUE(FramesUntil(2, [&] { return !tank->bIsActive; }));
    // The same object comes back for a new tank of this kind, so whatever its death has changed
    // has to be undone.
    EXPECT_EQ(Spawn<EnemyTank>(2061), tank);
    EXPECT_FALSE(wreck->activeSelf());
    EXPECT_TRUE(tank->transform()->Find(tank->GetEnemyData()->rotateObjPath)) << "the turret is back in its place";
}

TEST_F(BossTest, ATanksTracksTurnAlsoAfterAnElement) {
    Give(Buff::BuffType::ST_Invincible, {});
    auto tank = Spawn<EnemyTank>(2061, 18);
    auto track = tank->transform()->Find("Hull/Track")->gameObject()->GetComponent<platform::Renderer>();
    auto turns = [&] {
        // The track moves by shifting its texture. The material is asked for anew each time, since
        // an element may have put another in its place.
        auto place = [&] { return track->SharedMaterial()->GetTextureOffset(ShaderUtil::UVMap).y; };
        float before = place();
        return FramesUntil(3, [&] { return place() != before; });
    };
    EXPECT_TRUE(turns());
    // The element comes and goes within a frame, and afterwards the track that is seen must be the
    // one that is moved.
    Buff::BuffHelper::AddPermanentBuff(Buff::BuffType::ST_FireFlag, {}, nullptr, tank);
    Frame();
    tank->buffMgr->RemoveBuffByType(Buff::BuffType::ST_FireFlag);
    EXPECT_TRUE(turns());
}

TEST_F(BossTest, ATankThatDiesBeforeItIsSeenLeavesWithoutAWreck) {
    for (int id : {2061, 2062}) {
        SCOPED_TRACE(id);
        auto tank = Spawn<EnemyTank>(id);
        Strike(*tank, 99999);
        auto wreck = tank->transform()->Find("TankDieObj")->gameObject();
        // Ends with whichever comes first, the tank leaving or a wreck showing, and the two checks
        // after it tell which it was.
        EXPECT_TRUE(FramesUntil(6, [&] { return !tank->bIsActive || wreck->activeSelf(); }));
        EXPECT_FALSE(wreck->activeSelf());
        EXPECT_FALSE(tank->bIsActive) << "its ambush would never end";
    }
}

// Each test begins in a tank war that is already running, with its first enemy at hand. If the
// set-up fails, the test itself isn't run.
struct TankBattle : BossTest {
    void SetUp() override {
        BossTest::SetUp();
        TransitionHelper::ToTankWar(1001);
        // The controller can exist before its enemies do, so both are waited for.
        ASSERT_TRUE(FramesUntil(
            15, [] { return TankWar::TankWarCtrl::Exist() && TankWar::TankWarCtrl::Instance().tankEnemyMngr; }));
        tank = battle().tankEnemyMngr->GetActiveEnemyTank().at(0);
    }
    static TankWar::TankWarCtrl& battle() { return TankWar::TankWarCtrl::Instance(); }
    // The way home is switched on when the battle is won, so it serves as the sign of victory.
    bool IsOpen() const { return battle().tankWarVO->wayHome->activeSelf(); }
    // A spot on the side of lower z, worked out from where the tank is now, as it keeps driving.
    Vector3 Before(float distance) const { return tank->transform()->position() - Vector3(0, 0, distance); }

    Ref<TankWar::TankWarEnemy> tank;
};

TEST_F(TankBattle, TheEnemyDrivesAboutAndShootsAtWhoComesNear) {
    EXPECT_EQ(battle().tankWarVO->boxDecoroteList.size(), 15u);
    auto& audio = AudioManager::Instance();
    EXPECT_EQ(audio.GetCurBGMIndex(), audio.BGMConfig->BossRoomId);
    auto start = tank->transform()->position();
    EXPECT_TRUE(FramesUntil(15, [&] { return platform::Distance(tank->transform()->position(), start) > 3; }));
    auto vehicle = hero->PlayerCarrier;
    ASSERT_TRUE(vehicle);
    int whole = vehicle->CarrierDate.CurHp;
    // He is put before the tank again in each frame. Left in one place, he would be out of its
    // reach as soon as it drove on.
    EXPECT_TRUE(FramesUntil(30, [&] {
        hero->transform()->SetPosition(Before(5));
        return vehicle->CarrierDate.CurHp < whole;
    }));
    start = tank->transform()->position();
    // Sends him 30 units off towards the middle and beyond: from z = 10 to -20, from z = -10 to
    // 20. Away from the middle he might end up outside the field.
    hero->transform()->SetPosition(start + Vector3(0, 0, start.z > 0 ? -30 : 30));
    EXPECT_TRUE(FramesUntil(15, [&] { return platform::Distance(tank->transform()->position(), start) > 3; }))
        << "it drives on";
}

TEST_F(TankBattle, IsWonWithTheLastOne) {
    constexpr int Second = 2001;
    // With a second tank the death of the first must not be enough.
    battle().tankEnemyMngr->CreateEnemyTank(Second, {14, 0, 14}, {});
    EXPECT_FALSE(IsOpen());
    // Shells of his vehicle and shots from his own hand hurt it, as any enemy.
    auto shoot = [&](Unit& at) {
        int whole = Hp(at);
        Key(KeySpace, true);
        bool hurt = FramesUntil(12, [&] {
            // Keeps him just before the tank while the key is held, so each shot flies the same
            // short way.
            hero->transform()->SetPosition(at.transform()->position() - Vector3(0, 0, 4.5f));
            return Hp(at) < whole;
        });
        Key(KeySpace, false);
        return hurt;
    };
    EXPECT_TRUE(shoot(*tank));
    // From here on he is on foot, and the second round of shots is his own.
    Carrier::CarrierCtrl::Instance().ExitCarrier(true);
    Seconds(1);
    EXPECT_TRUE(shoot(*tank));

    for (auto& each : battle().tankEnemyMngr->GetActiveEnemyTank()) {
        EXPECT_FALSE(IsOpen());
        Strike(*each, 9999);
        // Struck once more on purpose: if a blow on a beaten tank counted as another one beaten,
        // the way would be open before the second one's turn.
        Strike(*each, 9999);
        Frame();
    }
    Seconds(0.2f);
    EXPECT_TRUE(UI::IsOpened(UI::BattleResult));
    ASSERT_TRUE(IsOpen());
    auto wreck = tank->transform()->position();
    Seconds(9); // he is shown the way
    // Compared exactly, as a wreck must not move at all.
    EXPECT_EQ(tank->transform()->position(), wreck);
    EXPECT_FALSE(UI::IsOpened(UI::BattleResult)) << "it came again";
    EXPECT_TRUE(hero->EnableInput());

    // The panel offers the way out only when he stands at it, and needs a moment to notice.
    hero->transform()->SetPosition(battle().tankWarVO->wayHome->transform()->position());
    Seconds(0.3f);
    auto main = UI::Panel<UIMain>();
    ASSERT_TRUE(main->HaveHandleAction());
    main->DoHandleAction();
    EXPECT_TRUE(StandsFreeIn(SceneType::Hall));
}

TEST_F(TankBattle, WhoFallsInItIsAskedWhatToDo) {
    // Outside the vehicle the blow strikes the hero himself.
    Carrier::CarrierCtrl::Instance().ExitCarrier(true);
    Seconds(1);
    Stats().es = 0;
    Hit(1000);
    ASSERT_TRUE(FramesUntil(8, [] { return UI::IsOpened(UI::RELIVE); }));
    // He declines, and that has to lead back to the hall with nothing left to hold him.
    UI::Panel<UIRelive>()->OnQuiteRelive();
    EXPECT_TRUE(StandsFreeIn(SceneType::Hall));
}

} // namespace
} // namespace Tessar
