/*
 * Keeps the rules by which a player's stored state changes: his creation, the new day, items and
 * their growth, currencies, awards and mail. An item is born in Make, which gives it an oid but no
 * place, and enters the pack through Store, onto a stack or into a free cell. Grant builds on both
 * to give an award whole or not at all, and SaveParts falls back on SendMail when the pack is
 * full. What the client must hear beyond the answer is queued with Push. SetTime has to run before
 * whatever reads the time.
 */
#include "server/player.h"

#include <algorithm>
#include <limits>
#include <set>

#include "foundation/time_util.h"
#include "net/proto/pack_generated.h"
#include "services/common_award_vo.h"
#include "services/item_helper.h"
#include "services/item_vo.h"
#include "services/package_mgr.h"
#include "services/trial.h"

namespace Tessar::Server {

using namespace Proto;

namespace {

constexpr int StartGold = 600, StartDiamond = 100;
constexpr size_t MostMails = 500;

// A stack has a single experience value for all its pieces, so a part that has grown must stay out
// of stacks.
bool IsUsed(const ItemPoT& item) { return item.part && item.part->exp > 0; }

// Year and day of the year in one number, the latter counted from 0: 1 February 2025 gives 2025 *
// 1000 + 31 = 2025031.
int DayOf(int64_t milliseconds) {
    std::tm local = TimeUtil::ToDateTime(milliseconds);
    return (local.tm_year + 1900) * 1000 + local.tm_yday;
}

} // namespace

// Creates every nested object that the methods use without a test; Game, Info and Pack just follow
// the pointers.
Player::Player(const Tables& tables, int userId, bool tutorial, int64_t now) : tables(tables) {
    state.createTime = now;
    state.game = std::make_unique<GamePoT>();
    auto& game = *state.game;
    game.player = std::make_unique<PlayerPoT>();
    game.player->userId = userId;
    game.player->gold = StartGold;
    game.player->diamond = StartDiamond;
    game.player->hp = tables.hp;
    game.player->es = tables.es;
    game.player->ep = tables.ep;
    game.player->sceneType = SceneTypePo::Hall;
    game.pack = std::make_unique<PackPoT>();
    game.pack->packSize = PackageMgr::CellLimit;
    game.guide = std::make_unique<GuidePoT>();
    game.setting = std::make_unique<SettingPoT>();
    game.training = std::make_unique<TrainingPoT>();
    game.training->challengeInfo = std::make_unique<ChallengeInfoPoT>();
    game.bossTrain = std::make_unique<BossTrainPoT>();
    state.ads = std::make_unique<AdsDailyAwardPoT>();
    // Only now, since it writes to the ads, the training and the boss training created above.
    SetTime(now);
    GiveStartSet();
    if (!tutorial) FinishTutorial();
}

void Player::SetTime(int64_t milliseconds) {
    now_ = milliseconds;
    // While the clock was ahead, it may have left times that would never be past.
    auto isAhead = [this](int64_t time) { return time > now_; };
    // With 0 the wait for the second day's award is over; a time in the future would stretch it
    // until the clock caught up.
    if (isAhead(state.createTime)) state.createTime = 0;
    if (isAhead(state.ads->lastTime)) state.ads->lastTime = 0;
    for (auto& tab : state.shop)
        for (auto& offer : tab->items)
            if (isAhead(offer->lastBuyTime)) offer->lastBuyTime = 0;
    std::erase_if(state.purchases, [&](auto& purchase) { return isAhead(purchase->time); });
    int day = DayOf(now_);
    // Any other day counts as new, even an earlier one after the clock was set back.
    if (state.day == day) return;
    state.day = day;
    state.relives.clear();
    state.ads->dateId = day;
    state.ads->count = 0;
    auto& training = *Game().training->challengeInfo;
    auto& bossTrain = *Game().bossTrain;
    training.count = training.resetTimes = bossTrain.challengeCount = bossTrain.resetTimes = 0;
    training.time = bossTrain.challengeCountTime = now_;
}

// An empty list, as a new player has it, means novice. The test has to fit the mark that
// FinishTutorial puts in front.
bool Player::IsNovice() {
    auto& list = Game().guide->guideList;
    return list.empty() || list[0]->value != "True";
}

// The client looks at the first pair only.
void Player::FinishTutorial() {
    if (!IsNovice()) return;
    auto& list = Game().guide->guideList;
    // An older pair of that key may stand further back with another value; it goes, so that the
    // key is there once.
    std::erase_if(list, [](auto& pair) { return pair->key == "Finish"; });
    auto mark = std::make_unique<KeyValuePairPoT>();
    mark->key = "Finish";
    mark->value = "True";
    list.insert(list.begin(), std::move(mark));
}

// Parts mounted on the old weapons go with them, as SaveParts isn't called. If the tables don't
// know the start weapon, Make gives null and he stays without one.
void Player::GiveStartSet() {
    Pack().clear();
    Carried().clear();
    if (auto weapon = Make(tables.startWeaponId, 1)) Carried().push_back(std::move(weapon));
}

// A player without city data counts as having completed step 0. On refusal the tip is queued
// behind the answer, and its text tells a locked trial from one whose tries for today are used up.
bool Player::MayEnter(const Trial& trial, int used) {
    int won = Game().city ? Game().city->maxCompleteStep : 0;
    auto bar = Trial::BarAt(won, used, tables.General(trial.entriesId, 0));
    if (bar == TrialBar::None) return true;
    BroadcastTipTocT push;
    push.tip = trial.name + std::string(bar == TrialBar::Locked ? "在完成开放城市难度1后开启" : "今天的次数已用完");
    Push(push);
    return false;
}

// The list holds pointers, so the result stays good while the list grows or is sorted, but not
// once the item is erased. At and FindWeapon give the same kind of pointer.
ItemPoT* Player::Find(ItemList& list, int oid) {
    auto found = std::ranges::find_if(list, [=](auto& item) { return item->oid == oid; });
    return found == list.end() ? nullptr : found->get();
}

ItemPoT* Player::At(ItemList& list, int cell) {
    auto found = std::ranges::find_if(list, [=](auto& item) { return item->cellId == cell; });
    return found == list.end() ? nullptr : found->get();
}

std::unique_ptr<ItemPoT> Player::Take(ItemList& list, int oid) {
    auto found = std::ranges::find_if(list, [=](auto& item) { return item->oid == oid; });
    if (found == list.end()) return nullptr;
    auto item = std::move(*found);
    // The move left a null in the list. It must not stay there, as the other methods follow each
    // entry without a test.
    list.erase(found);
    return item;
}

ItemPoT* Player::FindWeapon(int oid) {
    auto* item = Find(Carried(), oid);
    if (!item) item = Find(Pack(), oid);
    return item && item->weapon ? item : nullptr;
}

// Gives the lowest gap: with cells 0, 1 and 3 taken it is 2.
int Player::FreeCell() {
    for (int cell = 0; cell < PackageMgr::CellLimit; ++cell)
        if (!At(Pack(), cell)) return cell;
    return -1;
}

// Null for an unknown id or a count below 1. The count isn't held to the row's numMax, so callers
// that may exceed it have to split or clamp first. The oid is used up even if the item is never
// stored.
std::unique_ptr<ItemPoT> Player::Make(int itemId, int count) {
    auto* row = tables.Item(itemId);
    if (!row || count < 1) return nullptr;
    auto item = std::make_unique<ItemPoT>();
    item->oid = state.nextOid++;
    item->itemId = itemId;
    item->itemNum = count;
    switch (row->gType) {
    case ItemType::Part: item->part = std::make_unique<PartPoT>(); break;
    case ItemType::Key:
        item->key = std::make_unique<KeyPoT>();
        // The list must not be empty here, because Random divides by its size.
        if (auto* key = tables.Key(itemId); key && !key->relateAffix.empty())
            item->key->affixId = key->relateAffix[Random(static_cast<int>(key->relateAffix.size()))];
        break;
    case ItemType::Weapon:
        item->weapon = std::make_unique<WeaponPoT>();
        item->weapon->weaponHole = ItemHelper::GetWeaponHole(row->quality);
        if (auto* weapon = tables.Weapon(*row)) item->weapon->affixIds = weapon->affixIds;
        break;
    }
    return item;
}

// Consumes the item in any case, so a caller that needs it after a failure must copy it first. A
// stack takes all pieces or none: with a numMax of 99, a stack of 95 accepts 4, while 5 go to a
// cell of their own. The result may therefore be an older stack with another oid.
ItemPoT* Player::Store(std::unique_ptr<ItemPoT> item) {
    auto* row = Row(*item);
    if (row && ItemHelper::Stacks(*row))
        for (auto& stack : Pack())
            if (stack->itemId == item->itemId && item->itemNum <= row->numMax - stack->itemNum && !IsUsed(*stack) &&
                !IsUsed(*item)) {
                stack->itemNum += item->itemNum;
                return stack.get();
            }
    item->cellId = FreeCell();
    if (item->cellId < 0) return nullptr;
    return Pack().emplace_back(std::move(item)).get();
}

void Player::UseDrug(int itemId, int count) {
    auto raise = [count](int& limit, int first) {
        // Each piece adds 1 up to the highest limit, and a limit is never lowered: with a highest
        // of 122, 120 plus 5 gives 122, while 130 stays 130.
        limit = std::max(limit, std::min(Plus(limit, count), ItemHelper::HighestLimit(first)));
    };
    if (itemId == ItemHelper::MoreHp) return raise(Info().hp, tables.hp);
    if (itemId == ItemHelper::MoreShield) return raise(Info().es, tables.es);
    auto* drug = tables.Drug(itemId);
    // Grant calls this for each awarded item, so whatever isn't a drug ends here without effect.
    if (!drug) return;
    UpdatePlayerAttrTocT push;
    for (auto [attr, value] : {std::pair{PlayerAttrEnumPo::Hp, drug->Hpadd},
                               {PlayerAttrEnumPo::Es, drug->shield},
                               {PlayerAttrEnumPo::Ep, drug->energy}}) {
        if (value <= 0) continue;
        push.attrs.push_back(std::make_unique<PlayerAttrPoT>());
        push.attrs.back()->attr = attr;
        // Only told to the client; the stored limits stay as they are. Three drugs of 20 each send
        // 60.
        push.attrs.back()->values = {Plus(0, int64_t(value) * count)};
    }
    if (!push.attrs.empty()) Push(push);
}

bool Player::Single(ItemPoT& item) {
    if (item.itemNum <= 1) return true;
    auto rest = std::make_unique<ItemPoT>(item);
    // The cell is sought before anything changes, so that a failure leaves the stack and the next
    // oid untouched.
    rest->cellId = FreeCell();
    if (rest->cellId < 0) return false;
    rest->oid = state.nextOid++;
    --rest->itemNum;
    // The given item keeps its oid and cell: a stack of 5 becomes this 1 piece and a new stack of
    // 4.
    item.itemNum = 1;
    UpdatePackTocT update;
    update.pack = std::make_unique<PackPoT>();
    update.pack->items.push_back(std::make_unique<ItemPoT>(*rest));
    Pack().push_back(std::move(rest));
    Push(update);
    return true;
}

// Parts that fit go back to the pack one by one; the rest share a single mail. An award entry
// knows only id and count, so a full copy of each mailed part goes to state.mailedParts, from
// which Grant restores its experience.
void Player::SaveParts(ItemPoT& weapon) {
    if (!weapon.weapon || weapon.weapon->parts.empty()) return;
    UpdatePackTocT update;
    update.pack = std::make_unique<PackPoT>();
    auto rest = std::make_unique<AwardPoT>();
    std::vector<std::unique_ptr<MailedPartT>> returned;
    for (auto& part : weapon.weapon->parts) {
        auto mailed = std::make_unique<MailedPartT>();
        // Copied beforehand, because Store destroys a part that finds no room.
        mailed->item = std::make_unique<ItemPoT>(*part);
        if (auto* stored = Store(std::move(part))) {
            update.pack->items.push_back(std::make_unique<ItemPoT>(*stored));
        } else {
            AddTo(*rest, mailed->item->itemId, 1);
            returned.push_back(std::move(mailed));
        }
    }
    weapon.weapon->parts.clear();
    Push(update);
    if (returned.empty()) return;
    // The id is known only after sending, so the parts are linked to the mail afterwards.
    int64_t mailId = SendMail("背包已满", "武器上的组件已随邮件退回。", std::move(rest));
    for (auto& part : returned) {
        part->mailId = mailId;
        state.mailedParts.push_back(std::move(part));
    }
}

// One bad oid voids the whole sum: one not in the pack, the upgraded item itself, an unsuitable
// item, or one named twice. An empty list isn't valid either.
Player::Materials Player::Weigh(const std::vector<int>& oids, const ItemPoT& upgraded) {
    Materials sum;
    auto* target = Row(upgraded);
    if (!target) return {};
    auto kindOf = [this](const ItemCo& weapon) { return tables.Weapon(weapon); };
    std::set<int> seen;
    for (int oid : oids) {
        auto* item = Find(Pack(), oid);
        auto* row = item ? Row(*item) : nullptr;
        if (!row || oid == upgraded.oid || !ItemHelper::IsMaterial(*row, *target, kindOf) || !seen.insert(oid).second)
            return {};
        // A stack counts whole: 3 pieces of 10 experience each give 30.
        sum.exp = Plus(sum.exp, int64_t(row->addExp) * item->itemNum);
        sum.cost = Plus(sum.cost, int64_t(row->addCost) * item->itemNum);
    }
    sum.valid = !oids.empty();
    return sum;
}

// Each level is an item id of its own, so climbing changes itemId, and the row has to be looked up
// again for the new quality.
void Player::Climb(ItemPoT& item, int& exp, int added) {
    exp = Plus(exp, added);
    item.itemId = ItemHelper::Climb(item.itemId, exp, [this](int id) { return tables.Item(id); });
    auto* row = Row(item);
    if (item.weapon && row)
        item.weapon->weaponHole = std::max(item.weapon->weaponHole, ItemHelper::GetWeaponHole(row->quality));
}

// The sum is taken in 64 bits and then limited: 600 - 700 gives 0, and 2147483000 + 1000 gives
// 2147483647.
int Player::Plus(int total, int64_t change) {
    return static_cast<int>(std::clamp<int64_t>(total + change, 0, std::numeric_limits<int>::max()));
}

// Leaves packItems empty; the caller fills in the items that changed.
std::unique_ptr<UpdateItemPoT> Player::Totals() {
    auto update = std::make_unique<UpdateItemPoT>();
    update->gold = Info().gold;
    update->diamond = Info().diamond;
    update->tzCoin = Info().tzCoin;
    update->yzCoin = Info().yzCoin;
    return update;
}

// Currencies are summed up, but items aren't merged: two calls for the same item make two entries.
void Player::AddTo(AwardPoT& award, int itemId, int count) {
    switch (itemId) {
    case CurrencyItem::Gold: award.gold = Plus(award.gold, count); break;
    case CurrencyItem::Diamond: award.diamond = Plus(award.diamond, count); break;
    case CurrencyItem::YzCoin: award.yzCoin = Plus(award.yzCoin, count); break;
    case CurrencyItem::TzCoin: award.tzCoin = Plus(award.tzCoin, count); break;
    default:
        award.items.push_back(std::make_unique<AwardItemPoT>());
        award.items.back()->itemId = itemId;
        award.items.back()->itemNum = count;
    }
}

void Player::AddGoods(AwardPoT& award, std::string_view goods) {
    for (auto& entry : DropItemConfig::ParseList(goods)) AddTo(award, entry.itemId, entry.itemNum);
}

// Works in two phases. First the items go into the pack, where a lack of room can still be undone;
// drugs, currencies and the clearing of mailed parts follow only when everything has fitted.
std::unique_ptr<UpdateItemPoT> Player::Grant(const AwardPoT& award, int64_t mailId) {
    // A deep copy, as the pack owns its items. It is what the pack goes back to on failure.
    PackPoT before = *Game().pack;
    // A set, because several awards may land on the same stack, which is to be reported once.
    std::set<ItemPoT*> changed;
    auto isMailed = [mailId](auto& part) { return part->mailId == mailId; };
    std::vector<ItemPoT> grown;
    // Taken as copies, so that the originals still wait with the mail if the grant fails.
    for (auto& part : state.mailedParts)
        if (isMailed(part)) grown.push_back(*part->item);
    for (auto& awarded : award.items) {
        auto* row = tables.Item(awarded->itemId);
        if (!row || row->gType == ItemType::Drug) continue;
        for (int left = awarded->itemNum; left > 0;) {
            // Splits into stacks: 250 pieces with a numMax of 99 become 99, 99 and 52. A numMax
            // below 1 counts as 1, or the loop would never end.
            int count = std::clamp(left, 1, std::max(row->numMax, 1));
            auto item = Make(awarded->itemId, count);
            auto same = std::ranges::find(grown, awarded->itemId, &ItemPoT::itemId);
            if (same != grown.end()) {
                item->part = std::make_unique<PartPoT>(*same->part);
                // Each grown part is used once, so that two parts of the same id get back their
                // own experience.
                grown.erase(same);
            }
            auto* stored = Store(std::move(item));
            if (!stored) {
                *Game().pack = std::move(before);
                return nullptr;
            }
            changed.insert(stored);
            left -= count;
        }
    }
    std::erase_if(state.mailedParts, isMailed);
    for (auto& awarded : award.items) UseDrug(awarded->itemId, awarded->itemNum);
    Info().gold = Plus(Info().gold, award.gold);
    Info().diamond = Plus(Info().diamond, award.diamond);
    Info().tzCoin = Plus(Info().tzCoin, award.tzCoin);
    Info().yzCoin = Plus(Info().yzCoin, award.yzCoin);
    auto update = Totals();
    // Walks the pack instead of the set, so that the items come in the pack's order and not by
    // address.
    for (auto& item : Pack())
        if (changed.contains(item.get())) update->packItems.push_back(std::make_unique<ItemPoT>(*item));
    return update;
}

// Without an award it is a plain message. Gives the new mail's id, by which SaveParts links its
// parts.
int64_t Player::SendMail(std::string subject, std::string content, std::unique_ptr<AwardPoT> award) {
    if (state.mails.size() >= MostMails) { // the oldest goes, if possible one with nothing in it
        auto gone = std::ranges::find_if(state.mails, [](auto& mail) { return mail->status != MailStatusPo::NotGet; });
        if (gone == state.mails.end()) gone = state.mails.begin();
        // Before the mail itself is erased, since its id is still read through gone.
        std::erase_if(state.mailedParts, [&](auto& part) { return part->mailId == (*gone)->mailId; });
        state.mails.erase(gone);
    }
    auto mail = std::make_unique<MailPoT>();
    mail->mailId = state.nextMailId++;
    mail->status = award ? MailStatusPo::NotGet : MailStatusPo::AlreadyGet; // else it would count as unread for ever
    mail->subject = std::move(subject);
    mail->content = std::move(content);
    mail->createTime = now_;
    mail->award = std::move(award);
    int64_t mailId = mail->mailId;
    state.mails.push_back(std::move(mail));
    NotifyNewMailTocT push;
    push.mailCount = static_cast<int>(state.mails.size());
    Push(push);
    return mailId;
}

} // namespace Tessar::Server
