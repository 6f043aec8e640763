#pragma once

#include <memory>
#include <vector>

#include "dungeon/point.h"
#include "platform/scene/object.h"

namespace platform {
struct Material;
}

namespace Tessar {

class Aisle;

enum class WallDirection {
    Horizontal, // along x, below its cell
    Vertical    // along z, left of its cell
};

// One edge of a cell, shared by the rooms on both sides.
class Wall : public platform::Tracked {
public:
    Wall(Point pt, Direction dir, int smallStyle, int elementIndex)
        : dir(ParseDirection(dir)), fourDir(dir), pt(pt), smallStyle(smallStyle), elementIndex(elementIndex) {}

    platform::Ref<platform::SceneObject> gameObject;
    WallDirection dir;
    Direction fourDir; // the side of the room for which it was made; nothing reads it yet
    Point pt;          // the cell on whose lower or left edge it stands
    int smallStyle;    // look of that room
    int elementIndex;
    platform::Ref<Aisle> aisle; // the door in it; null for a closed wall
    bool boss = false;          // a boss room is on one side

    static WallDirection ParseDirection(Direction dir); // of the wall on that side of a cell
    void InitEntity(platform::Ref<platform::SceneObject> go);
    void EnableTransparent(bool on); // horizontal ones only: the hero is seen through it

private:
    struct SeeThrough {
        std::shared_ptr<platform::Material> material; // of this wall alone
        int renderQueue;                              // while it is solid
    };
    std::vector<SeeThrough> _materials;
};

} // namespace Tessar
