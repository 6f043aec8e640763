/*
 * Reads, copies and visits objects through descriptions of their fields, without knowing their
 * classes at compile time. A RecordType passes each field's address to that field's FieldType,
 * which may be a record or list in turn, so the walk goes down to plain values. RecordEntry
 * objects link themselves into a chain as they are built, and the first lookup by name turns the
 * chain into a map. Problems in content don't end the reading: they go to the ReadContext, which
 * keeps the path to the current value. References to objects are only noted there.
 */
#include "platform/core/fields.h"

#include <algorithm>
#include <cstring>
#include <map>
#include <nlohmann/json.hpp>

#include "platform/assets/palette.h"
#include "platform/core/log.h"

namespace platform {

using Json = nlohmann::ordered_json;

void ReadContext::Problem(std::string_view text) {
    ++problems_;
    log::Error("{}", Describe(text));
}

void ReadContext::UnknownField(const RecordType& type, std::string_view key) {
    Problem(fmt::format("{} has no field \"{}\"", type.name, key));
}

std::string ReadContext::Describe(std::string_view text) const {
    // With the file "a.json" and the place "layers/2" this gives "a.json at layers/2: expected a
    // list".
    return fmt::format("{}{}{}: {}", file_, place_.empty() ? "" : " at ", place_, text);
}

// Keeps the length from before the slash and key were added. Entering "0" below "position" gives
// "position/0", and the destructor cuts it back to 8 characters. Places therefore have to end in
// reverse order, as nested scopes do.
ReadContext::Place::Place(ReadContext& context, std::string_view key)
    : context(context), length(context.place_.size()) {
    context.place_ += context.place_.empty() ? "" : "/";
    context.place_ += key;
}
ReadContext::Place::~Place() { context.place_.resize(length); }

// ---- records

bool RecordType::ReadField(void* to, std::string_view key, const Json& from, ReadContext& context) const {
    // Own fields come before the base's, so a field hides one of the same name further up.
    for (auto& field : fields) {
        if (field.name != key) continue;
        ReadContext::Place place(context, key);
        field.type().Read(field.at(to), from, context);
        return true;
    }
    // The base gets a pointer to its own part of the object, which need not start at the same
    // address.
    return base && base->ReadField(toBase(to), key, from, context);
}

void RecordType::Read(void* to, const Json& from, ReadContext& context) const {
    if (!from.is_object()) return context.Problem(fmt::format("expected a {}", name));
    // Fields that the content leaves out aren't touched and keep what the object held.
    for (auto& [key, value] : from.items())
        if (key != "class" && !ReadField(to, key, value, context)) // "class" says which kind of asset it is
            context.UnknownField(*this, key);
}

void RecordType::Copy(void* to, const void* from, CopyContext& context) const {
    auto* source = const_cast<void*>(from); // Field::at serves readers and writers
    if (base) base->Copy(toBase(to), toBase(source), context);
    for (auto& field : fields) field.type().Copy(field.at(to), field.at(source), context);
}

// The name under which this record is held is dropped: the fields inside are visited under their
// own names.
void RecordType::Visit(const void* record, std::string_view, FieldVisitor& visitor) const {
    auto* source = const_cast<void*>(record);
    if (base) base->Visit(toBase(source), {}, visitor);
    for (auto& field : fields) field.type().Visit(field.at(source), field.name, visitor);
}

// The most derived class that lists the method wins. False means that neither it nor a base has
// one of that name.
bool RecordType::Call(void* record, std::string_view method) const {
    for (auto& own : methods) {
        if (own.name != method) continue;
        own.call(record);
        return true;
    }
    return base && base->Call(toBase(record), method);
}

bool RecordType::Is(const RecordType& other) const {
    // Types are compared by address, so each class must have a single description. A type also
    // counts as itself.
    for (auto* type = this; type; type = type->base)
        if (type == &other) return true;
    return false;
}

namespace {
// Null before any constructor runs, so entries in other source files can link themselves in
// whatever the order in which static objects are built.
RecordEntry* firstEntry = nullptr;

const std::map<std::string_view, const RecordType*>& TypesByName() {
    // Built once, at the first lookup. Entries that are linked in later aren't found, so no lookup
    // may come before all of them exist.
    static const auto& types = *[] {
        auto* map = new std::map<std::string_view, const RecordType*>;
        for (auto* entry = firstEntry; entry; entry = entry->next) {
            auto& type = entry->type();
            // Types without `create` can't be named by content and are left out. Of two with the
            // same name the first one met stays, which is the one linked in last, since new
            // entries go to the front.
            if (type.create && !map->emplace(type.name, &type).second)
                log::Error("two classes that content can name are called {}", type.name);
        }
        return map;
    }();
    return types;
}
} // namespace

// Keeps the function and doesn't call it yet, so the description is first asked for when the map
// is built.
RecordEntry::RecordEntry(const RecordType& (*type)()) : type(type), next(firstEntry) { firstEntry = this; }

const RecordType* FindRecordType(std::string_view name) {
    auto found = TypesByName().find(name);
    return found == TypesByName().end() ? nullptr : found->second;
}

std::vector<const RecordType*> AllRecordTypes() {
    std::vector<const RecordType*> all;
    // Sorted by name, as the map is.
    for (auto& [name, type] : TypesByName()) all.push_back(type);
    return all;
}

// ---- lists and references

namespace detail {

void ListType::Read(void* to, const Json& from, ReadContext& context) const {
    if (!from.is_array()) return context.Problem("expected a list");
    // Sized once, before any element is read: references inside the elements leave their addresses
    // in objectPaths, and growing the list later would move them.
    auto* element = static_cast<char*>(Resize(to, from.size()));
    for (size_t i = 0; i < from.size(); ++i, element += ElementSize()) {
        ReadContext::Place place(context, std::to_string(i));
        Element().Read(element, from[i], context);
    }
}

void ListType::Copy(void* to, const void* from, CopyContext& context) const {
    // Source and target must be different lists, as Resize empties the target before anything is
    // copied.
    auto [source, size] = Elements(from);
    auto* element = static_cast<char*>(Resize(to, size));
    for (size_t i = 0; i < size; ++i)
        Element().Copy(element + i * ElementSize(), static_cast<const char*>(source) + i * ElementSize(), context);
}

void ListType::Visit(const void* at, std::string_view field, FieldVisitor& visitor) const {
    auto [first, size] = Elements(at);
    auto* element = static_cast<const char*>(first);
    // Each element is visited under the name of the list's field, without its index.
    for (size_t i = 0; i < size; ++i, element += ElementSize()) Element().Visit(element, field, visitor);
}

void ObjectRefType::Read(void* to, const Json& from, ReadContext& context) const {
    if (!from.is_string()) return context.Problem("expected the path of an object");
    if (!context.owner) return context.Problem("only components can lead to objects");
    // Nothing is looked up here, and the reference stays as it is. The entry holds what is needed
    // to set it later, and the place for a message; until then the field must not move.
    context.objectPaths.push_back({to, this, context.owner, from.get<std::string>(), context.CurrentPlace()});
}

// ---- plain values

namespace {

template <class T> bool ReadPlain(T& to, const Json& from) {
    if constexpr (std::is_same_v<T, bool>) {
        if (!from.is_boolean()) return false;
        to = from.get<bool>();
    } else if constexpr (std::is_integral_v<T>) {
        // Converts and compares with the original. For an unsigned char, 300 becomes 44 and is
        // refused. The second test catches changes of sign that survive the way back: the largest
        // uint64_t becomes -1 in an int64_t and turns back into itself.
        auto take = [&](auto value) {
            to = static_cast<T>(value);
            return static_cast<decltype(value)>(to) == value && (to > 0) == (value > 0); // it fits
        };
        // Asked first because is_number_integer also holds for unsigned numbers, and those above
        // the int64_t range would be misread there.
        if (from.is_number_unsigned()) return take(from.get<uint64_t>());
        if (from.is_number_integer()) return take(from.get<int64_t>());
        // A number written with a decimal point is refused for unsigned types, even 3.0.
        return from.is_number_float() && std::is_signed_v<T> && take(ToInt64(from.get<double>()));
    } else {
        if (!from.is_number()) return false;
        to = from.get<T>();
    }
    return true;
}

bool ReadPlain(std::string& to, const Json& from) {
    if (!from.is_string()) return false;
    to = from.get<std::string>();
    return true;
}

// The length must match exactly, and the members have to lie one after the other from `to` on. A
// wrong entry ends it with the earlier ones already written.
bool ReadFloats(float* to, size_t count, const Json& from) {
    if (!from.is_array() || from.size() != count) return false;
    for (size_t i = 0; i < count; ++i)
        if (!ReadPlain(to[i], from[i])) return false;
    return true;
}

bool ReadPlain(Vector2& to, const Json& from) { return ReadFloats(&to.x, 2, from); }
bool ReadPlain(Vector3& to, const Json& from) { return ReadFloats(&to.x, 3, from); }
bool ReadPlain(Vector4& to, const Json& from) { return ReadFloats(&to.x, 4, from); }

bool ReadPlain(Quaternion& to, const Json& from) { // written as Euler angles
    Vector3 euler;
    if (!ReadFloats(&euler.x, 3, from)) return false;
    to = FromEuler(euler);
    return true;
}

bool ReadPlain(Color& to, const Json& from) { // a text or a list of parts
    // Three parts leave the fourth as it was in `to`. A list of any other length is held against
    // four, so five parts are refused.
    if (from.is_array()) return ReadFloats(&to.r, from.size() == 3 ? 3 : 4, from);
    if (!from.is_string()) return false;
    auto color = palette::Find(from.get_ref<const std::string&>());
    if (color) to = *color;
    return color.has_value();
}

template <class T> constexpr const char* Expected = std::is_arithmetic_v<T> ? "a number" : "a value of another form";
template <> constexpr const char* Expected<bool> = "true or false";
template <> constexpr const char* Expected<std::string> = "a text";
template <> constexpr const char* Expected<Vector2> = "two numbers";
template <> constexpr const char* Expected<Vector3> = "three numbers";
template <> constexpr const char* Expected<Quaternion> = "three angles";
template <> constexpr const char* Expected<Color> = "a colour such as \"#ff8000\", or the name of one";

template <class T> struct Plain final : FieldType {
    void Read(void* to, const Json& from, ReadContext& context) const override {
        // Read into a temporary, so that the field keeps its value when ReadPlain fails halfway or
        // the number doesn't fit.
        T value{};
        if (ReadPlain(value, from)) *static_cast<T*>(to) = value;
        else context.Problem(fmt::format("expected {}", Expected<T>));
    }
    void Copy(void* to, const void* from, CopyContext&) const override {
        *static_cast<T*>(to) = *static_cast<const T*>(from);
    }
};

struct Enumeration final : FieldType {
    std::span<const EnumName> names;
    size_t size;
    Enumeration(std::span<const EnumName> names, size_t size) : names(names), size(size) {}

    void Read(void* to, const Json& from, ReadContext& context) const override {
        // Without names whole numbers are taken as they are. With names only listed values pass:
        // for EnemyGrade both "Elite" and 1 store 1, while 7 is a problem.
        if (from.is_number_integer() && names.empty()) return Store(to, from.get<int64_t>());
        for (auto& name : names)
            if (from.is_string() ? from.get_ref<const std::string&>() == name.name : from == name.value)
                return Store(to, name.value);
        std::string all;
        for (auto& name : names) all += all.empty() ? name.name : std::string(", ") + name.name;
        context.Problem(all.empty() ? "expected a number" : "expected one of " + all);
    }
    void Copy(void* to, const void* from, CopyContext&) const override { std::memcpy(to, from, size); }

    // The low bytes come first, so the first `size` of them are the value in the enumeration's own
    // width: 2 in a one-byte enumeration copies just the byte 2.
    void Store(void* to, int64_t value) const { std::memcpy(to, &value, size); } // little-endian, as all our targets
};

} // namespace

template <class T> const FieldType& PlainType() {
    static const auto& type = *new Plain<T>;
    return type;
}
// The template's body is visible only in this file, so a new plain kind needs a line here and a
// ReadPlain that accepts it.
template const FieldType& PlainType<bool>();
template const FieldType& PlainType<signed char>();
template const FieldType& PlainType<char>();
template const FieldType& PlainType<unsigned char>();
template const FieldType& PlainType<short>();
template const FieldType& PlainType<unsigned short>();
template const FieldType& PlainType<int>();
template const FieldType& PlainType<unsigned>();
template const FieldType& PlainType<int64_t>();
template const FieldType& PlainType<uint64_t>();
template const FieldType& PlainType<float>();
template const FieldType& PlainType<double>();
template const FieldType& PlainType<std::string>();
template const FieldType& PlainType<Vector2>();
template const FieldType& PlainType<Vector3>();
template const FieldType& PlainType<Vector4>();
template const FieldType& PlainType<Quaternion>();
template const FieldType& PlainType<Color>();

// Makes a new object at each call and never frees it; FieldTypeOf calls it once for each
// enumeration and keeps the result. The names aren't copied and have to live as long.
const FieldType& EnumType(std::span<const EnumName> names, size_t size) { return *new Enumeration(names, size); }

} // namespace detail

// For EnemyGrade, 1 gives "Elite" and 7 gives "7". Where names share a number, the first one
// listed is used.
std::string ValueName(std::span<const EnumName> names, int value) {
    auto known = std::ranges::find(names, value, &EnumName::value);
    return known == names.end() ? std::to_string(value) : known->name;
}

} // namespace platform
