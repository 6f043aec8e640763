/*
 * Follows a vase from whole to broken to frozen. Its chunks wait in an inactive child; HideWhole
 * takes the vase's own renderer and collider away, Explode sends the chunks off, and Freeze stops
 * them and takes them out of raycasts.
 */
#include <gmock/gmock.h>

#include "platform/assets/template.h"
#include "platform/physics/fractured_object.h"
#include "platform/physics/physics.h"
#include "platform/physics/rigid_body.h"
#include "platform/render/renderer.h"
#include "tests/support/world.h"

namespace platform {
namespace {

TEST(FracturedObjectTest, ItsChunksTakeThePlaceOfTheWholeAndFlyApartOnce) {
    World world{{{"Assets/Res/Vase.prefab", R"({"name": "Vase", "MeshRenderer": {}, "BoxCollider": {}, "children": [
        {"name": "Pieces", "active": false, "FracturedObject": {}, "children": [
            {"position": [-0.3, 0, 0], "base": "Chunk.prefab"}, {"position": [0.3, 0, 0], "base": "Chunk.prefab"}
        ]}]})"},
                 {"Assets/Res/Chunk.prefab", R"({"scale": [0.4, 0.4, 0.4], "BoxCollider": {},
        "RigidBody": {"mass": 2, "isKinematic": true, "useGravity": false}})"}}};
    auto vase = assets::Load<Template>("Assets/Res/Vase.prefab")->Instantiate();
    vase->transform()->SetPosition({0, 5, 0});
    auto pieces = FracturedObject::Of(*vase);
    ASSERT_TRUE(pieces);
    auto chunks = pieces->Chunks();
    ASSERT_EQ(chunks.size(), 2u);

    FracturedObject::HideWhole(*vase);
    EXPECT_FALSE(vase->GetComponent<MeshRenderer>()->Enabled());
    // The ray passes midway between the two chunks, where the whole's own box was.
    EXPECT_FALSE(physics::Raycast({0, 5, -3}, Forward, 9));
    // The second call must add nothing: 4 / 2 gives a speed of 2, so a chunk gets from 0.3 to 2.3
    // in a second, where a doubled push would take it to 4.3.
    for (int twice = 0; twice < 2; ++twice) pieces->Explode({0, 5, 0}, 4);
    world.Frames(50);
    EXPECT_NEAR(chunks[0]->transform()->position().x, -2.3f, 0.05f); // 4 / 2 kg for a second
    EXPECT_NEAR(chunks[1]->transform()->position().x, 2.3f, 0.05f);

    auto rest = chunks[1]->transform()->position();
    // Shows that the chunk can be hit before Freeze, without which the miss afterwards would prove
    // nothing.
    EXPECT_TRUE(physics::Raycast(rest - 3.f * Forward, Forward, 9));
    pieces->Freeze();
    world.Frames(10);
    EXPECT_EQ(chunks[1]->transform()->position(), rest);
    EXPECT_FALSE(physics::Raycast(rest - 3.f * Forward, Forward, 9));
}

} // namespace
} // namespace platform
