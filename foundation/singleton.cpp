#include "foundation/singleton.h"

#include <vector>

namespace Tessar {
namespace {
std::vector<void (*)()> living; // in order of creation
} // namespace

void detail::RememberSingleton(void (*destroy)()) { living.push_back(destroy); }
void detail::ForgetSingleton(void (*destroy)()) { std::erase(living, destroy); }

void EndAllSingletons() {
    while (!living.empty()) {
        while (!living.empty()) living.back()();
        platform::FrameBin::Empty(); // a destructor may have asked for a service again
    }
}

} // namespace Tessar
