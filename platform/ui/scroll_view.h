#pragma once

#include "platform/ui/canvas.h"
#include "platform/ui/pointer_event.h"

namespace platform {

// Lets the player move a content that is larger than its parent. That parent, or this object, carries the Mask.
//
//     {"name": "List", "ScrollView": {"content": "Viewport/Content"}, "children": [
//         {"name": "Viewport", "Mask": {}, "children": [
//             {"name": "Content", "anchor": "stretch-top", "GridLayout": {"cell": [90, 90], "fit": true}}]}]}
class ScrollView : public Graphic,
                   public BeginDragHandler,
                   public DragHandler,
                   public EndDragHandler,
                   public ScrollHandler {
public:
    Ref<RectTransform> content;
    bool horizontal = false, vertical = true;

    // 0 shows the content's left and lower end, 1 its right and upper end.
    Vector2 normalizedPosition() const;
    void SetNormalizedPosition(Vector2 position);

    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent&) override { held_ = false; }
    void OnScroll(const PointerEvent& event) override;
    void OnFrame() override; // it swings on after the finger has left
    FIELDS_OF(ScrollView, Graphic, content, horizontal, vertical)

private:
    Vector2 Overhang() const;       // by how much the content is larger than what shows of it
    Vector2 Offset() const;         // of its upper left corner from that of its parent
    void SetOffset(Vector2 offset); // held within its limits
    bool held_ = false;
    Vector2 last_{0}, moved_{0}, speed_{0}; // units; units a second
};

} // namespace platform
