/*
 * Makes the records from which runs are played, and tells the city when one of its runs is won.
 * CreateTraining and CreateCopy both start from CreateDungeonVo, which leaves curLayer empty, then
 * add the layer and let RoomGenerator fill it. Training draws its looks in GenLayerStyles, while a
 * city copy is given its look by the caller. CompleteDungeon works on the live run instead, and
 * does nothing unless that run belongs to the city.
 */
#include "dungeon/dungeon_helper.h"

#include <set>

#include "app/data/data_loader.h"
#include "app/data/room_tables.h"
#include "app/scene_main.h"
#include "city/city_area_block_manager.h"
#include "city/city_ctrl.h"
#include "city/city_helper.h"
#include "dungeon/dungeon.h"
#include "dungeon/room_generator.h"
#include "foundation/debugger.h"
#include "foundation/game_const.h"
#include "foundation/player_prefs_util.h"
#include "foundation/random_mananger.h"
#include "net/proto/records_generated.h"

namespace Tessar {

// Only a stored 2 means teaching; any other value, such as the 0 that EndTeaching writes, means it
// is off.
bool RoomHelper::IsTeaching() { return PlayerPrefsUtil::GetInt(GamePlayerPrefs::TECH) == 2; }
void RoomHelper::EndTeaching() { PlayerPrefsUtil::SetInt(GamePlayerPrefs::TECH, 0); }

// Gives one style per id in the same order, so a layer's index is also its style's index. An
// unknown id is logged but still gets an entry, or the later layers would move up.
std::vector<Model::LayerStyleVo> RoomHelper::GenLayerStyles(const std::vector<int>& logicStyleIds) {
    std::vector<Model::LayerStyleVo> styles;
    std::set<std::pair<int, int>> used;
    for (int id : logicStyleIds) {
        Model::LayerStyleVo style{.logicStyleId = id};
        auto row = DataLoader::Instance().GetRoomStyle(id);
        if (row) style.greatStyle = row->greatStyle;
        else utils::Debugger::LogError("there is no room style {0}", id);

        // Start of the group of three that the next layer belongs to. With 4 styles made, 4 - 4 %
        // 3 = 3, so the new one copies the look of layer 3; with 3 made, first equals the size and
        // a new look is drawn.
        size_t first = styles.size() - styles.size() % LayerLoop;
        if (first != styles.size()) {
            style.smallStyle = styles[first].smallStyle;
        } else if (row && !row->smallStyles.empty()) {
            auto fresh = row->smallStyles;
            // Looks already drawn for this greatStyle are left out as long as others remain. With
            // looks 1 and 2, the first two groups get one each, and the third draws from both
            // again.
            std::erase_if(fresh, [&](int small) { return used.contains({row->greatStyle, small}); });
            style.smallStyle = RandomMananger::Instance().Select(fresh.empty() ? row->smallStyles : fresh);
            used.emplace(row->greatStyle, style.smallStyle);
        }
        styles.push_back(style);
    }
    return styles;
}

std::shared_ptr<const RoomStructCo> RoomHelper::GetRoomStruct(int greatStyle, int smallStyle) {
    return DataLoader::First(DataLoader::Instance().GetRoomStruct(),
                             [=](auto& row) { return row->greatStyle == greatStyle && row->smallStyle == smallStyle; });
}

int RoomHelper::Pick(const std::vector<int>& ids) { return ids.empty() ? 1 : RandomMananger::Instance().Select(ids); }

std::shared_ptr<Model::DungeonVo> DungeonHelper::CreateDungeonVo(std::vector<Model::LayerStyleVo> styles,
                                                                 int difficulty, Proto::DungeonTypePo type,
                                                                 std::vector<int> affixIds, int playMode) {
    auto dungeon = std::make_shared<Model::DungeonVo>();
    dungeon->type = type;
    dungeon->difficulty = difficulty;
    dungeon->playMode = playMode;
    dungeon->affixIds = std::move(affixIds);
    dungeon->layerStyles = std::move(styles);
    return dungeon;
}

std::shared_ptr<Model::DungeonVo> DungeonHelper::CreateTraining(const std::vector<int>& logicStyleIds, int difficulty,
                                                                int layer) {
    auto run =
        CreateDungeonVo(RoomHelper::GenLayerStyles(logicStyleIds), difficulty, Proto::DungeonTypePo::Train, {}, 0);
    // There is one style per id, so three ids allow layers 0 to 2. An empty list allows none, not
    // even the default 0.
    if (layer < 0 || layer >= static_cast<int>(run->layerStyles.size())) {
        utils::Debugger::LogError("the training has no layer {0}", layer + 1);
        return nullptr;
    }
    // FillLayer is given only the run, so the layer and its index must be in it beforehand.
    run->curLayer = std::make_shared<Model::LayerVo>();
    run->curLayer->index = layer;
    RoomGenerator::Instance().FillLayer(run);
    return run;
}

std::shared_ptr<Model::DungeonVo> DungeonHelper::CreateCopy(int smallStyle, const OpenCity::CopyVo& copyConfig,
                                                            int difficulty, std::vector<int> affixIds) {
    auto style = GenCopyStyle(smallStyle, copyConfig);
    auto run =
        CreateDungeonVo({style}, difficulty, Proto::DungeonTypePo::City, std::move(affixIds), copyConfig.playMode);
    run->curLayer = std::make_shared<Model::LayerVo>();
    // Not an index into layerStyles, which has a single entry here; Dungeon reads style 0 for city
    // runs.
    run->curLayer->index = copyConfig.layer;
    auto& generator = RoomGenerator::Instance();
    // The generator is one shared instance and these calls form a sequence: Init names the run and
    // style, the calls after it aren't given them again, and ClearAll ends the work on this run.
    generator.Init(run, style);
    // Difficulty 0 gets rooms made as for 1, while the record keeps the 0.
    generator.CreateCopyRoomDatas(copyConfig, std::max(difficulty, 1));
    generator.FixRoomDatasByAffix();
    generator.MapAllRooms();
    generator.ClearAll();
    return run;
}

Model::LayerStyleVo DungeonHelper::GenCopyStyle(int smallStyle, const OpenCity::CopyVo& copyConfig) {
    Model::LayerStyleVo style{.logicStyleId = copyConfig.roomStyleId, .smallStyle = smallStyle};
    if (auto row = DataLoader::Instance().GetRoomStyle(copyConfig.roomStyleId)) style.greatStyle = row->greatStyle;
    else utils::Debugger::LogError("there is no room style {0}", copyConfig.roomStyleId);
    return style;
}

void DungeonHelper::CompleteDungeon() {
    auto& dungeon = SceneMain::Instance().Dungeon;
    auto city = OpenCity::CityAreaBlockManager::CurrentCity();
    if (!dungeon || !dungeon->IsInCity() || !city) return;
    auto& area = city->AreaBlocks.front();
    // The cell is looked up by the point where the run was started, in the first area block alone.
    // Cells of another type than Copy are left as they are.
    auto* cell = area.gridVos->Find(dungeon->Data->gridPt);
    if (!cell || cell->type != SpAreaType::Copy) return;

    cell->copy.complete = true;
    if (cell->copy.id == GameConst::CityCopyBossId) {
        // Raised before the display is called, so that the new value is already in place.
        ++city->Progress;
        OpenCity::CityHelper::ShowWorldProgress(true);
    }
    OpenCity::CityCtrl::Instance().TosCompleteGrid(area.id, {dungeon->Data->gridPt});
}

} // namespace Tessar
