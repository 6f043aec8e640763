#include "dungeon/portal_rooms.h"

#include "app/game.h"
#include "app/game_context.h"
#include "app/scene_ctrl.h"
#include "app/scene_main.h"
#include "app/transition_helper.h"
#include "dungeon/dungeon.h"
#include "dungeon/dungeon_helper.h"
#include "dungeon/portal.h"
#include "guide/tech_npc_tip.h"
#include "hall/hub_triggers.h"
#include "net/proto/records_generated.h"
#include "platform/animation/animator.h"
#include "services/training_vo.h"
#include "ui/key_text.h"
#include "ui/ui.h"
#include "ui/ui_dialog.h"
#include "ui/ui_difficulty_select.h"

namespace Tessar {

using platform::Vector3;

// ---- start

void StartRoom::Generate() {
    auto portal = Place(Portal::Path);
    if (portal) Portal::HideNextLevel(portal);
    auto& config = GameContext::game->config;
    if (portal && config.NeedTeleInStart) {
        portal->GetOrAddComponent<EnterCityMode>();
        if (auto animator = portal->GetComponent<platform::Animator>()) animator->SetBool("transport", true);
    }

    Vector3 corner = LocalCenter() * 1.4f;
    if (config.NeedUnLimitedPart) PlaceRobot(corner);
    if (RoomHelper::IsTeaching())
        PlaceRobot(corner + Vector3(0, 1, 0), KeyText::Choose("拖动摇杆\n移动至下一房间", "按WASD键\n移动至下一房间"));
}

// ---- end

void EndRoom::Generate() {
    auto portal = Place(Portal::Path);
    if (!portal) return;
    auto& dungeon = SceneMain::Instance().Dungeon;
    if (dungeon && dungeon->IsInCity()) Portal::HideNextLevel(portal);
    Portal::SetAction(portal, {this, &EndRoom::Leave});
}

namespace {

void GoHome() {
    SceneCtrl::Instance().TosChangeScene(Proto::SceneTypePo::Hall);
    auto& dungeon = SceneMain::Instance().Dungeon;
    if (auto& training = GameContext::training; training && dungeon)
        training->completeDifficulty = std::max(training->completeDifficulty, dungeon->Difficulty());
    if (auto panel = UI::Panel<UIDifficultySelect>()) panel->UpdateDifficulty();
    TransitionHelper::ToHall();
}

void GoOn() {
    RoomHelper::EndTeaching();
    TransitionHelper::ToNextBattle();
}

} // namespace

void EndRoom::Leave() {
    auto& dungeon = SceneMain::Instance().Dungeon;
    if (!dungeon->IsLastLayer()) return UIDialog::Show("进入下一关卡", &GoOn, {}, true);
    if (dungeon->IsInCity()) return Portal::BackToCity();
    UIDialog::Show("恭喜您通关难度" + std::to_string(dungeon->Difficulty()), &GoHome, {}, true);
}

} // namespace Tessar
