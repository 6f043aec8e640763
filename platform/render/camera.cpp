/*
 * Keeps the enabled cameras sorted by depth and converts points between world, viewport and
 * screen. The screen versions go through the viewport ones, which work from the vertical angle of
 * view and the shape of the camera's area instead of inverting a matrix.
 */
#include "platform/render/camera.h"

#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>

#include "platform/scene/object.h"
#include "platform/window/window.h"

namespace platform {
namespace {

std::vector<Camera*> active;

// An area without height counts as square, which avoids a division by zero.
float Aspect(const Rect& area) { return area.height > 0 ? area.width / area.height : 1; }

} // namespace

Ref<Camera> Camera::Main() {
    for (auto* camera : active)
        if (camera->main) return camera;
    return nullptr;
}

Matrix4 Camera::View() const {
    auto at = transform()->position();
    auto turn = transform()->rotation();
    return glm::lookAtLH(at, at + turn * Forward, turn * platform::Up);
}

Matrix4 Camera::Projection() const {
    float angle = glm::radians(std::clamp(fieldOfView, 1.0f, 179.0f));
    // The far plane is kept beyond the near one, since equal distances would divide by zero.
    return glm::perspectiveLH_NO(angle, Aspect(ScreenArea()), nearDistance,
                                 std::max(farDistance, nearDistance + 0.01f));
}

Rect Camera::ScreenArea() const {
    auto size = window::Size();
    return {area.x * size.x, area.y * size.y, area.width * size.x, area.height * size.y};
}

Vector3 Camera::WorldToViewport(Vector3 world) const {
    auto seen = View() * Vector4(world, 1);
    // Half the height that is visible at the point's distance. With 90 degrees and z = 10 it is
    // 10, so a point 5 above the middle gets y = 5 / 10 / 2 + 0.5 = 0.75. The absolute value keeps
    // points behind the camera from being mirrored, and the small minimum avoids dividing by zero.
    float height =
        std::tan(glm::radians(fieldOfView) / 2) * std::max(std::abs(seen.z), 1e-6f); // half of what shows there
    return {seen.x / (height * Aspect(ScreenArea())) / 2 + 0.5f, seen.y / height / 2 + 0.5f, seen.z};
}

Vector3 Camera::ViewportToWorld(Vector3 viewport) const {
    float height = std::tan(glm::radians(fieldOfView) / 2) * viewport.z;
    Vector3 seen{(viewport.x - 0.5f) * 2 * height * Aspect(ScreenArea()), (viewport.y - 0.5f) * 2 * height, viewport.z};
    return transform()->position() + transform()->rotation() * seen;
}

Vector3 Camera::WorldToScreen(Vector3 world) const {
    auto at = WorldToViewport(world);
    auto shown = ScreenArea();
    return {shown.x + at.x * shown.width, shown.y + at.y * shown.height, at.z};
}

Vector3 Camera::ScreenToWorld(Vector3 screen) const {
    auto shown = ScreenArea();
    return ViewportToWorld({(screen.x - shown.x) / shown.width, (screen.y - shown.y) / shown.height, screen.z});
}

Ray Camera::ScreenRay(Vector2 screen) const {
    auto from = transform()->position();
    // Any depth ahead of the camera would give the same direction; 1 will do.
    return {from, Normalize(ScreenToWorld({screen, 1}) - from)};
}

void Camera::OnEnable() {
    // Goes behind cameras of equal depth, so these stay in the order of their enabling.
    auto place = std::ranges::upper_bound(active, depth, {}, &Camera::depth);
    active.insert(place, this);
}

void Camera::OnDisable() { std::erase(active, this); }

const std::vector<Camera*>& ActiveCameras() {
    // `depth` is a plain field that may change while the camera is enabled, so the order is
    // checked at each call.
    if (!std::ranges::is_sorted(active, {}, &Camera::depth)) std::ranges::stable_sort(active, {}, &Camera::depth);
    return active;
}

} // namespace platform

RECORD(platform::Camera)
