// The unit's side of a fight.

#include "combat/buff.h"
#include "platform/physics/character_controller.h"
#include "units/unit.h"

namespace Tessar {

void Unit::AddBuffGroup(platform::Own<Buff::BuffGroup> buffGroup) {
    buffGroup->Owner = this;
    buffMgr->AddBuffGroup(std::move(buffGroup));
}

void Unit::RemoveBuffGroup(platform::Ref<Buff::BuffGroup> buffGroup) {
    buffMgr->RemoveBuffGroup(buffGroup); // and with that it is gone
}

float Unit::GetUnitScale() const {
    if (!gameObject()) return 1;
    float scale = transform()->localScale().x;
    auto mover = GetComponent<platform::CharacterController>();
    return mover ? scale * mover->radius : scale;
}

} // namespace Tessar
