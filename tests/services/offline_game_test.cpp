/*
 * Plays whole games from the start into the hall and checks what a later start brings back. Each
 * test starts the game with a small JSON config, and two of them do so several times to compare
 * what the player still has. What is kept passes from one start to the next through the stored
 * game; the last test puts nonsense there first and expects a fresh game. The expectations read
 * singletons and GameContext, so they see the state of the latest start.
 */
#include "app/data/data_loader.h"
#include "app/transition_helper.h"
#include "city/city_area_block_manager.h"
#include "combat/weapons/weapon_ctrl.h"
#include "foundation/game_const.h"
#include "guide/boss_train_vo.h"
#include "guide/guide_manager.h"
#include "platform/prefs/prefs.h"
#include "services/item_helper.h"
#include "services/item_vo.h"
#include "services/package_mgr.h"
#include "services/training_vo.h"
#include "tests/support/whole_game.h"
#include "ui/ui.h"
#include "ui/ui_dialog.h"

namespace Tessar {
namespace {

struct OfflineGameTest : WholeGame {
    // The assertion leaves only this helper, so a test goes on after a failed Play. Without keep
    // the config is empty.
    void Play(bool keep = true) {
        Start(keep ? R"({"keepGame": true, "openAllDifficulty": false})" : "");
        ASSERT_TRUE(StandsFreeIn(SceneType::Hall));
    }
    static WeaponCtrl& Weapons() { return *GameContext::hero->WeaponCtrl; }
};

TEST_F(OfflineGameTest, ThePlayerGoesOnWithAllThatHeHad) {
    Play();
    for (int id : {41012, 2001}) {
        auto item = std::make_shared<ItemVo>();
        item->Init(DataLoader::Instance().GetItem(id));
        ItemHelper::GetItem(item);
    }
    PackageMgr::Instance().SetPurse({.gold = 77});
    // The numbers 2, 3 and 4 differ, so that a value restored into the wrong field fails below.
    GameContext::worldDifficulty = 2;
    GameContext::training->completeDifficulty = 3;
    GameContext::bossTrainData = std::make_shared<BossTrainVo>();
    GameContext::bossTrainData->maxCompleteDifficulty = 4;
    TransitionHelper::ToNewCity(1);
    ASSERT_TRUE(StandsFreeIn(SceneType::City));
    auto& city = *OpenCity::CityAreaBlockManager::Instance().Data;
    auto entrance = std::ranges::find_if(*city.AreaBlocks[0].gridVos, [](auto& cell) { return cell.second.copy.id > 0; });
    // A copy of the key, since after a restart the cell is looked up again in the kept city.
    auto pt = entrance->first;
    city.AreaBlocks[0].gridVos->Find(pt)->copy.complete = true;

    for (int times = 0; times < 2; ++times) { // the second time as it was stored after the first
        Play();
        EXPECT_EQ(Weapons().ItemAt(1)->itemId, 41012);
        EXPECT_EQ(PackageMgr::Instance().playerPackageItems[0]->itemId, 2001);
        EXPECT_EQ(PackageMgr::Instance().gold, 77);
        EXPECT_EQ(GameContext::worldDifficulty, 2);
        EXPECT_EQ(GameContext::training->completeDifficulty, 3);
        EXPECT_EQ(GameContext::bossTrainData->maxCompleteDifficulty, 4);
        auto kept = OpenCity::CityAreaBlockManager::CurrentCity();
        ASSERT_TRUE(kept);
        EXPECT_TRUE(kept->AreaBlocks[0].gridVos->Find(pt)->copy.complete);
    }
    Play(false);
    EXPECT_FALSE(Weapons().ItemAt(1)) << "a trial begins afresh";
}

TEST_F(OfflineGameTest, WhoIsNewIsOfferedTheTutorialOnce) {
    auto start = [&] {
        Start(R"({"keepGame": true, "needGuide": true})");
        // Either sign ends the wait, because the second start shows no dialog and goes straight on
        // to a hero.
        FramesUntil(5, [] { return UI::IsOpened(UI::Dialog) || GameContext::hero; });
    };
    start();
    ASSERT_TRUE(UI::IsOpened(UI::Dialog));
    UI::Panel<UIDialog>()->OnCancel();
    ASSERT_TRUE(StandsFreeIn(SceneType::Hall));
    EXPECT_TRUE(Weapons().ItemAt(0));
    start();
    EXPECT_FALSE(UI::IsOpened(UI::Dialog));
    EXPECT_TRUE(StandsFreeIn(SceneType::Hall));
    EXPECT_TRUE(GuideManager::Instance().GetGuideStepState(GuideStep::BackToHall));
}

TEST_F(OfflineGameTest, ADamagedGameBeginsAnew) {
    // Must be written before Play, whose start reads it.
    platform::prefs::SetString(GamePlayerPrefs::OFFLINEGAME, "1000zz00ff");
    Play();
    EXPECT_TRUE(Weapons().ItemAt(0));
    EXPECT_THAT(log.TakeErrors(), testing::ElementsAre(testing::HasSubstr("damaged")));
}

} // namespace
} // namespace Tessar
