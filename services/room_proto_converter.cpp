/*
 * Turns a dungeon run into FlatBuffers records and back. Writing goes from the inside out: strings
 * of rooms, waves and styles are finished before the table that refers to them, since FlatBuffers
 * can't build one table inside another. Reading first checks the whole record with IsReadable, and
 * only then overwrites the run, so that a damaged record can't leave it half filled. A room's
 * index isn't stored but follows from its position in the layer.
 */
#include "services/room_proto_converter.h"

#include <algorithm>

#include "foundation/debugger.h"
#include "net/proto/records_generated.h"
#include "net/proto_read.h"
#include "services/dungeon_vo.h"

namespace Tessar {

using flatbuffers::FlatBufferBuilder;
using flatbuffers::Offset;
using namespace Model;

namespace {

Offset<Proto::LayerStylePo> ToLayerStylePo(FlatBufferBuilder& builder, const LayerStyleVo& style) {
    return Proto::CreateLayerStylePo(builder, style.logicStyleId, style.greatStyle, style.smallStyle);
}

// The vector is an argument, so it is complete before the event's table is begun.
Offset<Proto::EventRoomPo> ToEventRoomPo(FlatBufferBuilder& builder, const EventRoomVo& event) {
    return Proto::CreateEventRoomPo(builder, event.eventId, builder.CreateVector(event.items));
}

Offset<Proto::EnemyWavePo> ToEnemyWavePo(FlatBufferBuilder& builder, const EnemyWaveVo& wave) {
    std::vector<Offset<Proto::EnemyNumPo>> enemyNums;
    for (auto& enemy : wave.enemyNums) enemyNums.push_back(Proto::CreateEnemyNumPo(builder, enemy.id, enemy.num));
    return Proto::CreateEnemyWavePo(builder, builder.CreateVector(enemyNums));
}

// Kinds and small numbers travel as one signed byte.
Offset<Proto::RoomPo> ToRoomPo(FlatBufferBuilder& builder, const RoomVo& room) {
    // An offset left at zero makes the builder skip the field, so a room without an event reads
    // back without one. The same goes for enemyWaves below.
    Offset<Proto::EventRoomPo> eventData;
    if (room.eventData) eventData = ToEventRoomPo(builder, *room.eventData);
    Offset<flatbuffers::Vector<Offset<Proto::EnemyWavePo>>> enemyWaves;
    if (room.enemyWaves) {
        std::vector<Offset<Proto::EnemyWavePo>> waves;
        for (auto& wave : *room.enemyWaves) waves.push_back(ToEnemyWavePo(builder, wave));
        enemyWaves = builder.CreateVector(waves);
    }
    // Points are structs, which are copied into the table when they are added, so locals will do.
    Proto::PtPo roomPt(room.pt.x, room.pt.y), doorPt(room.doorPt.x, room.doorPt.y);

    // From here to Finish no other table or vector may be created in this builder; whatever the
    // room refers to has to exist already.
    Proto::RoomPoBuilder roomPo(builder);
    roomPo.add_type(static_cast<Proto::RoomTypePo>(room.type));
    roomPo.add_eventData(eventData);
    // The signed byte holds -128 to 127. A size of 200 would read back as -56, so these values
    // must stay in range; bossId and bossTrapId aren't narrowed here.
    roomPo.add_sizeX(static_cast<int8_t>(room.sizeX));
    roomPo.add_sizeY(static_cast<int8_t>(room.sizeY));
    roomPo.add_rotate(static_cast<int8_t>(room.rotate));
    roomPo.add_roomPt(&roomPt);
    roomPo.add_doorPt(&doorPt);
    roomPo.add_direction(static_cast<Proto::DirectionPo>(room.direction));
    roomPo.add_elementId(static_cast<int8_t>(room.elementId));
    roomPo.add_wallId(static_cast<int8_t>(room.wallId));
    roomPo.add_floorId(static_cast<int8_t>(room.floorId));
    roomPo.add_smallStyle(static_cast<int8_t>(room.smallStyle));
    roomPo.add_bossId(room.bossId);
    roomPo.add_bossTrapId(room.bossTrapId);
    roomPo.add_enemyWaves(enemyWaves);
    roomPo.add_complete(room.complete);
    return roomPo.Finish();
}

// The order of the rooms matters: curRoomIndex points into it, and reading numbers the rooms by
// it. None of the room pointers may be null.
Offset<Proto::LayerPo> ToLayerPo(FlatBufferBuilder& builder, const LayerVo& layer) {
    std::vector<Offset<Proto::RoomPo>> rooms;
    for (auto& room : layer.rooms) rooms.push_back(ToRoomPo(builder, *room));
    return Proto::CreateLayerPo(builder, layer.index, builder.CreateVector(rooms), layer.curRoomIndex);
}

// Reads both points without a check, so it may only be called for rooms that IsReadable has
// passed.
std::shared_ptr<RoomVo> ToRoomVo(const Proto::RoomPo& roomPo, int index) {
    auto room = std::make_shared<RoomVo>();
    room->index = index;
    room->type = static_cast<RoomStyle>(roomPo.type());
    if (auto* event = roomPo.eventData()) room->eventData = EventRoomVo{event->eventId(), ToList(event->items())};
    room->sizeX = roomPo.sizeX();
    room->sizeY = roomPo.sizeY();
    room->rotate = roomPo.rotate();
    room->pt = {roomPo.roomPt()->x(), roomPo.roomPt()->y()};
    room->doorPt = {roomPo.doorPt()->x(), roomPo.doorPt()->y()};
    room->direction = static_cast<Direction>(roomPo.direction());
    room->elementId = roomPo.elementId();
    room->floorId = roomPo.floorId();
    room->wallId = roomPo.wallId();
    room->smallStyle = roomPo.smallStyle();
    room->bossId = roomPo.bossId();
    room->bossTrapId = roomPo.bossTrapId();
    for (auto* wavePo : Each(roomPo.enemyWaves())) {
        // The list is made with the first wave. A room saved with an empty list of waves therefore
        // comes back with no list, just like a room that never had one.
        if (!room->enemyWaves) room->enemyWaves.emplace();
        auto& wave = room->enemyWaves->emplace_back();
        for (auto* enemy : Each(wavePo->enemyNums())) wave.enemyNums.push_back({enemy->id(), enemy->num()});
    }
    room->complete = roomPo.complete();
    return room;
}

// Asks for what ToDungeonVo and ToRoomVo dereference: a current layer and both points of each
// room. The current room must exist too: with 5 rooms, 0 to 4 pass and 5 fails. A layer without
// rooms always fails, as no index fits it.
bool IsReadable(const Proto::DungeonPo& dungeonPo) {
    if (!dungeonPo.curLayer()) return false;
    Each rooms(dungeonPo.curLayer()->rooms());
    int room = dungeonPo.curLayer()->curRoomIndex();
    return room >= 0 && room < static_cast<int>(rooms.size()) &&
           std::all_of(rooms.begin(), rooms.end(), [](auto* room) { return room->roomPt() && room->doorPt(); });
}

} // namespace

// The run must have a current layer. The result is only an offset: the caller still has to finish
// the buffer or put the record into a larger one.
Offset<Proto::DungeonPo> RoomProtoConverter::ToDungeonPo(FlatBufferBuilder& builder, const DungeonVo& dungeonVo) {
    auto affixIds = builder.CreateVector(dungeonVo.affixIds);
    std::vector<Offset<Proto::LayerStylePo>> styles;
    for (auto& style : dungeonVo.layerStyles) styles.push_back(ToLayerStylePo(builder, style));
    auto layerStyles = builder.CreateVector(styles);
    auto curLayer = ToLayerPo(builder, *dungeonVo.curLayer);
    Proto::PtPo gridPt(dungeonVo.gridPt.x, dungeonVo.gridPt.y);

    // The vectors and the layer above had to come first, because nothing else may be built while
    // this table is open.
    Proto::DungeonPoBuilder dungeonPo(builder);
    dungeonPo.add_curLayer(curLayer);
    dungeonPo.add_layerStyles(layerStyles);
    dungeonPo.add_difficulty(dungeonVo.difficulty);
    dungeonPo.add_playMode(dungeonVo.playMode);
    dungeonPo.add_type(dungeonVo.type);
    dungeonPo.add_affixIds(affixIds);
    dungeonPo.add_gridPt(&gridPt);
    return dungeonPo.Finish();
}

bool RoomProtoConverter::ToDungeonVo(const Proto::DungeonPo& dungeonPo, DungeonVo& dungeonVo) {
    // Comes before the first assignment, so on false the caller's run is as it was.
    if (!IsReadable(dungeonPo)) {
        utils::Debugger::LogError("the stored dungeon run is damaged");
        return false;
    }
    dungeonVo.type = dungeonPo.type();
    dungeonVo.difficulty = dungeonPo.difficulty();
    dungeonVo.playMode = dungeonPo.playMode();
    dungeonVo.affixIds = ToList(dungeonPo.affixIds());
    // Styles are appended, so those of an earlier run have to go first; the rooms below are
    // cleared for the same reason.
    dungeonVo.layerStyles.clear();
    for (auto* style : Each(dungeonPo.layerStyles()))
        dungeonVo.layerStyles.push_back({style->logicStyleId(), style->greatStyle(), style->smallStyle()});
    // The grid point may be missing; the run then keeps the one it has.
    if (auto* pt = dungeonPo.gridPt()) dungeonVo.gridPt = {pt->x(), pt->y()};

    auto& layerPo = *dungeonPo.curLayer();
    auto& layer = *dungeonVo.curLayer;
    layer.index = layerPo.index();
    layer.curRoomIndex = layerPo.curRoomIndex();
    layer.rooms.clear();
    for (auto* room : Each(layerPo.rooms()))
        layer.rooms.push_back(ToRoomVo(*room, static_cast<int>(layer.rooms.size())));
    return true;
}

} // namespace Tessar
