#pragma once
// Each record, asset and component lists its fields once in its header
//
//     struct RangeFloatArea {
//         float min = 0, max = 0;
//         FIELDS(RangeFloatArea, min, max)
//     };
//     struct BossConfig : EnemyConfig {
//         bool detoryBossBody = false; // the body is removed after death
//         FIELDS_OF(BossConfig, EnemyConfig, detoryBossBody)
//     };
//
// and is made known in one source file, behind its last namespace:
//
//     RECORD(Tessar::BossConfig)
//
// The reader, the deep copy and the content check all work from that list. JSON keys are the field names, exactly.
// An absent key leaves the field's default. The macro stands last in the class, in its public part.
//
// Beside it, METHODS(Class, AnimationTrigger, AnimationEnd) lists methods without arguments that animation clips may
// call by name.

#include <nlohmann/json_fwd.hpp>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "platform/core/ref.h"

namespace platform {

class SceneObject;
struct RecordType;

// Where reading stands, for messages, and what must wait until a whole template is there.
class ReadContext {
public:
    explicit ReadContext(std::string file) : file_(std::move(file)) {}
    virtual ~ReadContext() = default;

    // Logs one line that names the file and the place in it.
    virtual void Problem(std::string_view text);
    // The content has a key that the record doesn't know. A problem, too, unless told otherwise.
    virtual void UnknownField(const RecordType& type, std::string_view key);
    std::string Describe(std::string_view text) const; // that line
    int Problems() const { return problems_; }
    const std::string& File() const { return file_; }

    struct Place { // names the part being read, for as long as it lives
        Place(ReadContext& context, std::string_view key);
        ~Place();
        ReadContext& context;
        size_t length;
    };

    // A field that leads to another object of the same template, as a path from `owner`.
    struct ObjectPath {
        void* field;
        const struct FieldType* type;
        Ref<SceneObject> owner;
        std::string path;
        std::string place;
    };
    std::vector<ObjectPath> objectPaths;
    Ref<SceneObject> owner; // of the component that is being read
    const std::string& CurrentPlace() const { return place_; }

private:
    std::string file_, place_;
    int problems_ = 0;
};

// What a copy of a tree still has to do: lead references between copied objects into the copy.
struct CopyContext {
    struct Link {
        void* field;
        const struct FieldType* type;
        const Tracked* source;
    };
    std::vector<Link> links;
};

// Told of everything that a value leads to.
struct FieldVisitor {
    virtual ~FieldVisitor() = default;
    virtual void Asset(const std::string& path, const RecordType& type, std::string_view field) = 0;
};

// How values of one C++ type are read, copied and looked through.
struct FieldType {
    virtual ~FieldType() = default;
    virtual void Read(void* to, const nlohmann::ordered_json& from, ReadContext& context) const = 0;
    virtual void Copy(void* to, const void* from, CopyContext& context) const = 0;
    virtual void Visit(const void*, std::string_view /*field*/, FieldVisitor&) const {}
    // References only: takes the object when it is of the right kind.
    virtual bool Assign(void*, Tracked*) const { return false; }
};

struct Field {
    const char* name;
    void* (*at)(void* record);
    const FieldType& (*type)(); // asked late, as records may hold lists of themselves
};

struct NamedMethod {
    const char* name;
    void (*call)(void* record);
};

// A class with a field list.
struct RecordType final : FieldType {
    const char* name;       // without namespace
    const RecordType* base; // or null
    void* (*toBase)(void* record);
    Tracked* (*create)();             // null unless it is an asset or component that can be made
    uint32_t callbacks;               // components: which callbacks the class has
    std::vector<Field> fields;        // without those of the base
    std::vector<NamedMethod> methods; // likewise

    RecordType(const char* name, const RecordType* base, void* (*toBase)(void*), Tracked* (*create)(),
               uint32_t callbacks, std::vector<Field> fields, std::vector<NamedMethod> methods)
        : name(name), base(base), toBase(toBase), create(create), callbacks(callbacks), fields(std::move(fields)),
          methods(std::move(methods)) {}

    void Read(void* to, const nlohmann::ordered_json& from, ReadContext& context) const override;
    void Copy(void* to, const void* from, CopyContext& context) const override;
    void Visit(const void* record, std::string_view field, FieldVisitor& visitor) const override;
    // Reads one field; false when there is none of that name.
    bool ReadField(void* to, std::string_view key, const nlohmann::ordered_json& from, ReadContext& context) const;
    // Calls the method of that name; false when there is none.
    bool Call(void* record, std::string_view method) const;
    bool Is(const RecordType& other) const;
};

// Assets and components by class name; null when there is none.
const RecordType* FindRecordType(std::string_view name);
std::vector<const RecordType*> AllRecordTypes(); // that can be made by name

// One for each class with a field list, linked before main.
struct RecordEntry {
    explicit RecordEntry(const RecordType& (*type)());
    const RecordType& (*type)();
    RecordEntry* next;
};

namespace detail {

template <class T, class Base> struct RecordTraits {
    static const RecordType* BaseType() {
        if constexpr (std::is_void_v<Base>) return nullptr;
        else return &Base::RecordFields();
    }
    static void* ToBase(void* record) {
        if constexpr (std::is_void_v<Base>) return record;
        else return static_cast<typename Base::RecordSelf*>(static_cast<T*>(record));
    }
    static constexpr auto Create() -> Tracked* (*)() {
        if constexpr (std::is_base_of_v<Tracked, T> && !std::is_abstract_v<T> && std::is_default_constructible_v<T>)
            return +[]() -> Tracked* { return new T; };
        else return nullptr;
    }
    static constexpr uint32_t Callbacks() {
        if constexpr (requires { T::template CallbacksOf<T>(); }) return T::template CallbacksOf<T>();
        else return 0;
    }
    static std::vector<NamedMethod> Methods() {
        if constexpr (requires { typename T::MethodsSelf; })
            if constexpr (std::is_same_v<typename T::MethodsSelf, T>) return T::template ListMethods<T>();
        return {};
    }
};

template <class T> const RecordType& NewRecordType() { // never destroyed
    using Traits = RecordTraits<T, typename T::RecordBase>;
    return *new RecordType(T::RecordName, Traits::BaseType(), Traits::ToBase, Traits::Create(), Traits::Callbacks(),
                           T::template ListFields<T>(), Traits::Methods());
}

} // namespace detail

// Base of what is known by its dynamic type: assets and components. FIELDS overrides both operations.
struct Described : Tracked {
    virtual const RecordType& GetRecordType() const = 0;
    virtual void* RecordAddress() = 0; // of the object as its own class, for the field list
};

// The field type of a C++ type: see field_types.h for the kinds there are.
template <class T> const FieldType& FieldTypeOf();

} // namespace platform

#define FIELDS_PARENS_ ()
#define FIELDS_EXPAND_(...) FIELDS_EXPAND3_(FIELDS_EXPAND3_(FIELDS_EXPAND3_(FIELDS_EXPAND3_(__VA_ARGS__))))
#define FIELDS_EXPAND3_(...) FIELDS_EXPAND2_(FIELDS_EXPAND2_(FIELDS_EXPAND2_(FIELDS_EXPAND2_(__VA_ARGS__))))
#define FIELDS_EXPAND2_(...) FIELDS_EXPAND1_(FIELDS_EXPAND1_(FIELDS_EXPAND1_(FIELDS_EXPAND1_(__VA_ARGS__))))
#define FIELDS_EXPAND1_(...) __VA_ARGS__
#define FIELDS_EACH_(macro, ...) __VA_OPT__(FIELDS_EXPAND_(FIELDS_EACH_STEP_(macro, __VA_ARGS__)))
#define FIELDS_EACH_STEP_(macro, first, ...)                                                                           \
    macro(first) __VA_OPT__(FIELDS_EACH_AGAIN_ FIELDS_PARENS_(macro, __VA_ARGS__))
#define FIELDS_EACH_AGAIN_() FIELDS_EACH_STEP_

#define FIELDS_ONE_(member)                                                                                            \
    ::platform::Field{#member, [](void* record) -> void* { return &static_cast<Self*>(record)->member; },              \
                      &::platform::FieldTypeOf<std::remove_cvref_t<decltype(Self::member)>>},

#define FIELDS_OF(Class, Base, ...)                                                                                    \
    using RecordSelf = Class;                                                                                          \
    using RecordBase = Base;                                                                                           \
    static constexpr const char* RecordName = #Class;                                                                  \
    static const ::platform::RecordType& RecordFields(); /* RECORD(Class) defines it */                                \
    template <class Self> static std::vector<::platform::Field> ListFields() {                                         \
        return {FIELDS_EACH_(FIELDS_ONE_, __VA_ARGS__)};                                                               \
    }                                                                                                                  \
    const ::platform::RecordType& GetRecordType() const { return RecordFields(); }                                     \
    void* RecordAddress() { return this; }

#define RECORD(...)                                                                                                    \
    const ::platform::RecordType& __VA_ARGS__::RecordFields() {                                                        \
        static const auto& type = ::platform::detail::NewRecordType<__VA_ARGS__>();                                    \
        return type;                                                                                                   \
    }                                                                                                                  \
    [[maybe_unused]] static const ::platform::RecordEntry RECORD_UNIQUE_(recordEntry,                                  \
                                                                         __COUNTER__)(&__VA_ARGS__::RecordFields);
#define RECORD_UNIQUE_(name, number) RECORD_UNIQUE2_(name, number)
#define RECORD_UNIQUE2_(name, number) name##number

#define METHODS(Class, ...)                                                                                            \
    using MethodsSelf = Class;                                                                                         \
    template <class Self> static std::vector<::platform::NamedMethod> ListMethods() {                                  \
        return {FIELDS_EACH_(METHODS_ONE_, __VA_ARGS__)};                                                              \
    }
#define METHODS_ONE_(method) {#method, [](void* record) { static_cast<Self*>(record)->method(); }},

#define FIELDS(Class, ...) FIELDS_OF(Class, void __VA_OPT__(, ) __VA_ARGS__)

#include "platform/core/field_types.h"
