#pragma once
// Base of every plain service and manager that lives as long as the game runs:
//
//     class PackageMgr : public Singleton<PackageMgr> { ... };
//     PackageMgr::Instance().AddItem(item);

#include "platform/core/ref.h"

namespace Tessar {

// Ends all services, the latest made first, and releases them. The game's last step at quit.
void EndAllSingletons();

namespace detail {
void RememberSingleton(void (*destroy)());
void ForgetSingleton(void (*destroy)());
} // namespace detail

template <class T> class Singleton : public platform::Tracked {
public:
    // Made on the first call.
    static T& Instance() {
        if (!instance) {
            instance = platform::Make<T>().release();
            detail::RememberSingleton(&DestroyInstance);
        }
        return *instance;
    }
    static bool Exists() { return instance != nullptr; }

    // The next Instance() makes a new one. Whoever is still on the stack may go on using the old one
    // until the end of the frame.
    static void DestroyInstance() {
        if (!instance) return;
        detail::ForgetSingleton(&DestroyInstance);
        platform::Own<T> old(std::exchange(instance, nullptr));
    }

private:
    static inline T* instance = nullptr; // without a destructor of its own: nothing may run after main
};

} // namespace Tessar
