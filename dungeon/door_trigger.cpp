/*
 * Slides a door's leaf between two local positions as the hero enters and leaves the trigger area.
 */
#include "dungeon/door_trigger.h"

#include "enemies/pets/pet_manager.h"
#include "platform/tween/tween.h"

namespace Tessar {

void DoorTrigger::OnCreate() {
    if (doorObject) _doorClosePos = doorObject->localPosition();
}

void DoorTrigger::Open() { Slide(true); }
void DoorTrigger::Close() { Slide(false); }

void DoorTrigger::Slide(bool open) {
    constexpr float Seconds = 0.2f;
    // Comes before the check for a leaf, so a door without one still blocks and frees the way.
    if (doorCollider) doorCollider->gameObject()->SetActive(!open);
    if (!open) PetManager::CallThroughDoor();
    if (!doorObject) return;
    platform::tween::Kill(doorObject); // it may still be on its way
    platform::tween::MoveLocal(doorObject, open ? doorOpenPos : _doorClosePos, Seconds);
}

} // namespace Tessar

RECORD(Tessar::DoorTrigger)
