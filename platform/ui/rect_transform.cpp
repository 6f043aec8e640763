/*
 * Works out a rectangle's size and place from its parent's, keeps the object's list of canvas
 * parts, and reads the layout keys of templates. Size and place are computed anew from the anchors
 * whenever they are asked for, so a stretched rectangle follows its parent without being written
 * to. Whoever changes the fields must call Moved afterwards, as the setters do. Attach and Detach
 * keep the transform's pointer to its rectangle and the two part lists in step with the object's
 * components.
 */
#include "platform/ui/rect_transform.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "platform/scene/object.h"
#include "platform/ui/canvas.h"

namespace platform {

// ---- geometry

Vector2 RectTransform::ParentSize() const {
    auto* parent = transform()->parent().get();
    return parent && parent->rect() ? parent->rect()->size() : Vector2();
}

// Takes the point that lies between the anchors where the pivot lies in the rectangle, measured
// from the parent's pivot. In a parent of 200 by 100 with a central pivot, both anchors at (0, 1)
// give (-100, 50).
Vector2 RectTransform::AnchorPoint() const {
    auto* parent = transform()->parent().get();
    if (!parent || !parent->rect()) return {};
    return parent->rect()->size() * (anchorMin + (anchorMax - anchorMin) * pivot - parent->rect()->pivot);
}

Vector2 RectTransform::size() const {
    // With anchors 0 and 1 across a parent 400 wide, a sizeDelta of -40 gives 360. Equal anchors
    // need no look at the parent.
    return anchorMin == anchorMax ? sizeDelta : ParentSize() * (anchorMax - anchorMin) + sizeDelta;
}

Rect RectTransform::rect() const {
    auto extent = size();
    // A size of 300 by 50 with the pivot (0.5, 1) gives the corner (-150, -50): the rectangle
    // hangs below its pivot.
    auto corner = -extent * pivot;
    return {corner.x, corner.y, extent.x, extent.y};
}

// ---- changing it

void RectTransform::Moved() {
    if (gameObject()) gameObject()->place().Changed();
}

void RectTransform::SetAnchors(Vector2 min, Vector2 max) {
    anchorMin = min;
    anchorMax = max;
    Moved();
}
void RectTransform::SetPivot(Vector2 newPivot) {
    pivot = newPivot;
    Moved();
}
void RectTransform::SetAnchoredPosition(Vector2 position) {
    anchoredPosition = position;
    Moved();
}
void RectTransform::SetSizeDelta(Vector2 size) {
    sizeDelta = size;
    Moved();
}
// The reverse of size(): for 360 in a stretched parent of 400 it stores -40. It holds for the
// parent's present size; a stretched rectangle still changes with it later.
void RectTransform::SetSize(Vector2 size) { SetSizeDelta(size - ParentSize() * (anchorMax - anchorMin)); }

void RectTransform::SetRect(const Rect& rect) {
    Vector2 corner{0, 1}, size{rect.width, rect.height};
    // Turns a y that counts down from the top into one that goes up to the pivot. The rectangle
    // (10, 20, 100, 40) with a central pivot is placed at (60, -40), so its top is at -20.
    Vector2 position{rect.x + rect.width * pivot.x, -rect.y - rect.height * (1 - pivot.y)};
    // Setting the same rectangle again reports no change.
    if (anchorMin == corner && anchorMax == corner && sizeDelta == size && anchoredPosition == position) return;
    anchorMin = anchorMax = corner;
    sizeDelta = size;
    anchoredPosition = position;
    Moved();
}

// ---- the canvas

void RectTransform::Attach(SceneObject& object, Component& part) {
    auto& transform = object.place();
    if (auto* rect = dynamic_cast<RectTransform*>(&part)) {
        // Read before the rectangle takes over, then converted to an anchored position, so the
        // object stays where it was.
        auto position = transform.localPosition();
        transform.rect_ = rect;
        rect->TakeLocalPosition(position);
        return;
    }
    // A canvas part cannot be without a rectangle, and the lines below need rect_ to be set.
    if (!transform.rect_) object.AddComponent<RectTransform>();
    // Not checked at run time: a part that comes here must be a RectTransform, handled above, or a
    // CanvasPart.
    auto* canvasPart = static_cast<CanvasPart*>(&part);
    transform.rect_->parts_.push_back(canvasPart);
    if (auto* graphic = dynamic_cast<Graphic*>(canvasPart)) transform.rect_->graphics_.push_back(graphic);
}

// The lists hold plain pointers, so a part has to be taken out before it is destroyed. If the
// rectangle went first, its lists are no longer reachable and there is nothing to do for the part.
void RectTransform::Detach(SceneObject& object, Component& part) {
    auto& transform = object.place();
    if (&part == transform.rect_) {
        // Keeps the place the rectangle gave, so the object does not jump when it loses it.
        transform.localPosition_ = transform.localPosition();
        transform.rect_ = nullptr;
    } else if (transform.rect_) {
        std::erase(transform.rect_->parts_, &part);
        std::erase(transform.rect_->graphics_, &part);
    }
}

// The parts change one shared state in the order in which they were attached.
void RectTransform::ApplyParts(CanvasState& state) const {
    for (auto* part : parts_)
        if (part->enabled) part->Apply(state);
}

bool RectTransform::ReachesFurther() const {
    return std::ranges::any_of(parts_, [](auto* part) { return part->enabled && part->ReachesFurther(); });
}

// ---- templates

namespace {

using Json = nlohmann::ordered_json;

struct Anchor {
    std::string_view name;
    Vector2 min, max;
};
constexpr float Half = 0.5f;
// Parts of the parent's size with y going up, so the top is 1. Where min and max differ on an
// axis, the rectangle stretches along it: "stretch-top" takes the whole width but lies on the
// upper edge.
const Anchor Anchors[] = {
    {"center", {Half, Half}, {Half, Half}}, {"left", {0, Half}, {0, Half}},
    {"right", {1, Half}, {1, Half}},        {"top", {Half, 1}, {Half, 1}},
    {"bottom", {Half, 0}, {Half, 0}},       {"top-left", {0, 1}, {0, 1}},
    {"top-right", {1, 1}, {1, 1}},          {"bottom-left", {0, 0}, {0, 0}},
    {"bottom-right", {1, 0}, {1, 0}},       {"stretch", {0, 0}, {1, 1}},
    {"stretch-x", {0, Half}, {1, Half}},    {"stretch-y", {Half, 0}, {Half, 1}},
    {"stretch-top", {0, 1}, {1, 1}},        {"stretch-bottom", {0, 0}, {1, 0}},
    {"stretch-left", {0, 0}, {0, 1}},       {"stretch-right", {1, 0}, {1, 1}},
};
constexpr std::string_view Keys[] = {"anchor", "pivot", "at", "size", "margin"};

// Everything is checked before anything is written, so a false result leaves the anchors as they
// were. Two numbers put both corners on the same point.
bool ReadAnchor(RectTransform& rect, const Json& from) {
    if (from.is_string()) {
        auto found = std::ranges::find(Anchors, from.get_ref<const std::string&>(), &Anchor::name);
        if (found == std::end(Anchors)) return false;
        rect.anchorMin = found->min;
        rect.anchorMax = found->max;
        return true;
    }
    if (!from.is_array() || (from.size() != 2 && from.size() != 4)) return false;
    if (!std::ranges::all_of(from, [](auto& part) { return part.is_number(); })) return false;
    rect.anchorMin = {from[0].template get<float>(), from[1].template get<float>()};
    rect.anchorMax =
        from.size() == 2 ? rect.anchorMin : Vector2(from[2].template get<float>(), from[3].template get<float>());
    return true;
}

} // namespace

bool IsLayoutKey(std::string_view key) { return std::ranges::find(Keys, key) != std::end(Keys); }

void ReadLayout(SceneObject& object, const Json& json, ReadContext& context) {
    auto has = [&](std::string_view key) { return json.contains(key); };
    auto read = [&](std::string_view key, auto& to) {
        ReadContext::Place place(context, key);
        FieldTypeOf<std::remove_cvref_t<decltype(to)>>().Read(&to, json.at(std::string(key)), context);
    };
    bool named = std::ranges::any_of(Keys, has);
    auto* parent = object.place().parent().get();
    auto* rect = object.place().rect();
    // Without any layout key, an existing rectangle stays untouched, and an object whose parent
    // has no rectangle gets none.
    if (!named && (rect || !parent || !parent->rect())) return;
    bool fresh = !rect;
    if (fresh) {
        rect = object.AddComponent<RectTransform>().get();
        // "pivot" or "margin" alone still lets a new rectangle fill its parent. With "at" or
        // "size" it keeps the default anchors in the middle.
        bool fills = !has("anchor") && !has("at") && !has("size");
        if (fills) rect->SetAnchors({0, 0}, {1, 1});
        // Drops the default size of 100 and the place carried over from the object, so that a
        // filling rectangle matches its parent exactly.
        rect->sizeDelta = rect->anchoredPosition = {};
    }

    if (has("anchor")) {
        ReadContext::Place place(context, "anchor");
        // "top" gives the pivot (0.5, 1) and "stretch" gives (0.5, 0.5). It has to come before
        // "pivot" is read, which may replace it.
        if (ReadAnchor(*rect, json.at("anchor"))) rect->pivot = (rect->anchorMin + rect->anchorMax) * 0.5f;
        else context.Problem("expected a name such as \"top-left\", or two or four numbers");
    }
    // A margin has no effect along an axis with equal anchors, so a rectangle fixed to a point is
    // stretched first unless the template names an anchor.
    if (has("margin") && !has("anchor") && rect->anchorMin == rect->anchorMax) rect->SetAnchors({0, 0}, {1, 1});
    if (has("pivot")) read("pivot", rect->pivot);
    if (has("at")) read("at", rect->anchoredPosition);
    if (has("size")) read("size", rect->sizeDelta);
    if (has("margin")) {
        Vector4 margin{0}; // left, top, right, bottom
        if (json.at("margin").is_number()) margin = Vector4(json.at("margin").get<float>());
        else read("margin", margin);
        // Along an axis on which it doesn't stretch, "at" and "size" hold.
        for (int axis = 0; axis < 2; ++axis) {
            if (rect->anchorMin[axis] == rect->anchorMax[axis]) continue;
            float low = axis ? margin.w : margin.x, high = axis ? margin.y : margin.z;
            // The margin [20, 80, 20, 20] with a central pivot gives the height a delta of -20 -
            // 80 = -100 and the position 20 - 50 = -30. This replaces "at" and "size" along the
            // axis, so it comes after them.
            rect->sizeDelta[axis] = -low - high;
            rect->anchoredPosition[axis] = low + rect->sizeDelta[axis] * rect->pivot[axis];
        }
    }
    // The fields above were written directly, so the change is reported once at the end.
    rect->Moved();
}

} // namespace platform

RECORD(platform::RectTransform)
