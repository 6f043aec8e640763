#pragma once
// The ground around an origin as polygons, for a NavigationPlane. Each obstacle has polygons of its own, so that
// switching one that stands alone needs no new mesh.

#include <memory>
#include <vector>

#include "platform/core/math.h"

class dtNavMesh;
class dtNavMeshQuery;

namespace platform::navigation {

struct Footprint { // of an obstacle, seen from above
    Vector2 center{0}, half{0};
    float heading = 0; // degrees
    bool Near(const Footprint& o) const;
};

class Mesh {
public:
    Mesh(Vector2 size, float unitRadius, std::vector<Footprint> obstacles);
    ~Mesh();

    const std::vector<Footprint>& Obstacles() const { return obstacles_; }
    // It has the polygons of ground that others block, too: without it a new mesh is needed.
    bool CoversOthers(size_t obstacle) const { return coversOthers_[obstacle]; }
    void SetBlocked(const std::vector<bool>& blocked); // for each obstacle
    std::vector<Vector3> FindPath(Vector3 from, Vector3 to) const;

private:
    void Build(Vector2 size);
    int FindOwner(int area, Vector2 point) const; // of a polygon: an obstacle, or -1

    float unitRadius_; // the distance that ways keep from obstacles and from the rim
    std::vector<Footprint> obstacles_;
    std::vector<std::vector<unsigned>> polygons_; // of each obstacle
    std::vector<bool> blocked_, coversOthers_;
    std::unique_ptr<dtNavMesh, void (*)(dtNavMesh*)> mesh_;
    std::unique_ptr<dtNavMeshQuery, void (*)(dtNavMeshQuery*)> query_;
};

} // namespace platform::navigation
