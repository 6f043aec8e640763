#pragma once

#include <memory>

#include "platform/core/fields.h"

namespace Tessar::Assets::Scripts::Util {

// Some of it has no caller yet.
struct ObjectUtil {
    // An object of the same class with a copy of all that its field list names. Objects and assets that it leads to are
    // shared.
    static std::shared_ptr<platform::Described> Clone(const platform::Described& RealObject);
};

} // namespace Tessar::Assets::Scripts::Util
