// Crates, props and the map, with the game's own content.

#include "dungeon/crate.h"

#include "app/resource_manager.h"
#include "app/scene_main.h"
#include "city/city_area_block_manager.h"
#include "dungeon/decorate.h"
#include "dungeon/drop_manager.h"
#include "dungeon/dungeon.h"
#include "dungeon/room_ctrl.h"
#include "dungeon/room_manager.h"
#include "foundation/player_prefs_util.h"
#include "guide/guide_manager.h"
#include "net/proto/records_generated.h"
#include "platform/physics/collider.h"
#include "platform/ui/cell_list.h"
#include "platform/ui/image.h"
#include "platform/ui/text.h"
#include "services/item_vo.h"
#include "services/package_mgr.h"
#include "tests/support/in_the_hall.h"
#include "tests/support/item.h"
#include "ui/key_view.h"
#include "ui/mini_map.h"
#include "ui/mini_map_cell.h"
#include "ui/ui.h"
#include "ui/ui_copy.h"
#include "ui/ui_dialog.h"

namespace Tessar {
namespace {

using platform::Ref;
using platform::Vector3;

struct LootTest : InTheHall {
    // Positions are relative to the hero, since what matters to these tests is the distance from
    // him.
    Ref<platform::SceneObject> Place(const char* path, Vector3 aside) {
        auto object = ResourceManager::Instance().Instantiate(path);
        object->transform()->SetPosition(hero->transform()->position() + aside);
        return object;
    }
    // A dungeon with nothing but a kind: no layer and no rooms. That is enough for a crate that is
    // placed by hand.
    void BeginTraining() {
        GameContext::curScene = SceneType::Copy;
        auto& run = SceneMain::Instance().Dungeon = platform::Make<Dungeon>();
        run->Data = std::make_shared<Model::DungeonVo>();
        run->Data->type = Proto::DungeonTypePo::Train;
    }
    // The number of coins lying or flying about, not what they are worth.
    static size_t Coins() { return DropManager::Instance().flyItemMap[static_cast<size_t>(FlyItemType::Gold)].size(); }
};

TEST_F(LootTest, ACrateOpensForTheHeroAndPaysOnce) {
    BeginTraining();
    // 5.1 is just out of reach and 4.9 below is just within it, so the two together pin the
    // opening distance between these values.
    auto crate = Place("Prefabs/scenes/Interactive/Crate.prefab", {5.1f, 0, 0})->AddComponent<Crate>();
    crate->Init();
    crate->ResetCrate(CrateType::SUPPLY);
    Seconds(0.5f);
    EXPECT_FALSE(crate->hasOpened);
    crate->transform()->SetPosition(hero->transform()->position() + Vector3(4.9f, 0, 0));
    Seconds(0.1f);
    EXPECT_TRUE(crate->hasOpened);
    // Opening and paying are separate steps: after 0.1 seconds the crate counts as opened, but the
    // coins come only during the next half second.
    EXPECT_EQ(Coins(), 0u) << "the lid is still down";
    Seconds(0.5f);
    EXPECT_GT(Coins(), 0u);
    EXPECT_FALSE(crate->_effect->activeSelf());
    // The hero still stands beside the crate for another second, and the number of coins must not
    // grow.
    size_t coins = Coins();
    Seconds(1);
    EXPECT_EQ(Coins(), coins);
}

TEST_F(LootTest, CratesBelowTheCityArentEmpty) {
    GameContext::curScene = SceneType::Copy;
    auto& city = OpenCity::CityAreaBlockManager::Instance();
    city.Init(Game::Instance().config.openCityConfig, 1);
    city.Data->AreaBlocks.emplace_back();
    auto& run = SceneMain::Instance().Dungeon = platform::Make<Dungeon>();
    run->Data = std::make_shared<Model::DungeonVo>();
    run->Data->type = Proto::DungeonTypePo::City;
    // Only a supply crate pays in coins; the other three kinds leave objects instead. Both checks
    // below compare with the same condition, so each kind must give one and not the other.
    for (auto kind : {CrateType::SUPPLY, CrateType::DRUG, CrateType::CHALLENGE, CrateType::SpecifyDrop}) {
        SCOPED_TRACE(static_cast<int>(kind));
        auto& drops = DropManager::Instance();
        // The drops are shared, so what the previous kind left would otherwise be counted for this
        // one.
        drops.ClearAll();
        auto crate = Place("Prefabs/scenes/Interactive/Crate.prefab", {20, 0, 0})->AddComponent<Crate>();
        crate->Init();
        crate->ResetCrate(kind);
        crate->DropId = 11;
        // Opened by hand, since at 20 units from the hero it wouldn't open by itself.
        crate->OpenCrate();
        Seconds(0.5f);
        EXPECT_EQ(Coins() > 0, kind == CrateType::SUPPLY);
        EXPECT_EQ(drops.dropObjects.empty(), kind == CrateType::SUPPLY);
    }
}

// The first three fell before he had been told of the first thing.
TEST_F(LootTest, ALessonThatWasMissedComesWithTheNextEnemy) {
    Game::Instance().config.needGuide = true;
    PlayerPrefsUtil::SetInt(GamePlayerPrefs::GUIDESCENE, 0);
    auto& guide = GuideManager::Instance();
    // The guide still waits at the first pick-up while the battle is already at a later step. That
    // is the gap in which the lesson would be lost.
    guide.SetGuideState(GuideStep::PickUpHp);
    guide.CurBattleGuid = GuideStep::DefendEenmy2;
    auto enemy = AddEnemy(hero->transform()->position() + Vector3(20, 0, 0));
    // Works out the drop directly, so the enemy needn't be fought.
    enemy->CalcDrop(enemy->transform()->position());
    Seconds(1);
    auto& there = DropManager::Instance().dropObjects;
    // Exactly one thing may fall, and it must be the guide's weapon rather than a chance drop. The
    // assertion also guards the access to the first element.
    ASSERT_EQ(there.size(), 1u);
    EXPECT_EQ(there[0]->itemData->itemId, GameConst::GuideDefaultWeaponId);
}

TEST_F(LootTest, APropBreaksOnceAndIsGone) {
    std::vector<Ref<Decorate>> props;
    for (float x : {2.0f, 3.5f})
        props.push_back(Place("Prefabs/Decorate/Crate.prefab", {x, 0, 3})->GetComponent<Decorate>());
    // A hit before `init` is set has no effect, so the prop is still there and can be broken
    // properly later on.
    props[0]->BreakDecorate(5); // before it is set up
    EXPECT_TRUE(props[0]->gameObject()->activeSelf());
    Seconds(0.1f);
    ASSERT_TRUE(props[0]->init);
    for (auto& prop : props) {
        prop->BreakDecorate(Vector3(0));
        EXPECT_LE(prop->curHp, 0) << "nothing hits it any more";
        // The collider goes off at once, although the object itself stays active a little longer.
        EXPECT_FALSE(prop->gameObject()->GetComponent<platform::Collider>()->Enabled());
    }
    // Looks the pieces up by prop. Both props break in the same moment, and only the first is
    // allowed to show them.
    auto pieces = [&](int i) { return props[i]->transform()->Find("PiecesWood")->gameObject()->activeSelf(); };
    EXPECT_TRUE(pieces(0));
    EXPECT_FALSE(pieces(1)) << "not so many at once";
    // The prop without pieces has nothing left to show and is gone within 0.3 seconds. The other
    // stays until its pieces are done, at most a second later.
    Seconds(0.3f);
    EXPECT_TRUE(props[0]->gameObject()->activeSelf());
    EXPECT_FALSE(props[1]->gameObject()->activeSelf());
    Seconds(1);
    EXPECT_FALSE(props[0]->gameObject()->activeSelf());
}

TEST_F(LootTest, TheMapShowsWhatThePlayerKnows) {
    MapLayer layer;
    struct {
        RoomStyle style;
        RoomState state;
        Point pt;
        int sizeX, sizeY;
    } rooms[] = {{RoomStyle::Start, RoomState::Entered, {0, 0}, 1, 1},
                 {RoomStyle::Battle, RoomState::Entered, {1, 0}, 1, 2},
                 {RoomStyle::Battle, RoomState::Current, {2, 0}, 2, 2},
                 {RoomStyle::Event, RoomState::Visible, {4, 0}, 2, 1},
                 {RoomStyle::End, RoomState::Invisible, {6, 0}, 1, 1}};
    for (auto& each : rooms) {
        auto room = platform::Make<Room>(each.style);
        // Taken before the room is added, so it equals the room's place in the list and `cell(i)`
        // below belongs to `rooms[i]`.
        room->Index = static_cast<int>(layer.RoomList.size());
        room->RoomState = each.state;
        room->pt = each.pt;
        room->SizeX = each.sizeX;
        room->SizeY = each.sizeY;
        layer.RoomList.push_back(std::move(room));
    }
    auto map = UI::Open<MiniMap>();
    ASSERT_TRUE(map);
    map->InitMimiMap(layer, 2);
    map->UpdateMiniMap();
    // Asks the list anew each time, so it still fits after the city map has refilled the cells.
    auto cell = [&](int i) { return map->_cells->At<MiniMapCell>(i); };
    EXPECT_EQ(cell(2)->_cellIcon->sprite, map->_iconPlayer);
    // A map cell is 50 wide. The room begins at (2, 0) and is 2 by 2, so its middle is at (2 + 1,
    // 0 + 1) * 50 = (150, 50).
    EXPECT_EQ(cell(2)->rectTransform()->anchoredPosition, platform::Vector2(150, 50));
    // The list is moved by the opposite of the current room's position. As it is scaled too, the
    // shift has to be multiplied by that scale.
    float zoom = map->_cells->transform()->localScale().x;
    EXPECT_EQ(map->_cells->rectTransform()->anchoredPosition, platform::Vector2(-150, -50) * zoom)
        << "he is in the middle";
    EXPECT_FALSE(cell(0)->_cellIcon->gameObject()->activeSelf());
    EXPECT_EQ(cell(1)->_cellIcon->sprite, map->_iconSupply);
    // The room is 1 wide and 2 high, but its picture keeps the lying size of 100 by 50 and is
    // turned by 90 degrees instead.
    EXPECT_EQ(cell(1)->rectTransform()->sizeDelta, platform::Vector2(100, 50));
    EXPECT_FLOAT_EQ(cell(1)->transform()->localEulerAngles().z, 90) << "it stands upright";
    EXPECT_EQ(cell(3)->_cellIcon->sprite, map->_iconEvent);
    // A room that is seen but not yet entered is drawn at 0.8, one that is still unknown at 0.
    // Changing the state shows only after the next update, as the last room demonstrates.
    EXPECT_FLOAT_EQ(cell(3)->_canvasGroup->alpha, 0.8f);
    EXPECT_FLOAT_EQ(cell(4)->_canvasGroup->alpha, 0);
    layer.RoomList[4]->RoomState = RoomState::Visible;
    map->UpdateMiniMap();
    EXPECT_FLOAT_EQ(cell(4)->_canvasGroup->alpha, 0.8f);

    // The city takes the same cells.
    OpenCity::CityVo city;
    city.BuildCellSize = 1;
    auto& block = city.AreaBlocks.emplace_back();
    // Sets both marks of victory alike, and lets every grid face down, which is the direction the
    // arrow's offset of (0, -16) belongs to.
    auto add = [&](int x, int y, SpAreaType type, int copyId, bool won) {
        OpenCity::GridVo grid;
        grid.pt = {x, y};
        grid.type = type;
        grid.dir = Direction::Down;
        grid.copy.id = copyId;
        grid.battleComplete = grid.copy.complete = won;
        block.gridVos->Set(grid.pt, grid);
    };
    add(0, 0, SpAreaType::SpBuild, 0, false);
    add(1, 0, SpAreaType::Road, 0, true);
    add(2, 0, SpAreaType::Copy, 11, false);
    add(2, 1, SpAreaType::Copy, 11, true);
    map->UpdateCityMap(city);
    // Four grids give two cells. The two grids of copy 11 differ in place and in whether they were
    // won.
    ASSERT_EQ(map->_cells->Count(), 2);
    EXPECT_FLOAT_EQ(cell(0)->_image->color.a, 0.7f);
    EXPECT_FALSE(cell(0)->_cellIcon->gameObject()->activeSelf());
    EXPECT_FALSE(cell(1)->_image->Enabled());
    EXPECT_TRUE(cell(1)->_bossEffect->gameObject()->activeSelf());
    EXPECT_EQ(cell(1)->_arrowIcon->rectTransform()->anchoredPosition, platform::Vector2(0, -16));
}

TEST_F(LootTest, WithoutAKeyThereIsNothingToChoose) {
    // Panel and slot are put together without their prefabs, so the link to the parent and the
    // index must be set by hand.
    auto panel = platform::SceneObject::Create("UICopy", UI::root)->AddComponent<UICopy>();
    auto slot = platform::SceneObject::Create("Slot", panel->transform())->AddComponent<KeyView>();
    slot->index = 1;
    slot->parentView = panel;
    slot->OnClick();
    // The text says that there is no key in the backpack. The choice stays at -1, which stands for
    // none.
    EXPECT_EQ(UI::Panel<UIDialog>()->tipText->text, "背包中没有钥匙");
    EXPECT_EQ(panel->clickKeyIndex, -1);

    PackageMgr::Instance().playerPackageItems[0] = MakeItem(5001);
    slot->OnClick();
    // What is remembered is the slot's own index, 1, and not the key's place in the package, which
    // is 0.
    EXPECT_EQ(panel->clickKeyIndex, 1);
}

} // namespace
} // namespace Tessar
