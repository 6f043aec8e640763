#pragma once

#include "platform/core/fields.h"

namespace Tessar {

// What is being played.
enum class SceneType { None, Hall, City, Copy, Boss, Guide, BossTrain };
ENUM_NAMES(SceneType, None, Hall, City, Copy, Boss, Guide, BossTrain)

} // namespace Tessar
