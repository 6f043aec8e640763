/*
 * Gives the clips of a cutscene their effect. Each asset's CreateBehaviour copies its settings
 * into a new behaviour, and OnStart then acts on the TimeLineManager, the UI, the guide or the
 * hero. A clip can start several times in one play, so those that mustn't repeat are wrapped in
 * Once or keep a flag of their own.
 */
#include "guide/time_line_clips.h"

#include "app/game_context.h"
#include "foundation/debugger.h"
#include "guide/guide_manager.h"
#include "guide/time_line_ctrl.h"
#include "guide/time_line_manager.h"
#include "ui/ui.h"
#include "ui/ui_hud.h"
#include "ui/ui_main.h"
#include "units/player.h"

namespace Tessar {
namespace {

using platform::ClipBehaviour;

struct ShowTalkPlayableBehaviour : ClipBehaviour {
    std::string text, speaker;
    platform::Ref<platform::Transform> m_ShwoTalkPos;
    platform::Ref<UIHUD> m_UIHUD;
    bool _hasShowed = false;

    ShowTalkPlayableBehaviour(std::string text, std::string speaker)
        : text(std::move(text)), speaker(std::move(speaker)) {}

    void OnStart() override {
        auto& manager = TimeLineManager::Instance();
        // The flag is set only when everything needed was there, so a start that failed can be
        // tried again by the next one.
        if (_hasShowed || !manager.CurTimelineCtrl) return;
        // The speaker is looked up by name below the cutscene: "Robot" would be sought as
        // "TimeLine/Robot".
        m_ShwoTalkPos = manager.CurTimelineCtrl->transform->Find("TimeLine/" + speaker);
        if (!m_ShwoTalkPos) return utils::Debugger::LogError("在本次剧情中，名称为{0}的角色不存在，请检查", speaker);
        UI::Open(UI::HUD);
        m_UIHUD = UI::Panel<UIHUD>();
        if (!m_UIHUD) return;
        // Each speaker has one bubble, kept under his transform's id. The old one goes even if the
        // new text is empty, so an empty clip silences him.
        manager.HideTalk(m_ShwoTalkPos);
        if (!text.empty()) manager.TimelineTalkMap[m_ShwoTalkPos->Id()] = m_UIHUD->ShowTalkHud(text, {0, 0, 0, 1});
        _hasShowed = true;
        // Puts the bubble over the speaker at once, without waiting for the next frame.
        OnFrame(0);
    }

    void OnFrame(float) override {
        if (text.empty() || !m_ShwoTalkPos || !m_UIHUD) return;
        auto& bubbles = TimeLineManager::Instance().TimelineTalkMap;
        // Looked up anew each frame, because another clip may have replaced or removed the
        // speaker's bubble since.
        auto bubble = bubbles.find(m_ShwoTalkPos->Id());
        if (bubble != bubbles.end() && bubble->second != -1)
            m_UIHUD->MoveTalkHud(bubble->second, m_ShwoTalkPos->position() + platform::Up);
    }
};

struct ShowUIPlayableBehaviour : ClipBehaviour {
    TimeLineHandleUI HandleUI;
    explicit ShowUIPlayableBehaviour(TimeLineHandleUI handleUI) : HandleUI(handleUI) {}

    void OnStart() override {
        auto main = UI::Panel<UIMain>();
        if (HandleUI == TimeLineHandleUI::SHOWUI) {
            if (main) main->ShowAllProps();
        } else if (HandleUI == TimeLineHandleUI::SHOWHURT) {
            // The hero really pays for this, apart from what the panel shows. The panel shows it
            // even without a hero.
            if (GameContext::hero) {
                GameContext::hero->CostShild(5);
                GameContext::hero->CostHealth(2);
            }
            if (main) main->ShowHurt();
        }
    }
};

// What happens once in each play, however often the clip starts.
struct Once : ClipBehaviour {
    platform::Action action;
    bool done = false;
    explicit Once(platform::Action action) : action(std::move(action)) {}
    void OnStart() override {
        // The flag is set before the action runs, so an action that leads to another start of this
        // clip doesn't repeat itself.
        if (!std::exchange(done, true)) action();
    }
};

void Pause(bool canTouchResume, bool pauseAllGame) {
    auto& manager = TimeLineManager::Instance();
    manager.CanTouchResume = canTouchResume;
    if (manager.CurTimelineCtrl) manager.CurTimelineCtrl->PauseTimeLine();
    // Set in both cases, with false when only the cutscene is to stop.
    manager.PauseHold.Set(pauseAllGame);
}

void CallScript(int entry) {
    auto& manager = TimeLineManager::Instance();
    // Marked before the call, because the script may stop this cutscene or start another, and the
    // mark belongs to the one that called.
    if (manager.CurTimelineCtrl) manager.CurTimelineCtrl->HasCalledScript = true;
    manager.InvokeCallBackFunction(entry);
}

struct HandlePlayerInput : ClipBehaviour {
    HandleInput input;
    explicit HandlePlayerInput(HandleInput input) : input(input) {}
    void OnStart() override {
        auto hero = GameContext::hero;
        if (!hero) return;
        // Input goes off first in every case; only Enable turns it on again.
        hero->SetEnableInput(false);
        if (input == HandleInput::Enable) hero->SetEnableInput(true);
    }
};

struct StopTimeLineBehave : ClipBehaviour {
    void OnStart() override { TimeLineManager::Instance().StopTimeLine(); }
};

} // namespace

using Behaviour = std::shared_ptr<ClipBehaviour>;

// A new behaviour each time, so its flag starts out clear.
Behaviour ShowTalkPlayableAsset::CreateBehaviour() const {
    return std::make_shared<ShowTalkPlayableBehaviour>(showTalkText, showTalkChar);
}
Behaviour ShowUIPlayableAsset::CreateBehaviour() const {
    return std::make_shared<ShowUIPlayableBehaviour>(TimeLineHandleUI);
}
Behaviour ShowHandleTip::CreateBehaviour() const {
    // The step is captured by value, so the behaviour doesn't need the asset later. The field
    // GuideStep hides the enum of that name here, hence Tessar:: in the test.
    return std::make_shared<Once>([step = GuideStep] {
        if (step != Tessar::GuideStep::None) GuideManager::Instance().ShowGuide(step);
    });
}
Behaviour PauseTimeLineAsset::CreateBehaviour() const {
    return std::make_shared<Once>([touch = canTouchResume, all = pauseAllGame] { Pause(touch, all); });
}
Behaviour TimelineCallFunAsset::CreateBehaviour() const {
    return std::make_shared<Once>([entry = callBackFuncId] { CallScript(entry); });
}
Behaviour HandlePlayerInputAsset::CreateBehaviour() const { return std::make_shared<HandlePlayerInput>(HandleInput); }
Behaviour StopTimeLineAsset::CreateBehaviour() const { return std::make_shared<StopTimeLineBehave>(); }

} // namespace Tessar

// Every clip asset defined above has its line here, outside the namespace and with its full name.
RECORD(Tessar::ShowTalkPlayableAsset)
RECORD(Tessar::ShowUIPlayableAsset)
RECORD(Tessar::ShowHandleTip)
RECORD(Tessar::PauseTimeLineAsset)
RECORD(Tessar::TimelineCallFunAsset)
RECORD(Tessar::HandlePlayerInputAsset)
RECORD(Tessar::StopTimeLineAsset)
