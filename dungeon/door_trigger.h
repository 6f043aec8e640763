#pragma once

#include "platform/physics/collider.h"
#include "units/player_trigger.h"

namespace Tessar {

// A door that slides open for the hero when he comes near, and shuts behind him.
class DoorTrigger : public PlayerTrigger {
public:
    platform::Ref<platform::Collider> doorCollider; // blocks the way while the door is shut
    platform::Ref<platform::Transform> doorObject;  // the leaf
    platform::Vector3 doorOpenPos{0};               // of the leaf, from its parent; it is shut where it stands at first

    void Open();
    void Close();

    void OnCreate() override;
    void OnPlayerEnter() override { Open(); }
    void OnPlayerExit() override { Close(); }
    void OnDisable() override {} // it stays as it is
    FIELDS_OF(DoorTrigger, PlayerTrigger, doorCollider, doorObject, doorOpenPos)

private:
    void Slide(bool open);
    platform::Vector3 _doorClosePos{0};
};

} // namespace Tessar
