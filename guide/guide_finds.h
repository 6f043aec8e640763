#pragma once

namespace Tessar {

// The hero has got a weapon into his hands. The tutorial goes on with what to do with it.
void GuideToNewWeapon();

} // namespace Tessar
