#pragma once

namespace Tessar {

// A place around the hero from which one enemy attacks.
struct PlayerHurtPoint {
    PlayerHurtPoint(int index, float angel);

    int index;   // in its list
    float angel; // degrees around the hero
    bool bIsUsed = false;
    float xOffset = 0, zOffset = 0; // from the hero, on the ground
};

} // namespace Tessar
