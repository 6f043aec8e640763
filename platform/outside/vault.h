#pragma once

#include <memory>
#include <string>

namespace platform::outside {

// Keeps secrets where nobody else on this machine can read them.
struct Vault {
    virtual ~Vault() = default;
    virtual std::string Read(const std::string& name) = 0; // empty when there is none
    virtual void Write(const std::string& name, const std::string& secret) = 0;
};
inline std::shared_ptr<Vault> vault; // null where a build brings none

} // namespace platform::outside
