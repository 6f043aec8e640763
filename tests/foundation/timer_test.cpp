/*
 * Drives the shared timer manager, a cooldown timer and the time formatting by hand, without
 * waiting for a real clock. The fixture's handlers tally ends and reported counts, and time passes
 * as the tests hand steps to the manager: the first number is game time, the second real time. The
 * cooldown takes its step from the platform's frame time instead. The calendar tests work in Unix
 * milliseconds and local time.
 */
#include <gmock/gmock.h>

#include "foundation/cd_timer.h"
#include "foundation/time_util.h"
#include "foundation/timer.h"
#include "platform/scene/object.h"
#include "tests/support/time_zone.h"
#include "tests/support/world.h"

namespace Tessar {
namespace {

using Util::Timer;
using Util::TimerManager;

class TimerTest : public testing::Test {
protected:
    std::shared_ptr<Timer> Create(Timer::COUNTER_TYPE type, float limit,
                                  platform::Ref<platform::SceneObject> go = nullptr, bool real = false) {
        auto timer = manager.Create(type, limit, go, real);
        // Both handlers capture the fixture by pointer, so a timer made here must not fire once
        // its test is over.
        timer->EndHandler = [this] { ++ended; };
        timer->UpdateHandler = [this](float count, float, bool) { counts.push_back(count); };
        return timer;
    }
    World world;
    TimerManager& manager = TimerManager::Instance();
    int ended = 0;
    std::vector<float> counts;
};

TEST_F(TimerTest, CountsDownAndEndsOnce) {
    Create(Timer::DEC, 0.5f);
    for (int i = 0; i < 5; ++i) manager.Update(0.2f, 0);
    // 0.5 less 0.2 is 0.3, then 0.1. The third step passes zero and ends the timer without a
    // report, and the last two find nothing left to do.
    EXPECT_THAT(counts, testing::Pointwise(testing::FloatNear(1e-5f), {0.3f, 0.1f}));
    EXPECT_EQ(ended, 1);
}

TEST_F(TimerTest, RealTimeRunsWhileTheGameStands) {
    Create(Timer::INC, 1, nullptr, true);
    Create(Timer::INC, 1);
    manager.Update(0, 1);
    EXPECT_EQ(ended, 1);
}

TEST_F(TimerTest, LimitZeroEndsInTheNextStepAndANegativeOneNever) {
    Create(Timer::DEC, 0);
    // A limit of 0 does not end the timer inside Create. It waits for the next step, even one of
    // zero length.
    EXPECT_EQ(ended, 0);
    manager.Update(0, 0);
    EXPECT_EQ(ended, 1);
    Create(Timer::DEC, -1);
    Create(Timer::INC, -1);
    for (int i = 0; i < 100; ++i) manager.Update(1, 1);
    EXPECT_EQ(ended, 1);
    // Two endless timers report in each of 100 steps, which makes 200. The one with limit 0 ended
    // without reporting a count.
    EXPECT_EQ(counts.size(), 200u);
}

TEST_F(TimerTest, GoesSilentlyWithItsObjectOrWhenStopped) {
    auto object = platform::SceneObject::Create("x");
    Create(Timer::INC, 1, object);
    Create(Timer::INC, 1)->Stop();
    auto other = platform::SceneObject::Create("y");
    Create(Timer::INC, 1, other);
    object->Destroy();
    manager.Clear(other);
    // Steps of 2 exceed the limit of 1, so a timer that outlived its object, its Stop or the Clear
    // would raise the tally.
    manager.Update(2, 2);
    manager.Update(2, 2);
    EXPECT_EQ(ended, 0);
}

TEST_F(TimerTest, HandlersMayMakeRearmAndForgetTimers) {
    auto timer = Create(Timer::INC, 1);
    // A shared pointer captured here would make the timer own itself through its handler, hence
    // the raw one.
    timer->EndHandler = [&, raw = timer.get()] {
        ++ended;
        if (ended == 1) {
            manager.Clear(); // this very timer, too
            Create(Timer::INC, 0);
            raw->Reset(Timer::INC, 1, nullptr, false);
        }
    };
    timer.reset();
    manager.Update(1, 1);
    EXPECT_EQ(ended, 1);
    manager.Update(1, 1);
    // This step ends the re-armed timer and the new one with limit 0, so the tally goes from 1 to
    // 3. Neither arms anything again, as that happens at a tally of 1.
    EXPECT_EQ(ended, 3);
    manager.Update(1, 1);
    EXPECT_EQ(ended, 3);
}

TEST_F(TimerTest, CooldownReportsProgressAndRunsItsActionOnce) {
    CDTimer timer(5);
    EXPECT_FALSE(timer.IsCD());
    int done = 0;
    timer.Start(1, [&] {
        ++done;
        timer.Start(2, [&] { ++done; }); // the next round from within the action
    });
    platform::time::BeginFrame(0.25f);
    timer.DoUpdate();
    EXPECT_FLOAT_EQ(timer.progress, 0.25f);
    // No new frame begins, so each update reads the same 0.25 s. Four of them fill the first round
    // of 1 s.
    for (int i = 0; i < 3; ++i) timer.DoUpdate();
    EXPECT_EQ(done, 1);
    EXPECT_TRUE(timer.IsCD());
    timer.Stop(true);
    // The first Stop(true) ran the waiting action at once. Nothing waits now, so this one adds
    // nothing.
    timer.Stop(true);
    EXPECT_EQ(done, 2);
    EXPECT_FLOAT_EQ(timer.progress, 1);
    timer.Start(1, [&] { ++done; });
    timer.Stop(false);
    EXPECT_EQ(done, 2);
}

TEST_F(TimerTest, WritesDurationsAndKnowsToday) {
    EXPECT_EQ(TimeUtil::ConvertTime(3725), "01:02:05");
    // Hours are not wrapped into days, nor minutes into hours below.
    EXPECT_EQ(TimeUtil::ConvertTime(360000), "100:00:00");
    EXPECT_EQ(TimeUtil::ToTimeMMSS(3600), "60:00");
    EXPECT_EQ(TimeUtil::ToTimeMMSS(65), "01:05");

    int64_t now = TimeUtil::GetTimeStamp(false);
    std::tm local = TimeUtil::ToDateTime(now);
    int64_t midnight = now - 1000 * (local.tm_hour * 3600 + local.tm_min * 60 + local.tm_sec);
    EXPECT_EQ(TimeUtil::GetTimeStamp(true), now / 1000);
    EXPECT_TRUE(TimeUtil::CheckIsToday(midnight + 1));
    EXPECT_FALSE(TimeUtil::CheckIsToday(midnight));
}

// Where clocks change at midnight, the hour before or after it comes twice, or the day begins at one.
TEST_F(TimerTest, KnowsTheNextMidnightWhereClocksChangeThen) {
    constexpr int64_t Hour = 3600 * 1000;
    // POSIX rules: clocks go forward on the second Sunday of March at 0:00 and back on the first
    // Sunday of November at 1:00.
    static constexpr char Havana[] = "CST5CDT,M3.2.0/0,M11.1.0/1";
    struct Case {
        const char* zone;
        int64_t noon;     // Unix milliseconds
        int hours, after; // from noon to midnight, and of the next day
    };
    static constexpr Case cases[] = {
        {TimeZone::Santiago, 1775314800000, 13, 24}, // 4 April 2026
        {TimeZone::Santiago, 1788624000000, 12, 23}, // 5 September
        {Havana, 1793462400000, 12, 25},             // 31 October
    };
    for (auto& [rules, noon, hours, after] : cases) {
        SCOPED_TRACE(noon);
        TimeZone zone(rules);
        EXPECT_EQ(TimeUtil::ToDateTime(noon).tm_hour, 12);
        int64_t midnight = noon + hours * Hour;
        for (int64_t now = noon; now < midnight; now += Hour / 2) { // whatever was asked before
            EXPECT_EQ(TimeUtil::NextMidnight(midnight + 2 * Hour), midnight + after * Hour);
            EXPECT_EQ(TimeUtil::NextMidnight(now), midnight);
        }
        // Midnight belongs to the day it begins, so the answer is that day's end, 23 to 25 hours
        // on, and not the same instant.
        EXPECT_EQ(TimeUtil::NextMidnight(midnight), midnight + after * Hour);
    }
}

} // namespace
} // namespace Tessar
