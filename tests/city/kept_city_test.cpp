// What is won in the city stays won for the account.

#include "app/data/data_loader.h"
#include "app/scene_ctrl.h"
#include "app/scene_main.h"
#include "app/transition_helper.h"
#include "city/city_area_block_manager.h"
#include "city/city_ctrl.h"
#include "dungeon/dungeon.h"
#include "foundation/player_prefs_util.h"
#include "hall/hub_triggers.h"
#include "net/proto/records_generated.h"
#include "platform/render/camera.h"
#include "services/item_vo.h"
#include "tests/support/at_the_server.h"
#include "tests/support/champion.h"
#include "ui/ui.h"
#include "ui/ui_copy.h"
#include "ui/ui_dialog.h"
#include "ui/ui_earth.h"
#include "ui/ui_main.h"

namespace Tessar::OpenCity {
namespace {

// Every test starts in a freshly made city 1 which the server already holds. The helpers ask the
// server's own records, not the client's, whether something was kept.
struct KeptCityTest : AtTheServer {
    KeptCityTest() {
        TransitionHelper::ToNewCity(1);
        LoadInto("game");
        // The scene is loaded before the server need have stored the city. The tests read areas[0]
        // of the server's copy without a check, so its list mustn't be empty by then.
        Wait([&] { return Kept([](auto& city) { return !city.areas.empty(); }); });
    }
    void OpenGlobe() {
        TransitionHelper::ToEarth();
        LoadInto("earth");
        Seconds(2);
    }
    // Goes the way of a real finger: the icon's place in the world becomes a point on the screen,
    // and a press and a release are posted there. A missing icon ends this helper but not the test
    // that called it, so what follows there fails too.
    void Tap(const char* city) {
        using Event = platform::window::Event;
        auto icon = platform::scenes::FindActive(city);
        ASSERT_TRUE(icon);
        platform::Vector2 at(platform::Camera::Main()->WorldToScreen(icon->transform()->position()));
        for (auto kind : {Event::Kind::PointerDown, Event::Kind::PointerUp})
            platform::window::Post({.kind = kind, .pointer = 1, .position = at});
        Frame();
    }
    // Stays None while the server has no player. With several players the last one visited would
    // decide, so the tests count on a single one.
    Proto::SceneTypePo Place() { // where a login would lead
        auto at = Proto::SceneTypePo::None;
        server.ForEachPlayer([&](Server::Player& player) { at = player.Info().sceneType; });
        return at;
    }
    // False as long as there is no player or he has no city yet, so a check may use the city
    // without asking whether it exists. It is meant to be called again and again from Wait.
    bool Kept(const std::function<bool(Proto::CityPoT&)>& check) {
        bool kept = false;
        server.ForEachPlayer([&](Server::Player& player) {
            if (auto& city = player.Game().city) kept = check(*city);
        });
        return kept;
    }
    // Makes two items for one key: the server's, which lies in the player's pack, and a twin for
    // the panel to be given. They share the oid, by which Has later finds out whether the server
    // has used the key up.
    std::shared_ptr<ItemVo> GiveKey(int affixId) {
        constexpr int Key = 5001;
        auto key = std::make_shared<ItemVo>();
        server.ForEachPlayer([&](Server::Player& player) {
            auto* stored = player.Store(player.Make(Key, 1));
            stored->key->affixId = affixId;
            key->Init(DataLoader::Instance().GetItem(Key));
            key->oid = stored->oid;
            key->key = std::make_shared<KeyVo>(KeyVo{.affixId = affixId});
        });
        return key;
    }
    bool Has(const ItemVo& key) {
        bool found = false;
        server.ForEachPlayer([&](Server::Player& player) {
            found = std::ranges::any_of(player.Pack(), [&](auto& item) { return item->oid == key.oid; });
        });
        return found;
    }
    // Searches the first area alone and takes the first door that fits. The result is null if none
    // does, so callers assert it before they go on.
    platform::Ref<EnterCityCopy> FindDoor(const std::function<bool(const CopyVo&)>& fits) {
        auto city = CityAreaBlockManager::Instance().GetAreaBlockEntity(0)->gameObject();
        for (auto& door : city->GetComponentsInChildren<EnterCityCopy>(true))
            if (fits(door->copyConfig)) return door;
        return nullptr;
    }
    // The order matters: the hero must stand at the door before the action is handled, and the
    // keys must be in the panel by then, since the same action starts the dungeon.
    void Enter(const EnterCityCopy& door, const std::vector<std::shared_ptr<ItemVo>>& keys) {
        auto place = door.transform()->position();
        hero->transform()->SetPosition({place.x, 0, place.z});
        Seconds(0.3f);
        UI::Open(UI::Copy);
        for (auto& key : keys) UI::Panel<UICopy>()->UpdateKey(key);
        UI::Panel<UIMain>()->DoHandleAction();
        LoadInto("game");
        ASSERT_TRUE(StandsFreeIn(SceneType::Copy));
    }
};

// Leaving the fight is enough to mark it as complete. The fight was the front one of block 0,
// hence battles[0] of areas[0] in the server's copy.
TEST_F(KeptCityTest, TheServerLearnsWhatIsWon) {
    auto& city = CityAreaBlockManager::Instance();
    auto& block = city.Data->AreaBlocks[0];
    GameContext::game->config.openCityConfig.enterBattleRate = 1;
    city.BattleCtrl.EnterBattle(block, block.BattleVos->front()->pt);
    ASSERT_TRUE(city.BattleCtrl.CurBattleArea);
    city.BattleCtrl.ExitBattle();
    Wait([&] { return Kept([](auto& kept) { return kept.areas[0]->battles[0]->complete; }); });

    // Read before the win and captured by value, so that the expected step can't move along with
    // whatever the win does to the city.
    int difficulty = city.Data->Difficulty;
    city.WinCity();
    Wait([&] { return Kept([=](auto& kept) { return kept.maxCompleteStep == difficulty; }); });
}

TEST_F(KeptCityTest, TheServerLearnsOfTheLastBossWhoFallsInHisArena) {
    constexpr int Boss = 7301;
    int difficulty = CityAreaBlockManager::CurrentCity()->Difficulty;
    TransitionHelper::ToBossScene(Boss);
    // Looked up anew at each call, because the boss is not there in the first frames after the
    // change of scene and the result is null until then.
    auto boss = [] { return EnemyManager::Instance().GetEnemyById(Boss); };
    ASSERT_TRUE(FramesUntil(20, [&] { return boss() != nullptr; }));
    boss()->EnterSearchState();
    Strike(*boss(), 1'000'000);
    Wait([&] { return Kept([=](auto& kept) { return kept.maxCompleteStep == difficulty; }); });
}

TEST_F(KeptCityTest, TheServerKnowsWhereTheHeroIsAndHeFindsBackIntoHisCity) {
    auto& city = CityAreaBlockManager::Instance();
    ASSERT_TRUE(StandsFreeIn(SceneType::City));
    // This copies the pointer, not the cells. Comparing it later tells whether the city still has
    // the very same map, which a newly made city with equal cells would not pass.
    auto cells = city.Data->AreaBlocks[0].gridVos;
    auto& config = GameContext::game->config;
    config.testMode = false; // else nobody tells of cells
    config.openCityConfig.enterBattleRate = 0;
    auto& block = city.Data->AreaBlocks[1];
    Pt street = block.BattleVos->back()->pt;
    auto place = city.CellCenter(block, street);
    hero->transform()->SetPosition(place);
    ASSERT_TRUE(city.EnterCityGrid(block, street));
    // The server's position may be null at first, hence the check before it is read. The distance
    // is taken on the ground, from x and z, and may be off by less than 1.
    Wait([&] {
        return Kept([&](auto& kept) {
            auto& at = kept.playerPos;
            return kept.curAreaId == 1 && at && std::hypot(at->x() - place.x, at->z() - place.z) < 1;
        });
    });

    SceneCtrl::Instance().TosChangeScene(Proto::SceneTypePo::City);
    // Both ways back are tried in one go. The wait at the head of the second round also proves
    // that the return by portal was reported; the one after the loop does so for the globe.
    for (bool byGlobe : {false, true}) {
        SCOPED_TRACE(byGlobe ? "by globe" : "by portal");
        Wait([&] { return Place() == Proto::SceneTypePo::City; });
        TransitionHelper::ToHallByDrill();
        LoadInto("home");
        ASSERT_TRUE(StandsFreeIn(SceneType::Hall));
        Wait([&] { return Place() == Proto::SceneTypePo::Hall; });
        if (byGlobe) {
            OpenGlobe();
            Tap("Globe/City1");
        } else {
            // The portal needs the hero to stand on it. The short pause lets the main panel notice
            // it before its action is handled.
            hero->transform()->SetPosition(platform::scenes::FindActive("home/CurrentCity")->transform()->position());
            Seconds(0.3f);
            UI::Panel<UIMain>()->DoHandleAction();
        }
        ASSERT_TRUE(StandsFreeIn(SceneType::City));
        EXPECT_EQ(city.Data->AreaBlocks.at(0).gridVos, cells) << "a new one";
    }
    Wait([&] { return Place() == Proto::SceneTypePo::City; });
}

TEST_F(KeptCityTest, AnUnfinishedCityOfAnotherDayIsOnlyReplacedWhenThePlayerAgrees) {
    ASSERT_TRUE(StandsFreeIn(SceneType::City));
    // A reference to the data itself, used again after the city was replaced. It relies on the new
    // city being filled into the same object.
    auto& city = *CityAreaBlockManager::Instance().Data;
    auto cells = city.AreaBlocks[0].gridVos;
    // The creation time has to arrive first, or it could come later and overwrite the old one set
    // here. City 1 has its time at index 0.
    Wait([&] { return city.GetLastCreateTime(1) != 0; });
    city.lastCreateTimes[0] = 1; // long ago
    OpenGlobe();
    Tap("Globe/City1");
    ASSERT_TRUE(UI::IsOpened(UI::Dialog));
    // The open dialog alone must change nothing. The old cells are still there until OnOK, and
    // after it they must be others.
    EXPECT_EQ(city.AreaBlocks.at(0).gridVos, cells);
    UI::Panel<UIDialog>()->OnOK();
    LoadInto("game");
    EXPECT_NE(city.AreaBlocks.at(0).gridVos, cells);
}

// Else the next login would lead into the old city.
TEST_F(KeptCityTest, WhoTapsAnotherCityAndCancelsIsStillAtHome) {
    SceneCtrl::Instance().TosChangeScene(Proto::SceneTypePo::City);
    Wait([&] { return Place() == Proto::SceneTypePo::City; });
    GameContext::worldDifficulty = 1;
    PlayerPrefsUtil::SetInt(GamePlayerPrefs::MAXDIFFCULT, 2);
    OpenGlobe();
    // The server is told of the city while the dialog still waits for an answer, so each way out
    // of the dialog has to take that back. Before the second call the server says Hall, so there
    // the wait can end only through the tap.
    auto ask = [&] {
        Tap("Globe/City2");
        ASSERT_TRUE(UI::IsOpened(UI::Dialog));
        Wait([&] { return Place() == Proto::SceneTypePo::City; });
    };
    ask();
    UI::Panel<UIDialog>()->OnCancel();
    Wait([&] { return Place() == Proto::SceneTypePo::Hall; });

    Seconds(1);
    ask();
    // The second way out leaves the whole globe without an answer to the dialog. The login
    // afterwards shows what the player would really meet.
    UI::Panel<UIEarth>()->BackToHall();
    Wait([&] { return Place() == Proto::SceneTypePo::Hall; });
    LogIn();
    EXPECT_EQ(login.As<Proto::GameLoginToc>().gameData()->player()->sceneType(), Proto::SceneTypePo::Hall);
}

TEST_F(KeptCityTest, WhoWinsTheDungeonBelowADoorComesOutThereAndHasDoneMoreOfTheCity) {
    constexpr int Energy = 403; // of two like this the better one counts
    auto& city = CityAreaBlockManager::Instance();
    ASSERT_TRUE(StandsFreeIn(SceneType::City));
    // A reference into the city as it is now. The hero must come back to this same map, as isWon
    // reads it again after the dungeon.
    auto& cells = *city.Data->AreaBlocks[0].gridVos;
    auto door = FindDoor([](auto& copy) { return copy.id == GameConst::CityCopyBossId; });
    ASSERT_TRUE(door);
    // The configuration and the place of the door are copied, since the door belongs to a scene
    // that is left before they are compared.
    auto copy = door->copyConfig;
    // Counts cells instead of looking for one, so that a win which marked two cells with the same
    // copy would be noticed as well.
    auto isWon = [&] {
        int won = 0;
        for (auto& [pt, cell] : cells) won += cell.copy.id == copy.id && cell.copy.complete;
        return won;
    };
    ASSERT_EQ(isWon(), 0);
    int progress = city.Data->Progress;

    // Two keys with the same affix: the first is spent, and the second must still be in the pack
    // after the dungeon.
    auto first = GiveKey(Energy), second = GiveKey(Energy);
    auto before = door->transform()->position();
    Enter(*door, {first, second});
    EXPECT_THAT(SceneMain::Instance().Dungeon->Data->affixIds, testing::Contains(Energy));
    Wait([&] { return !Has(*first); });

    Champion(game->engine()).Cross();
    ASSERT_TRUE(StandsFreeIn(SceneType::City));
    EXPECT_LT(platform::Distance(hero->transform()->position(), before), 4) << "the same door";
    EXPECT_TRUE(Has(*second)) << "it would have changed nothing";
    EXPECT_EQ(isWon(), 1);
    EXPECT_EQ(city.Data->Progress, progress + 1);
    Wait([&] { return Kept([=](auto& kept) { return kept.worldProgress == progress + 1; }); });
}

TEST_F(KeptCityTest, AKeyToWhatBossesLeaveIsKeptWhereThereIsNone) {
    constexpr int BetterWeapon = 410, MoreRevivals = 406;
    ASSERT_TRUE(StandsFreeIn(SceneType::City));
    auto door = FindDoor([](auto& copy) { return copy.id != 0 && copy.bossId == 0; });
    ASSERT_TRUE(door);
    auto forBosses = GiveKey(BetterWeapon), other = GiveKey(MoreRevivals);
    Enter(*door, {forBosses, other});
    // Waiting for the other key first gives the last line its meaning: by then the server has
    // dealt with the keys. Asked at once, it would find the boss key simply because nothing had
    // happened yet.
    Wait([&] { return !Has(*other); });
    EXPECT_TRUE(Has(*forBosses));
}

} // namespace
} // namespace Tessar::OpenCity
