/*
 * Names the steps of the tutorial as numbers that can be compared. GuideManager marks all steps up
 * to a given one and picks the stage with <=, so a new step belongs at its place in the story.
 */
#pragma once

#include "platform/core/fields.h"

namespace Tessar {

// The steps of the tutorial, in their order.
enum class GuideStep {
    None,
    Shild,
    Health,
    Skill,
    Attack,
    PickUpHp,
    PickUpWeapon,
    ChangeWeapon,
    DefendEenmy1,
    DefendEenmy2,
    DefendEenmy3,
    PickUpPart,
    OpenPackage,
    ClickWeapon,
    InlayPart1,
    DefendEenmy4,
    InToCopy,
    DropPart2,
    OutCopy,
    JumpToTank,
    DefendEenmyEx1,
    DefendEenmy5,
    OpenCrate,
    ToOpenWorld,
    OutSpace,
    DefendEenmy6,
    DefendEenmy7,
    DefendEenmy8,
    DefendEenmy9,
    DefendEenmy10,
    UpdatePart,
    PickPet,
    EquipPet,
    InlayPart2,
    // Skipping marks 0 up to this one, so it has to stay last.
    BackToHall,
};
// Has to list the same names as the enum.
ENUM_NAMES(GuideStep, None, Shild, Health, Skill, Attack, PickUpHp, PickUpWeapon, ChangeWeapon, DefendEenmy1,
           DefendEenmy2, DefendEenmy3, PickUpPart, OpenPackage, ClickWeapon, InlayPart1, DefendEenmy4, InToCopy,
           DropPart2, OutCopy, JumpToTank, DefendEenmyEx1, DefendEenmy5, OpenCrate, ToOpenWorld, OutSpace, DefendEenmy6,
           DefendEenmy7, DefendEenmy8, DefendEenmy9, DefendEenmy10, UpdatePart, PickPet, EquipPet, InlayPart2,
           BackToHall)

} // namespace Tessar
