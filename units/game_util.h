#pragma once

#include "platform/core/ref.h"

namespace platform {
class Collider;
}

namespace Tessar {

struct GameUtil {
    // Whether a collider is the hero's: by its tag, or else because it is on his body or right below it.
    static bool CheckPlayer(platform::Ref<platform::Collider> other, bool checkTag);
    static bool CheckPlayerTag(); // the hero is there, and can be seen by his enemies
};

} // namespace Tessar
