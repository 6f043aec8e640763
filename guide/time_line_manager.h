#pragma once

#include "foundation/scene_singleton.h"
#include "platform/core/delegate.h"

namespace Tessar {

// What a cutscene does to the music.
enum class TimeLineAudioCtrl { None, Stop, Play };

// Plays cutscenes. There are none yet.
class TimeLineManager : public SceneSingleton<TimeLineManager> {
public:
    bool Global() const override { return true; }

    void PlayTimeLine(int id, bool forcePlay = false, bool hidePlayer = false, platform::Action playeAction = nullptr,
                      bool hideUI = true, TimeLineAudioCtrl timeLineAudio = TimeLineAudioCtrl::None);
    void InvokeCallBackFunction(int /*index*/) {}  // what follows a cutscene; nothing where there is none
    void AddTempTimeLineAsset(int /*index*/) {}    // makes one in advance
    void ClearTempTimeLine() {}                    // and forgets them
    void Clear();                                  // on the way back to the login

    FIELDS_OF(TimeLineManager, platform::Component)
};

} // namespace Tessar
