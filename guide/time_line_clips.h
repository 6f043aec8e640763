#pragma once
// The clips by which cutscenes act on the game.

#include "guide/guide_step.h"
#include "platform/sequence/sequence.h"

namespace Tessar {

// Somebody says something: a bubble over him until his next line, or the cutscene's end.
struct ShowTalkPlayableAsset : platform::SequenceClip {
    std::string showTalkText; // empty: he falls silent
    std::string showTalkChar; // his name below "TimeLine"
    std::shared_ptr<platform::ClipBehaviour> CreateBehaviour() const override;
    FIELDS_OF(ShowTalkPlayableAsset, platform::SequenceClip, showTalkText, showTalkChar)
};

enum class TimeLineHandleUI {
    SHOWUI,   // all controls of the main screen
    SHOWHURT, // the hero is hit
};
ENUM_NAMES(TimeLineHandleUI, SHOWUI, SHOWHURT)

struct ShowUIPlayableAsset : platform::SequenceClip {
    Tessar::TimeLineHandleUI TimeLineHandleUI = {};
    std::shared_ptr<platform::ClipBehaviour> CreateBehaviour() const override;
    FIELDS_OF(ShowUIPlayableAsset, platform::SequenceClip, TimeLineHandleUI)
};

// Shows a hint of the tutorial.
struct ShowHandleTip : platform::SequenceClip {
    Tessar::GuideStep GuideStep = {};
    std::shared_ptr<platform::ClipBehaviour> CreateBehaviour() const override;
    FIELDS_OF(ShowHandleTip, platform::SequenceClip, GuideStep)
};

// The cutscene waits: for a touch, for a hint to be followed, or for being skipped.
struct PauseTimeLineAsset : platform::SequenceClip {
    bool canTouchResume = false;
    bool pauseAllGame = true; // else the cutscene only counts as paused
    std::shared_ptr<platform::ClipBehaviour> CreateBehaviour() const override;
    FIELDS_OF(PauseTimeLineAsset, platform::SequenceClip, canTouchResume, pauseAllGame)
};

// Runs an entry of the script in time_line_script.cpp.
struct TimelineCallFunAsset : platform::SequenceClip {
    int callBackFuncId = 0;
    std::shared_ptr<platform::ClipBehaviour> CreateBehaviour() const override;
    FIELDS_OF(TimelineCallFunAsset, platform::SequenceClip, callBackFuncId)
};

enum class HandleInput { Enable, DisEnable };
ENUM_NAMES(HandleInput, Enable, DisEnable)

// Whether the hero listens to the player.
struct HandlePlayerInputAsset : platform::SequenceClip {
    Tessar::HandleInput HandleInput = {};
    std::shared_ptr<platform::ClipBehaviour> CreateBehaviour() const override;
    FIELDS_OF(HandlePlayerInputAsset, platform::SequenceClip, HandleInput)
};

// Ends the cutscene. Each has one, as its last clip.
struct StopTimeLineAsset : platform::SequenceClip {
    std::shared_ptr<platform::ClipBehaviour> CreateBehaviour() const override;
    FIELDS_OF(StopTimeLineAsset, platform::SequenceClip)
};

} // namespace Tessar
