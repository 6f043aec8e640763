// What the hero fights in the city's streets, and on the grounds of its bosses.

#include <gmock/gmock.h>

#include "app/data/city_config.h"
#include "app/players/human_player.h"
#include "city/city_area_battle_ctrl.h"
#include "city/city_middle_boss_battle_grid.h"
#include "city/house.h"
#include "city/normal_battle_grid.h"
#include "dungeon/drop_manager.h"
#include "enemies/behaviour/plans.h"
#include "hall/hub_triggers.h"
#include "platform/navigation/navigation.h"
#include "platform/physics/character_controller.h"
#include "platform/physics/collider.h"
#include "tests/city/in_the_city.h"
#include "ui/ui.h"
#include "ui/ui_main.h"
#include "units/walk.h"

namespace Tessar::OpenCity {
namespace {

using platform::Ref;

// Stands in a city and starts battles either directly with Fight or by moving the hero with Put.
// The battle that runs is read from CurBattleArea, which is empty when there is none.
struct CityBattleTest : InTheCity {
    CityAreaBattleCtrl& battles() { return city().BattleCtrl; }
    // Only the enemies of the current battle; bosses waiting elsewhere in the city are not among
    // them.
    EnemyManager::Enemies Opponents() {
        return EnemyManager::Instance().GetAliveAreaEnemyList(battles().CurBattleArea);
    }
    int WallsUp() {
        int up = 0;
        // The wall objects are kept and switched on and off, so only the active ones count.
        for (auto* wall : battles().Holder("Colliders")->Children()) up += wall->gameObject()->activeSelf();
        return up;
    }
    // Kills whoever comes; the seconds until the fight was over, or -1.
    float Win() {
        // Gives up after 60 s at 30 frames a second. The end is checked before anybody is struck,
        // so 0 means that no battle was running.
        for (int frame = 0; frame < 30 * 60; ++frame) {
            if (!battles().CurBattleArea) return static_cast<float>(frame) / 30;
            // Refilled every frame, so the hero can't fall however long the waves take.
            hero->FullHp();
            for (auto& enemy : Opponents()) Strike(*enemy, 1'000'000);
            Frame();
        }
        return -1;
    }
    std::shared_ptr<BattleGridVo> Ambush() { return First().BattleVos->front(); }
};

TEST_F(CityBattleTest, EachPieceOfStreetBelongsToOneAmbushOfOneTwoOrFour) {
    for (auto& block : city().Data->AreaBlocks) {
        std::vector<Pt> cells;
        for (auto& record : *block.BattleVos) {
            auto& range = record->rangePtList;
            ASSERT_THAT(range.size(), testing::AnyOf(1, 2, 4));
            EXPECT_EQ(range[0], record->pt);
            int width = 1, height = 1;
            for (Pt pt : range) {
                width = std::max(width, std::abs(pt.x - range[0].x) + 1);
                height = std::max(height, std::abs(pt.y - range[0].y) + 1);
                EXPECT_THAT(cells, testing::Not(testing::Contains(pt)));
                cells.push_back(pt);
            }
            // The cells have to fill a rectangle. Two cells meeting only at a corner would give 2
            // * 2 = 4 and not 2.
            EXPECT_EQ(width * height, static_cast<int>(range.size())) << "side by side";
        }
        size_t roads = 0;
        for (auto& [pt, vo] : *block.gridVos) roads += vo.type == SpAreaType::Road;
        // No cell was met twice in this block, so equal counts mean that no road is left without
        // an ambush, as long as ambushes lie on roads.
        EXPECT_EQ(cells.size(), roads);
    }
}

TEST_F(CityBattleTest, AnAmbushClosesTheStreetUntilItsLastWaveIsBeaten) {
    auto record = Ambush();
    size_t cells = record->rangePtList.size();
    Put(city().CellCenter(First(), record->pt));
    Fight(record->pt);
    ASSERT_TRUE(battles().CurBattleArea);
    // One wall for each outer edge: a single cell has 4, two side by side have 6, and a square of
    // four has 8.
    EXPECT_EQ(WallsUp(), cells == 1 ? 4 : cells == 2 ? 6 : 8) << "around all cells";
    auto main = UI::Panel<UIMain>();
    main->SetHandleAction(HandleType::BossEnter, [] {});
    // During a battle an action is not offered even if it is registered. After the win below the
    // same one is there again.
    EXPECT_FALSE(main->HaveHandleAction()) << "the key still shoots";
    Seconds(0.2f);
    EXPECT_GE(Opponents().size(), cells);
    auto thrown = Opponents().front()->transform();
    auto body = thrown->gameObject()->GetComponent<platform::CharacterController>();
    // Waits until the enemy's controller is on before it is moved out by hand.
    ASSERT_TRUE(FramesUntil(4, [&] { return body->Enabled(); }));
    // The upper x of the battle's bounds. All positions below are measured from it.
    float barrier = battles().CurBattleArea->Bounds()->second.x;
    // The first throw lands 60 units outside, the second 0.2 inside the bound. One frame later the
    // enemy has to stand between 0.5 and 2 units inside.
    for (float beyond : {60.0f, -0.2f}) { // the second stands in the barrier
        thrown->SetPosition({barrier + beyond, 0, thrown->position().z});
        Frame();
        EXPECT_LT(thrown->position().x, barrier - 0.5f) << "nobody stays out";
        EXPECT_GT(thrown->position().x, barrier - 2);
    }
    auto at = hero->transform()->position();
    // Asks for a way to a point 2 units beyond the barrier. Its corners must all remain inside.
    for (auto& corner : platform::navigation::FindPath(at, {barrier + 2, 0, at.z}))
        EXPECT_LT(corner.x, barrier - 0.5f) << "no way leads through a barrier";
    // Win strikes everybody in every frame, so a fight of more than 4 s can only come from waves
    // that arrive later.
    EXPECT_GT(Win(), 4) << "later waves come, too";
    EXPECT_EQ(WallsUp(), 0);
    EXPECT_TRUE(main->HaveHandleAction());
    EXPECT_TRUE(record->Complete);
    for (Pt pt : record->rangePtList) EXPECT_TRUE(First().gridVos->Find(pt)->battleComplete);
    // Building the blocks again must not bring back an ambush that is marked complete.
    city().GenInitialAreaBlockEntity();
    Fight(record->pt);
    EXPECT_FALSE(battles().CurBattleArea) << "it is over for good";
}

TEST_F(CityBattleTest, WhoFellsEverybodyAtOnceNeverWaitsLongInAnEmptyStreet) {
    constexpr int Long = 9 * 30; // frames
    for (int battle : {1, 2, 3}) {
        auto& record = *First().BattleVos->at(battle);
        std::ranges::fill(record.rangeDecorateList, 0); // nothing stands there that has a battle of its own
        // Leaves one battle to choose from, so each round plays exactly the one that is meant.
        GameContext::game->config.openCityConfig.cityBattleNumCfg.OneGridBattleNumList = {battle};
        city().GenInitialAreaBlockEntity();
        Fight(record.pt);
        ASSERT_TRUE(battles().CurBattleArea);
        // Counts the frames without an opponent and starts again from 0 whenever one is struck.
        // The limit thus applies to a single pause, not to the whole battle.
        for (int wait = 0; battles().CurBattleArea; ++wait) {
            ASSERT_LT(wait, Long) << "in battle " << battle;
            hero->FullHp();
            for (auto& enemy : Opponents()) {
                Strike(*enemy, 1'000'000);
                wait = 0;
            }
            Frame();
        }
    }
}

TEST_F(CityBattleTest, ABarrierAcrossAForecourtIsSeen) {
    auto record = Ambush();
    int forecourts = 0;
    for (Pt pt : record->rangePtList)
        for (Pt step : {Pt{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) {
            auto beyond = city().GetCityGrid(First(), pt + step);
            auto house = beyond ? beyond->gameObject()->GetComponent<Build::House>() : nullptr;
            if (!house) continue;
            // Gives each house next to the ambush a forecourt, so that the barriers stand where
            // one may lie across.
            house->front = 2.1f;
            ++forecourts;
        }
    // Without a house beside the street the test would prove nothing.
    ASSERT_GT(forecourts, 0);
    Put(city().CellCenter(First(), record->pt));
    Fight(record->pt);
    for (auto* wall : battles().Holder("Colliders")->Children()) {
        bool isUp = wall->gameObject()->activeSelf();
        // A wall that is up has to show its first child; one that is down may look as it likes.
        EXPECT_TRUE(!isUp || wall->Children()[0]->gameObject()->activeSelf());
    }
}

TEST_F(CityBattleTest, NobodyWaitsInTheFarCornerOfAClosedStreet) {
    // Takes the ambush with the most cells, because far corners need a long street.
    auto record = std::ranges::max(*First().BattleVos, {}, [](auto& battle) { return battle->rangePtList.size(); });
    ASSERT_GT(record->rangePtList.size(), 1u);
    Put(city().CellCenter(First(), record->pt));
    Fight(record->pt);
    auto [low, high] = *battles().CurBattleArea->Bounds();
    // Both corners are moved 1.5 units inwards, so that hero and enemy stand clear of the
    // barriers.
    platform::Vector3 inwards(1.5f, 0, 1.5f), here = low + inwards, there = high - inwards;
    // The second round swaps the corners, so the street is crossed in both directions.
    for (int side = 0; side < 2; ++side, std::swap(here, there)) {
        hero->transform()->SetPosition(here);
        // Setting the position alone doesn't tell the city which cell he is in, so it is told
        // here.
        city().EnterCityGrid(First(), city().GetCurGridPtHeroPosition(First()));
        auto enemy = EnemyManager::Instance().SyncSpwanEnemyById(1002, there, nullptr, EnemyBorthType::Direct);
        EXPECT_TRUE(FramesUntil(12,
                                [&] {
                                    hero->FullHp();
                                    // The enemy has come to life and is on its way once it is more
                                    // than 8 units from where it appeared.
                                    return platform::Distance(enemy->transform()->position(), there) > 8;
                                }))
            << "from side " << side;
    }
    EXPECT_GE(Win(), 0);
    // After the battle the navigation plane has to be centred on the hero's cell again.
    EXPECT_EQ(GameContext::NavPlane->transform()->position(), city().curCityGrid->transform()->position());
}

TEST_F(CityBattleTest, WhoPlaysByHimselfLeavesBossesBeyondTheBarriersAlone) {
    Fight(Ambush()->pt);
    Seconds(0.2f);
    EXPECT_EQ(Fighter::Foes(), Opponents());
    // Makes sure that there are other enemies at all, or the comparison above would say nothing.
    EXPECT_LT(Opponents().size(), EnemyManager::Instance().GetAliveEnemyList().size()) << "bosses wait elsewhere";
}

TEST_F(CityBattleTest, WhoPlaysByHimselfStepsUpToHisEnemyWhenHeHasNoEnergy) {
    Give(Buff::BuffType::ST_InverseSpace, {});                           // nobody comes to him
    for (auto& door : platform::scenes::FindComponents<EnterCityCopy>()) // his key would open it
        door->gameObject()->SetActive(false);
    // Runs for each frame the player lets pass. It removes drops and empties the energy every
    // time, so he can't save up for a shot and has to go close.
    HumanPlayer player([&] {
        DropManager::Instance().ClearAll();
        Stats().ep = 0;
        Frame();
    });
    auto street = hero->transform()->position();
    for (float distance : {2.3f, 3.0f, 4.0f}) {
        hero->transform()->SetPosition(street);
        auto place = street - platform::Vector3(0, 0, distance);
        auto enemy = EnemyManager::Instance().SyncSpwanEnemyById(1002, place, nullptr, EnemyBorthType::Direct);
        int pause = 0, longest = 0; // frames without a blow
        // The pause grows by one each frame, and the longest one is kept. The loop gives up at 90
        // frames, while the test asks for less than 45, or 1.5 s.
        for (int hp = Hp(*enemy); enemy->IsAlive() && longest < 90; longest = std::max(longest, ++pause)) {
            player.Fight();
            player.Step();
            // Stores the new value and compares the old one with it, so any change of health ends
            // the pause.
            if (std::exchange(hp, Hp(*enemy)) != hp) pause = 0;
        }
        EXPECT_LT(longest, 45) << "from " << distance;
    }
}

TEST_F(CityBattleTest, WhoPlaysByHimselfWalksAroundWhatHisBlowsDontGetHimOver) {
    Give(Buff::BuffType::ST_InverseSpace, {});
    HumanPlayer player([&] {
        DropManager::Instance().ClearAll();
        Stats().ep = 0;
        Frame();
    });
    auto street = hero->transform()->position();
    auto fence = platform::SceneObject::Create("Fence");
    fence->SetLayer(GameLayer::Decorate);
    fence->transform()->SetPosition({street.x, 0.35f, street.z - 3});
    // The box stands on the ground, 0.7 high and 5 wide, and fills the street from 1.5 to 4.5
    // units ahead. The enemy waits at 6, right behind it.
    fence->AddComponent<platform::BoxCollider>()->SetSize({5, 0.7f, 3});
    auto place = street - platform::Vector3(0, 0, 6);
    auto enemy = EnemyManager::Instance().SyncSpwanEnemyById(1002, place, nullptr, EnemyBorthType::Direct);
    int hp = Hp(*enemy);
    // Ends with the first blow that lands, or after 30 s.
    for (int frame = 0; frame < 30 * 30 && Hp(*enemy) == hp; ++frame) {
        player.Fight();
        player.Step();
    }
    EXPECT_LT(Hp(*enemy), hp);
}

TEST_F(CityBattleTest, WhoPlaysByHimselfGoesOnWhereHeWasGoing) {
    std::vector<platform::Vector3> goals;
    for (auto& [pt, vo] : *First().gridVos) {
        bool isGoal = vo.type == SpAreaType::Road && goals.size() < 2;
        // Marks two road cells as goals and clears every other boss, so there are just these two
        // to choose from.
        First().gridVos->Find(pt)->bossId = isGoal ? GameConst::CityFinalBossFlag : 0;
        if (isGoal) goals.push_back(city().CellCenter(First(), pt));
    }
    // Nobody is left to fight, so he has only his way to think of.
    EnemyManager::Instance().ClearAllEnemies();
    HumanPlayer player([this] { Frame(); });
    Put(goals[0]);
    // The condition is never met, so this only lets him play briefly and pick the nearer goal, the
    // first.
    player.PlayUntil([] { return false; }, 0.01f);
    // He stands on the second goal now. If he chose anew by distance he would stay here, but he
    // has to come within 4 units of the first.
    Put(goals[1]); // now this one is nearer
    EXPECT_TRUE(
        player.PlayUntil([&] { return platform::Distance(hero->transform()->position(), goals[0]) < 4; }, 0.2f));
}

TEST_F(CityBattleTest, WhoPlaysByHimselfKeepsHisWayThroughANarrowGap) {
    constexpr float Gap = 3; // its middle; he could also walk around the left end
    auto street = hero->transform()->position();
    auto build = [&](float from, float to) {
        auto wall = platform::SceneObject::Create("Wall");
        wall->SetLayer(GameLayer::Wall);
        wall->transform()->SetPosition({street.x + (from + to) / 2, 0.75f, street.z - 4});
        wall->AddComponent<platform::BoxCollider>()->SetSize({to - from, 1.5f, 1});
    };
    // The walls reach from -4.3 to 2.5 and from 3.5 to 12, which leaves a gap 1 unit wide around x
    // = 3.
    build(-4.3f, Gap - 0.5f);
    build(Gap + 0.5f, 12);
    Put(street + platform::Vector3(Gap + 1, 0, 3));
    HumanPlayer player([this] { Frame(); });
    // The leftmost x he reaches, relative to the street. Had he turned for the left end of the
    // wall it would drop far below 2.
    float left = Gap;
    for (int frame = 0; frame < 10 * 30 && hero->transform()->position().z > street.z - 6; ++frame) {
        player.WalkTo(street + platform::Vector3(Gap, 0, -9));
        player.Step();
        left = std::min(left, hero->transform()->position().x - street.x);
    }
    EXPECT_LT(hero->transform()->position().z, street.z - 5) << "he is through";
    EXPECT_GT(left, Gap - 1) << "he turned back";
}

TEST_F(CityBattleTest, TheHeroRunsIntoAnAmbushUnlessHeIsLucky) {
    auto record = Ambush();
    auto place = city().CellCenter(First(), record->pt);
    GameContext::game->config.openCityConfig.enterBattleRate = 1;
    Put(place);
    EXPECT_FALSE(battles().CurBattleArea) << "he has just come to the city";
    // Takes him 50 units away, so that coming back counts as entering the cell again.
    Put(place + platform::Vector3(0, 50, 0));
    Seconds(4);
    // The same entry with a rate of 0 starts nothing, and with a rate of 1 it does so for certain.
    GameContext::game->config.openCityConfig.enterBattleRate = 0;
    Put(place);
    EXPECT_FALSE(battles().CurBattleArea);
    GameContext::game->config.openCityConfig.enterBattleRate = 1;
    // He has to leave the cell once more, because the rate matters when he enters and not while he
    // stands there.
    Put(place + platform::Vector3(0, 50, 0));
    Put(place);
    ASSERT_TRUE(battles().CurBattleArea);
    EXPECT_EQ(battles().CurBattleArea->pt, record->pt);
}

TEST_F(CityBattleTest, AnAmbushWhoseEnemiesCannotComeEnds) {
    auto record = Ambush();
    city().Data->Difficulty = 0; // no row suits
    Fight(record->pt);
    Frame();
    EXPECT_FALSE(battles().CurBattleArea);
    // With no enemies to come the battle counts as complete, so the hero isn't shut in.
    EXPECT_TRUE(record->Complete);
    EXPECT_THAT(log.TakeErrors(), testing::Contains(testing::HasSubstr("未获取合适的敌人配置")));
}

TEST_F(CityBattleTest, AFightThatIsLeftIsNeitherWonNorGoesOn) {
    auto record = Ambush();
    Fight(record->pt);
    TransitionHelper::ToHall();
    ASSERT_TRUE(StandsFreeIn(SceneType::Hall));
    // Long enough that a wave still due would show itself in the hall.
    Seconds(8);
    EXPECT_FALSE(battles().CurBattleArea);
    EXPECT_FALSE(record->Complete);
    EXPECT_TRUE(EnemyManager::Instance().GetAliveEnemyList().empty());
    for (int i = 0; i < 2; ++i) { // the second time straight from the fight
        TransitionHelper::ToCity();
        Arrive();
        EXPECT_FALSE(record->Complete);
        Fight(record->pt);
        EXPECT_TRUE(battles().CurBattleArea) << "it waits anew";
        // Waits up to 60 s for the last wave without striking anybody. The hero is healed each
        // second, since the enemies do fight him.
        for (int second = 0; second < 60 && !battles().CurBattleArea->hasCreateAllEnemy(); ++second) {
            hero->FullHp();
            Seconds(1);
        }
        EXPECT_FALSE(Opponents().empty());
    }
}

TEST_F(CityBattleTest, ABossWaitsOnHisGroundAndIsFoughtThereOnce) {
    Pt pt = BossCell();
    int id = First().gridVos->Find(pt)->bossId;
    auto ground = city().GetCityGrid(First(), pt)->transform()->position();
    auto boss = EnemyManager::Instance().GetEnemyById(id);
    ASSERT_TRUE(boss);
    EXPECT_LT(platform::Distance(boss->transform()->position(), ground), 1);

    Put(ground + platform::Vector3(-12, 0, 0)); // across the ring
    // The cast gives an empty reference for a battle of another kind, which the next line would
    // catch.
    auto area = platform::RefCast<CityMiddleBossBattleGrid>(battles().CurBattleArea);
    ASSERT_TRUE(area);
    EXPECT_EQ(area->BossId, id);
    // His controls are held while the boss makes his entrance, which is over within the 3.2 s
    // below.
    EXPECT_FALSE(hero->EnableInput());
    Seconds(3.2f);
    EXPECT_TRUE(hero->EnableInput());
    auto wall = battles().BattleRoot()->transform()->Find("BossCollider");
    ASSERT_TRUE(wall);
    EXPECT_TRUE(wall->gameObject()->activeSelf());
    auto& view = GameContext::game->config.camearView;
    // If both views were equal, the two checks of the camera below would prove nothing.
    ASSERT_GT(view.Boss, view.Normal);
    EXPECT_EQ(hero->cameraFieldView, view.Boss) << "he keeps sight of him";
    EXPECT_GE(Win(), 0);
    EXPECT_EQ(hero->cameraFieldView, view.Normal);
    EXPECT_FALSE(wall->gameObject()->activeSelf());
    // A beaten boss adds to the city's progress and his cell is cleared, so building the blocks
    // again doesn't bring him back.
    EXPECT_EQ(city().Data->Progress, 1);
    EXPECT_EQ(First().gridVos->Find(pt)->bossId, 0);
    city().GenInitialAreaBlockEntity();
    EXPECT_FALSE(EnemyManager::Instance().GetEnemyById(id));
}

// A roll goes on while he has to wait.
TEST_F(CityBattleTest, WhoRollsAcrossACornerOfTheGroundStaysWithItsBoss) {
    constexpr float Barrier = 14.2f; // units from the middle to its inner side
    auto ground = city().GetCityGrid(First(), BossCell())->transform()->position();
    // Just outside the ring near its corner, so no battle may have begun yet.
    Put(ground + platform::Vector3(13.8f, 0, -11.4f));
    ASSERT_FALSE(battles().CurBattleArea);
    Hands hands;
    hands.Hold({Hands::KeyA, Hands::KeyS, Hands::KeyE});
    ASSERT_TRUE(FramesUntil(1, [&] { return bool(battles().CurBattleArea); }));
    // The keys are let go as soon as the battle starts. Only the roll itself can carry him on from
    // here.
    hands.Hold({});
    ASSERT_TRUE(hero->IsRolling);
    ASSERT_TRUE(FramesUntil(4, [&] { return hero->EnableInput(); }));
    // How far his body reaches from the middle towards negative z: the distance of his centre plus
    // his radius. It grows from his start at 11.4 until he touches the barrier at 14.2.
    float reach = ground.z - hero->transform()->position().z + Walk::HeroRadius;
    EXPECT_NEAR(reach, Barrier, 0.1f) << "the barrier ends his roll";
}

TEST_F(CityBattleTest, WhoFallsTogetherWithABossHasBeatenHim) {
    Pt pt = BossCell();
    Put(city().GetCityGrid(First(), pt)->transform()->position() + platform::Vector3(-12, 0, 0));
    Seconds(3.2f);
    for (auto& boss : Opponents()) Strike(*boss, 1'000'000);
    // Short enough that the boss is struck down but the battle has not been closed yet.
    Seconds(0.2f);
    ASSERT_TRUE(battles().CurBattleArea) << "he is still falling";
    TransitionHelper::ToHall(); // as the hero chooses instead of a revival
    // Leaving an ambush midway doesn't count as a win, but here nobody was left alive, so the
    // progress has to be booked on the way out.
    EXPECT_EQ(city().Data->Progress, 1);
    EXPECT_EQ(First().gridVos->Find(pt)->bossId, 0);
}

TEST_F(CityBattleTest, EnemiesOfHarderCitiesLastLongerAndHitHarder) {
    // Returns the enemy's health and what one blow takes from the hero. The same enemy appears
    // each time, so only the difficulty differs.
    auto meet = [&](int difficulty) {
        city().Data->Difficulty = difficulty;
        auto place = hero->transform()->position() + platform::Vector3(3, 0, 0);
        auto enemy = EnemyManager::Instance().SyncSpwanEnemyById(1002, place, nullptr, EnemyBorthType::Direct);
        hero->FullHp();
        hero->FullShield();
        Seconds(1); // he can be hurt again
        // Health and shield are added up, because a blow may be taken from either.
        int life = Stats().hp + Stats().es, hp = Hp(*enemy);
        Tessar::Hit(*enemy, *hero);
        // Clears the street, so the first enemy can't hurt the hero during the second meeting.
        EnemyManager::Instance().ClearAllEnemies();
        return std::pair(hp, life - Stats().hp - Stats().es);
    };
    auto [easyHp, easyBlow] = meet(1);
    auto [hardHp, hardBlow] = meet(3);
    EXPECT_GT(hardHp, easyHp);
    EXPECT_GT(hardBlow, easyBlow);
}

TEST_F(CityBattleTest, AGroundWhoseBossIsGoneIsNoTrap) {
    // The cell still carries its bossId, but the boss himself is removed below. Entering must
    // neither start a battle nor hold the controls, or nobody could end them.
    Pt pt = BossCell();
    EnemyManager::Instance().ClearAllEnemies();
    Put(city().GetCityGrid(First(), pt)->transform()->position() + platform::Vector3(-12, 0, 0));
    EXPECT_FALSE(battles().CurBattleArea);
    EXPECT_TRUE(hero->EnableInput());
}

} // namespace
} // namespace Tessar::OpenCity
