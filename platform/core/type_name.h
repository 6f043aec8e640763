#pragma once

#include <string>
#include <typeinfo>

namespace platform {

// The class name as the code writes it, without namespace.
std::string TypeName(const std::type_info& type);

} // namespace platform
