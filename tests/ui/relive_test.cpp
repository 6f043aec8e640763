/*
 * Lets the hero fall and checks what he is offered, what he pays and how he gets up again. Die
 * leaves him with the relive panel open and time halted; a test then clicks a button or hands
 * BattleCtrl a message as the server would send it, and ExpectAlive checks that health, input and
 * time are back. Without networkMode the game decides by itself and takes the price from the pack,
 * otherwise it waits for the server's counts and its verdict. The pack, the city and the game
 * context are shared with the running game, so the tests set them up before the hero falls.
 */
#include "tests/support/run.h"
#include "ui/ui_relive.h"

#include "app/audio_manager.h"
#include "app/scene_main.h"
#include "city/city_area_block_manager.h"
#include "city/city_vo.h"
#include "dungeon/dungeon.h"
#include "guide/boss_train_vo.h"
#include "net/proto/common_generated.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"
#include "services/battle_ctrl.h"
#include "services/package_mgr.h"
#include "tests/support/in_the_hall.h"
#include "tests/support/message.h"
#include "ui/ui.h"
#include "units/carrier.h"
#include "units/carrier_ctrl.h"

namespace Tessar {
namespace {

using Proto::PlayerReliveResultPo;
using testing::ElementsAre;

struct ReliveTest : InTheHall {
    // Sets es to 0 so that the hit goes to his health, then gives him three seconds to fall. It
    // also fills panel, which Buttons and ExpectAlive use unchecked, so it has to come first.
    void Die() {
        Stats().es = 0;
        Hit(1000);
        Seconds(3);
        panel = UI::Panel<UIRelive>();
        ASSERT_TRUE(panel && panel->IsOpen());
        EXPECT_EQ(platform::time::Scale(), 0);
    }
    // Which of the free, gold, diamond and close buttons can be seen.
    std::vector<bool> Buttons() {
        return {panel->_shareBtn->activeSelf(), panel->_goldBtn->activeSelf(), panel->_diamondBtn->activeSelf(),
                panel->_closeBtn->activeSelf()};
    }
    static void Click(platform::Ref<platform::SceneObject> button) {
        button->GetComponent<platform::Button>()->Click();
    }
    void ExpectAlive() {
        Seconds(1);
        EXPECT_TRUE(Is(PlayerState::IDLE));
        EXPECT_EQ(Stats().hp, hero->HpMax());
        EXPECT_EQ(platform::time::Scale(), 1);
        EXPECT_TRUE(hero->EnableInput());
        EXPECT_FALSE(panel->IsOpen());
    }
    // Builds the server's list of how often each kind of revival was used. Order and duplicates
    // are kept as given, since one test depends on them.
    static void Counts(std::vector<std::pair<Proto::ReliveTypePo, int>> counts) {
        Proto::GetReliveInfoTocT toc;
        for (auto [type, count] : counts) {
            toc.relives.push_back(std::make_unique<Proto::RelivePoT>());
            toc.relives.back()->type = type;
            toc.relives.back()->count = count;
        }
        BattleCtrl::Instance().TocGetPlayerReliveInfo(Message<Proto::GetReliveInfoToc>(toc));
    }
    // The two amounts are what the player has left after paying, not the price.
    static void Answer(PlayerReliveResultPo result, int leftGold = 0, int leftDiamond = 0) {
        Proto::PlayerReliveTocT toc;
        toc.result = result;
        toc.leftGold = leftGold;
        toc.leftDiamond = leftDiamond;
        BattleCtrl::Instance().TocPlayerRelive(Message<Proto::PlayerReliveToc>(toc));
    }

    PackageMgr& pack = PackageMgr::Instance();
    platform::Ref<UIRelive> panel;
};

TEST_F(ReliveTest, WithoutAServerHePaysByHowOftenHeFellInTheCity) {
    Die();
    EXPECT_THAT(Buttons(), ElementsAre(true, false, false, true));
    Click(panel->_shareBtn);
    ExpectAlive();

    // A reference to the manager's own pointer, so the count that the game raises later can be
    // read through it. With one revival behind him in this city, the next one costs gold.
    auto& city = OpenCity::CityAreaBlockManager::Instance().Data = std::make_shared<OpenCity::CityVo>();
    city->AreaBlocks.emplace_back();
    city->ReliveTimes = 1;
    pack.gold = 2500;
    Die();
    EXPECT_THAT(Buttons(), ElementsAre(false, true, false, true));
    Click(panel->_goldBtn);
    // The second click comes before a frame has passed. Paying twice would leave 500 of the 2500
    // instead of 1500.
    Click(panel->_goldBtn);
    ExpectAlive();
    EXPECT_EQ(pack.gold, 1500) << "two quick taps pay once";
    EXPECT_EQ(city->ReliveTimes, 2);

    // One diamond short of the price of 50. The click only brings a message, and the hero stays
    // down with the panel usable for another try.
    pack.diamond = 49;
    Die();
    Click(panel->_diamondBtn);
    EXPECT_TRUE(UI::IsOpened(UI::Dialog));
    UI::Close(UI::Dialog);
    Frame();
    EXPECT_TRUE(Is(PlayerState::DIE));
    pack.diamond = 50;
    Click(panel->_diamondBtn);
    ExpectAlive();
    EXPECT_EQ(pack.diamond, 0);
}

TEST_F(ReliveTest, TheServerSaysWhatIsLeft) {
    using enum Proto::ReliveTypePo;
    GameContext::game->config.networkMode = true;
    Die();
    EXPECT_TRUE(panel->_connectedObj->activeSelf());
    EXPECT_THAT(Buttons(), ElementsAre(false, false, false, true)) << "he can always give up";
    // The later entry for a kind wins, so gold counts as used once and not nine times. A kind that
    // is missing, here the free one, counts as unused.
    Counts({{Gold, 9}, {Gold, 1}});
    EXPECT_FALSE(panel->_connectedObj->activeSelf());
    EXPECT_THAT(Buttons(), ElementsAre(true, true, true, true));
    EXPECT_EQ(panel->ReliveTipCountText->text, "免费复活剩余：1次");
    EXPECT_EQ(panel->goldTime, 1);
    // One free revival and two for gold use both up. Diamonds stay on offer.
    Counts({{Free, 1}, {Gold, 2}});
    EXPECT_THAT(Buttons(), ElementsAre(false, false, true, true));
    EXPECT_EQ(panel->ReliveTipCountText->text, "本日免费复活已经用完了");
}

TEST_F(ReliveTest, TheServerDecides) {
    GameContext::game->config.networkMode = true;
    SceneMain::Instance().Dungeon = platform::Make<Dungeon>();
    pack.gold = 7;
    pack.diamond = 8;
    Die();
    // Each refusal for want of money brings a message; the missing revivals below are only logged.
    // None of them raises the hero or touches the 7 gold and 8 diamonds.
    for (auto result : {PlayerReliveResultPo::NoEnoughGold, PlayerReliveResultPo::NoEnoughDiamond}) {
        Answer(result);
        EXPECT_TRUE(UI::IsOpened(UI::Dialog));
        UI::Close(UI::Dialog);
    }
    Answer(PlayerReliveResultPo::NoReliveTimes);
    EXPECT_THAT(log.TakeErrors(), testing::ElementsAre("复活失败：NoReliveTimes"));
    EXPECT_FALSE(UI::IsOpened(UI::Dialog));
    Frame();
    EXPECT_TRUE(Is(PlayerState::DIE));
    EXPECT_EQ(pack.gold + pack.diamond, 15);

    Answer(PlayerReliveResultPo::Success, 500, 20);
    ExpectAlive();
    EXPECT_EQ(pack.gold, 500);
    EXPECT_EQ(pack.diamond, 20);
    // Only the success counted, not the three refusals before it.
    EXPECT_EQ(SceneMain::Instance().Dungeon->reliveTimes, 1);

    // The hero is alive already, so this answer may correct the money but must not end a pause
    // that has nothing to do with his fall.
    platform::time::SetScale(0); // paused when a late answer comes
    Answer(PlayerReliveResultPo::Success, 400, 10);
    EXPECT_EQ(platform::time::Scale(), 0);
    EXPECT_EQ(pack.gold, 400);
}

TEST_F(ReliveTest, ARunAllowsSoManyRevivalsAndNoMore) {
    SceneMain::Instance().Dungeon = platform::Make<Dungeon>();
    auto& dungeon = *SceneMain::Instance().Dungeon;
    dungeon.Data = MakeRun({{.logicStyleId = 1, .greatStyle = 1, .smallStyle = 1}});
    int most = GameContext::game->config.ReliveCount;
    EXPECT_EQ(hero->RelivesLeft(), most);
    // The run's revivals are used up, so the fall has to lead to a message instead of the relive
    // panel. Die can't be used here, as it expects that panel.
    dungeon.reliveTimes = most;
    Stats().es = 0;
    Hit(1000);
    Seconds(3);
    EXPECT_FALSE(UI::IsOpened(UI::RELIVE));
    EXPECT_TRUE(UI::IsOpened(UI::Dialog)) << "he goes home";

    // With the run gone, the count comes from the boss training, which allows two. The fourth step
    // has three revivals behind it and still gives 0, not -1.
    SceneMain::Instance().Dungeon = nullptr;
    GameContext::curScene = SceneType::BossTrain;
    GameContext::bossTrainData = std::make_shared<BossTrainVo>();
    for (int left : {2, 1, 0, 0}) {
        EXPECT_EQ(hero->RelivesLeft(), left);
        ++GameContext::bossTrainData->reliveTimes;
    }
}

// Both switches are on, and the tutorial outweighs the network: no count and no answer arrives,
// yet the free button works. There is no way to give up either.
TEST_F(ReliveTest, TheTutorialNeedsNoServer) {
    GameContext::game->config.networkMode = GameContext::game->config.needGuide = true;
    Die();
    EXPECT_THAT(Buttons(), ElementsAre(true, false, false, false));
    EXPECT_EQ(panel->ReliveTipText->text, "【镶嵌&升级组件】可以让你变得更强哦");
    Click(panel->_shareBtn);
    ExpectAlive();
}

// The hero is hidden when he is hit. The question has to wait for him and must not be lost.
TEST_F(ReliveTest, WhoFallsUnseenIsAskedOnceHeAppears) {
    hero->HidePlayer(false);
    Hit(1000);
    Seconds(3);
    hero->ShowPlayer(true);
    Seconds(4);
    EXPECT_TRUE(UI::IsOpened(UI::RELIVE));
}

TEST_F(ReliveTest, WhoLosesHisLastHealthInAVehicleFallsBesideIt) {
    Carrier::CarrierCtrl::Instance().EquipCarrier(1001, -1);
    // Takes the health directly and not by a hit. He has to be out of the vehicle before the panel
    // asks him.
    hero->CostHealth(1000); // as the server may
    Seconds(4);
    EXPECT_FALSE(hero->PlayerCarrier);
    EXPECT_TRUE(UI::IsOpened(UI::RELIVE));
}

TEST_F(ReliveTest, WhoGivesUpGoesHome) {
    Die();
    Click(panel->_closeBtn);
    auto& audio = AudioManager::Instance();
    auto sources = audio.gameObject()->GetComponentsInChildren<platform::AudioSource>();
    auto cry = std::to_string(audio.GetAudioCfg<AudioConfigPlayer>(AudioType::PlayerCfg)->DieClip);
    // True while any source of the audio manager plays the clip of his death, which is found by
    // its number written as a name.
    auto cries = [&] {
        return std::ranges::any_of(sources, [&](auto& one) { return one->IsPlaying() && one->clip->name() == cry; });
    };
    // FramesUntil gives false when the condition hasn't come true within eight frames, so the cry
    // must not be heard a second time on giving up.
    EXPECT_FALSE(FramesUntil(8, cries)) << "he did so when he fell";
    EXPECT_EQ(GameContext::curScene, SceneType::Hall);
    ExpectAlive();
}

} // namespace
} // namespace Tessar
