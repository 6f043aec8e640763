#include "city/city_ctrl.h"

#include "app/game_context.h"
#include "city/city_area_block_manager.h"
#include "foundation/debugger.h"
#include "net/net_proxy.h"
#include "net/proto/city_generated.h"
#include "services/city_proto_converter.h"

namespace Tessar::OpenCity {

void CityCtrl::TosUpdateCity() {
    auto& city = CityAreaBlockManager::Instance().Data;
    if (!city) return;
    GameContext::NetClient->Request<Proto::UpdateCityTos>(
        {this, &CityCtrl::TocUpdateCity}, [&](auto& builder) { return CityProtoConverter::ToCityPo(builder, *city); });
}

void CityCtrl::TocUpdateCity(const Network::ProtoWrapper& wrapper) {
    auto& toc = wrapper.As<Proto::UpdateCityToc>();
    if (toc.result() != Proto::UpdateCityResultPo::Success) return utils::Debugger::LogError("上传失败:{0}", toc.result());
    auto& city = CityAreaBlockManager::Instance().Data;
    if (!city || city->Difficulty < 1) return;
    size_t place = city->Difficulty - 1;
    if (city->lastCreateTimes.size() <= place) city->lastCreateTimes.resize(place + 1);
    city->lastCreateTimes[place] = toc.lastCreateTime();
}

} // namespace Tessar::OpenCity
