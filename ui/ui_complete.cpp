/*
 * Shows the result of a training run and leads back to the hall. SetCompleteInfo fills in the
 * difficulty, the awards and an action; Confirm runs that action, closes the panel, asks the
 * server for the hall, raises the completed difficulty and starts the transition.
 */
#include "ui/ui_complete.h"

#include <algorithm>

#include "app/game_context.h"
#include "app/scene_ctrl.h"
#include "app/scene_main.h"
#include "app/transition_helper.h"
#include "dungeon/dungeon.h"
#include "net/proto/records_generated.h"
#include "platform/tween/tween.h"
#include "platform/ui/cell_list.h"
#include "platform/ui/text.h"
#include "services/award_helper.h"
#include "services/training_vo.h"
#include "ui/ui.h"
#include "ui/ui_get_award_effect.h"

namespace Tessar {

void UIComplete::Open() {
    UIBehaviour::Open();
    backGround->SetLocalScale(platform::Vector3(0));
    platform::tween::Scale(backGround, 1, 0.5f).SetEase(platform::Ease::InOutQuad).SetUnscaled();
}

void UIComplete::SetCompleteInfo(int diffcount, const CommonAwardVo& award, platform::Action action) {
    diffoutInfo->text = "难度" + std::to_string(diffcount);
    constexpr size_t Most = 10; // in two rows
    auto all = AwardHelper::ToFullList(award);
    // The minimum keeps a short list from being padded with empty awards: 13 become 10, while 4
    // stay 4.
    all.resize(std::min(all.size(), Most));
    awards->Fill(all, [](AwardItem& item, const CommonAwardItemVo& won) { item.UpdateItem(won); });
    clickAction = std::move(action);
}

void UIComplete::Confirm() {
    // Emptied before it is called, so a second click can't run it again.
    if (auto action = std::exchange(clickAction, nullptr)) action();
    auto& dungeon = SceneMain::Instance().Dungeon;
    // Read before the way to the hall begins. Without a dungeon it is 0, which can't raise a
    // record of 0 or more.
    int difficulty = dungeon ? dungeon->Difficulty() : 0;
    UI::Close(UI::UICOMPELETE);
    SceneCtrl::Instance().TosChangeScene(Proto::SceneTypePo::Hall);
    // Only ever rises: finishing difficulty 3 after 5 leaves 5.
    if (auto& training = GameContext::training)
        training->completeDifficulty = std::max(training->completeDifficulty, difficulty);
    TransitionHelper::ToHall();
}

} // namespace Tessar

RECORD(Tessar::UIComplete)
