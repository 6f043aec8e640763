/*
 * Leads a player from the start panel into the game by a chain of requests and answers.
 * ConnectServer reaches the login server and reports to connectCallback; registering, an account
 * login or a guest login follows, and success in any of them leads to TryGameLogin. From there the
 * game server is asked, and TocGameLogin stores its answer through TakeGameData before it hands
 * over to Resume or OfferGuide. The steps share GameContext::NetClient and the waiting panel,
 * which ConnectServer opens and which has to be closed on success and failure alike.
 */
#include "services/login_ctrl.h"

#include <nlohmann/json.hpp>

#include "app/audio_manager.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/quality_manager.h"
#include "app/transition_helper.h"
#include "city/city_area_block_manager.h"
#include "combat/weapons/weapon_ctrl.h"
#include "foundation/debugger.h"
#include "foundation/game_const.h"
#include "foundation/player_prefs_util.h"
#include "guide/boss_train_vo.h"
#include "guide/guide_manager.h"
#include "net/net_proxy.h"
#include "net/proto/login_generated.h"
#include "net/proto_read.h"
#include "net/server_time.h"
#include "platform/prefs/application.h"
#include "platform/prefs/prefs.h"
#include "services/analytics_sdk.h"
#include "services/boss_train_proto_converter.h"
#include "services/city_proto_converter.h"
#include "services/dungeon_vo.h"
#include "services/item_proto_converter.h"
#include "services/mail_ctrl.h"
#include "services/pack_ctrl.h"
#include "services/package_mgr.h"
#include "services/player_vo.h"
#include "services/room_proto_converter.h"
#include "services/sdk_manager.h"
#include "services/setting_ctrl.h"
#include "services/setting_vo.h"
#include "services/training_proto_converter.h"
#include "services/training_vo.h"
#include "ui/ui.h"
#include "ui/ui_dialog.h"
#include "ui/ui_main.h"
#include "ui/ui_start.h"
#include "units/player.h"

namespace Tessar::Login {

using namespace Proto;
using utils::Debugger;

namespace {

// Under another key the saved id wouldn't be found, and TosGuestLogin would ask the SDK for one
// again.
constexpr char GuestDeviceIdKey[] = "guest_device_id";
constexpr char NoServer[] = "连接失败，请重试";
const platform::Color Red(1, 0, 0, 1);

void Count(const char* event) { AnalyticsSdk::eventCustom(event, true); }

// The line stays, so that another try is quick.
void Refuse(const char* text) {
    // The panel has been open since ConnectServer. If it stayed, the player would go on waiting
    // for a login that has already ended.
    UI::Close(UI::NetWaiting);
    LoginCtrl::ShowError(text, Red);
}

void RefuseUnknown(int result) { Refuse(("服务器未知错误" + std::to_string(result)).c_str()); }

// For failures after which the present connection is of no more use. The next try has to connect
// again, unlike after a plain Refuse.
void HangUpAndRefuse(const char* text) {
    GameContext::NetClient->Disconnect();
    Refuse(text);
}

} // namespace

std::string LoginInfo::ToJson() const {
    // ordered_json keeps the fields in the order written here, where the plain json type would
    // sort them by name.
    return nlohmann::ordered_json{{"platform", platform}, {"appId", appId}, {"version", version}}.dump();
}

LoginInfo LoginCtrl::GetLoginInfo() {
    namespace application = platform::application;
    return {application::PlatformName(), application::Id(), application::Version()};
}

void LoginCtrl::ShowError(const std::string& tip, const platform::Color& color) {
    // The dialog has no use for the color, so it counts only while the start panel exists.
    if (auto start = UI::Panel<UIStart>()) start->ShowTip(tip, color);
    else UIDialog::Show(tip);
}

// ---- to the login server

void LoginCtrl::ConnectServer() {
    auto& net = *GameContext::NetClient;
    net.Init();
    // Opened before the connection is tried, since either callback may close it or go on from it.
    // A successful connection leaves it open until the game login is answered or something is
    // refused.
    UI::Open(UI::NetWaiting);
    try {
        net.Connect({this, &LoginCtrl::OnConnectSuccess}, {this, &LoginCtrl::OnConnectFail});
    } catch (const std::exception& e) { // nobody knows that host
        // A throw takes the same way as a failed connection: the panel closes, the line is dropped
        // and connectCallback hears false.
        Debugger::LogException(e);
        OnConnectFail();
    }
}

void LoginCtrl::OnConnectSuccess() {
    // The copy keeps the function alive while it runs, even if it puts another one into
    // connectCallback.
    if (auto callback = connectCallback) callback(true); // which may connect anew
}

void LoginCtrl::OnConnectFail() {
    // Panel and line are cleared before the callback runs. It may start a new try at once, and
    // cleaning up afterwards would close that try's panel and connection.
    UI::Close(UI::NetWaiting);
    GameContext::NetClient->Disconnect();
    if (auto callback = connectCallback) callback(false);
}

void LoginCtrl::TosAccountRegister(const std::string& account, const std::string& password) {
    GameContext::NetClient->Request<AccountRegisterTos>({this, &LoginCtrl::TocAccountRegister}, account, password,
                                                        GetLoginInfo().ToJson());
    Count("tos_account_register");
}

void LoginCtrl::TocAccountRegister(const Network::ProtoWrapper& wrapper) {
    auto& toc = wrapper.As<AccountRegisterToc>();
    // Each refusal returns before the events are counted and before the game login, so the code
    // below the switch runs for Success alone. The two other answers of the login server work the
    // same way.
    switch (toc.result()) {
    case AccountRegisterResultPo::Success: break;
    case AccountRegisterResultPo::AccountExist: return Refuse("账号已经存在");
    case AccountRegisterResultPo::AccountOrPasswordIllegal: return Refuse("账号或密码不合法");
    case AccountRegisterResultPo::AccountBan: return Refuse("账号非法");
    case AccountRegisterResultPo::VersionExpired: return Refuse("包版本已过期，请更新版本！");
    default: return RefuseUnknown(static_cast<int>(toc.result()));
    }
    Count("toc_account_register");
    Count("create_new_account");
    TryGameLogin(ToText(toc.openAccount()), toc.gameServer());
}

void LoginCtrl::TosAccountLogin(const std::string& account, const std::string& password) {
    GameContext::NetClient->Request<AccountLoginTos>({this, &LoginCtrl::TocAccountLogin}, account, password,
                                                     GetLoginInfo().ToJson());
    Count("tos_account_login");
}

void LoginCtrl::TocAccountLogin(const Network::ProtoWrapper& wrapper) {
    auto& toc = wrapper.As<AccountLoginToc>();
    switch (toc.result()) {
    case AccountLoginResultPo::Success: break;
    case AccountLoginResultPo::PasswordError: return Refuse("账号或密码错误");
    case AccountLoginResultPo::AccountNotExist: return Refuse("账号不存在");
    case AccountLoginResultPo::AccountBan: return Refuse("账号已被Ban");
    case AccountLoginResultPo::VersionExpired: return Refuse("包版本已过期，请更新版本！");
    default: return RefuseUnknown(static_cast<int>(toc.result()));
    }
    Count("toc_account_login");
    TryGameLogin(ToText(toc.openAccount()), toc.gameServer());
}

// The player's own server knows him without the id, once he has been there.
void LoginCtrl::TosGuestLogin() {
    namespace prefs = platform::prefs;
    auto deviceId = prefs::GetString(GuestDeviceIdKey);
    // The SDK is asked only when no id is saved; later logins send the saved one, so the guest
    // keeps his account even if the SDK were to give another id. Without any id there is nothing
    // to log in with, so the connection is given up.
    if (deviceId.empty()) {
        deviceId = SDK::SDKManager::GetUniqueId();
        if (deviceId.empty()) return HangUpAndRefuse("设备游客账号生成失败");
        prefs::SetString(GuestDeviceIdKey, deviceId);
        prefs::Flush(); // without it the guest can't come back
    }
    GameContext::NetClient->Request<GuestLoginTos>({this, &LoginCtrl::TocGuestLogin}, deviceId,
                                                   GetLoginInfo().ToJson());
    Count("tos_guest_login");
}

void LoginCtrl::TocGuestLogin(const Network::ProtoWrapper& wrapper) {
    auto& toc = wrapper.As<GuestLoginToc>();
    switch (toc.result()) {
    case GuestLoginResultPo::Success: break;
    case GuestLoginResultPo::AccountBan: return Refuse("游客账号已被Ban");
    case GuestLoginResultPo::AccountInvalid: return Refuse("游客账号无效，请重试");
    case GuestLoginResultPo::VersionExpired: return Refuse("包版本已过期，请更新版本！");
    default: return RefuseUnknown(static_cast<int>(toc.result()));
    }
    Count("toc_guest_login");
    // A guest login creates the account on the way if need be, so only the answer can tell a new
    // player from a returning one. Registering always counts as new.
    if (toc.create()) Count("create_new_account");
    TryGameLogin(ToText(toc.openAccount()), toc.gameServer());
}

// ---- to the game server

void LoginCtrl::TryGameLogin(const std::string& openAccount, const GameServerPo* gameServer) {
    // Without a named server the same connection serves for the game login, so it must not be
    // dropped here.
    if (!gameServer) return TosGameLogin(openAccount);
    auto& net = *GameContext::NetClient;
    // The line to the login server ends before the status is looked at. After a refusal below,
    // another try therefore starts with ConnectServer.
    net.Disconnect();
    switch (gameServer->status()) {
    case GameServerStatusPo::Normal: break;
    case GameServerStatusPo::Ready: return Refuse("服务器即将开服中，请等待！");
    case GameServerStatusPo::Maintain: return Refuse("服务器维护中，请稍后再试！");
    default: return Refuse("服务器未知错误，请稍后再试！");
    }
    net.SetServer(ToText(gameServer->host()), gameServer->port());
    try {
        // The callback holds its own copy of openAccount: the callers pass a temporary string,
        // which may be gone by the time the connection stands.
        net.Connect([openAccount] { Instance().TosGameLogin(openAccount); }, [] { HangUpAndRefuse(NoServer); });
    } catch (const std::exception& e) {
        Debugger::LogException(e);
        HangUpAndRefuse(NoServer);
    }
}

void LoginCtrl::TosGameLogin(const std::string& openAccount) {
    GameContext::NetClient->Request<GameLoginTos>({this, &LoginCtrl::TocGameLogin}, openAccount,
                                                  GetLoginInfo().ToJson());
    Count("tos_game_login");
}

void LoginCtrl::TocGameLogin(const Network::ProtoWrapper& wrapper) {
    UI::Close(UI::NetWaiting);
    auto& toc = wrapper.As<GameLoginToc>();
    auto* game = toc.gameData();
    // Success alone isn't enough, as TakeGameData uses player and pack without asking. An answer
    // that lacks either is handled as a failure and shows "NoData" in place of the result's name.
    bool complete = game && game->player() && game->pack();
    if (toc.result() != GameLoginResultPo::Success || !complete) {
        GameContext::NetClient->Disconnect();
        AnalyticsSdk::eventCustom("login_failed", false);
        // Reached only on failure, when the start panel hasn't been disposed of yet, so the player
        // can try again from its forms.
        if (auto start = UI::Panel<UIStart>()) start->ShowForms();
        if (toc.result() == GameLoginResultPo::OnlineLimit) return UIDialog::Show("服务器人数过多，请稍后再试！");
        if (toc.result() == GameLoginResultPo::VersionExpired) return UIDialog::Show("包版本已过期，请更新版本！");
        bool refused = toc.result() != GameLoginResultPo::Success;
        return UIDialog::Show("登陆出错：" + (refused ? NameOf(toc.result()) : std::string("NoData")));
    }
    UI::Dispose(UI::START);
    MailCtrl::Instance().ForgetRequests();
    ServerTime::SetLoginServerTime(toc.serverTime());
    // Has to compare before the next line overwrites userId. The same player logging in again
    // keeps his records, while another player or a new one starts from empty ones.
    if (GameContext::userId != game->player()->userId() || toc.isNew()) ForgetPlayer();
    GameContext::userId = game->player()->userId();
    // Must come before TakeGameData, which writes GETGIFT and reads GUIDESCENE. Later it would
    // wipe the fresh value, and an old GUIDESCENE could hide the tutorial from a new player.
    if (toc.isNew()) PlayerPrefsUtil::Clear(); // another server or a lost file may have given this number before
    Count("login_success");
    AnalyticsSdk::UserLogin(GameContext::userId);

    // TakeGuide may set GUIDESCENE within this call, so the preference is read only afterwards. A
    // step of 0 or more with GUIDESCENE still 0 leads to the tutorial; everything else resumes the
    // game.
    int guideStep = TakeGameData(*game);
    if (guideStep < 0 || PlayerPrefsUtil::GetInt(GamePlayerPrefs::GUIDESCENE) != 0) Resume(*game);
    else OfferGuide(guideStep);
}

// ---- what the server tells of the player

// The records stay the same objects, as others hold them.
void LoginCtrl::ForgetPlayer() {
    OpenCity::CityAreaBlockManager::Instance().Data = nullptr;
    GameContext::worldDifficulty = 0;
    // Assigning through the pointer empties the record in place. Replacing the pointer would leave
    // other holders with the previous player's data.
    if (GameContext::training) *GameContext::training = {};
    if (GameContext::bossTrainData) *GameContext::bossTrainData = {};
    GameContext::setting->Clear();
    GuideManager::Instance().Clear();
    GameContext::game->ForgetHero();
}

// Needs player and pack to be there, which TocGameLogin has checked. The order matters further
// down: settings are read before the character, the joystick, the quality and the volumes that are
// updated after them.
int LoginCtrl::TakeGameData(const GamePo& game) {
    auto& playerPo = *game.player();
    auto player = std::make_shared<PlayerVo>();
    player->gold = playerPo.gold();
    player->diamond = playerPo.diamond();
    player->hp = playerPo.hp();
    player->es = playerPo.es();
    player->ep = playerPo.ep();
    player->reliveTimes = playerPo.reliveTimes();
    player->sceneType = static_cast<int>(playerPo.sceneType());
    player->weaponCellId = playerPo.weaponCellId();
    for (auto* weapon : Each(playerPo.weapons())) player->weapons.push_back(ItemProtoConverter::ToItemVo(*weapon));
    GameContext::playerData = player;
    PlayerPrefsUtil::SetInt(GamePlayerPrefs::GETGIFT, game.CeShiWanJiaGiftGeted());
    // A hero exists already when the login happens with the game loaded; his weapons are then set
    // from the new data. Without one, the list just waits in playerData.
    if (auto hero = GameContext::hero; hero && hero->WeaponCtrl) hero->WeaponCtrl->InitialWeapon(player->weapons);

    auto& pack = PackageMgr::Instance();
    pack.SetPurse({playerPo.gold(), playerPo.diamond(), playerPo.tzCoin(), playerPo.yzCoin()});
    pack.Clear(); // what comes is the whole pack
    PackCtrl::Instance().UpdatePack(*game.pack());
    if (game.setting()) SettingProtoConverter::ToSettingVo(*GameContext::setting, *game.setting());
    TakeCharacter();
    // Resume writes through both pointers without a check, so they must exist from here on.
    // Existing records are kept for those who hold them.
    if (!GameContext::bossTrainData) GameContext::bossTrainData = std::make_shared<BossTrainVo>();
    if (!GameContext::training) GameContext::training = std::make_shared<TrainingVo>();
    int guideStep = TakeGuide(game);

    if (auto main = UI::Panel<UIMain>()) main->UpdateJoystickControl();
    QualityManager::Instance().Update();
    AudioManager::Instance().UpdateBgmVolume();
    AudioManager::Instance().UpdateEffectVolumn();
    return guideStep;
}

void LoginCtrl::TakeCharacter() {
    // A reference, so that the assignment below changes the config itself. The present index also
    // serves as the default when the setting holds no character. With a hero in play his model is
    // changed instead, and this function leaves the index alone.
    auto& current = GameContext::game->config.curPlayerIndex;
    int chosen = GameContext::setting->GetInt(SettingCtrl::Character, current);
    if (GameContext::hero) GameContext::hero->ChangeCharModel(chosen);
    else current = chosen;
}

int LoginCtrl::TakeGuide(const GamePo& game) {
    auto* guide = game.guide();
    if (!guide) return -1;
    auto* list = guide->guideList();
    // The first entry alone decides: if it reads "True", the tutorial counts as finished, here and
    // in the preferences. An empty or missing list goes on to the check below.
    if (list && list->size() > 0 && ToText(list->Get(0)->value()) == "True") {
        PlayerPrefsUtil::SetInt(GamePlayerPrefs::GUIDESCENE, 1);
        // Marks the steps with a value above 0 as done, which leaves out None if it is 0 and
        // anything negative.
        for (auto& step : EnumNamesOf(GuideStep::None))
            if (step.value > 0) GuideManager::Instance().SetGuideState(static_cast<GuideStep>(step.value));
        return -1;
    }
    // With needGuide set, GUIDESCENE at 0 and noviceStep 2 the result is 2. If either condition
    // fails it is -1, and the game resumes.
    bool due = GameContext::game->config.needGuide && PlayerPrefsUtil::GetInt(GamePlayerPrefs::GUIDESCENE) == 0;
    return due ? guide->noviceStep() : -1;
}

// ---- into the game

void LoginCtrl::Resume(const GamePo& game) {
    // City, boss training and training are filled first, because the choice of scene below looks
    // at them. The difficulty is taken even when cityId is 0, but the city itself is set up only
    // for an id above 0.
    auto& city = OpenCity::CityAreaBlockManager::Instance();
    if (auto* cityPo = game.city()) {
        GameContext::worldDifficulty = cityPo->maxCompleteStep();
        if (cityPo->cityId() > 0) {
            city.Init(GameContext::game->config.openCityConfig, cityPo->cityId());
            if (city.Data) OpenCity::CityProtoConverter::ToCityVo(*cityPo, *city.Data);
        }
    }
    if (game.bossTrain()) BossTrainProtoConverter::ToBossTrainVo(*GameContext::bossTrainData, *game.bossTrain());
    if (game.training()) TrainingProtoConverter::ToTrainingVo(*GameContext::training, *game.training());

    auto sceneType = game.player()->sceneType();
    if (sceneType == SceneTypePo::Copy && game.roomCopy()) {
        // If the converter can't restore the run, this branch doesn't return. The scene type fits
        // none of the later ones, so the player ends up in the hall.
        auto run = std::make_shared<Model::DungeonVo>();
        run->curLayer = std::make_shared<Model::LayerVo>();
        if (RoomProtoConverter::ToDungeonVo(*game.roomCopy(), *run)) return TransitionHelper::ToNewBattle(run);
    }
    // The saved scene is entered only if its data arrived. A city without area blocks, like a boss
    // training without rooms, falls through to the hall.
    if (sceneType == SceneTypePo::City && city.Data && !city.Data->AreaBlocks.empty())
        return TransitionHelper::ToCity();
    if (sceneType == SceneTypePo::BossTrain && !GameContext::bossTrainData->rooms.empty())
        return TransitionHelper::ToBossTrain();
    TransitionHelper::ToHall();
}

void LoginCtrl::OfferGuide(int guideStep) {
    // Captures the step by value, as the dialog may call it long after OfferGuide has returned.
    auto play = [guideStep] {
        PlayerPrefsUtil::SetInt(GamePlayerPrefs::TIPSKIPGUIDE, 1); // he has answered
        GameContext::game->InitGuide(guideStep);
        AnalyticsSdk::ContinueNovice();
    };
    // Only a player at step 0 or 1 who hasn't answered yet is asked. At step 2 the tutorial goes
    // on at once, and so it does at step 1 once TIPSKIPGUIDE is set.
    if (guideStep > 1 || PlayerPrefsUtil::GetInt(GamePlayerPrefs::TIPSKIPGUIDE) != 0) return play();
    Count("pop_ui_skip_novice");
    // The question asks about playing, but the events count skipping: the callback that plays
    // reports a cancelled skip, the other a confirmed one.
    UIDialog::ShowChoice(
        "是否进入新手引导关卡",
        [play] {
            Count("ui_skip_novice_cancel");
            play();
        },
        [] {
            GuideManager::Instance().TosSkipAllNoviceStep();
            Count("ui_skip_novice_ok");
            AnalyticsSdk::SkipNovice();
        });
}

} // namespace Tessar::Login
