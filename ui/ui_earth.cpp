#include "ui/ui_earth.h"

#include "app/scene_ctrl.h"
#include "app/transition_helper.h"
#include "net/proto/records_generated.h"
#include "services/analytics_sdk.h"

namespace Tessar {

void UIEarth::BackToHall() {
    SceneCtrl::Instance().TosChangeScene(Proto::SceneTypePo::Hall); // he may have tapped a city
    TransitionHelper::ToHall();
    AnalyticsSdk::eventCustom("go_home_from_earth", true);
}

} // namespace Tessar

RECORD(Tessar::UIEarth)
