#include "services/setting_ctrl.h"

#include "app/game_context.h"
#include "foundation/debugger.h"
#include "net/net_proxy.h"
#include "net/proto/login_generated.h"

namespace Tessar {

void SettingCtrl::TosUpdateSetting(const std::string& key, const std::string& value) {
    if (!GameContext::NetClient) return;
    flatbuffers::FlatBufferBuilder builder;
    builder.Finish(Proto::CreateUpdateSettingTos(builder, Proto::CreateKeyValuePairPoDirect(builder, key.c_str(), value.c_str())));
    GameContext::NetClient->SendMessage<Proto::UpdateSettingTos>(builder, {this, &SettingCtrl::TocUpdateSetting});
}

void SettingCtrl::TocUpdateSetting(const Network::ProtoWrapper& wrapper) {
    auto result = wrapper.As<Proto::UpdateSettingToc>().result();
    if (result != Proto::UpdateSettingResultPo::Success) utils::Debugger::LogError("设置保存失败：{0}", result);
}

} // namespace Tessar
