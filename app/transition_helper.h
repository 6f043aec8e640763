#pragma once

#include <memory>

#include "platform/core/delegate.h"

namespace Tessar {

namespace Model {
struct DungeonVo;
}

// Every way from one scene to another. Each leaves the present one in order and loads the next. What happens there is
// in the place's own folder, see app/arrival.h.
struct TransitionHelper {
    static void ToHall();
    static void ToHallByDrill(); // the drill comes for the hero first
    static void ToCity();        // the present one
    static void ToNewCity(int cityId);
    static void ToEarth();                                   // the world globe
    static void ToStart();                                   // the login
    static void ToGuideScene(platform::Action loadExAction); // back into the tutorial
    static void ToNextBattle();                              // the run's next layer
    static void ToNewBattle(std::shared_ptr<Model::DungeonVo> dungeonVo);
    static void ToBossScene(int bossId); // needs a hero
    static void ToBossTrain();
    static void ToTankWar(int tankId);

    static void LeaveDungeon(); // if he is in one
    static void ClearAll();     // what the play world has put into the scene being left

    // What happens in the loaded scene: dungeon/arrival.cpp, but for the tanks.
    static void CheckToBattle();
    static void TeleportToBattleScene();
    static void CheckToTankScene();
};

} // namespace Tessar
