/*
 * Hands out ids by post-increment, so a caller gets the value before the step.
 */
#include "foundation/guid.h"

namespace Tessar {

uint32_t GUID::currentUid_ = 1;

uint32_t GUID::GetCurrentUid() { return currentUid_++; }

} // namespace Tessar
