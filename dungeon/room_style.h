#pragma once

#include "platform/core/fields.h"

namespace Tessar {

// The kind of a room.
enum class RoomStyle { None, Start, Normal, Battle, Event, Boss, End, Congratulation };
ENUM_NAMES(RoomStyle, None, Start, Normal, Battle, Event, Boss, End, Congratulation)

} // namespace Tessar
