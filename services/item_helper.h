#pragma once

#include <memory>

namespace Tessar {

struct ItemVo;

// How an item that was found or bought during a run reaches the player.
struct ItemHelper {
    static void GetItem(const std::shared_ptr<ItemVo>& itemVo);       // the server decides, if there is one
    static void GetItemClient(const std::shared_ptr<ItemVo>& itemVo); // without it
    static int GetWeaponHole(int weaponQuality) { return weaponQuality < 6 ? weaponQuality : 6; } // part slots
};

} // namespace Tessar
