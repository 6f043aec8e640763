#pragma once

#include "platform/core/ref.h"

namespace Tessar {

// Who applied something: an affix, a weapon, a trap, a room. Only good for taking it back by the same one, so it also
// works when that one is gone.
class SourceId {
public:
    SourceId() = default;
    SourceId(std::nullptr_t) {}
    SourceId(const platform::Tracked* source) : id_(source ? source->Id() : 0) {}
    template <class T> SourceId(const platform::Ref<T>& source) : SourceId(source.get()) {}
    bool operator==(const SourceId&) const = default;

private:
    uint64_t id_ = 0;
};

} // namespace Tessar
