#include "services/training_proto_converter.h"

#include "foundation/debugger.h"
#include "net/proto/records_generated.h"
#include "net/proto_read.h"
#include "services/training_vo.h"

namespace Tessar {

void TrainingProtoConverter::ToTrainingVo(TrainingVo& trainingVo, const Proto::TrainingPo& trainingPo) {
    trainingVo.completeDifficulty = trainingPo.completeDifficulty();
    trainingVo.levelInfos.clear();
    for (auto* level : Each(trainingPo.levelInfos()))
        trainingVo.levelInfos.push_back({level->difficulty(), level->star(), level->awardGet()});
    auto* challenge = trainingPo.challengeInfo();
    if (!challenge) {
        utils::Debugger::LogError("the training record comes without its entry counters; the old ones stay");
        return;
    }
    trainingVo.challengeCount = challenge->count();
    trainingVo.challengeCountTime = challenge->time();
    trainingVo.resetTimes = challenge->resetTimes();
}

} // namespace Tessar
