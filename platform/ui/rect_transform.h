#pragma once
// Where a piece of the user interface lies: a rectangle that hangs on its parent's rectangle.
//
// In templates its keys stand beside "name" and "children", like those of every other object's place:
//
//     {"name": "Title", "anchor": "top", "at": [0, -20], "size": [300, 50], "Text": {"text": "背包"}}
//     {"name": "List", "margin": [20, 80, 20, 20]}             // left, top, right, bottom: stretches with the parent
//     {"name": "Icon", "Image": {"sprite": "Icons/coin.png"}}  // without any of them it fills its parent
//
// "anchor" says where in the parent: center, left, right, top, bottom, top-left, top-right, bottom-left, bottom-right,
// or stretched along a side (stretch-top, stretch-bottom, stretch-left, stretch-right), across the middle (stretch-x,
// stretch-y) or over all of it (stretch); or as numbers [x, y] or [x, y, x2, y2]. The pivot goes to the same place
// unless "pivot" says otherwise, so that "at" counts from that edge or corner.

#include <nlohmann/json_fwd.hpp>

#include "platform/scene/component.h"

namespace platform {

class CanvasPart;
class Graphic;
struct CanvasState;

// Lengths are in units of the canvas, 1280 across the screen; y goes up. The object's localPosition is the place of
// this rectangle's pivot as seen from the parent's pivot: the two ways of moving it agree at all times.
class RectTransform : public Component {
public:
    // Read these, and change them by the operations below.
    Vector2 anchorMin{0.5f}, anchorMax{0.5f}; // corners to hang on, as parts of the parent's size from its lower left
    Vector2 pivot{0.5f};                      // the point that is placed, turned and scaled about, as parts of the size
    Vector2 anchoredPosition{0};              // of the pivot, from its place between the anchors
    Vector2 sizeDelta{100};                   // the size; where the anchors differ, what it is more than their distance

    void SetAnchors(Vector2 min, Vector2 max);
    void SetPivot(Vector2 pivot);
    void SetAnchoredPosition(Vector2 position);
    void SetSizeDelta(Vector2 size);

    Vector2 size() const;
    void SetSize(Vector2 size);     // whatever the anchors
    Rect rect() const;              // as seen from its own pivot
    void SetRect(const Rect& rect); // hangs it on the parent's upper left corner, there measured to the right and down

    // For the canvas: the parts of it that stand on this object.
    static constexpr bool InCanvas = true;
    static void Attach(SceneObject& object, Component& part); // before it joins the object's components
    static void Detach(SceneObject& object, Component& part);
    void ApplyParts(CanvasState& state) const;
    const std::vector<Graphic*>& Graphics() const { return graphics_; }
    bool ReachesFurther() const; // one of them does
    bool lingers = false;        // drawn for a moment longer, though its object is switched off

    FIELDS_OF(RectTransform, Component, anchorMin, anchorMax, pivot, anchoredPosition, sizeDelta)

private:
    friend class Transform;
    friend void ReadLayout(SceneObject&, const nlohmann::ordered_json&, ReadContext&);
    Vector2 AnchorPoint() const; // from the parent's pivot
    Vector2 ParentSize() const;
    Vector2 LocalPosition() const { return AnchorPoint() + anchoredPosition; }
    void TakeLocalPosition(Vector2 position) { anchoredPosition = position - AnchorPoint(); }
    void Moved();

    std::vector<CanvasPart*> parts_;
    std::vector<Graphic*> graphics_; // those of the parts that can be seen
};

// Reads the layout keys of one object in a template. An object whose parent has a rectangle gets one, too.
void ReadLayout(SceneObject& object, const nlohmann::ordered_json& json, ReadContext& context);
bool IsLayoutKey(std::string_view key);

} // namespace platform
