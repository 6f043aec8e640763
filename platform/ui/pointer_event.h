#pragma once
// What fingers and the mouse do to the user interface. A component gets an event by deriving from its interface:
//
//     class Stick : public Component, public PointerDownHandler, public DragHandler { ... };
//
// The event goes to the object that was hit or, when that has no enabled handler for it, to the nearest parent that
// has. Several fingers work side by side, each with events of its own.

#include "platform/core/math.h"
#include "platform/scene/object.h"

namespace platform {

struct PointerEvent {
    int pointer = 0;          // 0 is the mouse, fingers count from 1
    Vector2 position{0};      // pixels from the lower left corner of the screen; see ui::ScreenToLocal
    Vector2 pressPosition{0}; // where it went down
    Vector2 delta{0};         // pixels since this pointer's last event
    Ref<SceneObject> over;    // the topmost object under the pointer now, at a release the one it is released over
    Ref<SceneObject> pressed; // the topmost object when it went down
    Ref<SceneObject> dragged; // the one whose handler gets the drag, or null
    bool cancelled = false;   // nobody let go: the dragged handler was switched off (OnEndDrag), a drag of another
                              // object took the pointer over (OnPointerUp), or the window lost the focus (both)
    int clicks = 1;           // 2 for a double click
};

struct PointerDownHandler {
    virtual ~PointerDownHandler() = default;
    virtual void OnPointerDown(const PointerEvent& event) = 0;
};
// To the handler of the press, wherever the pointer is by then. An object with OnPointerUp but without OnPointerDown
// gets it as well.
struct PointerUpHandler {
    virtual ~PointerUpHandler() = default;
    virtual void OnPointerUp(const PointerEvent& event) = 0;
};
// Pressed and released over the same handler, without a drag that another object took over.
struct PointerClickHandler {
    virtual ~PointerClickHandler() = default;
    virtual void OnPointerClick(const PointerEvent& event) = 0;
};
// These two go to the objects hit and all their parents.
struct PointerEnterHandler {
    virtual ~PointerEnterHandler() = default;
    virtual void OnPointerEnter(const PointerEvent& event) = 0;
};
struct PointerExitHandler {
    virtual ~PointerExitHandler() = default;
    virtual void OnPointerExit(const PointerEvent& event) = 0;
};
// A drag begins when a pressed pointer has moved a few pixels. It goes to the nearest object with a DragHandler; only
// that one gets the begin and the end. It also ends when the handler is switched off on the way.
struct DragHandler {
    virtual ~DragHandler() = default;
    virtual void OnDrag(const PointerEvent& event) = 0;
};
struct BeginDragHandler {
    virtual ~BeginDragHandler() = default;
    virtual void OnBeginDrag(const PointerEvent& event) = 0;
};
struct EndDragHandler {
    virtual ~EndDragHandler() = default;
    virtual void OnEndDrag(const PointerEvent& event) = 0;
};
// Something was dragged here and let go. Comes before the end of the drag.
struct DropHandler {
    virtual ~DropHandler() = default;
    virtual void OnDrop(const PointerEvent& event) = 0;
};
// The mouse wheel; `delta` holds the steps to the right and up.
struct ScrollHandler {
    virtual ~ScrollHandler() = default;
    virtual void OnScroll(const PointerEvent& event) = 0;
};

} // namespace platform

namespace platform::ui {

// Whether any pointer is over something that takes it. The mouse counts wherever it is, fingers while they touch.
bool PointerOverElement();

} // namespace platform::ui
