/*
 * Checks whom a trap hurts, how often, and when its buff ends. Configurations are written as small
 * JSON assets, so the times and amounts expected below can be read off them. Most tests call
 * TriggerEnter and TriggerExit by hand and move time with Pass, while the trap with a sphere
 * collider is entered through real physics. A trap has to let go of its targets when they leave,
 * when they are switched off and when its own time is over.
 */
#include "enemies/traps/trap.h"

#include <gmock/gmock.h>

#include "enemies/traps/trap_helper.h"
#include "enemies/traps/trap_manager.h"
#include "foundation/game_const.h"
#include "platform/physics/collider.h"

#include "tests/support/fight.h"

namespace Tessar {
namespace {

using Buff::BuffType;
using testing::ElementsAre;
using testing::IsEmpty;

struct TrapTest : Fight {
    // Trap 1 works in cycles for a limited time, and trap 2 names no type. Trap 3 has a prefab but
    // no configuration: one test writes it first, another wants it missing.
    TrapTest()
        : Fight({{"Assets/Res/Prefabs/Trap/Trap_1.prefab", R"({"TrapDef": {"trapId": 1}})"},
                 {"Assets/Res/Prefabs/Trap/Trap_2.prefab",
                  R"({"TrapDef": {"trapId": 2}, "SphereCollider": {"isTrigger": true}})"},
                 {"Assets/Res/Prefabs/Trap/Trap_3.prefab", R"({"TrapDef": {"trapId": 3}})"},
                 {"Assets/Res/Prefabs/Config/Trap/1.asset",
                  R"({"class": "TrapConfig", "trapId": 1, "TargetType": "Enemy", "type": "TriggerCycle",
                      "lifeCycle": "LimitedTime", "lifeTime": 5, "damageAttr": "Poison", "attack": 4, "delay": 0.5,
                      "interval": 1,
                      "buffGroup": {"buffs": [{"type": "ST_PoisonAmplifyDamage", "params_value": ["30"]}]}})"},
                 {"Assets/Res/Prefabs/Config/Trap/2.asset",
                  R"({"class": "TrapConfig", "trapId": 2, "TargetType": "Enemy", "attack": 3, "delay": 9})"}}) {}

    platform::Ref<platform::Collider> BodyOf(Unit& unit, const char* tag) {
        unit.gameObject()->SetTag(tag);
        return unit.gameObject()->AddComponent<platform::CapsuleCollider>();
    }
    // The world moves first, so the traps' update sees the new time and the bodies that were
    // switched off before it.
    void Pass(float seconds) {
        world.Frame(seconds);
        TrapManager::Instance().DoUpdate();
    }
};

TEST_F(TrapTest, HurtsAgainAndAgainWhoStaysInIt) {
    auto enemy = AddTarget({}), resistant = AddTarget({});
    Buff::BuffHelper::AddBuffGroup(OneBuff(BuffType::ST_ResistPoison, {}), nullptr, {resistant});
    // The height is dropped: {3, 2, 1} puts the trap at (3, 0, 1).
    auto trap = TrapHelper::CreateTrap(1, {3, 2, 1});
    ASSERT_TRUE(trap);
    EXPECT_EQ(trap->transform()->position(), platform::Vector3(3, 0, 1));
    auto body = BodyOf(*enemy, GameTag::Enemy);
    trap->TriggerEnter({}, body);
    trap->TriggerEnter({}, BodyOf(*resistant, GameTag::Enemy));
    trap->TriggerEnter({}, BodyOf(*hero, GameTag::Player)); // it isn't for him
    EXPECT_THAT(enemy->hits, IsEmpty()) << "not at work yet";
    std::vector<size_t> hits;
    // The passes end at 0.4, 0.6, 1.3 and 1.5 seconds. With a delay of 0.5 and an interval of 1,
    // hits are due at 0.5 and 1.5, which gives 0, 1, 1 and 2 hits in all.
    for (float seconds : {0.4f, 0.2f, 0.7f, 0.2f}) {
        Pass(seconds);
        hits.push_back(enemy->hits.size());
    }
    EXPECT_THAT(hits, ElementsAre(0, 1, 1, 2));
    EXPECT_EQ(enemy->hits[0], 4);
    EXPECT_EQ(enemy->elements[0], Battle::DamageAttr::Poison);
    // Resistance to poison keeps off the trap's buff as well as its damage.
    EXPECT_THAT(resistant->hits, IsEmpty());
    EXPECT_FALSE(resistant->buffMgr->HasBuffType(BuffType::ST_PoisonAmplifyDamage));
    EXPECT_EQ(enemy->buffMgr->GetIntValueByType(BuffType::ST_PoisonAmplifyDamage), 30) << "only once";
    trap->TriggerExit({}, body);
    EXPECT_FALSE(enemy->buffMgr->HasBuffType(BuffType::ST_PoisonAmplifyDamage));

    trap->TriggerEnter({}, body);
    // 1.5 seconds have gone already, so this passes the life time of 5. The enemy is still inside,
    // and the trap's end has to take the buff from him.
    Pass(4.1f);
    EXPECT_TRUE(trap == nullptr) << "it is over";
    EXPECT_FALSE(enemy->buffMgr->HasBuffType(BuffType::ST_PoisonAmplifyDamage));
}

// An enemy who dies in a trap is switched off there, which is no leaving, and may enter the fight again elsewhere.
TEST_F(TrapTest, ForgetsWhoIsSwitchedOff) {
    auto enemy = AddTarget({});
    auto trap = TrapHelper::CreateTrap(1, {});
    trap->TriggerEnter({}, BodyOf(*enemy, GameTag::Enemy));
    Pass(0.6f);
    enemy->gameObject()->SetActive(false);
    // The trap needs one update while he is off to notice that he is gone.
    Pass(0.1f);
    enemy->gameObject()->SetActive(true);
    // This goes past the hit due at 1.5 seconds. He was not reported as entering again, so he
    // keeps his single hit.
    Pass(1);
    EXPECT_EQ(enemy->hits.size(), 1u);
}

// Not even his tag tells then that he is the hero.
TEST_F(TrapTest, NobodyCarriesItsBuffAwayUnseen) {
    world.Write("Assets/Res/Prefabs/Config/Trap/3.asset",
                R"({"class": "TrapConfig", "trapId": 3, "TargetType": "Player", "type": "TriggerCycle", "interval": 1,
                    "buffGroup": {"buffs": [{"type": "ST_IceSpdDown", "params_value": ["40"]}]}})");
    auto trap = TrapHelper::CreateTrap(3, {});
    auto body = BodyOf(*hero, GameTag::Player);
    hero->HurtProtect(false); // only the buff matters
    auto slowed = [&] { return hero->buffMgr->HasBuffType(BuffType::ST_IceSpdDown); };
    trap->TriggerEnter({}, body);
    EXPECT_TRUE(slowed());
    // Without the tag he no longer looks like a target, yet the buff he was given has to be taken
    // back when he leaves.
    hero->gameObject()->SetTag(GameTag::Untagged);
    trap->TriggerExit({}, body);
    EXPECT_FALSE(slowed()) << "left";

    hero->gameObject()->SetTag(GameTag::Player);
    trap->TriggerEnter({}, body);
    EXPECT_TRUE(slowed());
    hero->gameObject()->SetActive(false);
    Pass(0.1f);
    EXPECT_FALSE(slowed()) << "switched off";
}

TEST_F(TrapTest, OthersHurtOnceForEachEntryAndWaitForNothing) {
    auto enemy = AddTarget({});
    BodyOf(*enemy, GameTag::Enemy);
    TrapHelper::CreateTrap(2, {});
    // In, out and in again makes two entries, hence two hits of 3. All frames together last 0.3
    // seconds, so the configured delay of 9 plays no part.
    for (float x : {0, 9, 0}) {
        enemy->transform()->SetPosition({x, 0, 0});
        for (int i = 0; i < 5; ++i) Pass(0.02f);
    }
    EXPECT_THAT(enemy->hits, ElementsAre(3, 3));
}

TEST_F(TrapTest, ThereAreTenOfAKindAtMost) {
    for (int i = 0; i < 10; ++i) EXPECT_TRUE(TrapHelper::CreateTrap(1, {}));
    EXPECT_FALSE(TrapHelper::CreateTrap(1, {}));
    // The limit counts each trap id by itself, so ten of the first kind don't keep out the second.
    EXPECT_TRUE(TrapHelper::CreateTrap(2, {}));
    // A trap destroyed from outside has to give its place free at the next update.
    TrapManager::Instance().traps.front()->gameObject()->Destroy(); // it goes with its room
    Pass(0.1f);
    EXPECT_TRUE(TrapHelper::CreateTrap(1, {}));
}

TEST_F(TrapTest, OneWithoutConfigurationDoesNothing) {
    auto trap = TrapHelper::CreateTrap(3, {});
    EXPECT_TRUE(log.HasError("Prefabs/Config/Trap/3.asset"));
    // Only the creation may complain. Updating and clearing a trap without configuration must add
    // no further errors.
    log.errors.clear();
    Pass(1);
    TrapManager::Instance().ClearAll();
    EXPECT_THAT(log.errors, IsEmpty());
    EXPECT_TRUE(trap == nullptr);
}

} // namespace
} // namespace Tessar
