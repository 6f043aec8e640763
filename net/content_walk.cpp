/*
 * Follows a FlatBuffers buffer along its type table, through inner tables, lists and strings, and
 * charges each part to one budget before going deeper. The first part that doesn't fit or lies
 * badly ends the whole walk with false. The budget is never refilled, so an object is good for one
 * check.
 */
#include "net/content_walk.h"

#include <flatbuffers/minireflect.h>

namespace Tessar::Network {

using namespace flatbuffers;

namespace {

const uint8_t* Follow(const uint8_t* offset) { return offset + ReadScalar<uoffset_t>(offset); }

} // namespace

bool ContentWalk::Take(size_t bytes) {
    // Compared before subtracting, since left_ is unsigned and would wrap round.
    if (bytes > left_) return false;
    left_ -= bytes;
    return true;
}

bool ContentWalk::IsSound(const TypeTable& root) { return Table(Follow(buffer_.data()), root); }

bool ContentWalk::Table(const uint8_t* table, const TypeTable& type) {
    // Absent fields are charged too: a type with 5 fields takes 40 bytes.
    if (!Take(type.num_elems * sizeof(int64_t))) return false;
    for (size_t i = 0; i < type.num_elems; ++i) {
        auto code = type.type_codes[i];
        auto* field = reinterpret_cast<const flatbuffers::Table*>(table)->GetAddressOf(
            FieldIndexToOffset(static_cast<voffset_t>(i)));
        if (!field) continue;
        auto element = static_cast<ElementaryType>(code.base_type);
        auto* inner = code.sequence_ref < 0 ? nullptr : type.type_refs[code.sequence_ref]();
        if (code.is_repeating) {
            if (!List(Follow(field), element, inner)) return false;
        } else if (element == ET_STRING) {
            if (!Text(Follow(field))) return false;
        } else if (element == ET_SEQUENCE && inner->st == ST_TABLE) {
            // Only tables lie behind an offset; a struct is stored in the field itself, so there
            // is nothing to follow.
            if (!Table(Follow(field), *inner)) return false;
        }
    }
    return true;
}

bool ContentWalk::List(const uint8_t* list, ElementaryType element, const TypeTable* type) {
    size_t count = ReadScalar<uoffset_t>(list), size = InlineSize(element, type);
    if (count == 0) return true; // it is written without regard to what its entries would need
    auto* first = list + sizeof(uoffset_t);
    bool isStruct = element == ET_SEQUENCE && type->st == ST_STRUCT; // all of ours are of 4-byte numbers
    size_t alignment = isStruct ? sizeof(int32_t) : size;
    // Each entry counts as a pointer at least: 10 strings take 80 bytes on a 64-bit machine,
    // though their offsets fill only 40, and Text then adds the strings themselves.
    if ((first - buffer_.data()) % alignment != 0 || !Take(count * std::max(size, sizeof(void*)))) return false;
    if (element != ET_STRING && (element != ET_SEQUENCE || isStruct)) return true;
    for (size_t i = 0; i < count; ++i) {
        auto* entry = Follow(first + i * size);
        if (!(element == ET_STRING ? Text(entry) : Table(entry, *type))) return false;
    }
    return true;
}

bool ContentWalk::Text(const uint8_t* text) { return Take(sizeof(std::string) + ReadScalar<uoffset_t>(text)); }

} // namespace Tessar::Network
