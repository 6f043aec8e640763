/*
 * Writes a boss training run into a caller's FlatBuffers builder, and fills a run from such a
 * record; neither direction keeps state between calls.
 */
#pragma once

#include <flatbuffers/flatbuffer_builder.h>

namespace Tessar {

struct BossTrainVo;

namespace Proto {
struct BossTrainPo;
} // namespace Proto

struct BossTrainProtoConverter {
    static flatbuffers::Offset<Proto::BossTrainPo> ToBossTrainPo(flatbuffers::FlatBufferBuilder& builder,
                                                                 const BossTrainVo& bossTrainVo);
    static void ToBossTrainVo(BossTrainVo& bossTrainVo, const Proto::BossTrainPo& bossTrainPo);
};

} // namespace Tessar
