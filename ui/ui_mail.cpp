/*
 * Shows the mail box from its own copy of the mails and passes the player's wishes on to MailCtrl.
 * UpdateView takes a new list, fills the rows and chooses the first mail; SetSelect moves the
 * choice and shows the details. Row i always stands for datas[i], which the choice and the later
 * updates rely on. Get, Delete and the one-key calls change nothing here themselves: the view
 * changes when UpdateReceived, DeleteMails or UpdateView is called.
 */
#include "ui/ui_mail.h"

#include <algorithm>
#include <fmt/format.h>

#include "foundation/time_util.h"
#include "net/proto/mail_generated.h"
#include "platform/ui/cell_list.h"
#include "platform/ui/text.h"
#include "services/award_helper.h"
#include "services/mail_ctrl.h"
#include "ui/ui_item_grid.h"

namespace Tessar {

using Proto::MailStatusPo;

namespace {

bool Among(const std::vector<int64_t>& mailIds, const MailVo& mail) {
    return std::ranges::find(mailIds, mail.mailId) != mailIds.end();
}

} // namespace

void UIMailItem::UpdateView(const MailVo& mail) {
    auto day = TimeUtil::ToDateTime(mail.createTime);
    title->text = mail.subject;
    // tm_year counts from 1900 and tm_mon from 0, so 124 and 0 are shown as 2024/1.
    date->text = fmt::format("{}/{}/{}", day.tm_year + 1900, day.tm_mon + 1, day.tm_mday);
    unread->SetActive(mail.status == MailStatusPo::NotGet);
}

void UIMailItem::Select() { gameObject()->GetComponentInParent<UIMail>()->SetSelect(Index); }

void UIMail::UpdateView(std::vector<MailVo> all) {
    datas = std::move(all);
    noMailPanel->SetActive(datas.empty());
    mailPanel->SetActive(!datas.empty());
    // Without this SetSelect(0) would take the first mail of the new list for the one already
    // shown and leave the old details standing.
    selectIndex = -1;
    if (datas.empty()) return;
    int index = 0;
    mails->Fill(datas, [&](UIMailItem& row, const MailVo& mail) {
        row.Index = index++;
        row.UpdateView(mail);
    });
    content->SetAnchoredPosition({content->anchoredPosition.x, 0});
    SetSelect(0);
    CheckOneKeyBtns();
}

void UIMail::SetSelect(int index) {
    // An index past the end means the last mail: 5 of 3 mails becomes 2. With no mails it becomes
    // -1 and is turned away below.
    index = std::min(index, static_cast<int>(datas.size()) - 1);
    if (index < 0 || index == selectIndex) return;
    selectIndex = index;
    for (int i = 0; i < mails->Count(); ++i) mails->At<UIMailItem>(i)->chosen->SetActive(i == index);
    ShowMailDetail(*Selected());
}

// Points into datas, so it holds only until the list is replaced or mails are erased.
const MailVo* UIMail::Selected() const {
    auto index = static_cast<size_t>(selectIndex);
    return selectIndex >= 0 && index < datas.size() ? &datas[index] : nullptr;
}

const MailVo* UIMail::GetMailVo(int64_t mailId) const {
    auto mail = std::ranges::find(datas, mailId, &MailVo::mailId);
    return mail == datas.end() ? nullptr : &*mail;
}

void UIMail::ShowMailDetail(const MailVo& mail) {
    mailDetailTitle->text = mail.subject;
    mailDetailContent->text = mail.content;
    mailDetailContent->rectTransform()->SetAnchoredPosition({});
    itemContainer->Fill(AwardHelper::AwardToItems(mail.award),
                        [](UIItemGrid& cell, const std::shared_ptr<ItemVo>& item) { cell.SetItem(item); });
    // The status alone decides between the two buttons; a mail without items also has to be
    // received before it can be deleted here.
    bool taken = mail.status == MailStatusPo::AlreadyGet;
    awardGetTipImg->SetActive(taken && itemContainer->Count() > 0);
    deleteBtn->SetActive(taken);
    getBtn->SetActive(!taken);
}

void UIMail::UpdateReceived(const std::vector<int64_t>& mailIds) {
    for (size_t i = 0; i < datas.size(); ++i) {
        if (!Among(mailIds, datas[i])) continue;
        datas[i].status = MailStatusPo::AlreadyGet;
        mails->At<UIMailItem>(static_cast<int>(i))->UpdateView(datas[i]);
    }
    // The details are redrawn directly, since SetSelect ignores the mail that is already chosen.
    if (auto* mail = Selected(); mail && Among(mailIds, *mail)) ShowMailDetail(*mail);
}

void UIMail::DeleteMails(const std::vector<int64_t>& mailIds) {
    std::erase_if(datas, [&](auto& mail) { return Among(mailIds, mail); });
    // Everything is built anew because the row indexes have shifted; the choice goes back to the
    // first mail. The list travels through the by-value parameter, so datas isn't moved onto
    // itself.
    UpdateView(std::move(datas));
}

void UIMail::CheckOneKeyBtns() {
    // One mail not yet received is enough to offer receiving all; deleting all is offered only
    // when none is left.
    bool any = std::ranges::any_of(datas, [](auto& mail) { return mail.status == MailStatusPo::NotGet; });
    oneKeyGetBtn->SetActive(any);
    oneKeyDeleteBtn->SetActive(!any);
}

void UIMail::Get() {
    if (auto* mail = Selected()) MailCtrl::Instance().TosGetMailAttachments(mail->mailId);
}
void UIMail::Delete() {
    if (auto* mail = Selected()) MailCtrl::Instance().TosDeleteMail(mail->mailId);
}
void UIMail::OneKeyGet() { MailCtrl::Instance().TosOneKeyGet(); }
void UIMail::OneKeyDelete() { MailCtrl::Instance().TosOneKeyDelete(); }

} // namespace Tessar

RECORD(Tessar::UIMailItem)
RECORD(Tessar::UIMail)
