/*
 * Lists a player's mails, hands out what is attached to them and deletes them, singly or all at
 * once. What is attached goes through Player::Grant, which gives a mail's whole award or nothing;
 * the status changes only after that, so a mail that didn't fit can be tried again. Parts in
 * state.mailedParts belong to a mail by its id and have to go when the mail is emptied or deleted.
 */
#include <algorithm>

#include "server/answers.h"

namespace Tessar::Server {

using namespace Proto;

namespace {

// The list owns the mail, so the pointer is good only until that mail is erased. Null when there
// is no such id.
MailPoT* Find(Player& player, int64_t mailId) {
    auto found = std::ranges::find_if(player.state.mails, [=](auto& mail) { return mail->mailId == mailId; });
    return found == player.state.mails.end() ? nullptr : found->get();
}

// Currencies are added up within the limits of Player::Plus, while items are only appended: the
// same item from two mails makes two entries.
void Add(AwardPoT& sum, const AwardPoT& award) {
    sum.gold = Player::Plus(sum.gold, award.gold);
    sum.diamond = Player::Plus(sum.diamond, award.diamond);
    sum.tzCoin = Player::Plus(sum.tzCoin, award.tzCoin);
    sum.yzCoin = Player::Plus(sum.yzCoin, award.yzCoin);
    for (auto& item : award.items) sum.items.push_back(Copy(item));
}

} // namespace

GetMailTocT Answer(Player& player, const GetMailTosT&) {
    GetMailTocT toc;
    for (auto& mail : player.state.mails) toc.mails.push_back(Copy(mail));
    return toc;
}

GetMailAttachmentsTocT Answer(Player& player, const GetMailAttachmentsTosT& tos) {
    GetMailAttachmentsTocT toc;
    if (player.IsNovice()) return Refuse(toc, GetMailAttachmentsResultPo::NoviceCanNotUse);
    auto* mail = Find(player, tos.mailId);
    if (!mail) return Refuse(toc, GetMailAttachmentsResultPo::MailNotFound);
    // This also guards the use of the award below: SendMail gives a mail without an award the
    // status AlreadyGet.
    if (mail->status != MailStatusPo::NotGet) return Refuse(toc, GetMailAttachmentsResultPo::MailAttackmentsAlreadyGet);
    toc.update = player.Grant(*mail->award, mail->mailId);
    if (!toc.update) return Refuse(toc, GetMailAttachmentsResultPo::PackNotEnoughSpace);
    mail->status = MailStatusPo::AlreadyGet;
    toc.mailId = tos.mailId;
    toc.award = Copy(mail->award);
    return toc;
}

MailDeleteTocT Answer(Player& player, const MailDeleteTosT& tos) {
    MailDeleteTocT toc;
    if (player.IsNovice()) return Refuse(toc, MailDeleteResultPo::NoviceCanNotUse);
    if (!Find(player, tos.mailId)) return Refuse(toc, MailDeleteResultPo::NoMail);
    std::erase_if(player.state.mails, [&](auto& mail) { return mail->mailId == tos.mailId; });
    // A mail may be deleted here with its award still in it. Its parts go too, or they would stay
    // in the state with no mail to claim them.
    std::erase_if(player.state.mailedParts, [&](auto& part) { return part->mailId == tos.mailId; });
    toc.mailId = tos.mailId;
    return toc;
}

// What has still something in it stays.
MailOneKeyDeleteTocT Answer(Player& player, const MailOneKeyDeleteTosT&) {
    MailOneKeyDeleteTocT toc;
    if (player.IsNovice()) return Refuse(toc, MailOneKeyDeleteResultPo::NoviceCanNotUse);
    // Parts need no clearing here, as Grant has already erased those of a mail that was emptied.
    std::erase_if(player.state.mails, [&](auto& mail) {
        if (mail->status == MailStatusPo::NotGet) return false;
        toc.deleteMailIds.push_back(mail->mailId);
        return true;
    });
    if (toc.deleteMailIds.empty()) return Refuse(toc, MailOneKeyDeleteResultPo::NoMail);
    return toc;
}

// Takes all that fits.
MailOneKeyGetTocT Answer(Player& player, const MailOneKeyGetTosT&) {
    MailOneKeyGetTocT toc;
    if (player.IsNovice()) return Refuse(toc, MailOneKeyGetResultPo::NoviceCanNotUse);
    bool full = false;
    auto sum = std::make_unique<AwardPoT>();
    std::vector<std::unique_ptr<ItemPoT>> changed;
    for (auto& mail : player.state.mails) {
        if (mail->status != MailStatusPo::NotGet) continue;
        // Each mail is granted by itself, so one that is too big doesn't keep a smaller one after
        // it from being taken.
        auto update = player.Grant(*mail->award, mail->mailId);
        if (!update) {
            full = true;
            continue;
        }
        mail->status = MailStatusPo::AlreadyGet;
        toc.getAwardMailIds.push_back(mail->mailId);
        Add(*sum, *mail->award);
        // A stack of 10 that gets 3 from one mail and 4 from the next is listed twice, with 13 and
        // then with 17.
        std::ranges::move(update->packItems, std::back_inserter(changed)); // a stack's latest state comes last
    }
    // It counts as a success as soon as one mail was taken, even if others didn't fit. Otherwise a
    // mail that was tried in vain gives PackFull, and none to try gives NoMail.
    if (toc.getAwardMailIds.empty())
        return Refuse(toc, full ? MailOneKeyGetResultPo::PackFull : MailOneKeyGetResultPo::NoMail);
    toc.awardItems = std::move(sum);
    toc.update = player.Totals();
    toc.update->packItems = std::move(changed);
    return toc;
}

} // namespace Tessar::Server
