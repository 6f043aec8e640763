/*
 * Turns a point of the world into a place within an area of the screen. It projects the point with
 * the main camera, pushes points behind the camera far out, and converts the pixels to the area's
 * own coordinates.
 */
#include "ui/hud_place.h"

#include "foundation/debugger.h"
#include "platform/render/camera.h"
#include "platform/ui/canvas.h"

namespace Tessar {

using platform::Vector2;

std::optional<Vector2> PlaceOnScreen(platform::Ref<platform::Transform> area, platform::Vector3 world,
                                     const char* error) {
    constexpr float Far = 100'000; // pixels
    auto camera = platform::Camera::Main();
    auto screen = camera ? camera->WorldToScreen(world) : platform::Vector3(0);
    Vector2 pixels = screen;
    if (camera && screen.z < 0) {
        auto shown = camera->ScreenArea();
        Vector2 middle(shown.x + shown.width / 2, shown.y + shown.height / 2);
        // Keeps only the direction from the middle of the camera's area. With the middle at (960,
        // 540), a point at (960, 640) goes to (960, 100540).
        pixels = middle + platform::Normalize(pixels - middle) * Far;
    }
    auto place = camera ? platform::ui::ScreenToLocal(area->rect(), pixels) : std::nullopt;
    // Also reached when the conversion fails though there is a camera; without one the logged
    // point is (0, 0, 0).
    if (!place) utils::Debugger::LogError(error, fmt::format("({}, {}, {})", screen.x, screen.y, screen.z));
    return place;
}

} // namespace Tessar
