// The hero walks through a city that stands around him.

#include <gmock/gmock.h>

#include "app/camera_controller.h"
#include "app/players/human_player.h"
#include "app/scene_main.h"
#include "city/city_ctrl.h"
#include "city/city_helper.h"
#include "city/safe_house.h"
#include "dungeon/drop_manager.h"
#include "dungeon/dungeon.h"
#include "dungeon/dungeon_helper.h"
#include "foundation/follow_target.h"
#include "guide/boss_scene.h"
#include "hall/hub_triggers.h"
#include "net/proto/city_generated.h"
#include "platform/cameras/virtual_camera.h"
#include "platform/render/render.h"
#include "platform/render/renderer.h"
#include "platform/render/world_text.h"
#include "platform/ui/cell_list.h"
#include "platform/ui/image.h"
#include "tests/city/in_the_city.h"
#include "tests/support/message.h"
#include "ui/mini_map.h"
#include "ui/mini_map_cell.h"
#include "ui/ui.h"
#include "ui/ui_dialog.h"
#include "ui/ui_main.h"
#include "ui/ui_main_func.h"
#include "units/carrier_ctrl.h"
#include "units/walk.h"

namespace Tessar::OpenCity {
namespace {

using CitySceneTest = InTheCity;

// Reads the flag of the progress display itself, so the main panel has to exist but the answer
// doesn't depend on whether that panel is shown.
bool ShowsProgress() { return UI::Panel<UIMain>()->_worldProgressGo->activeSelf(); }

TEST_F(CitySceneTest, TheHeroKnowsHisCellAndItsNeighbours) {
    auto start = city().curCityGrid;
    ASSERT_TRUE(start);
    EXPECT_EQ(start->pt, (Pt{4, 4}));
    EXPECT_FALSE(city().lastCityGrid);
    EXPECT_TRUE(hero->UnitModel->activeSelf());

    auto next = city().GetCityGrid(First(), {3, 4});
    ASSERT_TRUE(next);
    // 6.4 units to the side of the centre that faces {4, 4}: a cell counts as entered near its
    // edge already.
    Put(next->transform()->position() + platform::Vector3(6.4f, 0, 0));
    EXPECT_EQ(city().curCityGrid, next);
    EXPECT_EQ(city().lastCityGrid, start);
    EXPECT_EQ(city().preCityGrid, start->pt);
    EXPECT_FALSE(city().EnterCityGrid(First(), next->pt)) << "he is there already";
    // Compares in both directions: a near cell left inactive fails, and so does a distant one left
    // active.
    for (auto& [pt, grid] : *city().AreaBlockEntityMap.Find(First())) {
        bool isNear = std::ranges::find(next->nearGrids, platform::Ref(grid.get())) != next->nearGrids.end();
        EXPECT_EQ(grid->IsActive, isNear) << pt.ToString();
    }
    EXPECT_EQ(GameContext::NavPlane->transform()->position(), next->transform()->position());
}

TEST_F(CitySceneTest, NoPictureIsLeftToDrawOnTheWay) {
    platform::render::SetActive(true);
    TransitionHelper::ToNewCity(3);
    Arrive();
    std::vector<std::string> late;
    // Installed after the arrival, so it records just the files that are asked for later. It finds
    // nothing itself.
    platform::assets::SetFinder([&](const std::string& path) -> std::optional<std::string> {
        late.push_back(path);
        return {};
    });
    // Touches the materials of both blocks, hidden renderers included, so that a picture not
    // loaded yet would be requested here and end up in the list.
    for (auto& block : {city().GetAreaBlockEntity(0), city().GetAreaBlockEntity(1)})
        for (auto& renderer : block->gameObject()->GetComponentsInChildren<platform::Renderer>(true))
            for (auto& material : renderer->materials)
                if (material) material->Look();
    EXPECT_THAT(late, testing::IsEmpty());
}

TEST_F(CitySceneTest, TheWayIntoTheNextBlockCountsOnce) {
    auto trigger = city().GetAreaBlockEntity(0)->exitTrigger;
    // Copied, because the block with this trigger is generated anew in the loop.
    auto place = trigger->transform()->position();
    for (int times = 0; times < 2; ++times) {
        Put(place);
        EXPECT_EQ(city().Data->HeroIndex, 1);
        EXPECT_LT(platform::Distance(city().Data->position, place), 1);
        // He has to step away before he can enter the trigger a second time. The index must still
        // be 1 then, not 2.
        Put({0, 0, 0});
        city().GenInitialAreaBlockEntity(); // which arms it again
    }
}

TEST_F(CitySceneTest, AHouseSinksOnceTheHeroIsBesideOrNorthOfIt) {
    // Looks for a house that faces Down and has an entrance, but not the one for bosses, since the
    // parts checked below belong to such a house.
    auto house = Find([](auto& grid) {
        auto& vo = *grid.areaBlock.gridVos->Find(grid.pt);
        return vo.dir == Direction::Down && vo.copy.id > 0 && !grid.transform()->Find("BossCopyEnter");
    });
    ASSERT_TRUE(house);
    auto shows = [&](const char* part) { return house->transform()->Find(part)->gameObject()->activeSelf(); };
    // Offsets from the house's centre along z: in front of it the house is whole, beside and
    // behind it is low. The last case repeats the first to show that it rises again.
    for (auto [z, whole] : {std::pair{-10.5f, true}, {0.0f, false}, {11.0f, false}, {-10.5f, true}}) {
        SCOPED_TRACE(z);
        Put(house->transform()->position() + platform::Vector3(0, 0, z));
        Seconds(0.3f);
        // Exactly one of the two shapes may be visible, and the parts of the entrance change along
        // with them.
        EXPECT_TRUE(shows("Whole") == whole && shows("Low") != whole);
        EXPECT_TRUE(shows("PortalPoint/Open") == whole && shows("PortalPoint/Sill") != whole) << "the way stays marked";
    }

    // At this offset the house was low in the loop above. The hero stays here from now on, so
    // whatever changes next comes from the camera.
    Put(house->transform()->position());
    auto cutscene = platform::SceneObject::Create("cutscene")->AddComponent<platform::VirtualCamera>();
    // Outranks the hero's camera until it is destroyed, after which the house must sink again.
    cutscene->priority = 100;
    cutscene->transform()->SetPosition(house->transform()->position() + platform::Vector3(0, 2, -30));
    Seconds(1.5f);
    EXPECT_TRUE(shows("Whole") && !shows("Low")) << "it looks along the street";
    cutscene->gameObject()->Destroy();
    Seconds(1.5f);
    EXPECT_TRUE(!shows("Whole") && shows("Low"));
}

TEST_F(CitySceneTest, OfHousesThatLookElsewhereOneSeesTheRoomsAndNoRoof) {
    auto house = Find([](auto& grid) {
        // The cell to the south must exist and be neither wide, a road nor an SPBuildEx. The
        // pointer is tested first, as a house at the edge has no such neighbour.
        auto* south = grid.areaBlock.gridVos->Find(grid.pt - Pt{0, 1});
        return grid.areaBlock.gridVos->Find(grid.pt)->dir == Direction::Right && south && south->width < 2 &&
               south->type != SpAreaType::Road && south->type != SpAreaType::SPBuildEx;
    });
    ASSERT_TRUE(house);
    // South of the house, the side from which a house facing Down is seen whole. This one must
    // still hide its Whole part.
    Put(house->transform()->position() - platform::Vector3(0, 0, 20));
    Seconds(0.3f);
    EXPECT_FALSE(house->transform()->Find("Whole")->gameObject()->activeSelf());
}

TEST_F(CitySceneTest, TheMapShowsTheBlockThatTheHeroIsIn) {
    auto& second = city().Data->AreaBlocks[1];
    Pt middle{4, 4};
    auto cells = [] { return UI::Panel<MiniMap>()->_cells->Count(); };
    // Counts the cells the map would draw, by the map's own rule, so the expected number follows
    // that rule when it changes.
    auto roads = [](const AreaBlockVo& block) {
        return static_cast<int>(std::ranges::count_if(
            *block.gridVos, [](auto& entry) { return MiniMapCell::CheckGridCanShow(entry.second); }));
    };
    // If both blocks had equally many roads, the count at the end couldn't tell which of them is
    // shown.
    ASSERT_NE(roads(First()), roads(second));
    Put(city().CellCenter(second, middle));
    city().GenInitialAreaBlockEntity(); // as after a dungeon there
    EXPECT_EQ(city().curCityGrid->areaBlock, second);
    EXPECT_EQ(cells(), roads(second));
}

TEST_F(CitySceneTest, OnlyTheFirstBlockPromisesBossesBelowIt) {
    auto& second = city().Data->AreaBlocks[1];
    auto walkTo = [&](const AreaBlockVo& block) { // onto its middle cell, from the side where a street leads there
        // Tries the four edges in turn and stops moving him once he is in the block, as the
        // remaining ones are skipped. The assertion after it leaves just this lambda, not the
        // whole test.
        for (auto edge : {platform::Vector3(6.4f, 0, 0), {-6.4f, 0, 0}, {0, 0, 6.4f}, {0, 0, -6.4f}})
            if (city().curCityGrid->areaBlock != block) Put(city().CellCenter(block, {4, 4}) + edge);
        ASSERT_TRUE(city().curCityGrid->areaBlock == block);
    };
    auto lifts = [](const AreaBlockVo& block) {
        return std::ranges::count_if(*block.gridVos, [](auto& entry) { return entry.second.copy.id == 11; });
    };
    auto marked = [] { // by an arrow, as only lifts are
        int count = 0;
        auto& cells = *UI::Panel<MiniMap>()->_cells;
        for (int i = 0; i < cells.Count(); ++i)
            count += cells.At<MiniMapCell>(i)->_arrowIcon->gameObject()->activeSelf();
        return count;
    };
    // Both blocks need lifts: without any in the second, finding no marks there would prove
    // nothing.
    ASSERT_GT(lifts(First()), 0);
    ASSERT_GT(lifts(second), 0);
    // The second round checks that coming back to the first block restores the progress and the
    // arrows.
    for (int times = 0; times < 2; ++times) {
        EXPECT_TRUE(ShowsProgress());
        EXPECT_EQ(marked(), lifts(First()));
        walkTo(second);
        EXPECT_FALSE(ShowsProgress());
        EXPECT_EQ(marked(), 0);
        CityHelper::ShowWorldProgress(true); // a boss of this block is beaten, or an answer is late
        EXPECT_FALSE(ShowsProgress());
        EXPECT_EQ(marked(), 0);
        walkTo(First());
    }

    walkTo(second);
    // Asks first and moves the hero when the dialog is confirmed. He lands in the first block
    // without crossing its border, and the progress must follow all the same.
    UI::Open<UIMainFunc>()->ResetPlayerPos();
    UI::Panel<UIDialog>()->OnOK();
    EXPECT_TRUE(ShowsProgress()) << "he is back without having walked";

    walkTo(second);
    TransitionHelper::ToHall();
    LoadInto("home");
    // Changed while he is in the hall, so that the return to the city starts in the second block.
    city().Data->position = city().CellCenter(second, {4, 4});
    TransitionHelper::ToCity();
    Arrive();
    EXPECT_FALSE(ShowsProgress()) << "he came back there";
}

TEST_F(CitySceneTest, NothingCoversTheHeroOnTheMap) {
    auto& cells = *UI::Panel<MiniMap>()->_cells;
    EXPECT_TRUE(cells.At<MiniMapCell>(cells.Count() - 1)->_isCurrent) << "the last one lies on top";
}

TEST_F(CitySceneTest, WhoIsStuckOrBelowTheGroundIsPutBackWhereHeCanWalk) {
    UI::Open(UI::MainFunc);
    // The panel is kept and used after it has been closed; its button must be offered before that.
    auto menu = UI::Panel<UIMainFunc>();
    ASSERT_TRUE(menu->_resetPlayerPosBtn->activeSelf());
    UI::Close(UI::MainFunc);
    // One place lies 40 units below the ground, the other 70 units to the side.
    for (auto place : {platform::Vector3(3, -40, 9), platform::Vector3(-70, 0, 22)}) {
        hero->transform()->SetPosition(place);
        menu->ResetPlayerPos();
        UI::Panel<UIDialog>()->OnOK();
        auto at = hero->transform()->position();
        EXPECT_LT(platform::Length(at), 3);
        // Being near the centre isn't enough: more than 50 places must be within reach, or he
        // would be stuck again.
        EXPECT_GT(Walk::From(at, 5).places.size(), 50u);
    }
}

TEST_F(CitySceneTest, TheWayToTheCentreIsOfferedInTheCityAloneAndInNoFight) {
    // Opens the menu anew for each question, so the answer reflects the present situation rather
    // than an earlier one.
    auto isOffered = [] {
        bool shown = UI::Open<UIMainFunc>()->_resetPlayerPosBtn->activeSelf();
        UI::Close(UI::MainFunc);
        return shown;
    };
    EXPECT_TRUE(isOffered());
    Carrier::CarrierCtrl::Instance().EquipCarrier(1001, -1);
    EXPECT_TRUE(isOffered()) << "a tank gets stuck, too";
    Fight(First().BattleVos->front()->pt);
    ASSERT_TRUE(city().BattleCtrl.CurBattleArea);
    EXPECT_FALSE(isOffered());

    TransitionHelper::ToGuideScene(nullptr);
    ASSERT_TRUE(FramesUntil(20, [] { return GameContext::curScene == SceneType::Guide; }));
    EXPECT_FALSE(isOffered());
    TransitionHelper::ToCity();
    Arrive();

    // The question is asked in the city but answered in the hall, where a yes must not move him by
    // even the smallest distance.
    UI::Open<UIMainFunc>()->ResetPlayerPos();
    TransitionHelper::ToHall(); // the question stays
    LoadInto("home");
    EXPECT_FALSE(isOffered());
    platform::Vector3 place(4, 0, -5);
    hero->transform()->SetPosition(place);
    ASSERT_TRUE(UI::IsOpened(UI::Dialog));
    UI::Panel<UIDialog>()->OnOK();
    EXPECT_EQ(hero->transform()->position(), place) << "he has answered too late";
}

TEST_F(CitySceneTest, EntrancesAreThereAsLongAsSomethingWaitsBehindThem) {
    int entrances = 0;
    // Adds 1 for each cell whose copy has an id above 0, which is the number of entrances that
    // must stand in the block.
    for (auto& [pt, vo] : *First().gridVos) entrances += vo.copy.id > 0;
    auto count = [&] {
        return static_cast<int>(
            city().GetAreaBlockEntity(0)->gameObject()->template GetComponentsInChildren<EnterCityCopy>().size());
    };
    EXPECT_GT(entrances, 2);
    EXPECT_EQ(count(), entrances);
    for (auto& [pt, vo] : *First().gridVos)
        if (vo.copy.id > 0) First().gridVos->Find(pt)->copy.complete = true;
    // Builds the block again from the changed entries; with every copy complete, no entrance is
    // left.
    city().GenInitialAreaBlockEntity();
    EXPECT_EQ(count(), 0);
}

// While its door carries the hero, the camera does nothing of its own.
TEST_F(CitySceneTest, WhoLeavesTheCityInTheDoorOfTheSafeHouseHasHisCameraBack) {
    Put(BeforeTheSafeHouse());
    // The follower on the hero shows that the door is carrying him right now. Leaving earlier or
    // later would miss the case.
    ASSERT_TRUE(FramesUntil(2, [&] { return hero->gameObject()->GetComponent<FollowTarget>() != nullptr; }));
    TransitionHelper::ToCity();
    Arrive();
    EXPECT_FALSE(hero->gameObject()->GetComponent<FollowTarget>());
    // A shake of 0.1 seconds must have run out after 0.2, which shows that the camera is working
    // by itself again.
    GameContext::cameraCtrl->ShakeCamera(0.1f, 0.1f);
    Seconds(0.2f);
    EXPECT_EQ(GameContext::cameraCtrl->shakeTime, 0) << "the picture shakes for ever";
}

TEST_F(CitySceneTest, TheSafeHouseTakesTheHeroInAndLetsHimOut) {
    // Where he is to stand in the city after he has left the house, as the end of the test checks.
    city().Data->position = {0, 0, 3};
    auto surroundings = [] { return platform::scenes::Current().surroundings; };
    // A colour of the test's own, so that the comparison inside the house can tell the city's fog
    // from the house's.
    platform::Color smog(0.4f, 0.3f, 0.2f);
    platform::scenes::Current().surroundings.fogColor = smog;
    auto before = BeforeTheSafeHouse();
    Put(before);
    // Leaves before the door reacts; a second later he must still have control.
    Put({0, 0, 0});
    Seconds(1);
    EXPECT_TRUE(hero->EnableInput()) << "he didn't wait";
    // This time he stays. After 0.6 seconds he has lost control, and 2 seconds later he has it
    // back inside, with the city's block gone.
    Put(before);
    Seconds(0.6f);
    EXPECT_FALSE(hero->EnableInput());
    Seconds(2);
    ASSERT_TRUE(SceneMain::Instance().SafeHouse);
    EXPECT_TRUE(hero->EnableInput());
    EXPECT_FALSE(city().GetAreaBlockEntity(0));
    EXPECT_LT(platform::Distance(hero->transform()->position(), {0, 0, 5}), 1);
    EXPECT_FALSE(UI::IsOpened(UI::MINI_MAP));
    EXPECT_NE(surroundings().fogColor, smog) << "the city's air stays outside";
    CityHelper::ShowWorldProgress(true); // as after a late answer of the server
    EXPECT_FALSE(ShowsProgress());

    // He came in close to the spot that leads out, so he is moved away first and then set onto it.
    Put({0, 0, 0});
    Put({0, 0, 5});
    Arrive();
    EXPECT_FALSE(SceneMain::Instance().SafeHouse);
    EXPECT_TRUE(city().curCityGrid);
    EXPECT_TRUE(hero->UnitModel->activeSelf());
    EXPECT_LT(platform::Distance(hero->transform()->position(), {0, 0, 3}), 1);
    EXPECT_TRUE(UI::IsOpened(UI::MINI_MAP));
    EXPECT_TRUE(ShowsProgress());
}

// Whoever waits before the door goes in, but nobody else: he comes out far away.
TEST_F(CitySceneTest, TheWayToTheDoorOfTheSafeHouseLeadsFromItsFrontAlone) {
    constexpr float Inner = 2.2f, Aside = 4.2f; // edge of the way, and where he starts beside it
    for (int id = 1; id <= 5; ++id) {           // each city has its own troughs
        TransitionHelper::ToNewCity(id);
        Arrive();
        auto before = BeforeTheSafeHouse();
        for (auto [side, key] : {std::pair{-1.0f, Hands::KeyD}, {1.0f, Hands::KeyA}})
            for (float fromWall : {0.4f, 0.7f, 1.0f, 2.9f}) {
                constexpr float Wall = 1.7f; // seen from there
                // The distance is counted back from the wall: 0.4 gives a z of 1.3 beyond the
                // waiting place, 2.9 gives 1.2 before it.
                Put(before + platform::Vector3(Aside * side, 0, Wall - fromWall));
                Key(key, true);
                Seconds(0.8f);
                Key(key, false);
                // Multiplying by the side makes one check serve both: from the left, an offset of
                // -4.2 becomes 4.2. It must stay above 2.2, so he may come at most 2 units closer.
                EXPECT_GT((hero->transform()->position().x - before.x) * side, Inner)
                    << "city " << id << ", side " << side << ", " << fromWall << " from the wall";
            }
        // The counterpart: walking straight on from 7 units in front, he must be taken in, which
        // shows by the loss of control.
        Put(before - platform::Vector3(0, 0, 7));
        Key(Hands::KeyW, true);
        EXPECT_TRUE(FramesUntil(5, [&] { return !hero->EnableInput(); })) << "city " << id << " has no way in";
        // Released before the next city, where he would otherwise go on walking.
        Key(Hands::KeyW, false);
    }
}

TEST_F(CitySceneTest, WhoPlaysByHimselfFindsTheDoorOfTheSafeHouse) {
    Put(BeforeTheSafeHouse());
    // Waits for control as well as for the house, because the player can't steer him before that.
    ASSERT_TRUE(FramesUntil(4, [&] { return SceneMain::Instance().SafeHouse && hero->EnableInput(); }));
    HumanPlayer player([this] { Frame(); });
    // The city's first block exists again once he is outside, so its presence ends the play.
    EXPECT_TRUE(player.PlayUntil([&] { return city().GetAreaBlockEntity(0) != nullptr; }, 0.5f));
    EXPECT_EQ(GameContext::curScene, SceneType::City) << "he went home";
}

TEST_F(CitySceneTest, TheFinalBossHasNoMapOfTheCityAroundHim) {
    // Makes sure that the progress was visible before, so that its absence later means something.
    EXPECT_TRUE(ShowsProgress());
    TransitionHelper::ToBossScene(First().finalBossId);
    ASSERT_TRUE(FramesUntil(20, [] { return SceneMain::Instance().BossScene != nullptr; }));
    EXPECT_FALSE(UI::IsOpened(UI::MINI_MAP));
    EXPECT_FALSE(ShowsProgress());
}

TEST_F(CitySceneTest, WhoFallsTogetherWithTheFinalBossHasWonTheCity) {
    // Copied now, since the city is over by the time the difficulty is compared.
    int difficulty = city().Data->Difficulty, id = First().finalBossId;
    TransitionHelper::ToBossScene(id);
    ASSERT_TRUE(FramesUntil(20, [&] { return EnemyManager::Instance().GetEnemyById(id) != nullptr; }));
    auto boss = EnemyManager::Instance().GetEnemyById(id);
    boss->EnterSearchState();
    Strike(*boss, 1'000'000);
    Seconds(0.2f);
    // The boss is struck but the portal hasn't opened, so leaving at this moment tests that the
    // win doesn't depend on it.
    ASSERT_FALSE(SceneMain::Instance().BossScene->PortalPoint->activeSelf()) << "he is still falling";
    TransitionHelper::ToHall();
    EXPECT_FALSE(CityAreaBlockManager::CurrentCity());
    EXPECT_EQ(GameContext::worldDifficulty, difficulty);
}

TEST_F(CitySceneTest, AnEasierCityTakesNothingBack) {
    // Two steps above the city, for example 3 for a city of 1. Finishing that city ends it but
    // must leave the 3 as it is.
    GameContext::worldDifficulty = city().Data->Difficulty + 2;
    city().ExitFinalBoss();
    EXPECT_FALSE(CityAreaBlockManager::CurrentCity());
    EXPECT_EQ(GameContext::worldDifficulty, city().Data->Difficulty + 2);
}

TEST_F(CitySceneTest, TheServerOpensTheWayToTheFinalBoss) {
    Proto::CompleteGridTocT toc;
    toc.areaId = 1;
    toc.progress = 2;
    toc.finalBossPt = std::make_unique<Proto::PtPo>(4, 4);
    CityCtrl::Instance().TocCompleteGrid(Message<Proto::CompleteGridToc>(toc));
    EXPECT_EQ(city().Data->Progress, 2);
    // In the cell's data the final boss is marked by -1, while the entrance built there carries
    // his real id.
    EXPECT_EQ(First().gridVos->Find({4, 4})->bossId, -1);
    // Looks the cell up on each call, because generating the block again replaces what stood
    // there.
    auto way = [&] {
        return city().GetCityGrid(First(), {4, 4})->gameObject()->template GetComponentInChildren<EnterBossMode>();
    };
    ASSERT_TRUE(way());
    EXPECT_EQ(way()->bossId, First().finalBossId);
    city().GenInitialAreaBlockEntity();
    EXPECT_TRUE(way()) << "it stays open";

    // An answer with an error must change nothing: the progress stays at 2 in spite of the 9, and
    // the reason is logged.
    toc.result = Proto::CompleteGridResultPo::NoArea;
    toc.progress = 9;
    CityCtrl::Instance().TocCompleteGrid(Message<Proto::CompleteGridToc>(toc));
    EXPECT_EQ(city().Data->Progress, 2);
    EXPECT_THAT(log.TakeErrors(), testing::ElementsAre(testing::HasSubstr("完成单元格同步失败：NoArea")));
}

// Behind some doors nobody fights: there is a crate, a shop, or nothing.
TEST_F(CitySceneTest, DungeonsMayHoldACrateOrAShop) {
    constexpr int Crate = 6, Shop = 7, Empty = 9; // rows
    for (int kind : {Crate, Shop, Empty}) {
        SCOPED_TRACE(kind);
        CopyVo copy;
        copy.id = kind;
        copy.roomStyleId = 2;
        TransitionHelper::ToNewBattle(DungeonHelper::CreateCopy(1, copy, 1, {}));
        LoadInto("game");
        ASSERT_TRUE(StandsFreeIn(SceneType::Copy));
        auto& dungeon = *SceneMain::Instance().Dungeon;
        auto room = dungeon.CurrentLayer->GetRoom(1);
        // Entered by a direct call, without walking through the dungeon.
        dungeon.EnterRoom(room);
        hero->transform()->SetPosition(room->Center() + platform::Vector3(4, 0, 0)); // it opens from afar
        // Something must drop within 3 seconds for the crate; for the other two kinds the full
        // time passes without a drop.
        EXPECT_EQ(FramesUntil(3, [] { return !DropManager::Instance().dropObjects.empty(); }), kind == Crate);
        if (kind == Shop) {
            auto price = room->ElementGo->transform()->Find("shelves/table_1/Price");
            EXPECT_FALSE(price->gameObject()->GetComponent<platform::WorldText>()->text.empty());
        }
        // The room behind the aisle is the end already, so this kind of dungeon has nothing in
        // between.
        EXPECT_EQ(room->PostAisle->postRoom->RoomStyle, RoomStyle::End);
    }
}

} // namespace
} // namespace Tessar::OpenCity
