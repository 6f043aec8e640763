/*
 * Takes one run through its layers and rooms. Init stores the record and builds the event
 * properties and affix configs; EnterNextLayer then checks the record's current layer, has the
 * single MapLayer build it and enters the room the record names. EnterRoom keeps CurrentRoom and
 * RoomManager's curRoom in step and refreshes the view. Without a record, entering a layer just
 * logs an error, so Init has to come first.
 */
#include "dungeon/dungeon.h"

#include "app/audio_manager.h"
#include "app/data/data_loader.h"
#include "app/data/room_tables.h"
#include "app/scene_main.h"
#include "combat/effects/affix_helper.h"
#include "dungeon/room_ctrl.h"
#include "dungeon/room_manager.h"
#include "foundation/debugger.h"
#include "net/proto/records_generated.h"
#include "ui/mini_map.h"
#include "ui/ui.h"
#include "ui/ui_mask.h"

namespace Tessar {

Dungeon::Dungeon() : CurrentLayer(platform::Make<MapLayer>()) {}

void Dungeon::Init(std::shared_ptr<Model::DungeonVo> dungeonVo) {
    Data = std::move(dungeonVo);
    // Prices raised during an earlier run live in these objects, so they are made anew from the
    // table.
    EventRoomProperties.clear();
    for (auto& row : DataLoader::Instance().GetEventRoom())
        EventRoomProperties.push_back(std::make_shared<EventRoomProperty>(row));
    affixConfigs.clear();
    // The event properties need only the table and are ready even without a record; the affixes
    // need the record.
    if (!Data) return;
    for (int id : Data->affixIds)
        if (auto config = Battle::Affix::AffixHelper::GetAffixConfig(id)) affixConfigs.push_back(config);
}

void Dungeon::EnterNextLayer() {
    // Cleared before the checks, so that a damaged record doesn't leave the previous layer
    // standing.
    CurrentLayer->ClearAll();
    if (!Data || !Data->curLayer) return utils::Debugger::LogError("the dungeon has no layer to enter");
    // A city run has a single style, while its layer's own index comes from the city's copy and
    // may be higher. A copy with index 4 must still read style 0.
    CurrentLayerIndex = IsInCity() ? 0 : Data->curLayer->index;
    if (!IsLayerSound()) return utils::Debugger::LogError("the dungeon's layer {0} is damaged", CurrentLayerIndex + 1);
    auto& style = Data->layerStyles[CurrentLayerIndex];
    RoomManager::Instance().SetLayerStyle(DataLoader::Instance().GetRoomStyle(style.logicStyleId));

    CurrentLayer->Init(Data->curLayer, style);
    CurrentLayer->FinishMapLayer();
    CurrentLayer->CreateEntities();
    // A run resumed at room 3 gets rooms 0, 1 and 2 marked as entered. This comes before
    // EnterRoom, whose UpdateView hands the layer to the mini map.
    int first = Data->curLayer->curRoomIndex;
    for (auto& room : CurrentLayer->RoomList)
        if (room->Index < first) room->RoomState = RoomState::Entered;
    EnterRoom(CurrentLayer->GetRoom(first));

    playMode = IPlayMode::Create(Data->playMode);
    playMode->OnEnter();
    PlayEnterBGM();
}

// Expects Data, its curLayer and CurrentLayerIndex to be set. The index is checked before it is
// used on the styles, and the test of curRoomIndex also turns down a layer without rooms, as no
// index fits it.
bool Dungeon::IsLayerSound() const {
    auto& styles = Data->layerStyles;
    auto& layer = *Data->curLayer;
    if (CurrentLayerIndex < 0 || CurrentLayerIndex >= static_cast<int>(styles.size())) return false;
    if (!DataLoader::Instance().GetRoomStyle(styles[CurrentLayerIndex].logicStyleId)) return false;
    if (layer.curRoomIndex < 0 || layer.curRoomIndex >= static_cast<int>(layer.rooms.size())) return false;
    return std::ranges::all_of(layer.rooms, [](auto& room) {
        auto isSize = [](int cells) { return cells == 1 || cells == 2; };
        return room->type >= RoomStyle::Start && room->type <= RoomStyle::End && isSize(room->sizeX) &&
               isSize(room->sizeY);
    });
}

void Dungeon::EnterRoom(platform::Ref<Room> room) {
    // Rooms are compared by index. Entering the current one again does nothing, so its Exit and
    // Enter don't run a second time.
    if (!room || (CurrentRoom && CurrentRoom->Index == room->Index)) return;
    if (CurrentRoom) CurrentRoom->Exit();
    CurrentRoom = RoomManager::Instance().curRoom = room; // whatever appears in Enter is in it already
    room->Enter();
    UpdateView();
}

// Sends the index stored in the record, not CurrentLayerIndex, which is 0 for a city run whatever
// its layer.
void Dungeon::TosCompleteRoom(const Room& room) const {
    if (!Data || !Data->curLayer) return;
    RoomCtrl::Instance().TosCompleteRoom(Data->difficulty, Data->curLayer->index, room.Index);
}

void Dungeon::UpdateView() {
    if (auto mask = UI::Panel<UIMask>()) mask->SetHideMaskAction();
    RoomManager::Instance().SetRoom(CurrentRoom);

    // During a boss's entrance all panels are hidden, and the map comes back with the others.
    auto panel = UI::IsOpened(UI::BOSS_WARNING) ? UI::Get(UI::MINI_MAP) : UI::Open(UI::MINI_MAP);
    if (!panel) return;
    if (auto main = UI::Get(UI::MAIN)) panel->transform()->SetSiblingIndex(main->transform()->SiblingIndex());
    if (auto map = panel->GetComponent<MiniMap>()) {
        map->InitMimiMap(*CurrentLayer, CurrentRoom->Index);
        map->UpdateMiniMap();
    }
}

void Dungeon::PlayEnterBGM() const {
    auto& audio = AudioManager::Instance();
    auto& styles = audio.BGMConfig->styleEffects;
    // The first entry for the layer's smallStyle wins; a style without one gets the default music.
    auto own = std::ranges::find(styles, CurrentLayer->Style.smallStyle, &StyleEffect::style);
    audio.PlayBGM(own == styles.end() ? audio.BGMConfig->DefaultBgm : own->bgmId);
}

void Dungeon::DoUpdate() {
    if (playMode) playMode->DoUpdate();
}

std::shared_ptr<EventRoomProperty> Dungeon::GenEventRoom(RoomEventType eventType) const {
    auto found = std::ranges::find_if(
        EventRoomProperties, [=](auto& property) { return property->data->type == static_cast<int>(eventType); });
    return found == EventRoomProperties.end() ? nullptr : *found;
}

int Dungeon::Difficulty() const { return Data ? Data->difficulty : 0; }
bool Dungeon::HasFixedWeapon() const { return Data && Data->playMode == IPlayMode::FixWeapon; }
bool Dungeon::IsInCity() const { return Data && Data->type == Proto::DungeonTypePo::City; }

// With three styles, index 2 is the last. A city run has one style and index 0, so its only layer
// counts as the last.
bool Dungeon::IsLastLayer() const {
    return Data && static_cast<int>(Data->layerStyles.size()) == CurrentLayerIndex + 1;
}

namespace {

// The getters below return references, so they need a lasting empty list for when there is no run.
const std::vector<std::shared_ptr<const AffixConfig>> none;

Dungeon* Current() { return SceneMain::Exists() ? SceneMain::Instance().Dungeon.get() : nullptr; }

} // namespace

// The reference leads into the run itself, whose list Init refills: read it at once, don't keep
// it.
const std::vector<std::shared_ptr<const AffixConfig>>& Dungeon::CurrentAffixes() {
    auto run = Current();
    return run ? run->affixConfigs : none;
}

const std::vector<std::shared_ptr<const AffixConfig>>& Dungeon::LayerAffixes() {
    auto run = Current();
    return run && run->CurrentLayer ? run->CurrentLayer->AffixConfigs : none;
}

} // namespace Tessar
