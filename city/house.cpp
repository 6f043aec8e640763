#include "city/house.h"

#include <cmath>
#include <utility>

#include "app/data/city_tables.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "city/city_helper.h"
#include "platform/core/time.h"
#include "platform/render/camera.h"
#include "platform/scene/object.h"
#include "units/player.h"

namespace Tessar::OpenCity::Build {

using platform::Vector3;

bool CanHaveEntrance(const CityBuildCo& build) {
    return build.type == 1 && build.copyStyle >= 1 && build.width == 1 && build.hight == 1;
}

// ---- sinking

float Sinks::SouthEnd() const {
    auto place = footprint->LocalToWorld();
    return footprint->position().z - (std::abs(place[0].z) + std::abs(place[2].z)) / 2;
}

// Cutscenes look along the streets, where low walls would be all there is of the town.
bool Sinks::IsSeenFromAbove() const {
    constexpr float Steep = 0.5f; // the sine of 30 degrees
    auto camera = platform::Camera::Main();
    if (!camera || camera->transform()->forward().y < -Steep) return true;
    auto inside = footprint->InverseTransformPoint(camera->transform()->position());
    return std::abs(inside.x) < 0.55f && std::abs(inside.z) < 0.55f;
}

void Sinks::OnFrame() {
    constexpr float Seconds = 0.25f, Margin = 0.3f, Far = 40;
    auto hero = GameContext::hero;
    if (!hero || !footprint) return;
    auto place = hero->transform()->position();
    float beyond = place.z - SouthEnd();
    bool isFromAbove = IsSeenFromAbove(), isCut = isFromAbove != std::exchange(isSeenFromAbove_, isFromAbove);
    isSunk_ = isFromAbove && (staysLow || beyond > (isSunk_ ? -Margin : 0.0f));
    float wanted = isSunk_ ? 0.0f : 1.0f;
    if (height_ == wanted) return;
    bool isSeen = !isCut && height_ >= 0 && platform::Distance(place, footprint->position()) < Far;
    float step = isSeen ? platform::time::Delta() / Seconds : 1;
    height_ = isSunk_ ? std::max(height_ - step, 0.0f) : std::min(std::max(height_, 0.0f) + step, 1.0f);
    Show();
}

void Sinks::Show() {
    constexpr float LowWalls = 0.28f; // as a part of the whole height
    if (whole) {
        whole->gameObject()->SetActive(height_ > 0 || !low);
        whole->SetLocalScale({1, LowWalls + (1 - LowWalls) * height_, 1});
    }
    if (low) low->gameObject()->SetActive(height_ < 1);
}

// ---- its size

namespace {

// What was made for a rectangle of that size around its origin covers this one.
void Cover(platform::Ref<platform::Transform> part, Vector3 middle, Vector3 size, Vector3 madeFor = Vector3(1)) {
    if (!part) return;
    part->SetLocalPosition({middle.x, part->localPosition().y, middle.z});
    part->SetLocalScale({size.x / madeFor.x, part->localScale().y, size.z / madeFor.z});
}

// North 0, east 1, south 2, west 3.
int LooksTo(const House& house, House::Side side) {
    int turn = platform::RoundToInt(house.transform()->eulerAngles().y / 90);
    return ((side + turn) % 4 + 4) % 4;
}

} // namespace

// Of a house that looks elsewhere one would see nothing but its roof.
void House::OnStart() {
    constexpr int South = 2;
    for (auto side : {Front, Right, Back, Left})
        if (LooksTo(*this, side) == South && sides_[side] != Beside::Building) return;
    for (auto& part : gameObject()->GetComponentsInChildren<Sinks>(true)) part->staysLow = true;
}

void House::Fit(const std::array<Beside, 4>& sides) {
    sides_ = sides;
    auto reach = [&](Side side) {
        return side == Front && front > 0 ? front : sides[side] == Beside::Street ? ToStreet : ToCell;
    };
    float north = reach(Front), east = reach(Right), south = reach(Back), west = reach(Left);
    Vector3 size(east + west, 1, north + south), middle((east - west) / 2, 0, (north - south) / 2);
    auto part = [&](const char* path) { return transform()->Find(path); };
    Cover(part("Solid"), middle, size);
    Cover(part("Whole/Body"), middle, size, {2 * ToCell, 1, ToCell + ToStreet});
    Cover(part("Low/Floor"), middle, size);
    for (auto* path : {"Whole/Front", "Low/Room"})
        if (auto face = part(path)) face->SetLocalPosition({0, 0, north});

    // Low walls are 1 long. Those of the front end at its door. Where a neighbour's stands at the same place, the larger
    // one encloses the other, so that they don't flicker.
    constexpr float HalfDoor = 1.2f, Larger[] = {0.02f, 0.04f, 0, 0.01f}; // by the direction in which they look
    auto wall = [&](const char* path, Side side, float x, float z, float length) {
        auto it = part(path);
        if (!it) return;
        float larger = Larger[LooksTo(*this, side)];
        it->SetLocalPosition({x, it->localPosition().y, z});
        it->SetLocalScale({length + larger, 1 + larger, 1 + larger});
    };
    wall("Low/FrontWest", Front, -(west + HalfDoor) / 2, north, west - HalfDoor);
    wall("Low/FrontEast", Front, (east + HalfDoor) / 2, north, east - HalfDoor);
    wall("Low/Back", Back, middle.x, -south, size.x);
    wall("Low/East", Right, east, middle.z, size.z);
    wall("Low/West", Left, -west, middle.z, size.z);

    auto whole = part("Whole");
    if (!whole) return;
    for (auto [side, place, heading, length] : {std::tuple{Right, Vector3(east, 0, middle.z), 90.0f, size.z},
                                                {Back, Vector3(middle.x, 0, -south), 180.0f, size.x},
                                                {Left, Vector3(-west, 0, middle.z), -90.0f, size.z}}) {
        if (sides[side] == Beside::Building) continue;
        auto face = ResourceManager::Instance().Instantiate(
            CityHelper::PathInStyle("Prefabs/OpenWold/City01/{0}/Side_{1}.prefab", 1 + side % 2), whole);
        if (!face) return; // told by the loader
        face->transform()->SetLocalPosition(place);
        face->transform()->SetLocalEulerAngles({0, heading, 0});
        face->transform()->SetLocalScale({std::min(length / (2 * ToCell), 1.0f), 1, 1}); // behind a forecourt
    }
}

} // namespace Tessar::OpenCity::Build

RECORD(Tessar::OpenCity::Build::Sinks)
RECORD(Tessar::OpenCity::Build::House)
