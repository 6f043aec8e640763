/*
 * Draws the main screen during play and decides what its action button does. Other code pushes
 * values in through the setters, while OnFrame only watches the keys and ends the hurt flash.
 * Things the hero can do are kept in _handleActions; each change there, or in waysClosed_, goes
 * through ShowOffer, which switches between the fire and the handle button, and DoHandleAction
 * runs what Offer finds. OnCreate has to come first, as it saves the text, colour and joystick
 * position that later calls go back to.
 */
#include "ui/ui_main.h"

#include <algorithm>

#include <fmt/format.h>

#include "app/data/affix_config.h"
#include "app/data/carrier_co.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/transition_helper.h"
#include "combat/effects/affix_type.h"
#include "combat/skills/affix_skill_ctrl.h"
#include "combat/skills/char_skill.h"
#include "combat/skills/skill.h"
#include "combat/weapons/part.h"
#include "foundation/game_const.h"
#include "foundation/player_prefs_util.h"
#include "foundation/time_util.h"
#include "foundation/virtual_joystick.h"
#include "net/net_proxy.h"
#include "net/proto/shop_generated.h"
#include "net/server_time.h"
#include "platform/core/time.h"
#include "platform/input/input.h"
#include "platform/render/render.h"
#include "platform/tween/tween.h"
#include "platform/ui/cell_list.h"
#include "platform/ui/image.h"
#include "platform/ui/text.h"
#include "platform/ui/touch_point.h"
#include "services/mail_ctrl.h"
#include "services/package_mgr.h"
#include "services/setting_vo.h"
#include "ui/ui.h"
#include "ui/ui_part.h"
#include "units/carrier.h"
#include "units/player.h"

namespace Tessar {

void PropertyInfo::SetWidth(int cur, int max) {
    // A maximum of zero gives an empty bar instead of a division by zero.
    if (rect) rect->fillAmount = max > 0 ? static_cast<float>(cur) / static_cast<float>(max) : 0;
}

namespace {
void Fill(PropertyInfo& bar, int cur, int max) {
    bar.SetWidth(cur, max);
    if (bar.propertyText) bar.propertyText->text = fmt::format("{}/{}", cur, max);
}
void ShowBar(const PropertyInfo& bar, bool show) {
    if (bar.sceneObject) bar.sceneObject->SetActive(show);
}
// Without a hero nobody waits, so actions stay possible then.
bool HeroWaits() { return GameContext::hero && !GameContext::hero->EnableInput(); }
} // namespace

// ---- set-up

void UIMain::OnCreate() {
    constexpr int PartSlots = 6;
    // The label's own text is the format for ShowWorldProgress, which overwrites the label; it has
    // to be saved before that.
    _worldProgressOriginString = _worldProgressTxt->text;
    for (auto& hidden : {hurtImag, packRedPoint, packFullObj, pauseRedPoint, homeBtn, switchBtn, guideSkillAnim,
                         _worldProgressGo, mailBtn, handleBtn_, _touchMask, _giftObj, _copyTimeTxt->gameObject()})
        hidden->SetActive(false);
    if (shildInfo.rect) shieldColor_ = shildInfo.rect->color;
    ShowBar(carrayInfo, false);
    ShowBossHp(false, 0, 0);
    _uiPartRoot->SetCount(PartSlots);
    for (int i = 0; i < PartSlots; ++i) _uiPartRoot->At(i)->SetActive(false);

    auto& pack = PackageMgr::Instance();
    UpdateGold(pack.gold);
    UpdateDiamond(pack.diamond);
    UpdateTzCoin(pack.tzCoin);
    UpdateYzCoin(pack.yzCoin);

    // Saved before UpdateJoystickControl, which may put the stick back to this place.
    _leftJoystickOriginPos = _leftJoystick->transform()->rect()->anchoredPosition;
    auto through = _joystickArea->GetOrAddComponent<JoystickThrough>();
    through->OnDownAction = {this, &UIMain::MoveJoystick};
    through->target = _leftJoystick->GetComponentInChildren<VirtualJoystick>(true);
    UpdateJoystickControl();

    MailCtrl::Instance().RegisterCheckRewardMailState({this, &UIMain::SetMailBtnState});
    if (auto& client = GameContext::NetClient)
        client->RegisterCallback(Proto::ProtoType::NotifyNewMail, {this, &UIMain::OnNewMail});
}

void UIMain::OnDestroy() {
    // Asks Exists first, so that closing down doesn't reach for a MailCtrl that isn't there.
    if (MailCtrl::Exists()) MailCtrl::Instance().UnRegisterCheckRewardMailState({this, &UIMain::SetMailBtnState});
    if (auto& client = GameContext::NetClient) client->UnRegisterCallback(Proto::ProtoType::NotifyNewMail);
}

void UIMain::Open() {
    UIBehaviour::Open();
    // Asked at each opening, so the mail signs don't rest on an old answer.
    MailCtrl::Instance().TosCheckContainRewardMail();
}

void UIMain::MoveJoystick(const platform::PointerEvent& event) {
    auto point = platform::ui::ScreenToLocal(transform()->rect(), event.position);
    // A point that can't be turned into a local one leaves the stick where it is.
    if (point) _leftJoystick->transform()->SetLocalPosition({*point, 0});
}

void UIMain::UpdateJoystickControl() {
    // With the setting at 1 the stick jumps to where the finger comes down in the area; with any
    // other value the area is off and the stick returns to its first place.
    bool free = GameContext::setting->GetInt(SettingConst::Joystick_Control, 0) == 1;
    _joystickArea->SetActive(free);
    if (!free) _leftJoystick->transform()->rect()->SetAnchoredPosition(_leftJoystickOriginPos);
}

void UIMain::OnFrame() {
    using namespace platform::input;
    bool pressesAttack = GetButtonDown("Attack");
    bool steers = GetAxis("LeftHorizontal") != 0 || GetAxis("LeftVertical") != 0;
    // The hit test runs only in frames with an attack press or some steering, as the left side is
    // checked first.
    coversHero = (pressesAttack || steers) && FireButtonIsCovered();
    attackKeyIsTaken = pressesAttack && coversHero;
    if (!isShowHurt) return;
    // Unscaled time lets the flash end even while the game's time is slowed or stopped.
    showHurtime += platform::time::UnscaledDelta();
    if (showHurtime < showHurtTimer) return;
    isShowHurt = false;
    hurtImag->SetActive(false);
}

// ---- keys

void UIMain::OpenPack() { UI::Open(UI::UIPACK); }

void UIMain::OpenPause() { UI::Open(UI::MainFunc); }
void UIMain::OpenGifts() { UI::Open(UI::Shop, nullptr, true, Proto::ShopTabTypePo::Gift); }
void UIMain::OpenMail() {
    HideGiftPanel();
    MailCtrl::Instance().TosGetMail();
}
void UIMain::GoHome() {
    if (!HeroWaits()) TransitionHelper::ToHallByDrill();
}

// ---- bars and texts

void UIMain::SetHealth(int health, int maxHealth) { Fill(healthInfo, health, maxHealth); }
void UIMain::SetShild(int shild, int maxShild) { Fill(shildInfo, shild, maxShild); }
void UIMain::SetEnergy(int energy, int maxEnergy) { Fill(energyInfo, energy, maxEnergy); }
void UIMain::SetCarrier(int health, int maxHealth) { Fill(carrayInfo, health, maxHealth); }

void UIMain::SetCarrierState(bool flag) {
    for (auto* bar : {&healthInfo, &shildInfo, &energyInfo}) ShowBar(*bar, !flag);
    ShowBar(carrayInfo, flag);
    // The carrier's bar is filled at once, or it would show old numbers until its health next
    // changes. Without a hero or a carrier it is left as it was.
    if (auto vehicle = GameContext::hero ? GameContext::hero->PlayerCarrier : nullptr)
        SetCarrier(vehicle->CarrierDate.CurHp, vehicle->CarrierDate.OriginCfg->carrierHp);
}

void UIMain::SetShildColor(const platform::Color& color) {
    // A default colour stands for the bar's own one, saved in OnCreate.
    if (shildInfo.rect) shildInfo.rect->color = color == platform::Color() ? shieldColor_ : color;
}

void UIMain::ShowBossHp(bool show, int hp, int maxHp) {
    if (_bossHpObj) _bossHpObj->SetActive(show);
    if (show && _bossHpBar) _bossHpBar->fillAmount = maxHp > 0 ? static_cast<float>(hp) / static_cast<float>(maxHp) : 0;
}

void UIMain::SetWeaponEnergyCost(int cost) { WeaponEnergyTxt->text = fmt::format("能量消耗：{}", cost); }

void UIMain::ShowHurt() {
    isShowHurt = true;
    // A new hit during the flash starts its time over.
    showHurtime = 0;
    hurtImag->SetActive(true);
}

void UIMain::UpdateGold(int gold) { _goldTxt->text = std::to_string(gold); }
void UIMain::UpdateDiamond(int diamond) { _diamondTxt->text = std::to_string(diamond); }
void UIMain::UpdateTzCoin(int tzCoin) { _tzCoinTxt->text = std::to_string(tzCoin); }
void UIMain::UpdateYzCoin(int yzCoin) { _yzCoinTxt->text = std::to_string(yzCoin); }

void UIMain::ShowWorldProgress(bool show, float progress, int killBoss, int totalBoss, int) {
    _worldProgressGo->SetActive(show);
    if (!show) return;
    // Capped, so a progress of 1.2 still reads 100.
    int percent = std::min(platform::ToInt(progress * 100), 100);
    // The format is known only at run time, hence fmt::runtime. The saved text may use up to three
    // values, in this order: percent, bosses killed, bosses in all.
    _worldProgressTxt->text = fmt::format(fmt::runtime(_worldProgressOriginString), percent, killBoss, totalBoss);
}

void UIMain::ShowCopyTime(bool show, const std::string& text) {
    _copyTimeTxt->gameObject()->SetActive(show);
    if (show) _copyTimeTxt->text = text;
}

// ---- skills

SkillButton* UIMain::SkillAt(int index) {
    // Counts from 0 and ends at skills, the highest button set up so far, so buttons that were
    // never given a skill yield null.
    return index >= 0 && index < static_cast<int>(skills) ? &skillBtns[static_cast<size_t>(index)] : nullptr;
}

void UIMain::SetSKillInfo(int index, const CharSkillBase& skill) {
    // Counts from 1, unlike the mask methods below: index 2 fills skillBtns[1], which they reach
    // as 1.
    if (index < 1 || index > static_cast<int>(skillBtns.size())) return;
    // Has to be raised before SkillAt is asked, which would otherwise return null for a new
    // button.
    skills = std::max(skills, static_cast<size_t>(index));
    auto& button = *SkillAt(index - 1);
    button.icon->sprite = button.mask->sprite = skill.GetSkillIcon();
    button.mask->gameObject()->SetActive(false);
    button.sceneObject->SetActive(true);
}

void UIMain::SetSkillMaskEnable(int index, bool enable) {
    auto* button = SkillAt(index);
    if (!button) return;
    button->mask->gameObject()->SetActive(enable);
    // The mask starts out full; FreshSkillCdMask then sets how much of it is left.
    button->mask->fillAmount = 1;
}

void UIMain::FreshSkillCdMask(int index, float value) {
    if (auto* button = SkillAt(index)) button->mask->fillAmount = value;
}

void UIMain::SetSkillAni(bool flag) { guideSkillAnim->SetActive(flag); }

// ---- parts of the weapon in hand

void UIMain::SetPartInfo(const std::vector<platform::Own<Part>>& parts) {
    for (int i = 0; i < _uiPartRoot->Count(); ++i) {
        // Slots beyond the last part get null, so nothing of the former weapon stays in them.
        // Parts beyond the last slot aren't shown.
        auto* part = i < static_cast<int>(parts.size()) ? parts[static_cast<size_t>(i)].get() : nullptr;
        auto slot = _uiPartRoot->At<UIPart>(i);
        slot->UpdatePart(part);
        ShowCooldown(*slot, part);
    }
}

void UIMain::ShowCooldown(UIPart& slot, const Part* part) const {
    // Cleared first, so each early return below leaves the slot without a cooldown.
    slot.ClearCd();
    auto hero = GameContext::hero;
    auto affix = part && part->CfgData ? part->CfgData->AffixConfig.get() : nullptr;
    if (!hero || !affix || affix->skills.empty()) return;
    if (affix->type == Battle::Affix::AffixType::SuperShield) {
        float left = hero->GetSuperShieldCD();
        // The hero tells the time left, but the slot wants the time gone by: with 3 of 10 seconds
        // left it gets 7 and 10.
        if (left > 0) slot.SetCdInfo(GameConst::SuperShieldCD - left, GameConst::SuperShieldCD);
        return;
    }
    // A slot shows one cooldown, that of the first skill that has any.
    auto cools = std::ranges::find_if(affix->skills, [](auto& skill) { return skill && skill->skillCD > 0; });
    if (cools == affix->skills.end()) return;
    std::shared_ptr<const SkillConfig> skill = cools->get();
    // Matched by id, so the length shown is the one of the skill as the hero has it now; the
    // part's own entry serves if he hasn't got it.
    for (auto& live : hero->Skills) // which may have grown with the part's level
        if (live->skillCfg && live->skillCfg->id == skill->id) skill = live->skillCfg;
    auto& cooldowns = *hero->AffixSkillCtrl;
    if (skill->id > 0 && !cooldowns.CanUseSkill(skill->id, skill->skillCD))
        slot.SetCdInfo(cooldowns.SinceUse(skill->id), skill->skillCD);
}

// ---- what the hero can do where he stands

static const char* NameOf(HandleType type) {
    using enum HandleType;
    switch (type) {
    case Drop:
    case Weapon: return "拾取";
    case Crate: return "打开宝箱";
    case ShopMan: return "购买";
    case SpacePlayer: return "更换角色";
    case WaterCooler: return "补充能量";
    case Gamble: return "抽奖";
    case CrateSelect: return "选择宝箱";
    case FoodBuy: return "用餐";
    case Challenge: return "接受挑战";
    case ShieldUpgrade: return "强化护盾";
    case LevelEnter: return "关卡试炼";
    case CityEnter:
    case GuideCity: return "出发";
    case LevelComplete: return "传送";
    case CityBuildEnter: return "进入副本";
    case Carrier:
    case TankWar: return "驾驶";
    case HallShop: return "商店";
    case BossEnter: return "首领竞技场";
    case BackToHall: return "返回大厅";
    case GetServerAward: return "领取奖励";
    case BossTrain: return "首领试炼";
    case ShowAD: return "免费钻石";
    default: return "使用";
    }
}

// The first usable entry in list order wins, whatever its type. Entries with an empty action are
// freed places and are passed over, as are ways while they are closed. The pointer leads into
// _handleActions and holds only until that changes.
const UIMain::HandleOffer* UIMain::Offer() const {
    auto offered = std::ranges::find_if(_handleActions, [&](auto& entry) {
        bool isWay = entry.type == HandleType::CityBuildEnter || entry.type == HandleType::BossEnter;
        return entry.action && !(isWay && waysClosed_);
    });
    return offered == _handleActions.end() ? nullptr : &*offered;
}

bool UIMain::HaveHandleAction() const { return Offer() != nullptr; }

void UIMain::ShowOffer() {
    auto* offer = Offer();
    // The mode is set even without an offer, since this is what brings the fire button back.
    SetHandleMode(offer ? HandleMode::HANDLE : HandleMode::FIRE);
    if (!offer || !handleName) return;
    handleName->text = NameOf(offer->type);
    // Only a real price is added: ShopMan at 50 reads "购买 $50", and at 0 just "购买".
    if (offer->price > 0) handleName->text += fmt::format(" ${}", offer->price);
}

void UIMain::CloseWays(bool closed) {
    // Closed ways stay in the list and are only passed over, so opening them brings back their
    // offers without a new SetHandleAction.
    waysClosed_ = closed;
    ShowOffer();
}

void UIMain::SetHandleAction(HandleType handleType, platform::Action action) {
    SetHandleAction(handleType, std::move(action), 0);
}

// A new one takes the place that was freed last, as long as there is one.
void UIMain::SetHandleAction(HandleType handleType, platform::Action action, int price) {
    // A type has at most one live entry. A freed place still carries its old type, which is why
    // the action is checked too.
    auto known =
        std::ranges::find_if(_handleActions, [&](auto& entry) { return entry.action && entry.type == handleType; });
    if (known != _handleActions.end()) {
        // An empty action takes the offer back. The entry isn't erased, as that would shift the
        // indexes kept in _freedActions. With Drop at 0 and Crate at 1, taking Drop back frees 0;
        // a ShopMan that comes next lands there and is offered before Crate. Taking back an
        // unknown type changes nothing.
        if (!action) _freedActions.push_back(static_cast<size_t>(known - _handleActions.begin()));
        *known = {handleType, std::move(action), price};
    } else if (action && !_freedActions.empty()) {
        _handleActions[_freedActions.back()] = {handleType, std::move(action), price};
        _freedActions.pop_back();
    } else if (action) {
        _handleActions.push_back({handleType, std::move(action), price});
    }
    ShowOffer();
}

void UIMain::SetHandleMode(HandleMode mode) {
    if (mode == handleMode || !handleBtn_) return;
    handleMode = mode;
    handleBtn_->SetActive(mode == HandleMode::HANDLE);
    // Drawn last among its siblings, so it lies over them.
    if (mode == HandleMode::HANDLE) handleBtn_->transform()->SetAsLastSibling();
}

void UIMain::DoHandleAction() {
    auto* offer = Offer();
    // Offer is asked again at the press, so an offer that has gone meanwhile does nothing.
    if (!offer || HeroWaits()) return;
    // Copied because a SetHandleAction from within the call may overwrite this entry or move the
    // whole list.
    auto action = offer->action; // it may take itself back
    HideGiftPanel();             // whose edge would show behind a window
    action();
}

bool UIMain::FireButtonIsCovered() const {
    if (UI::IsOpened(UI::UIMASK)) return false; // it only hides an arrival: who holds the key already goes on to fire
    // An inactive fire button has no place to test and so counts as not covered.
    auto place = fireBtn->activeInHierarchy() ? platform::ui::MiddleOf(fireBtn->transform()) : std::nullopt;
    auto top = place ? platform::ui::HitTest(*place) : nullptr;
    // Hits on the fire button's own children don't count as cover, nor do those on the handle
    // button, which SetHandleMode brings to the front.
    return top && !top->transform()->IsChildOf(fireBtn->transform()) &&
           !top->transform()->IsChildOf(handleBtn_->transform());
}

// ---- parts of the screen

void UIMain::HideAllMainProps() {
    for (auto& part : mainProps) part->SetActive(false);
    // ShowAllProps doesn't bring this back by itself; ShowWorldProgress does.
    _worldProgressGo->SetActive(false);
}
void UIMain::ShowAllProps() {
    for (auto& part : mainProps) part->SetActive(true);
}
void UIMain::ShowHomeBtn(bool show) {
    homeBtn->SetActive(show);
    auto *home = homeBtn->transform()->rect(), *pack = packBtn->transform()->rect(),
         *mail = mailBtn->transform()->rect();
    // The distance from pack to home is used once more for mail: with pack at -100 and home at
    // -200, mail goes to -300, or to -200 in home's place when that is hidden.
    auto step = home->anchoredPosition - pack->anchoredPosition;
    mail->SetAnchoredPosition(home->anchoredPosition + (show ? step : platform::Vector2(0))); // without a gap
}
void UIMain::SetSwitchBtnState(bool flag) { switchBtn->SetActive(flag); }
void UIMain::SetCoinBtnState(bool flag) { _coinRoot->SetActive(flag); }
void UIMain::SetPackBtnState(bool flag) { packBtn->SetActive(flag); }
void UIMain::SetPackRedPoint(bool flag) { packRedPoint->SetActive(flag); }
void UIMain::SetPackFullObJ(bool flag) { packFullObj->SetActive(flag); }
void UIMain::SetMailBtnState(bool flag) {
    mailHolds_ = flag;
    // HasGift has the last word, so both signs may stay on with a false flag while the gift is
    // still to be taken.
    for (auto& sign : {mailBtn, pauseRedPoint}) sign->SetActive(HasGift());
}
void UIMain::EnableTouchMask(bool enable) { _touchMask->SetActive(enable); }

void UIMain::ChangeVideoLv() {
    constexpr int Levels = 6;
    // Goes round from 0 to 5 and back to 0.
    curLevel = (curLevel + 1) % Levels;
    platform::render::SetQuality(curLevel);
}

bool UIMain::HasGift() const {
    bool mayOpenMails = PlayerPrefsUtil::GetInt(GamePlayerPrefs::GUIDESCENE) != 0;
    // Without a mail that holds something, a gift not yet taken counts too, but only once
    // GUIDESCENE is no longer 0.
    return mailHolds_ || (mayOpenMails && PlayerPrefsUtil::GetInt(GamePlayerPrefs::GETGIFT) == 0);
}

void UIMain::ShowGiftPanel() {
    using platform::Ease;
    auto tip = _giftObj->transform();
    // A HideGiftPanel still under way would otherwise shrink the tip again and switch it off at
    // its end.
    platform::tween::Kill(tip);
    tip->SetLocalScale(platform::Vector3(0));
    tip->gameObject()->SetActive(true);
    auto to = [tip](float scale) { return platform::tween::Scale(tip, scale, 0.2f).SetEase(Ease::InOutCirc); };
    // The tip pops up in three steps of 0.2 seconds each: above its size, below it, then to 1.
    platform::tween::Sequence().Append(to(1.2f)).Append(to(0.8f)).Append(to(1));
    bool online = ServerTime::Exist();
    int64_t now = online ? ServerTime::GetServerTime() : TimeUtil::GetTimeStamp(false);
    // Kept as text because the time has 64 bits.
    PlayerPrefsUtil::SetString(GamePlayerPrefs::GIFTTIPTIME, std::to_string(now));
}

void UIMain::HideGiftPanel() {
    auto tip = _giftObj->transform();
    platform::tween::Kill(tip);
    platform::tween::Scale(tip, 0, 0.3f).SetUnscaled().OnComplete([tip] { // a window may stop time in this very frame
        // Back to full size once it is out of sight, so the tip isn't left at scale 0 for whoever
        // switches it on next.
        tip->SetLocalScale(platform::Vector3(1));
        tip->gameObject()->SetActive(false);
    });
}

} // namespace Tessar

RECORD(Tessar::PropertyInfo)
RECORD(Tessar::SkillButton)
RECORD(Tessar::UIMain)
