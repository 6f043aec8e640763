#pragma once
// The hero stands in the middle of a new city of two blocks.

#include "app/data/city_tables.h"
#include "app/transition_helper.h"
#include "city/city_area_block_manager.h"
#include "foundation/random_mananger.h"
#include "platform/core/random.h"
#include "tests/support/in_the_hall.h"

namespace Tessar::OpenCity {

struct InTheCity : InTheHall {
    InTheCity() {
        auto& config = GameContext::game->config.openCityConfig;
        config.areaBlockNum = 2;
        config.enterBattleRate = 0;         // nobody is ambushed, unless a test wants it
        RandomMananger::Instance().Init(1); // the same city each time
        platform::random::Seed(1);
        TransitionHelper::ToNewCity(1);
        Arrive();
    }
    void Arrive() {
        LoadInto("game");
        ASSERT_TRUE(StandsFreeIn(SceneType::City));
    }
    void Put(platform::Vector3 place) {
        hero->transform()->SetPosition(place);
        Seconds(0.2f);
    }
    CityAreaBlockManager& city() { return CityAreaBlockManager::Instance(); }
    AreaBlockVo& First() { return city().Data->AreaBlocks[0]; }
    // The first building of the first block that fits.
    template <class Fits> platform::Ref<Build::ICityGrid> Find(Fits fits) {
        for (auto& grid : city().GetAreaBlockEntity(0)->CityGrids)
            if (fits(*grid)) return grid;
        return nullptr;
    }
    platform::Vector3 BeforeTheSafeHouse() {
        auto house = Find([](auto& grid) { return grid.config->type == 11; });
        return house->transform()->Find("city_door")->position() - platform::Vector3(0, 0, 1.2f);
    }
    // Where a boss waits.
    Pt BossCell() {
        for (auto& [pt, vo] : *First().gridVos)
            if (vo.type == SpAreaType::Boss && vo.bossId > 0) return pt;
        ADD_FAILURE() << "no boss";
        return {};
    }
    void Fight(Pt pt) { // what waits there
        auto& rate = GameContext::game->config.openCityConfig.enterBattleRate;
        rate = 1;
        city().BattleCtrl.EnterBattle(First(), pt);
        rate = 0;
    }
};

} // namespace Tessar::OpenCity
