/*
 * Fills a list with one line for each affix, with its description and the colour of its quality.
 * Show cuts the ids to the limit, and the list's callback loads the config of each.
 */
#include "ui/affix_lines.h"

#include <algorithm>
#include <fmt/format.h>

#include "app/data/affix_config.h"
#include "app/resource_manager.h"
#include "platform/scene/object.h"
#include "platform/ui/cell_list.h"
#include "platform/ui/image.h"
#include "platform/ui/text.h"
#include "ui/item_cell.h"

namespace Tessar {

void AffixLines::Show(platform::CellList& list, std::vector<int> affixIds) {
    // The minimum keeps resize from growing a short list with zeros: five ids become three, two
    // stay two.
    affixIds.resize(std::min(affixIds.size(), Most));
    list.Fill(affixIds, [](platform::Image& plate, int id) {
        auto path = fmt::format("Prefabs/Config/Affix/{}.asset", id);
        auto config = ResourceManager::Instance().SyncLoad<AffixConfig>(path);
        auto text = plate.transform()->GetChild(0)->gameObject()->GetComponent<platform::Text>();
        text->text = config ? config->desc : "";
        // The config counts qualities from 0 and QualityColor from 1. An affix without config gets
        // an empty text and the lowest colour.
        text->color = plate.color = ItemCell::QualityColor(config ? static_cast<int>(config->quality) + 1 : 1);
    });
}

} // namespace Tessar
