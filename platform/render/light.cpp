/*
 * Keeps the list of enabled lights, which each light joins when enabled and leaves when disabled.
 */
#include "platform/render/light.h"

#include "platform/scene/object.h"

namespace platform {
namespace {
std::vector<Light*> active;
}

void Light::OnEnable() { active.push_back(this); }
void Light::OnDisable() { std::erase(active, this); }
const std::vector<Light*>& ActiveLights() { return active; }

} // namespace platform

RECORD(platform::Light)
