#include "dungeon/decorate.h"

#include "dungeon/room_manager.h"
#include "platform/animation/animator.h"

namespace Tessar {

bool Decorate::IsInCurrentRoom() const {
    if (!gameObject()->activeInHierarchy()) return false;
    auto current = RoomManager::Instance().curRoom;
    return !current || owner == current;
}

void Decorate::Hit(int) {
    if (auto animator = gameObject()->GetComponent<platform::Animator>()) animator->Play("Hit");
}

void Decorate::BreakDecorate(int) { gameObject()->SetActive(false); }

} // namespace Tessar

RECORD(Tessar::Decorate)
