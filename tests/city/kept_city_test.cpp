// What is won in the city stays won for the account.

#include "app/scene_ctrl.h"
#include "app/transition_helper.h"
#include "city/city_area_block_manager.h"
#include "city/city_ctrl.h"
#include "foundation/player_prefs_util.h"
#include "net/proto/records_generated.h"
#include "platform/render/camera.h"
#include "tests/support/at_the_server.h"
#include "ui/ui.h"
#include "ui/ui_dialog.h"
#include "ui/ui_earth.h"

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

TEST_F(KeptCityTest, TheServerLearnsOfTheLastBossWhoFallsInHisArena) {
    constexpr int Boss = 7301;
    int difficulty = CityAreaBlockManager::CurrentCity()->Difficulty;
    TransitionHelper::ToBossScene(Boss);
    auto boss = [] { return EnemyManager::Instance().GetEnemyById(Boss); };
    ASSERT_TRUE(FramesUntil(20, [&] { return boss() != nullptr; }));
    boss()->EnterSearchState();
    Strike(*boss(), 1'000'000);
    Wait([&] { return Kept([=](auto& kept) { return kept.maxCompleteStep == difficulty; }); });
}

// Else the next login would lead into the old city.
TEST_F(KeptCityTest, WhoTapsAnotherCityAndCancelsIsStillAtHome) {
    auto place = [&] {
        auto at = Proto::SceneTypePo::None;
        server.ForEachPlayer([&](Server::Player& player) { at = player.Info().sceneType; });
        return at;
    };
    SceneCtrl::Instance().TosChangeScene(Proto::SceneTypePo::City);
    Wait([&] { return place() == Proto::SceneTypePo::City; });
    GameContext::worldDifficulty = 1;
    PlayerPrefsUtil::SetInt(GamePlayerPrefs::MAXDIFFCULT, 2);
    TransitionHelper::ToEarth();
    LoadInto("earth");
    Seconds(2);
    auto icon = platform::scenes::FindActive("Globe/City2");
    ASSERT_TRUE(icon);
    auto tap = [&] {
        using Event = platform::window::Event;
        platform::Vector2 at(platform::Camera::Main()->WorldToScreen(icon->transform()->position()));
        for (auto kind : {Event::Kind::PointerDown, Event::Kind::PointerUp})
            platform::window::Post({.kind = kind, .pointer = 1, .position = at});
        Frame();
        ASSERT_TRUE(UI::IsOpened(UI::Dialog));
        Wait([&] { return place() == Proto::SceneTypePo::City; });
    };
    tap();
    UI::Panel<UIDialog>()->OnCancel();
    Wait([&] { return place() == Proto::SceneTypePo::Hall; });

    Seconds(1);
    tap();
    UI::Panel<UIEarth>()->BackToHall();
    Wait([&] { return place() == Proto::SceneTypePo::Hall; });
    LogIn();
    EXPECT_EQ(login.As<Proto::GameLoginToc>().gameData()->player()->sceneType(), Proto::SceneTypePo::Hall);
}

} // namespace
} // namespace Tessar::OpenCity
