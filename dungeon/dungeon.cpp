#include "dungeon/dungeon.h"

#include "app/scene_main.h"
#include "combat/effects/affix_helper.h"
#include "dungeon/room_manager.h"
#include "foundation/debugger.h"
#include "services/dungeon_vo.h"

namespace Tessar {

Dungeon::Dungeon() : CurrentLayer(platform::Make<MapLayer>()) {}

void Dungeon::Init(std::shared_ptr<Model::DungeonVo> dungeonVo) {
    Data = std::move(dungeonVo);
    affixConfigs.clear();
    if (!Data) return;
    for (int id : Data->affixIds)
        if (auto config = Battle::Affix::AffixHelper::GetAffixConfig(id)) affixConfigs.push_back(config);
}

void Dungeon::EnterNextLayer() {
    if (!Data || !Data->curLayer) return utils::Debugger::LogError("the dungeon has no layer to enter");
    CurrentLayerIndex = IsInCity() ? 0 : Data->curLayer->index;
    auto& styles = Data->layerStyles;
    bool known = CurrentLayerIndex >= 0 && CurrentLayerIndex < static_cast<int>(styles.size());
    CurrentLayer->Init(Data->curLayer, known ? styles[CurrentLayerIndex] : Model::LayerStyleVo(), Data->difficulty);
    EnterRoom(CurrentLayer->GetRoom(Data->curLayer->curRoomIndex));
}

void Dungeon::EnterRoom(platform::Ref<Room> room) {
    if (room) RoomManager::Instance().curRoom = room;
}

int Dungeon::Difficulty() const { return Data ? Data->difficulty : 0; }

bool Dungeon::HasFixedWeapon() const {
    constexpr int FixWeaponPlayMode = 3;
    return Data && Data->playMode == FixWeaponPlayMode;
}

bool Dungeon::IsInCity() const {
    constexpr int City = 1;
    return Data && static_cast<int>(Data->type) == City;
}

const std::vector<std::shared_ptr<const AffixConfig>>& Dungeon::CurrentAffixes() {
    static const std::vector<std::shared_ptr<const AffixConfig>> none;
    return SceneMain::Exists() && SceneMain::Instance().Dungeon ? SceneMain::Instance().Dungeon->affixConfigs : none;
}

} // namespace Tessar
