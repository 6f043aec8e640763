/*
 * Holds the one window, or the context that stands in for it, and turns SDL's events into the
 * engine's own. Open closes what was open before and sets up the display that the options ask for.
 * Events gather in a queue, from SDL or from Post, until TakeEvents hands them out as one batch.
 * Positions from SDL leave here in pixels, with y going up from the lower edge, while SDL's goes
 * down.
 */
#include "platform/window/window.h"

#include <SDL.h>
#include <algorithm>
#include <cstdlib>
#include <string_view>
#include <vector>

#include "platform/core/log.h"
#include "platform/window/offscreen.h"

namespace platform::window {
namespace {

Display current = Display::None;
SDL_Window* window = nullptr;
SDL_GLContext context = nullptr;
Vector2 size{1280, 720};
// New events go to the first while the second is being read, so Post doesn't disturb a batch that
// is handed out.
std::vector<Event> events, taken;
constexpr SDL_FingerID Lifted = -1;
std::vector<SDL_FingerID> fingers; // by pointer number - 1; lifted ones' places are taken again
bool quit = false, focused = true;

void ReadSize() {
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(window, &width, &height);
    // An empty size is passed over and the last one kept.
    if (width > 0 && height > 0) size = {width, height};
}

// SDL counts in points from the upper left corner.
Vector2 FromPoints(int x, int y) {
    int width = 1, height = 1;
    SDL_GetWindowSize(window, &width, &height);
    // Half a point leads to the middle of the point. If 360 points show 720 pixels, y 0 becomes
    // 719. The maximum keeps an empty window from dividing by zero.
    return {(x + 0.5f) * size.x / float(std::max(width, 1)), size.y - (y + 0.5f) * size.y / float(std::max(height, 1))};
}

// Gives a finger its own place, else that of a lifted one, else a new one. With two fingers down
// as 1 and 2, the first lifts and the next to come down is 1 again. Lifting still answers with the
// old number, but frees the place in the same step.
int FingerNumber(SDL_FingerID id, bool lifted) {
    auto found = std::ranges::find(fingers, id);
    if (found == fingers.end()) found = std::ranges::find(fingers, Lifted);
    if (found == fingers.end()) found = fingers.insert(found, id);
    *found = lifted ? Lifted : id;
    return static_cast<int>(found - fingers.begin()) + 1;
}

int ButtonNumber(uint8_t button) {
    // SDL counts left, middle, right from 1; here left is 0, right 1 and middle 2. Further buttons
    // follow from 3.
    return button == SDL_BUTTON_RIGHT ? 1 : button == SDL_BUTTON_MIDDLE ? 2 : button - 1;
}

void Take(const SDL_Event& event) {
    using Kind = Event::Kind;
    switch (event.type) {
    case SDL_QUIT: quit = true; break;
    case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) ReadSize();
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) events.push_back({.kind = Kind::FocusLost});
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) events.push_back({.kind = Kind::FocusGained});
        break;
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        // The scancode names the key's place on the keyboard, whatever letter the layout puts
        // there.
        events.push_back({.kind = event.type == SDL_KEYDOWN ? Kind::KeyDown : Kind::KeyUp,
                          .key = event.key.keysym.scancode,
                          .repeated = event.key.repeat != 0});
        break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        events.push_back({.kind = event.type == SDL_MOUSEBUTTONDOWN ? Kind::PointerDown : Kind::PointerUp,
                          .button = ButtonNumber(event.button.button),
                          .clicks = event.button.clicks,
                          .position = FromPoints(event.button.x, event.button.y)});
        break;
    case SDL_MOUSEMOTION:
        events.push_back({.kind = Kind::PointerMove, .position = FromPoints(event.motion.x, event.motion.y)});
        break;
    case SDL_MOUSEWHEEL: {
        int x = 0, y = 0;
        // The place is asked from the mouse's state, in points like the other mouse events.
        SDL_GetMouseState(&x, &y);
        events.push_back(
            {.kind = Kind::Wheel, .position = FromPoints(x, y), .wheel = {event.wheel.preciseX, event.wheel.preciseY}});
        break;
    }
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
        // SDL gives fingers as parts of the window from 0 to 1, so they don't go through
        // FromPoints: y 0.25 of 720 pixels becomes 540.
        events.push_back({.kind = event.type == SDL_FINGERDOWN ? Kind::PointerDown
                                  : event.type == SDL_FINGERUP ? Kind::PointerUp
                                                               : Kind::PointerMove,
                          .pointer = FingerNumber(event.tfinger.fingerId, event.type == SDL_FINGERUP),
                          .position = {event.tfinger.x * size.x, (1 - event.tfinger.y) * size.y}});
        break;
    // SDL reports the buttons and sticks of a controller only once it is opened.
    case SDL_CONTROLLERDEVICEADDED: SDL_GameControllerOpen(event.cdevice.which); break; // until the quit
    case SDL_CONTROLLERBUTTONDOWN:
    case SDL_CONTROLLERBUTTONUP:
        events.push_back({.kind = event.type == SDL_CONTROLLERBUTTONDOWN ? Kind::PadDown : Kind::PadUp,
                          .button = event.cbutton.button});
        break;
    case SDL_CONTROLLERAXISMOTION: {
        bool vertical = event.caxis.axis == SDL_CONTROLLER_AXIS_LEFTY || event.caxis.axis == SDL_CONTROLLER_AXIS_RIGHTY;
        // The raw value reaches from -32768 to 32767, so its lower end would fall just below -1.
        // SDL's sticks count down as positive; the sign is turned so that up is.
        float value = std::max(float(event.caxis.value) / 32767, -1.0f);
        events.push_back({.kind = Kind::PadAxis, .button = event.caxis.axis, .value = vertical ? -value : value});
        break;
    }
    case SDL_TEXTINPUT: events.push_back({.kind = Kind::Text, .text = event.text.text}); break;
    case SDL_TEXTEDITING: events.push_back({.kind = Kind::Composing, .text = event.edit.text}); break;
    default: break;
    }
}

bool OpenWindow(const Options& options) {
    // The program keeps its own main, which SDL must be told before it starts. The hints below
    // also have to come first.
    SDL_SetMainReady();
    // Leaves SIGINT and SIGTERM to the program, where SDL would make a quit event of them.
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"); // a finger would count twice
    SDL_SetHint(SDL_HINT_OPENGL_ES_DRIVER, "1");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
        log::Error("no display: {}", SDL_GetError());
        return false;
    }
    // Whoever names a driver in SDL_VIDEODRIVER may have this one.
    if (std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen" && !std::getenv("SDL_VIDEODRIVER")) {
        log::Error("the display can't be reached"); // it would draw for nobody instead
        return false;
    }
    SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER); // the game can be played without
    // These count only for windows made afterwards.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0); // the renderer brings its own
    uint32_t flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    if (options.fullScreen) flags |= SDL_WINDOW_FULLSCREEN_DESKTOP;
    window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, options.width,
                              options.height, flags);
    context = window ? SDL_GL_CreateContext(window) : nullptr;
    if (!context) {
        log::Error("no window to draw in: {}", SDL_GetError());
        return false;
    }
    SDL_GL_SetSwapInterval(1);
    // SDL may begin with text input switched on; here it waits for SetTextInput.
    SDL_StopTextInput();
    // With high pixel density, the drawable can be larger than the size asked for.
    ReadSize();
    return true;
}

} // namespace

bool Open(const Options& options) {
    // Also drops waiting events and an earlier wish to quit.
    Close();
    size = {options.width, options.height};
    // Set before opening, because Close goes by it to clear away what a failed attempt has left.
    current = options.display;
    bool opened = current == Display::None || (current == Display::Offscreen ? OpenOffscreen() : OpenWindow(options));
    if (!opened) Close();
    return opened;
}

Display Current() { return current; }

bool HasFocus() { return focused; }

Vector2 Size() { return size; }

void Show() {
    if (window) SDL_GL_SwapWindow(window);
}

// The span holds until the next call or Close. Without a window, only posted events come.
std::span<const Event> TakeEvents() {
    if (window)
        for (SDL_Event event; SDL_PollEvent(&event);) Take(event);
    taken.clear();
    // Swapping hands out the batch without copying it and leaves the cleared list to gather the
    // next one.
    std::swap(taken, events);
    for (auto& event : taken) {
        using enum Event::Kind;
        // A key or pointer press counts as focus too, even when no FocusGained came. The focus
        // changes here, as the batch is taken, not when an event is posted.
        if (event.kind == FocusLost) focused = false;
        else if (event.kind == FocusGained || event.kind == KeyDown || event.kind == PointerDown) focused = true;
    }
    return taken;
}

void Post(Event event) { events.push_back(std::move(event)); }

bool QuitAsked() { return quit; }

void SetTextInput(bool on, const Rect& area) {
    if (!window) return;
    SDL_Rect rect{int(area.x), int(size.y - area.y - area.height), int(area.width), int(area.height)};
    SDL_SetTextInputRect(&rect);
    on ? SDL_StartTextInput() : SDL_StopTextInput();
}

std::string ClipboardText() {
    if (!window) return {};
    char* text = SDL_GetClipboardText();
    // SDL's text has to be given back with SDL_free, so the caller gets a copy.
    std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

// Works on half-opened windows and may be called twice: the second time current is None and
// nothing is freed.
void Close() {
    if (current == Display::Offscreen) CloseOffscreen();
    if (current == Display::Window) {
        // The context goes before the window that it was made for, and both before SDL's video
        // part ends.
        if (context) SDL_GL_DeleteContext(context);
        if (window) SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO | SDL_INIT_GAMECONTROLLER);
    }
    context = nullptr;
    window = nullptr;
    current = Display::None;
    size = {1280, 720};
    events.clear();
    taken.clear();
    fingers.clear();
    quit = false;
    focused = true;
}

} // namespace platform::window
