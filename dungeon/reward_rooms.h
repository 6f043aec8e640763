#pragma once
// Rooms where crates stand.

#include "dungeon/crate.h"
#include "dungeon/event_room.h"

namespace platform {
class Animator;
}

namespace Tessar {

class DropObject;

// One crate, that opens when the hero comes close.
class CrateRoom : public EventRoom {
public:
    CrateType crateType = CrateType::SpecifyDrop;
    platform::Ref<Crate> curCrate; // shut while he is elsewhere

    void Generate() override;
    void Enter() override;
    void Exit() override;
};

// Three open crates, and he may keep what is in one.
class CrateSelectRoom : public EventRoom {
public:
    void Generate() override;
    void Select(); // the one where he stands

private:
    static constexpr int Crates = 3;
    void TriggerEnter(const std::any& extraParam, platform::Ref<platform::Collider> other); // the crate's index
    void TriggerExit(const std::any& extraParam, platform::Ref<platform::Collider> other);

    platform::Ref<EngineNative::TriggerWrapper> _collisionWrappers[Crates];
    platform::Ref<DropObject> _crateItems[Crates]; // null where there is nothing
    int _selectIndex = -1;                         // -1: he stands at none
};

} // namespace Tessar
