#pragma once
// The hero stands in the middle of a new city of two blocks.

#include "foundation/random_mananger.h"
#include "platform/core/random.h"
#include "app/data/city_tables.h"
#include "app/transition_helper.h"
#include "city/city_area_block_manager.h"
#include "platform/scene/scene.h"
#include "tests/support/in_the_hall.h"

namespace Tessar::OpenCity {

struct InTheCity : InTheHall {
    InTheCity() {
        auto& config = GameContext::game->config.openCityConfig;
        config.areaBlockNum = 2;
        config.enterBattleRate = 0; // nobody is ambushed, unless a test wants it
        RandomMananger::Instance().Init(1); // the same city each time
        platform::random::Seed(1);
        TransitionHelper::ToNewCity(1);
        Arrive();
    }
    ~InTheCity() {
        for (auto& error : log.errors) ADD_FAILURE() << error;
    }
    void Arrive() {
        for (auto* scene : {"loading", "game"})
            for (int i = 0; i < 600 && platform::scenes::Current().name() != scene; ++i) Frame();
        for (int i = 0; i < 300 && !hero->EnableInput(); ++i) Frame();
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
};

} // namespace Tessar::OpenCity
