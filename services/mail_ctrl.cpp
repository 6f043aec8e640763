#include "services/mail_ctrl.h"

#include <algorithm>

#include "app/game_context.h"
#include "foundation/debugger.h"
#include "foundation/game_const.h"
#include "foundation/player_prefs_util.h"
#include "net/net_proxy.h"
#include "net/proto/mail_generated.h"
#include "ui/ui.h"
#include "ui/ui_dialog.h"

namespace Tessar {

namespace {
void Ask(Network::NetProxy::Handler handler) {
    if (!GameContext::NetClient) return;
    flatbuffers::FlatBufferBuilder builder;
    builder.Finish(Proto::CreateGetMailTos(builder));
    GameContext::NetClient->SendMessage<Proto::GetMailTos>(builder, std::move(handler));
}
} // namespace

void MailCtrl::TosGetMail() {
    if (PlayerPrefsUtil::GetInt(GamePlayerPrefs::GUIDESCENE) == 0) return UIDialog::Show("通过新手阶段前不能打开邮箱哦");
    Ask({this, &MailCtrl::TocGetMail});
}

void MailCtrl::TocGetMail(const Network::ProtoWrapper& wrapper) {
    auto result = wrapper.As<Proto::GetMailToc>().result();
    if (result != Proto::GetMailResultPo::Success) return utils::Debugger::LogError("获取邮件失败：{0}", result);
    UI::Open(UI::Mail);
}

void MailCtrl::TosCheckContainRewardMail() { Ask({this, &MailCtrl::TocCheckContainRewardMail}); }

void MailCtrl::TocCheckContainRewardMail(const Network::ProtoWrapper& wrapper) {
    bool any = false;
    if (auto* mails = wrapper.As<Proto::GetMailToc>().mails())
        for (auto* mail : *mails) any = any || (mail && mail->status() == Proto::MailStatusPo::NotGet);
    auto told = _listeners;
    for (auto& listener : told) listener(any);
}

} // namespace Tessar
