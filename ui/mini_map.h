#pragma once

#include "foundation/ui_behaviour.h"

namespace Tessar {

class MapLayer;

// The map in the corner of the screen. It shows nothing yet.
class MiniMap : public UIBehaviour {
public:
    void InitMimiMap(const MapLayer& /*layer*/, int /*curRoomIndex*/) {} // a cell for each room, around the current one
    void UpdateMiniMap() {}                                              // what the player knows of them
    FIELDS_OF(MiniMap, UIBehaviour)
};

} // namespace Tessar
