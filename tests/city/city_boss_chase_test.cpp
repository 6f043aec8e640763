// A boss draws the hero along a road that grows before him.

#include <gmock/gmock.h>

#include "app/holds.h"
#include "city/city_boss_play.h"
#include "enemies/bosses/boss_common.h"
#include "foundation/input_ctrl.h"
#include "tests/city/in_the_city.h"
#include "ui/ui.h"

namespace Tessar::OpenCity {
namespace {

// Drives a chase by placing the hero on its road instead of letting him run. StartOn finds a
// street and puts him there, chase() reaches the running chase, which exists once StartCityBoss
// was called, and RoadAt turns a piece's number and a distance along it into a place to put him.
struct CityBossChaseTest : InTheCity {
    // The hero stands on a street that leads on in that direction.
    Pt StartOn(Direction direction) {
        // The neighbour in this step must be road as well: for Up and a cell {4, 4} that is {4,
        // 5}. A failed search is recorded as a failure, but the test goes on with a default cell.
        Pt step = direction == Direction::Up ? Pt{0, 1} : Pt{1, 0};
        auto isRoad = [&](Pt pt) { return platform::RefCast<Road>(city().GetCityGrid(First(), pt)) != nullptr; };
        for (auto& [pt, vo] : *First().gridVos) {
            if (!isRoad(pt) || !isRoad(pt + step)) continue;
            Put(city().CellCenter(First(), pt));
            return pt;
        }
        ADD_FAILURE() << "no such street";
        return {};
    }
    CityBossPlay& chase() { return *city().CityBossPlay; }
    // Looks a piece up by its own index, not by its place in the list, because earlier pieces
    // vanish as the hero advances. The distance follows the piece's own direction.
    platform::Vector3 RoadAt(int index, float ahead) {
        for (auto& block : chase().AllBlocks())
            if (block->index == index)
                return block->transform()->position() + CityBossRoadBlock::Ahead(block->direction) * ahead;
        ADD_FAILURE() << "no piece " << index;
        return {};
    }
    std::vector<int> Pieces() {
        std::vector<int> pieces;
        for (auto& block : chase().AllBlocks()) pieces.push_back(block->index);
        return pieces;
    }
};

TEST_F(CityBossChaseTest, TheRoadLeadsToAFightAndBackIntoTheCity) {
    auto& config = GameContext::game->config.openCityConfig;
    // Set before the chase starts; the piece numbers expected below depend on it.
    config.cityBossRoadLoopRate = 0;
    for (auto direction : {Direction::Up, Direction::Right}) {
        SCOPED_TRACE(static_cast<int>(direction));
        auto ahead = CityBossRoadBlock::Ahead(direction);
        Pt start = StartOn(direction);
        auto middle = city().CellCenter(First(), start);
        city().StartCityBoss(direction, start, First());
        ASSERT_TRUE(chase().Boss());
        auto boss = chase().Boss();
        EXPECT_FALSE(hero->EnableInput());
        auto runsByHimself = [] { return InputCtrl::Instance().FixDirection; };
        // Waits for the run to begin before waiting for its end, since the second wait alone would
        // succeed at once.
        ASSERT_TRUE(FramesUntil(20, runsByHimself));
        EXPECT_TRUE(FramesUntil(20, [&] { return !runsByHimself(); }));
        // The projection onto the road's direction leaves out any sideways offset: with ahead at
        // (0, 0, 1), an offset of (2, 0, 9) is a gap of 9.
        float gap = glm::dot(boss->transform()->position() - hero->transform()->position(), ahead);
        EXPECT_LE(gap, config.cityBackDistance + 0.5f);
        EXPECT_TRUE(UI::IsOpened(UI::MAIN));
        UI::HideAll();
        EXPECT_FALSE(UI::IsOpened(UI::MAIN)) << "the next scene has to share the screen";
        UI::RecoverAllUI();

        // The road keeps one piece behind the hero and one before him, so on piece 3 it consists
        // of 2, 3 and 4. On piece 6 nothing follows, which leaves 5 and 6.
        for (int index : {1, 2, 3}) Put(RoadAt(index, 4));
        EXPECT_EQ(Pieces(), (std::vector{2, 3, 4}));
        for (int index : {4, 5, 6}) Put(RoadAt(index, 4));
        EXPECT_EQ(Pieces(), (std::vector{5, 6})) << "it ends";

        // Kept because the boss's death moves the hero, by more than 15 units.
        auto before = hero->transform()->position();
        chase().BossDieStateEnter();
        chase().BossDie();
        // Asked for after the death, when the last piece is the one that leads back to the
        // starting cell.
        auto exit = RoadAt(chase().AllBlocks().back()->index, 15);
        EXPECT_LT(platform::Distance(exit, middle - ahead * 7.5f), 0.01f) << "where the chase began";
        EXPECT_GT(platform::Distance(before, hero->transform()->position()), 15);
        // Four units past the exit the chase and the city both end, and the hero arrives in the
        // hall.
        Put(exit + ahead * 4.0f);
        EXPECT_FALSE(city().CityBossPlay);
        EXPECT_FALSE(CityAreaBlockManager::CurrentCity());
        ASSERT_TRUE(StandsFreeIn(SceneType::Hall));
        // Another direction needs a city to start in; after the last one he can stay in the hall.
        if (direction == Direction::Right) break;
        TransitionHelper::ToNewCity(1);
        Arrive();
    }
}

TEST_F(CityBossChaseTest, TheBossBacksOffAsFarAsHisGroundAndIsBeatenFromTheMomentHeFalls) {
    GameContext::game->config.openCityConfig.cityBossRoadLoopRate = 0;
    for (auto direction : {Direction::Up, Direction::Right}) {
        for (bool isStruck : {false, true}) {
            SCOPED_TRACE(testing::Message() << static_cast<int>(direction) << isStruck);
            city().StartCityBoss(direction, StartOn(direction), First());
            auto runsByHimself = [] { return InputCtrl::Instance().FixDirection; };
            ASSERT_TRUE(FramesUntil(20, runsByHimself));
            ASSERT_TRUE(FramesUntil(20, [&] { return !runsByHimself(); }));
            auto boss = chase().Boss();
            if (isStruck) {
                // Far more damage than he can take; the win must count 0.2 seconds later, without
                // a call of BossDie.
                Strike(*boss, 1'000'000);
                Seconds(0.2f);
                EXPECT_TRUE(chase().IsWon());
            } else {
                // In every frame the hero is healed and set 9 units behind the boss, so he neither
                // dies nor lags until the boss has no backAction left.
                EXPECT_TRUE(FramesUntil(20, [&] {
                    hero->FullHp();
                    auto behind = CityBossRoadBlock::Ahead(direction) * -9.0f;
                    hero->transform()->SetPosition(boss->transform()->position() + behind);
                    return !boss->backAction;
                }));
            }
            TransitionHelper::ToNewCity(1);
            Arrive();
        }
    }
}

TEST_F(CityBossChaseTest, AChaseIsOverOnceTheHeroLeavesByAnyWay) {
    // The plus turns both lambdas into plain function pointers; otherwise their types would differ
    // and the list could not be deduced.
    for (auto leave : {+[] { TransitionHelper::ToCity(); }, +[] { TransitionHelper::ToNewCity(1); }}) {
        city().StartCityBoss(Direction::Up, StartOn(Direction::Up), First());
        Seconds(1);
        leave();
        // Checked before Arrive: the chase must be gone as soon as he leaves, not after loading.
        EXPECT_FALSE(city().CityBossPlay);
        Arrive();
        EXPECT_TRUE(hero->EnableInput());
        EXPECT_FALSE(Holds::panels.Any());
    }
}

TEST_F(CityBossChaseTest, WhoFallsOffTheRoadIsPutBackOnItsNextPiece) {
    city().StartCityBoss(Direction::Up, {4, 4}, First());
    Put(RoadAt(1, 4));
    // The sum of both values is compared, so the loss shows whichever of them the damage is taken
    // from.
    int before = Stats().hp + Stats().es;
    hero->transform()->SetPosition(RoadAt(1, 4) - platform::Vector3(0, 3, 0));
    hero->SetEnableInput(false); // by a road that breaks
    Seconds(2.2f);
    ASSERT_TRUE(FramesUntil(20, [&] { return hero->EnableInput(); }));
    // He fell from piece 1 and returns one unit along piece 2.
    EXPECT_LT(platform::Distance(hero->transform()->position(), RoadAt(2, 1)), 1);
    EXPECT_LT(Stats().hp + Stats().es, before);
    city().ClearAllEntity();
    EXPECT_FALSE(city().CityBossPlay);
}

TEST_F(CityBossChaseTest, ABrokenRoadFallsBelowTheHero) {
    GameContext::game->config.openCityConfig.cityBossRoadLoopRate = 0;
    // A static flag that would outlast this test. The checks below are EXPECTs, which don't return
    // early, so the reset at the end is reached even when one fails.
    CityBossPlay::HasBroken = true;
    city().StartCityBoss(Direction::Up, StartOn(Direction::Up), First());
    for (int index : {1, 2}) Put(RoadAt(index, 4));
    EXPECT_FLOAT_EQ(hero->transform()->position().y, 0);
    int before = Stats().hp + Stats().es;
    // Pieces 1 and 2 held him at height 0; this one gives way, and he comes back on piece 4.
    Put(RoadAt(3, 7));
    Seconds(1.2f);
    EXPECT_LT(hero->transform()->position().y, -1);
    Seconds(2.2f);
    EXPECT_LT(platform::Distance(hero->transform()->position(), RoadAt(4, 1)), 1);
    EXPECT_LT(Stats().hp + Stats().es, before);
    CityBossPlay::HasBroken = false;
}

} // namespace
} // namespace Tessar::OpenCity
