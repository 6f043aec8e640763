#pragma once

#include <functional>
#include <string>

#include "foundation/singleton.h"
#include "platform/core/math.h"

namespace Tessar {

namespace Network {
struct ProtoWrapper;
}
namespace Proto {
struct GameLoginToc;
struct GameServerPo;
struct GamePo;
} // namespace Proto

namespace Login {

// What the server learns of the program that logs in.
struct LoginInfo {
    std::string platform, appId, version;
    std::string ToJson() const;
};

// Takes the player from the start panel into the running game: to the login server, from there to the game server that
// it names, and with what that one tells to the place where he left the game.
class LoginCtrl : public Singleton<LoginCtrl> {
public:
    // Runs when the login server is reached (true) or isn't (false).
    std::function<void(bool)> connectCallback;

    void ConnectServer();
    void OnConnectSuccess();
    void OnConnectFail();

    static LoginInfo GetLoginInfo();
    static void ShowError(const std::string& tip, const platform::Color& color); // on the start panel, if there is one

    void TosAccountRegister(const std::string& account, const std::string& password);
    void TocAccountRegister(const Network::ProtoWrapper& wrapper);
    void TosAccountLogin(const std::string& account, const std::string& password);
    void TocAccountLogin(const Network::ProtoWrapper& wrapper);
    void TosGuestLogin();
    void TocGuestLogin(const Network::ProtoWrapper& wrapper);

    void TryGameLogin(const std::string& openAccount, const Proto::GameServerPo* gameServer); // null: on this line
    void TosGameLogin(const std::string& openAccount);
    void TocGameLogin(const Network::ProtoWrapper& wrapper);

private:
    // These two give the stage of the tutorial that is due, or -1.
    int TakeGameData(const Proto::GamePo& game);
    int TakeGuide(const Proto::GamePo& game);
    void TakeCharacter();                   // the one that he played last
    void ForgetPlayer();                    // the records of whoever played before
    void Resume(const Proto::GamePo& game); // where he left the game
    void OfferGuide(int guideStep);         // the stage of the tutorial that is due
};

} // namespace Login
} // namespace Tessar
