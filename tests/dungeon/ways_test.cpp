// In the game's own rooms an ordinary enemy gets from each place where one can appear to each other.

#include <gmock/gmock.h>

#include "app/asset_bundle_loader.h"
#include "app/data/data_loader.h"
#include "app/data/room_tables.h"
#include "app/game.h"
#include "app/resource_manager.h"
#include "app/scene_main.h"
#include "dungeon/dungeon.h"
#include "dungeon/room_ctrl.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "foundation/engine_extensions.h"
#include "tests/support/run.h"
#include "tests/support/world.h"
#include "units/unit_physics.h"

namespace Tessar {
namespace {

using platform::Vector3;

struct WaysTest : testing::Test {
    static constexpr int Biter = 1002, Brute = 2041; // he also leaps only where he could walk to

    WaysTest() {
        AssetBundleLoader::AnswerAssets();
        platform::SceneObject::Create("game")->AddComponent<Game>()->SetEnabled(false); // only its configuration
        GameContext::NavPlane = ResourceManager::Instance().Instantiate("Prefabs/scenes/NavPlane.prefab");
        for (int id : {Biter, Brute}) {
            auto walker =
                EnemyManager::Instance().SyncSpwanEnemyById(id, Vector3(0), nullptr, OpenCity::EnemyBorthType::Direct);
            walker->gameObject()->SetActive(true); // without its entrance
            walkers.push_back(walker);
        }
        world.Frame(0.1f); // so long is each step that they take
    }

    // A layer with all layouts of that look in a row, each lying and turned.
    static void Build(const RoomStructCo& look) {
        auto run = MakeRun({{.logicStyleId = 1, .greatStyle = look.greatStyle, .smallStyle = look.smallStyle}},
                           {RoomStyle::Start});
        int column = 1;
        auto add = [&](const std::vector<int>& layouts, int width, int depth) {
            for (int id : layouts)
                for (int turns = 0; turns < 2; ++turns) {
                    auto room = std::make_shared<Model::RoomVo>(*run->curLayer->rooms.front());
                    room->index = static_cast<int>(run->curLayer->rooms.size());
                    room->type = RoomStyle::Battle;
                    room->direction = Direction::Right;
                    room->pt = room->doorPt = {column, 0};
                    room->rotate = turns;
                    room->elementId = id;
                    room->sizeX = turns ? depth : width;
                    room->sizeY = turns ? width : depth;
                    column += room->sizeX;
                    run->curLayer->rooms.push_back(room);
                }
        };
        add(look.room1, 1, 1);
        add(look.room2, 2, 1);
        add(look.room4, 2, 2);
        RoomCtrl::Instance().Data = run;
        SceneMain::Instance().CreateDungeon();
        SceneMain::Instance().Dungeon->EnterNextLayer();
    }

    // How far from its goal it ends.
    static float Walk(Enemy& walker, Vector3 from, Vector3 to) {
        constexpr int Steps = 200;
        auto& legs = *walker.Physics;
        walker.transform()->SetPosition(from);
        legs.StopPath();
        legs.AutoPath(to);
        legs.SetAutoPathEnable(true);
        for (int i = 0; i < Steps && (i == 0 || legs.Moving()); ++i) legs.DoUpdate();
        return platform::Distance(walker.transform()->position(), to);
    }

    World world;
    std::vector<platform::Ref<Enemy>> walkers;
};

TEST_F(WaysTest, LeadFromEachPlaceWhereAnEnemyAppearsToEachOther) {
    constexpr float There = 1;
    for (auto& look : DataLoader::Instance().GetRoomStruct()) {
        Build(*look);
        for (auto& room : SceneMain::Instance().Dungeon->CurrentLayer->RoomList) {
            if (room->RoomStyle != RoomStyle::Battle) continue;
            SCOPED_TRACE(testing::Message()
                         << look->Name << ", cells: " << room->Size() << ", layout "
                         << room->GetElementIndex(RoomElement::Element) << ", turned " << room->Rotate);
            GameContext::NavPlane->transform()->SetPosition(room->Center());
            auto places = EngineExtensions::Children(room->ElementGo->transform()->Find("Monster"));
            ASSERT_FALSE(places.empty());
            for (auto& walker : walkers) {
                for (auto& from : places)
                    for (auto& to : places)
                        EXPECT_LT(Walk(*walker, from->position(), to->position()), There)
                            << walker->id << " from place " << from->gameObject()->name() << " to "
                            << to->gameObject()->name();
                walker->transform()->SetPosition({0, 0, -100}); // out of the other's way
            }
        }
        SceneMain::Instance().Dungeon->CurrentLayer->ClearAll();
        SceneMain::Instance().ClearDungeon();
        world.Frame(0.1f);
    }
}

} // namespace
} // namespace Tessar
