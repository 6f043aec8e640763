/*
 * Offers a dead hero his revival in one of two ways. With a server and outside the tutorial, Open
 * asks for today's counts, FreshReliveBtnState brings up the buttons when they come, and a tap
 * sends one request. Otherwise ShowLocalOffer shows a single button at a price worked out here,
 * and OnRelive takes it from the purse. Both ways share _asked, which the first accepted tap sets
 * and which Open or OnRefused clears.
 */
#include "ui/ui_relive.h"

#include <utility>

#include <fmt/format.h>

#include "app/data/general.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "app/scene_ctrl.h"
#include "app/transition_helper.h"
#include "city/city_area_block_manager.h"
#include "foundation/game_const.h"
#include "foundation/player_prefs_util.h"
#include "guide/boss_train_vo.h"
#include "net/proto/common_generated.h"
#include "net/proto/records_generated.h"
#include "platform/ui/text.h"
#include "services/analytics_sdk.h"
#include "services/battle_ctrl.h"
#include "services/package_mgr.h"
#include "ui/ui.h"
#include "ui/ui_dialog.h"
#include "ui/ui_main.h"
#include "units/player.h"

namespace Tessar {

using Proto::ReliveTypePo;

namespace {

bool HasServer() { return GameContext::game->config.networkMode; }

} // namespace

bool UIRelive::IsNoviceLevel() {
    return GameContext::game->config.needGuide && PlayerPrefsUtil::GetInt(GamePlayerPrefs::GUIDESCENE) == 0;
}

void UIRelive::OnCreate() {
    // Kept because Open overwrites the label, and builds each new text from this one.
    _tip = ReliveTipText->text;
    freeReliveTime = GeneralNumber(GeneralKeyConst::Relive_FreeCount_Id);
    goldReliveTime = GeneralNumber(GeneralKeyConst::Relive_GoldCount_Id);
}

void UIRelive::Open() {
    UIBehaviour::Open();
    _asked = false;
    bool novice = IsNoviceLevel(), asksServer = !novice && HasServer();
    // Empty without a hero or when he has no such number; the tip then stands without a count.
    auto left = GameContext::hero ? GameContext::hero->RelivesLeft() : std::nullopt;
    ReliveTipText->text = novice ? "【镶嵌&升级组件】可以让你变得更强哦"
                          : left ? fmt::format("{}，本次冒险还能复活{}次", _tip, *left)
                                 : _tip;
    _connectedObj->SetActive(asksServer);
    _closeBtn->SetActive(!novice);
    ReliveTipCountText->gameObject()->SetActive(false); // the counts come with the answer
    if (!asksServer) return ShowLocalOffer();
    for (auto& button : {_shareBtn, _goldBtn, _diamondBtn}) button->SetActive(false); // none may move when tapped
    ShowPrices(GeneralNumber(GeneralKeyConst::Relive_CostGold_Id),
               GeneralNumber(GeneralKeyConst::Relive_CostDiamond_Id));
    BattleCtrl::Instance().TosGetPlayerReliveInfo();
}

void UIRelive::ShowPrices(int gold, int diamond) {
    _goldPrice->text = std::to_string(gold);
    _diamondPrice->text = std::to_string(diamond);
}

void UIRelive::FreshReliveBtnState(int free, int share, int gold, int diamond) {
    freeTime = free;
    shareTime = share;
    goldTime = gold;
    diamondTime = diamond;
    _connectedObj->SetActive(false);
    _closeBtn->SetActive(true);
    // The limits are for the day: with 3 free revivals and 1 used the button shows and the text
    // says 2 are left; with 3 used it goes. Diamonds have no limit here.
    _shareBtn->SetActive(freeTime < freeReliveTime);
    _goldBtn->SetActive(goldTime < goldReliveTime);
    _diamondBtn->SetActive(true);
    ReliveTipCountText->gameObject()->SetActive(true);
    ReliveTipCountText->text = freeTime < freeReliveTime ? fmt::format("免费复活剩余：{}次", freeReliveTime - freeTime)
                                                         : "本日免费复活已经用完了";
}

// ---- by the server

bool UIRelive::StartAsking() { return !std::exchange(_asked, true); }

void UIRelive::OnFreeReliveClick() {
    // ShowLocalOffer uses this same button for a revival without a price, so the tap has to go the
    // local way then.
    if (IsNoviceLevel() || !HasServer()) return OnRelive();
    if (!StartAsking()) return;
    BattleCtrl::Instance().TosPlayerRelive(ReliveTypePo::Free);
    // The counts are of revivals already used, so this one is the next: with 2 used it is reported
    // as 3.
    AnalyticsSdk::FreeRelive(freeTime + 1);
}

void UIRelive::OnGoldReliveClick() {
    if (!HasServer()) return OnRelive();
    if (!StartAsking()) return;
    BattleCtrl::Instance().TosPlayerRelive(ReliveTypePo::Gold);
    AnalyticsSdk::GoldRelive(goldTime + 1);
}

void UIRelive::OnDiamondClick() {
    if (!HasServer()) return OnRelive();
    if (!StartAsking()) return;
    BattleCtrl::Instance().TosPlayerRelive(ReliveTypePo::Diamond);
    AnalyticsSdk::DiamondRelive(diamondTime + 1);
}

void UIRelive::OnQuiteRelive() {
    // Read once, so that the scene the server is told of and the one gone to belong together.
    bool novice = IsNoviceLevel();
    SceneCtrl::Instance().TosChangeScene(novice ? Proto::SceneTypePo::None : Proto::SceneTypePo::Hall);
    if (novice) TransitionHelper::ToStart();
    else TransitionHelper::ToHall();
}

// ---- paid here

// In a boss training it depends on the revivals of the run, elsewhere on those in the city, if there is one.
UIRelive::Price UIRelive::LocalPrice() {
    constexpr Price Gold{.gold = 1000}, Diamonds{.diamond = 50};
    if (IsNoviceLevel()) return {};
    if (GameContext::curScene == SceneType::BossTrain) {
        int times = GameContext::bossTrainData ? GameContext::bossTrainData->reliveTimes : 0;
        return times == 0 ? Gold : times == 1 ? Diamonds : Price{};
    }
    // In the city the first revival is free, the second costs 1000 gold, and later ones 50
    // diamonds. Without a city the count stays at zero, and so does the price.
    auto city = OpenCity::CityAreaBlockManager::CurrentCity();
    int times = city ? city->ReliveTimes : 0;
    return times == 0 ? Price{} : times == 1 ? Gold : Diamonds;
}

// One button, for what the revival costs now.
void UIRelive::ShowLocalOffer() {
    auto price = LocalPrice();
    ShowPrices(price.gold, price.diamond);
    // LocalPrice never asks for gold and diamonds at once, so exactly one of the three buttons
    // shows.
    _shareBtn->SetActive(price.gold == 0 && price.diamond == 0);
    _goldBtn->SetActive(price.gold > 0);
    _diamondBtn->SetActive(price.diamond > 0);
}

void UIRelive::OnRelive() {
    if (_asked) return; // the next one may cost more
    auto price = LocalPrice();
    auto& pack = PackageMgr::Instance();
    // Both checks come before StartAsking: a player who can't pay must be able to tap again.
    if (pack.gold < price.gold) return UIDialog::Show("金币不足");
    if (pack.diamond < price.diamond) return UIDialog::Show("钻石不足");
    bool inBossTrain = GameContext::curScene == SceneType::BossTrain;
    // Only the request goes out here; the purse stays as it is.
    if (inBossTrain && !IsNoviceLevel() && HasServer()) { // which takes the price
        if (StartAsking()) BattleCtrl::Instance().TosPlayerRelive();
        return;
    }
    if (!StartAsking()) return;
    auto city = OpenCity::CityAreaBlockManager::CurrentCity();
    // The price was read above, so this raises only the next one. With 1500 gold and one revival
    // behind him the player keeps 500, the count goes to 2, and the next costs 50 diamonds.
    if (city && !inBossTrain && !IsNoviceLevel()) ++city->ReliveTimes;
    // SetPurse gets the new totals and not the differences, so the currency that isn't spent is
    // passed as well.
    pack.SetPurse({.gold = pack.gold - price.gold, .diamond = pack.diamond - price.diamond});
    BattleCtrl::ReliveHero();
}

} // namespace Tessar

RECORD(Tessar::UIRelive)
