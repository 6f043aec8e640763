// One command is the whole game: its server is inside, and whatever ends it, the player goes on where he was.

#include <csignal>
#include <fmt/ranges.h>
#include <fstream>
#include <gmock/gmock.h>

#include "app/game_context.h"
#include "app/players/human_player.h"
#include "app/players/stored_data.h"
#include "app/run.h"
#include "combat/weapons/weapon_ctrl.h"
#include "dungeon/room.h"
#include "dungeon/room_manager.h"
#include "foundation/game_const.h"
#include "net/net_proxy.h"
#include "net/proto/shop_generated.h"
#include "platform/prefs/paths.h"
#include "platform/ui/cell_list.h"
#include "platform/ui/input_field.h"
#include "server/game_server.h"
#include "services/item_helper.h"
#include "services/item_vo.h"
#include "services/mail_ctrl.h"
#include "services/package_mgr.h"
#include "services/setting_vo.h"
#include "tests/support/open_trials.h"
#include "ui/ui.h"
#include "ui/ui_dialog.h"
#include "ui/ui_difficulty_select.h"
#include "ui/ui_gift_code.h"
#include "ui/ui_mail.h"
#include "ui/ui_main_func.h"
#include "ui/ui_op.h"
#include "ui/ui_shop.h"
#include "ui/ui_shop_item_detail.h"
#include "units/player.h"

namespace Tessar {
namespace {

// The game from its start on.
struct Evening {
    GameRun game{{}, R"({"testMode": false, "networkMode": true, "needGuide": true})"};
    Server::GameServer server{{.port = -1, .tutorial = true, .accounts = std::make_shared<Server::Accounts>()},
                              Server::Tables::Read()};
    HumanPlayer player{[this] { game.engine().Frame(1 / 30.0f); }};

    Evening() {
        // The hook keeps a pointer to this Evening, which therefore must stay alive and in place
        // while the game may connect.
        Network::NetProxy::OwnServer = [this] { return server.Connect(); };
    }

    void Until(const char* what, const std::function<bool()>& reached) {
        // The condition is asked before each step and once more after the last, so it may come
        // true in step 3000 itself.
        for (int frame = 0; frame < 3000 && !reached(); ++frame) player.Step();
        if (!reached()) throw std::runtime_error(std::string("this never happens: ") + what);
    }
    void Arrive(SceneType place) {
        Until("he arrives",
              [=] { return GameContext::curScene == place && GameContext::hero && GameContext::hero->EnableInput(); });
    }
    static int Room() { // -1 outside dungeons
        auto room = RoomManager::Exists() ? RoomManager::Instance().curRoom : nullptr;
        return room ? room->Index : -1;
    }
};

// All that he has, and where he is.
std::string Belongings() {
    // Written by one process and compared in another, so it holds plain values and no addresses.
    // It has to stay on one line, as the test reads it back with a single getline().
    auto& pack = PackageMgr::Instance();
    std::string text =
        fmt::format("scene {}, room {}, {} gold, {} diamonds, music {}, in hand {}; in the pack",
                    static_cast<int>(GameContext::curScene), Evening::Room(), pack.gold, pack.diamond,
                    GameContext::setting->Get(SettingConst::Audio_BGM), GameContext::hero->WeaponCtrl->GetWeaponIds());
    for (auto& item : pack.playerPackageItems)
        if (item) text += fmt::format(" {}: {} of {},", item->cellId, item->itemNum, item->itemId);
    return text;
}

std::filesystem::path Diary() { return platform::paths::PersistentData() / "diary"; }

void PlayTheFirstEvening() {
    Evening evening;
    auto& player = evening.player;
    evening.Until("the story begins", [] { return UI::IsOpened(UI::UIOP); });
    UI::Panel<UIOP>()->Skip();
    evening.Until("he is asked whether he wants the tutorial", [] { return UI::IsOpened(UI::Dialog); });
    UI::Panel<UIDialog>()->OnCancel();
    evening.Arrive(SceneType::Hall);

    // Belongings() names the music volume, so a changed setting has to survive as well.
    UI::Open<UIMainFunc>()->bgmBar->OnValueChange(0.3f);
    UI::Panel<UIMainFunc>()->OnClose();
    auto& purse = PackageMgr::Instance();
    UI::Open<UIGiftCode>()->codeField->text = "WELCOME";
    UI::Panel<UIGiftCode>()->Submit();
    evening.Until("the code counts", [] { return UI::IsOpened(UI::Dialog); });
    UI::Panel<UIDialog>()->OnOK();
    MailCtrl::Instance().TosGetMail();
    evening.Until("the mails come", [] { return UI::IsOpened(UI::Mail); });
    // The mails may bring gold or diamonds, so the sum is watched: with 100 and 20 before, 100 and
    // 70 after will do.
    int before = purse.gold + purse.diamond;
    UI::Panel<UIMail>()->OneKeyGet();
    evening.Until("the mails are emptied", [&] { return purse.gold + purse.diamond > before; });
    UI::Close(UI::GetAwardEffect);
    UI::Close(UI::Mail);

    auto shop = UI::Open<UIShop>(Proto::ShopTabTypePo::Gift);
    evening.Until("the goods come", [&] { return shop->_items->Count() > 0; });
    before = purse.diamond;
    shop->_items->At<ShopItemView>(0)->OnBuyClick();
    shop->_itemDetailView->OnBuyClick();
    evening.Until("he pays", [&] { return purse.diamond < before; });
    UI::Close(UI::GetAwardEffect);
    UI::Close(UI::Shop);

    OpenTrials(evening.server);
    UI::Open<UIDifficultySelect>()->OnButtonEnterClick();
    evening.Arrive(SceneType::Copy);
    // Won means that the server's record has moved past room 0 and the game stands in the same
    // room. With the server at 1 and the game still in room 0, the fight goes on; outside a
    // dungeon Room() is -1 and can't match.
    auto hasWonARoom = [&] {
        int won = 0;
        evening.server.ForEachPlayer([&](auto& record) { won = record.Game().roomCopy->curLayer->curRoomIndex; });
        return won > 0 && won == Evening::Room();
    };
    if (!player.PlayUntil(hasWonARoom, 10)) throw std::runtime_error("the fight isn't won");
    for (int frame = 0; frame < 60; ++frame) player.Step(); // what lies near him flies to him
    // Until then the pack in the game and the server's record may differ, and the diary could
    // promise things that were never stored.
    evening.Until("the server has answered for all that he took",
                  [] { return ItemHelper::underWay.empty() && ItemHelper::goldUnderWay.empty(); });
    // The temporary stream is closed at the end of this statement, so the line is on file before
    // SIGKILL, which flushes no buffers.
    std::ofstream(Diary()) << Belongings();
}

TEST(OneGame, GoesOnWhereItWasKilled) {
    StoredData stored;
    // Runs in the child process of the death test. Success ends it by the signal; a failed evening
    // prints its reason to the error stream, which the death test captures, and leaves with code
    // 1, so the two can't be mixed up.
    auto play = [] {
        try {
            PlayTheFirstEvening();
            std::raise(SIGKILL);
        } catch (const std::exception& e) {
            std::cerr << e.what() << std::endl;
        }
        std::_Exit(1);
    };
    EXPECT_EXIT(play(), testing::KilledBySignal(SIGKILL), "");
    std::string then, now;
    std::getline(std::ifstream(Diary()), then);
    // The first evening's singletons died with the child, so this game starts from what lies in
    // the stored data.
    Evening evening;
    evening.Arrive(SceneType::Copy);
    EXPECT_EQ(Belongings(), then);
}

} // namespace
} // namespace Tessar
