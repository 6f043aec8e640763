#pragma once
// The window with its events. Without one all of this works, too: there is a screen size, and nothing happens.

#include <span>
#include <string>

#include "platform/core/math.h"

namespace platform::window {

// What happened at keyboard, mouse and touch screen, as plain data for platform/input.
struct Event {
    enum class Kind {
        KeyDown,     // key, repeated
        KeyUp,       // key
        PointerDown, // pointer, button, position, clicks
        PointerMove, // pointer, position
        PointerUp,   // pointer, button, position
        Wheel,       // position, wheel
        Text,        // text: typed or composed letters, UTF-8
        Composing,   // text: what an input method shows before it is settled
        PadDown,     // button: one of SDL's game controller buttons
        PadUp,       // button
        PadAxis,     // button: one of SDL's game controller axes, value
        FocusLost,   // keys and buttons are to count as released
        FocusGained,
    };
    Kind kind;
    int key = 0;           // an SDL scancode: the key's place on the keyboard, whatever the layout
    bool repeated = false; // by holding the key down
    int pointer = 0;       // 0 is the mouse, fingers count from 1 and keep their number until they are lifted
    int button = 0;        // of the mouse: 0 left, 1 right, 2 middle
    float value = 0;       // from -1 to 1, to the right and up
    int clicks = 1;        // 2 for a double click
    Vector2 position{0};   // pixels from the lower left corner
    Vector2 wheel{0};      // steps to the right and up
    std::string text = {};
};

// Everything since the last call. The engine calls it at the start of each frame and hands the list on.
std::span<const Event> TakeEvents();
void Post(Event event); // as if it had happened; for tests and tools

// False from a FocusLost on, until the player is back: the window is in the background.
bool HasFocus();

Vector2 Size(); // of the picture, in pixels

// Typed letters arrive as Text events only while this is on. `area` is where they will appear, for the windows of
// input methods and for on-screen keyboards.
void SetTextInput(bool on, const Rect& area = {});

std::string ClipboardText();

// For the engine.
enum class Display {
    None,      // no picture at all: tests
    Offscreen, // drawn, but not shown
    Window,
};
struct Options {
    Display display = Display::None;
    std::string title = "Game";
    int width = 1280, height = 720; // pixels
    bool fullScreen = false;
};
bool Open(const Options& options); // false, and a logged error, when there is no display or no graphics driver
Display Current();
void Show();      // what was drawn becomes visible
bool QuitAsked(); // the user closed the window
void Close();

} // namespace platform::window
