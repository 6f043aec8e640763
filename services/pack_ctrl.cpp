#include "services/pack_ctrl.h"

#include "app/game_context.h"
#include "net/net_proxy.h"
#include "net/proto/pack_generated.h"
#include "net/proto_read.h"
#include "services/item_proto_converter.h"
#include "services/package_mgr.h"

namespace Tessar {

void PackCtrl::Init() {
    GameContext::NetClient->RegisterCallback(Proto::ProtoType::UpdatePack, {this, &PackCtrl::TocUpdatePack});
}

void PackCtrl::TocUpdatePack(const Network::ProtoWrapper& wrapper) {
    if (auto* pack = wrapper.As<Proto::UpdatePackToc>().pack()) UpdatePack(*pack);
}

void PackCtrl::UpdatePack(const Proto::PackPo& packPo) {
    for (auto* item : Each(packPo.items())) UpdateItem(*item);
}

std::shared_ptr<ItemVo> PackCtrl::UpdateItem(const Proto::ItemPo& itemPo) {
    auto item = ItemProtoConverter::ToItemVo(itemPo);
    PackageMgr::Instance().UpdatePackageItem(item);
    return item;
}

} // namespace Tessar
