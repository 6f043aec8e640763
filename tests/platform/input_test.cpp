/*
 * Posts window events and checks what the input queries answer in the frames that follow. The
 * bindings asset ties a button to keys, mouse and pad, and an axis to keys and a stick. An event
 * takes effect with the next frame of the world, so each test posts first, then runs frames, then
 * asks.
 */
#include "platform/input/input.h"

#include <SDL_scancode.h>
#include <gmock/gmock.h>

#include "platform/scene/object.h"
#include "platform/window/window.h"
#include "tests/support/log_capture.h"
#include "tests/support/world.h"

namespace platform {
namespace {

using Kind = window::Event::Kind;

constexpr auto Settings = "Assets/Settings/Input.asset";
constexpr auto Bindings = R"({"class": "InputBindings",
    "axes": [{"name": "Move", "negative": ["A", "Left"], "positive": ["D"], "stick": "LeftX", "speed": 10}],
    "buttons": [{"name": "Attack", "keys": ["Space", "Mouse Left", "Pad A"]}]})";

// Notes what the game sees of the button in each frame.
struct Reader : Component {
    std::vector<std::string> seen;
    // Asks during the frame, since down and up hold for that one frame only.
    void OnFrame() override {
        std::string now = input::GetButtonDown("Attack") ? "down " : "";
        if (input::GetButton("Attack")) now += "held ";
        if (input::GetButtonUp("Attack")) now += "up ";
        seen.push_back(now);
    }
    FIELDS_OF(Reader, Component)
};

struct InputTest : testing::Test {
    World world{{{Settings, Bindings}}};
    void Key(int key, bool down) { window::Post({.kind = down ? Kind::KeyDown : Kind::KeyUp, .key = key}); }
};

TEST_F(InputTest, AButtonIsDownAndUpInExactlyOneFrame) {
    world.Frame();
    // Made after the first frame, so its list begins with the frame that follows the key press.
    auto reader = SceneObject::Create("reader")->AddComponent<Reader>();
    Key(SDL_SCANCODE_SPACE, true);
    world.Frames(2); // the very next one answers
    Key(SDL_SCANCODE_SPACE, false);
    world.Frames(3);
    Key(SDL_SCANCODE_SPACE, true); // a tap within one frame
    // Both events reach the same frame, which then sees down and up together but no held, as the
    // key is already up again.
    Key(SDL_SCANCODE_SPACE, false);
    world.Frames(3);
    EXPECT_THAT(reader->seen, testing::ElementsAre("down held ", "held ", "up ", "", "", "down up ", "", ""));
}

TEST_F(InputTest, EveryBoundDeviceCounts) {
    for (auto [press, release] : {std::pair(Kind::PointerDown, Kind::PointerUp), {Kind::PadDown, Kind::PadUp}}) {
        // No button is named, so the event's default one must match "Mouse Left" or "Pad A" in the
        // bindings.
        window::Post({.kind = press});
        world.Frame();
        EXPECT_TRUE(input::GetButton("Attack"));
        window::Post({.kind = release});
        world.Frame();
        EXPECT_FALSE(input::GetButton("Attack"));
    }
}

TEST_F(InputTest, AxesSwingToTheirRawValue) {
    Key(SDL_SCANCODE_A, true);
    world.Frame(0.05f);
    EXPECT_FLOAT_EQ(input::GetAxisRaw("Move"), -1);
    world.Frame(0.05f);
    // The speed is 10 a second, so a frame of 0.05 s swings the axis by 0.5, while the raw value
    // is at -1 at once.
    EXPECT_FLOAT_EQ(input::GetAxis("Move"), -0.5f);
    Key(SDL_SCANCODE_D, true);
    // A is still held, so the two keys cancel out. A whole second allows a swing of 10, enough to
    // reach any value.
    world.Frame(1);
    EXPECT_FLOAT_EQ(input::GetAxis("Move"), 0);
    // No key release is posted: losing the focus has to let go of both keys, and afterwards the
    // stick alone sets the axis.
    window::Post({.kind = Kind::FocusLost});
    window::Post({.kind = Kind::PadAxis, .value = 0.5f});
    world.Frame(1);
    EXPECT_FLOAT_EQ(input::GetAxis("Move"), 0.5f);
}

TEST_F(InputTest, UnboundNamesAnswerNothing) {
    LogCapture log;
    // The sum is 0 as both answers are 0; asking for an unbound name is no error.
    EXPECT_EQ(input::GetAxis("Fly") + input::GetAxisRaw("Fly"), 0);
    EXPECT_FALSE(input::GetButton("Fly") || input::GetButtonDown("Fly") || input::GetButtonUp("Fly"));
    EXPECT_THAT(log.errors, testing::IsEmpty());
}

TEST_F(InputTest, WrongNamesInTheBindingsAreTold) {
    LogCapture log;
    world.Write(Settings,
                R"({"class": "InputBindings", "buttons": [{"name": "Attack", "keys": ["Spaace", "Pad Q"]}]})");
    // The query makes the bindings be read. Both names must be told, so the first wrong one
    // doesn't end the reading.
    input::GetButton("Attack");
    EXPECT_TRUE(log.HasError("\"Spaace\""));
    EXPECT_TRUE(log.HasError("\"Pad Q\""));
}

} // namespace
} // namespace platform

RECORD(platform::Reader)
