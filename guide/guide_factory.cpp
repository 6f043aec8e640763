/*
 * Turns a step of the tutorial into a hint that is ready to start. CreateGuideCtrl looks the step
 * up in the Hints table and copies the row into a new GuideCtrl, whose StartGuide the caller still
 * has to run. The click function of the row becomes OverrideGuideAction, and each of these
 * functions ends the hint through GuideManager. GetTipTextCfg is asked later, when the bubble is
 * placed beside the target.
 */
#include "guide/guide_factory.h"

#include "app/audio_manager.h"
#include "app/game.h"
#include "app/game_context.h"
#include "foundation/game_const.h"
#include "guide/guide_manager.h"
#include "guide/time_line_ctrl.h"
#include "guide/time_line_manager.h"
#include "services/item_vo.h"
#include "services/package_mgr.h"
#include "ui/key_text.h"
#include "ui/ui.h"
#include "units/player.h"

namespace Tessar {
namespace {

// What a click does.
void End() { GuideManager::Instance().ExitGuide(); }

void EndAndGoOn() { // with the cutscene that waits
    // Resumed before the hint ends; without a waiting cutscene the click just ends the hint.
    if (auto cutscene = TimeLineManager::Instance().CurTimelineCtrl) cutscene->ResumeTimeLine();
    End();
}

void EndWithMusic() {
    End();
    auto& audio = AudioManager::Instance();
    audio.PlayBGM(audio.BGMConfig->CityId);
}

// For the hints of style Object: the camera was sent to the target before, and is reset once the
// hint is over.
void EndAndLookBack() {
    End();
    GameContext::game->ResSetSublens();
}

struct Hint {
    GuideStep step;
    const char* panel; // null: in the world
    const char* path;
    const char* text;
    bool needMask, playerCanInput, needPause;
    TipTextStyle style;
    int anim;
    void (*click)();
    const char* keyed = "";  // the text where a keyboard plays, see KeyText; empty: the same
    const char* dragTo = ""; // the place in the panel to which the hand drags the target
};

constexpr const char* Main = UI::MAIN;
constexpr const char* Pack = UI::UIPACK;
constexpr const char* PackCells = "PackBg/ItemGroup/Viewport/Content/ItemGrid_";
using enum TipTextStyle;

// A row gives mask, input and pause in this order, so Attack has all three and ClickWeapon none.
// Only the three hints in the pack let game time run on. A row without a keyed text must still
// write "" to reach dragTo, as InlayPart1 does. A step has one row; a second would never be found.
const Hint Hints[] = {
    {GuideStep::Shild, Main, "CharacterInfoBox/Shild", "<color=#00ff54>护盾值:</color>可抵御伤害并随时间慢慢恢复", true,
     false, true, Right, -1, &End},
    {GuideStep::Health, Main, "CharacterInfoBox/Health", "<color=#00ff54>生命值:</color>为零时玩家将会死亡", true,
     false, true, Right, -1, &End},
    {GuideStep::Skill, Main, "SmartPanel/SkillBtn1", "使用技能躲避敌人子弹", true, false, true, Left, -1, &EndAndGoOn,
     "按{Skill1}键躲避敌人子弹"},
    {GuideStep::Attack, Main, "HandleSqure/FireButton", "点击按钮攻击敌人", true, true, true, Attack, -1, &EndWithMusic,
     "按住{Attack}键攻击敌人"},
    {GuideStep::PickUpHp, nullptr, "", "拾取医药箱可以恢复生命值", true, true, true, Right, -1, &End},
    {GuideStep::PickUpWeapon, nullptr, "", "捡取武器可自动装备", true, true, true, Right, -1, &End},
    {GuideStep::ChangeWeapon, Main, "SwitchBtn", "点击切换按钮切换武器", true, true, true, Left, -1, &End,
     "按{SwitchWeapon}键切换武器"},
    {GuideStep::PickUpPart, nullptr, "", "捡取组件可以强化武器", true, true, true, Right, -1, &End},
    {GuideStep::OpenPackage, Main, "PackBtn", "请点击按钮打开背包", true, true, true, Right, -1, &End,
     "按{Pack}键打开背包"},
    {GuideStep::ClickWeapon, Pack, "PackBg/EquipGroup/EquipGrid_0", "点击武器打开组件界面", false, false, false, Right,
     -1, &End},
    {GuideStep::InlayPart1, Pack, "PackBg/ItemGroup/Viewport/Content/ItemGrid_0", "拖动组件至武器镶嵌格中", false,
     false, false, Right, 1, &End, "", "PackBg/ItemInfoBg/PartInfo/WeaponPartGrid"},
    {GuideStep::InToCopy, nullptr, "", "通过门可以进入室内副本", false, false, true, Object, -1, &EndAndLookBack},
    {GuideStep::OutCopy, nullptr, "", "通过传送装置可传送出副本", false, false, true, Object, -1, &EndAndLookBack},
    {GuideStep::JumpToTank, nullptr, "", "靠近坦克可以驾驶", false, false, true, Object, -1, &EndAndLookBack},
    {GuideStep::OpenCrate, nullptr, "", "打开宝箱获得奖励", false, false, true, Object, -1, &EndAndLookBack},
    {GuideStep::ToOpenWorld, nullptr, "", "通过大门进入开放城市", true, false, true, Object, -1, &EndAndLookBack},
    {GuideStep::PickPet, nullptr, "", "捡取无人机可以辅助战斗", false, false, true, Object, -1, &EndAndLookBack},
    {GuideStep::EquipPet, Pack, PackCells, "拖动僚机至副武器格中", false, false, false, Right, 2, &End, "",
     "PackBg/EquipGroup/EquipGrid_1"},
};

int CellOfPet() { // in the pack; -1 when it isn't there
    auto& cells = PackageMgr::Instance().playerPackageItems;
    // Cells can be empty, hence the test for null before the id.
    auto cell =
        std::ranges::find_if(cells, [](auto& item) { return item && item->itemId == GameConst::GuidePetWeaponId; });
    // The position in the list is the number of the cell, so a pet that is third gives 2.
    return cell == cells.end() ? -1 : static_cast<int>(cell - cells.begin());
}

} // namespace

platform::Own<GuideCtrl> GuideFactory::CreateGuideCtrl(GuideStep guideStep,
                                                       platform::Ref<platform::SceneObject> worldProps) {
    auto hint = std::ranges::find(Hints, guideStep, &Hint::step);
    // A step that has no hint gives null, which the caller must expect.
    if (hint == std::end(Hints)) return nullptr;
    auto guide = platform::Make<GuideCtrl>();
    guide->GuideStep = guideStep;
    guide->NeedMask = hint->needMask;
    guide->PlayerCanInput = hint->playerCanInput;
    guide->NeedPause = hint->needPause;
    guide->TipTextStyle = hint->style;
    guide->guideAnimIndex = hint->anim;
    guide->dragTo = hint->dragTo;
    guide->guideText = *hint->keyed ? KeyText::Choose(hint->text, hint->keyed) : hint->text;
    // StartGuide later wraps this so that early clicks don't count.
    guide->OverrideGuideAction = hint->click;
    std::string path = hint->path;
    // A pet in cell 4 makes the path end in ItemGrid_4. Without a pet it ends in ItemGrid_-1, and
    // a path that isn't found leaves the hint without a target.
    if (guideStep == GuideStep::EquipPet) path += std::to_string(CellOfPet());
    // worldProps counts only for a row without a panel.
    guide->GuidePropInfo = hint->panel ? GuidePropInfo(hint->panel, {path}) : GuidePropInfo(worldProps);
    return guide;
}

TipTextCfg GuideFactory::GetTipTextCfg(TipTextStyle style) {
    TipTextCfg cfg;
    if (style == Left || style == Attack) { // the bubble hangs to the left of the hand
        // Bubble and text turn by opposite angles, 90 and -90 here, which cancel out for a text
        // that hangs in the bubble.
        cfg.TipBgAchoredPosition = {0, -35, 0};
        cfg.TipBgRotate = {0, 0, 90};
        cfg.TipTextRotate = {0, 0, -90};
        cfg.textAlignment = platform::TextAnchor::MiddleRight;
    } else if (style == Right || style == Object) {
        cfg.TipBgAchoredPosition = {0, 15, 0};
        cfg.TipBgRotate = {0, 0, -90};
        cfg.TipTextRotate = {0, 0, 90};
        cfg.textAlignment = platform::TextAnchor::MiddleLeft;
    }
    if (style == Attack) {
        // Comes on top of the values shared with Left above. A scale of -1 on both axes amounts to
        // half a turn.
        cfg.guideAnimOffset = {-150, 150};
        cfg.guideAnimScale = {-1, -1, 1};
    } else if (style == Object) {
        cfg.guideAnimOffset = {0, 0};
    }
    return cfg;
}

} // namespace Tessar
