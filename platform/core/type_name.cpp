/*
 * Demangles a type's name through the C++ ABI, or takes the raw name if that fails, and cuts off
 * what qualifies it.
 */
#include "platform/core/type_name.h"

#include <cstdlib>
#include <cxxabi.h>
#include <memory>

namespace platform {

std::string TypeName(const std::type_info& type) {
    int status = 0;
    std::unique_ptr<char, void (*)(void*)> text(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status), std::free);
    std::string name = text ? text.get() : type.name();
    // The search runs backwards from the first '<', so a::B<c::D> gives B<c::D>.
    size_t colon = name.rfind("::", name.find('<')); // not one within template arguments
    return colon == name.npos ? name : name.substr(colon + 2);
}

} // namespace platform
