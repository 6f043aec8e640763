#pragma once
// The first and the last room of a layer. Both have a portal in their middle.

#include "dungeon/room.h"

namespace Tessar {

class StartRoom : public Room {
public:
    StartRoom() : Room(Tessar::RoomStyle::Start) {}
    void Generate() override;
};

class EndRoom : public Room {
public:
    EndRoom() : Room(Tessar::RoomStyle::End) {}
    void Generate() override;

private:
    void Leave(); // to the next layer or, from the last one, home
};

} // namespace Tessar
