#pragma once

#include "platform/core/delegate.h"
#include "platform/scene/object.h"

namespace platform {
class Animator;
}

namespace Tessar {

enum class CrateType { WEAPON, SUPPLY, DRUG, SpecifyDrop, CHALLENGE };
ENUM_NAMES(CrateType, WEAPON, SUPPLY, DRUG, SpecifyDrop, CHALLENGE)

// A crate that opens when the hero comes close, and spills its reward. Disabled it doesn't look out for him.
class Crate : public platform::Component {
public:
    platform::Ref<platform::Animator> animator;
    Tessar::CrateType crateType = {};
    bool hasOpened = false;
    platform::Ref<platform::Transform> itemPos;   // where the reward comes out; or null
    platform::Ref<platform::SceneObject> _effect; // its glow while it is shut; or null
    platform::Action Opened;                      // somebody is told when its reward is about to come out
    int DropId = 0; // what is in it: a Drop row for SpecifyDrop, below the city an OpenWorldRoomCrateDrop row

    void Init();                             // finds its parts
    void ResetCrate(Tessar::CrateType type); // shut again, with something else in it
    void OpenCrate();
    void StandOpen();        // and empty: its reward was had before
    void CreateInsertItem(); // the reward, as the lid is up
    void TrainingDrop();     // by the kind of run and of crate
    void CityRoomCrateDrop();
    void CitySpecifyDrop();

    void OnCreate() override;
    void OnFrame() override;
    FIELDS_OF(Crate, platform::Component)

private:
    platform::Vector3 ItemPlace() const;
};

} // namespace Tessar
