/*
 * Describes sounds and music as assets that hold ids. Sound effects share the base AudioConfig,
 * whose AudioType tag says which kind is wanted, and each derived struct adds the ids of its kind,
 * single or in lists. BGMConfig stands apart: it derives straight from platform::Asset and carries
 * no such tag. The assets name their direct base in FIELDS_OF, while the small list entries have
 * no base and use FIELDS.
 */
#pragma once
// Which sound plays when. All are ids of sound effects unless the name says otherwise; 0 is silence.

#include <string>
#include <vector>

#include "platform/assets/asset.h"

namespace Tessar {

struct StyleEffect {
    int style = 0; // small style of a layer
    int bgmId = 0; // its music
    FIELDS(StyleEffect, style, bgmId)
};

// Ids of music.
struct BGMConfig : platform::Asset {
    int LoginId = 0;
    int SpaceId = 0; // hall
    int BossRoomId = 0;
    int CityId = 0;
    int DefaultBgm = 0; // dungeon layers without a style of their own
    // A list rather than a map, so nothing here keeps two entries from naming the same style.
    std::vector<StyleEffect> styleEffects;
    std::vector<int> guideSceneBGMList; // tutorial scenes, in order
    FIELDS_OF(BGMConfig, platform::Asset, LoginId, SpaceId, BossRoomId, CityId, DefaultBgm, styleEffects,
              guideSceneBGMList)
};

// One value for each struct derived from AudioConfig below; a new kind needs a value here, its
// name in ENUM_NAMES and a struct.
enum class AudioType { PlayerCfg, UICfg, EnvCfg, ItemCfg, NormalEnemyCfg, CurveCfg, WeaponCfg, Boss7001Cfg };
ENUM_NAMES(AudioType, PlayerCfg, UICfg, EnvCfg, ItemCfg, NormalEnemyCfg, CurveCfg, WeaponCfg, Boss7001Cfg)

struct AudioConfig : platform::Asset {
    // Starts as PlayerCfg, the first value, in the derived structs too, so the other kinds depend
    // on their data to set it.
    Tessar::AudioType AudioType = {}; // what it is asked for by
    FIELDS_OF(AudioConfig, platform::Asset, AudioType)
};

struct AudioConfigBoss7001 : AudioConfig {
    int WarningSE = 0;
    FIELDS_OF(AudioConfigBoss7001, AudioConfig, WarningSE)
};

struct CurveClipInfo {
    std::string curveClipName = "默认"; // nothing reads it yet
    // Unlike the other ids this doesn't start at 0, so an entry made without an id isn't silent.
    int curveClipId = 6001;
    FIELDS(CurveClipInfo, curveClipName, curveClipId)
};

// Sounds of bullet curves; each curve chooses one of its kind.
struct AudioConfigCurve : AudioConfig {
    // Each list starts empty and may hold several clips, so whoever chooses from it must allow for
    // none.
    std::vector<CurveClipInfo> PistolFireClip, SniperFireClip, SingleLaserClip, ShotgunFireClip, MachinegunFireClip,
        RocketLauncherClip, MultipleRocketClip, BowFireClip, FiregunClip, IcegunClip, elecgunClip, enemyClip,
        exploreClip;
    FIELDS_OF(AudioConfigCurve, AudioConfig, PistolFireClip, SniperFireClip, SingleLaserClip, ShotgunFireClip,
              MachinegunFireClip, RocketLauncherClip, MultipleRocketClip, BowFireClip, FiregunClip, IcegunClip,
              elecgunClip, enemyClip, exploreClip)
};

struct AudioConfigEnv : AudioConfig {
    int TeleportBaseClip = 0, TeleportClip = 0, CloseDoorClip = 0, OpenDoorClip = 0, OpenBoxClip = 0, ShopTableInfo = 0,
        FlowerClip = 0, TreeClip = 0, DecorateBreakClip = 0;
    FIELDS_OF(AudioConfigEnv, AudioConfig, TeleportBaseClip, TeleportClip, CloseDoorClip, OpenDoorClip, OpenBoxClip,
              ShopTableInfo, FlowerClip, TreeClip, DecorateBreakClip)
};

struct AudioConfigItem : AudioConfig {
    int GetCoinClip = 0, GetEgClip = 0;
    FIELDS_OF(AudioConfigItem, AudioConfig, GetCoinClip, GetEgClip)
};

struct NormalEnemyClip {
    int enemyId = 0;
    int spwanClip = 0, hurtClip = 0, dieClip = 0;
    FIELDS(NormalEnemyClip, enemyId, spwanClip, hurtClip, dieClip)
};

struct AudioConfigNormalEnemy : AudioConfig {
    // Entries are told apart by enemyId, which nothing here keeps unique.
    std::vector<NormalEnemyClip> enemyClips;
    FIELDS_OF(AudioConfigNormalEnemy, AudioConfig, enemyClips)
};

struct AudioConfigPlayer : AudioConfig {
    int RunClip = 0, SwitchWeaponClip = 0, RelifeClip = 0, HurtClip = 0, DieClip = 0, RollClip = 0;
    FIELDS_OF(AudioConfigPlayer, AudioConfig, RunClip, SwitchWeaponClip, RelifeClip, HurtClip, DieClip, RollClip)
};

struct AudioConfigUI : AudioConfig {
    int BtnClip = 0, BuyItemClip = 0, PartUIOpenClip = 0, LevelUIOpenClip = 0;
    FIELDS_OF(AudioConfigUI, AudioConfig, BtnClip, BuyItemClip, PartUIOpenClip, LevelUIOpenClip)
};

struct AudioConfigWeapon : AudioConfig {
    int axeCutClip = 0;
    FIELDS_OF(AudioConfigWeapon, AudioConfig, axeCutClip)
};

} // namespace Tessar
