/*
 * Fetches the player's mails, collects what they hold and deletes them. Each request has a handler
 * that checks the result, and the single and the one-key variants end in the same Take or Delete.
 * Both of these ask for the list again, so that the listeners learn whether a reward is still
 * waiting. As that answer comes through TocGetMail too, _opening tells whether the player wanted
 * to see the list.
 */
#include "services/mail_ctrl.h"

#include <algorithm>
#include <utility>

#include "app/game_context.h"
#include "foundation/debugger.h"
#include "foundation/game_const.h"
#include "foundation/player_prefs_util.h"
#include "net/net_proxy.h"
#include "net/proto/mail_generated.h"
#include "net/proto_read.h"
#include "services/mail_proto_converter.h"
#include "services/pack_ctrl.h"
#include "ui/ui.h"
#include "ui/ui_dialog.h"
#include "ui/ui_get_award_effect.h"
#include "ui/ui_mail.h"

namespace Tessar {

using utils::Debugger;

namespace {

// A panel that exists but is closed counts as none, so the callers don't update it.
platform::Ref<UIMail> OpenPanel() {
    auto panel = UI::Panel<UIMail>();
    return panel && panel->IsOpen() ? panel : nullptr;
}

void NoRoom() { UIDialog::Show("背包空间不足，请先清理背包", {}, {}, true); }

// The pack is updated first, so that it already holds the items when the award is shown. Update
// and award may each be null and are then passed over; the mails are still marked as received.
void Take(const Proto::UpdateItemPo* update, const Proto::AwardPo* award, const std::vector<int64_t>& mailIds) {
    if (update) PackCtrl::Instance().TakeUpdate(*update);
    if (auto panel = OpenPanel()) {
        panel->UpdateReceived(mailIds);
        panel->CheckOneKeyBtns();
    }
    if (award)
        if (auto panel = UI::Open<UIGetAwardEffect>()) panel->ShowAward(MailProtoConverter::ToAwardVo(*award, false));
    MailCtrl::Instance().TosCheckContainRewardMail();
}

void Delete(const std::vector<int64_t>& mailIds) {
    if (auto panel = OpenPanel()) panel->DeleteMails(mailIds);
    MailCtrl::Instance().TosCheckContainRewardMail();
}

} // namespace

// ---- the list

void MailCtrl::TosGetMail() {
    if (PlayerPrefsUtil::GetInt(GamePlayerPrefs::GUIDESCENE) == 0)
        return UIDialog::Show("通过新手阶段前不能打开邮箱哦");
    _opening = true;
    TosCheckContainRewardMail();
}

// Whatever it was asked for, an answer holds all mails.
void MailCtrl::TocGetMail(Answer wrapper) {
    // Taken back before the result is checked. If a failed answer left it set, the next check in
    // the background would open the mail panel unasked.
    bool opening = std::exchange(_opening, false);
    auto& toc = wrapper.As<Proto::GetMailToc>();
    if (toc.result() != Proto::GetMailResultPo::Success) return Debugger::LogError("获取邮件失败：{0}", toc.result());
    std::vector<MailVo> mails;
    for (auto* mail : Each(toc.mails())) mails.push_back(MailProtoConverter::ToMailVo(*mail));
    // One mail with the status NotGet is enough for true; an empty list gives false.
    bool any = std::ranges::find(mails, Proto::MailStatusPo::NotGet, &MailVo::status) != mails.end();
    // Runs over a copy, so a listener may add or remove entries of _listeners without upsetting
    // the loop. Background checks stop after this and open nothing.
    for (auto& listener : std::vector(_listeners)) listener(any);
    if (!opening) return;
    std::ranges::reverse(mails); // the latest first
    if (auto panel = UI::Open<UIMail>()) panel->UpdateView(std::move(mails));
}

void MailCtrl::TosCheckContainRewardMail() {
    // Handlers come here on their own after a change, so a missing connection is passed over
    // silently.
    if (GameContext::NetClient) GameContext::NetClient->Request<Proto::GetMailTos>({this, &MailCtrl::TocGetMail});
}

// ---- what mails hold

void MailCtrl::TosGetMailAttachments(int64_t mailId) {
    GameContext::NetClient->Request<Proto::GetMailAttachmentsTos>({this, &MailCtrl::TocGetMailAttachments}, mailId);
}

void MailCtrl::TocGetMailAttachments(Answer wrapper) {
    using enum Proto::GetMailAttachmentsResultPo;
    auto& toc = wrapper.As<Proto::GetMailAttachmentsToc>();
    // A full pack is something the player can mend, so he gets a dialog; other failures only reach
    // the log. TocOneKeyGet draws the same line.
    if (toc.result() == PackNotEnoughSpace) return NoRoom();
    if (toc.result() != Success) return Debugger::LogError("邮件领取失败：{0}", toc.result());
    // The single id travels as a list of one, the form that Take shares with the one-key variant.
    Take(toc.update(), toc.award(), {toc.mailId()});
}

void MailCtrl::TosOneKeyGet() {
    GameContext::NetClient->Request<Proto::MailOneKeyGetTos>({this, &MailCtrl::TocOneKeyGet});
}

void MailCtrl::TocOneKeyGet(Answer wrapper) {
    using enum Proto::MailOneKeyGetResultPo;
    auto& toc = wrapper.As<Proto::MailOneKeyGetToc>();
    if (toc.result() == PackFull) return NoRoom();
    if (toc.result() != Success) return Debugger::LogError("一键获取奖励失败：{0}", toc.result());
    Take(toc.update(), toc.awardItems(), ToList(toc.getAwardMailIds()));
}

// ---- deleting

void MailCtrl::TosDeleteMail(int64_t mailId) {
    GameContext::NetClient->Request<Proto::MailDeleteTos>({this, &MailCtrl::TocDeleteMail}, mailId);
}

void MailCtrl::TocDeleteMail(Answer wrapper) {
    auto& toc = wrapper.As<Proto::MailDeleteToc>();
    if (toc.result() != Proto::MailDeleteResultPo::Success)
        return Debugger::LogError("删除邮件失败：{0}", toc.result());
    Delete({toc.mailId()});
}

void MailCtrl::TosOneKeyDelete() {
    GameContext::NetClient->Request<Proto::MailOneKeyDeleteTos>({this, &MailCtrl::TocOneKeyDelete});
}

void MailCtrl::TocOneKeyDelete(Answer wrapper) {
    auto& toc = wrapper.As<Proto::MailOneKeyDeleteToc>();
    if (toc.result() != Proto::MailOneKeyDeleteResultPo::Success)
        return Debugger::LogError("一键删除失败：{0}", toc.result());
    // The ids come from the server's answer, so the panel drops just the mails that it reports as
    // deleted.
    Delete(ToList(toc.deleteMailIds()));
}

} // namespace Tessar
