#include "city/pavement.h"

#include "app/resource_manager.h"
#include "city/city_helper.h"
#include "platform/scene/object.h"

namespace Tessar::OpenCity::Build {

using platform::Vector3;

void AddPavements(platform::Ref<platform::Transform> road, const std::array<bool, 4>& open, int number) {
    constexpr float FromMiddle = 4.75f;
    constexpr int Kinds = 3, North = 1, South = 4, Beside = 7; // numbers of the first template of each
    auto [up, down, left, right] = open;
    struct Side {
        bool isClosed;
        Vector3 place;
        float heading;
        int first;
        bool west, east; // its ends, before it is turned
    };
    for (auto& side :
         {Side{!up, {0, 0, FromMiddle}, 0, North, left, right}, Side{!down, {0, 0, -FromMiddle}, 0, South, left, right},
          Side{!left, {-FromMiddle, 0, 0}, -90, Beside, down, up},
          Side{!right, {FromMiddle, 0, 0}, 90, Beside, up, down}}) {
        int kind = side.first + (number++ % Kinds + Kinds) % Kinds;
        if (!side.isClosed) continue;
        auto path = CityHelper::PathInStyle("Prefabs/OpenWold/City01/{0}/Pavement_{1}.prefab", kind);
        auto pavement = ResourceManager::Instance().Instantiate(path, road);
        if (!pavement) return; // told by the loader
        pavement->transform()->SetPosition(road->position() + side.place);
        pavement->transform()->SetEulerAngles({0, side.heading, 0});
        // Where the street turns there is no room, and a parked car could close the way to a door.
        for (auto [name, goesOn] :
             {std::pair{"West", side.west}, {"East", side.east}, {"Parked", side.west && side.east}})
            if (auto end = pavement->transform()->Find(name); end && !goesOn) end->gameObject()->Destroy();
    }
}

} // namespace Tessar::OpenCity::Build
