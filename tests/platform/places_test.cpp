// What places are built of: families of files, drawn floors, shapes with changing colours, marks on the ground.

#include <gmock/gmock.h>
#include <set>

#include "platform/assets/template.h"
#include "platform/render/draw_list.h"
#include "platform/render/drawing.h"
#include "platform/render/renderer.h"
#include "platform/scene/object.h"
#include "tests/support/log_capture.h"
#include "tests/support/world.h"

namespace platform {
namespace {

// The field is listed in FIELDS_OF, and templates below fill it by the keys "Holder" and "held".
struct Holder : Component {
    std::vector<Ref<SceneObject>> held;
    FIELDS_OF(Holder, Component, held)
};

// Members are built in order and destroyed in reverse, so the capture starts once the world stands
// and ends before it goes.
struct PlacesTest : testing::Test {
    World world;
    LogCapture log;
};

TEST_F(PlacesTest, AFamilyOfAssetsFillsInTheWordsOfItsBase) {
    // A word can be a whole value, where "$high" becomes the number 2, or a piece of a string, as
    // in "$style/Panel.mesh".
    world.Write("Assets/Res/Wall.mesh", R"({"with": {"foot": "#ff0000", "high": 2, "style": "Red"}, "parts": [
        {"color": "$foot", "scale": [1, "$high", 1]}, {"mesh": "$style/Panel.mesh"}]})");
    world.Write("Assets/Res/Garden.mesh", R"({"base": "Wall.mesh", "with": {"style": "Green", "high": 3}})");
    world.Write("Assets/Res/Low.mesh", R"({"base": "Garden.mesh", "with": {"high": 1}})");
    // Low takes "high" from itself, "style" from Garden and "foot" from Wall. The Panel files are
    // never written, and still no error is expected: only the paths of these references are read.
    auto red = assets::Load<Mesh>("Assets/Res/Wall.mesh"), low = assets::Load<Mesh>("Assets/Res/Low.mesh");
    EXPECT_EQ(red->parts[0].color, (Color{1, 0, 0, 1}));
    EXPECT_EQ(red->parts[0].scale.y, 2);
    EXPECT_EQ(red->parts[1].mesh.path(), "Red/Panel.mesh");
    EXPECT_EQ(low->parts[0].color, (Color{1, 0, 0, 1})) << "not filled in: the base's own";
    EXPECT_EQ(low->parts[0].scale.y, 1) << "the nearest file decides";
    EXPECT_EQ(low->parts[1].mesh.path(), "Green/Panel.mesh");
    EXPECT_THAT(log.errors, testing::IsEmpty());
}

TEST_F(PlacesTest, ATemplateFillsInWordsForItselfAndWhatItBuildsOn) {
    world.Write("Assets/Res/Red/Box.prefab", R"({"name": "red box"})");
    world.Write("Assets/Res/Green/Box.prefab", R"({"name": "green box"})");
    world.Write("Assets/Res/Room.prefab", R"({"with": {"style": "Red"}, "children": [{"base": "$style/Box.prefab"}]})");
    // The base's child is built with this file's style, so "$style/Box.prefab" leads to Green here
    // although Room itself says Red. The word also works in this file's own child name.
    world.Write("Assets/Res/Garden.prefab",
                R"({"base": "Room.prefab", "with": {"style": "Green"}, "children": [{"name": "$style"}]})");
    world.Write("Assets/Res/House.prefab", R"({"base": "Garden.prefab", "children": [
        {"base": "Room.prefab", "with": {"style": "Blue"}}]})");
    auto names = [](const char* path) {
        std::vector<std::string> names;
        for (auto* child : assets::Load<Template>(path)->object()->place().Children())
            names.push_back(child->gameObject()->name());
        return names;
    };
    EXPECT_THAT(names("Assets/Res/Room.prefab"), testing::ElementsAre("red box"));
    EXPECT_THAT(names("Assets/Res/Garden.prefab"), testing::ElementsAre("green box", "Green"));
    // Must stand before House is loaded, since that load is expected to report an error.
    EXPECT_THAT(log.errors, testing::IsEmpty());
    // The third child is House's own. Its style Blue has no Box.prefab, but the child is still
    // made, with an empty name because Room gives none.
    EXPECT_THAT(names("Assets/Res/House.prefab"), testing::ElementsAre("green box", "Green", ""));
    EXPECT_TRUE(log.HasError("Blue/Box.prefab")) << "a style without that piece is told";
}

TEST_F(PlacesTest, AListOfReferencesIsReplacedOverABaseWithWords) {
    world.Write("Assets/Res/House.prefab", R"({"Holder": {"held": ["Door"]}, "children": [{"name": "Door"}]})");
    // The names are looked up among inherited and own children alike: Door comes from the base,
    // Roof from this file. The new list takes the place of the base's, with its order and the
    // repeated Roof kept.
    world.Write("Assets/Res/Tower.prefab", R"({"base": "House.prefab", "with": {"style": "Red"},
        "Holder": {"held": ["Roof", "Door", "Roof"]}, "children": [{"name": "Roof"}]})");
    auto& tower = assets::Load<Template>("Assets/Res/Tower.prefab")->object()->place();
    auto door = tower.Find("Door")->gameObject(), roof = tower.Find("Roof")->gameObject();
    EXPECT_THAT(tower.gameObject()->GetComponent<Holder>()->held, testing::ElementsAre(roof, door, roof));
    EXPECT_THAT(log.errors, testing::IsEmpty());
}

TEST_F(PlacesTest, LargePicturesHaveNoSeams) { // they are drawn in bands
    Drawing drawing;
    // Odd sizes give an exact middle: column 201 of 403 and row 305 of 611. Row y then mirrors row
    // 610 - y.
    drawing.size = {403, 611};
    Shape disc;
    disc.shape = ShapeKind::Circle;
    disc.radius = 190;
    disc.soft = 300;
    drawing.shapes = {disc};
    auto picture = drawing.Draw(1);
    auto opacity = [&](int y) { return picture->texture->GetPixel(201, y).a; };
    for (int y = 1; y <= 305; ++y) {
        EXPECT_NEAR(opacity(y), opacity(610 - y), 1) << y;
        // Towards the middle the soft disc may only grow more opaque. A seam between bands would
        // show as a step back or as a difference between the mirrored halves.
        EXPECT_GE(opacity(y), opacity(y - 1)) << y;
    }
    // A blank picture would pass the loop above, so the middle must really be covered.
    EXPECT_GT(opacity(305), 100);
}

TEST_F(PlacesTest, DrawnFloorsRepeatShapesWithSmallDifferencesAndFitTogether) {
    Drawing floor;
    floor.size = Vector2(40);
    floor.tiled = true;
    auto& ground = floor.shapes.emplace_back();
    ground.color = {0, 0, 0, 1};
    auto& plate = floor.shapes.emplace_back();
    plate.size = Vector2(8);
    // Four plates each way over 40 put their centres at 5, 15, 25 and 35. Each is 8 wide, which
    // leaves joints of 2 around 10, 20 and 30 where the black ground shows.
    plate.repeat = Vector2(4);
    plate.vary = 0.2f;
    plate.color = {0.5f, 0.5f, 0.5f, 1};
    auto& stain = floor.shapes.emplace_back(); // half of it lies beyond the right edge
    stain.shape = ShapeKind::Circle;
    stain.radius = 4;
    // Places are counted from the middle of the picture, so 20 is exactly the right edge and the
    // other half of the circle must wrap round to column 0.
    stain.at = {20, 0};
    stain.color = {1, 0, 0, 1};
    auto sprite = floor.Draw(1);
    auto pixel = [&](int x, int y) { return sprite->texture->GetPixel(x, y); };
    std::set<int> shades;
    for (int x : {5, 15, 25, 35})
        for (int y : {5, 15, 25, 35}) shades.insert(pixel(x, y).g);
    // Sixteen plates are sampled. Grey 0.5 is about 127, and a change of up to a fifth keeps it
    // between 102 and 153, which the two limits below enclose with a little room.
    EXPECT_GT(shades.size(), 8u);
    EXPECT_GE(*shades.begin(), 100);
    EXPECT_LE(*shades.rbegin(), 154);
    EXPECT_EQ(pixel(10, 10), Color32(0, 0, 0)) << "the joint between four plates";
    EXPECT_EQ(pixel(39, 20), Color32(255, 0, 0));
    EXPECT_EQ(pixel(0, 20), Color32(255, 0, 0)) << "comes in on the other side";
    // Comparing whole files shows that the variation is repeatable and doesn't depend on how often
    // something was drawn before.
    EXPECT_EQ(floor.Draw(1)->texture->ToPng(), sprite->texture->ToPng()) << "the same every time";
}

TEST_F(PlacesTest, ColoursChangeFromAPartsFootToItsTop) {
    Mesh mesh;
    auto& part = mesh.parts.emplace_back();
    // The colour must follow the part's own foot and top, not the height in the finished mesh.
    // After the turn the foot, with opacity 1, has y above 0.
    part.rotation = {180, 0, 0}; // stands on its head: the foot is above now
    part.color = {0, 0, 0, 1};
    part.to = {1, 1, 1, 0};
    for (auto& vertex : mesh.Data().vertices) EXPECT_EQ(vertex.color.a, vertex.position.y > 0 ? 255 : 0);
}

TEST_F(PlacesTest, RoundShapesShareTheirCorners) {
    Mesh mesh;
    mesh.parts.emplace_back().shape = MeshShape::sphere;
    mesh.parts.emplace_back().round = 0.3f;
    // Both parts together stay below 300 vertices, which they could not if every triangle brought
    // three corners of its own.
    EXPECT_LT(mesh.Data().vertices.size(), 300u);
}

TEST_F(PlacesTest, HigherMarksCoverLowerOnes) {
    auto show = [](float height) {
        auto object = SceneObject::Create("Mark");
        object->transform()->SetPosition({0, height, 0});
        auto renderer = object->AddComponent<MeshRenderer>();
        renderer->mesh = AssetRef<Mesh>("plane");
        renderer->materials = {AssetRef<Material>("Mark")};
        return renderer;
    };
    DrawList list;
    DrawView view{};
    view.worldToClip = Matrix4(0.01f);
    view.ahead = Forward;
    list.Begin(view);
    // Drawn out of order on purpose: the list itself has to sort them.
    for (float height : {0.03f, 0.01f, 0.02f}) show(height)->Draw(list);
    list.End();
    std::vector<float> heights;
    // place[1] is the row for y, and its last number is the height. Later instances are painted
    // over earlier ones, so heights must rise.
    for (auto& instance : list.instances) heights.push_back(instance.place[1].w);
    EXPECT_THAT(heights, testing::ElementsAre(0.01f, 0.02f, 0.03f));
}

} // namespace
} // namespace platform

// Needed under the full name, as it stands outside the namespaces.
RECORD(platform::Holder)
