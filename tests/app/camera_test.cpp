/*
 * Tests the shake of the camera, the way its rig returns afterwards, and the picture quality that
 * follows the graphics setting. The fixture builds a main camera, a rig and a controller, and
 * tells a shake by the CameraNoise component on the virtual camera. Lengths of time are checked by
 * counting frames of 0.02 seconds.
 */
#include <gmock/gmock.h>

#include "app/asset_bundle_loader.h"
#include "app/camera_controller.h"
#include "app/camera_shake.h"
#include "app/game_context.h"
#include "app/quality_manager.h"
#include "platform/cameras/camera_driver.h"
#include "platform/cameras/camera_noise.h"
#include "platform/render/camera.h"
#include "platform/render/render.h"
#include "platform/scene/object.h"
#include "services/setting_vo.h"
#include "tests/support/world.h"

namespace Tessar {
namespace {

using namespace platform;

struct CameraTest : testing::Test {
    // MainVirtualCamera has to be set before Init. Without a blend time, a change of camera is
    // complete at once.
    CameraTest() {
        AssetBundleLoader::AnswerAssets();
        auto main = SceneObject::Create("Main Camera");
        main->AddComponent<Camera>();
        main->AddComponent<CameraDriver>()->blendTime = 0;
        main->AddComponent<PostProcess>();
        auto play = SceneObject::Create("CM_vcam1", rig->transform());
        camera->MainVirtualCamera = play->AddComponent<VirtualCamera>();
        camera->Init();
        world.Frame();
    }
    static bool Shakes(Ref<VirtualCamera> camera) {
        return camera->gameObject()->GetComponent<CameraNoise>() != nullptr;
    }

    // The order counts: the controller needs the rig as its parent, and world, built first, is
    // destroyed last.
    World world;
    Ref<SceneObject> rig = SceneObject::Create("Rig");
    Ref<CameraController> camera =
        SceneObject::Create("controller", rig->transform())->AddComponent<CameraController>();
};

TEST_F(CameraTest, AShakeEndsAndTheRigGoesHome) {
    camera->ShakeCamera(0.1f, 0.1f);
    ASSERT_TRUE(Shakes(camera->MainVirtualCamera));
    auto noise = camera->MainVirtualCamera->gameObject()->GetComponent<CameraNoise>();
    EXPECT_FLOAT_EQ(noise->amplitude, 1);
    EXPECT_FALSE(noise->profile.position.empty());
    rig->transform()->SetPosition({1, 0, 0});
    // 0.1 seconds are 5 frames, so after 4 it still shakes. The second call starts another 5:
    // after 8 frames in all the rig is still held at 1. Two more make 6 since that call, the noise
    // is gone and the rig is on its way; 30 later it is home.
    world.Frames(4);
    EXPECT_TRUE(Shakes(camera->MainVirtualCamera));
    camera->ShakeCamera(0.1f, 0.1f); // begins anew
    world.Frames(4);
    EXPECT_EQ(rig->transform()->position(), Vector3(1, 0, 0));
    world.Frames(2);
    EXPECT_FALSE(Shakes(camera->MainVirtualCamera));
    EXPECT_LT(rig->transform()->position().x, 1);
    world.Frames(30);
    EXPECT_EQ(rig->transform()->position(), Vector3(0));
    EXPECT_FALSE(camera->parentReset);
}

TEST_F(CameraTest, AShakeOfNoLengthIsNone) {
    camera->ShakeCamera(0, 0.1f);
    EXPECT_FALSE(Shakes(camera->MainVirtualCamera));
}

TEST_F(CameraTest, ACameraThatLostThePictureMeanwhileStopsShakingToo) {
    auto other = SceneObject::Create("vcam2")->AddComponent<VirtualCamera>();
    // Takes the picture from the main camera after a frame, so the shake goes to this one. At -1
    // it loses the picture before its 0.1 seconds are over.
    other->priority = 2;
    world.Frame();
    camera->ShakeCamera(0.1f, 0.1f);
    EXPECT_TRUE(Shakes(other));
    other->priority = -1;
    world.Frames(8);
    EXPECT_FALSE(Shakes(other));
}

TEST_F(CameraTest, TheGraphicsSettingChoosesTheQuality) {
    auto& quality = QualityManager::Instance();
    quality.Update(); // before there is a camera
    GameContext::cameraCtrl = camera;
    struct {
        const char* setting;
        int level;
        bool post;
    } cases[] = {{"0", 0, false}, {"1", 3, false}, {"2", 4, true}, {"5", 3, false}, {"-1", 3, false}, {"x", 3, false}};
    // Values that are too large, negative or no number get level 3 without post-processing, just
    // as "1" does.
    for (auto& [setting, level, post] : cases) {
        GameContext::setting->Set("graphics", setting);
        quality.Update();
        EXPECT_EQ(render::Quality(), level) << setting;
        EXPECT_EQ(camera->PostProcess->Enabled(), post) << setting;
    }
}

TEST(CameraShakeTest, SetsOffItsAnimation) {
    World world{{{"Assets/Res/shake.controller",
                  R"({"parameters": {"CameraShakeTrigger": "trigger"}, "layers": [{"states": [{"name": "Idle"}]}]})"}}};
    auto shake = SceneObject::Create("camera")->AddComponent<CameraShake>();
    shake->CamerShakeAnimator = shake->gameObject()->AddComponent<Animator>();
    shake->CamerShakeAnimator->SetController(assets::Load<AnimatorController>("Assets/Res/shake.controller"));
    // The only state has no transition that could use the trigger up, and no frame runs before it
    // is read.
    shake->ShakeCamera();
    EXPECT_TRUE(shake->CamerShakeAnimator->GetBool("CameraShakeTrigger"));
}

} // namespace
} // namespace Tessar
