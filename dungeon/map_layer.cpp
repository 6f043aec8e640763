#include "dungeon/map_layer.h"

#include "app/data/affix_config.h"
#include "app/data/data_loader.h"
#include "app/data/difficulty_helper.h"
#include "app/data/difficulty_tables.h"
#include "app/data/room_tables.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/scene_helper.h"
#include "app/scene_main.h"
#include "combat/effects/affix_helper.h"
#include "combat/weapons/weapon_ctrl.h"
#include "dungeon/boss_room.h"
#include "dungeon/dungeon.h"
#include "dungeon/portal_rooms.h"
#include "dungeon/room_manager.h"
#include "foundation/debugger.h"
#include "ui/ui.h"
#include "ui/ui_main.h"
#include "units/player.h"

namespace Tessar {

using Battle::Affix::AffixHelper;
using platform::Own;
using platform::Ref;

MapLayer::MapLayer() = default;
MapLayer::~MapLayer() = default;

Ref<Room> MapLayer::GetRoom(int index) const {
    return index >= 0 && index < static_cast<int>(RoomList.size()) ? RoomList[index].get() : nullptr;
}

Ref<Wall> MapLayer::GetWall(Point pt, WallDirection dir) const {
    auto found = std::ranges::find_if(WallList, [=](auto& wall) { return wall->pt == pt && wall->dir == dir; });
    return found == WallList.end() ? nullptr : found->get();
}

// ---- rooms, doors and walls

void MapLayer::Init(std::shared_ptr<Model::LayerVo> layerVo, const Model::LayerStyleVo& styleVo) {
    Data = std::move(layerVo);
    Style = styleVo;
}

void MapLayer::FinishMapLayer() {
    for (auto& roomVo : Data->rooms) {
        auto made = CreateRoom(*roomVo);
        if (!made) {
            utils::Debugger::LogError("room {0} of the layer is of no known kind", roomVo->index);
            continue;
        }
        Ref<Room> room = made.get();
        if (!RoomList.empty()) CreateAisle(roomVo->direction, room, RoomList.back().get(), roomVo->doorPt);
        RoomList.push_back(std::move(made));
        CreateWall(room);
    }
    AttachAisleToWall();
}

Own<Room> MapLayer::CreateRoom(const Model::RoomVo& roomVo) const {
    Own<Room> room;
    switch (roomVo.type) {
    case RoomStyle::Start: room = platform::Make<StartRoom>(); break;
    case RoomStyle::Normal: room = platform::Make<NormalRoom>(); break;
    case RoomStyle::Battle: room = platform::Make<BattleRoom>(); break;
    case RoomStyle::Event: room = CreateEventRoom(roomVo.eventData ? roomVo.eventData->eventId : 0); break;
    case RoomStyle::Boss: {
        auto boss = platform::Make<BossRoom>();
        boss->BossId = roomVo.bossId;
        boss->BossTrapId = roomVo.bossTrapId;
        room = std::move(boss);
        break;
    }
    case RoomStyle::End: room = platform::Make<EndRoom>(); break;
    case RoomStyle::None:
    case RoomStyle::Congratulation: break;
    }
    if (!room) return nullptr;
    room->Index = roomVo.index;
    room->SizeX = roomVo.sizeX;
    room->SizeY = roomVo.sizeY;
    room->Rotate = roomVo.rotate;
    room->pt = roomVo.pt;
    room->SetSmallStyle(roomVo.smallStyle, roomVo.elementId, roomVo.floorId, roomVo.wallId);
    room->complete = roomVo.complete;
    if (auto battle = dynamic_cast<BattleRoom*>(room.get())) battle->waveData = roomVo.enemyWaves;
    return room;
}

Own<Room> MapLayer::CreateEventRoom(int eventId) const {
    auto row = DataLoader::Instance().GetEventRoom(eventId);
    if (!row) utils::Debugger::LogError("there is no event room {0}", eventId);
    int type = row ? row->type : 0;
    auto room = EventRoomFactory::CreateEventRoom(type);
    room->EventType = static_cast<RoomEventType>(type);
    if (auto& dungeon = SceneMain::Instance().Dungeon) room->Property = dungeon->GenEventRoom(room->EventType);
    return room;
}

void MapLayer::CreateAisle(Direction dir, Ref<Room> room, Ref<Room> prevRoom, Point doorPt) {
    auto aisle = platform::Make<Aisle>(doorPt, dir);
    aisle->prevRoom = prevRoom;
    aisle->postRoom = room;
    prevRoom->PostAisle = room->PrevAisle = aisle.get();
    AisleList.push_back(std::move(aisle));
}

void MapLayer::CreateWall(Ref<Room> room) {
    auto add = [&](int x, int y, Direction side) {
        Point pt = room->pt + Point{x, y};
        auto wall = GetWall(pt, Wall::ParseDirection(side));
        if (!wall) {
            int look = room->GetElementIndex(RoomElement::Wall);
            wall = WallList.emplace_back(platform::Make<Wall>(pt, side, room->SmallStyle, look)).get();
        }
        if (room->RoomStyle == RoomStyle::Boss) wall->boss = true;
        room->AddWall(wall);
    };
    for (int column = 0; column < room->SizeX; ++column) {
        add(column, 0, Direction::Down);
        add(column, room->SizeY, Direction::Up);
    }
    for (int row = 0; row < room->SizeY; ++row) {
        add(0, row, Direction::Left);
        add(room->SizeX, row, Direction::Right);
    }
}

void MapLayer::AttachAisleToWall() {
    for (auto& aisle : AisleList) {
        if (auto wall = GetWall(aisle->pt, Wall::ParseDirection(aisle->dir))) wall->aisle = aisle.get();
        else utils::Debugger::LogError("no wall for the door at {0}", aisle->pt.ToString());
    }
}

// ---- bodies

void MapLayer::CreateEntities() {
    LevelDifficulty = FindDifficulty();
    auto& manager = RoomManager::Instance();
    for (auto& room : RoomList) manager.CreateDungeonRoom(room.get());
    manager.CreateDungeonWall(*this);
}

std::shared_ptr<const LevelDifficultyCo> MapLayer::FindDifficulty() const {
    auto& dungeon = SceneMain::Instance().Dungeon;
    if (dungeon && !dungeon->IsInCity())
        return DifficultyHelper::GetLevelDifficultyCoByDiffAndLevel(dungeon->Difficulty(), Style.logicStyleId);

    auto city = DifficultyHelper::GetCurCityLevelDifficultyCo();
    if (!city) return nullptr;
    auto row = std::make_shared<LevelDifficultyCo>();
    row->id = city->id;
    row->difficulty = city->difficulty;
    row->enemyDfId = city->enemyDfId;
    row->bossDfId = city->bossDfId;
    row->globalAffix = city->globalAffix;
    row->waves = city->waves;
    row->uvID = city->uvID;
    row->monsterIds = city->monsterIds;
    row->bossIds = city->bossIds;
    row->bossDropGroupID = city->bossDropGroupID;
    row->partDropGroupID = city->partDropGroupID;
    row->partLevel = city->partLevel;
    row->weaponDropGroupID = city->weaponDropGroupID;
    row->goldPlus = city->goldPlus;
    row->goldMultiply = city->goldMultiply;
    return row;
}

// ---- affixes

bool MapLayer::ChangesParts() const { return AffixHelper::HasFeature(AffixConfigs, AffixFeatureType::PartLevelChange); }

void MapLayer::OnEnter() {
    AffixConfigs.clear();
    for (auto& config : Dungeon::CurrentAffixes())
        if (std::ranges::find(AffixConfigs, config) == AffixConfigs.end()) AffixConfigs.push_back(config);
    AddAffixConfig(GameContext::game->config.DefaultCopyAfix);
    if (LevelDifficulty) AddAffixConfig(LevelDifficulty->globalAffix);

    auto hero = GameContext::hero;
    if (!hero) return;
    for (auto& config : AffixConfigs)
        if (static_cast<int>(config->AffectTarget) & static_cast<int>(AffectTarget::Player))
            AffixHelper::CreateAffix(config, 0, this, hero);
    if (ChangesParts()) hero->WeaponCtrl->UpdateCurWeaponPartAffix();
}

void MapLayer::AddAffixConfig(const std::vector<int>& ids) {
    for (int id : ids) {
        if (id <= 0) continue;
        auto config = AffixHelper::GetAffixConfig(id);
        if (!config) utils::Debugger::LogError("没有此词缀：{0}", id);
        else if (std::ranges::find(AffixConfigs, config) == AffixConfigs.end()) AffixConfigs.push_back(config);
    }
}

void MapLayer::OnExit() {
    bool changedParts = ChangesParts();
    AffixConfigs.clear();
    auto hero = GameContext::hero;
    if (!hero) return;
    hero->AffixMgr->RemoveBySource(this);
    if (changedParts) hero->WeaponCtrl->UpdateCurWeaponPartAffix();
}

// ---- the end

void MapLayer::ClearAll() {
    // What a room gave the hero goes with it, wherever he goes.
    for (auto& room : RoomList)
        if (room->RoomState == RoomState::Current) room->Exit();
    auto& manager = RoomManager::Instance();
    manager.ClearCoroutine();
    manager.ClearCheckBoxes();
    Clear();
    if (auto main = UI::Panel<UIMain>()) main->ShowCopyTime(false, {});
}

void MapLayer::Clear() {
    for (auto& room : RoomList)
        if (room->gameObject()) room->gameObject()->Destroy();
    for (auto& wall : WallList)
        if (wall->gameObject) wall->gameObject->Destroy();
    RoomList.clear();
    WallList.clear();
    AisleList.clear();
    AffixConfigs.clear();
}

} // namespace Tessar
