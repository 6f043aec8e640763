// What is won in the city stays won for the account.

#include "app/transition_helper.h"
#include "city/city_area_block_manager.h"
#include "city/city_ctrl.h"
#include "tests/support/at_the_server.h"

namespace Tessar::OpenCity {
namespace {

struct KeptCityTest : AtTheServer {
    KeptCityTest() {
        TransitionHelper::ToNewCity(1);
        LoadInto("game");
        CityCtrl::Instance().TosUpdateCity();
        Wait([&] { return Kept([](auto& city) { return !city.areas.empty(); }); });
    }
    bool Kept(const std::function<bool(Proto::CityPoT&)>& check) {
        bool kept = false;
        server.ForEachPlayer([&](Server::Player& player) {
            if (auto& city = player.Game().city) kept = check(*city);
        });
        return kept;
    }
};

TEST_F(KeptCityTest, TheServerLearnsWhatIsWon) {
    auto& city = CityAreaBlockManager::Instance();
    auto& block = city.Data->AreaBlocks[0];
    GameContext::game->config.openCityConfig.enterBattleRate = 1;
    city.BattleCtrl.EnterBattle(block, block.BattleVos->front()->pt);
    ASSERT_TRUE(city.BattleCtrl.CurBattleArea);
    city.BattleCtrl.ExitBattle();
    Wait([&] { return Kept([](auto& kept) { return kept.areas[0]->battles[0]->complete; }); });

    int difficulty = city.Data->Difficulty;
    city.WinCity();
    Wait([&] { return Kept([=](auto& kept) { return kept.maxCompleteStep == difficulty; }); });
}

} // namespace
} // namespace Tessar::OpenCity
