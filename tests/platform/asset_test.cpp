/*
 * Writes small asset and template files into a World, loads them and compares the fields or the
 * logged messages. The classes declared here give the loader a field list, a derived class to pick
 * by name and a reference to a class that comes later. Most tests feed in one kind of faulty
 * content and check both what is still loaded and how exactly the message names the place.
 */
#include <gmock/gmock.h>

#include "platform/assets/asset.h"
#include "platform/assets/template.h"
#include "tests/support/log_capture.h"
#include "tests/support/world.h"

namespace platform {
namespace {

// Only declared here, so that Recipe can hold references to it before its fields are known.
struct Potion;

struct Recipe : Asset {
    int steps = 1;
    std::vector<AssetRef<Potion>> results;
    FIELDS_OF(Recipe, Asset, steps, results)
};

struct Potion : Asset {
    int strength = 5, price = 10;
    FIELDS_OF(Potion, Asset, strength, price)
};
// Loaded where a Potion is asked for, when the file names this class.
struct Poison : Potion {
    float delay = 2;
    FIELDS_OF(Poison, Potion, delay)
};

struct AssetTest : testing::Test {
    World world;
    LogCapture log;
};

TEST_F(AssetTest, BuildsOnOtherAssets) {
    world.Write("Assets/Res/weak.asset", R"({"strength": 1, "price": 3})");
    world.Write("Assets/Res/strong.asset", R"({"base": "weak.asset", "strength": 9})");
    world.Write("Assets/Res/poison.asset", R"({"class": "Poison", "base": "strong.asset", "delay": 1})");
    // The values come through two levels: price 3 from weak, strength 9 from strong, which
    // overrides the 1 of weak, and delay from the file itself. The bases name no class, yet they
    // fill the Potion part of a Poison.
    auto poison = std::dynamic_pointer_cast<const Poison>(assets::Load<Potion>("Assets/Res/poison.asset"));
    ASSERT_TRUE(poison);
    EXPECT_EQ(poison->strength, 9);
    EXPECT_EQ(poison->price, 3);
    EXPECT_EQ(poison->delay, 1);
    EXPECT_TRUE(log.errors.empty());
}

TEST_F(AssetTest, TellsAboutABaseThatIsMissingOrTheAssetItself) {
    world.Write("Assets/Res/a.asset", R"({"base": "b.asset", "strength": 2})");
    // A missing base is reported but does not stop the load; the file's own values still count. An
    // asset that builds on itself gives no asset at all.
    EXPECT_EQ(assets::Load<Potion>("Assets/Res/a.asset")->strength, 2);
    EXPECT_TRUE(log.HasError("Assets/Res/a.asset: no asset \"b.asset\" to build on"));
    world.Write("Assets/Res/c.asset", R"({"base": "c.asset"})");
    EXPECT_FALSE(assets::Load<Potion>("Assets/Res/c.asset"));
    EXPECT_TRUE(log.HasError("Assets/Res/c.asset: builds on itself"));
    // A ring of two: it is noticed in e, which asks for d while d is still being built.
    world.Write("Assets/Res/d.prefab", R"({"base": "e.prefab"})");
    world.Write("Assets/Res/e.prefab", R"({"base": "d.prefab"})");
    assets::Load<Template>("Assets/Res/d.prefab");
    EXPECT_TRUE(log.HasError("Assets/Res/e.prefab: no template \"d.prefab\" to build on"));
    world.Write("Assets/Res/f.prefab", R"({"base": "f.prefab", "with": {"style": "Ice"}})");
    assets::Load<Template>("Assets/Res/f.prefab");
    EXPECT_TRUE(log.HasError("Assets/Res/f.prefab: builds on itself"));
}

TEST_F(AssetTest, ProblemsNameTheFamilyThatAFileWasMadeFrom) {
    // A first line of this form names the source that the file was made from. Messages then point
    // there and give the file's own name in brackets.
    std::string family = "// Assets/Res/All.family\n";
    world.Write("Assets/Res/1.asset", family + R"({"strength": 1, "price": "much"})");
    // The faulty price does not keep the other fields from being read.
    EXPECT_EQ(assets::Load<Potion>("Assets/Res/1.asset")->strength, 1);
    EXPECT_THAT(log.TakeErrors(), testing::ElementsAre("Assets/Res/All.family (1.asset) at price: expected a number"));
    world.Write("Assets/Res/2.asset", family + R"({"class": "Poisson"})");
    EXPECT_FALSE(assets::Load<Potion>("Assets/Res/2.asset"));
    EXPECT_TRUE(log.HasError("Assets/Res/All.family (2.asset): there is no class"));
}

TEST_F(AssetTest, ReferencesLeadToAssetsOfAClassThatIsDeclaredLater) {
    world.Write("Assets/Res/brew.asset",
                R"({"results": ["poison.asset", {"strength": 7}, null, "gone.asset", {"class": "Recipe"}]})");
    world.Write("Assets/Res/poison.asset", R"({"class": "Poison"})");
    auto brew = assets::Load<Recipe>("Assets/Res/brew.asset");
    ASSERT_EQ(brew->results.size(), 5u);
    // The same object as a load by path gives, not a copy.
    EXPECT_EQ(brew->results[0].get(), assets::Load<Potion>("Assets/Res/poison.asset"));
    EXPECT_EQ(brew->results[1]->strength, 7);
    EXPECT_FALSE(brew->results[2]);
    EXPECT_FALSE(brew->results[3]);
    EXPECT_TRUE(log.HasError("no asset gone.asset, which Assets/Res/brew.asset at results/3 names"));
    EXPECT_TRUE(log.HasError("brew.asset at results/4: expected a kind of Potion"));
}

TEST_F(AssetTest, TellsAboutAMisspeltClassOrChild) {
    world.Write("Assets/Res/a.asset", R"({"class": "Poisn"})");
    EXPECT_FALSE(assets::Load<Potion>("Assets/Res/a.asset"));
    EXPECT_TRUE(log.HasError("there is no class \"Poisn\" of assets"));
    world.Write("Assets/Res/base.prefab", R"({"children": [{"name": "Grade"}, {"name": "Arm1"}]})");
    // Swapped letters and a different case count as likely slips for the inherited "Grade". Arm2
    // beside Arm1 differs only in its number and passes as a new child.
    world.Write("Assets/Res/b.prefab", R"({"base": "base.prefab", "children": [
        {"name": "Garde"}, {"name": "Arm2"}, {"name": "grade"}]})");
    assets::Load<Template>("Assets/Res/b.prefab");
    EXPECT_TRUE(log.HasError("children/0: \"Garde\" would be a new child beside the inherited \"Grade\""));
    EXPECT_TRUE(log.HasError("children/2: \"grade\" would be"));
    EXPECT_FALSE(log.HasError("Arm2"));
}

} // namespace
} // namespace platform

RECORD(platform::Recipe)
RECORD(platform::Potion)
RECORD(platform::Poison)
