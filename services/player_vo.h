#pragma once

#include <memory>
#include <vector>

namespace Tessar {

struct ItemVo;

// The player as the latest login brought him. So far only his limits and weapons are read; his money is in the pack.
struct PlayerVo {
    int gold = 0;
    int diamond = 0;
    int hp = 0; // his limits, which items raise for good
    int es = 0;
    int ep = 0;           // energy
    int reliveTimes = 0;  // revives used in the current run
    int sceneType = 0;    // the mode to resume, a Proto::SceneTypePo
    int weaponCellId = 0; // in hand
    std::vector<std::shared_ptr<ItemVo>> weapons;
};

} // namespace Tessar
