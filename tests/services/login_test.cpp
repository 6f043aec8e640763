// Logs in as a person would: through the start panel, against the real server.

#include <SDL_scancode.h>
#include <ctime>
#include <thread>

#include "app/game.h"
#include "app/scene_main.h"
#include "app/transition_helper.h"
#include "combat/property.h"
#include "combat/weapons/weapon_ctrl.h"
#include "foundation/game_const.h"
#include "guide/boss_train_helper.h"
#include "guide/boss_train_vo.h"
#include "guide/guide_city_scene.h"
#include "guide/guide_manager.h"
#include "hall/hall.h"
#include "hall/select_player_model.h"
#include "net/net_proxy.h"
#include "net/proto/login_generated.h"
#include "net/server_time.h"
#include "platform/prefs/prefs.h"
#include "platform/render/render.h"
#include "platform/ui/button.h"
#include "platform/ui/input_field.h"
#include "platform/ui/text.h"
#include "platform/window/window.h"
#include "server/game_server.h"
#include "server/owner_line.h"
#include "services/item_vo.h"
#include "services/login_ctrl.h"
#include "services/mail_ctrl.h"
#include "services/pack_ctrl.h"
#include "services/package_mgr.h"
#include "services/setting_vo.h"
#include "tests/support/message.h"
#include "tests/support/open_trials.h"
#include "tests/support/server_list.h"
#include "tests/support/whole_game.h"
#include "ui/ui.h"
#include "ui/ui_dialog.h"
#include "ui/ui_difficulty_select.h"
#include "ui/ui_main_func.h"
#include "ui/ui_relive.h"

namespace Tessar {
namespace {

// Runs the client and a server of its own in one process. The client moves on only when Frame is
// called, so a test that expects something to happen has to wait with Until and not just sleep.
struct LoginTest : WholeGame {
    LoginTest() {
        Start(R"({"testMode": false, "networkMode": true})");
        server = std::make_unique<Server::GameServer>(Server::GameServer::Settings{}, Server::Tables::Read());
        NameServer(server->Port());
        EXPECT_TRUE(Until([] { return UI::IsOpened(UI::START); }));
    }
    // The client hangs up before the server goes, because a server that vanishes under an open
    // line makes the client report an error.
    ~LoginTest() {
        if (GameContext::NetClient) GameContext::NetClient->Disconnect();
        server.reset();
    }

    // Runs up to 3000 frames, with a look at the network and a pause of a millisecond after each,
    // until the condition holds. It is asked once more at the end, so success in the last frame
    // counts; it is called many times and must bear that.
    template <class Condition> bool Until(Condition condition) {
        for (int i = 0; i < 3000 && !condition(); ++i) {
            Frame();
            if (auto& net = GameContext::NetClient) net->WaitForAnswer();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return condition();
    }
    // The start panel has to be open. A path that doesn't exist throws with its name, which ends
    // the test there instead of following a null pointer.
    template <class Part> Part& Widget(const std::string& path) {
        auto child = UI::Get(UI::START)->transform()->Find(path);
        if (!child) throw std::runtime_error("the start panel has no " + path);
        return *child->gameObject()->GetComponent<Part>();
    }
    void LogIn(const char* account, const char* password) {
        Widget<platform::InputField>("login/Account/Input").text = account;
        Widget<platform::InputField>("login/Password/Input").text = password;
        Widget<platform::Button>("login/LoginBtn").Click();
    }
    void Register(const char* account, const char* password) {
        Widget<platform::Button>("login/RegBtn").Click();
        Widget<platform::InputField>("regView/Account/Input").text = account;
        for (auto* field : {"regView/Password/Input", "regView/Again/Input"})
            Widget<platform::InputField>(field).text = password;
        Widget<platform::Button>("regView/RegBtn").Click();
    }
    // The scene changes before the hero can be used, so he must also exist and accept input. The
    // reference follows the global pointer when a new hero replaces the old one.
    bool Arrives(SceneType place) {
        auto& hero = GameContext::hero;
        return Until([&] { return GameContext::curScene == place && hero && hero->EnableInput(); });
    }
    bool InTheHall() { return Arrives(SceneType::Hall); }
    void SwitchAccount() {
        UI::Open<UIMainFunc>()->SwitchAccount();
        EXPECT_TRUE(GameContext::NetClient->Connected()) << "he may still think better of it";
        UI::Panel<UIDialog>()->OnOK();
    }
    // The text alone proves nothing, as a tip that has been hidden may still hold it, so the
    // object has to be active too.
    bool Tells(const std::string& text) {
        return Until([&] {
            auto& tip = Widget<platform::Text>("Tip");
            return tip.gameObject()->activeSelf() && tip.text == text;
        });
    }
    bool BackToStart() {
        GameContext::NetClient->Disconnect();
        TransitionHelper::ToStart();
        return Until([] { return UI::IsOpened(UI::START); });
    }
    // Tells of the broken line, and leads back.
    bool Agree() {
        if (!Until([] { return UI::IsOpened(UI::Dialog); })) return false;
        // The second, when something was on its way to a line that was just closing.
        EXPECT_THAT(log.TakeErrors(), testing::ElementsAre(testing::AnyOf("服务器连接已断开", "服务器通讯异常")));
        UI::Panel<UIDialog>()->OnOK();
        return Until([] { return UI::IsOpened(UI::START); });
    }
    bool Enter(SceneType place) {
        Widget<platform::Button>("login/GuestBtn").Click();
        return Arrives(place);
    }
    static int Items() {
        return static_cast<int>(std::ranges::count_if(PackageMgr::Instance().playerPackageItems,
                                                      [](auto& item) { return item != nullptr; }));
    }

    std::unique_ptr<Server::GameServer> server;
};

TEST_F(LoginTest, EverybodyFindsHisOwnThingsAgain) {
    Register("ann", "secret");
    ASSERT_TRUE(InTheHall());
    EXPECT_FALSE(UI::Get(UI::START));
    EXPECT_FALSE(UI::IsOpened(UI::NetWaiting));
    int ann = GameContext::userId;
    EXPECT_GE(ann, 1);
    EXPECT_EQ(platform::prefs::GetString("Account"), "ann");
    // This changes the server's record behind the client's back. The gold and the weapon reach
    // ann's client with her next login.
    server->ForEachPlayer([](Server::Player& player) {
        player.Info().gold = 77;
        player.Store(player.Make(player.tables.startWeaponId, 1));
    });
    // From here on the client's own state is altered: difficulty, a second weapon in cell 3, lost
    // health and a setting. Nothing of it may be left when bob logs in from the same process.
    GameContext::worldDifficulty = 3;
    auto carried = GameContext::hero->WeaponCtrl->ItemAt(0)->Clone();
    carried->cellId = 3;
    GameContext::hero->WeaponCtrl->UpdateWeapon(carried);
    GameContext::hero->CostHealth(1);
    GameContext::setting->Set("graphics", "2");

    ASSERT_TRUE(BackToStart());
    Register("bob", "secret");
    ASSERT_TRUE(InTheHall());
    EXPECT_NE(GameContext::userId, ann);
    EXPECT_EQ(Items(), 0);
    EXPECT_NE(PackageMgr::Instance().gold, 77);
    EXPECT_EQ(GameContext::worldDifficulty, 0);
    EXPECT_TRUE(GameContext::setting->pairs.empty());
    EXPECT_FALSE(GameContext::hero->WeaponCtrl->ItemAt(3));
    EXPECT_EQ(GameContext::hero->propertyMgr->UnitProperty.hp, GameContext::hero->HpMax());

    ASSERT_TRUE(BackToStart());
    LogIn("ann", "guessed");
    EXPECT_TRUE(Tells("账号或密码错误"));
    Register("ann", "mine");
    EXPECT_TRUE(Tells("账号已经存在"));
    Widget<platform::Button>("regView/BackBtn").Click();
    Widget<platform::InputField>("login/Account/Input").text.clear();
    Widget<platform::InputField>("login/Password/Input").text.clear();
    Widget<platform::InputField>("login/Account/Input").Focus();
    // The first word goes into the account field, and Tab moves on to the password; after the
    // second word Return sends the form. The frame in between lets the focus move before the next
    // text arrives. The comparison goes through std::string, as two char pointers would compare by
    // address.
    for (auto* word : {"ann", "secret"}) { // by keys alone
        platform::window::Post({.kind = platform::window::Event::Kind::Text, .text = word});
        platform::window::Post({.kind = platform::window::Event::Kind::KeyDown,
                                .key = word == std::string("ann") ? SDL_SCANCODE_TAB : SDL_SCANCODE_RETURN});
        Frame();
    }
    ASSERT_TRUE(InTheHall());
    EXPECT_EQ(GameContext::userId, ann);
    EXPECT_EQ(PackageMgr::Instance().gold, 77);
    EXPECT_EQ(Items(), 1);
}

TEST_F(LoginTest, WhatGoesWrongIsToldAndCanBeTriedAgain) {
    LogIn("nobody", "secret");
    EXPECT_TRUE(Tells("账号不存在"));
    EXPECT_FALSE(UI::IsOpened(UI::NetWaiting));

    // The login itself can be reached here, but the game server that it names is closed. The
    // waiting screen opens with the click, and the refusal has to be told as a tip.
    Proto::GameServerPoT closed;
    closed.status = Proto::GameServerStatusPo::Maintain;
    server->NameGameServer(closed);
    Widget<platform::Button>("login/GuestBtn").Click();
    EXPECT_TRUE(UI::IsOpened(UI::NetWaiting));
    EXPECT_TRUE(Tells("服务器维护中，请稍后再试！"));
    // An empty entry takes the closed state back, so that the next attempt fails for its own
    // reason.
    server->NameGameServer({});

    Proto::GameServerPoT nowhere;
    // Names under .invalid are reserved and don't resolve, so the failure doesn't depend on the
    // network of the machine.
    nowhere.host = "no.such.host.invalid";
    nowhere.port = 1;
    server->NameGameServer(nowhere);
    Widget<platform::Button>("login/GuestBtn").Click();
    EXPECT_TRUE(Tells("连接失败，请重试"));
    EXPECT_THAT(log.TakeErrors(), testing::ElementsAre(testing::HasSubstr("no.such.host.invalid")));
    EXPECT_FALSE(UI::IsOpened(UI::NetWaiting));

    server->NameGameServer({});
    Widget<platform::Button>("login/GuestBtn").Click();
    EXPECT_TRUE(InTheHall());
}

TEST_F(LoginTest, TheServersClockTheSettingsAndTheFinishedTutorialHold) {
    constexpr int64_t Day = 24 * 3600 * 1000;
    // The server's clock runs ten days ahead, and the client has to follow it and not the
    // machine's. Asking for more than nine leaves a day of tolerance.
    server->PassTime(10 * Day);
    ASSERT_TRUE(Enter(SceneType::Hall));
    EXPECT_GT(ServerTime::GetServerTime(), std::time(nullptr) * 1000 + 9 * Day);
    for (auto step : {GuideStep::EquipPet, GuideStep::BackToHall})
        EXPECT_TRUE(GuideManager::Instance().GetGuideStepState(step));

    EXPECT_EQ(platform::render::Quality(), 3);
    // The setting is put into the server's record, so it takes effect with the next login, where
    // the quality goes from 3 to 4.
    server->ForEachPlayer([](Server::Player& player) {
        auto& setting = player.Game().setting->valueList.emplace_back(std::make_unique<Proto::KeyValuePairPoT>());
        setting->key = SettingConst::Graphics;
        setting->value = "2";
    });
    ASSERT_TRUE(BackToStart());
    ASSERT_TRUE(Enter(SceneType::Hall));
    EXPECT_EQ(platform::render::Quality(), 4) << "the best";
}

TEST_F(LoginTest, ARefusedPlayerIsToldWhy) {
    using Result = Proto::GameLoginResultPo;
    // The answers are handed to the controller directly, without the server. Results with no text
    // of their own are shown by name, as with NoRole. Success is refused here as well, because the
    // answer carries no player data.
    for (auto [result, text] : {std::pair(Result::NoRole, "登陆出错：NoRole"),
                                {Result::OnlineLimit, "服务器人数过多，请稍后再试！"},
                                {Result::VersionExpired, "包版本已过期，请更新版本！"},
                                {Result::Success, "登陆出错：NoData"}}) {
        Proto::GameLoginTocT answer;
        answer.result = result;
        Login::LoginCtrl::Instance().TocGameLogin(Message<Proto::GameLoginToc>(answer));
        EXPECT_EQ(UI::Panel<UIDialog>()->tipText->text, text);
        EXPECT_TRUE(UI::IsOpened(UI::START));
        UI::Panel<UIDialog>()->OnOK();
    }
}

TEST_F(LoginTest, AHostThatNobodyKnowsIsNoServer) {
    NameServer(1, "no.such.host.invalid");
    Widget<platform::Button>("login/GuestBtn").Click();
    EXPECT_TRUE(Tells("连接失败，请重试"));
    EXPECT_THAT(log.TakeErrors(), testing::ElementsAre(testing::HasSubstr("no.such.host.invalid")));
    EXPECT_FALSE(UI::IsOpened(UI::NetWaiting));
}

TEST_F(LoginTest, AServerThatDiesLeadsBackToTheLogin) {
    ASSERT_TRUE(Enter(SceneType::Hall));
    // Remembered because the client keeps the address it was given; the server that is started
    // later has to listen at the same port.
    int port = server->Port();
    server.reset();
    ASSERT_TRUE(Agree());
    Widget<platform::Button>("login/GuestBtn").Click();
    EXPECT_TRUE(Tells("连接失败，请重试"));
    EXPECT_THAT(log.TakeErrors(), testing::ElementsAre("服务器连接异常"));
    server = std::make_unique<Server::GameServer>(Server::GameServer::Settings{.port = port}, Server::Tables::Read());
    EXPECT_TRUE(Enter(SceneType::Hall));
}

TEST_F(LoginTest, EverybodyPlaysTheCharacterThatHeChoseLast) {
    auto& current = GameContext::game->config.curPlayerIndex;
    ASSERT_TRUE(Enter(SceneType::Hall));
    auto hall = SceneMain::Instance().Hall->transform();
    auto other = hall->Find("Stand")->gameObject();
    // The position is set in each round, so he stays near until the other one has appeared.
    // SelectPerson comes after that.
    ASSERT_TRUE(Until([&] { // he comes out to whoever is near
        GameContext::hero->transform()->SetPosition(hall->Find("Capsule")->position());
        return other->activeInHierarchy();
    }));
    other->GetComponent<SpacePlayerModel>()->SelectPerson();
    ASSERT_EQ(current, 2);
    ASSERT_TRUE(BackToStart());
    Register("bob", "secret");
    ASSERT_TRUE(InTheHall());
    EXPECT_EQ(current, 1) << "somebody else";
    ASSERT_TRUE(BackToStart());
    ASSERT_TRUE(Enter(SceneType::Hall));
    EXPECT_EQ(current, 2);
    EXPECT_NE(GameContext::hero->UnitModel->name().find("Char_02"), std::string::npos);
}

TEST_F(LoginTest, ARunThatWasCutOffGoesOnUnlessItsRecordIsDamaged) {
    ASSERT_TRUE(Enter(SceneType::Hall));
    OpenTrials(*server);
    UI::Open<UIDifficultySelect>()->OnButtonEnterClick();
    ASSERT_TRUE(Arrives(SceneType::Copy));
    server->CutLines();
    ASSERT_TRUE(Agree());
    EXPECT_TRUE(Enter(SceneType::Copy));

    // An index of 99 points past the rooms of the run, which the reader refuses. The login must
    // then lead to the hall instead of failing or entering a broken run.
    server->ForEachPlayer([](Server::Player& player) { player.Game().roomCopy->curLayer->curRoomIndex = 99; });
    server->CutLines();
    ASSERT_TRUE(Agree());
    EXPECT_TRUE(Enter(SceneType::Hall));
    EXPECT_THAT(log.TakeErrors(), testing::ElementsAre("the stored dungeon run is damaged"));
}

TEST_F(LoginTest, ABossTrainingThatWasCutOffGoesOn) {
    ASSERT_TRUE(Enter(SceneType::Hall));
    OpenTrials(*server);
    BossTrainHelper::Begin(1);
    ASSERT_TRUE(Arrives(SceneType::BossTrain));
    // Going on must neither draw new rooms nor count as another challenge, so the number of rooms
    // and the count of 1 are compared afterwards.
    auto rooms = GameContext::bossTrainData->rooms.size();
    server->CutLines();
    ASSERT_TRUE(Agree());
    EXPECT_TRUE(Enter(SceneType::BossTrain));
    EXPECT_EQ(GameContext::bossTrainData->rooms.size(), rooms);
    EXPECT_EQ(GameContext::bossTrainData->challengeCount, 1);
}

TEST_F(LoginTest, TheTutorialAsksOnceAndGoesOnAfterABreak) {
    // The fixture's server has no tutorial, so one that has takes its place, at the port that the
    // client already knows.
    int port = server->Port();
    server.reset();
    server = std::make_unique<Server::GameServer>(Server::GameServer::Settings{.port = port, .tutorial = true},
                                                  Server::Tables::Read());
    GameContext::game->config.needGuide = true;
    auto inTutorial = [] { return SceneMain::Instance().GuideCityScene != nullptr; };
    Widget<platform::Button>("login/GuestBtn").Click();
    ASSERT_TRUE(Until([] { return UI::IsOpened(UI::Dialog); }));
    // The question is still open when the line breaks. Agree waits for an open dialog and would be
    // content with the question, so the test waits for IsLast first.
    server->CutLines(); // before he has answered
    ASSERT_TRUE(Until([] { return UI::Panel<UIDialog>()->IsLast(); }));
    ASSERT_TRUE(Agree());
    Widget<platform::Button>("login/GuestBtn").Click();
    ASSERT_TRUE(Until([] { return UI::IsOpened(UI::Dialog); }));
    EXPECT_EQ(UI::Panel<UIDialog>()->tipText->text, "是否进入新手引导关卡");
    UI::Panel<UIDialog>()->OnOK();
    ASSERT_TRUE(Until(inTutorial));
    // This time the question has been answered. The next login goes straight back into the
    // tutorial, without a dialog.
    server->CutLines();
    ASSERT_TRUE(Agree());
    EXPECT_FALSE(inTutorial());
    Widget<platform::Button>("login/GuestBtn").Click();
    EXPECT_TRUE(Until(inTutorial));
    EXPECT_FALSE(UI::IsOpened(UI::Dialog));
}

TEST_F(LoginTest, APresentWaitsOnTheSecondDay) {
    ASSERT_TRUE(Enter(SceneType::Hall));
    // On the first day the request is answered with a tip, and the pack stays empty.
    PackCtrl::Instance().TosGetDay2Award();
    Until([] { return UI::IsOpened(UI::HUD_TIP); });
    EXPECT_EQ(Items(), 0);
    server->PassTime(48 * 3600 * 1000);
    // Asked for twice in a row, before the first answer can have arrived, the present must still
    // come once.
    for (int i = 0; i < 2; ++i) PackCtrl::Instance().TosGetDay2Award();
    EXPECT_TRUE(Until([] { return Items() > 0; }));
    EXPECT_EQ(Items(), 1);
}

TEST_F(LoginTest, TheServerRevivesOnceForNothing) {
    ASSERT_TRUE(Enter(SceneType::Hall));
    for (bool free : {true, false}) {
        GameContext::hero->CostHealth(1000);
        // The panel may be open already while it isn't ready for an answer yet, so _connectedObj
        // has to be gone as well before a button is used.
        auto isAsked = [] {
            auto panel = UI::Panel<UIRelive>();
            return panel && panel->IsOpen() && !panel->_connectedObj->activeSelf();
        };
        ASSERT_TRUE(Until(isAsked));
        auto panel = UI::Panel<UIRelive>();
        EXPECT_EQ(panel->_shareBtn->activeSelf(), free);
        int gold = PackageMgr::Instance().gold;
        if (free) panel->OnFreeReliveClick();
        else panel->OnGoldReliveClick();
        EXPECT_TRUE(Until([] { return GameContext::hero->IsAlive() && !UI::IsOpened(UI::RELIVE); }));
        // Gold must drop in the second round and not in the first, where the revival is free.
        EXPECT_EQ(PackageMgr::Instance().gold < gold, !free);
    }
}

// The main screen may ask at the same time whether any mail holds something.
TEST_F(LoginTest, ATapOnTheMailIsNeverLost) {
    ASSERT_TRUE(Enter(SceneType::Hall));
    // Both requests leave without a wait between them. The answer to the second one must not
    // swallow the wish to see the mails that the first one stands for.
    MailCtrl::Instance().TosGetMail();
    MailCtrl::Instance().TosCheckContainRewardMail();
    EXPECT_TRUE(Until([] { return UI::IsOpened(UI::Mail); }));
    UI::Close(UI::Mail);
    MailCtrl::Instance().TosCheckContainRewardMail();
    // That something doesn't happen can't be waited for with a condition, so the answer gets a
    // hundred frames to arrive and do harm.
    for (int i = 0; i < 100; ++i) Frame(), std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_FALSE(UI::IsOpened(UI::Mail));
}

// The game as one command starts it, again and again, with the accounts of this machine.
struct ServerInsideTest : LoginTest {
    // Starts the game anew, as after a restart of the program. The new Accounts object has to find
    // what earlier starts left behind, which is how a test can tell a remembered account from a
    // new one.
    void Begin() {
        server.reset();
        Start(R"({"testMode": false, "networkMode": true, "needGuide": true})");
        server = std::make_unique<Server::GameServer>(
            Server::GameServer::Settings{
                .port = -1, .tutorial = true, .accounts = std::make_shared<Server::Accounts>()},
            Server::Tables::Read());
        // The client gets its connection straight from the server object, without a port to name.
        // The member is looked up at each call, so a server that replaced the first one is used
        // from then on.
        Network::NetProxy::OwnServer = [this] { return server->Connect(); };
    }
    // The start panel may be open with its forms hidden, so the button's visibility is what
    // counts. Widget needs the open panel, hence the order of the two conditions.
    bool ShowsForms() {
        return Until([] { return UI::IsOpened(UI::START); }) &&
               Widget<platform::Button>("login/LoginBtn").gameObject()->activeInHierarchy();
    }
    // A failed ASSERT leaves this helper alone and not the test that called it, which would then
    // go on with its next line.
    void SkipTutorial() {
        ASSERT_TRUE(Until([] { return UI::IsOpened(UI::Dialog); }));
        UI::Panel<UIDialog>()->OnCancel();
        ASSERT_TRUE(InTheHall());
    }
};

TEST_F(ServerInsideTest, LetsThePlayerInWithoutAQuestionUntilHeUsesAnAccount) {
    platform::prefs::SetInt("GUIDESCENE_1", 1); // of an account that was lost with its file
    platform::prefs::SetInt("TIPSKIPGUIDE_1", 1);
    Begin();
    SkipTutorial();
    int guest = GameContext::userId;
    EXPECT_EQ(guest, 1);

    SwitchAccount();
    ASSERT_TRUE(ShowsForms());
    Register("ann", "secret");
    SkipTutorial();
    EXPECT_NE(GameContext::userId, guest);

    // A restart after ann shows the forms with her name filled in. Once the guest button has been
    // used, the next restart goes straight to the hall again, and with the guest's id from the
    // beginning.
    Begin();
    ASSERT_TRUE(ShowsForms());
    EXPECT_EQ(Widget<platform::InputField>("login/Account/Input").text, "ann");
    Widget<platform::Button>("login/GuestBtn").Click();
    ASSERT_TRUE(InTheHall());
    Begin();
    ASSERT_TRUE(InTheHall());
    EXPECT_EQ(GameContext::userId, guest);
}

TEST_F(ServerInsideTest, ShowsTheFormsWhenSomethingGoesWrong) {
    Begin();
    // The automatic login runs into a closed server. It mustn't be repeated silently: the reason
    // is told, and the forms appear so that the player can try again himself.
    Proto::GameServerPoT closed;
    closed.status = Proto::GameServerStatusPo::Maintain;
    server->NameGameServer(closed);
    ASSERT_TRUE(Until([] { return UI::IsOpened(UI::START); }));
    EXPECT_TRUE(Tells("服务器维护中，请稍后再试！"));
    EXPECT_TRUE(ShowsForms());
    server->NameGameServer({});
    Widget<platform::Button>("login/GuestBtn").Click();
    SkipTutorial();
}

// That one has a port of its own, which nobody names.
TEST_F(ServerInsideTest, LeadsToTheSameGameAtAServerBesideIt) {
    Begin();
    SkipTutorial();
    int owner = GameContext::userId;
    // From here on the client looks for the server that belongs to its data folder, instead of
    // getting a line from the object directly.
    Network::NetProxy::OwnServer = [] { return Server::CallOwnServer(Server::Accounts::InDataFolder()); };
    // Each round replaces the server under an open line and expects the same player. Since the
    // device id is removed at the end of the first round, the second has to recognise him without
    // it.
    for (int start = 0; start < 2; ++start) {
        server.reset();
        server = std::make_unique<Server::GameServer>(
            Server::GameServer::Settings{.owned = Server::Accounts::InDataFolder(),
                                         .accounts = std::make_shared<Server::Accounts>()},
            Server::Tables::Read());
        ASSERT_TRUE(Agree());
        EXPECT_TRUE(Enter(SceneType::Hall));
        EXPECT_EQ(GameContext::userId, owner);
        platform::prefs::Remove("guest_device_id");
    }
    // With no server left for this folder the attempt has to fail with a tip.
    server.reset();
    ASSERT_TRUE(Agree());
    Widget<platform::Button>("login/GuestBtn").Click();
    EXPECT_TRUE(Tells("连接失败，请重试")) << "whoever else listens isn't asked";
    EXPECT_THAT(log.TakeErrors(), testing::ElementsAre("服务器连接异常"));
}

TEST_F(LoginTest, AServerThatNeverAnswersLeadsBackToTheLogin) {
    // The line stays open and the request arrives, but no answer follows. That must end the
    // waiting by itself and is told with a different text than a broken line.
    server->Withhold(Proto::ProtoType::GuestLogin);
    Widget<platform::Button>("login/GuestBtn").Click();
    ASSERT_TRUE(Until([] { return UI::IsOpened(UI::Dialog); }));
    EXPECT_THAT(log.TakeErrors(), testing::ElementsAre("服务器没有应答"));
    EXPECT_FALSE(UI::IsOpened(UI::NetWaiting));
    UI::Panel<UIDialog>()->OnOK();
    ASSERT_TRUE(Until([] { return UI::IsOpened(UI::START); }));
    server->Withhold(Proto::ProtoType::GuestLogin, false);
    EXPECT_TRUE(Enter(SceneType::Hall));
}

// The machine slept, and the server believes that whoever hasn't logged in has gone.
TEST_F(ServerInsideTest, OutlivesAHaltOfTheWholeProcess) {
    // Moves both clocks by ten minutes, 600'000 milliseconds for the server and 600 seconds for
    // the client, and then runs some frames in which either side can notice the gap.
    auto halt = [&] {
        server->PassTime(600'000);
        platform::time::PassRealTime(600);
        for (int i = 0; i < 60; ++i) Frame(), std::this_thread::sleep_for(std::chrono::milliseconds(1));
    };
    Begin();
    SkipTutorial();
    halt();
    EXPECT_FALSE(UI::IsOpened(UI::Dialog)) << "in the hall it changes nothing";
    EXPECT_TRUE(GameContext::NetClient->Connected());

    SwitchAccount();
    ASSERT_TRUE(ShowsForms());
    // The refused login leaves a line that is connected but has no player on it. Unlike the one in
    // the hall, it doesn't outlast the halt, so the dialog about the broken line is expected.
    LogIn("nobody", "secret");
    EXPECT_TRUE(Tells("账号不存在")); // the line stays open
    halt();
    ASSERT_TRUE(Agree());
    EXPECT_FALSE(UI::IsOpened(UI::Dialog));
    EXPECT_TRUE(ShowsForms());
    EXPECT_TRUE(Enter(SceneType::Hall));
}

} // namespace
} // namespace Tessar
