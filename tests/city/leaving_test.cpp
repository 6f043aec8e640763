// The hero can leave the city at any moment, and nothing that went on there goes on without it.

#include <random>

#include "city/city_boss_play.h"
#include "hall/hub_triggers.h"
#include "tests/city/in_the_city.h"

namespace Tessar::OpenCity {
namespace {

struct LeavingTest : InTheCity {
    // A chase that is won isn't fought out. After two seconds the two steps of the boss's death
    // are called by hand, in this order.
    void Chase(bool isWon) {
        city().StartCityBoss(Direction::Up, {4, 4}, First());
        if (!isWon) return;
        Seconds(2);
        city().CityBossPlay->BossDieStateEnter();
        city().CityBossPlay->BossDie();
    }
    // Returning from inside the loop makes him use one entrance at most. Without an entrance of
    // that name nothing happens.
    void RideDown() {
        for (auto& entrance : city().GetAreaBlockEntity(0)->gameObject()->GetComponentsInChildren<EnterCityCopy>(true))
            if (entrance->gameObject()->name() == "BossCopyEnter") return entrance->HandleAction();
    }
};

// Seven moments times four ways make 28 runs, each in a new city, with the log checked after each.
TEST_F(LeavingTest, AtAnyMoment) {
    const std::function<void()> moments[] = {[] {},
                                             [&] { Fight(First().BattleVos->front()->pt); },
                                             [&] { Fight(BossCell()); },
                                             [&] { Chase(false); },
                                             [&] { Chase(true); },
                                             [&] { hero->transform()->SetPosition(BeforeTheSafeHouse()); },
                                             [&] { RideDown(); }};
    using T = TransitionHelper;
    const std::function<void()> ways[] = {&T::ToHall, &T::ToCity, &T::ToEarth, [] { T::ToBossScene(7061); }};
    // The fixed seed gives the same cities, from 1 to 5, and the same pauses, from 0 to 99 frames,
    // on each run, so a failure can be repeated.
    std::mt19937 random(1);
    for (size_t moment = 0; moment < std::size(moments); ++moment) {
        for (size_t way = 0; way < std::size(ways); ++way) {
            T::ToNewCity(1 + static_cast<int>(random() % 5));
            Arrive();
            moments[moment]();
            for (auto frames = random() % 100; frames > 0; --frames) Frame();
            ways[way]();
            // Time for whatever was still going on in the city to show up as an error in the next
            // scene.
            Seconds(2);
            ASSERT_TRUE(log.errors.empty()) << "moment " << moment << ", way " << way << ": " << log.errors.front();
        }
    }
}

} // namespace
} // namespace Tessar::OpenCity
