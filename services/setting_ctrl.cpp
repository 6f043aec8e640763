/*
 * Carries a change of one setting to the server and fills a SettingVo from the server's whole
 * list. A change is written to GameContext::setting first and sent afterwards; the answer comes
 * back through TocUpdateSetting, which writes the pair it carries once more.
 */
#include "services/setting_ctrl.h"

#include "app/game_context.h"
#include "foundation/debugger.h"
#include "net/net_proxy.h"
#include "net/proto/login_generated.h"
#include "net/proto_read.h"
#include "services/setting_vo.h"

namespace Tessar {

void SettingCtrl::Change(const std::string& key, int value) {
    GameContext::setting->Set(key, std::to_string(value));
    TosUpdateSetting(key, std::to_string(value));
}

void SettingCtrl::TosUpdateSetting(const std::string& key, const std::string& value) {
    GameContext::NetClient->Request<Proto::UpdateSettingTos>(
        {this, &SettingCtrl::TocUpdateSetting},
        [&](auto& builder) { return Proto::CreateKeyValuePairPoDirect(builder, key.c_str(), value.c_str()); });
}

void SettingCtrl::TocUpdateSetting(const Network::ProtoWrapper& wrapper) {
    auto& toc = wrapper.As<Proto::UpdateSettingToc>();
    // A refusal is only logged, and what Change has written stays in GameContext::setting.
    if (toc.result() != Proto::UpdateSettingResultPo::Success)
        return utils::Debugger::LogError("同步设置项失败：{0}", toc.result());
    if (auto* pair = toc.pair()) GameContext::setting->Set(ToText(pair->key()), ToText(pair->value()));
}

void SettingProtoConverter::ToSettingVo(SettingVo& settingVo, const Proto::SettingPo& settingPo) {
    settingVo.Clear();
    // Set keeps one pair for each key, so the later of two equal keys wins.
    for (auto* pair : Each(settingPo.valueList())) settingVo.Set(ToText(pair->key()), ToText(pair->value()));
}

} // namespace Tessar
