#pragma once

#include <string>
#include <vector>

#include "app/data/camera_config.h"
#include "app/data/city_config.h"
#include "app/data/element_materials.h"
#include "guide/guide_step.h"
#include "net/server_config.h"

namespace Tessar {

struct DebugNetData {
    int weaponId = 0;
    int partId = 0;
    FIELDS(DebugNetData, weaponId, partId)
};

struct AffixConfigData {
    int affixId = 0;
    int level = 0;
    FIELDS(AffixConfigData, affixId, level)
};

// The game's configuration, kept on the root object and set in the first scene. Times are seconds.
struct ConfigData {
    // How the game starts.
    bool testMode = true;      // offline test start instead of the login; the server isn't told of cells entered either
    bool networkMode = true;   // talk to the server
    bool needGuide = false;    // the tutorial is on
    int TestTimelineIndex = 0; // tutorial test: cutscene to play at once
    Tessar::GuideStep GuideStep = {}; // tutorial test: every step up to this one counts as done
    int TestGuideCBIndex = 0;         // tutorial test: cutscene callback to run
    ServerSourceType ServerSource = ServerSourceType::Internal;
    Tessar::DebugNetData DebugNetData; // nothing reads it yet
    int bossId = 7301;                 // of the hall's boss entry, unless it names one
    int initGold = 10000;              // in the pack until the server tells

    float turnSpeed = 360; // degrees a second, of hero, enemies, pets and vehicles

    // The offline test start.
    int startEnemyId = 1001; // 0 for none
    int startEnemyNum = 2;
    int curPlayerIndex = 1; // the hero's model; changes when the player takes another
    int startWorldDifficulty = 0;
    std::vector<int> playGameRoomId; // styles of the layers of a test dungeon
    int playGameLayer = 0;           // its first layer, from 1
    int Difficulty = 0;              // and its difficulty
    bool openAllDifficulty = false;  // of the trials, for who plays without an account

    // Fights.
    float bulletMaxDisFromPlayer = 11; // outside boss rooms nothing is hit or targeted this far from the hero
    float matColorTime = 0.25f;        // colour flash of the hero and vehicles when hit
    float enemyMatColorTime = 0.1f;    // and of enemies and pets
    float enemyHurtStateTime = 0.3f;
    bool playerTurnInTime = false;    // the hero turns at once when there is no target
    bool enemiesTurnInTime = false;   // enemies turn at once when they try to attack
    float enemyHorizontalForce = 500; // push on a dying enemy
    float enemyVerticalForce = 500;
    int GoldStackNumber = 1; // what one pick-up is worth; larger drops fall as several
    int EnergyStackNumber = 1;
    int TzCoinStackNumber = 1;
    int YzCoinStackNumber = 1;
    int EventIndex = -1;      // nothing reads it yet
    std::string skill1 = "I"; // nothing reads these two yet: Input.asset names the keys
    std::string skill2 = "O";
    bool NeedTeleInStart = false;   // the dungeon's start room has a way into the city
    bool NeedUnLimitedPart = false; // and the robot that gives parts
    int PartNum = 0;                // nothing reads it yet
    bool LogFSM = false;
    float HurtProtectTime = 0.5f;   // the hero can't be hurt again after a hit,
    float ShieldProtectTime = 0.2f; // or after something took the hit for him
    float ShieldWaitTime = 3;       // until the energy shield recovers
    float EnemySpwanDelay = 1.2f;   // until an enemy appears
    int enemyLimit = 0;             // the next wave comes when no more than this many live
    int enemyWeaves = 1;            // nothing reads it yet
    CameraViewCfg camearView;
    OpenCityConfig openCityConfig;
    float ViewRangeRateInBoss = 1.2f; // factor on the hero's view range in boss rooms
    bool skipBossAnim = false;
    int callEnemyLimit = 30;     // nothing reads it yet
    int customEnemyConfigId = 0; // nothing reads it yet
    std::vector<int> PartIds;    // offline test: parts on the weapon
    std::vector<AffixConfigData> DefaultAfix;
    std::vector<int> DefaultCopyAfix; // affixes of every dungeon layer
    ElementMaterials EnemyElementMaterials;
    int ReliveCount = 2;                // revives in a run
    int CallTankId = 1001;              // nothing reads it yet
    float EnemyShieldRate = 0.5f;       // energy shield of an enemy that has one, as a part of its hit points
    AffixConfigData PetAffix;           // that each pet has
    float CloseAttackEpDropRate = 0.5f; // chance that a melee hit drops energy, 0 to 1

    // The test dungeon is asked for.
    bool playGameInTime() const { return !playGameRoomId.empty(); }

    FIELDS(ConfigData, testMode, networkMode, needGuide, TestTimelineIndex, GuideStep, TestGuideCBIndex, ServerSource,
           DebugNetData, bossId, initGold, turnSpeed, startEnemyId, startEnemyNum, curPlayerIndex, startWorldDifficulty,
           playGameRoomId, playGameLayer, Difficulty, openAllDifficulty, bulletMaxDisFromPlayer, matColorTime,
           enemyMatColorTime, enemyHurtStateTime, playerTurnInTime, enemiesTurnInTime, enemyHorizontalForce,
           enemyVerticalForce, GoldStackNumber, EnergyStackNumber, TzCoinStackNumber, YzCoinStackNumber, EventIndex,
           skill1, skill2, NeedTeleInStart, NeedUnLimitedPart, PartNum, LogFSM, HurtProtectTime, ShieldProtectTime,
           ShieldWaitTime, EnemySpwanDelay, enemyLimit, enemyWeaves, camearView, openCityConfig, ViewRangeRateInBoss,
           skipBossAnim, callEnemyLimit, customEnemyConfigId, PartIds, DefaultAfix, DefaultCopyAfix,
           EnemyElementMaterials, ReliveCount, CallTankId, EnemyShieldRate, PetAffix, CloseAttackEpDropRate)
};

} // namespace Tessar
