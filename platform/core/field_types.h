/*
 * Finds for a C++ type the FieldType that reads, copies and visits its values. FieldTypeOf chooses
 * at compile time: records and types with a description of their own come first, then lists,
 * references and enumerations, and what remains counts as plain. VectorType and RefType hold only
 * what needs the element's or target's type; the rest of the work on lists and references is in
 * fields.cpp and goes through void pointers.
 */
#pragma once
// The kinds of values that a field can have. Included by fields.h.

#include <memory>
#include <span>

#include "platform/core/fields.h"
#include "platform/core/math.h"

namespace platform {

// Names of an enumeration's values in content, where a number is accepted, too:
//     enum class EnemyGrade { Normal, Elite, Boss };
//     ENUM_NAMES(EnemyGrade, Normal, Elite, Boss)
// Stands behind the enumeration, in the same namespace.
#define ENUM_NAMES(Enum, ...)                                                                                          \
    inline std::span<const ::platform::EnumName> EnumNamesOf(Enum) {                                                   \
        using EnumSelf = Enum;                                                                                         \
        static constexpr ::platform::EnumName names[] = {FIELDS_EACH_(ENUM_NAMES_ONE_, __VA_ARGS__)};                  \
        return names;                                                                                                  \
    }
// The macro receives only the value, so EnumSelf has to name the enumeration: Elite becomes
// {"Elite", 1}.
#define ENUM_NAMES_ONE_(value) {#value, static_cast<int>(EnumSelf::value)},

struct EnumName {
    const char* name;
    int value;
};
std::string ValueName(std::span<const EnumName> names, int value); // its number where it has no name

namespace detail {

// Built-in kinds, in fields.cpp.
template <class T> const FieldType& PlainType();
const FieldType& EnumType(std::span<const EnumName> names, size_t size);

template <class T> struct IsVector : std::false_type {};
template <class T> struct IsVector<std::vector<T>> : std::true_type {};
template <class T> struct IsRef : std::false_type {};
template <class T> struct IsRef<Ref<T>> : std::true_type {};

// Handles a list without knowing its element type. Elements are reached by stepping ElementSize()
// bytes at a time, so they have to lie side by side.
struct ListType : FieldType {
    virtual void* Resize(void* list, size_t size) const = 0; // returns the first element
    virtual std::pair<const void*, size_t> Elements(const void* list) const = 0;
    virtual const FieldType& Element() const = 0;
    virtual size_t ElementSize() const = 0;
    void Read(void* to, const nlohmann::ordered_json& from, ReadContext& context) const override;
    void Copy(void* to, const void* from, CopyContext& context) const override;
    void Visit(const void* at, std::string_view field, FieldVisitor& visitor) const override;
};

template <class T> struct VectorType final : ListType {
    static_assert(!std::is_same_v<T, bool>, "a vector of bool has no elements to point at: use char");
    void* Resize(void* list, size_t size) const override {
        auto& vector = *static_cast<std::vector<T>*>(list);
        // Emptied first, so that elements start from their defaults instead of keeping what the
        // list held before.
        vector.clear();
        vector.resize(size);
        return vector.data();
    }
    std::pair<const void*, size_t> Elements(const void* list) const override {
        auto& vector = *static_cast<const std::vector<T>*>(list);
        return {vector.data(), vector.size()};
    }
    const FieldType& Element() const override { return FieldTypeOf<T>(); }
    size_t ElementSize() const override { return sizeof(T); }
};

// Reads the path of an object of the same template.
struct ObjectRefType : FieldType {
    void Read(void* to, const nlohmann::ordered_json& from, ReadContext& context) const override;
};

template <class T> struct RefType final : ObjectRefType {
    void Copy(void* to, const void* from, CopyContext& context) const override {
        auto& source = *static_cast<const Ref<T>*>(from);
        *static_cast<Ref<T>*>(to) = source;
        // Notes where the copied reference lies and which object it leads to; an empty one leaves
        // no link. The address has to stay valid for as long as the link is used.
        if (source) context.links.push_back({to, this, dynamic_cast<const Tracked*>(source.get())});
    }
    // Null or an object of another class answers false and leaves the reference as it was.
    bool Assign(void* to, Tracked* object) const override {
        auto* target = dynamic_cast<T*>(object);
        if (target) *static_cast<Ref<T>*>(to) = Ref<T>(target);
        return target != nullptr;
    }
};

} // namespace detail

template <class T> const FieldType& FieldTypeOf() {
    if constexpr (requires { typename T::RecordSelf; }) {
        // A derived class inherits RecordSelf. Without this check, one that lacks its own list
        // would be handled as its base, and its added fields would be passed over in silence.
        static_assert(std::is_same_v<typename T::RecordSelf, T>, "this class lacks a field list of its own");
        return T::RecordFields();
    } else if constexpr (requires { T::GetFieldType(); }) {
        return T::GetFieldType();
    } else if constexpr (detail::IsVector<T>::value) {
        // Made on first use and never destroyed, so it still serves while other static objects are
        // torn down.
        static const auto& type = *new detail::VectorType<typename T::value_type>;
        return type;
    } else if constexpr (detail::IsRef<T>::value) {
        static const auto& type = *new detail::RefType<std::remove_reference_t<decltype(*std::declval<T>())>>;
        return type;
    } else if constexpr (std::is_enum_v<T>) {
        static const auto& type = []() -> const FieldType& {
            // EnumNamesOf is found through the enumeration's namespace; the argument's value
            // doesn't matter. An enumeration without ENUM_NAMES gets an empty list and is read as
            // a number.
            if constexpr (requires { EnumNamesOf(T{}); }) return detail::EnumType(EnumNamesOf(T{}), sizeof(T));
            else return detail::EnumType({}, sizeof(T));
        }();
        return type;
    } else {
        // Instantiated in fields.cpp for a fixed set of types: a field of another type compiles,
        // but doesn't link.
        return detail::PlainType<T>();
    }
}

} // namespace platform
