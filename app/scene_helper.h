#pragma once

namespace Tessar {

struct SceneHelper {
    static bool IsTraining(); // a run of stage training is being played
};

} // namespace Tessar
