/*
 * Carries what skills ask for over to the hero: start and end become triggers of his state
 * machine, while speed, walking and animation clips are set on him directly. AddSkill takes
 * ownership of the skills in button order and shows each on the main screen if there is one.
 */
#include "units/player_skill_manager.h"

#include "combat/property.h"
#include "combat/skills/char_skill.h"
#include "foundation/fsm.h"
#include "ui/ui_main.h"
#include "units/player.h"
#include "units/player_state.h"

namespace Tessar {

using FSM::Player::PlayerFSMParam;

PlayerSkillManager::PlayerSkillManager(platform::Ref<Tessar::Player> player)
    : UnitSkillManager(player), Player(player) {}

void PlayerSkillManager::AddSkill(platform::Own<CharSkillBase> charSkill) {
    constexpr size_t Buttons = 2;
    if (!charSkill || GetSkillByIndex(charSkill->SkillId) || _charSkillList.size() >= Buttons) return;
    // Set before the push, so it counts from 0, while the screen gets the size after it: the first
    // skill is 0 here and 1 there.
    charSkill->SkillIndex = static_cast<int>(_charSkillList.size());
    _charSkillList.push_back(std::move(charSkill));
    if (auto main = UIMain()) main->SetSKillInfo(static_cast<int>(_charSkillList.size()), *_charSkillList.back());
}

void PlayerSkillManager::SetUnitMoveSpeed(float moveSpeed) { Player->propertyMgr->UnitProperty.mvSpd = moveSpeed; }
// The flag is stored inverted: forbidding him to walk sets IsPringSkill.
void PlayerSkillManager::SetOwnerCanWalk(bool flag) { Player->IsPringSkill = !flag; }
void PlayerSkillManager::ResetUnitBehave() { Player->FSM->SetTrigger(PlayerFSMParam::SkillEnd, true); }

void PlayerSkillManager::OverrideAnim(const std::string& clipName,
                                      std::shared_ptr<const platform::AnimationClip> clip) {
    Player->OverrideAnimClip(clipName, std::move(clip));
}

void PlayerSkillManager::EnterSkill() { Player->FSM->SetTrigger(PlayerFSMParam::SkillStart, true); }

void PlayerSkillManager::ExitSkill() {
    Player->FSM->SetTrigger(PlayerFSMParam::SkillEnd, true);
    UnitSkillManager::ExitSkill();
}

} // namespace Tessar
