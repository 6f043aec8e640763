/*
 * Sends the run's record and its completed rooms to the server through GameContext::NetClient and
 * handles the replies. Each request names its Toc partner as the handler, so a refusal only shows
 * up there.
 */
#include "dungeon/room_ctrl.h"

#include "app/game_context.h"
#include "foundation/debugger.h"
#include "net/net_proxy.h"
#include "net/proto/dungeon_generated.h"
#include "services/dungeon_vo.h"
#include "services/room_proto_converter.h"
#include "services/training_proto_converter.h"
#include "services/trial.h"

namespace Tessar {

void RoomCtrl::TosUpdateCopy(const Model::DungeonVo& dungeonVo) {
    GameContext::NetClient->Request<Proto::UpdateCopyTos>(
        {this, &RoomCtrl::TocUpdateCopy},
        [&](auto& builder) { return RoomProtoConverter::ToDungeonPo(builder, dungeonVo); },
        flatbuffers::Offset<Proto::PlayerPo>());
}

void RoomCtrl::TocUpdateCopy(const Network::ProtoWrapper& wrapper) {
    auto& toc = wrapper.As<Proto::UpdateCopyToc>();
    if (toc.result() != Proto::UpdateCopyResultPo::Success) {
        utils::Debugger::LogError("房间副本同步失败");
        // Only a training run turns back when its record is refused; other runs go on after the
        // log entry. Data is null before the first run.
        if (Data && Data->type == Proto::DungeonTypePo::Train) Trial::TurnBack();
        return;
    }
    auto* challenge = toc.challengeInfo();
    // Either can be absent: a reply may carry no challenge info, and there may be no training data
    // to take it.
    if (challenge && GameContext::training)
        TrainingProtoConverter::TakeChallengeInfo(*GameContext::training, *challenge);
}

void RoomCtrl::TosCompleteRoom(int difficulty, int layerIndex, int roomIndex) {
    GameContext::NetClient->Request<Proto::CompleteRoomTos>({this, &RoomCtrl::TocCompleteRoom}, difficulty, layerIndex,
                                                            roomIndex);
}

void RoomCtrl::TocCompleteRoom(const Network::ProtoWrapper& wrapper) {
    auto& toc = wrapper.As<Proto::CompleteRoomToc>();
    // A refusal is only logged; nothing is undone or sent again here.
    if (toc.result() != Proto::CompleteRoomResultPo::Success)
        utils::Debugger::LogError("完成房间同步失败：{0}", toc.result());
}

} // namespace Tessar
