// Every place carries whoever can get there: no gap in the ground, and no way out over its rim.

#include <fmt/format.h>

#include "app/asset_bundle_loader.h"
#include "app/resource_manager.h"
#include "app/scene_main.h"
#include "app/transition_helper.h"
#include "city/city_vo.h"
#include "dungeon/dungeon.h"
#include "dungeon/dungeon_helper.h"
#include "platform/assets/template.h"
#include "tests/support/in_the_hall.h"
#include "tests/support/world.h"
#include "units/walk.h"

namespace Tessar {
namespace {

using platform::Vector3;

constexpr float TankRadius = 1.5f, Everywhere = 150; // units

// A walk that starts in a blocked spot finds hardly any floor and therefore no holes either. The
// least number of places keeps such a walk from passing.
void ExpectWhole(const Walk& walk, size_t least) {
    EXPECT_GT(walk.places.size(), least) << "half units of floor";
    if (!walk.holes.empty())
        ADD_FAILURE() << walk.holes.size() << " holes, one at " << walk.holes[0].x << ", " << walk.holes[0].z;
}

struct PlacesTest : testing::Test {
    PlacesTest() { AssetBundleLoader::AnswerAssets(); }
    World world;
};

TEST_F(PlacesTest, TheTutorialHasNoHoles) {
    // Each stage has its own starting point, from which the walk spreads out.
    const std::pair<int, Vector3> Stages[] = {
        {1, {0, 0, 12}}, {2, {0, 0, 0}}, {3, {0, 0, 0}}, {4, {0, 0, 0}}, {5, {0, 2.2f, 15}}};
    for (auto [stage, start] : Stages) {
        SCOPED_TRACE(stage);
        auto place = ResourceManager::Instance().Instantiate(fmt::format("Prefabs/scenes/StartScene_{}.prefab", stage));
        ASSERT_TRUE(place);
        // Walks with the default radius, that of the hero.
        auto walk = Walk::From(start, Everywhere);
        ExpectWhole(walk, 1000);
        if (auto triggers = place->transform()->Find("EnemyTriggerRoot"))
            for (auto* trigger : triggers->Children()) {
                // A trigger counts as reachable when some place of the walk lies within 2 units of
                // it, since places are only samples of the floor.
                auto isThere = [&](auto& at) { return platform::Distance(at, trigger->position()) < 2; };
                EXPECT_TRUE(std::ranges::any_of(walk.places, isThere))
                    << "no way to fight " << trigger->gameObject()->name();
            }
        // This stage is walked a second time with the wider radius of a tank, from another start.
        // A gap wide enough for the hero can stop a tank.
        if (stage == 2) ExpectWhole(Walk::From({2.6f, 0, 7}, Everywhere, TankRadius), 1000);
        place->Destroy();
        // Lets the destruction take effect before the next stage is built, so the walks don't mix
        // their floors.
        world.Frame();
    }
}

TEST_F(PlacesTest, ArenasHaveNoHoles) {
    struct Place {
        const char* scene;
        Vector3 start;
        // Entries that name no radius are walked as the hero; only tankWar sets its own.
        float radius = Walk::HeroRadius;
    };
    for (auto& [scene, start, radius] : {Place{"home", {1.4f, 2.32f, 19.3f}},
                                         {"BOSS_Scenes_1", {0, 0, -6}},
                                         {"BOSS_Scenes_2", {0, 0, -6}},
                                         {"BOSS_Scenes_4", {0, 0, -6}},
                                         {"BossPlay", {0, 0, -2}},
                                         {"tankWar", {0, 0, -14}, TankRadius}}) {
        SCOPED_TRACE(scene);
        auto asset = platform::assets::Load<platform::SceneAsset>(fmt::format("Assets/Scenes/{}.scene", scene));
        ASSERT_TRUE(asset);
        std::vector<platform::Ref<platform::SceneObject>> objects;
        // The objects are created straight from the scene asset without a scene change, so they
        // have to be destroyed by hand below.
        for (auto& object : asset->objects()) objects.push_back(platform::SceneObject::Instantiate(object.get()));
        // The start is only a hint. The walk begins at a free place near it, or at the start
        // itself if none is found.
        ExpectWhole(Walk::From(Walk::FreePlaceNear(start).value_or(start), Everywhere, radius), 300);
        for (auto& object : objects) object->Destroy();
        world.Frame();
    }
}

using DungeonsTest = InTheHall;

TEST_F(DungeonsTest, HaveNoHoles) {
    for (int style = 1; style <= 12; ++style) {
        SCOPED_TRACE(style);
        OpenCity::CopyVo copy{.id = 1, .roomStyleId = style, .roomNum = 6, .affixIds = {}};
        // Runs through the layers 1, 2, 0 along with the styles, so style 3 is tried with layer 0.
        copy.layer = style % 3;
        TransitionHelper::ToNewBattle(DungeonHelper::CreateCopy(1, copy, 1, {}));
        // The walk needs the hero's position, so it has to wait until he has arrived and stands
        // free.
        ASSERT_TRUE(StandsFreeIn(SceneType::Copy));
        ExpectWhole(Walk::From(hero->transform()->position(), Everywhere), 300);
    }
}

} // namespace
} // namespace Tessar
