/*
 * Tests a single unit and its helpers for walking, materials, ragdoll and afterimages in an
 * otherwise empty world. Most tests call Begin first, which initializes the unit and gives it
 * properties, and then Step, which advances the world and runs the unit's own updates by hand.
 * What lives in the scene as a component or body is moved by world.Frame alone, so the ragdoll and
 * afterimage tests use that directly.
 */
#include <gmock/gmock.h>

#include "combat/effects/buff.h"
#include "combat/effects/buff_factory.h"
#include "combat/property.h"
#include "foundation/shader_util.h"
#include "foundation/singleton.h"
#include "platform/animation/animator.h"
#include "platform/navigation/navigation.h"
#include "platform/physics/character_controller.h"
#include "platform/physics/collider.h"
#include "platform/physics/rigid_body.h"
#include "platform/render/renderer.h"
#include "platform/scene/scene.h"
#include "tests/support/log_capture.h"
#include "tests/support/world.h"
#include "units/ghost_image.h"
#include "units/model_render_ctrl.h"
#include "units/ragdoll_ctrl.h"
#include "units/unit.h"
#include "units/unit_physics.h"

namespace Tessar {
namespace {

using namespace platform;
using Buff::BuffType;
using Enums::ModelRenderType;

struct UnitTest : testing::Test {
    World world;
    LogCapture log;
    Own<Unit> unit = Make<Unit>();
    Ref<MeshRenderer> body, mark;

    UnitTest() {
        ShaderUtil::Init();
        unit->SetGameObject(SceneObject::Create("unit"));
        body = SceneObject::Create("body", unit->transform())->AddComponent<MeshRenderer>();
        mark = SceneObject::Create("Select", unit->transform())->AddComponent<MeshRenderer>();
        // Both renderers start with the same material, so a difference between them later shows
        // which one was changed.
        auto own = std::make_shared<Material>();
        own->shader = "AI/AI_Anim";
        body->SetMaterial(own);
        mark->SetMaterial(own);
    }
    // Kept out of the constructor, so that a test can add parts before Init looks at the object,
    // as the ragdoll test does. At the usual step of 0.1 s these speeds make one unit and 9
    // degrees.
    void Begin() {
        unit->Init(Unit::TYPE_PET);
        unit->propertyMgr = std::make_unique<Property::PropertyMgr>();
        unit->propertyMgr->UnitProperty.mvSpd = 10;
        unit->propertyMgr->UnitProperty.tnSpd = 90;
    }
    void Give(BuffType type, const char* value) {
        Buff::BuffHelper::AddPermanentBuff(type, {value}, nullptr, unit.get());
    }
    void Step(float seconds = 0.1f) {
        world.Frame(seconds);
        unit->DoUpdate();
        unit->DoFixedUpdate();
    }
};

TEST_F(UnitTest, OnlyTheStrongestIceSlowsItDown) {
    Begin();
    Give(BuffType::ST_MvSpdPct, "20");
    Give(BuffType::ST_IceSpdDown, "30");
    Give(BuffType::ST_IceSpdDown, "50");
    // The percentages are added, and of the ice just the 50 counts: 10 * (1 + 0.2 - 0.5) = 7. With
    // both ices it would be 4.
    EXPECT_FLOAT_EQ(unit->MvSpd(), 7);
    Give(BuffType::ST_MvSpdPct, "-150");
    // 20 - 50 - 150 is far below -100 percent; the speed ends at 0 instead of turning negative.
    EXPECT_EQ(unit->MvSpd(), 0);
    unit->propertyMgr->UnitProperty.energyCost = 5;
    Give(BuffType::ST_EpCost, "-8");
    EXPECT_EQ(unit->EpCost(), 0);
}

TEST_F(UnitTest, WalksAndTurnsTheShortWay) {
    Begin();
    unit->SetFaceAngle(350);
    // From 350 to 10 degrees it is 20 degrees across zero. 9 of them are done in one step, which
    // gives 359.
    unit->MoveInDirection({std::sin(10 * Pi / 180), 0, std::cos(10 * Pi / 180)});
    Step();
    EXPECT_NEAR(unit->FaceAngle(), 359, 0.01);
    EXPECT_NEAR(Length(unit->Position), 1, 0.15); // and a little down, to the ground
    auto before = unit->Position;
    Step(2); // a hitch
    // At full length the 2 s would carry it 20 units. A long frame has to count as a short one, or
    // it would jump through things.
    EXPECT_LT(Distance(before, unit->Position), 1.2f);
    unit->MoveInDirection(Vector3(0));
    Step();
    EXPECT_FALSE(unit->Physics->Moving());
    // Without a direction it stands; ForceMoving alone makes it count as moving again.
    unit->ForceMoving = true;
    Step();
    EXPECT_TRUE(unit->Physics->Moving());
}

TEST_F(UnitTest, FollowsItsWayThroughAllCorners) {
    Begin();
    SceneObject::Create("ground")->AddComponent<NavigationPlane>();
    auto box = SceneObject::Create("box")->AddComponent<platform::NavigationObstacle>();
    box->SetSize({1, 1, 2});
    unit->Physics->Fly = true;
    unit->transform()->SetPosition({3, 0, 0});
    box->transform()->SetPosition({1.5f, 0, 0});
    float room = unit->Physics->CharCtrl()->radius + 0.3f; // that it takes on its way
    auto corners = platform::navigation::FindPath({3, 0, 0}, Vector3(0), room);
    // Two corners would be a straight line past the box, and the test needs a way around it.
    ASSERT_GT(corners.size(), 2u);
    float length = 0;
    for (size_t i = 1; i < corners.size(); ++i) length += Distance(corners[i - 1], corners[i]);
    unit->Physics->AutoPath({0, 0, 0});
    Step();
    // Setting a goal isn't enough: it stays until the automatic path is enabled.
    EXPECT_EQ(unit->Position.x, 3);
    unit->Physics->SetAutoPathEnable(true);
    float aside = 0;
    // A length of 3.2 gives 4 steps, just enough if no distance is lost at the corners.
    for (int steps = platform::ToInt(length) + 1; steps > 0; --steps) { // of 1 each: a corner costs nothing
        Step();
        aside = std::max(aside, std::abs(unit->Position.z));
    }
    EXPECT_GT(aside, 1);
    EXPECT_NEAR(Length(unit->Position), 0, 0.01);
    Step();
    EXPECT_FALSE(unit->Physics->Moving());
}

// Several that want to get round the same corner would keep each other from it.
TEST_F(UnitTest, WhoeverWasPushedPastACornerWalksOnFromThere) {
    Begin();
    SceneObject::Create("ground")->AddComponent<NavigationPlane>();
    auto box = SceneObject::Create("box")->AddComponent<platform::NavigationObstacle>();
    box->SetSize({2, 1, 2});
    unit->Physics->Fly = true;
    unit->transform()->SetPosition({3, 0, 0});
    unit->Physics->AutoPath({-6, 0, 0});
    unit->Physics->SetAutoPathEnable(true);
    Step();
    // Puts the unit beyond the corner it was heading for, as a push would. From there it has to go
    // a full step towards -x, and not back to the corner.
    for (Vector3 place : {Vector3(-2, 0, 1), Vector3(0.9f, 0, 1.4f)}) { // the second is close beside the box
        unit->transform()->SetPosition(place);
        Step();
        EXPECT_NEAR(unit->Position.x, place.x - 1, 0.05f);
    }
}

TEST_F(UnitTest, TheMostImportantMaterialShows) {
    Begin();
    auto own = body->SharedMaterial();
    auto fire = std::make_shared<Material>(), ice = std::make_shared<Material>(), hurt = std::make_shared<Material>();
    auto& look = *unit->RenderCtrl;
    // A time of 0 means that it stays until it is taken away with nullptr, as happens at the end.
    look.ChangeMaterial(ModelRenderType::None, hurt, 0);
    EXPECT_EQ(body->SharedMaterial(), hurt);
    look.ChangeMaterial(ModelRenderType::Ice, ice, 0.35f);
    look.ChangeMaterial(ModelRenderType::Fire, fire, 0);
    EXPECT_EQ(body->SharedMaterial(), fire);
    // The object named Select keeps its own material whatever the body shows.
    EXPECT_EQ(mark->SharedMaterial(), own);
    look.ChangeMaterial(ModelRenderType::Fire, nullptr, 0);
    EXPECT_EQ(body->SharedMaterial(), ice);
    // 0.4 s, which is past the 0.35 s of the ice. The hurt material set first was covered all the
    // while and comes out again.
    for (int i = 0; i < 4; ++i) Step();
    EXPECT_EQ(body->SharedMaterial(), hurt); // its time is over
    look.ChangeMaterial(ModelRenderType::None, nullptr, 0);
    EXPECT_EQ(body->SharedMaterial(), own);
}

TEST_F(UnitTest, AFlashGoesBackAndANewOneEndsIt) {
    Begin();
    auto& look = *unit->RenderCtrl;
    look.ChangeMaterialColor(ShaderUtil::HitId, {1, 0, 0, 1}, 0.25f);
    EXPECT_EQ(body->SharedMaterial()->GetColor(ShaderUtil::HitId), (Color{1, 0, 0, 1}));
    look.ChangeMaterialColor(ShaderUtil::ColorId, {0, 1, 0, 1}, 0.25f);
    // The first flash still had time left. The new one uses another property, so the first has to
    // be put back before it is forgotten.
    EXPECT_EQ(body->SharedMaterial()->GetColor(ShaderUtil::HitId), look.normalMatColor);
    body->gameObject()->Destroy(); // nothing more to light up
    // Runs past the end of the second flash, whose renderer no longer exists.
    for (int i = 0; i < 4; ++i) Step();
}

TEST_F(UnitTest, ARagdollStandsUpAsItFell) {
    auto part = SceneObject::Create("bone", unit->transform());
    part->AddComponent<SphereCollider>();
    part->AddComponent<RigidBody>();
    unit->gameObject()->AddComponent<RigidBody>()->SetKinematic(true); // its own is no bone
    Begin();
    auto bone = unit->transform()->Find("bone");
    // Moved after Begin, so the pose to return to has to be the one at the moment of enabling, not
    // the one at Init.
    bone->SetLocalPosition({0, 5, 0});
    EXPECT_TRUE(unit->Ragdoll->HasRagdoll());
    unit->Ragdoll->Enable(true);
    for (int i = 0; i < 5; ++i) world.Frame(0.1f);
    EXPECT_LT(bone->localPosition().y, 4.8f);
    unit->Ragdoll->Enable(true); // doesn't make this the pose to return to
    unit->Ragdoll->Enable(false);
    EXPECT_FLOAT_EQ(bone->localPosition().y, 5);
}

TEST_F(UnitTest, AMovingModelLeavesAfterimagesForAWhile) {
    auto ghosts = unit->gameObject()->AddComponent<GhostImage>();
    // Afterimages are roots of the scene, not children of the unit, and are recognized by their
    // name.
    auto count = [] {
        return std::ranges::count(scenes::Current().Roots(), "Ghost",
                                  [](auto* root) { return root->gameObject()->name(); });
    };
    for (int i = 0; i < 10; ++i) world.Frame(0.06f);
    EXPECT_EQ(count(), 0);
    for (int i = 0; i < 20; ++i) {
        unit->transform()->Translate({0.1f, 0, 0});
        world.Frame(0.06f);
    }
    // It moved in all 20 frames, about 1.2 s, yet few images are there at once: they come at
    // intervals and the old ones go.
    EXPECT_THAT(count(), testing::AllOf(testing::Ge(3), testing::Le(5)));
    // Switching the component off has to clear the images that are still showing, too.
    ghosts->SetEnabled(false);
    world.Frame();
    EXPECT_EQ(count(), 0);
}

TEST_F(UnitTest, WithoutAnAnimatorItSaysSoOnce) {
    Begin();
    unit->SetAnimator();
    EXPECT_TRUE(log.HasError("null animator"));
    // Both have to cope with there being no animator.
    unit->SetAniBool("IsDead", true);
    unit->RestoreAnimParams();
}

} // namespace
} // namespace Tessar
