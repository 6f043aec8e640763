/*
 * Makes up the rooms of a dungeon layer and lays them out on a grid. Init loads the style rows and
 * the pools of unused layouts and events, a Create step fills RoomDatas, the affix step inserts
 * more rooms, and MapAllRooms turns the entries into records with look, place and door in the
 * run's current layer. The steps share their state in the singleton's fields, so they must run in
 * this order and for one layer at a time.
 */
#include "dungeon/room_generator.h"

#include "app/data/city_tables.h"
#include "app/data/data_loader.h"
#include "app/data/difficulty_helper.h"
#include "app/data/difficulty_tables.h"
#include "app/data/room_tables.h"
#include "city/city_vo.h"
#include "combat/effects/affix_helper.h"
#include "dungeon/dungeon_helper.h"
#include "dungeon/event_room.h"
#include "enemies/enemy_manager.h"
#include "foundation/debugger.h"
#include "foundation/game_const.h"
#include "foundation/player_prefs_util.h"
#include "foundation/random_mananger.h"
#include "net/proto/records_generated.h"

namespace Tessar {

using Waves = std::vector<Model::EnemyWaveVo>;

namespace {

RandomMananger& Random() { return RandomMananger::Instance(); }

// Draws a random entry and removes it, so that it can't be drawn twice. The list must not be
// empty; callers check that first.
template <class T> T Take(std::vector<T>& list) {
    auto place = list.begin() + Random().Next(static_cast<int>(list.size()));
    T taken = *place;
    list.erase(place);
    return taken;
}

// Content that lacks a row still gives a layer that can be crossed.
template <class Row> std::shared_ptr<const Row> OrEmpty(std::shared_ptr<const Row> row, const char* what, int id) {
    if (row) return row;
    utils::Debugger::LogError("there is no {0} {1}", what, id);
    return std::make_shared<Row>();
}

} // namespace

void RoomGenerator::Init(std::shared_ptr<Model::DungeonVo> dungeonVo, const Model::LayerStyleVo& layerStyleVo) {
    // The singleton may still hold an earlier layer, which has to go before the fields are filled.
    // dungeonVo is this call's own pointer, so the reset doesn't touch it.
    ClearAll();
    Dungeon = std::move(dungeonVo);
    LayerStyle = layerStyleVo;
    logicStyle =
        OrEmpty(DataLoader::Instance().GetRoomStyle(LayerStyle.logicStyleId), "room style", LayerStyle.logicStyleId);
    lookStyle = OrEmpty(RoomHelper::GetRoomStruct(LayerStyle.greatStyle, LayerStyle.smallStyle), "room look",
                        LayerStyle.smallStyle);

    for (int id : logicStyle->eventIds) {
        auto row = DataLoader::Instance().GetEventRoom(id);
        auto known = [&](auto& type) { return type.value == row->type; };
        if (row && std::ranges::any_of(EnumNamesOf(RoomEventType()), known)) _validEventIds.push_back(id);
    }
    _leftEventIds = _validEventIds;

    // The index is cells - 1, so index 2 means three cells and gets an empty list. A size with
    // limit 0 gets no layouts either, as AddBattleRoom can't draw it.
    const std::vector<int> none, *layouts[4] = {&lookStyle->room1, &lookStyle->room2, &none, &lookStyle->room4};
    for (size_t i = 0; i < std::min<size_t>(logicStyle->normalSizeLimits.size(), 4); ++i)
        if (logicStyle->normalSizeLimits[i] != 0) _leftRooms[i] = *layouts[i];
}

void RoomGenerator::ClearAll() {
    Dungeon = nullptr;
    RoomDatas.clear();
    LayerStyle = {};
    logicStyle = nullptr;
    lookStyle = nullptr;
    for (auto& left : _leftRooms) left.clear();
    _leftEventIds.clear();
    _validEventIds.clear();
}

void RoomGenerator::FillLayer(std::shared_ptr<Model::DungeonVo> dungeonVo) {
    Init(dungeonVo, dungeonVo->layerStyles.at(dungeonVo->curLayer->index));
    bool first = dungeonVo->type == Proto::DungeonTypePo::Train && dungeonVo->curLayer->index == 0;
    if (first && RoomHelper::IsTeaching()) CreateTeachRoomDatas();
    else CreateRoomDatas();
    FixRoomDatasByAffix();
    MapAllRooms();
    ClearAll();
}

// ---- which rooms

void RoomGenerator::CreateRoomDatas() {
    if (CreateInnerRooms()) AddLastRoom();
}

void RoomGenerator::GenLayerRooms() {
    if (CreateInnerRooms()) MapAllRooms();
}

void RoomGenerator::CreateTeachRoomDatas() {
    auto lesson = [&](int elementId) {
        return RoomData{
            .type = RoomStyle::Battle, .elementId = elementId, .enemyWaves = DeployEnemy(logicStyle->id, 1, 0)};
    };
    RoomDatas = {{.type = RoomStyle::Start}};
    RoomDatas.push_back(lesson(RoomHelper::RollLesson));
    RoomDatas.push_back({.type = RoomStyle::Event, .eventType = RoomEventType::Crate});
    RoomDatas.push_back(lesson(RoomHelper::FireLesson));
    RoomDatas.push_back({.type = RoomStyle::End});
}

bool RoomGenerator::CreateInnerRooms() {
    if (!Dungeon || !Dungeon->curLayer || !logicStyle) return false;
    // The old rooms go first because MapAllRooms appends and takes each room's index from the
    // length of this list.
    Dungeon->curLayer->curRoomIndex = 0;
    Dungeon->curLayer->rooms.clear();
    int battles = Random().InRange(logicStyle->normalRange), events = Random().InRange(logicStyle->eventRange);

    std::vector<RoomSizeWeight> pool;
    auto& weights = logicStyle->normalWeights;
    auto& limits = logicStyle->normalSizeLimits;
    // A weight below 1 or a limit of 0 keeps a size out; a limit below 0 never counts down. The
    // pool is made anew for each layer, so limits hold per layer.
    for (size_t i = 0; i < std::min({weights.size(), limits.size(), size_t{4}}); ++i)
        if (weights[i] >= 1 && limits[i] != 0) pool.push_back({static_cast<int>(i) + 1, weights[i], limits[i]});

    RoomDatas = {{.type = RoomStyle::Start}};
    for (bool afterEvent = false; battles + events > 0;) { // they take turns while there are both
        // An event comes first. With 3 battles and 2 events the order is event, battle, event,
        // battle, battle; with 1 battle and 3 events it is event, battle, event, event.
        bool event = events > 0 && (battles <= 0 || !afterEvent);
        if (event) RoomDatas.push_back({.type = RoomStyle::Event});
        else AddBattleRoom(pool);
        --(event ? events : battles);
        afterEvent = event;
    }
    return true;
}

bool RoomGenerator::HasLeftRooms(int size) const { return !_leftRooms[size - 1].empty(); }

void RoomGenerator::AddBattleRoom(std::vector<RoomSizeWeight>& pool) {
    // Layouts repeat only after all of them have been used.
    bool fresh = std::ranges::any_of(pool, [&](auto& entry) { return HasLeftRooms(entry.size); });
    // While a size in the pool still has unused layouts, sizes without them weigh 0. If size 1 has
    // none left and size 2 has one, size 2 must come; after that the plain weights count again.
    int drawn = Random().RandomWeights(
        pool, [&](auto& entry) { return fresh && !HasLeftRooms(entry.size) ? 0 : entry.weight; });
    if (drawn < 0) throw std::runtime_error("Random error");
    int size = pool[drawn].size;
    // Erasing shifts the later entries, so size was copied before this and pool[drawn] must not be
    // used after it.
    if (pool[drawn].limit > 0 && --pool[drawn].limit == 0) pool.erase(pool.begin() + drawn);

    int elementId = HasLeftRooms(size) ? Take(_leftRooms[size - 1]) : 0;
    if (size == 3) return; // no room has that shape
    bool wide = size == 2 && Random().Next(2) == 1;
    RoomDatas.push_back(MakeBattleRoom(size, wide));
    RoomDatas.back().elementId = elementId;
}

RoomData RoomGenerator::MakeBattleRoom(int size, bool wide) const {
    RoomData room{.type = RoomStyle::Battle};
    // Size 4 gives 2 x 2 cells, size 2 gives 2 x 1 when wide and 1 x 2 when deep, and other sizes
    // stay at 1 x 1.
    if (size == 4 || (size == 2 && wide)) room.sizeX = 2;
    if (size == 4 || (size == 2 && !wide)) room.sizeY = 2;
    room.enemyWaves = DeployEnemy(logicStyle->id, size, Dungeon->curLayer->index);
    return room;
}

void RoomGenerator::AddLastRoom() {
    if (logicStyle->bossIds.empty()) return RoomDatas.push_back({.type = RoomStyle::End});
    RoomData room{.type = RoomStyle::Boss, .sizeX = 2, .sizeY = 2, .bossId = Random().Select(logicStyle->bossIds)};
    if (auto row = DifficultyHelper::GetLevelDifficultyCoByDiffAndLevel(Dungeon->difficulty, logicStyle->id)) {
        room.bossTrapId = DifficultyHelper::RandomBossTrapIdByGroup(row->bossTrapGroupId);
        auto& extra = row->extraBossIds;
        if (row->extraBossNum >= 1 && !extra.empty()) {
            auto& wave = room.enemyWaves.emplace().emplace_back();
            std::optional<std::vector<int>> chosen;
            // With 2 wanted of {7, 8, 9} and indexes 0 and 2 drawn, the wave holds one 7 and one
            // 9. Without a draw all of them come.
            if (row->extraBossNum < static_cast<int>(extra.size()))
                chosen = Random().RandomSelectIndex(row->extraBossNum, static_cast<int>(extra.size()));
            if (!chosen)
                for (int id : extra) wave.enemyNums.push_back({id, 1});
            else
                for (int index : *chosen) wave.enemyNums.push_back({extra[index], 1});
        }
    }
    RoomDatas.push_back(std::move(room));
}

Waves RoomGenerator::DeployEnemy(int logicStyleId, int roomSize, int layerIndex) const {
    int count = 1;
    // The number of waves stays 1 if there is no difficulty row. Training runs look up enemies by
    // room style, other runs with a difficulty of 1 or more under style 0.
    if (Dungeon->type == Proto::DungeonTypePo::Train) {
        auto row = DifficultyHelper::GetLevelDifficultyCoByDiffAndLevel(Dungeon->difficulty, logicStyleId);
        if (row) count = Random().InRange(row->waves);
    } else if (Dungeon->difficulty >= 1) {
        auto row = DifficultyHelper::GetCityLevelDifficultyCo(Dungeon->difficulty);
        if (row) count = Random().InRange(row->waves);
        logicStyleId = 0; // whatever the rooms look like
    }

    Waves waves;
    for (; count > 0; --count) {
        // The lookup counts layers from 1, so index 0 asks for layer 1. A wave without a config is
        // logged and skipped, so the result can be shorter than count, or empty.
        auto enemies = EnemyManager::Instance().GetEnemyNumConfig(logicStyleId, roomSize, layerIndex + 1);
        if (!enemies) {
            utils::Debugger::LogError("未找到EnemyNumConfig styleId:{0}, roomSize:{1}, layer:{2}", logicStyleId,
                                      roomSize, layerIndex + 1);
            continue;
        }
        auto& wave = waves.emplace_back();
        for (auto& enemy : *enemies) wave.enemyNums.push_back({enemy.EnemyId, enemy.EnemyNum});
    }
    return waves;
}

// ---- below the city

void RoomGenerator::CreateCopyRoomDatas(const OpenCity::CopyVo& copyConfig, int worldDifficulty) {
    // Unlike CreateInnerRooms, this leaves the layer's list of rooms as it is; MapAllRooms adds to
    // whatever it holds.
    if (!Dungeon || !Dungeon->curLayer || !logicStyle) return;
    auto row = OrEmpty(DataLoader::Instance().GetCityCopy(copyConfig.id), "city dungeon", copyConfig.id);
    auto boss = [&] {
        auto difficulty = DifficultyHelper::GetCityLevelDifficultyCo(worldDifficulty);
        int trap = difficulty ? DifficultyHelper::RandomBossTrapIdByGroup(difficulty->bossTrapGroupId) : 0;
        return RoomData{
            .type = RoomStyle::Boss, .sizeX = 2, .sizeY = 2, .bossId = copyConfig.bossId, .bossTrapId = trap};
    };
    auto then = [&](RoomData room) {
        RoomDatas.push_back(std::move(room));
        RoomDatas.push_back({.type = RoomStyle::End});
    };

    RoomDatas = {{.type = RoomStyle::Start}};
    switch (static_cast<OpenCity::CopyType>(row->type)) {
    case OpenCity::CopyType::Fight1:
    case OpenCity::CopyType::Fight2:
    case OpenCity::CopyType::Fight3:
        for (int i = 0; i < copyConfig.roomNum; ++i) {
            int size = RoomHelper::Pick(row->size);
            bool wide = size == 2 && Random().NextDouble() >= 0.5;
            RoomDatas.push_back(MakeBattleRoom(size, wide));
        }
        RoomDatas.push_back(copyConfig.bossId >= 1 ? boss() : RoomData{.type = RoomStyle::End});
        break;
    case OpenCity::CopyType::HiddenBoss:
    case OpenCity::CopyType::Boss: RoomDatas.push_back(boss()); break;
    case OpenCity::CopyType::Crate: then({.type = RoomStyle::Event, .eventType = RoomEventType::Crate}); break;
    case OpenCity::CopyType::Shop: then({.type = RoomStyle::Event, .eventType = RoomEventType::Shop}); break;
    case OpenCity::CopyType::Empty: then({.type = RoomStyle::Normal}); break;
    case OpenCity::CopyType::None:
    case OpenCity::CopyType::Tower:
    case OpenCity::CopyType::Vehicle: break;
    }
}

// ---- affixes

void RoomGenerator::FixRoomDatasByAffix() {
    using Battle::Affix::AffixHelper;
    if (!Dungeon || RoomDatas.empty()) return;
    AffixHelper::Configs affixes;
    for (int id : Dungeon->affixIds)
        if (auto config = AffixHelper::GetAffixConfig(id)) affixes.push_back(config);
    // New rooms go in front of the drawn place. With 5 rooms that is 1 to 4, and 4 still puts the
    // new one ahead of the last.
    auto drawPlace = [&] { return Random().Next(1, static_cast<int>(RoomDatas.size())); }; // never the first or last

    for (int more = AffixHelper::GetFeatureIntValue(affixes, AffixFeatureType::AddRoomCount); more > 0; --more) {
        // Both are 1 or 2, so the size is 1, 2 or 4 and never 3. The layout stays 0 and is drawn
        // in MapAllRooms.
        int place = drawPlace(), width = Random().Next(1, 3), depth = Random().Next(1, 3);
        RoomDatas.insert(RoomDatas.begin() + place, MakeBattleRoom(width * depth, width == 2));
    }
    static constexpr std::pair<AffixFeatureType, RoomEventType> EventRooms[] = {
        {AffixFeatureType::AddWaterCoolderRoom, RoomEventType::WaterCooler},
        {AffixFeatureType::AddChallengeRoom, RoomEventType::Challenge},
        {AffixFeatureType::AddFoodRoom, RoomEventType::Food},
        {AffixFeatureType::AddShieldRoom, RoomEventType::Shield},
        {AffixFeatureType::AddCrateSelectRoom, RoomEventType::CrateSelect},
        {AffixFeatureType::AddShopRoom, RoomEventType::Shop},
        {AffixFeatureType::AddGambleRoom, RoomEventType::Gamble},
    };
    for (auto& [feature, event] : EventRooms)
        if (AffixHelper::HasFeature(affixes, feature))
            RoomDatas.insert(RoomDatas.begin() + drawPlace(), {.type = RoomStyle::Event, .eventType = event});
}

// ---- where they are, and what they look like

int RoomGenerator::DrawEvent(RoomEventType forced) {
    // A forced type bypasses both pools, so it doesn't use up an event that may be drawn later.
    if (forced != RoomEventType::None) {
        auto row = EventRoomHelper::GetEventRoom(static_cast<int>(forced));
        return OrEmpty(row, "event room of type", static_cast<int>(forced))->id;
    }
    if (!_leftEventIds.empty()) return Take(_leftEventIds);
    if (!_validEventIds.empty()) return Random().Select(_validEventIds);
    utils::Debugger::LogError("room style {0} has no events", logicStyle->id);
    return 0;
}

void RoomGenerator::MapAllRooms() {
    if (!Dungeon || !Dungeon->curLayer || !lookStyle) return;
    auto& rooms = Dungeon->curLayer->rooms;
    for (auto& data : RoomDatas) {
        auto room = std::make_shared<Model::RoomVo>();
        room->index = static_cast<int>(rooms.size());
        room->type = data.type;
        room->sizeX = data.sizeX;
        room->sizeY = data.sizeY;
        room->smallStyle = lookStyle->smallStyle;
        // Square rooms can take any of the four turns. Others must keep their long side, so a wide
        // room gets 0 or 2 quarter turns and a deep one 1 or 3.
        room->rotate = data.sizeX == data.sizeY ? Random().Next(4) : Random().Next(2) * 2 + (data.sizeY > data.sizeX);
        if (data.type == RoomStyle::Event) room->eventData.emplace().eventId = DrawEvent(data.eventType);

        int cells = data.sizeX * data.sizeY;
        auto pick = [&](auto& one, auto& two, auto& four) {
            return RoomHelper::Pick(cells == 4 ? four : cells == 2 ? two : one);
        };
        auto& look = *lookStyle;
        room->elementId = data.elementId >= 1 ? data.elementId : pick(look.room1, look.room2, look.room4);
        room->floorId = pick(look.floor1, look.floor2, look.floor4);
        room->wallId = pick(look.wall1, look.wall2, look.wall4);

        // Attach needs the size set above. The previous room is still the last in the list,
        // because this one is pushed only at the end. The first room keeps its default place.
        if (!rooms.empty()) Attach(*room, *rooms.back());
        room->enemyWaves = data.enemyWaves;
        room->bossId = data.bossId;
        room->bossTrapId = data.bossTrapId;
        rooms.push_back(std::move(room));
    }
}

// Never to the left and never straight back: so rooms can't overlap.
void RoomGenerator::Attach(Model::RoomVo& room, const Model::RoomVo& previous) const {
    std::vector<Direction> ways = {Direction::Right};
    if (previous.direction != Direction::Up) ways.push_back(Direction::Down);
    if (previous.direction != Direction::Down) ways.push_back(Direction::Up);
    room.direction = Random().Select(ways);

    auto [x, y] = previous.pt;
    if (room.direction == Direction::Right) {
        room.pt.x = x + previous.sizeX;
        // The offset leaves at least one shared row for the door. Next to a 1 x 1 room at (3, 5),
        // a 2 x 2 room gets -1 or 0, so it starts in row 4 or 5 and covers row 5 either way.
        room.pt.y = y + Random().Next(1 - room.sizeY, previous.sizeY);
    } else {
        // The new room's right edge never falls short of the previous one's, so a later step to
        // the right stays clear of both. On a 2-wide room, a 1-wide one gets offset 1, a 2-wide
        // one 0 or 1.
        room.pt.x = x + Random().Next(std::max(0, previous.sizeX - room.sizeX), previous.sizeX);
        room.pt.y = room.direction == Direction::Up ? y + previous.sizeY : y - room.sizeY;
    }
    // The door lies where both rooms meet. Across the shared edge the two bounds are equal, and
    // Next has to return that bound. For a 1 x 1 room at (3, 5) and a 2 x 2 room at (4, 4), x is
    // drawn from 4 to 4 and y from 5 up to but not including 6, which gives (4, 5).
    room.doorPt.x = Random().Next(std::max(x, room.pt.x), std::min(room.pt.x + room.sizeX, x + previous.sizeX));
    room.doorPt.y = Random().Next(std::max(y, room.pt.y), std::min(room.pt.y + room.sizeY, y + previous.sizeY));
}

} // namespace Tessar
