#pragma once

#include "platform/core/fields.h"

namespace Tessar {

// The kind of a room.
enum class RoomStyle { None, Start, Normal, Battle, Event, Boss, End, Congratulation };
ENUM_NAMES(RoomStyle, None, Start, Normal, Battle, Event, Boss, End, Congratulation)

// What an event room offers.
enum class RoomEventType {
    None,
    WaterCooler,
    Crate,
    Shop,
    Gamble,
    CrateSelect,
    GoldMonster,
    Challenge,
    Food,
    Shield = 10,
    Inlay = 12
};
ENUM_NAMES(RoomEventType, None, WaterCooler, Crate, Shop, Gamble, CrateSelect, GoldMonster, Challenge, Food, Shield,
           Inlay)

// How much the player knows of a room.
enum class RoomState {
    Current, // he is in it
    Entered, // he was
    Visible, // the map shows that it is there
    Invisible
};

// The parts of a room's look.
enum class RoomElement { Floor, Wall, Element };

} // namespace Tessar
