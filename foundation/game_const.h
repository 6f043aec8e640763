#pragma once
// The game's fixed values.

#include "platform/core/fields.h"

namespace Tessar {

// Some of it has no caller yet.
struct GameConst {
    static constexpr int Total_Difficulty = 6;
    static constexpr int Congratulation_RoomStyleId = 24; // nothing reads it yet
    static constexpr float StoreFullDamageRate = 0.5f;    // nothing reads it yet
    static constexpr int TrapCountLimit = 10;             // traps of one kind at a time
    static constexpr int UniqueDecorateId = 10001;        // all props, where drops ask for the id of an enemy
    static constexpr int CityCopyBossId = 11;
    static constexpr int CityFinalBossFlag = -1;
    static inline bool EnableCityRoadBoss = false;
    static constexpr int GuideDefaultWeaponId = 41052; // the first that the tutorial drops
    static constexpr int GuidePetWeaponId = 47021;     // and the one that brings a pet
    static constexpr float SuperShieldCD = 30;         // seconds

    static int GetTotalWorldProgress(int wordDifficulty); // that completes a city
};

enum class WeaponGrade;

// Some of it has no caller yet.
struct QualityConst {
    static const char* GetQuality(WeaponGrade grade); // as shown to the player
};

// Tags of scene objects.
struct GameTag {
    static constexpr const char* Untagged = "Untagged";
    static constexpr const char* Player = "Player";
    static constexpr const char* Wall = "Wall";
    static constexpr const char* Enemy = "Enemy";
    static constexpr const char* Breakable = "Breakable";
    static constexpr const char* Pet = "Pet";
    static constexpr const char* Cat = "Cat";
};

// Physics layers of scene objects.
struct GameLayer {
    static constexpr int Default = 0;
    static constexpr int Ignore = 2;
    static constexpr int UI = 5;
    static constexpr int Enemy = 9;
    static constexpr int Player = 10;
    static constexpr int Bullet = 11;
    static constexpr int Wall = 12;
    static constexpr int Pet = 13;
    static constexpr int Trap = 14;
    static constexpr int Decorate = 15;
    static constexpr int VirtualEnemy = 16;
    static constexpr int Cat = 17;
    static constexpr int PlayerObstruct = 18;
    static constexpr int Ground = 19;
    static constexpr int BattleCheck = 20;
    static constexpr int Build = 21;
};

// Rows of the table of general values.
struct GeneralKeyConst {
    static constexpr int BossTrain_ChalCount_Id = 1;
    static constexpr int BossTrain_CostDiamond_Id = 2;
    static constexpr int BossTrain_ResetTimes_Id = 3;
    static constexpr int Training_ChalCount_Id = 1001;
    static constexpr int Training_CostDiamond_Id = 1002;
    static constexpr int Training_ResetTimes_Id = 1003;
    static constexpr int Relive_FreeCount_Id = 1010; // a day, like the next
    static constexpr int Relive_GoldCount_Id = 1012;
    static constexpr int Relive_CostGold_Id = 1014;
    static constexpr int Relive_CostDiamond_Id = 1015;
    static constexpr int ShopRefresh_CostGold_Id = 2001;
    static constexpr int Ads_DailyCount_Id = 2004;
    static constexpr int Ads_Cooling_Id = 2005; // seconds between two
    static constexpr int PartDropRate_Id = 3001;
    static constexpr int WeaponDropRate_Id = 3002;
    static constexpr int DrugDropRate_Id = 3002; // drugs share the row of the weapons
};

// Keys of stored preferences. SHOWOP and Account are global, the others are a user's (PlayerPrefsUtil).
struct GamePlayerPrefs {
    static constexpr const char* SHOWOP = "SHOWOP";
    static constexpr const char* GUIDESCENE = "GUIDESCENE";
    static constexpr const char* MAXDIFFCULT = "MAXDIFFCULT";
    static constexpr const char* TIPSKIPGUIDE = "TIPSKIPGUIDE";
    static constexpr const char* GETGIFT = "GETGIFT";
    static constexpr const char* GIFTTIPTIME = "GIFTTIPTIME";
    static constexpr const char* Account = "Account";
    static constexpr const char* TECH = "Tech"; // 2: the first training teaches
};

// Keys of the settings that the server keeps.
struct SettingConst {
    static constexpr const char* Audio_BGM = "audio_bgm";
    static constexpr const char* Audio_Effect = "audio_effect";
    static constexpr const char* Graphics = "graphics";
    static constexpr const char* Joystick_Control = "joystick_control";
};

struct RangeFloatArea {
    float min = 0, max = 0;
    FIELDS(RangeFloatArea, min, max)
};

struct RangeIntArea {
    int min = 0, max = 0;
    FIELDS(RangeIntArea, min, max)
};

} // namespace Tessar
