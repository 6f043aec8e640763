#include "city/city_area_block_manager.h"

#include <algorithm>

#include "app/audio_manager.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "city/city_helper.h"
#include "platform/render/light.h"
#include "platform/scene/scene.h"
#include "units/player.h"

namespace Tessar::OpenCity {

std::shared_ptr<CityVo> CityAreaBlockManager::CurrentCity() {
    auto city = Exists() ? Instance().Data : nullptr;
    return city && !city->AreaBlocks.empty() ? city : nullptr;
}

void CityAreaBlockManager::Init(const OpenCityConfig& cfg, int cityId) {
    CityVo city;
    if (Data) city.lastCreateTimes = Data->lastCreateTimes;
    else Data = std::make_shared<CityVo>();
    city.CityId = cityId;
    city.InitialAreaBlockNum = cfg.areaBlockNum;
    city.config = ResourceManager::Instance().SyncLoad<CityAreaConfig>(
        "Prefabs/Config/OpenWorld/SpAreaConfig/" + std::to_string(cityId) + ".asset");
    if (city.config) {
        city.CityStyle = city.config->cityStyle;
        city.BuildCellSize = city.config->citySize;
        city.Difficulty = city.config->cityDifficulty;
    }
    *Data = std::move(city);
    BattleCtrl = {};
}

void CityAreaBlockManager::GenInitialAreaBlockEntity() {
    AudioManager::Instance().PlayBGM(AudioManager::Instance().BGMConfig->CityId);
}

void CityAreaBlockManager::ClearAllEntity() {
    curCityGrid = nullptr;
    BattleCtrl.CurBattleArea = nullptr;
}

void CityAreaBlockManager::SetCityEnvLight() {
    if (!Data || !Data->config) return;
    auto& setting = Data->config->CityLightingSetting;
    auto& surroundings = platform::scenes::Current().surroundings;
    surroundings.ambientColor = setting.ambientColor;
    surroundings.fog = setting.isOpenFog;
    if (setting.isOpenFog) {
        surroundings.fogColor = setting.fogColor;
        surroundings.fogStart = setting.startDis;
        surroundings.fogEnd = setting.endDis;
    }

    auto sun = platform::scenes::FindActive("Other_spotlight1");
    if (!sun) return;
    if (setting.directIntensity == 0) {
        sun->SetActive(false);
        if (GameContext::hero) GameContext::hero->ShowPlayerLight();
    } else if (auto light = sun->GetComponent<platform::Light>()) {
        light->color = setting.directColor;
        light->intensity = setting.directIntensity;
    }
}

void CityAreaBlockManager::ExitFinalBoss() {
    CityHelper::ShowWorldProgress(false);
    if (!CurrentCity()) return;
    GameContext::worldDifficulty = std::max(GameContext::worldDifficulty, Data->Difficulty);
    Data->AreaBlocks.clear();
}

} // namespace Tessar::OpenCity
