#pragma once

#include <vector>

#include "dungeon/room.h"
#include "platform/core/delegate.h"
#include "platform/scene/object.h"

namespace Tessar {

// An unseen volume behind a door: whoever walks into it is in that room. Its first child is an arrow through the door.
class RoomCheckBox : public platform::Component {
public:
    platform::Delegate<void(platform::Ref<Room>)> enter; // told when the hero touches it
    bool arrowGuide = false;                             // its arrow may show the way on

    platform::Ref<Room> GetRoom() const { return room_; }
    int GetRoomIndex() const { return room_->Index; } // so far nothing calls this
    void SetRoom(platform::Ref<Room> room);
    void SetEnter(platform::Delegate<void(platform::Ref<Room>)> callback) { enter = std::move(callback); }
    void SetArrowDir(Direction dir); // lays it behind a door that leads there
    void ShowArrow(bool show);
    void EnableCollider(bool on);

    void OnCreate() override;
    void OnTriggerEnter(platform::Ref<platform::Collider> other) override;
    FIELDS_OF(RoomCheckBox, platform::Component)

private:
    platform::Ref<Room> room_;
    platform::Ref<platform::Transform> enterArrow_;
    std::vector<platform::Ref<platform::Collider>> colliders;
};

} // namespace Tessar
