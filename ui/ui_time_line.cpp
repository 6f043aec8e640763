/*
 * Wires the SkipBtn child at creation: a click has TimeLineManager skip the timeline and then
 * reports a skip_timeline event to the analytics.
 */
#include "ui/ui_time_line.h"

#include "guide/time_line_manager.h"
#include "platform/scene/object.h"
#include "platform/ui/button.h"
#include "services/analytics_sdk.h"

namespace Tessar {

void UITimeLine::OnCreate() {
    transform()->Find("SkipBtn")->gameObject()->GetComponent<platform::Button>()->AddListener([] {
        TimeLineManager::Instance().SkipTimeLine();
        AnalyticsSdk::eventCustom("skip_timeline", true);
    });
}

} // namespace Tessar

RECORD(Tessar::UITimeLine)
