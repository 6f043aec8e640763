// Gift codes, mails and the shop, as a player uses them, against the local server.

#include "foundation/player_prefs_util.h"
#include "platform/ui/button.h"
#include "platform/ui/input_field.h"
#include "platform/ui/text.h"
#include "tests/support/at_the_server.h"
#include "ui/ui.h"
#include "ui/ui_dialog.h"
#include "ui/ui_gift_code.h"

namespace Tessar {
namespace {

struct MailAndShopTest : AtTheServer {
    // The message on the screen, which is then agreed to.
    std::string Told() {
        Wait([] { return UI::IsOpened(UI::Dialog); });
        auto dialog = UI::Panel<UIDialog>();
        std::string text = dialog->tipText->text;
        dialog->OnOK();
        return text;
    }
};

TEST_F(MailAndShopTest, AGiftCodeWorksOnce) {
    auto panel = UI::Open<UIGiftCode>();
    panel->Submit();
    Seconds(0.3f);
    EXPECT_FALSE(UI::IsOpened(UI::Dialog)) << "nothing was typed";
    panel->codeField->text = "WELCOME ";
    panel->Submit();
    EXPECT_EQ(Told(), "礼包码错误");
    EXPECT_TRUE(panel->IsOpen());
    panel->codeField->text = "WELCOME";
    panel->Submit();
    EXPECT_EQ(Told(), "成功获取礼包，请前往邮件查收");
    EXPECT_FALSE(panel->IsOpen());
    EXPECT_EQ(PlayerPrefsUtil::GetInt(GamePlayerPrefs::GETGIFT), 1);
    UI::Open<UIGiftCode>();
    panel->Submit(); // it's still there
    EXPECT_EQ(Told(), "礼包码已被使用");
}

} // namespace
} // namespace Tessar
