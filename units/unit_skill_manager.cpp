/*
 * Passes what a skill wants on to its unit: moves, animator values and the special shot.
 * CreateSkillByIndex hands each new skill this manager, and subclasses fill the list that the
 * update and both lookups read. Actions stored here stay set until ClearSkillAction or a new
 * assignment replaces them.
 */
#include "units/unit_skill_manager.h"

#include "combat/skills/char_skill.h"
#include "ui/ui.h"
#include "ui/ui_main.h"
#include "units/unit.h"
#include "units/unit_physics.h"

namespace Tessar {

UnitSkillManager::UnitSkillManager(platform::Ref<Unit> owner) : SkillOwner(owner) {}
UnitSkillManager::~UnitSkillManager() = default;

void UnitSkillManager::DoUpdate() {
    // Counted by place with the size read anew, so a skill added during an update can't invalidate
    // the loop.
    for (size_t i = 0; i < _charSkillList.size(); ++i) _charSkillList[i]->DoUpdate();
}

void UnitSkillManager::ShootSpecialBullet() {
    if (ShootSpecialBulletAction) ShootSpecialBulletAction();
}

void UnitSkillManager::MoveForward(float) {
    SkillOwner->IsRolling = true;
    auto direction = SkillOwner->Physics->movingDir();
    // A unit that stands still has a zero direction, so it goes where it faces.
    if (direction == platform::Vector3(0)) direction = SkillOwner->transform()->forward();
    SkillOwner->MoveInDirection(direction);
}

void UnitSkillManager::StopMove() {
    SkillOwner->IsRolling = false;
    SkillOwner->MoveInDirection(platform::Vector3(0));
}

void UnitSkillManager::SetUnitAnimBool(const std::string& param, bool flag) { SkillOwner->SetAniBool(param, flag); }
void UnitSkillManager::SetUnitAnimTrigger(const std::string& param) { SkillOwner->SetAniTrigger(param); }

void UnitSkillManager::ExitSkill() { ClearSkillAction(); }

void UnitSkillManager::ClearSkillAction() {
    SkillEndAction = nullptr;
    EnterSkillStateAction = nullptr;
    StaySkillStateAction = nullptr;
    ExitSkillStateAction = nullptr;
}

platform::Ref<Tessar::UIMain> UnitSkillManager::UIMain() {
    // Asked for again as long as there is no panel, then kept.
    if (!_uiMain) _uiMain = UI::Panel<Tessar::UIMain>();
    return _uiMain;
}

platform::Ref<CharSkillBase> UnitSkillManager::GetSkillByIndex(int index) const {
    for (auto& skill : _charSkillList)
        if (skill->SkillId == index) return skill.get();
    return nullptr;
}

platform::Own<CharSkillBase> UnitSkillManager::CreateSkillByIndex(int index) {
    platform::Own<CharSkillBase> skill;
    // The thousands choose the class: 2001 / 1000 is 2, a CharSkillBullet. Ids outside 1000 to
    // 3999 leave it null.
    switch (index / 1000) {
    case 1: skill = platform::Make<CharSkillRoll>(index, *this); break;
    case 2: skill = platform::Make<CharSkillBullet>(index, *this); break;
    case 3: skill = platform::Make<CharSkillSummon>(index, *this); break;
    }
    // A skill without a config is destroyed here.
    return skill && skill->HasConfig() ? std::move(skill) : nullptr;
}

bool UnitSkillManager::CanSkillUseByIndex(int index) const {
    return index >= 0 && index < static_cast<int>(_charSkillList.size()) && _charSkillList[index]->CanUse();
}

} // namespace Tessar
