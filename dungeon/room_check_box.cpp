/*
 * Notices the hero walking into the volume behind a door and hands that volume's room to the enter
 * callback, which leaves the change of room to whoever listens.
 */
#include "dungeon/room_check_box.h"

#include "platform/physics/collider.h"
#include "units/game_util.h"

namespace Tessar {

void RoomCheckBox::OnCreate() { colliders = gameObject()->GetComponents<platform::Collider>(); }

void RoomCheckBox::SetRoom(platform::Ref<Room> room) {
    room_ = room;
    // ShowArrow and SetArrowDir skip an arrow that hasn't been looked up, so this has to run
    // before them.
    enterArrow_ = transform()->GetChild(0);
}

void RoomCheckBox::ShowArrow(bool show) {
    if (enterArrow_) enterArrow_->gameObject()->SetActive(show);
}

void RoomCheckBox::EnableCollider(bool on) {
    for (auto& collider : colliders) collider->SetEnabled(on);
}

void RoomCheckBox::SetArrowDir(Direction dir) {
    if (dir < Direction::Up || dir > Direction::Left) return;
    static constexpr float Degrees[] = {0, 90, 180, -90}; // from Up on
    if (enterArrow_) enterArrow_->SetLocalEulerAngles({0, Degrees[static_cast<int>(dir) - 1], 0});
    auto box = gameObject()->GetComponent<platform::BoxCollider>();
    if (!box) return;
    // The centre moves back against dir by half the depth, read before a sideways door swaps width
    // and depth.
    box->SetCenter(Point::GetVector(dir) * (box->size.z / -2));
    if (dir == Direction::Left || dir == Direction::Right) box->SetSize({box->size.z, box->size.y, box->size.x});
}

void RoomCheckBox::OnTriggerEnter(platform::Ref<platform::Collider> other) {
    if (enter && GameUtil::CheckPlayer(other, false)) enter(room_);
}

} // namespace Tessar

RECORD(Tessar::RoomCheckBox)
