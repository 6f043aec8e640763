#pragma once

#include <string>

#include "platform/scene/component.h"

namespace platform {
class Image;
class Text;
struct Color;
} // namespace platform

namespace Tessar {

struct ItemCo;
struct ItemVo;

// Shows an item in a cell, "Parts/Cell.prefab", the same way everywhere.
class ItemCell : public platform::Component {
public:
    platform::Ref<platform::Image> quality, icon;
    platform::Ref<platform::SceneObject> rare;        // corners of a weapon with a character of its own
    platform::Ref<platform::Text> grade, star, count; // how far it has grown; such characters; how many there are
    platform::Ref<platform::SceneObject> badge;

    void Show(const ItemCo& row);  // what everyone of its kind has
    void Show(const ItemVo& item); // also how far this one has grown; nothing for one without a row
    void ShowStars(size_t characters);
    void ShowCount(const std::string& text); // none for an empty one
    void Clear();

    static std::string Stars(size_t characters);      // one for each, as many as AffixLines shows at most
    static platform::Color QualityColor(int quality); // as on all panels
    FIELDS_OF(ItemCell, platform::Component, quality, icon, rare, grade, star, count, badge)
};

} // namespace Tessar
