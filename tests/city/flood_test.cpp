// Whole cities as they stand in the scene: the hero can walk to whatever there is, and nowhere else.

#include <set>

#include "app/data/city_tables.h"
#include "app/data/data_loader.h"
#include "app/game.h"
#include "app/resource_manager.h"
#include "city/city_area_block_manager.h"
#include "foundation/game_const.h"
#include "foundation/random_mananger.h"
#include "platform/core/random.h"
#include "platform/physics/collider.h"
#include "platform/scene/layers.h"
#include "tests/support/whole_game.h"

namespace Tessar::OpenCity {
namespace {

using platform::Vector3;

// Half units of floor. Whatever stands there is put in once, so that thousands of cities take seconds.
class Floor {
public:
    static constexpr float Step = 0.5f, Radius = 0.35f; // of the hero

    // Both rims get points, hence the 1: from 0 to 10 there are 21 of them, not 20.
    Floor(Vector3 low, Vector3 high)
        : low_(low), width_(static_cast<int>((high.x - low.x) / Step) + 1),
          depth_(static_cast<int>((high.z - low.z) / Step) + 1), cells_(static_cast<size_t>(width_) * depth_, Free) {}

    // Marks the points where the hero's body would touch the solid. Only free points are tested,
    // which saves work where solids overlap, but also means that a walked point stays walked: add
    // everything before WalkFrom.
    void Add(const platform::Collider& solid) {
        auto shape = solid.WorldShape();
        auto bounds = platform::physics::BoundsOf(shape);
        // The body reaches down to 0.25, so without this line a kerb 0.4 high would block him.
        if (bounds.max.y < 0.55f) return; // he steps over it
        // The margin of 1 is more than his radius and half a step together, 0.35 + 0.25, so that
        // no point he could touch is left out.
        auto from = Index(bounds.min - Vector3(1)), to = Index(bounds.max + Vector3(1));
        for (int x = std::max(from.x, 0); x <= std::min(to.x, width_ - 1); ++x)
            for (int z = std::max(from.y, 0); z <= std::min(to.y, depth_ - 1); ++z)
                if (At(x, z) == Free && platform::physics::Overlap(Body(x, z), shape)) At(x, z) = Solid;
    }
    // Floods the free points from the start, by sides and not by corners. A point is marked before
    // it is queued, so it is queued once. If the start is solid, nothing is walked and `leaves`
    // stays false.
    void WalkFrom(Vector3 start) {
        std::vector<Pt> reached;
        auto reach = [&](Pt pt) {
            if (pt.x < 0 || pt.y < 0 || pt.x >= width_ || pt.y >= depth_) {
                leaves = true;
            } else if (At(pt.x, pt.y) == Free) {
                At(pt.x, pt.y) = Walked;
                reached.push_back(pt);
            }
        };
        reach(Index(start));
        // The list grows while it is read, so it is read by index; iterators would not survive the
        // growth.
        for (size_t i = 0; i < reached.size(); ++i)
            for (Pt step : {Pt{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) reach(reached[i] + step);
    }
    // Anything but solid will do, so it answers the same before and after the walk. The place must
    // lie on the floor, for the index isn't checked here.
    bool IsFree(Vector3 place) const {
        Pt at = Index(place);
        return cells_[static_cast<size_t>(at.x) * depth_ + at.y] != Solid;
    }
    // He comes that near.
    bool Reaches(Vector3 place, float within) const {
        // Takes a square of points, each end rounded to the nearest. Around a point of the grid,
        // 0.3 thus takes in its neighbours at 0.5 too.
        auto from = Index(place - Vector3(within)), to = Index(place + Vector3(within));
        for (int x = std::max(from.x, 0); x <= std::min(to.x, width_ - 1); ++x)
            for (int z = std::max(from.y, 0); z <= std::min(to.y, depth_ - 1); ++z)
                if (cells_[static_cast<size_t>(x) * depth_ + z] == Walked) return true;
        return false;
    }
    // The hero has come to `trigger`, and barriers close the area around him. Tells where that parts him from its middle.
    std::optional<Vector3> FindTrap(Vector3 low, Vector3 high, Vector3 middle,
                                    const platform::physics::Bounds& trigger) {
        constexpr float Barrier = 0.5f; // half its thickness
        // His middle can't come nearer to the rim of the closed area than 0.85, half a barrier and
        // his radius, so the search is kept that far inside.
        Pt from = Index(low + Vector3(Barrier + Radius)), to = Index(high - Vector3(Barrier + Radius));
        int depth = to.y - from.y + 1;
        std::vector<bool> seen(static_cast<size_t>(to.x - from.x + 1) * depth);
        std::vector<Pt> reached;
        // Goes only over points that WalkFrom has walked, so that must have run before.
        auto reach = [&](Pt pt) {
            if (pt.x < from.x || pt.y < from.y || pt.x > to.x || pt.y > to.y || At(pt.x, pt.y) != Walked) return;
            // An element of vector<bool> comes as a proxy, so setting `is` writes into `seen`. As
            // a plain bool it would be a copy, no point would count as seen, and the search would
            // not end.
            auto is = seen[static_cast<size_t>(pt.x - from.x) * depth + pt.y - from.y];
            if (!is) reached.push_back(pt);
            is = true;
        };
        // Something may stand in the very middle, so it starts from the first walked point within
        // three steps, 1.5 units, to each side. If there is none, whatever he walked at the
        // trigger counts as parted from it.
        Pt around = Index(middle);
        for (int x = -3; x <= 3 && reached.empty(); ++x)
            for (int z = -3; z <= 3 && reached.empty(); ++z) reach(around + Pt{x, z});
        for (size_t i = 0; i < reached.size(); ++i)
            for (Pt step : {Pt{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) reach(reached[i] + step);

        // He sets off the trigger with his rim, not his middle, so it is widened by his radius.
        // Each walked point in it that lies between the barriers must have been seen from the
        // middle.
        Pt first = Index(trigger.min - Vector3(Radius)), last = Index(trigger.max + Vector3(Radius));
        for (int x = std::max(first.x, from.x); x <= std::min(last.x, to.x); ++x)
            for (int z = std::max(first.y, from.y); z <= std::min(last.y, to.y); ++z)
                if (At(x, z) == Walked && !seen[static_cast<size_t>(x - from.x) * depth + z - from.y])
                    return low_ + Vector3(static_cast<float>(x), 0, static_cast<float>(z)) * Step;
        return {};
    }
    bool leaves = false; // he gets over the rim

private:
    enum Kind : char { Free, Solid, Walked };
    char& At(int x, int z) { return cells_[static_cast<size_t>(x) * depth_ + z]; }
    // Rounds to the nearest point: with the low corner at 0, 0.7 gives 1 and 0.8 gives 2. The
    // floor keeps places beyond the low rim negative, where a bare cast would turn -0.1 into 0 and
    // put them on the rim. The y of the result counts along z.
    Pt Index(Vector3 place) const {
        return {static_cast<int>(std::floor((place.x - low_.x) / Step + 0.5f)),
                static_cast<int>(std::floor((place.z - low_.z) / Step + 0.5f))};
    }
    // An upright capsule from 0.25 to 2.15 above zero: 0.6 and the radius to both sides of 1.2.
    platform::physics::Shape Body(int x, int z) const {
        return {.center = {low_.x + static_cast<float>(x) * Step, 1.2f, low_.z + static_cast<float>(z) * Step},
                .half = {0, 0.6f, 0},
                .radius = Radius};
    }
    Vector3 low_;
    int width_, depth_;
    // Sized from the width and depth, so it must stay declared after them.
    std::vector<char> cells_;
};

struct FloodTest : WholeGame {
    FloodTest() {
        Start();
        FramesUntil(1, [] { return GameContext::game != nullptr; });
    }
    CityAreaBlockManager& city() { return CityAreaBlockManager::Instance(); }

    void Build(int cityId, int seed) {
        // Both generators are seeded before anything is drawn, so that a seed named in a failure
        // gives the same city again.
        RandomMananger::Instance().Init(seed);
        platform::random::Seed(seed);
        OpenCityConfig config;
        config.areaBlockNum = 3;
        city().Init(config, cityId);
        city().InitialAreaBlockData();
        for (auto& block : city().Data->AreaBlocks) // the bosses themselves are in nobody's way
            for (auto& [pt, vo] : *block.gridVos)
                if (vo.type == SpAreaType::Boss) block.gridVos->Find(pt)->bossId = 0;
        // Comes after the boss ids are cleared, since the objects are made from that data.
        city().GenInitialAreaBlockEntity();
    }

    // An ambush closes its cells of street. He must get to the middle of each, wherever it began.
    std::optional<std::string> FindTrap(Floor& floor) {
        auto root = platform::scenes::FindActive("CityBattleRoot");
        for (auto& trigger : root->GetComponentsInChildren<platform::BoxCollider>()) {
            if (!trigger->gameObject()->name().starts_with("BattleTriggerSize_")) continue;
            constexpr float Half = CityVo::CellSize / 2;
            auto bounds = platform::physics::BoundsOf(trigger->WorldShape());
            Vector3 middle = trigger->transform()->position(), size = bounds.max - bounds.min;
            constexpr float Kerb = 3.9f; // from the middle of the road
            // An ambush narrower than the road would leave a gap beside it.
            EXPECT_GT(std::min(size.x, size.z) / 2, Kerb) << "one can walk past it on the road";
            // Half a cell along the axis on which the ambush is longer than one cell, else
            // nothing. Added to half a cell it gives the half size of the closed area; added to or
            // taken from the middle it gives the middles of the single cells.
            Vector3 more{size.x > CityVo::CellSize ? Half : 0, 0,
                         size.z > CityVo::CellSize ? Half : 0}; // than one cell
            Vector3 corner = Vector3(Half, 0, Half) + more;
            // Where `more` is 0 the signs change nothing: an ambush of one cell is tried four
            // times from the same middle, one of two cells twice from each.
            for (auto way : {Vector3(1, 0, 1), {1, 0, -1}, {-1, 0, 1}, {-1, 0, -1}})
                if (auto trap = floor.FindTrap(middle - corner, middle + corner, middle + more * way, bounds))
                    return fmt::format("{} {}", trap->x, trap->z);
        }
        return {};
    }

    // What is wrong with the city; nothing when all is well.
    std::string Judge() {
        // Puts the solids on the floor, lets the hero walk, then asks what he reached. It stops at
        // the first thing wrong, so the order decides what is reported.
        Vector3 low(0), high(0);
        float half = static_cast<float>(city().Data->CellCount()) * CityVo::CellSize / 2;
        for (auto& block : city().Data->AreaBlocks) {
            low = glm::min(low, city().BlockCenter(block) - Vector3(half));
            high = glm::max(high, city().BlockCenter(block) + Vector3(half));
        }
        Floor floor(low, high);
        // What blocks the player by the rules of the layers, less the ground, which carries him.
        uint32_t obstacles = platform::layers::GetRules().blockedBy[GameLayer::Player] & ~(1u << GameLayer::Ground);
        auto add = [&](platform::SceneObject& object) {
            for (auto& solid : object.GetComponentsInChildren<platform::Collider>())
                if (!solid->isTrigger && platform::layers::Has(obstacles, solid->gameObject()->layer()))
                    floor.Add(*solid);
        };
        for (size_t i = 0; i < city().Data->AreaBlocks.size(); ++i)
            add(*city().GetAreaBlockEntity(static_cast<int>(i))->gameObject());
        if (auto root = platform::scenes::FindActive("CityBattleRoot")) add(*root);
        // Enemy points are tested with the hero's own body, after all solids are in.
        if (auto root = platform::scenes::FindActive("CityBattleRoot"))
            for (auto& part : root->GetComponentsInChildren<platform::Transform>())
                if (part->gameObject()->name().starts_with("Point_") && !floor.IsFree(part->position()))
                    return "an enemy would appear in something at " + part->parent()->parent()->gameObject()->name() +
                           "/" + part->gameObject()->name();
        floor.WalkFrom(Vector3(0));
        // Comes before the other questions about his way: with no walk from here, they would blame
        // streets and doors that are in order.
        if (!floor.Reaches(Vector3(0), 0.3f)) return "something stands where the hero arrives";
        if (floor.leaves) return "one can leave the city";
        if (auto trap = FindTrap(floor)) return "an ambush locks the hero into a corner at " + *trap;

        for (auto& block : city().Data->AreaBlocks) {
            for (auto& [pt, vo] : *block.gridVos) {
                auto where = " at " + pt.ToString() + " in block " + std::to_string(block.id);
                auto grid = city().GetCityGrid(block, pt);
                if (!grid) continue;
                auto middle = grid->transform()->position();
                // A street needn't be free in its very middle, so 1.5 will do; a boss must be
                // reached within 0.5, while a wide place counts from 6 away.
                if (vo.type == SpAreaType::Road && !floor.Reaches(middle, 1.5f)) return "a street is closed" + where;
                if (vo.type == SpAreaType::Boss && !floor.Reaches(middle, 0.5f)) return "no way to a boss" + where;
                if (vo.type == SpAreaType::SpBuild && vo.width > 1 && !floor.Reaches(middle, 6))
                    return "no way to a place" + where;
                auto lift = grid->transform()->Find("BossCopyEnter");
                auto way = lift ? lift : grid->transform()->Find("PortalPoint");
                // He must get to a spot 0.6 before the entrance, on the side it faces, not into
                // the entrance itself.
                if (vo.copy.id > 0 && way && !floor.Reaches(way->position() + way->forward() * 0.6f, 0.5f))
                    return (lift ? "a lift is blocked" : "a way down is blocked") + where;
                // It must be active just where there is something to enter and the block's id is
                // 1; with another id it must be off even if there is. Type 11 is exempt.
                if (way && way->gameObject()->activeSelf() != (vo.copy.id > 0 && block.id == 1) &&
                    grid->config->type != 11)
                    return "a light over a door that leads nowhere, or none over one that does" + where;
                if (auto door = grid->transform()->Find("city_door"))
                    if (!floor.Reaches(door->position() - Vector3(0, 0, 1.2f), 0.5f)) return "no way to the safe house";
            }
        }
        return "";
    }
};

TEST_F(FloodTest, TheHeroCanWalkToAllThatThereIs) {
    for (int seed = 1; seed <= 100; ++seed) {
        // Seeds 1 to 5 give cities 2, 3, 4, 5 and 1, so a hundred seeds try each city twenty
        // times.
        Build(seed % 5 + 1, seed);
        EXPECT_EQ(Judge(), "") << "city " << seed % 5 + 1 << ", seed " << seed;
        city().ClearAllEntity();
        Frame(); // with its end the city before is really gone
    }
}

} // namespace
} // namespace Tessar::OpenCity
