#pragma once

#include <initializer_list>
#include <string>

#include "platform/core/math.h"

namespace platform {

// A program on the graphics card. Its uniforms are set by name while it is in use.
class Program {
public:
    Program() = default;
    // Defines are names that the sources test with #ifdef. Throws when the driver refuses it.
    Program(std::initializer_list<const char*> defines, const char* vertex, const char* pixel);
    void Use() const;
    void Set(const char* name, int value) const;
    void Set(const char* name, float value) const;
    void Set(const char* name, Vector2 value) const;
    void Set(const char* name, Vector3 value) const;

private:
    int Place(const char* name) const;
    unsigned name_ = 0; // ends with the graphics context
};

} // namespace platform
