#include "services/setting_ctrl.h"

#include "app/game.h"
#include "app/game_context.h"
#include "app/quality_manager.h"
#include "foundation/debugger.h"
#include "foundation/game_const.h"
#include "foundation/player_prefs_util.h"
#include "net/net_proxy.h"
#include "net/proto/login_generated.h"
#include "net/proto_read.h"
#include "services/setting_vo.h"

namespace Tessar {

void SettingCtrl::LoadOffline() {
    using S = SettingConst;
    for (auto* key : {S::Audio_BGM, S::Audio_Effect, S::Graphics, S::Joystick_Control})
        if (auto value = PlayerPrefsUtil::GetString(key); !value.empty()) GameContext::setting->Set(key, value);
    QualityManager::Instance().Update(); // sound and controls read theirs when they are made
}

void SettingCtrl::TosUpdateSetting(const std::string& key, const std::string& value) {
    if (!Game::Instance().config.networkMode) return PlayerPrefsUtil::SetString(key, value);
    GameContext::NetClient->Request<Proto::UpdateSettingTos>(
        {this, &SettingCtrl::TocUpdateSetting},
        [&](auto& builder) { return Proto::CreateKeyValuePairPoDirect(builder, key.c_str(), value.c_str()); });
}

void SettingCtrl::TocUpdateSetting(const Network::ProtoWrapper& wrapper) {
    auto& toc = wrapper.As<Proto::UpdateSettingToc>();
    if (toc.result() != Proto::UpdateSettingResultPo::Success)
        return utils::Debugger::LogError("同步设置项失败：{0}", toc.result());
    if (auto* pair = toc.pair()) GameContext::setting->Set(ToText(pair->key()), ToText(pair->value()));
}

void SettingProtoConverter::ToSettingVo(SettingVo& settingVo, const Proto::SettingPo& settingPo) {
    settingVo.Clear();
    for (auto* pair : Each(settingPo.valueList())) settingVo.Set(ToText(pair->key()), ToText(pair->value()));
}

} // namespace Tessar
