#pragma once
// The screen's own scene objects. A canvas and all below it is drawn in the order of the hierarchy: later siblings
// cover earlier ones, children cover their parent.

#include <optional>

#include "platform/scene/transform.h"
#include "platform/ui/rect_transform.h"

namespace platform {

class Canvas;
class Painter;
struct PixelMap;

// What holds for a part of a canvas and for all below it.
struct CanvasState {
    const Canvas* canvas = nullptr;
    float alpha = 1;                 // multiplies that of every graphic
    float shade = 1;                 // multiplies the brightness
    bool interactable = true;        // buttons and fields answer
    bool takesPointer = true;        // false: the pointer goes through
    bool pressable = false;          // this or a parent is a button
    std::optional<Rect> clip;        // pixels; nothing shows or is hit outside
    void ClipTo(const Rect& pixels); // as well as before

    // What only the eye sees: movements that the pointer doesn't wait for.
    bool drawn = false; // the canvas is being drawn; else it is asked where something lies, and Zoom does nothing
    float zoom = 1;     // a pixel p shows at p * zoom + shift
    Vector2 shift{0};
    void Zoom(float factor, Transform& about); // seen larger or smaller, about the middle of that object
    PixelMap MapOf(Transform& transform) const;
};

// Base of the components that the canvas looks after. Their object gets a RectTransform by itself.
class CanvasPart : public Component {
public:
    static constexpr bool InCanvas = true;
    Ref<RectTransform> rectTransform() const { return transform()->rect(); }
    virtual void Apply(CanvasState&) const {}
    virtual bool ReachesFurther() const { return false; } // a finger may miss it a little: see ui::HitTest

    FIELDS_OF(CanvasPart, Component)
};

// Something that is seen, or at least hit by the pointer: also with alpha 0, and as it is, without any picture.
class Graphic : public CanvasPart {
public:
    Color color;
    bool takesPointer = true; // false: the pointer goes through to what is behind

    virtual void Draw(Painter&) const {}

    FIELDS_OF(Graphic, CanvasPart, color, takesPointer)
};

// The root of a user interface.
class Canvas : public CanvasPart {
public:
    Vector2 referenceSize{1280, 720}; // units that every screen shows at least; one side may show more
    int order = 0;                    // higher ones cover lower ones

    Vector2 size() const { return rectTransform()->size(); } // units
    float PixelsPerUnit() const;

    // The canvas stands in the world like everything else, so that objects can be moved into it and out again: in the
    // plane z = 0 about the origin, with so many units to the world's one.
    static constexpr float UnitsPerWorldUnit = 64;
    Vector2 WorldToPixels(Vector3 world) const;
    Vector3 PixelsToWorld(Vector2 pixels) const;

    void Apply(CanvasState& state) const override { state.canvas = this; }
    void OnCreate() override { Fit(); }
    void OnEnable() override;
    void OnFrame() override { Fit(); }
    void OnDisable() override;
    FIELDS_OF(Canvas, CanvasPart, referenceSize, order)

private:
    void Fit();
};

// Fades or blocks a whole part of the interface.
class CanvasGroup : public CanvasPart {
public:
    float alpha = 1;
    bool interactable = true;
    bool takesPointer = true;

    void Apply(CanvasState& state) const override {
        state.alpha *= alpha;
        state.interactable = state.interactable && interactable;
        state.takesPointer = state.takesPointer && takesPointer;
    }
    FIELDS_OF(CanvasGroup, CanvasPart, alpha, interactable, takesPointer)
};

// Shows the object and its children only within its rectangle.
class Mask : public CanvasPart {
public:
    void Apply(CanvasState& state) const override;
    FIELDS_OF(Mask, CanvasPart)
};

} // namespace platform

namespace platform::ui {

// A point of the screen, in pixels from the lower left corner, as seen from the rectangle's pivot. Nothing when the
// rectangle is on no canvas or without extent.
std::optional<Vector2> ScreenToLocal(Ref<RectTransform> rect, Vector2 pixels);
// For points of the world, as Camera::WorldToScreen gives them: nothing, too, when they lie behind the camera.
std::optional<Vector2> ScreenToLocal(Ref<RectTransform> rect, Vector3 screenPoint);
std::optional<Vector2> LocalToScreen(Ref<RectTransform> rect, Vector2 point);

// What holds for an object on a canvas; without a canvas there is nothing that takes the pointer.
CanvasState StateOf(Ref<Transform> transform);

// The topmost object that takes the pointer there, or null. Buttons reach at least 80 units across, as fingers need, as
// far as that takes nothing from another button.
Ref<SceneObject> HitTest(Vector2 pixels);

} // namespace platform::ui
