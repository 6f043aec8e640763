/*
 * Shows a hit number as a row of digit images and plays its animation. SetNum finds the images on
 * first use, hides them all, then picks the sprites of the damage's element through DigitsOf and
 * shows as many places as the number has digits.
 */
#include "ui/hud_num.h"

#include <cstdlib>
#include <string>

#include "foundation/debugger.h"
#include "platform/animation/animator.h"
#include "platform/ui/image.h"

namespace Tessar {

void HudNum::FindParts() {
    animator_ = gameObject()->GetComponent<platform::Animator>();
    auto root = transform()->Find("BitRoot");
    // The order of the children below "BitRoot" is the order of the digits, from the left. Without
    // that node the list stays empty, and the next SetNum looks again.
    for (int i = 0; root && i < root->ChildCount(); ++i)
        if (auto image = root->GetChild(i)->gameObject()->GetComponent<platform::Image>()) numImgs.push_back(image);
}

const HudDigits& HudNum::DigitsOf(Battle::DamageAttr damageAttr) const {
    switch (damageAttr) {
    case Battle::DamageAttr::Fire: return hudNumArrFire;
    case Battle::DamageAttr::Ice: return hudNumArrIce;
    case Battle::DamageAttr::Poison: return hudNumArrPosion;
    case Battle::DamageAttr::Lightning: return hudNumArrLightning;
    case Battle::DamageAttr::None: break;
    }
    return hudNumArrNormal;
}

void HudNum::SetNum(int num, const platform::Color& color, bool isCrit, Battle::DamageAttr damageAttr) {
    if (numImgs.empty()) FindParts();
    for (auto& image : numImgs) image->gameObject()->SetActive(false);
    // Widened to 64 bits first, as the lowest int has no positive counterpart in 32 bits.
    auto text = std::to_string(std::abs(static_cast<int64_t>(num)));
    // All places are hidden by now, so a number that is too long shows nothing rather than a part
    // of itself.
    if (text.size() > numImgs.size()) return utils::Debugger::LogError("数值超出上限");

    auto& digits = DigitsOf(damageAttr);
    // Compares addresses: it asks which set was chosen, not whether two sets look alike. Only the
    // normal digits take the caller's colour.
    bool plain = &digits == &hudNumArrNormal;
    for (size_t i = 0; i < text.size(); ++i) {
        numImgs[i]->sprite = digits.sprites.at(text[i] - '0');
        numImgs[i]->color = plain ? color : digits.color;
        numImgs[i]->gameObject()->SetActive(true);
    }
    if (animator_) animator_->Play(isCrit ? "crite" : "bitNum");
}

} // namespace Tessar

RECORD(Tessar::HudDigits)
RECORD(Tessar::HudNum)
