#pragma once
// What the hero finds in the tutorial.

#include "guide/guide_step.h"
#include "platform/core/math.h"

namespace Tessar {

// Something falls, and after a moment the player is told to take it, unless he knows that. It often falls right before
// the hero's feet, so he can't take it earlier. False when there is no such item.
bool DropWithHint(int itemId, platform::Vector3 position, GuideStep step, float seconds);

// The player has done what the hint of that step shows: it goes, if it is there.
void FollowHint(GuideStep step);

// The hero has got a weapon into his hands. The tutorial goes on with what to do with it.
void GuideToNewWeapon();

} // namespace Tessar
