/*
 * Checks materials, meshes, the camera, the draw list and finished pictures. The first tests need
 * only a World and look at data, such as batches and their order. Those of the Picture fixture run
 * a real engine with an offscreen window: they change an object, draw a frame and compare the
 * colour at a place in the world. Show and MakeCamera build the scenes for both kinds. Colours
 * from the driver are mostly compared with limits rather than exact values, as light and blending
 * affect them.
 */
#include <array>
#include <chrono>
#include <gmock/gmock.h>
#include <thread>

#include "platform/render/billboards.h"
#include "platform/render/camera.h"
#include "platform/render/draw2d.h"
#include "platform/render/draw_list.h"
#include "platform/render/model_picture.h"
#include "platform/render/render.h"
#include "platform/render/renderer.h"
#include "platform/scene/scene.h"
#include "platform/ui/backdrop.h"
#include "platform/ui/canvas.h"
#include "platform/ui/image.h"
#include "tests/support/log_capture.h"
#include "tests/support/world.h"

using namespace platform;

namespace {

const int Hit = PropertyId("_hit"), Tint = PropertyId("_Color"), Cutoff = PropertyId("_Cutoff"),
          Track = PropertyId("_color_maps");

// Names such as "cube" and "sphere" are built in and need no file. The renderer is returned, since
// the tests change its colour, material or enabled state.
Ref<MeshRenderer> Show(const std::string& mesh, Vector3 at, const std::string& material = "AI/AI_Anim") {
    auto object = SceneObject::Create(mesh);
    object->transform()->SetPosition(at);
    auto renderer = object->AddComponent<MeshRenderer>();
    renderer->mesh = AssetRef<Mesh>(mesh);
    renderer->materials = {AssetRef<Material>(material)};
    return renderer;
}

// Stands 10 before the origin and looks at it.
Ref<Camera> MakeCamera() {
    auto camera = SceneObject::Create("Camera")->AddComponent<Camera>();
    camera->transform()->SetPosition({0, 0, -10});
    return camera;
}

} // namespace

TEST(ModelPicture, IsDrawnWhileTheGameGoesOn) {
    World world{{{"Assets/Res/Cube.mesh", R"({"parts": [{"shape": "cube", "color": "#ff0000"}]})"},
                 {"Assets/Res/Cube.prefab", R"({"name": "Cube", "MeshRenderer": {"mesh": "Cube.mesh"}})"},
                 {"Assets/Res/Cube.png", R"({"model": "Cube.prefab"})"}}};
    auto picture = assets::Load<Sprite>("Assets/Res/Cube.png");
    ASSERT_TRUE(picture);
    auto& texture = *picture->texture;
    // Loading returns at once with a texture that is still being drawn. The reference above stays
    // good because the same texture is filled in later.
    EXPECT_TRUE(model_pictures::IsUnfinished(texture));
    // No frames run here, so the loop itself has to call Step. The count ends the wait after some
    // seconds if the picture is never finished, and the checks below then fail instead of hanging.
    for (int i = 0; i < 5000 && model_pictures::IsUnfinished(texture); ++i) {
        model_pictures::Step();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    auto middle = texture.GetPixel(texture.width() / 2, texture.height() / 2);
    EXPECT_EQ(middle.a, 255);
    EXPECT_GT(middle.r, middle.b);
    // Outside the cube the picture stays transparent.
    EXPECT_EQ(texture.GetPixel(0, 0).a, 0);
}

TEST(Material, KnowsTheValuesOfItsShader) {
    World world;
    world.Write("Assets/Res/Fire.mat", R"({"shader": "AI/AI_Anim", "renderQueue": 2100,
        "properties": {"_Color": "#ff8000", "_color_maps": {"sprite": "Track.png", "scale": [4, 1]}}})");
    auto fire = assets::Load<Material>("Assets/Res/Fire.mat");
    ASSERT_TRUE(fire);
    EXPECT_EQ(fire->Name(), "Fire");
    EXPECT_EQ(fire->RenderQueue(), 2100);
    // 80 in hexadecimal is 128, so the green part is 128 / 255 and not exactly a half.
    EXPECT_EQ(fire->GetColor(Tint), (Color{1, 128 / 255.0f, 0, 1}));
    EXPECT_EQ(fire->GetColor(Hit), (Color{0, 0, 0, 0})) << "not given: the shader's own";
    EXPECT_EQ(fire->GetTextureScale(Track), Vector2(4, 1));
    // Has asks the shader, not the file: _hit isn't in the file but known to the shader, while
    // _Cutoff is unknown to it.
    EXPECT_TRUE(fire->Has(Hit));
    EXPECT_FALSE(fire->Has(Cutoff));

    // A copy by value: what is set on it must not reach the loaded asset, which the last line
    // checks.
    Material changed = *fire;
    changed.SetFloat(Cutoff, 0.5f); // its shader has none
    changed.SetTextureOffset(Track, {0, -0.25f});
    // Setting a value that the shader lacks is ignored, and reading it gives 0.
    EXPECT_EQ(changed.GetFloat(Cutoff), 0);
    EXPECT_EQ(changed.GetTextureOffset(Track), Vector2(0, -0.25f));
    EXPECT_EQ(fire->GetTextureOffset(Track), Vector2(0, 0));
}

TEST(Material, UnknownShaderIsToldAndDrawnPlainly) {
    World world;
    LogCapture log;
    Material material;
    material.shader = "Glitter";
    EXPECT_EQ(material.RenderQueue(), 2000);
    EXPECT_TRUE(material.Has(Tint));
    EXPECT_TRUE(log.HasError("Glitter"));
    // Several questions were asked of the material, but the unknown shader may be reported only
    // once.
    EXPECT_EQ(log.errors.size(), 1u);
}

TEST(Renderer, OwnMaterialTakesTheSharedOnesPlace) {
    World world;
    world.Write("Assets/Res/tank.mat", R"({"shader": "AI/AI_Anim"})");
    auto one = Show("cube", {}, "tank.mat"), other = Show("cube", {}, "tank.mat");
    auto shared = one->SharedMaterial();
    EXPECT_EQ(shared, other->SharedMaterial());

    // The first call copies the shared material and puts the copy in its place, so SharedMaterial
    // returns the copy from then on. The other renderer keeps the original.
    auto own = one->material();
    EXPECT_EQ(own->Name(), "tank (Instance)");
    own->SetColor(Hit, {1, 0, 0, 1});
    EXPECT_EQ(one->material(), own) << "made once";
    EXPECT_EQ(one->SharedMaterial(), own);
    EXPECT_EQ(other->SharedMaterial()->GetColor(Hit).a, 0);

    one->SetMaterial(shared);
    // SharedMaterial makes no copy, so this still looks at the original. The next line calls
    // material(), which makes a fresh copy instead of finding the old one.
    EXPECT_EQ(one->SharedMaterial()->GetColor(Hit).a, 0);
    EXPECT_NE(one->material(), own);
    // There is one material, so index 1 is beyond the end and gives null.
    EXPECT_EQ(one->material(1), nullptr);

    // A copy of a live object begins with what that shows, and then has its own.
    auto copy = SceneObject::Instantiate(one->gameObject())->GetComponent<MeshRenderer>();
    copy->material()->SetColor(Hit, {0, 1, 0, 1});
    // The name is expected unchanged, without a second "(Instance)" for a copy of a copy.
    EXPECT_EQ(copy->material()->Name(), "tank (Instance)");
    EXPECT_EQ(one->material()->GetColor(Hit).g, 0);
}

TEST(Mesh, ShapesHaveTheirSizeAndFaceOutwards) {
    struct {
        MeshShape shape;
        Vector3 size;
        float volume; // least; 0 for flat ones
    } cases[] = {
        {MeshShape::cube, {1, 1, 1}, 0.99f},      {MeshShape::sphere, {1, 1, 1}, 0.45f},
        {MeshShape::capsule, {1, 2, 1}, 1.1f},    {MeshShape::cylinder, {1, 1, 1}, 0.7f},
        {MeshShape::cone, {1, 1, 1}, 0.24f},      {MeshShape::pyramid, {1, 1, 1}, 0.33f},
        {MeshShape::ring, {1, 0.125f, 1}, 0.02f}, {MeshShape::dome, {1, 0.5f, 1}, 0.2f},
        {MeshShape::wedge, {1, 1, 1}, 0.49f},     {MeshShape::gem, {1, 1, 1}, 0.2f},
        {MeshShape::star, {1, 1, 1}, 0.2f},       {MeshShape::heart, {1, 1, 1}, 0.4f},
        {MeshShape::arrow, {0.8f, 1, 1}, 0.3f},   {MeshShape::plane, {1, 0, 1}, 0},
        {MeshShape::quad, {1, 1, 0}, 0},          {MeshShape::disc, {1, 0, 1}, 0},
    };
    for (auto& [shape, size, least] : cases) {
        Mesh mesh;
        mesh.parts.emplace_back().shape = shape;
        // The mirrored half adds its volume to the first, hence twice the least value below. If
        // its triangles kept their old winding, the two volumes would cancel out instead.
        mesh.parts[0].mirror = shape == MeshShape::arrow; // the other side must face outwards, too
        auto& data = mesh.Data();
        auto name = EnumNamesOf(shape)[static_cast<int>(shape)].name;
        auto extent = data.high - data.low;
        for (int axis = 0; axis < 3; ++axis) EXPECT_NEAR(extent[axis], size[axis], 0.14f) << name;
        float volume = 0;
        for (size_t i = 0; i < data.indices.at(0).size(); i += 3) {
            auto at = [&](int corner) { return data.vertices[data.indices[0][i + corner]].position; };
            // Signed volume of the tetrahedron between the origin and a triangle. Outward
            // triangles add up to the enclosed volume, inward ones subtract. For the unit cube, 12
            // triangles with 1/12 each give 1.
            volume += glm::dot(at(0), glm::cross(at(1), at(2))) / 6;
        }
        // The small factor allows for rounding where a volume lies right at its limit. Flat shapes
        // pass with 0.
        EXPECT_GE(volume * 1.001f, mesh.parts[0].mirror ? least * 2 : least) << name;
    }
}

TEST(Mesh, BuiltInShapesNeedNoFileAndUnknownOnesAreTold) {
    World world;
    LogCapture log;
    EXPECT_TRUE(AssetRef<Mesh>("sphere").get());
    EXPECT_EQ(AssetRef<Mesh>("sphere"), AssetRef<Mesh>("sphere"));
    EXPECT_FALSE(AssetRef<Mesh>("blob").get());
    EXPECT_TRUE(log.HasError("blob"));
}

TEST(Mesh, WrongBonesAreToldWhenItIsRead) {
    World world;
    // Two mistakes: the part names a bone that isn't there, and Hand comes before its parent Arm,
    // so a parent has to be listed first.
    world.Write("Assets/Res/Arm.mesh",
                R"({"bones": [{"name": "Hand", "parent": "Arm"}, {"name": "Arm"}], "parts": [{"bone": "Foot"}]})");
    LogCapture log;
    assets::Load<Mesh>("Assets/Res/Arm.mesh");
    EXPECT_TRUE(log.HasError("Foot"));
    EXPECT_TRUE(log.HasError("Hand"));
}

TEST(SkinnedMesh, BendsWithItsBonesAndCanBeFrozen) {
    World world;
    world.Write("Assets/Res/Arm.mesh", R"({
        "bones": [{"name": "Body"}, {"name": "ArmLeft", "parent": "Body", "position": [0, 1, 0]}],
        "parts": [{"bone": "ArmLeft", "position": [0, 1, 0], "scale": [0.1, 0.1, 0.1]}]})");
    auto object = SceneObject::Create("Robot");
    // The object stands at x = 5, but the baked mesh is expected around x = 0: it is given in the
    // object's own space.
    object->transform()->SetPosition({5, 0, 0});
    auto renderer = object->AddComponent<SkinnedMeshRenderer>();
    renderer->mesh = AssetRef<Mesh>("Arm.mesh");
    auto middle = [&] { return renderer->BakeMesh()->Data().center; };
    EXPECT_LT(Distance(middle(), {0, 2, 0}), 1e-4f);

    auto arm = object->transform()->Find("Body/ArmLeft");
    ASSERT_TRUE(arm) << "bones that the object lacks are made";
    // The part sits 1 above the shoulder, which is at height 1. A quarter turn about x takes (0,
    // 1, 0) to (0, 0, 1), so the middle moves from (0, 2, 0) to (0, 1, 1).
    arm->SetLocalEulerAngles({90, 0, 0}); // about the shoulder, upwards becomes forwards
    EXPECT_LT(Distance(middle(), {0, 1, 1}), 1e-3f);
}

TEST(Camera, MapsBetweenWorldAndScreen) {
    World world;
    auto camera = MakeCamera();
    // At 90 degrees half the visible height equals the distance. From 10 away a point 10 up lands
    // exactly on the upper edge, where screen y is size.y. The third number is the depth.
    camera->fieldOfView = 90;
    Vector2 size = draw2d::ScreenSize();
    EXPECT_LT(Distance(camera->WorldToScreen({0, 0, 0}), {size.x / 2, size.y / 2, 10}), 1e-2f);
    EXPECT_LT(Distance(camera->WorldToScreen({0, 10, 0}), {size.x / 2, size.y, 10}), 1e-2f);
    EXPECT_LT(camera->WorldToScreen({0, 0, -20}).z, 0);

    // Turned about two axes, so that a mistake in the order of rotations can't hide as it would
    // looking straight ahead.
    camera->transform()->SetEulerAngles({50, 30, 0});
    Vector3 point{3, -2, 7};
    auto screen = camera->WorldToScreen(point);
    EXPECT_LT(Distance(camera->ScreenToWorld(screen), point), 1e-3f);
    auto ray = camera->ScreenRay(screen);
    EXPECT_LT(Distance(ray.origin + ray.direction * Distance(ray.origin, point), point), 1e-3f);
    auto clip = camera->Projection() * camera->View() * Vector4(point, 1); // as it is drawn
    // After division by w, clip coordinates run from -1 to 1; this brings them to pixels. Drawing
    // and WorldToScreen must agree, or clicks would miss what is seen.
    EXPECT_NEAR((clip.x / clip.w + 1) / 2 * size.x, screen.x, 0.05f);
    EXPECT_NEAR((clip.y / clip.w + 1) / 2 * size.y, screen.y, 0.05f);

    EXPECT_EQ(Camera::Main(), camera);
    camera->gameObject()->SetActive(false);
    EXPECT_EQ(Camera::Main(), nullptr);
}

static DrawList Seen(const Camera& camera) {
    DrawList list;
    // Eye and directions are fixed to where MakeCamera puts the camera, so this suits only a
    // camera that was neither moved nor turned.
    list.Begin({.worldToClip = camera.Projection() * camera.View(),
                .eye = {0, 0, -10},
                .ahead = Forward,
                .right = Right,
                .up = Up,
                .pixel = 0.001f,
                .area = {}});
    // Takes in whatever is active, including what a test showed before an earlier call.
    for (auto* renderer : ActiveRenderers()) renderer->Draw(list);
    list.End();
    return list;
}

TEST(DrawList, DrawsMarksTogetherWhateverTheyShow) {
    World world{{{"Assets/Res/Arrow.png", R"({"size": [32, 32], "shapes": [{}]})"},
                 {"Assets/Res/Grate.png", R"({"size": [16, 8], "shapes": [{}]})"},
                 {"Assets/Res/Arrow.mat", R"({"shader": "Mark", "properties": {"_maps": "Arrow.png"}})"},
                 {"Assets/Res/Grate.mat", R"({"shader": "Mark", "properties": {"_maps": "Grate.png"}})"},
                 {"Assets/Res/Strip.mat",
                  R"({"shader": "Mark", "properties": {"_maps": {"sprite": "Grate.png", "scale": [4, 1]}}})"}}};
    auto camera = MakeCamera();
    Show("plane", {0, 0, 0}, "Arrow.mat");
    Show("plane", {1, 0, 0}, "Grate.mat");
    auto list = Seen(*camera);
    // Two pictures, two materials, and still one batch: both are taken from one common texture.
    ASSERT_EQ(list.batches.size(), 1u);
    auto area = [&](int i) { return list.instances[i].textureArea; };
    // z is the width of the area: 32 pixels against 16. The first two numbers are its position,
    // which must differ.
    EXPECT_EQ(area(0).z, 2 * area(1).z) << "each has its own part of the texture";
    EXPECT_NE(Vector2(area(0)), Vector2(area(1)));

    // A scale of 4 repeats the picture by reading past its edge, which in a common texture would
    // run into its neighbours.
    Show("plane", {2, 0, 0}, "Strip.mat");
    list = Seen(*camera);
    EXPECT_EQ(list.batches.size(), 2u) << "what shows its picture several times needs a texture of its own";
}

TEST(DrawList, DrawsAlikeThingsTogetherAndSeeThroughOnesFromTheBack) {
    World world;
    auto camera = MakeCamera();
    // Calling material() gives each cube a material of its own. They must be grouped by equal
    // values, not by being the same object.
    for (int i = 0; i < 40; ++i) Show("cube", {i % 5, i / 5, 0})->material()->SetColor(Tint, {1, 0, 0, 1});
    Show("cube", {0, 0, -500}); // behind the camera
    // Neither near to far nor far to near, so the order found below must come from sorting.
    for (float z : {3.0f, 9.0f, 6.0f}) Show("sphere", {0, 0, z}, "Ghost");

    auto list = Seen(*camera);
    ASSERT_EQ(list.batches.size(), 2u);
    // Still 40: the cube behind the camera was left out.
    EXPECT_EQ(list.batches[0].count, 40);
    EXPECT_EQ(list.batches[1].count, 3);
    std::vector<float> depths;
    // Instances of all batches share one list, so the batch's first index is added. place[2].w is
    // the position along z, the depth from this camera.
    for (int i = 0; i < 3; ++i) depths.push_back(list.instances[list.batches[1].first + i].place[2].w);
    EXPECT_THAT(depths, testing::ElementsAre(9, 6, 3));
}

// ---- with the graphics driver

namespace {

// Draws with a real engine of 160 by 120 pixels, without a visible window. At is the tool of the
// tests: it runs a frame and reads one pixel, so each call also moves the game on by 0.02 seconds.
class Picture : public testing::Test {
protected:
    Picture() {
        // Members are built before this body runs, so the engine already exists for the clock and
        // the camera.
        time::HoldRealTime(0);
        camera_ = MakeCamera();
        // Opaque black, so that "nothing there" can be compared exactly with Color32(0, 0, 0).
        camera_->clearColor = {0, 0, 0, 1};
    }

    Color32 At(Vector3 world) {
        engine_.Frame(0.02f);
        auto picture = render::Picture();
        auto at = camera_->WorldToScreen(world);
        // Screen y counts upwards and picture rows downwards, so it is turned round: y = 60 of 120
        // becomes row 59. The point must lie in view, or the pixel asked for is outside the
        // picture.
        return picture->GetPixel(static_cast<int>(at.x), picture->height() - 1 - static_cast<int>(at.y));
    }

    // Declared before the camera, so it is destroyed after the camera's reference is gone.
    Engine engine_{{.display = window::Display::Offscreen, .width = 160, .height = 120}};
    Ref<Camera> camera_;
};

} // namespace

TEST_F(Picture, ShowsWhatTheGameDrives) {
    auto box = Show("cube", {0, 0, 0});
    box->color = {0, 1, 0, 1};
    // The middle of the cube's front face, half a unit nearer than its centre.
    auto plain = At({0, 0, -0.5f});
    EXPECT_GT(plain.g, 100);
    EXPECT_LT(plain.r, 60);

    box->material()->SetColor(Hit, {1, 0, 0, 1});
    auto flashing = At({0, 0, -0.5f});
    EXPECT_GT(flashing.r, 100);
    EXPECT_LT(flashing.g, 100);

    box->material()->SetColor(Hit, {0, 0, 0, 0});
    box->material()->SetFloat(PropertyId("_DissolveThreshold"), 1);
    EXPECT_EQ(At({0, 0, -0.5f}), Color32(0, 0, 0)) << "crumbled away";

    // Undone first, so that the black below comes from the disabled renderer and not from the
    // dissolving.
    box->material()->SetFloat(PropertyId("_DissolveThreshold"), 0);
    box->SetEnabled(false);
    EXPECT_EQ(At({0, 0, -0.5f}), Color32(0, 0, 0));
}

TEST_F(Picture, AWorldAtRestBehindAMenuIsDrawnOnce) {
    auto box = Show("cube", {0, 0, 0}, "Plain");
    // Large enough to fill the view, so the colour in the middle can come from nothing else.
    box->transform()->SetLocalScale({50, 50, 1});
    box->color = {1, 0, 0, 1};
    auto canvas = SceneObject::Create("Canvas");
    canvas->AddComponent<Canvas>();
    auto backdrop = SceneObject::Create("Backdrop", canvas->transform())->AddComponent<Backdrop>();
    backdrop->blurs = true;
    // Fully transparent, so the backdrop itself adds no colour and the world's red or green shows
    // through.
    backdrop->color = {0, 0, 0, 0};
    time::SetScale(0);
    EXPECT_GT(At({0, 0, 0}).r, 200);
    // Read right after the first frame, for the next call of At draws another one.
    int calls = render::DrawCalls();
    box->color = {0, 1, 0, 1};
    // Still red although the box is green by now: with time at 0 the earlier picture of the world
    // is used again, which also explains the smaller number of calls. Once time runs, the new
    // colour appears.
    EXPECT_GT(At({0, 0, 0}).r, 200);
    EXPECT_LT(render::DrawCalls(), calls);
    time::SetScale(1);
    EXPECT_GT(At({0, 0, 0}).g, 200);
}

TEST_F(Picture, OnlyWhatIsShownAgainAndAgainMeetsItsOppositeEdge) {
    auto sprite = std::make_shared<Sprite>();
    // Two pixels side by side, red and blue. On a sheet 4 wide each covers 2, so -1.9 and 1.9 lie
    // close to the outer edges, where blending with the opposite side would show.
    sprite->texture = std::make_shared<Texture>(2, 1);
    sprite->texture->SetPixel(0, 0, {255, 0, 0});
    sprite->texture->SetPixel(1, 0, {0, 0, 255});
    sprite->area = {0, 0, 2, 1};
    auto sheet = Show("quad", {0, 0, 0}, "Plain");
    sheet->transform()->SetLocalScale({4, 4, 1});
    int maps = PropertyId("_maps");
    sheet->material()->SetTexture(maps, sprite);
    EXPECT_LT(At({-1.9f, 0, 0}).b, 20) << "a thin line of the other end";
    EXPECT_LT(At({1.9f, 0, 0}).r, 20);
    sheet->material()->SetTextureOffset(maps, {0.5f, 0}); // as tracks run
    // The offset of a half moves x = -1 from 0.25 to 0.75, the blue pixel, and x = 1 from 0.75 to
    // 1.25, which must wrap round to red.
    EXPECT_GT(At({-1, 0, 0}).b, 200);
    EXPECT_GT(At({1, 0, 0}).r, 200);
}

TEST_F(Picture, WallsBecomeSeeThrough) {
    auto wall = Show("cube", {0, 0, 0}, "AI/AI_scens");
    wall->color = {0, 0, 1, 1};
    auto behind = Show("cube", {0, 0, 5}, "Plain");
    behind->color = {1, 0, 0, 1};
    EXPECT_LT(At({0, 0, -0.5f}).r, 60);
    wall->material()->renderQueue = 3000;
    wall->material()->SetFloat(Cutoff, 0.5f);
    // Red from behind and blue from the wall must both be there: the wall may neither hide the
    // cube nor vanish.
    auto mixed = At({0, 0, -0.5f});
    EXPECT_GT(mixed.r, 90);
    EXPECT_GT(mixed.b, 50);
}

TEST_F(Picture, LayersDecideWhoSeesWhat) {
    auto box = Show("cube", {0, 0, 0}, "Plain");
    box->gameObject()->SetLayer(7);
    EXPECT_GT(At({0, 0, 0}).r, 200);
    // Clears bit 7 and leaves the other layers visible.
    camera_->cullingMask = ~(1 << 7);
    EXPECT_EQ(At({0, 0, 0}), Color32(0, 0, 0));
}

TEST_F(Picture, ThingsMovedIntoTheInterfaceStandOverIt) {
    auto canvas = SceneObject::Create("Canvas");
    canvas->AddComponent<Canvas>();
    auto curtain = SceneObject::Create("Curtain", canvas->transform());
    curtain->AddComponent<Image>()->color = {0, 0, 1, 1};
    // Wide enough to cover the whole picture, so without further steps the box behind it can't be
    // seen.
    curtain->transform()->rect()->SetSizeDelta({1280, 960});
    auto box = Show("cube", {0, 0, 0}, "Plain");
    EXPECT_EQ(At({0, 0, 0}), Color32(0, 0, 255));
    // The box keeps its place in the world and its pixel; only the parent decides that it is now
    // drawn above the curtain. Without a parent it falls behind again.
    box->transform()->SetParent(curtain->transform());
    EXPECT_EQ(At({0, 0, 0}), Color32(255, 255, 255));
    box->transform()->SetParent(nullptr);
    EXPECT_EQ(At({0, 0, 0}), Color32(0, 0, 255));
}

TEST_F(Picture, TrailsFollowUntilTheyAreCleared) {
    auto bullet = SceneObject::Create("Bullet");
    auto trail = bullet->AddComponent<TrailRenderer>();
    trail->startWidth = trail->endWidth = 2;
    trail->endColor = {1, 1, 1, 1};
    // Each place needs a frame of its own, since a trail is made of the places it has seen. The
    // point -1 lies between the first two.
    for (float x : {-3.0f, 0.0f, 3.0f}) {
        bullet->transform()->SetPosition({x, 0, 0});
        engine_.Frame(0.02f);
    }
    EXPECT_GT(At({-1, 0, 0}).g, 150);
    trail->Clear();
    // This runs another frame, but the bullet rests at 3, so nothing new is laid over -1.
    EXPECT_EQ(At({-1, 0, 0}), Color32(0, 0, 0));
}

// All of a texture, or plain colour, from the lower left corner on.
void Cover(const std::shared_ptr<Texture>& texture, Vector2 size, Color32 color) {
    // Positions start at the bottom while the texture's first row is its top, so the lower corners
    // get 1 as their second texture coordinate. The triangles 0-1-2 and 0-2-3 share a diagonal.
    draw2d::Vertex corners[] = {
        {{0, 0}, {0, 1}, color}, {{0, size.y}, {0, 0}, color}, {size, {1, 0}, color}, {{size.x, 0}, {1, 1}, color}};
    draw2d::Triangles(texture, corners, std::array<uint16_t, 6>{0, 1, 2, 0, 2, 3});
}

TEST_F(Picture, TexturesAreAsTheyWereLastChanged) {
    auto texture = std::make_shared<Texture>(2, 2);
    for (int i = 0; i < 4; ++i) texture->SetPixel(i % 2, i / 2, {255, 0, 0});
    auto draw = [&] {
        render::BeginFrame();
        Cover(texture, {160, 120}, {255, 255, 255});
        // Limits only the second Cover to the right half; the left keeps the pure texture. It must
        // be lifted again by the next draw, or the changed pixel on the left would not appear.
        draw2d::SetScissor(Rect{80, 0, 80, 120});
        Cover(nullptr, {160, 120}, {0, 0, 255, 128});
        return render::Picture();
    };
    EXPECT_EQ(draw()->GetPixel(10, 10), Color32(255, 0, 0));
    texture->SetPixel(0, 0, {0, 255, 0}); // the upper left one
    // The texture was already used for drawing, so the change has to reach the driver again.
    auto picture = draw();
    EXPECT_EQ(picture->GetPixel(10, 10), Color32(0, 255, 0));
    EXPECT_EQ(picture->GetPixel(10, 110), Color32(255, 0, 0));
    // Blue with opacity 128 over red: 255 * (1 - 128 / 255) = 127 red is left, and 128 blue is
    // added.
    EXPECT_NEAR(picture->GetPixel(150, 110).r, 127, 1);
    EXPECT_NEAR(picture->GetPixel(150, 110).b, 128, 1);
}

// Without the fixture, because two engines are needed one after the other. The texture is made
// outside the loop and outlives the first; whatever the driver held for it is gone, so the second
// engine must load it anew.
TEST(PictureRestart, TexturesAndMeshesOutliveTheirGraphicsContext) {
    auto texture = std::make_shared<Texture>(1, 1);
    texture->SetPixel(0, 0, {0, 255, 0});
    for (int start = 0; start < 2; ++start) {
        Engine engine({.display = window::Display::Offscreen, .width = 32, .height = 32});
        Cover(texture, {32, 32}, {255, 255, 255});
        auto picture = render::Picture();
        ASSERT_TRUE(picture);
        EXPECT_EQ(picture->GetPixel(16, 16), Color32(0, 255, 0));
    }
}

TEST(Texture, SurvivesPngAndRefusesOthers) {
    Texture texture(3, 2);
    // The last pixel of an uneven picture, with four different values: swapped sides, swapped
    // channels or a colour multiplied by its opacity would all show.
    texture.SetPixel(2, 1, {10, 200, 30, 40});
    auto again = Texture::FromPng(texture.ToPng());
    ASSERT_TRUE(again);
    EXPECT_EQ(again->width(), 3);
    EXPECT_EQ(again->GetPixel(2, 1), Color32(10, 200, 30, 40));
    auto broken = texture.ToPng();
    // Half a file still begins like a PNG, so the damage must be found while decoding and give
    // null, not a partly filled picture.
    EXPECT_EQ(Texture::FromPng(broken.substr(0, broken.size() / 2)), nullptr);
    EXPECT_EQ(Texture::FromPng("GIF89a"), nullptr);
}
