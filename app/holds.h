#pragma once

#include "foundation/hold.h"

namespace Tessar {

// What may stand still for somebody. Nobody else stops or starts these. A scene load ends all holds of the first two.
struct Holds {
    static Held time;     // game time
    static Held controls; // the hero doesn't listen to the player
    static Held panels;   // they are hidden, but for those that the player has to answer
};

} // namespace Tessar
