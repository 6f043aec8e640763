#pragma once

#include <flatbuffers/flatbuffers.h>

#include "net/net_const.h"

namespace Tessar::Network {

// Looks at what the library's own check leaves out of a table. That must have passed: nothing here reads outside the
// buffer then.
class ContentWalk {
public:
    ContentWalk(const Bytes& buffer, size_t maxSize) : buffer_(buffer), left_(maxSize) {}

    // False when a list of numbers lies where some processors can't read it, or when the content is larger than
    // allowed, counting whatever is named several times as often as it is named.
    bool IsSound(const flatbuffers::TypeTable& root);

private:
    bool Table(const uint8_t* table, const flatbuffers::TypeTable& type);
    bool List(const uint8_t* list, flatbuffers::ElementaryType element, const flatbuffers::TypeTable* type);
    bool Text(const uint8_t* text);
    bool Take(size_t bytes);

    const Bytes& buffer_;
    size_t left_; // bytes that may still come
};

} // namespace Tessar::Network
