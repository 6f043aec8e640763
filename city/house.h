#pragma once

#include <array>

#include "platform/scene/component.h"

namespace Tessar {
struct CityBuildCo;
}

namespace Tessar::OpenCity::Build {

// A house of one cell, below which there may be a dungeon.
bool CanHaveEntrance(const CityBuildCo& build);

// Whole only while the hero is south of it. Once he is beside or north of it, it sinks and shows what is inside, so that
// it never hides him from above.
class Sinks : public platform::Component {
public:
    platform::Ref<platform::Transform> whole,
        low;                                      // what is seen before and after; without `low` a flat `whole` remains
    platform::Ref<platform::Transform> footprint; // covers its place with a size of 1 by 1, scaled
    bool staysLow = false;                        // it has nothing to show that looks south

    void OnFrame() override;
    FIELDS_OF(Sinks, platform::Component, whole, low, footprint, staysLow)

private:
    float SouthEnd() const;
    bool IsSeenFromAbove() const;
    void Show();
    float height_ = -1; // 1 is whole, 0 sunk; below 0 before it was shown for the first time
    bool isSunk_ = false, isSeenFromAbove_ = true;
};

// Reaches out over the rim of its cell on all sides where a street runs.
class House : public platform::Component {
public:
    enum Side { Front, Right, Back, Left }; // of someone who looks out of the door
    enum class Beside { Building, Street, Place };
    static constexpr float ToCell = 7.5f, ToStreet = 9.4f; // from its middle

    float front = 0; // where its front stands; 0: as the others

    void Fit(const std::array<Beside, 4>& sides); // what lies there, in the order of Side
    void OnStart() override;
    FIELDS_OF(House, platform::Component, front)

private:
    std::array<Beside, 4> sides_{Beside::Street};
};

} // namespace Tessar::OpenCity::Build
