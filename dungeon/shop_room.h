#pragma once

#include "dungeon/event_room.h"
#include "units/player_trigger.h"

namespace platform {
class Animator;
class WorldText;
} // namespace platform

namespace Tessar {

class ShopRoom;
struct ItemCo;
struct ItemVo;

// A table of the shop: something lies on it, and whoever stands there can buy it.
class ShopTable : public PlayerTrigger {
public:
    platform::Ref<ShopRoom> Room;

    void InitItem(std::shared_ptr<const ItemCo> itemCo); // null: it is empty
    void Clear();
    void BuyItem();
    bool IsEmpty() const { return !_item; }

    void OnCreate() override;
    void OnPlayerEnter() override;
    void OnPlayerExit() override;
    FIELDS_OF(ShopTable, PlayerTrigger)

private:
    int PriceOf(const ItemCo& itemCo) const;

    platform::Ref<platform::SceneObject> _itemObj; // the thing as it is seen
    platform::Ref<platform::WorldText> _priceText;
    platform::Ref<platform::Transform> _itemPos;
    std::shared_ptr<ItemVo> _item; // null when it is empty
    int _price = 0;                // gold
};

class ShopRoom : public EventRoom {
public:
    platform::Ref<ShopTable> nearTable; // the one where the hero stands; null for none

    void Generate() override;
    void PlaySuccessAnim();
    bool IsSoldOut() const;

private:
    using Items = std::vector<std::shared_ptr<const ItemCo>>;
    Items DrawItems() const;
    Items DrawLevelItems() const; // of a training layer
    Items DrawCityItems() const;  // below the city

    std::vector<platform::Ref<ShopTable>> _tables;
    platform::Ref<platform::Animator> _traderAnimator;
};

} // namespace Tessar
