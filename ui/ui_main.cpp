#include "ui/ui_main.h"

#include <algorithm>

#include <fmt/format.h>

#include "app/data/affix_config.h"
#include "app/data/carrier_co.h"
#include "app/game_context.h"
#include "app/transition_helper.h"
#include "combat/skills/char_skill.h"
#include "combat/weapons/part.h"
#include "foundation/game_const.h"
#include "foundation/player_prefs_util.h"
#include "foundation/time_util.h"
#include "foundation/virtual_joystick.h"
#include "net/server_time.h"
#include "platform/animation/animator.h"
#include "platform/core/time.h"
#include "platform/tween/tween.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/text.h"
#include "services/setting_vo.h"
#include "units/carrier.h"
#include "units/player.h"

namespace Tessar {

void PropertyInfo::SetWidth(int cur, int max) {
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
} // namespace

// ---- set-up

void UIMain::OnCreate() {
    for (auto* path : {"HurtEffect", "PackBtn/RedPoint", "PackBtn/PackFull", "HomeBtn", "SwitchBtn", "WorldProgress", "MailBtn",
                       "HandleSqure/HandleButton", "TouchMask", "GiftTip", "CopyTimeTxt"})
        Show(path, false);
    ShowBar(carrayInfo, false);
    ShowBossHp(false, 0, 0);

    if (auto handle = transform()->Find("HandleSqure/HandleButton"))
        handle->gameObject()->GetOrAddComponent<platform::Button>()->AddListener({this, &UIMain::DoHandleAction});
    if (auto home = transform()->Find("HomeBtn"))
        home->gameObject()->GetOrAddComponent<platform::Button>()->AddListener(&TransitionHelper::ToHallByDrill);
    if (auto close = transform()->Find("GiftTip/Bg/CloseBtn"))
        close->gameObject()->GetOrAddComponent<platform::Button>()->AddListener({this, &UIMain::HideGiftPanel});
    if (auto progress = transform()->Find("WorldProgress/Text"))
        _worldProgressOriginString = progress->gameObject()->GetComponent<platform::Text>()->text;

    auto stick = transform()->Find("LeftJoystick"), area = transform()->Find("JoystickArea");
    if (!stick || !area) return;
    _leftJoystickOriginPos = stick->localPosition();
    auto through = area->gameObject()->GetOrAddComponent<JoystickThrough>();
    through->OnDownAction = {this, &UIMain::MoveJoystick};
    through->target = stick->gameObject()->GetComponentInChildren<VirtualJoystick>(true);
    UpdateJoystickControl();
}

void UIMain::MoveJoystick(const platform::PointerEvent& event) {
    auto point = platform::ui::ScreenToLocal(transform()->rect(), event.position);
    if (point) transform()->Find("LeftJoystick")->SetLocalPosition({*point, 0});
}

void UIMain::UpdateJoystickControl() {
    bool free = GameContext::setting->GetInt(SettingConst::Joystick_Control, 0) == 1;
    Show("JoystickArea", free);
    if (auto stick = transform()->Find("LeftJoystick"); stick && !free) stick->SetLocalPosition(_leftJoystickOriginPos);
}

void UIMain::OnFrame() {
    if (!isShowHurt) return;
    showHurtime += platform::time::Delta();
    if (showHurtime < showHurtTimer) return;
    isShowHurt = false;
    Show("HurtEffect", false);
}

// ---- small helpers

void UIMain::Show(const char* path, bool show) {
    if (auto child = transform()->Find(path)) child->gameObject()->SetActive(show);
}

void UIMain::SetText(const char* path, const std::string& text) {
    auto child = transform()->Find(path);
    if (auto label = child ? child->gameObject()->GetComponent<platform::Text>() : nullptr) label->text = text;
}

// ---- bars and texts

void UIMain::SetHealth(int health, int maxHealth) { Fill(healthInfo, health, maxHealth); }
void UIMain::SetShild(int shild, int maxShild) { Fill(shildInfo, shild, maxShild); }
void UIMain::SetEnergy(int energy, int maxEnergy) { Fill(energyInfo, energy, maxEnergy); }
void UIMain::SetCarrier(int health, int maxHealth) { Fill(carrayInfo, health, maxHealth); }

void UIMain::SetCarrierState(bool flag) {
    for (auto* bar : {&healthInfo, &shildInfo, &energyInfo}) ShowBar(*bar, !flag);
    ShowBar(carrayInfo, flag);
    if (auto vehicle = GameContext::hero ? GameContext::hero->PlayerCarrier : nullptr)
        SetCarrier(vehicle->CarrierDate.CurHp, vehicle->CarrierDate.OriginCfg->carrierHp);
}

void UIMain::SetShildColor(const platform::Color& color) {
    if (shildInfo.rect) shildInfo.rect->color = color;
}

void UIMain::ShowBossHp(bool show, int hp, int maxHp) {
    if (_bossHpObj) _bossHpObj->SetActive(show);
    if (show && _bossHpBar) _bossHpBar->fillAmount = maxHp > 0 ? static_cast<float>(hp) / static_cast<float>(maxHp) : 0;
}

void UIMain::SetWeaponEnergyCost(int cost) { SetText("HandleSqure/WeaponEnergy", fmt::format("能量消耗：{}", cost)); }

void UIMain::ShowHurt() {
    isShowHurt = true;
    showHurtime = 0;
    Show("HurtEffect", true);
}

void UIMain::UpdateGold(int gold) { SetText("SmartPanel/Coin/Gold/Text", std::to_string(gold)); }
void UIMain::UpdateDiamond(int diamond) { SetText("SmartPanel/Coin/Diamond/Text", std::to_string(diamond)); }
void UIMain::UpdateTzCoin(int tzCoin) { SetText("SmartPanel/Coin/TzCoin/Text", std::to_string(tzCoin)); }
void UIMain::UpdateYzCoin(int yzCoin) { SetText("SmartPanel/Coin/YzCoin/Text", std::to_string(yzCoin)); }

void UIMain::ShowWorldProgress(bool show, float progress, int killBoss, int totalBoss, int) {
    Show("WorldProgress", show);
    if (!show) return;
    int percent = std::min(platform::ToInt(progress * 100), 100);
    SetText("WorldProgress/Text", fmt::format(fmt::runtime(_worldProgressOriginString), percent, killBoss, totalBoss));
}

void UIMain::ShowCopyTime(bool show, const std::string& text) {
    Show("CopyTimeTxt", show);
    if (show) SetText("CopyTimeTxt", text);
}

// ---- skills

platform::Ref<platform::Image> UIMain::SkillMask(int index) const {
    auto mask = transform()->Find(fmt::format("SmartPanel/SkillBtn{}/Skill", index + 1));
    return mask ? mask->gameObject()->GetComponent<platform::Image>() : nullptr;
}

void UIMain::SetSKillInfo(int index, const CharSkillBase& skill) {
    auto button = transform()->Find(fmt::format("SmartPanel/SkillBtn{}", index));
    if (!button) return;
    SetSkillMaskEnable(index - 1, false);
    button->gameObject()->SetActive(true);
    if (auto icon = button->Find("Icon"))
        if (auto image = icon->gameObject()->GetComponent<platform::Image>()) image->sprite = skill.GetSkillIcon();
}

void UIMain::SetSkillMaskEnable(int index, bool enable) {
    auto mask = SkillMask(index);
    if (!mask) return;
    mask->gameObject()->SetActive(enable);
    mask->fillAmount = 1;
}

void UIMain::FreshSkillCdMask(int index, float value) {
    if (auto mask = SkillMask(index)) mask->fillAmount = value;
}

void UIMain::SetSkillAni(bool flag) {
    auto button = transform()->Find("SmartPanel/SkillBtn1");
    if (auto animator = button ? button->gameObject()->GetComponent<platform::Animator>() : nullptr) animator->SetEnabled(flag);
}

void UIMain::SetPartInfo(const std::vector<platform::Own<Part>>& parts) {
    auto list = transform()->Find("PartListErea");
    for (int i = 0; list && i < list->ChildCount(); ++i) {
        auto slot = list->GetChild(i)->gameObject();
        auto* part = i < static_cast<int>(parts.size()) ? parts[i].get() : nullptr;
        slot->SetActive(part != nullptr);
        if (auto icon = slot->GetComponentInChildren<platform::Image>(true); icon && part) icon->sprite = part->CfgData->icon;
    }
}

// ---- what the hero can do where he stands

void UIMain::SetHandleAction(HandleType handleType, platform::Action action) {
    auto known = std::ranges::find(_handleActions, handleType, [](auto& entry) { return entry.first; });
    if (!action && known != _handleActions.end()) _handleActions.erase(known);
    else if (action && known != _handleActions.end()) known->second = std::move(action);
    else if (action) _handleActions.emplace_back(handleType, std::move(action));
    SetHandleMode(HaveHandleAction() ? HandleMode::HANDLE : HandleMode::FIRE);
}

void UIMain::SetHandleMode(HandleMode mode) {
    auto button = transform()->Find("HandleSqure/HandleButton");
    if (mode == handleMode || !button) return;
    handleMode = mode;
    button->gameObject()->SetActive(mode == HandleMode::HANDLE);
    if (mode == HandleMode::HANDLE) button->SetAsLastSibling();
}

void UIMain::DoHandleAction() {
    if (_handleActions.empty()) return;
    auto action = _handleActions.front().second; // it may take itself back
    action();
}

// ---- parts of the screen

void UIMain::HideAllMainProps() {
    for (auto* path : {"LeftJoystick", "HandleSqure", "CharacterInfoBox", "SmartPanel", "WorldProgress"}) Show(path, false);
}
void UIMain::ShowAllProps() {
    for (auto* path : {"LeftJoystick", "HandleSqure", "CharacterInfoBox", "SmartPanel"}) Show(path, true);
}
void UIMain::ShowHomeBtn(bool show) { Show("HomeBtn", show); }
void UIMain::SetSwitchBtnState(bool flag) { Show("SwitchBtn", flag); }
void UIMain::SetCoinBtnState(bool flag) { Show("SmartPanel/Coin", flag); }
void UIMain::SetPackBtnState(bool flag) { Show("PackBtn", flag); }
void UIMain::SetPackRedPoint(bool flag) { Show("PackBtn/RedPoint", flag); }
void UIMain::SetPackFullObJ(bool flag) { Show("PackBtn/PackFull", flag); }
void UIMain::SetMailBtnState(bool flag) { Show("MailBtn", flag); }
void UIMain::EnableTouchMask(bool enable) { Show("TouchMask", enable); }

void UIMain::ShowGiftPanel() {
    using platform::Ease;
    auto tip = transform()->Find("GiftTip");
    if (!tip) return;
    platform::tween::Kill(tip);
    tip->SetLocalScale(platform::Vector3(0));
    tip->gameObject()->SetActive(true);
    auto to = [tip](float scale) { return platform::tween::Scale(tip, scale, 0.2f).SetEase(Ease::InOutCirc); };
    platform::tween::Sequence().Append(to(1.2f)).Append(to(0.8f)).Append(to(1));
    int64_t now = ServerTime::Exist() ? ServerTime::GetServerTime() : TimeUtil::GetTimeStamp(false); // also without a server
    PlayerPrefsUtil::SetString(GamePlayerPrefs::GIFTTIPTIME, std::to_string(now));
}

void UIMain::HideGiftPanel() { Show("GiftTip", false); }

} // namespace Tessar

RECORD(Tessar::PropertyInfo)
RECORD(Tessar::UIMain)
