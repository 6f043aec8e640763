#include "guide/guide_manager.h"

#include "app/game.h"
#include "app/game_context.h"
#include "foundation/debugger.h"
#include "foundation/game_const.h"
#include "foundation/player_prefs_util.h"
#include "net/net_proxy.h"
#include "net/proto/common_generated.h"
#include "services/analytics_sdk.h"

namespace Tessar {

void GuideManager::SetFinishStep(GuideStep last) {
    for (int step = 0; step <= static_cast<int>(last); ++step) done_.insert(static_cast<GuideStep>(step));
}

void GuideManager::TestInit() { SetFinishStep(GameContext::game->config.GuideStep); }
void GuideManager::Clear() { done_.clear(); }

GuideStepInfo GuideManager::GetGuideStepInfo(int stage) {
    switch (stage) {
    case 1: return {1, GuideStep::None, 10001};
    case 2: return {2, GuideStep::InlayPart1, 10002};
    case 3: return {5, GuideStep::DefendEenmy5, 10003};
    case 4: return {4, GuideStep::OutSpace, 10004};
    case 5: return {3, GuideStep::DefendEenmy8, 10005};
    default: return {};
    }
}

void GuideManager::InvokeGuideAction(int index) {
    auto found = guideActionMap.find(index);
    if (found != guideActionMap.end()) found->second();
}

void GuideManager::TosChangeNoviceStep(int noviceStep) {
    utils::Debugger::Log("更新新手阶段数据 : {0}", noviceStep);
    flatbuffers::FlatBufferBuilder builder;
    builder.Finish(Proto::CreateChangeNoviceStepTos(builder, noviceStep));
    GameContext::NetClient->SendMessage<Proto::ChangeNoviceStepTos>(builder, {this, &GuideManager::TocChangeNoviceStep});

    if (noviceStep > 1) AnalyticsSdk::FinishLevel("guide_" + std::to_string(noviceStep - 1));
    AnalyticsSdk::StartLevel("guide_" + std::to_string(noviceStep));
    AnalyticsSdk::eventCustom("change_guide_step_" + std::to_string(noviceStep), true);
}

void GuideManager::TocChangeNoviceStep(const Network::ProtoWrapper& wrapper) {
    auto& toc = wrapper.As<Proto::ChangeNoviceStepToc>();
    if (toc.result() != Proto::ChangeNoviceStepResultPo::Success)
        utils::Debugger::LogError("新手期更新阶段错误：{0}", toc.result());
}

void GuideManager::TosUpdateGuide(const std::string& key, const std::string& value) {
    flatbuffers::FlatBufferBuilder builder;
    builder.Finish(Proto::CreateUpdateGuideTos(builder, Proto::CreateKeyValuePairPoDirect(builder, key.c_str(), value.c_str())));
    GameContext::NetClient->SendMessage<Proto::UpdateGuideTos>(builder, {this, &GuideManager::TocUpdateGuide});
}

void GuideManager::TocUpdateGuide(const Network::ProtoWrapper& wrapper) {
    if (wrapper.As<Proto::UpdateGuideToc>().result() == Proto::UpdateGuideResultPo::NoData)
        return utils::Debugger::LogError("系统未初始化引导数据");
    PlayerPrefsUtil::SetInt(GamePlayerPrefs::GUIDESCENE, 1);
}

} // namespace Tessar
