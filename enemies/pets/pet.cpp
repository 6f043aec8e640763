#include "enemies/pets/pet.h"

#include "app/game.h"
#include "app/game_context.h"
#include "combat/effects/affix.h"
#include "combat/effects/affix_helper.h"
#include "combat/effects/buff.h"
#include "combat/property.h"

namespace Tessar {

void Pet::InitComponents() {
    Unit::InitComponents();
    SetAnimator();
    propertyMgr = std::make_unique<Property::PetPropertyMgr>();
    propertyMgr->InitByUnitId(PetConfig->petId);
    gameObject()->SetActive(false);
}

void Pet::OnSpwan(int skillId, int skillIndex) {
    IsActive = true;
    // It starts afresh: nothing stays from an earlier time.
    while (!AffixMgr->Affixs.empty()) AffixMgr->RemoveAffix(AffixMgr->Affixs.back().get());
    buffMgr->RemoveAll();
    auto& affix = GameContext::game->config.PetAffix;
    if (affix.affixId > 0) Battle::Affix::AffixHelper::CreateAffix(affix.affixId, affix.level, this, this);
    propertyMgr->InitByUnitId(PetConfig->petId);
    SkillId = skillId;
    SkillIndex = skillIndex;
    gameObject()->SetActive(true);
}

void Pet::OnDespwan() {
    IsActive = false;
    gameObject()->SetActive(false);
}

void Pet::SetPetActiveState(bool flag) { gameObject()->SetActive(flag); }

} // namespace Tessar
