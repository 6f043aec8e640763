#pragma once

#include <flatbuffers/flatbuffer_builder.h>
#include <memory>

namespace Tessar {

namespace Proto {
struct CityPo;
struct GridPo;
} // namespace Proto

namespace OpenCity {

struct CityVo;
struct GridVo;

struct CityProtoConverter {
    static flatbuffers::Offset<Proto::CityPo> ToCityPo(flatbuffers::FlatBufferBuilder& builder, const CityVo& cityVo);
    // Fills a city that has been set up for the record's id. A record without what a city needs is logged, and changes
    // nothing.
    static bool ToCityVo(const Proto::CityPo& cityPo, CityVo& cityVo);

    static bool IsReadable(const Proto::GridPo& gridPo); // ToGridVo relies on it
    static GridVo ToGridVo(const Proto::GridPo& gridPo);
};

} // namespace OpenCity
} // namespace Tessar
