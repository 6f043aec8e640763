/*
 * Keeps the enabled canvases sorted, fits them to the window, and walks their objects for drawing
 * and hit testing. A CanvasState travels down the hierarchy, and the parts of each object change
 * it before the object is visited and its children inherit it. Drawing and hit testing share this
 * walk, so what is drawn last is also hit first. Only drawing sets `drawn`, which lets zoom and
 * lingering objects affect the picture but not the pointer.
 */
#include "platform/ui/canvas.h"

#include <algorithm>

#include "platform/core/log.h"
#include "platform/render/model_picture.h"
#include "platform/scene/object.h"
#include "platform/ui/font.h"
#include "platform/ui/painter.h"
#include "platform/ui/sprite_atlas.h"
#include "platform/ui/ui.h"
#include "platform/window/window.h"

namespace platform {

namespace {
std::vector<Canvas*> canvases; // the undermost first
}

// ---- the canvas

void Canvas::OnEnable() {
    canvases.push_back(this);
    // Canvases of equal order stay as they were, so the one enabled later covers the others.
    std::ranges::stable_sort(canvases, {}, &Canvas::order);
}
void Canvas::OnDisable() { std::erase(canvases, this); }

float Canvas::PixelsPerUnit() const {
    // The smaller ratio wins, so the whole reference size fits: 2560 x 1080 pixels against 1280 x
    // 720 give 2 and 1.5, hence 1.5. The lower bound of 1 prevents a division by zero.
    auto ratio = window::Size() / glm::max(referenceSize, Vector2(1));
    return std::min(ratio.x, ratio.y);
}

void Canvas::Fit() {
    auto rect = rectTransform();
    Vector2 size = window::Size() / PixelsPerUnit();
    // Runs every frame, so it leaves early when nothing changed. The size can be compared directly
    // because sizeDelta is the full size while both anchors coincide.
    if (rect->sizeDelta == size && rect->anchorMin == rect->anchorMax) return;
    rect->SetAnchors(Vector2(0.5f), Vector2(0.5f));
    rect->SetPivot(Vector2(0.5f));
    rect->SetSizeDelta(size);
    transform()->SetLocalScale(Vector3(1 / UnitsPerWorldUnit));
    transform()->SetLocalPosition({});
}

Vector2 Canvas::WorldToPixels(Vector3 world) const {
    // The canvas position lies at the middle of the window. At 1.5 pixels per unit, one world unit
    // spans 64 * 1.5 = 96 pixels.
    return window::Size() * 0.5f +
           (Vector2(world) - Vector2(transform()->position())) * (UnitsPerWorldUnit * PixelsPerUnit());
}

Vector3 Canvas::PixelsToWorld(Vector2 pixels) const {
    auto offset = (pixels - window::Size() * 0.5f) / (UnitsPerWorldUnit * PixelsPerUnit());
    return transform()->position() + Vector3(offset, 0);
}

void CanvasState::ClipTo(const Rect& pixels) {
    if (!clip) {
        clip = pixels;
        return;
    }
    Vector2 low = glm::max(Vector2(pixels.x, pixels.y), Vector2(clip->x, clip->y));
    Vector2 high = glm::min(Vector2(pixels.x + pixels.width, pixels.y + pixels.height),
                            Vector2(clip->x + clip->width, clip->y + clip->height));
    // Areas that don't overlap leave a clip of zero size, not an unset one, which would let
    // everything show.
    clip = {low.x, low.y, std::max(high.x - low.x, 0.0f), std::max(high.y - low.y, 0.0f)};
}

PixelMap CanvasState::MapOf(Transform& transform) const {
    auto map = PixelMap::Of(*canvas, transform);
    return {map.origin * zoom + shift, map.right * zoom, map.up * zoom};
}

void CanvasState::Zoom(float factor, Transform& about) {
    if (!drawn || !canvas || factor == 1) return;
    auto area = about.rect()->rect();
    // Must be taken before zoom and shift change, as it is the middle as currently seen. That
    // point then stays put: with factor 0.95 and a middle at 400, the shift becomes 20, and 400 *
    // 0.95 + 20 is 400 again.
    auto middle = MapOf(about)({area.x + area.width / 2, area.y + area.height / 2});
    zoom *= factor;
    shift = shift * factor + middle * (1 - factor);
}

void Mask::Apply(CanvasState& state) const {
    if (state.canvas) state.ClipTo(state.MapOf(gameObject()->place()).Around(rectTransform()->rect()));
}

} // namespace platform

// ---- walking over canvases

namespace platform::ui {
namespace {

// Tells of every active object, in the order in which they are drawn.
template <class Visit> void Walk(Transform& at, CanvasState state, const Visit& visit) {
    // The state is a copy, so changes reach the children but not the siblings. Objects without a
    // rectangle pass it on unchanged.
    if (auto* rect = at.rect()) {
        rect->ApplyParts(state);
        visit(at, *rect, state);
    }
    for (auto* child : at.Children())
        if (child->gameObject()->activeSelf() || (state.drawn && child->rect() && child->rect()->lingers))
            Walk(*child, state, visit);
}

} // namespace

void Draw() {
    if (!draw2d::Active()) return;
    model_pictures::Step();
    CanvasState seen;
    seen.drawn = true;
    for (auto* canvas : canvases)
        Walk(canvas->gameObject()->place(), seen, [](Transform& at, RectTransform& rect, const CanvasState& state) {
            // Alpha only falls out here, in drawing; HitTest doesn't look at it.
            if (state.alpha <= 0 || rect.Graphics().empty()) return;
            Painter painter(rect.rect(), state.MapOf(at), state);
            draw2d::SetScissor(state.clip);
            for (auto* graphic : rect.Graphics())
                if (graphic->enabled) Guarded(graphic->GetRecordType().name, [&] { graphic->Draw(painter); });
        });
    draw2d::SetScissor(std::nullopt);
}

namespace {
constexpr float FingerSize = 80; // units

Rect ForFingers(const Rect& rect) {
    // Grows evenly on both sides and only where needed: 40 x 100 becomes 80 x 100, starting 20
    // further left.
    float width = std::max(rect.width, FingerSize), height = std::max(rect.height, FingerSize);
    return {rect.x - (width - rect.width) / 2, rect.y - (height - rect.height) / 2, width, height};
}
} // namespace

Ref<SceneObject> HitTest(Vector2 pixels) {
    Ref<SceneObject> topmost;
    bool onButton = false; // itself, not only near it
    for (auto* canvas : canvases)
        Walk(canvas->gameObject()->place(), {}, [&](Transform& at, RectTransform& rect, const CanvasState& state) {
            if (!state.takesPointer || (state.clip && !state.clip->Contains(pixels))) return;
            auto takes = [](auto* graphic) { return graphic->enabled && graphic->takesPointer; };
            if (std::ranges::none_of(rect.Graphics(), takes)) return;
            auto point = PixelMap::Of(*state.canvas, at).Back(pixels);
            if (!point) return;
            if (rect.rect().Contains(*point)) {
                topmost = at.gameObject();
                // A later direct hit covers whatever was found before, so it also decides anew
                // whether a near miss may still win.
                onButton = state.pressable;
            } else if (!onButton && rect.ReachesFurther() && ForFingers(rect.rect()).Contains(*point)) {
                topmost = at.gameObject();
            }
        });
    return topmost;
}

CanvasState StateOf(Ref<Transform> transform) {
    std::vector<RectTransform*> chain;
    for (auto at = transform; at; at = at->parent())
        if (at->rect()) chain.push_back(at->rect());
    CanvasState state;
    // The chain was gathered upwards but is applied from the root down, as in Walk, so that each
    // part finds the state its parents left.
    for (auto rect = chain.rbegin(); rect != chain.rend(); ++rect) (*rect)->ApplyParts(state);
    return state;
}

std::optional<Vector2> ScreenToLocal(Ref<RectTransform> rect, Vector2 pixels) {
    auto* canvas = StateOf(rect->transform()).canvas;
    // Uses the plain map without zoom, so a panel that is still opening already answers at its
    // final place.
    return canvas ? PixelMap::Of(*canvas, rect->gameObject()->place()).Back(pixels) : std::nullopt;
}

std::optional<Vector2> ScreenToLocal(Ref<RectTransform> rect, Vector3 screenPoint) {
    return screenPoint.z >= 0 ? ScreenToLocal(rect, Vector2(screenPoint)) : std::nullopt;
}

std::optional<Vector2> LocalToScreen(Ref<RectTransform> rect, Vector2 point) {
    auto* canvas = StateOf(rect->transform()).canvas;
    return canvas ? std::optional(PixelMap::Of(*canvas, rect->gameObject()->place())(point)) : std::nullopt;
}

bool TakeEvent(const window::Event& event) {
    bool pointer = TakePointerEvent(event); // may give a field the focus
    // Keys are asked even when the pointer took the event; the order of the operands ensures it.
    return TakeKeyEvent(event) || pointer;
}

void Reset() {
    ResetPointers();
    ResetFocus();
    atlases::Reset();
    font::Reset();
    pages::Reset();
    model_pictures::Reset();
}

} // namespace platform::ui

RECORD(platform::CanvasPart)
RECORD(platform::Graphic)
RECORD(platform::Canvas)
RECORD(platform::CanvasGroup)
RECORD(platform::Mask)
