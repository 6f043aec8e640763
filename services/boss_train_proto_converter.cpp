/*
 * Copies a boss training run into its FlatBuffers record and back. Writing works from the inside
 * out: the vectors and room tables are finished before the table that refers to them is opened,
 * because FlatBuffers doesn't allow one to be built inside another. Reading replaces the rooms of
 * the given run and looks up each room's config anew, since the record holds only the difficulty
 * and level from which it is found.
 */
#include "services/boss_train_proto_converter.h"

#include "app/data/difficulty_helper.h"
#include "guide/boss_train_vo.h"
#include "net/proto/records_generated.h"
#include "net/proto_read.h"

namespace Tessar {

using flatbuffers::FlatBufferBuilder;
using flatbuffers::Offset;

namespace {

Offset<Proto::BossTrainRoomPo> ToBossTrainRoomPo(FlatBufferBuilder& builder, const BossTrainRoomVo& room) {
    Offset<flatbuffers::Vector<int32_t>> bossIds;
    // A default offset is null, and adding a null offset writes no field, so a room without extra
    // bosses stores no list. The vector has to be complete before the table builder below starts.
    if (!room.extraBossIds.empty()) bossIds = builder.CreateVector(room.extraBossIds);
    Proto::BossTrainRoomPoBuilder roomPo(builder);
    roomPo.add_type(room.type);
    roomPo.add_index(room.index);
    roomPo.add_level(room.level);
    roomPo.add_mainBossId(room.mainBossId);
    roomPo.add_bossIds(bossIds);
    roomPo.add_bossTrapId(room.bossTrapId);
    roomPo.add_complete(room.complete);
    roomPo.add_awardGet(room.awardGet);
    return roomPo.Finish();
}

} // namespace

Offset<Proto::BossTrainPo> BossTrainProtoConverter::ToBossTrainPo(FlatBufferBuilder& builder,
                                                                  const BossTrainVo& bossTrainVo) {
    Offset<flatbuffers::Vector<Offset<Proto::BossTrainRoomPo>>> rooms;
    // As with the boss ids, an empty list leaves the field out. Otherwise each room is a finished
    // table by the time the vector of their offsets is made.
    if (!bossTrainVo.rooms.empty()) {
        std::vector<Offset<Proto::BossTrainRoomPo>> roomPos;
        for (auto& room : bossTrainVo.rooms) roomPos.push_back(ToBossTrainRoomPo(builder, room));
        rooms = builder.CreateVector(roomPos);
    }
    Proto::BossTrainPoBuilder bossTrainPo(builder);
    bossTrainPo.add_difficulty(bossTrainVo.difficulty);
    bossTrainPo.add_rooms(rooms);
    bossTrainPo.add_curRoomIndex(bossTrainVo.curRoomIndex);
    bossTrainPo.add_maxCompleteDifficulty(bossTrainVo.maxCompleteDifficulty);
    bossTrainPo.add_challengeCount(bossTrainVo.challengeCount);
    bossTrainPo.add_challengeCountTime(bossTrainVo.challengeCountTime);
    bossTrainPo.add_resetTimes(bossTrainVo.resetTimes);
    bossTrainPo.add_reliveTimes(bossTrainVo.reliveTimes);
    return bossTrainPo.Finish();
}

void BossTrainProtoConverter::ToBossTrainVo(BossTrainVo& bossTrainVo, const Proto::BossTrainPo& bossTrainPo) {
    bossTrainVo.difficulty = bossTrainPo.difficulty();
    // The rooms are appended below, so a run that was filled before would otherwise keep its old
    // ones in front.
    bossTrainVo.rooms.clear();
    for (auto* roomPo : Each(bossTrainPo.rooms())) {
        auto& room = bossTrainVo.rooms.emplace_back();
        room.type = roomPo->type();
        room.index = roomPo->index();
        room.level = roomPo->level();
        room.mainBossId = roomPo->mainBossId();
        room.extraBossIds = ToList(roomPo->bossIds());
        room.bossTrapId = roomPo->bossTrapId();
        room.complete = roomPo->complete();
        room.awardGet = roomPo->awardGet();
        // The lookup uses the run's difficulty, which is why that is read before the loop.
        room.config = DifficultyHelper::GetBossTrainDifficultyCoByDiffAndLevel(bossTrainVo.difficulty, room.level);
    }
    bossTrainVo.curRoomIndex = bossTrainPo.curRoomIndex();
    bossTrainVo.maxCompleteDifficulty = bossTrainPo.maxCompleteDifficulty();
    bossTrainVo.challengeCount = bossTrainPo.challengeCount();
    bossTrainVo.challengeCountTime = bossTrainPo.challengeCountTime();
    bossTrainVo.resetTimes = bossTrainPo.resetTimes();
    bossTrainVo.reliveTimes = bossTrainPo.reliveTimes();
}

} // namespace Tessar
