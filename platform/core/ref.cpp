#include "platform/core/ref.h"

#include <dlfcn.h>
#include <fmt/format.h>

namespace platform {

Slot Slots::at[Slots::Count]; // zero pages cost nothing until used
uint64_t Tracked::last_ = 0;
std::vector<Tracked*> FrameBin::bin_;

namespace {
std::vector<uint32_t>& FreeSlots() {
    static auto& free = *new std::vector<uint32_t>; // outlives every static object
    return free;
}
uint32_t fresh = 0;
} // namespace

uint32_t Slots::Take() {
    auto& free = FreeSlots();
    uint32_t slot;
    if (!free.empty()) {
        slot = free.back();
        free.pop_back();
    } else if (++fresh < Count) {
        slot = fresh;
    } else {
        throw std::length_error("too many objects");
    }
    at[slot].life = ++at[slot].storage;
    return slot;
}

void Slots::Give(uint32_t slot) {
    at[slot].life = 0;
    ++at[slot].storage;
    FreeSlots().push_back(slot);
}

// The offset is what addr2line takes; it names the instruction after the call.
void ThrowNullReference(const char* where, void* caller) {
    Dl_info program{};
    dladdr(caller, &program);
    auto offset = static_cast<char*>(caller) - static_cast<char*>(program.dli_fbase) - 1;
    throw NullReference(fmt::format("empty reference used in {} at {:#x}: {}",
                                    program.dli_fname ? program.dli_fname : "the program", offset, where));
}

void FrameBin::Put(Tracked* object) {
    object->MarkDead();
    bin_.push_back(object);
}

void FrameBin::Empty() {
    while (!bin_.empty()) { // a destructor may drop further objects
        auto bin = std::move(bin_);
        bin_.clear();
        for (auto* object : bin) delete object;
    }
}

} // namespace platform
