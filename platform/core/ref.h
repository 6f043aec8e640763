#pragma once
// Non-owning references that turn absent when their target is destroyed.

#include <cstdint>
#include <memory>
#include <stdexcept>
#include <type_traits>
#include <utility>
#include <vector>

namespace platform {

// Thrown where an empty or released reference is used.
struct NullReference : std::runtime_error {
    using runtime_error::runtime_error;
};

// One slot for each living tracked object.
struct Slot {
    uint32_t storage; // changes when the memory is released
    uint32_t life;    // equals `storage` while alive, 0 from the destroying call on
};

struct Slots {
    static constexpr uint32_t Count = 1 << 20;
    static Slot at[Count]; // slot 0 belongs to the empty reference
    static uint32_t Take();
    static void Give(uint32_t slot);
};

// Base of all that a Ref can lead to: scene objects, components and logic objects.
// Each class has this base once.
class Tracked {
public:
    Tracked() : slot_(Slots::Take()), id_(++last_) {}
    Tracked(const Tracked&) : Tracked() {} // a copy is another object
    Tracked& operator=(const Tracked&) { return *this; }
    virtual ~Tracked() { Slots::Give(slot_); }

    bool Alive() const { return Slots::at[slot_].life != 0; }
    uint64_t Id() const { return id_; } // never used again, also not by a later object
    void MarkDead() { Slots::at[slot_].life = 0; }

private:
    template <class> friend class Ref;
    uint32_t slot_;
    uint64_t id_;
    static uint64_t last_;
};

// The one way to remember an object that somebody else owns. A dead target makes it equal nullptr at once,
// though whoever is still on the stack may go on using it until the end of the frame.
// Never a map key, as its equality changes when the target dies: use Id().
template <class T> class Ref {
public:
    Ref(std::nullptr_t = nullptr) {}
    template <class U>
    requires std::is_convertible_v<U*, T*> Ref(U* target) : target_(target) {
        if (!target) return;
        const Tracked* tracked;
        if constexpr (std::is_base_of_v<Tracked, U>) tracked = target;
        else tracked = dynamic_cast<const Tracked*>(target); // an interface
        slot_ = tracked->slot_;
        storage_ = Slots::at[slot_].storage;
    }
    template <class U>
    requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& o)
        : target_(o.Held() ? o.target_ : nullptr), slot_(o.slot_), storage_(o.storage_) {}

    explicit operator bool() const { return Slots::at[slot_].life == storage_; }
    T* operator->() const {
        if (!Held()) [[unlikely]]
            Throw();
        return target_;
    }
    T& operator*() const { return *operator->(); }
    T* get() const { return *this ? target_ : nullptr; }

    friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }
    template <class U> bool operator==(const Ref<U>& o) const { return get() == o.get(); }
    template <class U>
    requires std::is_convertible_v<U*, const volatile void*>
    bool operator==(U* o) const { return get() == o; }

private:
    template <class> friend class Ref;
    bool Held() const { return Slots::at[slot_].storage == storage_; }
    [[noreturn, gnu::cold, gnu::noinline]] static void Throw();

    T* target_ = nullptr;
    uint32_t slot_ = 0, storage_ = ~0u;
};
template <class T> Ref(T*) -> Ref<T>;

[[noreturn]] void ThrowNullReference(const char* where, void* caller);
template <class T> void Ref<T>::Throw() { ThrowNullReference(__PRETTY_FUNCTION__, __builtin_return_address(0)); }

// Casts along the class hierarchy; absent when the target is of another kind.
template <class T, class U> Ref<T> RefCast(const Ref<U>& from) { return Ref<T>(dynamic_cast<T*>(from.get())); }

// Holds destroyed objects until the end of the frame.
class FrameBin {
public:
    static void Put(Tracked* object);
    static void Empty();

private:
    static std::vector<Tracked*> bin_;
};

struct Later {
    void operator()(Tracked* object) const { FrameBin::Put(object); }
};

// The one owner of a logic object. Letting go of it destroys the object.
template <class T> using Own = std::unique_ptr<T, Later>;
template <class T, class... Args> Own<T> Make(Args&&... args) { return Own<T>(new T(std::forward<Args>(args)...)); }

} // namespace platform
