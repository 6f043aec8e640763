/*
 * Declares the conversion of training records from the server; forward declarations are enough, as
 * only references are passed.
 */
#pragma once

namespace Tessar {

struct TrainingVo;

namespace Proto {
struct ChallengeInfoPo;
struct TrainingPo;
} // namespace Proto

struct TrainingProtoConverter {
    static void ToTrainingVo(TrainingVo& trainingVo, const Proto::TrainingPo& trainingPo);
    static void TakeChallengeInfo(TrainingVo& trainingVo, const Proto::ChallengeInfoPo& challengeInfo); // its counters
};

} // namespace Tessar
