#pragma once
// Places of the hall and the city where the hero can go somewhere. The main screen's button offers it while he stands
// there.

#include "city/city_vo.h"
#include "ui/ui_main.h"
#include "units/player_trigger.h"

namespace Tessar {

struct CityBuildCo;

class TriggerUIHandle : public PlayerTrigger {
public:
    platform::Action HandleAction; // what is offered
    Tessar::HandleType HandleType = {};

    void OnPlayerEnter() override;
    void OnPlayerExit() override;
    FIELDS_OF(TriggerUIHandle, PlayerTrigger)

private:
    bool _offers = false; // a zone that goes off elsewhere leaves the button to the one where the hero stands
};

// Chooses a stage training.
class EnterLevelMode : public TriggerUIHandle {
public:
    void OnCreate() override;
    void OnPlayerEnter() override;
    FIELDS_OF(EnterLevelMode, TriggerUIHandle)
};

enum class EntranceType { Guide, CurentCity, NewCity };
ENUM_NAMES(EntranceType, Guide, CurentCity, NewCity)

class EnterCityMode : public TriggerUIHandle {
public:
    Tessar::EntranceType EntranceType = {};

    void OnCreate() override;
    void OnPlayerEnter() override;
    bool CheckCurCity() { return true; }
    void EnterGuideCity(); // the tutorial's own way
    void EnterCurCity();
    void EnterNewCity();
    FIELDS_OF(EnterCityMode, TriggerUIHandle, EntranceType)
};

// A dungeon below a building of the city. Whoever makes it says what is there and what the button does.
class EnterCityCopy : public TriggerUIHandle {
public:
    OpenCity::CopyVo copyConfig;
    std::shared_ptr<const CityBuildCo> buildConfig;
    bool onCopyOpen = false; // its affixes are being shown

    void OnCreate() override;
    void OnPlayerEnter() override;
    void OnPlayerExit() override;
    FIELDS_OF(EnterCityCopy, TriggerUIHandle)
};

class EnterBossMode : public TriggerUIHandle {
public:
    int bossId = 0; // 0 takes the configured one

    void OnCreate() override;
    void EnterBoss();
    FIELDS_OF(EnterBossMode, TriggerUIHandle, bossId)
};

class BackToHallMode : public TriggerUIHandle {
public:
    bool direct = false;        // at once, without asking
    bool cityFinalBoss = false; // this ends the city

    void OnCreate() override;
    void OnPlayerEnter() override;
    void OnPlayerExit() override;
    void BackToHall();
    FIELDS_OF(BackToHallMode, TriggerUIHandle, direct, cityFinalBoss)
};

class BossTrainMode : public TriggerUIHandle {
public:
    void OnCreate() override;
    void OnPlayerEnter() override;
    FIELDS_OF(BossTrainMode, TriggerUIHandle)
};

// The shop.
class HallShop : public TriggerUIHandle {
public:
    void OnCreate() override;
    FIELDS_OF(HallShop, TriggerUIHandle)
};

} // namespace Tessar
