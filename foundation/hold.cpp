/*
 * Counts the taken holds and reports when the first comes or the last goes.
 */
#include "foundation/hold.h"

#include <utility>

#include "platform/core/log.h"

namespace Tessar {

void Held::EndAll() {
    // Makes Taken() false for earlier holds, so their Release() cannot lower the new count.
    ++ended_;
    count_ = 0;
    changed_();
}

Hold::~Hold() {
    platform::Guarded("hold", [this] { Release(); });
}

void Hold::Take() {
    if (Taken()) return;
    taken_ = true;
    since_ = what_.ended_;
    if (++what_.count_ == 1) what_.changed_();
}

void Hold::Release() {
    bool counted = Taken();
    taken_ = false;
    if (counted && --what_.count_ == 0) what_.changed_();
}

} // namespace Tessar
