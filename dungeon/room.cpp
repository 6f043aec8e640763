#include "dungeon/room.h"

namespace Tessar {

platform::Vector3 Room::Center() const {
    return {(static_cast<float>(pt.x) + static_cast<float>(SizeX) / 2) * CellSize, 0,
            (static_cast<float>(pt.y) + static_cast<float>(SizeY) / 2) * CellSize};
}

} // namespace Tessar
