/*
 * Tests how touches and direct calls reach the game as button flags and a direction. A canvas made
 * from a prefab written in SetUp holds a touch area, a stick and a fire button, which feed
 * InputManager; in each frame the Driver component lets InputCtrl sample it, and the tests read
 * the result from InputCtrl. Order within a frame matters: a change made by a touch shows in the
 * flags in the frame after it.
 */
#include <gmock/gmock.h>

#include "foundation/input_ctrl.h"
#include "foundation/input_manager.h"
#include "foundation/update_manager.h"
#include "foundation/virtual_button_mapping.h"
#include "foundation/virtual_joystick.h"
#include "platform/assets/template.h"
#include "platform/render/camera.h"
#include "tests/support/log_capture.h"
#include "tests/support/touch.h"

namespace Tessar {
namespace {

using platform::Ref;
using platform::SceneObject;
using platform::Vector2;
using platform::Vector3;

// Drives the controls as the root object does.
struct Driver : platform::Component {
    void OnFrame() override {
        // Asked first, because Instance would create the controller if there were none.
        if (InputCtrl::Exists()) InputCtrl::Instance().DoUpdate();
        UpdateManager::Instance().Update();
    }
    FIELDS_OF(Driver, platform::Component)
};

class InputTest : public testing::Test {
protected:
    void SetUp() override {
        SceneObject::Create("driver")->AddComponent<Driver>();
        // The knob rests at (10, 0), the middle of a range 100 wide, so it can move 50 to each
        // side; the positions in the tests follow from this.
        world.Write("Assets/Res/Controls.prefab", R"({"name": "Canvas", "Canvas": {}, "children": [
            {"name": "Area", "anchor": "top-left", "size": [300, 300], "Graphic": {},
             "JoystickThrough": {"target": "../Stick"}},
            {"name": "Stick", "at": [50, 0], "size": [200, 200],
             "LeftVirtualJoystick": {"joystick": "Knob", "joystickRange": "Range"}, "children": [
                {"name": "Range", "at": [10, 0], "size": [100, 100], "Graphic": {}},
                {"name": "Knob", "at": [10, 0], "size": [20, 20]}]},
            {"name": "Fire", "anchor": "right", "size": [100, 100], "Graphic": {},
             "VirtualButtonMapping": {"Key": "Attack"}}]})");
        canvas = platform::assets::Load<platform::Template>("Assets/Res/Controls.prefab")->Instantiate();
        ctrl.Init();
        world.Frame();
    }
    // A point of the stick, as seen from its parent's middle.
    Vector2 OnStick(Vector2 local) {
        auto stick = canvas->transform()->Find("Stick")->rect();
        return *platform::ui::LocalToScreen(stick, local);
    }
    Vector2 Knob() { return canvas->transform()->Find("Stick/Knob")->localPosition(); }
    // The flags of a key in the next frames: "d" went down, "h" is held, "u" went up, "." none.
    std::string Watch(InputKeyEnum key, int frames) {
        std::string seen;
        while (frames-- > 0) {
            world.Frame();
            auto button = ctrl.GetButton(key);
            seen += button.down ? "d" : "";
            seen += button.stay ? "h" : "";
            seen += button.up ? "u" : "";
            seen += ".";
        }
        return seen;
    }

    // Declared first, so that it is there before touch is built on it and outlives the members
    // below.
    World world;
    Touch touch{world};
    Ref<SceneObject> canvas;
    InputCtrl& ctrl = InputCtrl::Instance();
};

TEST_F(InputTest, ButtonReportsEachChangeOnceInTheFrameAfterTheTouch) {
    touch.Press("Canvas/Fire"); // runs the frame in which it is pressed
    EXPECT_EQ(Watch(InputKeyEnum::Attack, 4), "dh.h.h.h.");
    touch.Release();
    EXPECT_EQ(Watch(InputKeyEnum::Attack, 4), "u....");
    EXPECT_EQ(Watch(InputKeyEnum::Skill1, 1), ".");
}

TEST_F(InputTest, PressAndReleaseWithinOneFrame) {
    InputManager::SetButtonDown("Skill2");
    InputManager::SetButtonUp("Skill2");
    // Nothing in the first frame, both changes together in the second, and no held flag, since the
    // button is already up.
    EXPECT_EQ(Watch(InputKeyEnum::Skill2, 4), ".du...");
}

TEST_F(InputTest, DisappearingButtonLetsGo) {
    touch.Press("Canvas/Fire");
    world.Frames(2);
    canvas->transform()->Find("Fire")->gameObject()->SetActive(false);
    // No frame has run since: switching the object off releases the button at once.
    EXPECT_FALSE(InputManager::GetButton("Attack"));
}

TEST_F(InputTest, StickGivesADirectionSeenByTheCamera) {
    auto camera = SceneObject::Create("camera");
    camera->AddComponent<platform::Camera>();
    camera->transform()->SetEulerAngles({60, 90, 0}); // from above, looking along x
    // A point 3 above the range's middle means straight ahead, which is x for a camera turned by
    // 90 degrees; its downward tilt of 60 does not shorten the direction.
    touch.PressAt(OnStick({10, 3}));
    world.Frames(2);
    EXPECT_NEAR(platform::Distance(ctrl.direction, {1, 0, 0}), 0, 1e-4);
    EXPECT_NEAR(platform::Length(Knob() - Vector2(10, 3)), 0, 0.1);
    // Now 300 to the right of the middle: the camera's right is -z, and the knob stops at 10 + 50
    // = 60.
    touch.Move(OnStick({310, 0}) - OnStick({10, 3}));
    world.Frames(2);
    EXPECT_NEAR(platform::Distance(ctrl.direction, {0, 0, -1}), 0, 1e-4);
    EXPECT_NEAR(platform::Length(Knob() - Vector2(60, 0)), 0, 0.1); // on the rim

    // While this is set the stick does not overwrite direction, so the value set by hand outlasts
    // the release; one frame after it is cleared, the stick's zero comes through.
    ctrl.FixDirection = true;
    ctrl.direction = {0, 0, 1};
    touch.Release();
    world.Frames(2);
    EXPECT_EQ(ctrl.direction, Vector3(0, 0, 1));
    ctrl.FixDirection = false;
    world.Frame();
    EXPECT_EQ(ctrl.direction, Vector3(0));
    EXPECT_EQ(Knob(), Vector2(10, 0));
}

TEST_F(InputTest, WithoutACameraOrBeyondTheThresholdThereIsNoDirection) {
    InputManager::SetAxis("LeftHorizontal", 1);
    world.Frames(2);
    EXPECT_EQ(ctrl.direction, Vector3(0));
    SceneObject::Create("camera")->AddComponent<platform::Camera>();
    // Now a camera is there, but 0.1 on both axes is too small to count.
    InputManager::SetAxis("LeftHorizontal", 0.1f);
    InputManager::SetAxis("LeftVertical", 0.1f);
    world.Frames(2);
    EXPECT_EQ(ctrl.direction, Vector3(0));
}

TEST_F(InputTest, AreaMovesTheStickAndLetsGoWhenItIsSwitchedOff) {
    auto area = canvas->transform()->Find("Area")->gameObject();
    int touched = 0;
    area->GetComponent<JoystickThrough>()->OnDownAction = [&](const platform::PointerEvent&) { ++touched; };
    touch.Press("Canvas/Area");
    EXPECT_EQ(touched, 1);
    // The area lies in the top left corner, so touching it pulls the stick to the left.
    EXPECT_LT(InputManager::GetAxis("LeftHorizontal"), 0);
    area->SetActive(false);
    EXPECT_EQ(InputManager::GetAxis("LeftHorizontal"), 0);
    EXPECT_EQ(Knob(), Vector2(10, 0));
}

TEST_F(InputTest, ScreenControlsAnswerForTheirNames) {
    auto first = std::make_shared<VirtualAxis>("Turn"), second = std::make_shared<VirtualAxis>("Turn");
    InputManager::RegisterVirtualAxis(first);
    InputManager::RegisterVirtualAxis(second);
    first->Update(0.5f);
    second->Update(0.25f);
    // The later registration takes over the name, and removing it does not bring the first one
    // back.
    EXPECT_EQ(InputManager::GetAxis("Turn"), 0.25f);
    second->Remove();
    EXPECT_EQ(InputManager::GetAxis("Turn"), 0);
    EXPECT_THROW(InputManager::SetAxis("Turn", 1), std::out_of_range);
    EXPECT_THROW(InputManager::GetButton("Jump"), std::out_of_range);
    // The other input answers false for an unknown button where this one throws, and it does not
    // know Attack; switching back finds Attack still registered.
    InputManager::SwitchInput();
    EXPECT_FALSE(InputManager::GetButton("Jump"));
    EXPECT_FALSE(InputManager::ButtonExists("Attack"));
    InputManager::SwitchInput();
    EXPECT_TRUE(InputManager::ButtonExists("Attack"));
}

TEST_F(InputTest, ASecondSamplerGoesAndTheFirstSurvives) {
    Ref<Joystick> sampler(&Joystick::Instance());
    // The second sampler is refused, and the first lives on across the scene change.
    EXPECT_EQ(SceneObject::Create("x")->AddComponent<Joystick>(), nullptr);
    world.Write("Assets/Scenes/next.scene", R"({"objects": []})");
    platform::scenes::Load("next");
    world.Frame();
    EXPECT_EQ(sampler, &Joystick::Instance());
    EXPECT_TRUE(Joystick::IsEnable());
    sampler->SetEnabled(false);
    EXPECT_FALSE(Joystick::IsEnable());
}

} // namespace
} // namespace Tessar

RECORD(Tessar::Driver)
