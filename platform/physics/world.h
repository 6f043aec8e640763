#pragma once
// All colliders that are there at the moment, for the other files of this folder.

#include <memory>
#include <vector>

#include "platform/physics/collider.h"

class btCollisionWorld;
class btConvexShape;

namespace platform::physics {

struct Twin; // what Bullet knows of a collider

struct Cells { // of the grid for contacts, both ends included
    int x0 = 0, z0 = 0, x1 = -1, z1 = -1;
};

struct Item {
    Bounds bounds;
    Cells cells;
    uint32_t touches = 0; // layers
    int layer = 0;
    bool trigger = false;
    bool moves = false;                                      // on a layer that moves
    bool changed = false;                                    // since the last Update
    enum : char { Nowhere, Still, Moving } listed = Nowhere; // in the grid
    uint64_t activation = 0; // new at each switching on, 0 for a free place; younger ones are greater
    Collider* collider = nullptr;
    Shape shape;
    std::unique_ptr<Twin> twin;

    Item();
    Item(Item&&) noexcept;
    Item& operator=(Item&&) noexcept;
    ~Item();
};

extern std::vector<Item> items; // with free places

int Add(Collider& collider);
void Remove(int slot);
void MarkChanged(int slot);
void Update(); // brings everything in line with the scene; before each step and query

// Bullet's world of what rays and moves can meet: all but the triggers on moving layers. An object's user index is the
// place of its item.
btCollisionWorld& QueryWorld();
std::shared_ptr<btConvexShape> MakeBulletShape(const Shape& shape);

} // namespace platform::physics
