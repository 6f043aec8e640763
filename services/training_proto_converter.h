#pragma once

namespace Tessar {

struct TrainingVo;

namespace Proto {
struct TrainingPo;
} // namespace Proto

struct TrainingProtoConverter {
    static void ToTrainingVo(TrainingVo& trainingVo, const Proto::TrainingPo& trainingPo);
};

} // namespace Tessar
