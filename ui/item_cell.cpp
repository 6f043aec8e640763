/*
 * Fills an item cell from a table row or from an owned item. Both ways begin with Clear, so a cell
 * can be used again for another item without traces of the last one. Show for an owned item first
 * does what Show for its row does and then adds the growth of a weapon. ShowCount is separate and
 * must come after Show, which hides the count.
 */
#include "ui/item_cell.h"

#include <algorithm>
#include <fmt/format.h>

#include "app/data/data_loader.h"
#include "app/data/item_tables.h"
#include "platform/assets/palette.h"
#include "platform/scene/object.h"
#include "platform/ui/image.h"
#include "platform/ui/text.h"
#include "services/item_vo.h"
#include "ui/affix_lines.h"

namespace Tessar {

namespace {

constexpr int HighestQuality = 6;

// The cell's methods of the same name hide this function, so they call it as Tessar::Show.
void Show(platform::Ref<platform::Text> text, const std::string& words) {
    if (!text) return;
    text->text = words;
    text->gameObject()->SetActive(!words.empty());
}

} // namespace

platform::Color ItemCell::QualityColor(int quality) {
    // Qualities outside the range take the nearest colour: 0 counts as 1, and 9 as 6. A colour
    // that the palette lacks becomes the default one.
    return platform::palette::Find(fmt::format("quality{}", std::clamp(quality, 1, HighestQuality)))
        .value_or(platform::Color());
}

void ItemCell::Show(const ItemCo& row) {
    Clear();
    auto color = QualityColor(row.quality);
    quality->gameObject()->SetActive(true);
    quality->color = color;
    icon->gameObject()->SetActive(true);
    icon->sprite = row.icon;
    // Only parts have their icon tinted by quality; others get the default colour.
    icon->color = row.gType == ItemType::Part ? color : platform::Color();

    auto weapon = row.gType == ItemType::Weapon ? DataLoader::Instance().GetWeapon(row.pType) : nullptr;
    // Leaves the corners and stars hidden, as Clear has left them.
    if (!weapon || weapon->tempAffixIds.empty()) return;
    rare->SetActive(true);
    ShowStars(weapon->tempAffixIds.size());
}

void ItemCell::Show(const ItemVo& item) {
    if (!item.config) return Clear();
    auto& row = *item.config;
    Show(row);
    if (row.gType != ItemType::Weapon || !item.weapon) return;
    // The share of the experience needed for the next level: 30 of 120 shows "25%". A row that
    // needs none gives 0 instead of a division by zero.
    float part = row.lvUpExp > 0 ? static_cast<float>(item.weapon->composeExp) / static_cast<float>(row.lvUpExp) : 0;
    Tessar::Show(grade, row.quality == HighestQuality ? "MAX" : fmt::format("{}%", platform::ToInt(part * 100)));
    grade->color = QualityColor(row.quality);
}

std::string ItemCell::Stars(size_t characters) {
    std::string stars;
    // Appended as a string because the star takes several bytes in UTF-8 and doesn't fit a char.
    for (size_t i = 0; i < std::min(characters, AffixLines::Most); ++i) stars += "★";
    return stars;
}

void ItemCell::ShowStars(size_t characters) { Tessar::Show(star, Stars(characters)); }

void ItemCell::ShowCount(const std::string& text) { Tessar::Show(count, text); }

// The badge isn't touched here; whoever shows it must hide it, too.
void ItemCell::Clear() {
    for (auto& part : {quality->gameObject(), icon->gameObject(), rare, grade->gameObject(), star->gameObject(),
                       count->gameObject()})
        part->SetActive(false);
}

} // namespace Tessar

RECORD(Tessar::ItemCell)
