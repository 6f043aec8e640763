// In the game's own rooms an ordinary enemy gets from each place where one can appear to each other, and to the hero.

#include <functional>
#include <gmock/gmock.h>

#include "app/asset_bundle_loader.h"
#include "app/data/action_group_config.h"
#include "app/data/data_loader.h"
#include "app/data/room_tables.h"
#include "app/game.h"
#include "app/resource_manager.h"
#include "app/scene_main.h"
#include "combat/property.h"
#include "dungeon/dungeon.h"
#include "dungeon/room_ctrl.h"
#include "enemies/behaviour/enemy_skill.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "foundation/engine_extensions.h"
#include "platform/physics/physics.h"
#include "tests/support/run.h"
#include "tests/support/world.h"
#include "units/player.h"
#include "units/unit_physics.h"

namespace Tessar {
namespace {

using platform::Vector3;

// Lays out each look's rooms in one layer and moves two kinds of enemy through them by hand. The
// walkers are made once and used in all rooms, so each check must put them where it needs them.
struct WaysTest : testing::Test {
    static constexpr int Biter = 1002, Brute = 2041; // who is wide, and leaps

    // The order matters: assets have to be answered before anything is loaded, and the
    // configuration has to be there before an enemy is made from it.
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
        // Sets the length of a frame. Walk calls DoUpdate directly without any further frame of
        // the world, so each of its steps counts as this tenth of a second.
        world.Frame(0.1f); // so long is each step that they take
    }

    // A layer with all layouts of that look in a row, each lying and turned.
    static void Build(const RoomStructCo& look) {
        // The run starts with a single start room, which also serves as the pattern that the
        // battle rooms are copied from.
        auto run = MakeRun({{.logicStyleId = 1, .greatStyle = look.greatStyle, .smallStyle = look.smallStyle}},
                           {RoomStyle::Start});
        // Moves on by the width of each room, so no two of them share a cell.
        int column = 1;
        auto add = [&](const std::vector<int>& layouts, int width, int depth) {
            for (int id : layouts)
                for (int turns = 0; turns < 2; ++turns) {
                    // A copy of its own, since the fields below are overwritten for each layout.
                    auto room = std::make_shared<Model::RoomVo>(*run->curLayer->rooms.front());
                    // Taken before the room is added, so the index equals its position in the
                    // list.
                    room->index = static_cast<int>(run->curLayer->rooms.size());
                    room->type = RoomStyle::Battle;
                    room->direction = Direction::Right;
                    room->pt = room->doorPt = {column, 0};
                    room->rotate = turns;
                    room->elementId = id;
                    // Turning swaps the sides: a layout of 2 by 1 cells takes two columns and one
                    // row when it lies, one column and two rows when turned.
                    room->sizeX = turns ? depth : width;
                    room->sizeY = turns ? width : depth;
                    column += room->sizeX;
                    run->curLayer->rooms.push_back(room);
                }
        };
        add(look.room1, 1, 1);
        add(look.room2, 2, 1);
        add(look.room4, 2, 2);
        // The run has to be handed over before the dungeon is created and its layer entered.
        RoomCtrl::Instance().Data = run;
        SceneMain::Instance().CreateDungeon();
        SceneMain::Instance().Dungeon->EnterNextLayer();
    }

    // Each gets the places where enemies appear in it.
    void ForEachRoom(const std::function<void(Room&, const std::vector<Vector3>&)>& check) {
        // One look at a time: its layer is built, checked room by room and cleared away before the
        // next is built.
        for (auto& look : DataLoader::Instance().GetRoomStruct()) {
            Build(*look);
            for (auto& room : SceneMain::Instance().Dungeon->CurrentLayer->RoomList) {
                // Passes over the start room, which is there only because a run needs one.
                if (room->RoomStyle != RoomStyle::Battle) continue;
                SCOPED_TRACE(testing::Message()
                             << look->Name << ", cells: " << room->Size() << ", layout "
                             << room->GetElementIndex(RoomElement::Element) << ", turned " << room->Rotate);
                // There is a single plane for finding ways, so it has to be under the room before
                // anybody walks there.
                GameContext::NavPlane->transform()->SetPosition(room->Center());
                std::vector<Vector3> places;
                for (auto& place : EngineExtensions::Children(room->ElementGo->transform()->Find("Monster")))
                    places.push_back(place->position());
                // A room without places would pass every check unseen. On failure this leaves the
                // whole function, so the rooms after it aren't looked at.
                ASSERT_FALSE(places.empty());
                check(*room, places);
            }
            SceneMain::Instance().Dungeon->CurrentLayer->ClearAll();
            SceneMain::Instance().ClearDungeon();
            world.Frame(0.1f);
        }
    }

    // How far from its goal it ends.
    static float Walk(Enemy& walker, Vector3 from, Vector3 to) {
        // At a tenth of a second each, 200 steps are 20 seconds of walking. Whoever is stuck uses
        // them up, and the distance that is left gives him away.
        constexpr int Steps = 200;
        auto& legs = *walker.Physics;
        walker.transform()->SetPosition(from);
        // The walker may still follow the path of the walk before, so that is dropped before the
        // new one is asked for.
        legs.StopPath();
        legs.AutoPath(to);
        legs.SetAutoPathEnable(true);
        // The first step is taken in any case, because the walker may not count as moving until he
        // has been updated once.
        for (int i = 0; i < Steps && (i == 0 || legs.Moving()); ++i) legs.DoUpdate();
        return platform::Distance(walker.transform()->position(), to);
    }

    World world;
    std::vector<platform::Ref<Enemy>> walkers;
};

TEST_F(WaysTest, LeadFromEachPlaceWhereAnEnemyAppearsToEachOther) {
    constexpr float There = 1;
    ForEachRoom([&](Room&, const std::vector<Vector3>& places) {
        for (auto& walker : walkers) {
            // Both directions are tried, as a way there doesn't prove a way back: five places make
            // 25 walks for each walker, including those from a place to itself.
            for (size_t from = 0; from < places.size(); ++from)
                for (size_t to = 0; to < places.size(); ++to)
                    EXPECT_LT(Walk(*walker, places[from], places[to]), There)
                        << walker->id << " from place " << from << " to " << to;
            walker->transform()->SetPosition({0, 0, -100}); // out of the other's way
        }
    });
}

TEST_F(WaysTest, NoCornerIsSafeFromWhoLeaps) {
    constexpr float Slim = 0.25f, Step = 0.05f; // the hero, and by how much he tries to stand further out
    // The constructor makes the walkers in the order Biter, Brute, so the second is the one who
    // leaps.
    auto& brute = *walkers[1];
    std::shared_ptr<const ActionGroupConfig> plan = brute.ActionGroups().at(0).actionGroup;
    auto leap = std::ranges::find(plan->types, Skill::Enemy::EnemySkillType::FlyFall, &SingleAction::skillId);
    // Has to hold before the iterator is used below.
    ASSERT_NE(leap, plan->types.end());
    // The action lies inside the plan, so the plan is kept in a variable for as long as the skill
    // is used.
    auto skill = brute.SkillCtrl->GetOrAddSkill({plan, &*leap});
    auto hero = platform::Make<Player>();
    // Only as much of a hero as a target needs: an object with a place, and a hit point so that he
    // doesn't count as dead.
    hero->SetGameObject(platform::SceneObject::Create("hero"));
    hero->propertyMgr = std::make_unique<Property::PlayerPropertyMgr>();
    hero->propertyMgr->UnitProperty.hp = 1;
    ForEachRoom([&](Room& room, const std::vector<Vector3>& places) {
        brute.room = &room;
        GameContext::hero = hero.get();
        // The room's own position is a corner, so twice the way from there to the centre is its
        // size: a centre 10 and 7 units off means 20 by 14.
        Vector3 size = (room.Center() - room.transform()->position()) * 2.0f;
        for (Vector3 way : {Vector3(1, 0, 1), Vector3(1, 0, -1), Vector3(-1, 0, 1), Vector3(-1, 0, -1)}) {
            // The direction points inwards, so going half the size against it leads to the
            // outermost corner.
            Vector3 place = room.Center() - way * size / 2.0f;
            // Comes in from the corner in small steps until a ball of the hero's width touches
            // nothing. That is the furthest spot into the corner where he could stand.
            while (!platform::physics::OverlapAll({.center = place + platform::Up, .radius = Slim}).empty())
                place += way * Step;
            hero->transform()->SetPosition(place);
            // Each leap begins at the same place, not where the last one ended.
            brute.transform()->SetPosition(places[0]);
            brute.CheckTarget();
            // Entered and left at once, with no frame between, so his position afterwards is where
            // the leap takes him.
            skill->OnEnter();
            skill->OnExit();
            // Landing within the range of the damage is enough, as he may be too wide to reach the
            // very corner.
            EXPECT_LT(platform::Distance(brute.transform()->position(), place), leap->FlyFallParam.takeDamageRange)
                << "from the corner " << -way.x << ", " << -way.z;
        }
        GameContext::hero = nullptr; // he is no more than a place, and new rooms would want to lead him
    });
}

} // namespace
} // namespace Tessar
