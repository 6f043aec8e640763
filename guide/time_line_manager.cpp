#include "guide/time_line_manager.h"

#include "app/scene_main.h"
#include "foundation/debugger.h"

namespace Tessar {

void TimeLineManager::PlayTimeLine(int id, bool, bool, platform::Action, bool, TimeLineAudioCtrl) {
    utils::Debugger::LogError("there is no cutscene {0} yet", id);
}

void TimeLineManager::Clear() {
    ClearTempTimeLine();
    SceneMain::Instance().ClearGuideScene();
}

} // namespace Tessar

RECORD(Tessar::TimeLineManager)
