/*
 * Declares the damage elements, whose numeric order other code uses as an index.
 */
#pragma once

#include "platform/core/fields.h"

namespace Tessar::Battle {

// The elements.
enum class DamageAttr { None, Fire, Ice, Poison, Lightning };
ENUM_NAMES(DamageAttr, None, Fire, Ice, Poison, Lightning)

} // namespace Tessar::Battle
