/*
 * Fills the menu's widgets from the stored settings at every opening and turns what the player
 * does with them into stored values. OnCreate ties the widgets to the handlers, and Open then
 * shows the account, the settings and the fitting way out. A handler passes its value through
 * CheckSetting, and just a real change goes on to the picture quality, the sound or the stick of
 * the main screen. Leaving, moving the hero and changing the account are questions first: their
 * work sits in the callback of the dialog, which holds a Ref to the menu because it runs later.
 */
#include "ui/ui_main_func.h"

#include "app/audio_manager.h"
#include "app/game_context.h"
#include "app/quality_manager.h"
#include "app/scene_ctrl.h"
#include "app/scene_helper.h"
#include "app/scene_main.h"
#include "app/transition_helper.h"
#include "city/city_area_block_manager.h"
#include "foundation/game_const.h"
#include "foundation/player_prefs_util.h"
#include "guide/boss_train_scene.h"
#include "net/net_proxy.h"
#include "net/proto/records_generated.h"
#include "platform/engine.h"
#include "platform/ui/text.h"
#include "services/analytics_sdk.h"
#include "services/mail_ctrl.h"
#include "services/setting_ctrl.h"
#include "services/setting_vo.h"
#include "ui/ui.h"
#include "ui/ui_dialog.h"
#include "ui/ui_main.h"
#include "units/player.h"
#include "units/walk.h"

namespace Tessar {

namespace {
// ShowSettings and CheckSetting have to use the same defaults. Otherwise a setting that was not
// stored yet would show one value and be compared with another, and choosing a button could be
// dropped as no change.
constexpr int NormalGraphics = 1, FixedStick = 0, HalfVolume = 50;
int Setting(const char* key, int defaultValue) { return GameContext::setting->GetInt(key, defaultValue); }

// Only the city has a centre to go back to, and nobody leaves a fight that way.
bool CanResetPlayerPos() {
    return GameContext::curScene == SceneType::City &&
           !OpenCity::CityAreaBlockManager::Instance().BattleCtrl.CurBattleArea;
}
} // namespace

void UIMainFunc::OnCreate() {
    graphicsBtnGroup.Listen({this, &UIMainFunc::ChooseGraphics});
    controlBtnGroup.Listen({this, &UIMainFunc::ChooseControl});
    bgmBar->OnValueChange = {this, &UIMainFunc::SetBgm};
    effectBar->OnValueChange = {this, &UIMainFunc::SetEffect};
}

void UIMainFunc::Open(const std::any&) {
    Open();
    _accountText->text = std::to_string(GameContext::userId);
    ShowSettings();
    UpdateQuitBtn();
    // Sets the red point at once instead of leaving its old state until the next frame.
    OnFrame();
}

void UIMainFunc::OnFrame() { // it may be taken while the menu waits
    // Without a main screen there is nobody to ask about a gift, and the point is hidden.
    auto main = UI::Panel<UIMain>();
    _mailRedPoint->SetActive(main && main->HasGift());
}

// Each time, as another account has others.
void UIMainFunc::ShowSettings() {
    graphicsBtnGroup.Select(Setting(SettingConst::Graphics, NormalGraphics));
    controlBtnGroup.Select(Setting(SettingConst::Joystick_Control, FixedStick));
    // Volumes are stored as whole percent while the bars run from 0 to 1: a stored 50 puts the bar
    // at 0.5, and SetBgm multiplies by 100 on the way back.
    bgmBar->SetValue(static_cast<float>(Setting(SettingConst::Audio_BGM, HalfVolume)) * 0.01f);
    effectBar->SetValue(static_cast<float>(Setting(SettingConst::Audio_Effect, HalfVolume)) * 0.01f);
}

void UIMainFunc::UpdateQuitBtn() {
    // Either sign of training is enough. Exactly one of the two exit buttons shows, while the
    // button for the position depends on the city alone.
    bool training = SceneMain::Instance().BossTrainScene || SceneHelper::IsTraining();
    _quitCopyBtn->SetActive(training);
    _quitBtn->SetActive(!training);
    _resetPlayerPosBtn->SetActive(CanResetPlayerPos());
}

void UIMainFunc::OnClose() { UI::Close(UI::MainFunc); }

// ---- settings

bool UIMainFunc::CheckSetting(const char* key, int showValue, int defaultValue) {
    // A dragged bar may report many values that come to the same percent. 0.501 and 0.504 both
    // become 50, so the second one ends here and sends nothing.
    if (Setting(key, defaultValue) == showValue) return false;
    SettingCtrl::Instance().Change(key, showValue);
    return true;
}

void UIMainFunc::ChooseGraphics(int index) {
    // The button is marked before the comparison, so it also lights up when the value stays as it
    // was.
    graphicsBtnGroup.Select(index);
    if (CheckSetting(SettingConst::Graphics, index, NormalGraphics)) QualityManager::Instance().Update();
}

void UIMainFunc::ChooseControl(int index) {
    controlBtnGroup.Select(index);
    if (!CheckSetting(SettingConst::Joystick_Control, index, FixedStick)) return;
    if (auto main = UI::Panel<UIMain>()) main->UpdateJoystickControl();
}

void UIMainFunc::SetBgm(float volume) {
    // The order of the two conditions matters: CheckSetting stores the volume as a side effect,
    // and that has to happen even while there is no AudioManager.
    if (CheckSetting(SettingConst::Audio_BGM, platform::ToInt(volume * 100), HalfVolume) && AudioManager::Exist())
        AudioManager::Instance().UpdateBgmVolume();
}

void UIMainFunc::SetEffect(float volume) {
    if (CheckSetting(SettingConst::Audio_Effect, platform::ToInt(volume * 100), HalfVolume) && AudioManager::Exist())
        AudioManager::Instance().UpdateEffectVolumn();
}

// ---- ways to other places

void UIMainFunc::OpenGiftCode() {
    if (PlayerPrefsUtil::GetInt(GamePlayerPrefs::GUIDESCENE) != 0) UI::Open(UI::GiftCode);
    else UIDialog::Show("通过新手阶段前不能打开礼包兑换界面哦");
}

void UIMainFunc::OpenMail() { MailCtrl::Instance().TosGetMail(); }

void UIMainFunc::QuitGame() { UIDialog::Show("是否确认离开游戏？", &platform::Engine::Quit, nullptr, true); }

void UIMainFunc::QuitCopy() {
    platform::Ref<UIMainFunc> self = this;
    UIDialog::Show(
        "是否确认离开关卡？",
        [self] {
            SceneCtrl::Instance().TosChangeScene(Proto::SceneTypePo::Hall);
            TransitionHelper::ToHall();
            self->OnClose();
        },
        nullptr, true);
}

void UIMainFunc::ResetPlayerPos() {
    platform::Ref<UIMainFunc> self = this;
    UIDialog::Show(
        "是否重置角色位置至城市中心？",
        [self] {
            // The menu closes even if the hero cannot be moved any more.
            self->OnClose();
            if (!GameContext::hero || !CanResetPlayerPos()) return; // the question may outlast the city
            constexpr platform::Vector3 Centre(0);
            // If no free place is found near the centre, he is put on the centre itself.
            GameContext::hero->transform()->SetPosition(Walk::FreePlaceNear(Centre).value_or(Centre));
            if (auto city = OpenCity::CityAreaBlockManager::CurrentCity()) {
                auto& block = city->AreaBlocks.front(); // he may come from another one
                // The hero has his new position by now, so the block and grid that are entered
                // belong to the place where he stands.
                auto& streets = OpenCity::CityAreaBlockManager::Instance();
                streets.EnterCityGrid(block, streets.GetCurGridPtHeroPosition(block));
            }
        },
        nullptr, true);
}

void UIMainFunc::SwitchAccount() {
    platform::Ref<UIMainFunc> self = this;
    UIDialog::Show(
        "是否切换账号？\n点“游客登录”可以回到自己的游戏。",
        [self] {
            // Copied before the connection and the scene are given up, so that the logout reported
            // at the end names the account that is being left. An id of 0 or less is not reported.
            int userId = GameContext::userId;
            if (GameContext::NetClient) GameContext::NetClient->Disconnect();
            TransitionHelper::ToStart();
            self->OnClose();
            if (userId > 0) AnalyticsSdk::UserLogout(userId);
        },
        nullptr, true);
}

} // namespace Tessar

RECORD(Tessar::UIMainFunc)
