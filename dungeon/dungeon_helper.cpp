#include "dungeon/dungeon_helper.h"

#include <set>

#include "app/data/data_loader.h"
#include "app/data/room_tables.h"
#include "city/city_vo.h"
#include "foundation/debugger.h"
#include "foundation/random_mananger.h"

namespace Tessar {

std::vector<Model::LayerStyleVo> RoomHelper::GenLayerStyles(const std::vector<int>& logicStyleIds) {
    constexpr int LayerLoop = 3; // layers that share one look
    std::vector<Model::LayerStyleVo> styles;
    std::set<std::pair<int, int>> used;
    for (int id : logicStyleIds) {
        Model::LayerStyleVo style{.logicStyleId = id};
        auto row = DataLoader::Instance().GetRoomStyle(id);
        if (row) style.greatStyle = row->greatStyle;
        else utils::Debugger::LogError("there is no room style {0}", id);

        size_t first = styles.size() - styles.size() % LayerLoop;
        if (first != styles.size()) {
            style.smallStyle = styles[first].smallStyle;
        } else if (row && !row->smallStyles.empty()) {
            auto fresh = row->smallStyles;
            std::erase_if(fresh, [&](int small) { return used.contains({row->greatStyle, small}); });
            style.smallStyle = RandomMananger::Instance().Select(fresh.empty() ? row->smallStyles : fresh);
            used.emplace(row->greatStyle, style.smallStyle);
        }
        styles.push_back(style);
    }
    return styles;
}

std::shared_ptr<Model::DungeonVo> DungeonHelper::CreateDungeonVo(std::vector<Model::LayerStyleVo> styles, int difficulty,
                                                                 Proto::DungeonTypePo type, std::vector<int> affixIds,
                                                                 int playMode) {
    auto dungeon = std::make_shared<Model::DungeonVo>();
    dungeon->type = type;
    dungeon->difficulty = difficulty;
    dungeon->playMode = playMode;
    dungeon->affixIds = std::move(affixIds);
    dungeon->layerStyles = std::move(styles);
    return dungeon;
}

Model::LayerStyleVo DungeonHelper::GenCopyStyle(int smallStyle, const OpenCity::CopyVo& copyConfig) {
    Model::LayerStyleVo style{.logicStyleId = copyConfig.roomStyleId, .smallStyle = smallStyle};
    if (auto row = DataLoader::Instance().GetRoomStyle(copyConfig.roomStyleId)) style.greatStyle = row->greatStyle;
    else utils::Debugger::LogError("there is no room style {0}", copyConfig.roomStyleId);
    return style;
}

} // namespace Tessar
