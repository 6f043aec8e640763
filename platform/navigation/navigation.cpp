/*
 * Finds ways for units over the planes that are switched on, and builds meshes only when a search
 * needs them. Planes and obstacles enter the shared lists as they are switched on and leave them
 * as they are switched off. A change to an obstacle merely unmarks each ground; the next FindPath
 * picks or adds the ground for the unit's size, refreshes it and searches its mesh. Meshes work
 * relative to the plane's position, so points are shifted on the way in and back on the way out.
 */
#include "platform/navigation/navigation.h"

#include <algorithm>
#include <optional>

#include "platform/navigation/mesh.h"
#include "platform/scene/object.h"

namespace platform {
namespace navigation {
namespace {

// A plane as units of one size find it.
struct Ground {
    NavigationPlane* plane = nullptr;
    float unitRadius = 0;
    std::unique_ptr<Mesh> mesh{};
    Vector3 place{0}; // of the plane when its obstacles were last looked at
    Vector2 size{0};
    bool checked = false;
};

std::vector<NavigationPlane*> planes; // the latest first
std::vector<Ground> grounds;
std::vector<NavigationObstacle*> obstacles; // that are switched on

std::optional<Footprint> FootprintOn(const Ground& ground, const NavigationObstacle& obstacle) {
    auto& at = obstacle.gameObject()->place();
    // Only the position is subtracted, so the plane's own turn and scale have no effect on the
    // footprint.
    Vector3 center = at.TransformPoint(obstacle.center) - ground.place;
    Vector3 half = glm::abs(obstacle.size * at.lossyScale()) / 2.f, forward = at.forward();
    // Heading counts from z towards x: a forward of (1, 0, 0) gives 90 degrees.
    Footprint print{{center.x, center.z}, {half.x, half.z}, glm::degrees(std::atan2(forward.x, forward.z))};
    float reach = Length(print.half);
    // The half diagonal bounds the box however it is turned. With half sides 3 and 4 it is 5, so
    // on a plane 32 wide the obstacle is dropped once its center is more than 21 away.
    bool outside = std::abs(center.x) > ground.size.x / 2 + reach || std::abs(center.z) > ground.size.y / 2 + reach;
    return outside ? std::nullopt : std::optional(print);
}

// Known obstacles are only switched. An unknown one, or one that has moved, needs a new mesh; so does what has gone
// from the side of another.
void Refresh(Ground& ground) {
    auto& plane = *ground.plane;
    Vector3 place = plane.transform()->position();
    bool isNew = !ground.mesh || ground.size != plane.size;
    if (ground.checked && !isNew && place == ground.place) return;
    ground.checked = true;
    ground.place = place;
    ground.size = plane.size;

    std::vector<Footprint> prints;
    for (auto* obstacle : obstacles)
        if (auto print = FootprintOn(ground, *obstacle)) prints.push_back(*print);
    std::vector<bool> blocked;
    // The first round compares the mesh at hand with the present footprints. If that doesn't do,
    // isNew is set and the second round builds from them, then works out `blocked` afresh, since
    // its indices follow the new mesh's obstacles.
    for (int round = 0; round < 2; ++round) {
        if (isNew) ground.mesh = std::make_unique<Mesh>(plane.size, ground.unitRadius, prints);
        auto& known = ground.mesh->Obstacles();
        auto isAmong = [](const Footprint& print, auto& all) {
            return std::ranges::any_of(all, [&](auto& other) { return print.Near(other); });
        };
        isNew = std::ranges::any_of(prints, [&](auto& print) { return !isAmong(print, known); });
        blocked.assign(known.size(), false);
        for (size_t i = 0; i < known.size(); ++i) {
            blocked[i] = isAmong(known[i], prints);
            if (!blocked[i] && ground.mesh->CoversOthers(i)) isNew = true;
        }
        if (!isNew) break;
    }
    ground.mesh->SetBlocked(blocked);
}

Ground& GroundFor(float unitRadius, NavigationPlane& plane) {
    // Sizes below the plane's least distance share one ground: with 0.3 on the plane, requests for
    // 0 and 0.2 both use 0.3.
    unitRadius = std::max(unitRadius, plane.unitRadius);
    auto known = std::ranges::find_if(
        grounds, [&](auto& ground) { return ground.plane == &plane && ground.unitRadius == unitRadius; });
    // The reference points into a vector and holds only until another ground is added or erased.
    return known != grounds.end() ? *known : grounds.emplace_back(Ground{.plane = &plane, .unitRadius = unitRadius});
}

void LookAgain() {
    for (auto& ground : grounds) ground.checked = false;
}

} // namespace

std::vector<Vector3> FindPath(Vector3 from, Vector3 to, float unitRadius) {
    for (auto* plane : planes) {
        auto& ground = GroundFor(unitRadius, *plane);
        Refresh(ground);
        auto corners = ground.mesh->FindPath(from - ground.place, to - ground.place);
        // No way on this plane, so the next older one is tried.
        if (corners.empty()) continue;
        for (auto& corner : corners) corner = {corner.x + ground.place.x, ground.place.y, corner.z + ground.place.z};
        return corners;
    }
    return {};
}

} // namespace navigation

void NavigationPlane::OnEnable() { navigation::planes.insert(navigation::planes.begin(), this); }
void NavigationPlane::OnDisable() {
    std::erase(navigation::planes, this);
    // Grounds hold a bare pointer to their plane, so they must go along with it.
    std::erase_if(navigation::grounds, [&](auto& ground) { return ground.plane == this; });
}

void NavigationObstacle::OnEnable() {
    navigation::obstacles.push_back(this);
    gameObject()->place().Watch(*this);
    navigation::LookAgain();
}
void NavigationObstacle::OnDisable() {
    std::erase(navigation::obstacles, this);
    gameObject()->place().Unwatch(*this);
    navigation::LookAgain();
}
void NavigationObstacle::OnPoseChange() { navigation::LookAgain(); }

} // namespace platform

RECORD(platform::NavigationPlane)
RECORD(platform::NavigationObstacle)
