#pragma once

#include <any>

#include "foundation/engine_object.h"

namespace platform {
class Animator;
class Collider;
} // namespace platform

namespace Tessar::EngineNative {
class TriggerWrapper;
}

namespace Tessar::OpenCity::SafeHouse {

// A small room behind a door of the city, with a way back and one to the hall. It takes the city's place.
class SafeHouse : public EngineNative::EngineObject {
public:
    platform::Ref<EngineNative::TriggerWrapper> CityTrigger, BaseTrigger; // the ways to the city and to the hall

    void Init(); // with the hero in it
    static void ToCity();
    static void ToHall();

    void CityTriggerEnter(const std::any&, platform::Ref<platform::Collider> other);
    void CityTriggerExit(const std::any&, platform::Ref<platform::Collider> other);
    void BaseTriggerEnter(const std::any&, platform::Ref<platform::Collider> other);
    void CityDoorTrigger(); // its door's animation has come to the point where it waits

private:
    platform::Ref<EngineNative::TriggerWrapper> AddWay(const char* path);
    void Leave(void (*way)());
    platform::Ref<platform::Animator> _door;
    bool _cityTriggerInit = true; // he still stands where he came in
};

} // namespace Tessar::OpenCity::SafeHouse
