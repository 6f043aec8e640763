#include "ui/ui_earth.h"

#include "app/transition_helper.h"
#include "services/analytics_sdk.h"

namespace Tessar {

void UIEarth::BackToHall() {
    TransitionHelper::ToHall();
    AnalyticsSdk::eventCustom("go_home_from_earth", true);
}

} // namespace Tessar

RECORD(Tessar::UIEarth)
