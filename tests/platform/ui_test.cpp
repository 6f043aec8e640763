/*
 * Plays fingers, mouse and keys on widgets built from JSON and checks which objects hear of it, in
 * what order. Small listener components write their object's name and the event into the shared
 * list told, which Told() returns and empties. The helper touch gives the input for most tests;
 * where a test needs something else, such as the loss of focus, it posts window events and runs a
 * frame to have them handled. Later tests turn to the state of widgets: the text of input fields,
 * points in rectangles, scrolling and rows.
 */
#include <SDL_scancode.h>

#include "platform/input/input.h"
#include "platform/tween/tween.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/layout_group.h"
#include "platform/ui/scroll_view.h"
#include "tests/platform/canvas_test.h"
#include "tests/support/log_capture.h"

namespace platform {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Outlives the single test, so SetUp empties it before the next one.
std::vector<std::string> told;

// Writes down what the pointer does to its object.
struct Listener : Component {
    // Uses the name of the object that has the handler, which may be a parent of the one that was
    // hit.
    void Tell(const char* what) { told.push_back(gameObject()->name() + " " + what); }
    FIELDS_OF(Listener, Component)
};
struct Presses : Listener, PointerDownHandler, PointerUpHandler, PointerClickHandler {
    void OnPointerDown(const PointerEvent&) override { Tell("down"); }
    // A cancelled press still gets its up, so that a handler can let go of what it began; the flag
    // tells the two apart.
    void OnPointerUp(const PointerEvent& event) override { Tell(event.cancelled ? "up, cancelled" : "up"); }
    void OnPointerClick(const PointerEvent&) override { Tell("click"); }
    FIELDS_OF(Presses, Listener)
};
struct Hovers : Listener, PointerEnterHandler, PointerExitHandler {
    void OnPointerEnter(const PointerEvent&) override { Tell("enter"); }
    void OnPointerExit(const PointerEvent&) override { Tell("exit"); }
    FIELDS_OF(Hovers, Listener)
};
struct Drags : Listener, BeginDragHandler, DragHandler, EndDragHandler {
    void OnBeginDrag(const PointerEvent&) override { Tell("begins"); }
    // Has to be there for the interface. Moves are not written down, so the expected lists don't
    // depend on how many steps a drag takes.
    void OnDrag(const PointerEvent&) override {}
    // A drag may end over nothing, so event.over is checked before its name is read. As a name
    // would be added to the word cancelled as well, the expectation "cell cancelled" also proves
    // that a cancelled drag names no object.
    void OnEndDrag(const PointerEvent& event) override {
        told.push_back(gameObject()->name() + (event.cancelled ? " cancelled" : " over ") +
                       (event.over ? event.over->name() : ""));
    }
    FIELDS_OF(Drags, Listener)
};
struct Drops : Listener, DropHandler {
    void OnDrop(const PointerEvent& event) override {
        // Relies on a drop to name what was dragged; dragged is not checked here.
        told.push_back(gameObject()->name() + " takes " + event.dragged->name());
    }
    FIELDS_OF(Drops, Listener)
};

struct UiTest : CanvasTest {
    void SetUp() override { told.clear(); }
    std::vector<std::string> Told() { return std::exchange(told, {}); }
};

TEST_F(UiTest, TheTopmostGraphicTakesThePointerForItselfOrItsParents) {
    // The label has a graphic but no press handler, so the press goes up to back while the label
    // itself hears enter and exit. Front takes the pointer although its colour is wholly
    // transparent. The three after it lie on top and must let it through: glass and ghost by their
    // takesPointer, noGraphic because nothing of it can be hit.
    Show(R"({"name": "back", "Presses": {}, "Image": {}, "children": [
                {"name": "label", "size": [100, 50], "Image": {}, "Hovers": {}}]},
            {"name": "front", "anchor": "right", "size": [200, 200], "Presses": {}, "Graphic": {"color": "#00000000"}},
            {"name": "glass", "Image": {"takesPointer": false}},
            {"name": "ghost", "CanvasGroup": {"takesPointer": false}, "children": [{"name": "inner", "Image": {}}]},
            {"name": "noGraphic", "Presses": {}})");
    touch.Tap("Canvas/back/label");
    EXPECT_THAT(Told(), ElementsAre("label enter", "back down", "back up", "back click", "label exit"));
    touch.Tap("Canvas/front");
    EXPECT_THAT(Told(), ElementsAre("front down", "front up", "front click"));
    // As the last sibling, back now covers front, so the same point leads to back.
    canvas->transform()->Find("back")->SetAsLastSibling();
    touch.PressAt(touch.CenterOf("Canvas/front", false));
    EXPECT_THAT(Told(), ElementsAre("back down"));
}

TEST_F(UiTest, AClickNeedsPressAndReleaseOnTheSameHandler) {
    Show(R"({"name": "a", "anchor": "left", "size": [100, 100], "Presses": {}, "Image": {}},
            {"name": "b", "anchor": "right", "size": [100, 100], "Presses": {}, "Image": {}})");
    touch.Drag("Canvas/a", "Canvas/b");
    // The release comes over b but is told to a, which had the press. Neither hears a click.
    EXPECT_THAT(Told(), ElementsAre("a down", "a up"));
}

TEST_F(UiTest, SeveralFingersWorkAtOnce) {
    Show(R"({"name": "stick", "anchor": "left", "size": [200, 200], "Image": {}, "Drags": {}},
            {"name": "attack", "anchor": "right", "size": [100, 100], "Image": {}, "Presses": {}})");
    // The numbers tell the fingers apart. The second one makes a whole click while the first is in
    // the middle of its drag.
    touch.Press("Canvas/stick", 1);
    touch.Move({30, 0}, 1);
    touch.Press("Canvas/attack", 2);
    touch.Move({0, 30}, 1);
    touch.Release(2);
    touch.Release(1);
    // The stick's finger has moved by (30, 30), which is still inside its square of 200, so its
    // drag ends over itself.
    EXPECT_THAT(Told(), ElementsAre("stick begins", "attack down", "attack up", "attack click", "stick over stick"));
}

TEST_F(UiTest, ADragTellsWhereItEnds) {
    Show(R"({"name": "list", "Image": {}, "Drags": {}, "children": [
                {"name": "cell", "anchor": "left", "size": [100, 100], "Image": {}, "Drags": {}},
                {"name": "button", "anchor": "top", "size": [100, 100], "Image": {}, "Presses": {}}]},
            {"name": "slot", "anchor": "right", "size": [100, 100], "Image": {}, "Drops": {}})");
    touch.Drag("Canvas/list/cell", "Canvas/slot");
    // The drop comes before the end of the drag, so when the dragged object hears of the end, the
    // slot has already taken it.
    EXPECT_THAT(Told(), ElementsAre("cell begins", "slot takes cell", "cell over slot"));
    // A press that becomes the list's drag no longer means the button.
    touch.Drag("Canvas/list/button", "Canvas/list/cell");
    // The button has no drag handler, so the drag goes to its parent, the list. The press is
    // cancelled before the drag begins, and no click follows.
    EXPECT_THAT(Told(), ElementsAre("button down", "button up, cancelled", "list begins", "list over cell"));
    // Without its handler the cell leaves the drag to the list.
    Get<Drags>("list/cell")->SetEnabled(false);
    touch.Drag("Canvas/list/cell", "Canvas/slot");
    // With its handler off the cell hears nothing, and the slot is told that the list was dropped.
    EXPECT_THAT(Told(), ElementsAre("list begins", "slot takes list", "list over slot"));
}

TEST_F(UiTest, SwitchingTheHandlerOffEndsItsDragWithoutADrop) {
    Show(R"({"name": "cell", "anchor": "left", "size": [100, 100], "Image": {}, "Drags": {}},
            {"name": "slot", "anchor": "right", "size": [100, 100], "Image": {}, "Drops": {}})");
    touch.Press("Canvas/cell");
    touch.MoveTo("Canvas/slot");
    // The finger is still down over the slot, where a release would drop the cell. The next frame
    // cancels the drag instead.
    Get<Drags>("cell")->SetEnabled(false);
    world.Frame();
    EXPECT_THAT(Told(), ElementsAre("cell begins", "cell cancelled"));
    // The drag is over by now, so the late release must not bring a drop or a second end.
    touch.Release();
    EXPECT_THAT(Told(), IsEmpty());
}

TEST_F(UiTest, LosingTheFocusLetsGoWithoutAnyEffect) {
    Show(R"({"name": "cell", "anchor": "left", "size": [100, 100], "Image": {}, "Drags": {}},
            {"name": "button", "anchor": "right", "size": [100, 100], "Image": {}, "Presses": {}, "Drops": {}})");
    touch.Press("Canvas/cell", 1);
    touch.MoveTo("Canvas/button", 1);
    touch.Press("Canvas/button", 2);
    // At this moment one finger drags the cell over an object that takes drops, and another
    // presses that same object. Both must end as cancelled, with neither a drop nor a click.
    window::Post({.kind = window::Event::Kind::FocusLost});
    world.Frame();
    EXPECT_THAT(Told(), ElementsAre("cell begins", "button down", "cell cancelled", "button up, cancelled"));
    // The finger goes up after its press was cancelled, which must not count as the end of a
    // click.
    touch.Release(2);
    EXPECT_THAT(Told(), IsEmpty());
}

TEST_F(UiTest, ButtonsRunTheirListenersInOrderWhileTheyMay) {
    Show(R"({"name": "group", "CanvasGroup": {}, "children": [
                {"name": "ok", "size": [100, 50], "Image": {}, "Button": {}}]})");
    auto button = Get<Button>("group/ok");
    // Kept in a variable because RemoveListener below has to be given the same action again.
    Action first = [] { told.push_back("first"); };
    button->AddListener(first);
    button->AddListener([] { throw std::runtime_error("a broken listener"); });
    button->AddListener([] { told.push_back("third"); });
    LogCapture log;
    touch.Tap("Canvas/group/ok");
    // The second listener throws. That is logged, and the third still runs.
    EXPECT_THAT(Told(), ElementsAre("first", "third"));
    EXPECT_TRUE(log.HasError("a broken listener"));

    button->RemoveListener(first);
    touch.Tap("Canvas/group/ok");
    EXPECT_THAT(Told(), ElementsAre("third"));

    // Either switch is enough to stop the button: first the group is off while the button is on,
    // then the other way round.
    Get<CanvasGroup>("group")->interactable = false;
    touch.Tap("Canvas/group/ok");
    Get<CanvasGroup>("group")->interactable = true;
    button->interactable = false;
    touch.Tap("Canvas/group/ok");
    EXPECT_THAT(Told(), IsEmpty());
}

TEST_F(UiTest, WhatTheInterfaceTakesDoesNotReachTheGame) {
    world.Write("Assets/Settings/Input.asset",
                R"({"class": "InputBindings", "buttons": [{"name": "Attack", "keys": ["A", "Mouse Left"]}]})");
    Show(R"({"name": "field", "anchor": "left", "size": [100, 50], "InputField": {}})");
    // Reads Attack in the frame between press and release, while the button is down, and returns
    // it after the release so that the next click starts afresh. PointerHeld tells of the press
    // even where the interface takes it.
    auto click = [&](Vector2 at) {
        window::Post({.kind = window::Event::Kind::PointerDown, .position = at});
        world.Frame();
        bool attack = input::GetButton("Attack");
        EXPECT_TRUE(input::PointerHeld());
        window::Post({.kind = window::Event::Kind::PointerUp, .position = at});
        world.Frame();
        return attack;
    };
    EXPECT_FALSE(click(touch.CenterOf("Canvas/field")));
    EXPECT_TRUE(ui::PointerOverElement());
    // The click above has given the field the focus, so this key is meant for its text and not for
    // Attack.
    window::Post({.kind = window::Event::Kind::KeyDown, .key = SDL_SCANCODE_A});
    world.Frame();
    EXPECT_FALSE(input::GetButton("Attack"));
    // The field is 100 wide and stands at the left, so this point is well outside of it.
    EXPECT_TRUE(click({1000, 100}));
    EXPECT_FALSE(ui::PointerOverElement());
}

TEST_F(UiTest, InputFieldsAreEditedLikeLinesOfText) {
    Show(R"({"name": "name", "anchor": "left", "size": [300, 50], "InputField": {"limit": 5}},
            {"name": "other", "anchor": "right", "size": [300, 50], "InputField": {}})");
    auto field = Get<InputField>("name");
    touch.Type("Canvas/name", "你好\nabcde");
    // The line break is left out, and the limit of 5 counts letters, not bytes: two Chinese and
    // three Latin ones fit, which are 9 bytes in UTF-8.
    EXPECT_EQ(field->text, "你好abc");
    // Backspace takes the c at the end. Home and one step to the right put the caret behind 你,
    // where Delete takes 好, which leaves 你ab.
    touch.Key(SDL_SCANCODE_BACKSPACE);
    touch.Key(SDL_SCANCODE_HOME);
    touch.Key(SDL_SCANCODE_RIGHT);
    touch.Key(SDL_SCANCODE_DELETE);
    EXPECT_EQ(field->text, "你ab");
    touch.Key(SDL_SCANCODE_TAB);
    EXPECT_TRUE(Get<InputField>("other")->HasFocus());
    // From the last field Tab goes round to the first.
    touch.Key(SDL_SCANCODE_TAB);
    EXPECT_TRUE(field->HasFocus());
    // Return gives up the focus but leaves the text, and what is typed into the other field later
    // must not arrive here.
    touch.Key(SDL_SCANCODE_RETURN);
    EXPECT_FALSE(field->HasFocus());
    touch.Type("Canvas/other", "x");
    EXPECT_EQ(field->text, "你ab");
}

TEST_F(UiTest, WhoComesBackToAHiddenFieldBeginsAnew) {
    Show(R"({"name": "password", "anchor": "left", "size": [300, 50], "InputField": {"hidden": true}},
            {"name": "other", "anchor": "right", "size": [300, 50], "InputField": {}})");
    auto field = Get<InputField>("password");
    // Taps the field before it types, as someone would who comes back to it.
    auto type = [&](const char* text) {
        touch.Tap("Canvas/password");
        window::Post({.kind = window::Event::Kind::Text, .text = text});
        world.Frame();
    };
    type("wro");
    // The field still has the focus from the first time, so the tap doesn't count as coming back
    // and the letters are added.
    type("ng");
    touch.Key(SDL_SCANCODE_TAB);
    touch.Key(SDL_SCANCODE_TAB);
    EXPECT_EQ(field->text, "wrong"); // who only passes changes nothing
    touch.Key(SDL_SCANCODE_RETURN);
    // After Return the field has lost the focus. The tap brings it back, and the first text typed
    // then replaces all of the old one.
    type("right");
    EXPECT_EQ(field->text, "right");
}

TEST_F(UiTest, PointsGoFromTheScreenToRectanglesAndBack) {
    Show(R"({"name": "turned", "anchor": "bottom-left", "at": [100, 50], "size": [200, 100],
             "rotation": [0, 0, 90], "scale": 2})");
    auto rect = Get<RectTransform>("turned");
    // The local point (10, 10) is scaled to (20, 20) and turned by 90 degrees to (-20, 20). Added
    // to the rectangle's place at (100, 50) this gives (80, 70).
    auto local = ui::ScreenToLocal(rect, {80, 70}); // this screen has a pixel for each unit
    ASSERT_TRUE(local);
    EXPECT_NEAR(local->x, 10, 1e-3);
    EXPECT_NEAR(local->y, 10, 1e-3);
    EXPECT_NEAR(ui::LocalToScreen(rect, *local)->x, 80, 1e-3);
    EXPECT_TRUE(ui::ScreenToLocal(rect, Vector3(80, 70, 5)));
    EXPECT_FALSE(ui::ScreenToLocal(rect, Vector3(80, 70, -5))); // behind the camera
    // A width scaled to nothing has no way back from the screen to a local point, so there must be
    // no result.
    rect->transform()->SetLocalScale({0, 1, 1});
    EXPECT_FALSE(ui::ScreenToLocal(rect, {80, 70}));
    rect->transform()->SetLocalScale({1, 1, 1});
    rect->transform()->SetParent(nullptr);
    EXPECT_FALSE(ui::ScreenToLocal(rect, {80, 70})); // on no canvas
}

TEST_F(UiTest, TweensMoveAndFadeWidgets) {
    Show(R"({"name": "toast", "anchor": "bottom", "at": [10, 0], "size": [100, 50], "Image": {"color": "#ff0000"}})");
    // Changes one axis and Fade just the alpha, so the x of 10 and the red must be the same
    // afterwards.
    tween::MoveAnchored(Get<RectTransform>("toast"), tween::Axis::Y, 240, 0.5f);
    tween::Fade(Get<Image>("toast"), 0, 0.5f);
    world.Frames(2, 0.5f);
    EXPECT_EQ(Get<RectTransform>("toast")->anchoredPosition, Vector2(10, 240));
    EXPECT_EQ(Get<Image>("toast")->color, (Color{1, 0, 0, 0}));
}

TEST_F(UiTest, ScrollViewsMoveTheirContentWithinItsLimits) {
    Show(R"({"name": "list", "size": [200, 200], "Mask": {}, "ScrollView": {"content": "content"}, "children": [
        {"name": "content", "anchor": "stretch-top", "GridLayout": {"cell": [90, 90], "spacing": [10, 10], "fit": true},
         "children": [
            {"name": "0", "Image": {}}, {"name": "1", "Image": {}}, {"name": "2", "Image": {}},
            {"name": "3", "Image": {}}, {"name": "4", "Image": {}}, {"name": "5", "Image": {}},
            {"name": "6", "Image": {}, "Presses": {}}]}]})");
    auto list = Get<ScrollView>("list");
    auto content = Get<RectTransform>("list/content");
    // In a width of 200 two cells of 90 fit with 10 between them, while three would need 290.
    // Seven cells make four rows, and 4 * 90 + 3 * 10 is 390.
    EXPECT_EQ(content->size(), Vector2(200, 390)); // four rows
    EXPECT_EQ(list->normalizedPosition(), Vector2(0, 1));
    // The last cell lies 300 to 390 below the top of the content, but the list shows the first
    // 200.
    touch.PressAt(touch.CenterOf("Canvas/list/content/6", false));
    touch.Release();
    EXPECT_THAT(Told(), IsEmpty()); // outside of the mask

    touch.Press("Canvas/list");
    // The content can move by 390 - 200 = 190, so 95 is half of the way. The top counts as 1 and
    // the bottom as 0.
    touch.Move({0, 95});
    EXPECT_NEAR(list->normalizedPosition().y, 0.5f, 1e-3);
    // Far more than is left, so the content stops at its lower end. The last cell is now in view
    // and can be tapped.
    touch.Move({0, 500});
    EXPECT_NEAR(list->normalizedPosition().y, 0, 1e-3);
    touch.Release();
    touch.Tap("Canvas/list/content/6");
    EXPECT_THAT(Told(), ElementsAre("6 down", "6 up", "6 click"));
    list->SetNormalizedPosition({0, 1});
    EXPECT_EQ(content->anchoredPosition, Vector2(0, 0));
}

TEST_F(UiTest, RowsAndColumnsPlaceActiveChildren) {
    Show(R"({"name": "row", "anchor": "top-left", "size": [0, 0],
             "HorizontalLayout": {"padding": [10, 5, 10, 5], "spacing": [20, 0], "fit": true}, "children": [
                {"name": "a", "size": [50, 30]}, {"name": "off", "active": false, "size": [50, 30]},
                {"name": "b", "size": [70, 40]}]})");
    // The width is 10 + 50 + 20 + 70 + 10 = 160, and the height is that of the taller child, 40,
    // with 5 above and below. The inactive child takes neither room nor a gap.
    EXPECT_EQ(Get<RectTransform>("row")->size(), Vector2(160, 50));
    // The middle of b: 10 + 50 + 20 and half of its 70 make 115 from the left, and half of the
    // row's 50 lies 25 below the top.
    EXPECT_EQ(Get<RectTransform>("row/b")->anchoredPosition, Vector2(115, -25));
    canvas->transform()->Find("row/off")->gameObject()->SetActive(true);
    // The row is arranged anew in the frame. The child now adds its 50 and one more gap of 20,
    // which makes 230.
    world.Frame();
    EXPECT_EQ(Get<RectTransform>("row")->size(), Vector2(230, 50));
}

} // namespace
} // namespace platform

RECORD(platform::Listener)
RECORD(platform::Presses)
RECORD(platform::Hovers)
RECORD(platform::Drags)
RECORD(platform::Drops)
