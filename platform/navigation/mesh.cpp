/*
 * Builds a flat navigation mesh with Recast once and answers path queries on it with Detour.
 * Obstacles aren't cut out: each is marked as an area of its own, so its ground becomes separate
 * polygons whose owner is remembered. SetBlocked then closes or opens an obstacle by changing the
 * flags of its polygons, without a new build, and FindPath walks only over polygons flagged as
 * free. If building fails, that is logged and paths come back empty.
 */
#include "platform/navigation/mesh.h"

#include <algorithm>
#include <cmath>
#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/DetourNavMeshQuery.h>
#include <recastnavigation/Recast.h>
#include <utility>

#include "platform/core/log.h"

namespace platform::navigation {
namespace {

constexpr float CellSize = 0.4f, CellHeight = 0.2f;
constexpr float Deviation = 0.8f; // of an outline, cells: the steps of a slanting side become one edge
constexpr float UnitHeight = 2;
// Obstacles take the areas 1 to 61, next to 62 and 63 for free ground and 0, which Recast keeps
// for ground that can't be walked on. Detour stores an area in six bits, so there is no room for
// more.
constexpr int Areas = 61;                                  // that obstacles can be told apart by
constexpr unsigned char Even = RC_WALKABLE_AREA, Odd = 62; // parts of free ground
constexpr uint16_t Free = 1, Blocked = 2;                  // polygon flags
constexpr int MostPolygons = 256, MostCorners = 64;
constexpr float Reach = 2, ReachUp = 4; // how far beside the mesh a start or goal may be

// Turns a ground vector about the vertical axis; its y stands for the world's z.
Vector2 Turn(Vector2 v, float heading) {
    Vector3 turned = AngleAxis(heading, Up) * Vector3{v.x, 0, v.y};
    return {turned.x, turned.z};
}

// Makes a free function of Recast a deleter type, so that every early return from Build releases
// the intermediate results.
template <class T, void (*Free)(T*)> struct Freeing {
    void operator()(T* object) const { Free(object); }
};
template <class T, void (*Free)(T*)> using Held = std::unique_ptr<T, Freeing<T, Free>>;

} // namespace

bool Footprint::Near(const Footprint& o) const {
    auto near = [](Vector2 a, Vector2 b) { return Length(a - b) < 0.01f; };
    return near(center, o.center) && near(half, o.half) && std::abs(DeltaAngle(heading, o.heading)) < 0.1f;
}

Mesh::Mesh(Vector2 size, float unitRadius, std::vector<Footprint> obstacles)
    : unitRadius_(unitRadius), obstacles_(std::move(obstacles)), polygons_(obstacles_.size()),
      blocked_(obstacles_.size()), coversOthers_(obstacles_.size()), mesh_(dtAllocNavMesh(), dtFreeNavMesh),
      query_(dtAllocNavMeshQuery(), dtFreeNavMeshQuery) {
    Build(size);
}
Mesh::~Mesh() = default;

void Mesh::Build(Vector2 size) {
    rcContext context(false);
    Vector2 half = size / 2.f;
    const float min[] = {-half.x, -1, -half.y}, max[] = {half.x, 1, half.y};
    int width, depth;
    rcCalcGridSize(min, max, CellSize, &width, &depth);

    Held<rcHeightfield, rcFreeHeightField> solid(rcAllocHeightfield());
    const float corners[] = {-half.x, 0, -half.y, -half.x, 0, half.y, half.x, 0, half.y, half.x, 0, -half.y};
    const int triangles[] = {0, 1, 2, 0, 2, 3};
    const unsigned char walkable[] = {RC_WALKABLE_AREA, RC_WALKABLE_AREA};
    Held<rcCompactHeightfield, rcFreeCompactHeightfield> ground(rcAllocCompactHeightfield());
    // Each stage needs the one before it, so the chain stops at the first failure and built
    // carries that through the later steps.
    bool built = rcCreateHeightfield(&context, *solid, width, depth, min, max, CellSize, CellHeight) &&
                 rcRasterizeTriangles(&context, corners, 4, triangles, walkable, 2, *solid) &&
                 rcBuildCompactHeightfield(&context, static_cast<int>(UnitHeight / CellHeight), 1, *solid, *ground) &&
                 rcErodeWalkableArea(&context, static_cast<int>(std::ceil(unitRadius_ / CellSize)), *ground);

    for (size_t i = 0; built && i < obstacles_.size(); ++i) {
        auto& box = obstacles_[i];
        float outline[12];
        static constexpr Vector2 Sides[] = {{-1, -1}, {-1, 1}, {1, 1}, {1, -1}};
        for (int corner = 0; corner < 4; ++corner) {
            // The radius is added here instead, along the box's own axes before turning, so that a
            // unit's centre keeps its distance from the obstacle.
            Vector2 at = box.center + Turn(Sides[corner] * (box.half + unitRadius_), box.heading);
            outline[3 * corner] = at.x, outline[3 * corner + 1] = 0, outline[3 * corner + 2] = at.y;
        }
        // Comparing with the areas from before the marking shows whether this obstacle took cells
        // from an earlier one. Where two overlap, the later one gets the cells.
        std::vector<unsigned char> before(ground->areas, ground->areas + ground->spanCount);
        // Numbers repeat after 61 obstacles: the first and the 62nd both get area 1, and FindOwner
        // tells them apart by position.
        rcMarkConvexPolyArea(&context, outline, 4, -1, 1, static_cast<unsigned char>(1 + i % Areas), *ground);
        for (size_t cell = 0; cell < before.size(); ++cell)
            if (before[cell] != ground->areas[cell] && before[cell] != RC_WALKABLE_AREA) coversOthers_[i] = true;
    }

    // The time that an area takes grows with the cube of its corners, so wide ground is a chequerboard of two.
    constexpr int PartSize = 80; // cells: 32 units, so that most ground is a single part
    for (int cell = 0; built && cell < width * depth; ++cell) {
        // Column 85 in row 10 lies in part 1 + 0 and is odd; column 85 in row 90 lies in 1 + 1 and
        // is even. This has to follow the obstacles, whose overlap test knows free ground by the
        // even value alone.
        bool isOdd = (cell % width / PartSize + cell / width / PartSize) % 2 == 1;
        unsigned first = ground->cells[cell].index, end = first + ground->cells[cell].count;
        if (isOdd) std::replace(ground->areas + first, ground->areas + end, Even, Odd);
    }

    Held<rcContourSet, rcFreeContourSet> contours(rcAllocContourSet());
    Held<rcPolyMesh, rcFreePolyMesh> polygons(rcAllocPolyMesh());
    // Regions don't cross from one area into another, so each polygon carries a single area
    // number. With a smallest region size of 0, even a tiny obstacle keeps its polygons.
    built = built && rcBuildDistanceField(&context, *ground) && rcBuildRegions(&context, *ground, 0, 0, 0) &&
            rcBuildContours(&context, *ground, Deviation, 0, *contours) &&
            rcBuildPolyMesh(&context, *contours, DT_VERTS_PER_POLYGON, *polygons) && polygons->npolys > 0;
    if (!built) return log::Error("no navigation mesh of {} x {} could be built", size.x, size.y);

    // Kept as plain indices for now, as polygon references exist only once Detour has taken the
    // tile.
    std::vector<std::pair<int, unsigned>> owned; // obstacle and polygon
    for (int i = 0; i < polygons->npolys; ++i) {
        // Every polygon starts free, in step with blocked_, which starts all false.
        polygons->flags[i] = Free;
        Vector2 sum{0};
        int count = 0;
        for (auto* vertex = polygons->polys + i * 2 * polygons->nvp;
             count < polygons->nvp && vertex[count] != RC_MESH_NULL_IDX; ++count)
            sum += Vector2{polygons->verts[3 * vertex[count]], polygons->verts[3 * vertex[count] + 2]};
        // Corners are counted in cells from the mesh's lower bound. Four corners whose x adds up
        // to 60 average 15 cells, which is 6 units from that bound.
        Vector2 middle = Vector2{polygons->bmin[0], polygons->bmin[2]} + sum * (CellSize / static_cast<float>(count));
        if (int owner = FindOwner(polygons->areas[i], middle); owner >= 0) owned.emplace_back(owner, i);
    }

    dtNavMeshCreateParams parameters{};
    parameters.verts = polygons->verts;
    parameters.vertCount = polygons->nverts;
    parameters.polys = polygons->polys;
    parameters.polyFlags = polygons->flags;
    parameters.polyAreas = polygons->areas;
    parameters.polyCount = polygons->npolys;
    parameters.nvp = polygons->nvp;
    std::ranges::copy(polygons->bmin, parameters.bmin);
    std::ranges::copy(polygons->bmax, parameters.bmax);
    // These sizes are in world units, while the Recast calls above take cells.
    parameters.walkableHeight = UnitHeight;
    parameters.walkableRadius = unitRadius_;
    parameters.walkableClimb = CellHeight;
    parameters.cs = CellSize;
    parameters.ch = CellHeight;
    parameters.buildBvTree = true;
    // Passes to the mesh with DT_TILE_FREE_DATA, which frees it together with the tile.
    unsigned char* data = nullptr;
    int dataSize = 0;
    if (!dtCreateNavMeshData(&parameters, &data, &dataSize) ||
        dtStatusFailed(mesh_->init(data, dataSize, DT_TILE_FREE_DATA)) ||
        dtStatusFailed(query_->init(mesh_.get(), 2048)))
        return log::Error("no navigation mesh of {} x {} could be made", size.x, size.y);
    // A reference is the tile's base combined with the polygon's index. The const getTile is
    // needed because the other overload is private.
    auto first = mesh_->getPolyRefBase(std::as_const(*mesh_).getTile(0));
    for (auto& [owner, polygon] : owned) polygons_[static_cast<size_t>(owner)].push_back(first | polygon);
}

// Gives the index of the obstacle that a polygon of this area belongs to, or -1 for free ground.
// Only every 61st obstacle can have the area, and the one closest to the point wins.
int Mesh::FindOwner(int area, Vector2 point) const {
    if (area == Even || area == Odd) return -1;
    int owner = -1;
    float least = 0;
    for (size_t i = static_cast<size_t>(area - 1); i < obstacles_.size(); i += Areas) {
        auto& box = obstacles_[i];
        // Turning back by the heading puts the point into the box's own axes. For half sizes 2 and
        // 1, a point at (3, 0) gives (1, -1) and so a distance of 1; inside the box the distance
        // is negative and therefore wins.
        Vector2 outside = glm::abs(Turn(point - box.center, -box.heading)) - box.half;
        float distance = std::max(outside.x, outside.y);
        if (owner >= 0 && distance >= least) continue;
        owner = static_cast<int>(i);
        least = distance;
    }
    return owner;
}

// Needs one entry for each obstacle, in the constructor's order. Only changed obstacles are
// touched; after a failed build they have no polygons, so the mesh isn't used.
void Mesh::SetBlocked(const std::vector<bool>& blocked) {
    for (size_t i = 0; i < obstacles_.size(); ++i)
        if (blocked[i] != blocked_[i])
            for (auto polygon : polygons_[i]) mesh_->setPolyFlags(polygon, blocked[i] ? Blocked : Free);
    blocked_ = blocked;
}

std::vector<Vector3> Mesh::FindPath(Vector3 from, Vector3 to) const {
    if (!query_->getAttachedNavMesh()) return {}; // the ground is too small for a unit
    dtQueryFilter filter;
    filter.setIncludeFlags(Free);
    dtPolyRef start = 0, goal = 0, way[MostPolygons];
    Vector3 startAt, goalAt;
    // Half the size of the search box. The radius is added because the mesh ends that far from the
    // ground's edge and from obstacles, so a point right beside one is still found.
    const float reach[] = {Reach + unitRadius_, ReachUp, Reach + unitRadius_};
    // The filter applies here too: a start or goal within a blocked obstacle moves to the nearest
    // free polygon, and without one in reach there is no path.
    query_->findNearestPoly(&from.x, reach, &filter, &start, &startAt.x);
    query_->findNearestPoly(&to.x, reach, &filter, &goal, &goalAt.x);
    if (!start || !goal) return {};

    int length = 0, count = 0;
    query_->findPath(start, goal, &startAt.x, &goalAt.x, &filter, way, &length, MostPolygons);
    if (length == 0) return {};
    // When the goal can't be reached, Detour's way ends at the polygon it found closest to it. The
    // goal is then moved onto that polygon, so a unit goes as near as it can.
    if (way[length - 1] != goal) query_->closestPointOnPoly(way[length - 1], &goalAt.x, &goalAt.x, nullptr);
    std::vector<Vector3> corners(MostCorners);
    query_->findStraightPath(&startAt.x, &goalAt.x, way, length, &corners[0].x, nullptr, nullptr, &count, MostCorners);
    // The first corner is the start as moved onto the mesh. At most 64 come back, so a path with
    // more bends ends before its goal.
    corners.resize(static_cast<size_t>(count));
    return corners;
}

} // namespace platform::navigation
