/*
 * Turns window events into calls on the handlers of components. TakePointerEvent finds the object
 * under the pointer, tells of entering and leaving, and then presses, drags or releases. What must
 * last from one event to the next is kept in one Pointer for each mouse or finger; the wheel keeps
 * nothing. EndBrokenDrags has to be called besides, because a handler that is switched off causes
 * no window event.
 */
#include "platform/ui/pointer_event.h"

#include <algorithm>
#include <map>

#include "platform/core/log.h"
#include "platform/ui/canvas.h"
#include "platform/ui/ui.h"
#include "platform/window/window.h"

namespace platform::ui {
namespace {

constexpr float DragThreshold = 6; // units that a press may move before it becomes a drag
constexpr float ScreenUnits = 1280;

// The three handler objects are chosen at the press and kept, so moving elsewhere does not change
// who gets the release or the drag.
struct Pointer {
    PointerEvent event;
    bool down = false, dragging = false;
    Ref<SceneObject> upHandler, clickHandler, dragHandler;
    std::vector<Ref<SceneObject>> entered; // the object under the pointer and its parents
};
std::map<int, Pointer> pointers; // those that are somewhere

// Collects the active handlers in a list of its own, so the loop in Tell does not depend on the
// object's components staying as they are. A null object gives an empty list, which is why Tell
// may be called with null.
template <class Handler> std::vector<Ref<Component>> Handlers(Ref<SceneObject> object) {
    std::vector<Ref<Component>> handlers;
    if (object)
        for (auto& component : object->GetComponents<Component>())
            if (component->ActiveAndEnabled() && dynamic_cast<Handler*>(component.get())) handlers.push_back(component);
    return handlers;
}

// The object itself or its nearest parent that handles this; or null.
template <class Handler> Ref<SceneObject> FindHandler(Ref<SceneObject> object) {
    while (object && Handlers<Handler>(object).empty()) {
        auto parent = object->transform()->parent();
        object = parent ? parent->gameObject() : nullptr;
    }
    return object;
}

template <class Handler>
void Tell(Ref<SceneObject> object, void (Handler::*method)(const PointerEvent&), const PointerEvent& event) {
    for (auto& component : Handlers<Handler>(object))
        if (component && component->ActiveAndEnabled()) // an earlier one may have switched it off
            Guarded(component->GetRecordType().name,
                    [&] { (dynamic_cast<Handler*>(component.get())->*method)(event); });
}

// Compares the old chain of parents with the new one, and only the difference is told. Going from
// one button to another in the same panel, the first gets an exit and the second an enter, while
// the panel gets neither. Exits come before enters, and null leaves everything.
void SetOver(Pointer& pointer, Ref<SceneObject> over) {
    pointer.event.over = over;
    std::vector<Ref<SceneObject>> now;
    for (auto at = over ? over->transform() : nullptr; at; at = at->parent()) now.push_back(at->gameObject());
    // Stored before any handler runs. The new chain is copied here, not moved, because both loops
    // still compare with it.
    auto before = std::exchange(pointer.entered, now);
    auto event = pointer.event;
    for (auto& object : before)
        if (object && std::ranges::find(now, object) == now.end())
            Tell(object, &PointerExitHandler::OnPointerExit, event);
    for (auto& object : now)
        if (std::ranges::find(before, object) == before.end())
            Tell(object, &PointerEnterHandler::OnPointerEnter, event);
}

void Press(Pointer& pointer) {
    pointer.down = true;
    pointer.dragging = false;
    auto& event = pointer.event;
    event.pressPosition = event.position;
    event.pressed = event.over;
    event.dragged = nullptr;
    auto downHandler = FindHandler<PointerDownHandler>(event.over);
    // An object that took the press is also the one for the release, even when it has no
    // PointerUpHandler; no parent gets the release in its place.
    pointer.upHandler = downHandler ? downHandler : FindHandler<PointerUpHandler>(event.over);
    pointer.clickHandler = FindHandler<PointerClickHandler>(event.over);
    pointer.dragHandler = FindHandler<DragHandler>(event.over);
    // Told last, when all handlers are chosen and the press is fully noted. It gets a copy of the
    // event, like the drag handlers below.
    Tell(downHandler, &PointerDownHandler::OnPointerDown, PointerEvent(event));
}

void Drag(Pointer& pointer) {
    auto& event = pointer.event;
    if (!pointer.dragHandler) return;
    if (!pointer.dragging) {
        // The threshold grows with the window: 6 units are 9 pixels at a width of 1920 and 3 at
        // 640. It is the straight distance from the press, so moving to and fro near it starts
        // nothing.
        if (Length(event.position - event.pressPosition) < DragThreshold * window::Size().x / ScreenUnits) return;
        pointer.dragging = true;
        event.dragged = pointer.dragHandler;
        if (pointer.upHandler != pointer.dragHandler) { // what was pressed is no longer meant
            auto cancelled = event;
            cancelled.cancelled = true;
            // Emptied at the same time, so that Release does not send a second OnPointerUp.
            Tell(std::exchange(pointer.upHandler, nullptr), &PointerUpHandler::OnPointerUp, cancelled);
        }
        // When the same object handles both, the click stays possible after a drag.
        if (pointer.clickHandler != pointer.dragHandler) pointer.clickHandler = nullptr;
        Tell(pointer.dragHandler, &BeginDragHandler::OnBeginDrag, PointerEvent(event));
    }
    // Also follows the begin within the same event. Its delta covers just the last movement; a
    // handler that wants the whole way from the press starts at pressPosition.
    Tell(pointer.dragHandler, &DragHandler::OnDrag, PointerEvent(event));
}

void Release(Pointer& pointer) {
    // The copy still names the dragged object, while the pointer's own state is cleared before any
    // handler runs. The order is release, click, drop, end of the drag.
    auto event = pointer.event;
    pointer.down = false;
    auto dragged = pointer.dragging ? pointer.dragHandler : nullptr;
    pointer.dragging = false;
    pointer.event.dragged = nullptr;
    Tell(pointer.upHandler, &PointerUpHandler::OnPointerUp, event);
    // Compares handlers, not the objects hit: pressed on a button's icon and released on its
    // label, both lead to the button, and it is clicked.
    if (pointer.clickHandler && pointer.clickHandler == FindHandler<PointerClickHandler>(event.over))
        Tell(pointer.clickHandler, &PointerClickHandler::OnPointerClick, event);
    if (!dragged) return;
    Tell(FindHandler<DropHandler>(event.over), &DropHandler::OnDrop, event);
    Tell(dragged, &EndDragHandler::OnEndDrag, event);
}

// The drag ends though nobody let go, so nothing is dropped anywhere.
void BreakDrag(Pointer& pointer) {
    // Without a drag handler, further moves of the still pressed pointer do nothing in Drag, so
    // the drag cannot start again before the next press.
    auto object = std::exchange(pointer.dragHandler, nullptr);
    auto event = pointer.event;
    event.over = nullptr;
    event.cancelled = true;
    pointer.dragging = false;
    pointer.event.dragged = nullptr;
    if (!object) return;
    for (auto& component : object->GetComponents<EndDragHandler>()) // they may be switched off, but must learn of it
        Guarded("end of a drag", [&] { component->OnEndDrag(event); });
}

// The window lost the focus: what is held is let go without any effect.
void Cancel(Pointer& pointer) {
    if (!pointer.down) return;
    // A release that arrives later finds the pointer up and does nothing, so neither a click nor a
    // drop follows.
    pointer.down = false;
    auto event = pointer.event;
    event.cancelled = true;
    Tell(pointer.upHandler, &PointerUpHandler::OnPointerUp, event);
    if (pointer.dragging) BreakDrag(pointer);
}

} // namespace

bool TakePointerEvent(const window::Event& event) {
    using Kind = window::Event::Kind;
    // The wheel has an event of its own and leaves presses and drags alone. It counts as used when
    // it hits any object, even one without a scroll handler.
    if (event.kind == Kind::Wheel) {
        PointerEvent wheel;
        wheel.position = event.position;
        wheel.delta = event.wheel;
        wheel.over = HitTest(event.position);
        Tell(FindHandler<ScrollHandler>(wheel.over), &ScrollHandler::OnScroll, wheel);
        return wheel.over != nullptr;
    }
    if (event.kind == Kind::FocusLost) {
        for (auto& [number, pointer] : pointers) Cancel(pointer);
        return false;
    }
    if (event.kind != Kind::PointerDown && event.kind != Kind::PointerMove && event.kind != Kind::PointerUp)
        return false;

    auto& pointer = pointers[event.pointer];
    pointer.event.pointer = event.pointer;
    // Must come before the position is overwritten. A finger that first touches at (500, 300) has
    // a stored position of (0, 0), so without this case its delta would be a jump of (500, 300).
    pointer.event.delta =
        pointer.entered.empty() && !pointer.down ? Vector2() : event.position - pointer.event.position;
    pointer.event.position = event.position;
    // Done before the press or release is handled: an enter comes before the press, and a release
    // is judged by what lies under the pointer now.
    SetOver(pointer, HitTest(event.position));
    bool used = pointer.event.over != nullptr;
    if (event.kind == Kind::PointerMove) {
        if (pointer.down) Drag(pointer);
    } else if (event.button != 0) {
        return used; // the other mouse buttons press nothing here
    } else if (event.kind == Kind::PointerDown) {
        pointer.event.clicks = event.clicks;
        Press(pointer);
    } else {
        if (pointer.down) Release(pointer);
        if (event.pointer != 0) { // a lifted finger is nowhere
            // The result was taken above, since this clears the object under the pointer. The
            // reference to the pointer is no longer valid after the erase.
            SetOver(pointer, nullptr);
            pointers.erase(event.pointer);
        }
    }
    return used;
}

void EndBrokenDrags() {
    // A drag is broken once its object has no active DragHandler left. The press itself goes on,
    // and its release can still be told.
    for (auto& [number, pointer] : pointers)
        if (pointer.dragging && Handlers<DragHandler>(pointer.dragHandler).empty()) BreakDrag(pointer);
}

bool PointerOverElement() {
    // Tests the last positions anew instead of using the stored objects, so elements that came or
    // went while the pointer stood still are counted rightly.
    return std::ranges::any_of(pointers, [](auto& entry) { return HitTest(entry.second.event.position) != nullptr; });
}

// Forgets presses, drags and hovering without telling any handler.
void ResetPointers() { pointers.clear(); }

} // namespace platform::ui
