/*
 * Copies the server's training record into a TrainingVo, replacing the list of levels and, through
 * TakeChallengeInfo, the entry counters. The counters have a method of their own, so they can be
 * taken without touching the levels.
 */
#include "services/training_proto_converter.h"

#include "foundation/debugger.h"
#include "net/proto/records_generated.h"
#include "net/proto_read.h"
#include "services/training_vo.h"

namespace Tessar {

void TrainingProtoConverter::ToTrainingVo(TrainingVo& trainingVo, const Proto::TrainingPo& trainingPo) {
    trainingVo.completeDifficulty = trainingPo.completeDifficulty();
    // Emptied first, or the levels would pile up when the same object is filled again.
    trainingVo.levelInfos.clear();
    for (auto* level : Each(trainingPo.levelInfos()))
        trainingVo.levelInfos.push_back({level->difficulty(), level->star(), level->awardGet()});
    if (auto* counters = trainingPo.challengeInfo()) TakeChallengeInfo(trainingVo, *counters);
    else utils::Debugger::LogError("the training record comes without its entry counters; the old ones stay");
}

void TrainingProtoConverter::TakeChallengeInfo(TrainingVo& trainingVo, const Proto::ChallengeInfoPo& challengeInfo) {
    trainingVo.challengeCount = challengeInfo.count();
    trainingVo.challengeCountTime = challengeInfo.time();
    trainingVo.resetTimes = challengeInfo.resetTimes();
}

} // namespace Tessar
