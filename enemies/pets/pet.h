#pragma once

#include "app/data/pet_config.h"
#include "units/unit.h"

namespace Tessar {

// A companion of the hero. PetManager owns them.
class Pet : public Unit {
public:
    std::shared_ptr<const Tessar::PetConfig> PetConfig;
    int SkillId = 0;       // of the weapon or skill that summoned it
    int SkillIndex = 0;    // the weapon's slot, or how often the skill was used
    bool IsActive = false; // summoned

    using Unit::Init;
    void InitComponents() override;
    virtual void OnSpwan(int skillId, int skillIndex);
    virtual void OnDespwan();
    void SetPetActiveState(bool flag); // hides it together with the hero, and shows it again
};

} // namespace Tessar
