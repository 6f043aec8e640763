/*
 * Runs effects through frames of a test World and watches when they end, where they stay and which
 * object comes back. Numbered effects end after the time given or when handed back, common effects
 * wait in a pool until their template is asked for again, and a limiter refuses the same template
 * near in place and time. Pointers are compared to tell a reused object from a new one.
 */
#include <gmock/gmock.h>

#include "app/asset_bundle_loader.h"
#include "app/effect_limit_manager.h"
#include "app/effect_manager.h"
#include "foundation/timer.h"
#include "platform/particles/particle_system.h"
#include "tests/support/log_capture.h"
#include "tests/support/world.h"

namespace Tessar {
namespace {

using namespace platform;

struct EffectsTest : testing::Test {
    World world{{
        {"Assets/Res/Effects/5.prefab",
         R"({"name": "5", "children": [{"name": "Sparks", "ParticleSystem": {"rate": 100}}]})"},
        {"Assets/Res/buff.prefab", R"({"name": "buff", "position": [0, 1, 0], "scale": 2})"},
    }};
    LogCapture log;
    // Initialised after world, which holds the prefab; declared above it, this would load before
    // the asset exists.
    std::shared_ptr<const Template> buff = assets::Load<Template>("Assets/Res/buff.prefab");
};

TEST_F(EffectsTest, EffectsPlayForTheirTimeAndAreUsedAgain) {
    auto& effects = EffectManager::Instance();
    auto first = effects.SpwanEffect(5, 0.05f, {1, 0, 0}, nullptr);
    effects.SpwanEffect(5, 0.05f, {2, 0, 0}, nullptr);
    auto third = effects.SpwanEffect(5, 0.05f, {3, 0, 0}, nullptr);
    EXPECT_EQ(third->transform->position(), Vector3(3, 0, 0));
    EXPECT_EQ(effects.transform()->Find("EffectRoot_5")->ChildCount(), 3);
    // At 0.02 seconds a frame, as the last test counts, two frames make 0.04 and the effect of
    // 0.05 still plays; the third makes 0.06 and ends it.
    world.Frames(2);
    EXPECT_TRUE(third->IsActive);
    EXPECT_GT(third->gameObject->GetComponentInChildren<ParticleSystem>()->Count(), 0);
    world.Frame();
    EXPECT_FALSE(first->IsActive);
    EXPECT_FALSE(third->gameObject->activeSelf());
    EXPECT_EQ(effects.SpwanEffect(5, 1, {}, nullptr), third) << "the last idle one";
    effects.DespwanEffectObj(third);
    EXPECT_FALSE(third->IsActive);
    EXPECT_TRUE(effects.SpwanEffect(6, 1, {}, nullptr) == nullptr);
    EXPECT_TRUE(log.HasError("Effects/6.prefab"));
}

TEST_F(EffectsTest, AFollowerIsKeptAtADistanceUntilItIsGone) {
    auto hero = SceneObject::Create("hero");
    hero->transform()->SetEulerAngles({0, 90, 0});
    // The place given acts as an offset from the hero: with him at (5, 0, 0) the effect is at (5,
    // 2, 0).
    auto effect = EffectManager::Instance().SpwanEffect(5, 9, {0, 2, 0}, hero->transform());
    EXPECT_NEAR(effect->transform->eulerAngles().y, 90, 1e-3);
    hero->transform()->SetPosition({5, 0, 0});
    hero->transform()->SetEulerAngles({0, 180, 0});
    world.Frame();
    EXPECT_EQ(effect->transform->position(), Vector3(5, 2, 0));
    EXPECT_NEAR(effect->transform->eulerAngles().y, 180, 1e-3);
    hero->Destroy();
    world.Frame();
    EXPECT_EQ(effect->transform->position(), Vector3(5, 2, 0));
    EXPECT_TRUE(effect->IsActive);
}

TEST_F(EffectsTest, CommonEffectsComeBackAsTheTemplateIs) {
    auto& effects = EffectManager::Instance();
    auto unit = SceneObject::Create("unit"), other = SceneObject::Create("other");
    EXPECT_TRUE(effects.SpwanCommonEffect(nullptr, unit->transform()) == nullptr);
    auto glow = effects.SpwanCommonEffect(buff, unit->transform());
    EXPECT_EQ(glow->place().localPosition(), Vector3(0, 1, 0));
    // Spoils place and size, so that the checks after reuse pass only if both are set from the
    // template again.
    glow->place().SetLocalPosition({7, 7, 7});
    glow->place().SetLocalScale({9, 9, 9});
    effects.DespwanCommonEffect(glow);
    EXPECT_FALSE(glow->activeSelf());
    EXPECT_EQ(glow->place().parent()->gameObject()->name(), "CommonEffects");
    EXPECT_EQ(effects.SpwanCommonEffect(buff, other->transform()), glow);
    EXPECT_TRUE(glow->activeInHierarchy());
    EXPECT_EQ(glow->place().parent(), other->transform());
    EXPECT_EQ(glow->place().localPosition(), Vector3(0, 1, 0));
    EXPECT_EQ(glow->place().localScale(), Vector3(2));

    effects.DespwanCommonEffectDelay(glow, 0.5f);
    // The timers are moved by hand: 0.4 is short of the 0.5 asked for, 0.6 is past it.
    Util::TimerManager::Instance().Update(0.4f, 0.4f);
    EXPECT_TRUE(glow->activeSelf());
    Util::TimerManager::Instance().Update(0.2f, 0.2f);
    EXPECT_FALSE(glow->activeSelf());

    // An object that the manager did not hand out is destroyed, not pooled, and its handle then
    // equals null.
    auto stranger = SceneObject::Create("stranger");
    effects.DespwanCommonEffect(stranger);
    effects.DespwanCommonEffect(nullptr);
    EXPECT_TRUE(stranger == nullptr);
}

TEST_F(EffectsTest, LikeEffectsAreLimitedInPlaceAndTime) {
    auto& limit = EffectLimitManager::Instance();
    auto other = assets::Load<Template>("Assets/Res/Effects/5.prefab");
    world.Frame(10);
    EXPECT_TRUE(limit.CheckAndShow(buff, {0, 0, 0}, 2));
    // A distance of exactly 2 still counts as near, 2.1 does not.
    EXPECT_FALSE(limit.CheckAndShow(buff, {2, 0, 0}, 2));
    EXPECT_TRUE(limit.CheckAndShow(buff, {2.1f, 0, 0}, 2));
    EXPECT_TRUE(limit.CheckAndShow(other, {0, 0, 0}, 2));
    EXPECT_FALSE(limit.CheckAndShow(nullptr, {0, 0, 0}, 2));
    world.Frame(1);
    EXPECT_FALSE(limit.CheckAndShow(buff, {0, 0, 0}, 2));
    // The refusal after one full second starts no new wait, or the call 0.01 seconds later would
    // be refused as well.
    world.Frame(0.01f);
    EXPECT_TRUE(limit.CheckAndShow(buff, {0, 0, 0}, 2));
}

TEST_F(EffectsTest, TheGamesOwnEffectsEndWithinTheTimeTheyAreGiven) {
    AssetBundleLoader::AnswerAssets();
    const std::pair<int, float> given[] = {{1001, 1.5f}, {2001, 2.5f}, {2002, 1}, {5001, 1.5f}, {8001, 2}};
    for (auto [id, seconds] : given) {
        // With 100 seconds given, the manager does not end it within the loop; the particles must
        // run out by themselves.
        auto effect = EffectManager::Instance().SpwanEffect(id, 100, {}, nullptr);
        ASSERT_TRUE(effect) << id;
        int most = 0, left = 0;
        for (float time = 0; time < seconds; time += 0.02f) {
            world.Frame();
            // Counted anew each frame: left ends as the sum of the last frame and most as the
            // peak, which proves that there was anything to run out.
            left = 0;
            for (auto& system : effect->gameObject->GetComponentsInChildren<ParticleSystem>()) left += system->Count();
            most = std::max(most, left);
        }
        EXPECT_GT(most, 0) << id;
        EXPECT_LE(left, 2) << id;
    }
    EXPECT_TRUE(log.errors.empty());
}

} // namespace
} // namespace Tessar
