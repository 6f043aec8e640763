#pragma once

#include "platform/scene/component.h"

namespace Tessar {

// Lets us hear the steps of somebody who runs through a cutscene. Stands on his animator's object.
class TimeLineSteps : public platform::Component {
public:
    void PlayRunClip(); // his animations call it
    METHODS(TimeLineSteps, PlayRunClip)
    FIELDS_OF(TimeLineSteps, platform::Component)
};

} // namespace Tessar
