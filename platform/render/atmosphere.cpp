/*
 * Keeps the enabled hazes and lit rooms in the order of their enabling. The last one counts; once
 * it is disabled, the one enabled before it takes over again.
 */
#include "platform/render/atmosphere.h"

#include <vector>

namespace platform {
namespace {
std::vector<const Haze*> hazes;
std::vector<const LitRoom*> rooms;
} // namespace

void Haze::OnEnable() { hazes.push_back(this); }
void Haze::OnDisable() { std::erase(hazes, this); }
void LitRoom::OnEnable() { rooms.push_back(this); }
void LitRoom::OnDisable() { std::erase(rooms, this); }
const Haze* ActiveHaze() { return hazes.empty() ? nullptr : hazes.back(); }
const LitRoom* ActiveLitRoom() { return rooms.empty() ? nullptr : rooms.back(); }

} // namespace platform

RECORD(platform::Haze)
RECORD(platform::LitRoom)
