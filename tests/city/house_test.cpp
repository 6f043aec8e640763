// Houses fit what lies around them.

#include <bit>
#include <cmath>

#include "app/resource_manager.h"
#include "city/house.h"
#include "platform/render/renderer.h"
#include "tests/city/in_the_city.h"

namespace Tessar::OpenCity::Build {
namespace {

using platform::Vector3;
using HouseTest = InTheCity;
using Beside = House::Beside;

// The ground that a part covers, 1 by 1 by itself.
struct Ground {
    // The first and third columns of the matrix are the part's own x and z axes with their scale.
    // Their absolute shares along the world's axes give the size after turning: 10 by 4, turned by
    // 90 degrees, covers 4 by 10.
    explicit Ground(platform::Transform& part, Vector3 size) {
        auto place = part.LocalToWorld();
        Vector3 half = Vector3(std::abs(place[0].x) * size.x + std::abs(place[2].x) * size.z, 0,
                               std::abs(place[0].z) * size.x + std::abs(place[2].z) * size.z) /
                       2.0f;
        low = part.position() - half;
        high = part.position() + half;
    }
    // The length both have in common along one axis, negative when there is a gap. They overlap
    // only if it is positive for x and z alike.
    float Shared(const Ground& other, int axis) const {
        return std::min(high[axis], other.high[axis]) - std::max(low[axis], other.low[axis]);
    }
    Vector3 low, high;
};

TEST_F(HouseTest, WhatOneSeesOfItsSidesStandsAtItsWalls) {
    for (auto* path :
         {"Prefabs/OpenWold/City01/House/House.prefab", "Prefabs/OpenWold/City01/House/BossEntrance.prefab"})
        for (int turn = 0; turn < 4; ++turn)
            for (int streets = 0; streets < 8; ++streets) { // to its right, behind it and to its left
                SCOPED_TRACE(std::string(path) + " " + std::to_string(turn) + " " + std::to_string(streets));
                auto object = ResourceManager::Instance().Instantiate(path);
                object->transform()->SetEulerAngles({0, 90.0f * static_cast<float>(turn), 0});
                // Each bit stands for one side: 5 is 1 + 4, streets to the right and left and a
                // building behind. The front has a street in all cases.
                auto beside = [&](int bit) { return streets & bit ? Beside::Street : Beside::Building; };
                object->GetComponent<House>()->Fit({Beside::Street, beside(1), beside(2), beside(4)});
                Ground walls(*object->transform()->Find("Solid"), Vector3(1));
                auto whole = object->transform()->Find("Whole");
                int sides = 0;
                for (int i = 0; i < whole->ChildCount(); ++i) {
                    auto side = whole->GetChild(i);
                    if (!side->gameObject()->name().starts_with("Side")) continue;
                    ++sides;
                    constexpr float Length = 15;
                    // A face has length but no depth, so only the axis along it can be compared
                    // with the walls.
                    Ground face(*side, {Length, 1, 0});
                    int along = std::abs(side->right().x) > 0.5f ? 0 : 2;
                    EXPECT_GT(face.low[along], walls.low[along] - 0.01f);
                    EXPECT_LT(face.high[along], walls.high[along] + 0.01f);
                    // Equal gaps at both ends: the side is centred on its wall, not merely within
                    // it.
                    EXPECT_NEAR(face.low[along] - walls.low[along], walls.high[along] - face.high[along], 0.01f);
                }
                // One side for each street besides the front: 5 must give two.
                EXPECT_EQ(sides, std::popcount(static_cast<unsigned>(streets)));
                object->Destroy();
            }
}

TEST_F(HouseTest, LowWallsAtTheSamePlaceDifferInHeight) { // or they flicker
    struct Wall {
        platform::Ref<platform::SceneObject> house;
        Ground ground;
        float height;
        bool isAlongX;
    };
    std::vector<Wall> walls;
    for (auto& grid : city().GetAreaBlockEntity(0)->CityGrids)
        for (auto& part : grid->gameObject()->GetComponentsInChildren<platform::MeshRenderer>(true)) {
            if (part->mesh.path() != "Models/City/House/LowWall.mesh") continue;
            auto place = part->transform();
            walls.push_back({grid->gameObject(), Ground(*place, {1, 1, 0.44f}), place->localScale().y,
                             std::abs(place->right().x) > 0.5f});
        }
    // With few walls found, say after the mesh has moved, the comparison below would pass without
    // comparing anything.
    ASSERT_GT(walls.size(), 100u);
    int meetings = 0;
    // Each pair is taken once, as j starts after i.
    for (size_t i = 0; i < walls.size(); ++i)
        for (size_t j = i + 1; j < walls.size(); ++j) {
            auto &a = walls[i], &b = walls[j];
            constexpr float Touch = 0.05f; // those in one line only touch
            // Walls of one house aren't compared, and two houses must share at least 0.05 along
            // both x and z to count as meeting.
            if (a.house == b.house || a.ground.Shared(b.ground, 0) < Touch || a.ground.Shared(b.ground, 2) < Touch)
                continue;
            bool areYards = a.height < 1 && b.height < 1; // all of one colour
            if (areYards) continue;
            ++meetings;
            // Heights of 1.20 and 1.21 are far enough apart, 1.200 and 1.203 are not.
            EXPECT_GT(std::abs(a.height - b.height), 0.005f)
                << a.house->name() << " and " << b.house->name() << " at " << a.ground.low.x << ' ' << a.ground.low.z;
        }
    // Makes sure that the heights were compared often enough to mean something.
    EXPECT_GT(meetings, 50);
}

} // namespace
} // namespace Tessar::OpenCity::Build
