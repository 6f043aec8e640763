#pragma once

#include <algorithm>
#include <vector>

namespace platform {

// The active components of one kind, in order of activation.
template <class T> struct CameraList {
    static inline std::vector<T*> all;
    static void Add(T& camera) { all.push_back(&camera); }
    static void Remove(T& camera) { std::erase(all, &camera); }
};

} // namespace platform
