// Gift codes, mails and the shop, as a player uses them, against the local server.

#include "app/arrival.h"
#include "foundation/player_prefs_util.h"
#include "guide/boss_train_helper.h"
#include "guide/boss_train_vo.h"
#include "hall/award_stations.h"
#include "net/proto/shop_generated.h"
#include "platform/core/time.h"
#include "platform/ui/button.h"
#include "platform/ui/cell_list.h"
#include "platform/ui/input_field.h"
#include "platform/ui/text.h"
#include "services/ads_ctrl.h"
#include "services/game_ctrl.h"
#include "services/item_vo.h"
#include "services/mail_ctrl.h"
#include "services/package_mgr.h"
#include "services/shop_ctrl.h"
#include "services/training_vo.h"
#include "tests/support/at_the_server.h"
#include "tests/support/message.h"
#include "ui/ui.h"
#include "ui/ui_dialog.h"
#include "ui/ui_difficulty_select.h"
#include "ui/ui_get_award_effect.h"
#include "ui/ui_gift_code.h"
#include "ui/ui_hud_tip.h"
#include "ui/ui_item_grid.h"
#include "ui/ui_mail.h"
#include "ui/ui_main.h"
#include "ui/ui_main_func.h"
#include "ui/ui_play_entrance.h"
#include "ui/ui_shop.h"
#include "ui/ui_shop_item_detail.h"

namespace Tessar {
namespace {

// Each test begins with an empty mail box, since the constructor takes away what the server has
// put there. What a test sends is therefore all it finds, and counts and positions in the list can
// be checked exactly.
struct MailAndShopTest : AtTheServer {
    MailAndShopTest() {
        server.ForEachPlayer([this](Server::Player& player) {
            // The exchange leaves an empty list with the player while the loop walks over the old
            // one. The texts are joined without anything between them, so a test can look for a
            // part of them but not compare the whole.
            for (auto& mail : std::exchange(player.state.mails, {})) welcome += mail->content;
        });
    }
    // The message on the screen, which is then agreed to.
    std::string Told() {
        Wait([] { return UI::IsOpened(UI::Dialog); });
        auto dialog = UI::Panel<UIDialog>();
        // Copied before OnOK, so that the answer doesn't depend on what becomes of the dialog once
        // it is agreed to.
        std::string text = dialog->tipText->text;
        dialog->OnOK();
        return text;
    }
    void Send(const char* subject, const Proto::AwardPoT& award) {
        server.ForEachPlayer([&](Server::Player& player) {
            // A mail takes its award over as a unique_ptr, so each player needs a copy of his own;
            // the caller's award stays whole and can be sent again.
            player.SendMail(subject, "多谢支持", std::make_unique<Proto::AwardPoT>(award));
        });
    }
    platform::Ref<UIMail> OpenMail() {
        // While this is 0 the request is answered by a dialog, and the mail panel waited for below
        // would not open.
        PlayerPrefsUtil::SetInt(GamePlayerPrefs::GUIDESCENE, 1);
        // Nothing here opens the panel itself: it comes up when the server's answer has arrived,
        // hence the wait.
        MailCtrl::Instance().TosGetMail();
        Wait([] { return UI::IsOpened(UI::Mail); });
        return UI::Panel<UIMail>();
    }

    std::string welcome; // what a new player finds in his mails
};

// Submits four times: nothing, a wrong code, the right one and the right one again. The empty one
// gets a tip, the other three a dialog, which Told reads and closes.
TEST_F(MailAndShopTest, AGiftCodeWorksOnce) {
    EXPECT_THAT(welcome, testing::HasSubstr("WELCOME"));
    auto panel = UI::Open<UIGiftCode>();
    panel->Submit();
    EXPECT_EQ(UI::Panel<UIHUDTip>()->hudTipQueue.back().hudTipStr, "礼包码不能为空");
    panel->codeField->text = "hello";
    panel->Submit();
    EXPECT_EQ(Told(), "礼包码错误");
    EXPECT_TRUE(panel->IsOpen());
    // Brings the gift button up before the code is accepted, so that its absence further down
    // shows that success has hidden it.
    UI::Panel<UIMain>()->ShowGiftPanel();
    // The blank at the end must do no harm either.
    panel->codeField->text = "welcome "; // as the first mail names it, in small letters
    panel->Submit();
    EXPECT_EQ(Told(), "成功获取礼包，请前往邮件查收");
    EXPECT_FALSE(panel->IsOpen());
    // This mark also decides whether the keys still point to the gift, as
    // TheKeysShowThatAGiftWaits goes through in detail.
    EXPECT_EQ(PlayerPrefsUtil::GetInt(GamePlayerPrefs::GETGIFT), 1);
    Seconds(0.5f);
    EXPECT_FALSE(UI::Panel<UIMain>()->_giftObj->activeSelf()) << "he has it";
    UI::Open<UIGiftCode>();
    panel->Submit(); // it's still there
    EXPECT_EQ(Told(), "礼包码已被使用");
    // The empty field leaves no error, so there are two entries for three refusals, in the order
    // in which they happened.
    EXPECT_THAT(log.TakeErrors(), testing::ElementsAre("礼包码获取失败：NotValidCode", "礼包码获取失败：GiftCodeUsed"));
}

// The game and the server both begin with the same counts, 5 for the training and 3 for the boss.
// After the day has passed, the panel has to show all entries as open again.
TEST_F(MailAndShopTest, ANewDayBringsNewEntries) {
    GameContext::worldDifficulty = 1;
    GameContext::training = std::make_shared<TrainingVo>();
    GameContext::bossTrainData = std::make_shared<BossTrainVo>();
    GameContext::training->challengeCount = 5;
    GameContext::bossTrainData->challengeCount = 3;
    server.ForEachPlayer([](Server::Player& player) {
        player.Game().training->challengeInfo->count = 5;
        player.Game().bossTrain->challengeCount = 3;
    });
    // In milliseconds. A whole day crosses a midnight whatever the hour at which the test runs,
    // and 86,400,000 still fits an int.
    server.PassTime(24 * 60 * 60 * 1000);
    auto panel = UI::Open<UIPlayEntrance>();
    // The wait is itself the check: both texts must be right at the same moment.
    Wait([&] { return panel->stageInfo->text == "可进入次数5/5" && panel->bossInfo->text == "可进入次数3/3"; });
}

// The game believes in a difficulty that the server doesn't know of, so it asks to enter and is
// refused. Both ways in have to end alike: one error, a tip, the home scene, a hero who can be
// moved, and no room left on the server.
TEST_F(MailAndShopTest, WhomTheServerKeepsOutOfATrialFindsHimselfAtHomeAndKnowsWhy) {
    GameContext::worldDifficulty = 1; // as only the game thinks
    GameContext::training = std::make_shared<TrainingVo>();
    GameContext::bossTrainData = std::make_shared<BossTrainVo>();
    GameCtrl::Instance().Init();
    for (auto enter : {platform::Action([] { UI::Open<UIDifficultySelect>()->OnButtonEnterClick(); }),
                       platform::Action([] { BossTrainHelper::Begin(1); })}) {
        enter();
        Wait([&] { return log.errors.size() == 1; });
        // The second round waits for one error as well. If the first stayed in the log, that wait
        // would be over before the server had answered.
        log.TakeErrors();
        Wait([] { return UI::IsOpened(UI::UIBroadcastTip); });
        // Closed for the same reason: a tip left open would pass for that of the second round.
        UI::Close(UI::UIBroadcastTip);
        // A fatal failure inside a helper ends just the helper; this macro ends the test too.
        ASSERT_NO_FATAL_FAILURE(LoadInto("home"));
        Seconds(8);
        EXPECT_TRUE(hero->EnableInput());
        server.ForEachPlayer([](Server::Player& player) {
            EXPECT_EQ(player.Info().sceneType, Proto::SceneTypePo::Hall);
            EXPECT_FALSE(player.Game().roomCopy);
        });
    }
}

// Goes through the expected rule: with GUIDESCENE 0 nothing shows; with 1 the keys show if the
// code isn't used yet (GETGIFT 0) or if SetMailBtnState is told true. So 0 with false shows, 1
// with false doesn't, 1 with true does.
TEST_F(MailAndShopTest, TheKeysShowThatAGiftWaits) {
    auto main = UI::Panel<UIMain>();
    auto point = main->transform()->Find("HandleSqure/PauseButton/RedPoint")->gameObject();
    auto shows = [&] {
        // The mail button and the red point on the pause button must agree, which is checked anew
        // at each call; that is why one of them is enough as the answer.
        EXPECT_EQ(main->mailBtn->activeSelf(), point->activeSelf());
        return point->activeSelf();
    };
    PlayerPrefsUtil::SetInt(GamePlayerPrefs::GETGIFT, 0);
    PlayerPrefsUtil::SetInt(GamePlayerPrefs::GUIDESCENE, 0);
    main->SetMailBtnState(false);
    EXPECT_FALSE(shows()) << "he can't open his mails yet";
    PlayerPrefsUtil::SetInt(GamePlayerPrefs::GUIDESCENE, 1);
    main->SetMailBtnState(false);
    EXPECT_TRUE(shows()) << "the code in the first mail";
    main->ShowGiftPanel();
    // The gift button leads to the mails, where the code is to be read, and not to the panel where
    // it is typed in.
    main->_giftObj->GetComponent<platform::Button>()->Click();
    Wait([] { return UI::IsOpened(UI::Mail); });
    Seconds(0.5f);
    EXPECT_EQ(platform::time::Scale(), 0);
    EXPECT_FALSE(main->_giftObj->activeSelf()) << "it doesn't stay behind the window";
    UI::Close(UI::Mail);

    PlayerPrefsUtil::SetInt(GamePlayerPrefs::GETGIFT, 1);
    main->SetMailBtnState(false);
    EXPECT_FALSE(shows());
    main->SetMailBtnState(true);
    EXPECT_TRUE(shows());

    // Opened after the state was set, the menu has to take it over; the change below must reach it
    // while it is already open.
    auto menu = UI::Open<UIMainFunc>();
    EXPECT_TRUE(menu->_mailRedPoint->activeSelf());
    main->SetMailBtnState(false); // he took it from there
    Seconds(0.1f);
    EXPECT_FALSE(menu->_mailRedPoint->activeSelf());
}

// Follows three mails of 100 gold through their life: refused before the beginner's part is done,
// listed, one taken, the other two taken at once, then one deleted and the rest deleted together.
TEST_F(MailAndShopTest, MailsGiveWhatTheyHoldAndThenGo) {
    auto& purse = PackageMgr::Instance();
    std::vector<bool> told;
    MailCtrl::Instance().RegisterCheckRewardMailState([&](bool any) { told.push_back(any); });
    PlayerPrefsUtil::SetInt(GamePlayerPrefs::GUIDESCENE, 0);
    MailCtrl::Instance().TosGetMail();
    EXPECT_EQ(Told(), "通过新手阶段前不能打开邮箱哦");

    Proto::AwardPoT gold;
    gold.gold = 100;
    // Sent in this order they are listed the other way round: 三 at 0, 二 at 1, 一 at 2.
    for (auto* subject : {"一", "二", "三"}) Send(subject, gold);
    auto panel = OpenMail();
    ASSERT_EQ(panel->datas.size(), 3u);
    EXPECT_EQ(panel->mailDetailTitle->text, "三") << "the latest comes first";
    EXPECT_EQ(panel->itemContainer->Count(), 1);

    // From 0, any gold in the purse shows that the answer has come.
    purse.gold = 0;
    told.clear(); // the list told, too
    panel->Get();
    Wait([&] { return purse.gold > 0; });
    int after = purse.gold;
    EXPECT_TRUE(panel->deleteBtn->activeSelf() && !panel->getBtn->activeSelf());
    // Two mails still hold something, so taking all at once remains on offer, and the listener is
    // told true below.
    EXPECT_TRUE(panel->oneKeyGetBtn->activeSelf());
    EXPECT_TRUE(UI::IsOpened(UI::GetAwardEffect));
    Wait([&] { return !told.empty(); });
    EXPECT_TRUE(told.back());
    UI::Close(UI::GetAwardEffect);

    // Emptied before the request, so that the wait can't be satisfied by what was told earlier.
    told.clear();
    panel->OneKeyGet();
    Wait([&] { return !told.empty(); });
    EXPECT_FALSE(told.back());
    // Two mails were left with 100 each. The purse has to be up to date by the time the listener
    // is told, for nothing else is waited for.
    EXPECT_EQ(purse.gold, after + 200);
    EXPECT_TRUE(panel->oneKeyDeleteBtn->activeSelf());

    // This is 二. Without it the list is 三, 一, so 一 moves up to 1.
    panel->SetSelect(1);
    panel->Delete();
    Wait([&] { return panel->datas.size() == 2; });
    EXPECT_EQ(panel->datas[1].subject, "一");
    panel->OneKeyDelete();
    Wait([&] { return panel->datas.empty(); });
    EXPECT_TRUE(panel->noMailPanel->activeSelf() && !panel->mailPanel->activeSelf());
}

// The answer is still under way when the game begins afresh. The listener has to hear it, but no
// window may open in the new place.
TEST_F(MailAndShopTest, MailsThatComeLateStayClosedInTheNextPlace) {
    PlayerPrefsUtil::SetInt(GamePlayerPrefs::GUIDESCENE, 1);
    int heard = 0;
    MailCtrl::Instance().RegisterCheckRewardMailState([&](bool) { ++heard; });
    MailCtrl::Instance().TosGetMail();
    Arrival::BeginAfresh();
    // Proves that the answer did arrive; without this wait the check below would hold simply
    // because nothing had come yet.
    Wait([&] { return heard > 0; });
    EXPECT_FALSE(UI::IsOpened(UI::Mail));
}

TEST_F(MailAndShopTest, WhatFindsNoRoomStaysInTheMail) {
    Proto::AwardPoT award;
    award.items.push_back(std::make_unique<Proto::AwardItemPoT>());
    award.items[0]->itemId = 41011;
    // One more than the pack has cells, which is too much even for an empty one, as weapons lie
    // one to a cell.
    award.items[0]->itemNum = PackageMgr::CellLimit + 1;
    Send("太多", award);
    auto panel = OpenMail();
    panel->Get();
    // Waited for here as well, because Told would agree to the dialog before its cancel button
    // could be looked at.
    Wait([] { return UI::IsOpened(UI::Dialog); });
    EXPECT_TRUE(UI::Panel<UIDialog>()->btnCancel->activeSelf());
    EXPECT_EQ(Told(), "背包空间不足，请先清理背包");
    EXPECT_TRUE(panel->getBtn->activeSelf());
}

TEST_F(MailAndShopTest, TheShopSellsWhatTheServerOffers) {
    auto& purse = PackageMgr::Instance();
    // The amounts are raised on the server alone; the game learns of them from the answers to its
    // purchases.
    server.ForEachPlayer([](Server::Player& player) {
        player.Info().diamond = 100000;
        player.Info().gold = 5000000;
    });
    UI::Open(UI::Shop, nullptr, true, Proto::ShopTabTypePo::Gift);
    auto panel = UI::Panel<UIShop>();
    // The three tabs visited here hold 5, 6 and 14 offers. As the counts differ, waiting for one
    // tells that the list of the new tab has replaced the old.
    Wait([&] { return panel->_items->Count() == 5; });
    EXPECT_FALSE(panel->_refreshBtn->activeSelf()) << "there are no other boxes";
    auto row = panel->_items->At<ShopItemView>(2); // for less than usual
    ASSERT_GT(row->Data->discount(), 0);
    row->OnBuyClick();
    EXPECT_TRUE(panel->_itemDetailView->gameObject()->activeSelf());
    // The server still has 100000. Starting from 0, the purse can reach the expected sum only if
    // the answer brings the whole amount left, and not just the price to take off.
    purse.SetPurse({.diamond = 0});
    panel->_itemDetailView->OnBuyClick();
    Wait([&] { return purse.diamond > 0; });
    EXPECT_EQ(purse.diamond, 100000 - ShopPrice::AfterDiscounts(*row->Data));
    EXPECT_EQ(purse.GetItemCountByType(ItemType::Part), 5) << "the gift is opened at once";
    EXPECT_TRUE(UI::IsOpened(UI::GetAwardEffect));
    UI::Close(UI::GetAwardEffect);
    // The row takes up its cover and countdown in the next frame.
    Frame();
    EXPECT_TRUE(row->_cover->activeSelf());
    EXPECT_EQ(row->_leftTimeTxt->text, "60:00");
    row->OnBuyClick();
    EXPECT_FALSE(panel->_itemDetailView->gameObject()->activeSelf()) << "it can't be bought again yet";
    panel->tabBtnGroup.buttons[4]->gameObject()->GetComponent<platform::Button>()->Click();
    Wait([&] { return panel->_items->Count() == 6; });
    EXPECT_EQ(panel->_items->At<ShopItemView>(1)->_price->text->text, "¥6");
    EXPECT_EQ(panel->_items->At<ShopItemView>(1)->_line1Txt->text, "60钻石");

    panel->tabBtnGroup.buttons[1]->gameObject()->GetComponent<platform::Button>()->Click();
    Wait([&] { return panel->_items->Count() == 14; });
    // Held on purpose: as long as this pointer lives, no new item can get the same address, so the
    // comparison below can't mistake a new offer for the old one.
    std::shared_ptr<ItemVo> first = panel->_items->At<ShopItemView>(0)->_itemGrid->PackageItem;
    int gold = purse.gold;
    ASSERT_TRUE(panel->_refreshBtn->activeSelf());
    panel->_refreshBtn->GetComponent<platform::Button>()->Click();
    // Waits for both the payment and the new goods, so that it doesn't matter which of them shows
    // first.
    Wait([&] { return purse.gold < gold && panel->_items->At<ShopItemView>(0)->_itemGrid->PackageItem != first; });
    EXPECT_EQ(purse.gold, gold - 100);
}

TEST_F(MailAndShopTest, FreeDiamondsAreReadyWhenTheirPauseIsOverThoughTheMachineSleptMeanwhile) {
    auto station = platform::scenes::FindComponents<HallAdsTrigger>().at(0);
    AdsCtrl::Instance().TosDailyAwardData();
    Wait([&] { return station->canWatchAd; });
    AdsCtrl::Instance().TosGetDailyAward();
    Wait([&] { return !station->canWatchAd; });
    int pause = station->adsCoolLeftTime;
    // The server counts in milliseconds, the game's real time in seconds. Both jump by the whole
    // pause with no frame in between, as when a machine sleeps.
    server.PassTime(pause * 1000);
    platform::time::PassRealTime(static_cast<float>(pause));
    // One frame has to be enough: the countdown must follow the clock and not add up frames.
    Frame();
    EXPECT_EQ(station->adsCoolLeftTime, 0);
    Wait([&] { return station->canWatchAd; });
}

TEST_F(MailAndShopTest, TheCountdownOfFreeDiamondsNeverGoesUpThoughTheServersClockIsAhead) {
    auto station = platform::scenes::FindComponents<HallAdsTrigger>().at(0);
    AdsCtrl::Instance().TosDailyAwardData();
    Wait([&] { return station->canWatchAd; });
    // Sets the game's clock 2.5 seconds behind the server's. An end reckoned by the server then
    // seems 2.5 seconds too far away, yet the countdown may not begin above the full pause.
    ServerTime::SetLoginServerTime(ServerTime::GetServerTime() - 2500);
    AdsCtrl::Instance().TosGetDailyAward();
    Wait([&] { return !station->canWatchAd; });
    int left = station->adsCoolLeftTime;
    EXPECT_EQ(left, station->adsCoolDown);
    server.PassTime(left * 1000);
    platform::time::PassRealTime(static_cast<float>(left));
    // The condition runs again and again while waiting, so each value is compared with the one
    // before it, until the next diamonds are ready.
    Wait([&] {
        EXPECT_LE(station->adsCoolLeftTime, left);
        left = station->adsCoolLeftTime;
        return station->canWatchAd;
    });
}

// Here the shop's answers are made by hand and given to ShopCtrl directly, so that a test decides
// their content and the moment at which they come.
struct ShopAnswersTest : InTheHall {
    enum { Rifle = 41011, MonthCard = 7001 };

    static std::unique_ptr<Proto::ShopItemPoT> Offer(int itemId, int cell, int price = 100) {
        auto offer = std::make_unique<Proto::ShopItemPoT>();
        offer->item = std::make_unique<Proto::ItemPoT>();
        offer->item->itemId = itemId;
        offer->item->cellId = cell;
        offer->item->weapon = std::make_unique<Proto::WeaponPoT>();
        offer->price = price;
        return offer;
    }
    void Fill(Proto::ShopTabTypePo tab, std::vector<std::unique_ptr<Proto::ShopItemPoT>> offers) {
        Proto::ShopDataTocT toc;
        toc.tabData = std::make_unique<Proto::ShopTabPoT>();
        toc.tabData->type = tab;
        toc.tabData->items = std::move(offers);
        toc.monthCard = std::make_unique<Proto::MonthCardPoT>();
        toc.monthCard->totalDay = 30;
        // In seconds: a day and a minute from now. Begun days count in full, so 86460 / 86400
        // becomes 2; the spare minute keeps a slow test from falling to 1.
        toc.monthCard->endDate = static_cast<int>(ServerTime::GetServerTime() / 1000) + 86400 + 60;
        ShopCtrl::Instance().TocShopTabData(Message<Proto::ShopDataToc>(toc));
    }
    ShopItemView& Row(int index) { return *panel->_items->At<ShopItemView>(index); }

    // Opened before the body of each test, on the weapons; a Fill for another tab isn't shown
    // until that tab is open.
    platform::Ref<UIShop> panel = UI::Open<UIShop>(Proto::ShopTabTypePo::Weapon);
};

TEST_F(ShopAnswersTest, AVendorInTheHallOpensIt) {
    UI::Close(UI::Shop);
    hero->transform()->SetPosition({-10.3f, 0, -1});
    Seconds(0.5f);
    UI::Panel<UIMain>()->DoHandleAction();
    EXPECT_TRUE(panel->IsOpen());
}

// Discounts are applied one after the other: 100 less 20 % is 80, less 10 % is 72, not 70. Halves
// go up: 101 at 50 % is 50.5, so 51. The largest price less 1 % is 2126008810.53, so 2126008811,
// and its product with 99 needs more than 32 bits.
TEST_F(ShopAnswersTest, PricesAreExact) {
    struct {
        int price, discount, monthCard;
        int64_t paid;
    } cases[] = {{100, 0, 0, 100}, {100, 20, 10, 72}, {100, 45, 0, 55},
                 {101, 50, 0, 51}, {100, 100, 0, 0},  {INT32_MAX, 0, 1, 2126008811}};
    for (auto& [price, discount, monthCard, paid] : cases) {
        auto offer = Offer(Rifle, 0, price);
        offer->discount = discount;
        offer->monthCardDiscount = monthCard;
        std::vector<std::unique_ptr<Proto::ShopItemPoT>> offers;
        offers.push_back(std::move(offer));
        Fill(Proto::ShopTabTypePo::Weapon, std::move(offers));
        EXPECT_EQ(Row(0)._price->text->text, std::to_string(paid));
        EXPECT_EQ(Row(0)._line1Txt->text, discount ? "折扣-" + std::to_string(discount) + "%" : "");
        EXPECT_EQ(Row(0)._discountSpecial->activeSelf(), monthCard > 0);
        // The detail view must show the same price as the row.
        Row(0).OnBuyClick();
        EXPECT_EQ(panel->_itemDetailView->_price->text->text, std::to_string(paid));
    }
}

TEST_F(ShopAnswersTest, LateAnswersDisturbNothing) {
    std::vector<std::unique_ptr<Proto::ShopItemPoT>> weapons;
    for (int cell : {0, 1}) weapons.push_back(Offer(Rifle, cell));
    Fill(Proto::ShopTabTypePo::Weapon, std::move(weapons));
    // An answer without offers for a tab that isn't open; if it were applied, the list would be
    // empty.
    Fill(Proto::ShopTabTypePo::Part, {});
    EXPECT_EQ(panel->_items->Count(), 2) << "he has left that tab";

    Row(0).OnBuyClick();
    panel->_itemDetailView->OnBuyClick();
    Row(1).OnBuyClick();
    Proto::ShopBuyTocT bought;
    // Both rows offer the same item, so the cell alone tells which of them was bought. The new
    // price of 70 belongs to cell 0, while the detail view shows cell 1 by now.
    bought.buyItem = Offer(Rifle, 0, 70);
    ShopCtrl::Instance().TocShopBuy(Message<Proto::ShopBuyToc>(bought));
    EXPECT_EQ(Row(0)._price->text->text, "70");
    EXPECT_EQ(Row(1)._price->text->text, "100");
    EXPECT_TRUE(panel->_itemDetailView->gameObject()->activeSelf()) << "he looks at the other one";
}

TEST_F(ShopAnswersTest, AMonthCardTellsItsDays) {
    UI::Open<UIShop>(Proto::ShopTabTypePo::Charge);
    std::vector<std::unique_ptr<Proto::ShopItemPoT>> charges;
    charges.push_back(Offer(MonthCard, 0));
    Fill(Proto::ShopTabTypePo::Charge, std::move(charges));
    EXPECT_EQ(Row(0)._line1Txt->text, "已购买30天");
    EXPECT_EQ(Row(0)._line2Txt->text, "剩余2天");
}

} // namespace
} // namespace Tessar
