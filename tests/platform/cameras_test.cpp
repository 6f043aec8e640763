/*
 * Sets up virtual cameras and checks what the driver makes of them on the real camera's object.
 * Each frame the driver picks a live one by priority, and its place and field of view, blended
 * from the previous one and shaken by noise, end up on the driver's own transform and camera.
 * Tests therefore read that transform after a frame or a cut, not the virtual cameras.
 */
#include <gmock/gmock.h>

#include "platform/cameras/camera_driver.h"
#include "platform/cameras/camera_noise.h"
#include "platform/cameras/virtual_camera.h"
#include "platform/render/camera.h"
#include "platform/scene/object.h"
#include "tests/support/world.h"

namespace platform {
namespace {

struct CamerasTest : testing::Test {
    World world;
    Ref<CameraDriver> driver = SceneObject::Create("Main Camera")->AddComponent<CameraDriver>();
    Ref<Camera> camera = driver->gameObject()->AddComponent<Camera>();
    Ref<VirtualCamera> Add(int priority, Vector3 position) {
        // Hides the fixture's real camera of the same name within this function.
        auto camera = SceneObject::Create("vcam")->AddComponent<VirtualCamera>();
        camera->priority = priority;
        camera->transform()->SetPosition(position);
        return camera;
    }
    Vector3 Seen() { return driver->transform()->position(); }
};

TEST_F(CamerasTest, TheMostImportantOneIsLiveAndAmongEqualsTheLatest) {
    EXPECT_TRUE(CameraDriver::Main() == driver);
    world.Frame();
    EXPECT_TRUE(driver->Live() == nullptr);
    driver->blendTime = 0;
    auto a = Add(1, {1, 0, 0}), b = Add(1, {2, 0, 0}), low = Add(0, {3, 0, 0});
    world.Frame();
    EXPECT_EQ(driver->Live(), b);
    // Being enabled again makes it the latest among equals, although it was created first.
    a->SetEnabled(false);
    a->SetEnabled(true);
    world.Frame();
    EXPECT_EQ(driver->Live(), a);
    EXPECT_EQ(Seen(), Vector3(1, 0, 0));
    // Priorities are read anew as frames pass, so a plain assignment is enough to change the live
    // camera.
    low->priority = 2;
    world.Frame();
    EXPECT_EQ(driver->Live(), low);
    low->gameObject()->Destroy();
    world.Frame();
    EXPECT_EQ(driver->Live(), a);
}

TEST_F(CamerasTest, AChangeGlidesUnlessItIsTheFirst) {
    driver->blendTime = 1;
    Add(1, {0, 0, 0})->fieldOfView = 20;
    world.Frame(0.1f);
    EXPECT_EQ(Seen(), Vector3(0, 0, 0));
    Add(2, {10, 0, 0})->fieldOfView = 40;
    world.Frame(0.1f);
    // The glide starts in the frame that notices the new camera, so the picture has not moved yet.
    // Five more frames are half of the second: 5 of 10 in place, 30 between 20 and 40 in field of
    // view. Six more pass its end, where the goal is met exactly.
    EXPECT_NEAR(Seen().x, 0, 0.01);
    world.Frames(5, 0.1f);
    EXPECT_NEAR(Seen().x, 5, 0.01);
    EXPECT_NEAR(camera->fieldOfView, 30, 0.1);
    world.Frames(6, 0.1f);
    EXPECT_EQ(Seen().x, 10);
}

// Whatever was on its way. The next change glides again, and from there.
TEST_F(CamerasTest, ACutShowsTheLiveCameraAtItsGoalAtOnce) {
    auto hero = SceneObject::Create("hero");
    auto game = Add(1, {}), scene = Add(2, {50, 0, 0});
    game->follow = hero->transform();
    game->followOffset = {};
    world.Frame();
    scene->gameObject()->Destroy();
    driver->Cut();
    // No frame has passed since the scene camera went. The cut alone must choose the next one and
    // skip the glide.
    EXPECT_EQ(Seen(), Vector3(0));
    hero->transform()->SetPosition({7, 0, 0});
    Add(3, {17, 0, 0})->blendTime = 1;
    // Settles the camera that was already live on its moved target. The new one of priority 3
    // takes over only in the next frame, and five frames later the picture is halfway from 7 to
    // 17.
    driver->Cut();
    EXPECT_EQ(Seen(), Vector3(7, 0, 0));
    world.Frames(6, 0.1f);
    EXPECT_NEAR(Seen().x, 12, 0.01);
}

TEST_F(CamerasTest, FollowsSoftlyWithoutTurningAndHoldsWhenTheTargetIsGone) {
    auto target = SceneObject::Create("hero");
    auto camera = Add(1, {});
    camera->follow = camera->lookAt = target->transform();
    camera->followOffset = {0, 10, -10};
    world.Frame();
    EXPECT_LT(Distance(Seen(), {0, 10, -10}), 1e-4f);
    auto angles = driver->transform()->eulerAngles();
    // Ten up and ten back give a view 45 degrees downwards.
    EXPECT_NEAR(angles.x, 45, 1e-3);
    target->transform()->SetPosition({4, 0, 0});
    world.Frame();
    EXPECT_GT(Seen().x, 0.1f);
    EXPECT_LT(Seen().x, 3.9f);
    // The camera lags behind the target, yet its heading must not swing towards it although lookAt
    // is set.
    EXPECT_NEAR(driver->transform()->eulerAngles().y, angles.y, 1e-3);
    world.Frames(100);
    EXPECT_NEAR(Seen().x, 4, 0.01);
    target->Destroy();
    world.Frames(10);
    EXPECT_NEAR(Seen().x, 4, 0.01);
}

TEST_F(CamerasTest, NoiseShakesThePictureOnlyWhileItIsThere) {
    auto camera = Add(1, {});
    auto noise = camera->gameObject()->AddComponent<CameraNoise>();
    // The last 0 leaves the z axis without movement, which the loop checks exactly.
    noise->profile.position = {{{1, 1, 1}, {0.1f, 0.1f, 0}}};
    noise->amplitude = 2;
    noise->frequency = 20;
    float widest = 0;
    for (int i = 0; i < 50; ++i) {
        world.Frame();
        widest = std::max(widest, Length(Seen()));
        EXPECT_EQ(Seen().z, 0);
    }
    EXPECT_GT(widest, 0.05f);
    EXPECT_LT(widest, 0.4f);
    // The shake is added only to the picture. The virtual camera itself stays put, so nothing is
    // left over once the noise is removed.
    EXPECT_EQ(camera->transform()->position(), Vector3(0));
    camera->gameObject()->RemoveComponent(noise);
    world.Frame();
    EXPECT_EQ(Seen(), Vector3(0));
}

} // namespace
} // namespace platform
