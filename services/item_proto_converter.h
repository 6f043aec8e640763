#pragma once

#include <flatbuffers/flatbuffer_builder.h>
#include <memory>

namespace Tessar {

struct ItemVo;
struct KeyVo;
struct PartVo;
struct WeaponVo;

namespace Proto {
struct ItemPo;
struct KeyPo;
struct PartPo;
struct WeaponPo;
} // namespace Proto

struct ItemProtoConverter {
    static flatbuffers::Offset<Proto::ItemPo> ToItemPo(flatbuffers::FlatBufferBuilder& builder, const ItemVo& item);
    static flatbuffers::Offset<Proto::WeaponPo> ToWeaponPo(flatbuffers::FlatBufferBuilder& builder,
                                                           const WeaponVo& weapon);
    static flatbuffers::Offset<Proto::PartPo> ToPartPo(flatbuffers::FlatBufferBuilder& builder, const PartVo& part);
    static flatbuffers::Offset<Proto::KeyPo> ToKeyPo(flatbuffers::FlatBufferBuilder& builder, const KeyVo& key);

    static std::shared_ptr<ItemVo> ToItemVo(const Proto::ItemPo& itemPo);
    // Changes an item that others hold. The parts that stay on a weapon stay the same objects, too.
    static void ToItemVo(const Proto::ItemPo& itemPo, ItemVo& itemVo);
};

} // namespace Tessar
