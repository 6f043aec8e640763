/*
 * Checks how a hero's buffs add up, run out and are taken away again. The tests build groups with
 * OneBuff, hand them to BuffHelper and let time pass by calling OnUpdate on the hero's manager.
 * Results are read as HpMax, as folded parameter values, as logged errors, or as the BuffUpdate
 * events that Listener writes down in order.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include "foundation/event_dispatcher.h"
#include "tests/support/fight.h"

namespace Tessar::Buff {
namespace {

using testing::ElementsAre;

struct BuffTest : Fight {
    // Bound while the fixture is built, after the base has made the hero; giving the hero another
    // buffMgr later would leave this reference dangling.
    BuffMgr& buffs = *hero->buffMgr;
};

TEST_F(BuffTest, EachApplicationCountsUntilItsTimeIsOver) {
    auto config = OneBuff(BuffType::ST_HpMax, {"50"}, 3);
    BuffHelper::AddBuffGroup(config, nullptr, {hero.get()});
    buffs.OnUpdate(2);
    BuffHelper::AddBuffGroup(config, nullptr, {hero.get()});
    BuffHelper::AddBuffGroup(OneBuff(BuffType::ST_HpMax, {"7"}), nullptr, {hero.get()});
    // 100 of its own, 50 twice and 7. The first 50 has one second left and the second all three,
    // so the next two updates end them one after the other, while the 7 stays.
    EXPECT_EQ(hero->HpMax(), 207);
    buffs.OnUpdate(1);
    EXPECT_EQ(hero->HpMax(), 157);
    buffs.OnUpdate(100);
    EXPECT_EQ(hero->HpMax(), 107);
}

TEST_F(BuffTest, ParametersAreFolded) {
    for (auto* percent : {"30", "50"})
        BuffHelper::AddBuffGroup(OneBuff(BuffType::ST_IceSpdDown, {percent}), nullptr, {hero.get()});
    for (auto* rate : {"0.2", "0.3"})
        BuffHelper::AddBuffGroup(OneBuff(BuffType::ST_ViewRgRate, {rate}), nullptr, {hero.get()});
    BuffHelper::AddBuffGroup(OneBuff(BuffType::ST_CritFire, {"10", "50"}), nullptr, {hero.get()});
    // With IntMax the larger of 30 and 50 wins; without a folding function the values are added to
    // the start value, 1 + 0.2 + 0.3. Parameters are counted from 1.
    EXPECT_EQ(buffs.GetIntValueByType(BuffType::ST_IceSpdDown, 1, BuffUtil::IntMax), 50);
    EXPECT_EQ(buffs.GetIntValueByType(BuffType::ST_CritFire, 2), 50);
    EXPECT_FLOAT_EQ(buffs.GetFloatValueByType(BuffType::ST_ViewRgRate, 1, nullptr, 1), 1.5f);
    EXPECT_EQ(buffs.GetIntValueByType(BuffType::ST_AtkSpd, 1, nullptr, 4), 4) << "without such a buff";
}

TEST_F(BuffTest, MalformedParametersAreToldAndCountAsZero) {
    for (auto params : {std::vector<std::string>{}, {"3x"}, {"99999999999"}}) {
        // Emptied on each pass, or the error of an earlier parameter list would satisfy the check.
        log.errors.clear();
        BuffHelper::AddBuffGroup(OneBuff(BuffType::ST_HpMax, params), nullptr, {hero.get()});
        EXPECT_TRUE(log.HasError("ST_HpMax"));
    }
    EXPECT_EQ(hero->HpMax(), 100);
    BuffHelper::AddBuffGroup(77, nullptr, {hero.get()});
    EXPECT_TRUE(log.HasError("Prefabs/Config/Buff/77.asset不存在"));
}

struct Listener : platform::Tracked {
    std::vector<std::string> told;
    std::function<void()> then;
    void Hear(const std::any& param) {
        auto& update = std::any_cast<const BuffUpdate&>(param);
        told.push_back(fmt::format("{}{}", update.added ? "+" : "-", static_cast<int>(update.type)));
        // The callback is taken out before it runs, so events raised from inside it are recorded
        // without calling it again.
        if (then) std::exchange(then, nullptr)();
    }
};

TEST_F(BuffTest, TypesAndSourcesAreTakenBack) {
    Listener listener, source;
    hero->eventDispatcher->Add(Event::EventType::BuffUpdate, {&listener, &Listener::Hear});
    auto config = OneBuff(BuffType::ST_IceFreeze, {});
    config->buffs.push_back({BuffType::ST_HpMax, {"5"}});
    BuffHelper::AddBuffGroup(config, &source, {hero.get()});
    BuffHelper::AddBuffGroup(config, &listener, {hero.get()});
    EXPECT_THAT(listener.told, ElementsAre("+1124", "+1003", "+1124", "+1003"));
    listener.told.clear();
    // Passing false lets the event out, which is the single -1124 expected below.
    buffs.RemoveBuffByTypeAndSource(BuffType::ST_IceFreeze, &source, false);
    EXPECT_TRUE(buffs.HasBuffType(BuffType::ST_IceFreeze));
    buffs.RemoveBuffByType(BuffType::ST_IceFreeze, true); // without a word
    EXPECT_THAT(listener.told, ElementsAre("-1124"));
    EXPECT_EQ(hero->HpMax(), 110) << "the rest of both groups stays";
    buffs.RemoveBuffBySource(&source);
    EXPECT_EQ(hero->HpMax(), 105);
}

// Whoever hears of a buff may take all of them away, in the middle of their coming or going.
TEST_F(BuffTest, ListenersMayRemoveWhatIsBeingChanged) {
    Listener listener;
    hero->eventDispatcher->Add(Event::EventType::BuffUpdate, {&listener, &Listener::Hear});
    auto config = OneBuff(BuffType::ST_HpMax, {"1"}, 1);
    config->buffs.push_back({BuffType::ST_EsMax, {"1"}});
    // Runs on the first +1003, before the second buff of the group is added; that one must not
    // turn up afterwards.
    listener.then = [&] { buffs.RemoveAll(); };
    BuffHelper::AddBuffGroup(config, nullptr, {hero.get()});
    EXPECT_FALSE(buffs.HasBuffType(BuffType::ST_EsMax));
    BuffHelper::AddBuffGroup(config, nullptr, {hero.get()});
    listener.told.clear();
    listener.then = [&] { buffs.RemoveAll(); };
    buffs.OnUpdate(1);
    EXPECT_FALSE(buffs.HasBuffType(BuffType::ST_HpMax) || buffs.HasBuffType(BuffType::ST_EsMax));
    EXPECT_THAT(listener.told, ElementsAre("-1003", "-1004")) << "each once";
}

} // namespace
} // namespace Tessar::Buff
