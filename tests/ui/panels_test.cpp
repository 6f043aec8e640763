// The registry of panels, the main screen and the pause menu, in a running game.

#include "app/data/data_loader.h"
#include "app/data/item_tables.h"
#include "app/transition_helper.h"
#include "combat/weapons/part.h"
#include "combat/weapons/weapon_base.h"
#include "combat/weapons/weapon_ctrl.h"
#include "foundation/color_util.h"
#include "net/net_proxy.h"
#include "net/proto/common_generated.h"
#include "net/proto/records_generated.h"
#include "net/proto/shop_generated.h"
#include "platform/core/ref.h"
#include "platform/render/render.h"
#include "platform/ui/button.h"
#include "platform/ui/canvas.h"
#include "platform/ui/cell_list.h"
#include "platform/ui/image.h"
#include "platform/ui/text.h"
#include "services/common_award_vo.h"
#include "services/item_helper.h"
#include "services/item_vo.h"
#include "services/pack_ctrl.h"
#include "services/package_mgr.h"
#include "services/setting_vo.h"
#include "services/training_vo.h"
#include "tests/support/in_the_hall.h"
#include "tests/support/item.h"
#include "tests/support/panels.h"
#include "ui/key_text.h"
#include "ui/key_view.h"
#include "ui/ui.h"
#include "ui/ui_battle_result.h"
#include "ui/ui_broadcast_tip.h"
#include "ui/ui_complete.h"
#include "ui/ui_copy.h"
#include "ui/ui_dialog.h"
#include "ui/ui_equip_grid.h"
#include "ui/ui_get_award_effect.h"
#include "ui/ui_hud_tip.h"
#include "ui/ui_main.h"
#include "ui/ui_main_func.h"
#include "ui/ui_mask.h"
#include "ui/ui_pack.h"

namespace Tessar {
namespace {

using platform::time::Scale;

// The initializer of main runs after the InTheHall constructor, so the main screen has to be
// registered by then. The tests use main without checking it.
struct PanelsTest : InTheHall {
    // Calls the button's Click directly instead of posting a pointer event, so where the button
    // lies on the screen plays no part. A wrong path fails the test, but the assertion only leaves
    // this helper and the caller goes on.
    static void Click(platform::Ref<platform::Transform> panel, const char* path) {
        auto child = panel->Find(path);
        ASSERT_TRUE(child) << path;
        child->gameObject()->GetComponent<platform::Button>()->Click();
    }
    platform::Ref<UIMain> main = UI::Panel<UIMain>();
};

// Choose takes the words for touch first and those for keys second, and the device that was used
// last decides between them. The key plate on the pack button has to follow the same switch, so
// both are checked after each change of device.
TEST_F(PanelsTest, WordsNameTheKeyWhereAKeyboardPlays) {
    auto words = [] { return KeyText::Choose("点击", "按{Attack}、{Back}"); };
    auto tag = UI::Panel<UIMain>()->packBtn->transform()->Find("KeyTag/Plate")->gameObject();
    EXPECT_EQ(words(), "按空格、Esc");
    EXPECT_TRUE(tag->activeSelf());
    platform::window::Post({.kind = platform::window::Event::Kind::PointerDown, .pointer = 1});
    platform::window::Post({.kind = platform::window::Event::Kind::PointerUp, .pointer = 1});
    Seconds(0.1f);
    EXPECT_EQ(words(), "点击");
    EXPECT_FALSE(tag->activeSelf());
    // One press of any key brings the key words back; D is not among the keys named in the text.
    Key(KeyD, true);
    Key(KeyD, false);
    Seconds(0.1f);
    EXPECT_EQ(words(), "按空格、Esc");
    // One unknown name in braces makes Choose fall back to the first text as a whole, rather than
    // show a sentence with a hole in it.
    EXPECT_EQ(KeyText::Choose("点击", "按{Fly}"), "点击") << "there is no such key";
}

// HideAll records what was open and RecoverAllUI opens it again. The HUD is opened and closed
// before the first call, so having once been open must not put it on the record.
TEST_F(PanelsTest, WhatWasHiddenForAScenePlayedComesBack) {
    UI::Open(UI::HUD);
    UI::Close(UI::HUD);
    UI::HideAll();
    EXPECT_FALSE(main->IsOpen());
    // Opened between the two HideAll calls. If the second call replaced the record, the main
    // screen, hidden by then, would be missing from it and would not come back.
    UI::Open(UI::HUD);
    UI::HideAll(); // keeps the first record
    UI::RecoverAllUI();
    EXPECT_TRUE(main->IsOpen());
    // A second recovery has nothing left to bring back, so it must not open the HUD that was just
    // closed.
    UI::Close(UI::HUD);
    UI::RecoverAllUI();
    EXPECT_FALSE(UI::IsOpened(UI::HUD));
}

// UI::Close has to count for a panel that is hidden already. IsOpened says false for it, but it
// still stands on the record, and without being struck off it would return with the main screen.
TEST_F(PanelsTest, WhatWasClosedMeanwhileStaysClosed) {
    UI::Open(UI::HUD);
    UI::HideAll();
    EXPECT_FALSE(UI::IsOpened(UI::HUD));
    UI::Close(UI::HUD);
    UI::RecoverAllUI();
    EXPECT_TRUE(main->IsOpen());
    EXPECT_FALSE(UI::IsOpened(UI::HUD));
}

// Opening a hidden panel by hand settles its place on the record. If it stayed there, the recovery
// would open the HUD a second time after it had closed.
TEST_F(PanelsTest, WhatWasShownAnewMeanwhileIsNotShownAgain) {
    UI::Open(UI::HUD);
    UI::HideAll();
    UI::Open(UI::HUD);
    // This goes past UI::Close, which would strike the panel off the record itself and so hide an
    // entry that Open had left behind.
    UI::GetBehaviour<UIBehaviour>(UI::HUD)->Close(); // by itself
    UI::RecoverAllUI();
    EXPECT_FALSE(UI::IsOpened(UI::HUD));
}

// A message from ShowLast replaces the question before it, turns away the one after it and stays
// through HideAll. Only its own button ends it, and from then on ordinary messages are shown
// again.
TEST_F(PanelsTest, NothingTakesTheLastWayOnFromThePlayer) {
    int left = 0;
    // In front means last among the children of the same parent: with five siblings the dialog has
    // to have index 4.
    auto inFront = [] {
        auto panel = UI::Get(UI::Dialog)->transform();
        return panel->SiblingIndex() + 1 == static_cast<int>(panel->parent()->Children().size());
    };
    // The callbacks of the replaced and of the refused question fail the test, so the click on OK
    // further down can only pass by running the one from ShowLast.
    UIDialog::Show("question", [] { FAIL(); });
    UIDialog::ShowLast("the line is lost", [&] { ++left; });
    UIDialog::Show(
        "your pack is full", [] { FAIL(); }, {}, true);
    UI::HideAll();
    EXPECT_TRUE(UI::IsOpened(UI::Dialog));
    UI::RecoverAllUI();
    EXPECT_TRUE(inFront());
    UI::Open(UI::UIPACK);
    EXPECT_TRUE(inFront());
    EXPECT_EQ(UI::Panel<UIDialog>()->tipText->text, "the line is lost");
    Click(UI::Panel<UIDialog>()->transform(), "Btns/ButtonOK");
    EXPECT_EQ(left, 1);

    UIDialog::Show("afterwards");
    EXPECT_EQ(UI::Panel<UIDialog>()->tipText->text, "afterwards");
    // The guide is opened after the dialog, so the order of opening alone would put it in front.
    UI::Open(UI::UIGuide);
    EXPECT_TRUE(inFront()) << "a hint doesn't cover a message";
}

// The weapon reaches the hero through his weapon controller and not through the pack, yet the grid
// at index 1 has to show it once the pack opens.
TEST_F(PanelsTest, AWeaponThatWasFoundInATrialIsInThePack) {
    hero->WeaponCtrl->GetWeapon(41012);
    auto pack = UI::Open<UIPack>();
    ASSERT_TRUE(pack->UIEquipGrids[1]->PackageItem);
    EXPECT_EQ(pack->UIEquipGrids[1]->PackageItem->itemId, 41012);
}

TEST_F(PanelsTest, KeysClickWhatAPointerCouldClick) {
    constexpr int KeyB = 5, Escape = 41;
    // The press and the release are followed by 0.2 seconds, so that a panel has opened or closed
    // before the next check.
    auto tap = [&](int key) {
        Key(key, true);
        Key(key, false);
        Seconds(0.2f);
    };
    // The touch mask keeps pointers from the main screen, and the key has to respect it just as
    // they do. The same key works as soon as the mask is off.
    main->EnableTouchMask(true);
    tap(KeyB);
    EXPECT_FALSE(UI::IsOpened(UI::UIPACK));
    main->EnableTouchMask(false);
    tap(KeyB);
    EXPECT_TRUE(UI::IsOpened(UI::UIPACK));
    int cancelled = 0;
    // The dialog now lies over the pack. Escape has to reach the upper one only, and closing it
    // this way counts as cancelling.
    UIDialog::Show(
        "question", {}, [&] { ++cancelled; }, true);
    tap(Escape);
    EXPECT_FALSE(UI::IsOpened(UI::Dialog));
    EXPECT_EQ(cancelled, 1);
    EXPECT_TRUE(UI::IsOpened(UI::UIPACK)) << "one press closes one panel";
    // A choice needs a real answer, so Escape neither closes it nor runs its second callback. OnOK
    // then closes it with cancelled still at 1.
    UIDialog::ShowChoice("tutorial or not", {}, [&] { ++cancelled; });
    tap(Escape);
    EXPECT_TRUE(UI::IsOpened(UI::Dialog)) << "no answer";
    UI::Panel<UIDialog>()->OnOK();
    EXPECT_EQ(cancelled, 1);
    // The pack is the last panel left, and the press that closes it must not open the pause menu
    // as well. That takes another press, with nothing left to close.
    tap(Escape);
    EXPECT_FALSE(UI::IsOpened(UI::UIPACK));
    EXPECT_FALSE(UI::IsOpened(UI::MainFunc));
    tap(Escape);
    EXPECT_TRUE(UI::IsOpened(UI::MainFunc));
    EXPECT_EQ(Scale(), 0);
    // Escape still has to work while the time scale is 0, or the menu could not be left by the key
    // that opened it.
    tap(Escape);
    EXPECT_FALSE(UI::IsOpened(UI::MainFunc));
    EXPECT_EQ(Scale(), 1);
}

// It would come when the window closes, perhaps in the middle of enemies.
TEST_F(PanelsTest, AKeyIsForTheWindowOverItsButton) {
    constexpr int Escape = 41;
    auto tap = [&](int key) {
        Key(key, true);
        Key(key, false);
        Seconds(0.1f);
    };
    // Two weapons, since changing needs a second one to change to.
    hero->WeaponCtrl->InitialWeapon({MakeItem(41071), MakeItem(42011, 0, 1)});
    // Each key goes with the state that it puts the hero in when no window is open.
    for (auto [key, act] : {std::pair(KeyE, PlayerState::SKILL),
                            {KeyQ, PlayerState::CHANGEWEAPON},
                            {KeySpace, PlayerState::CommandAttack}}) {
        SCOPED_TRACE(key);
        // Looks at the state after each of six frames and remembers a hit, so a state that comes
        // and goes in between still counts.
        auto acts = [&, act = act] {
            bool does = false;
            for (int frame = 0; frame < 6; ++frame) {
                Frame();
                does |= Is(act);
            }
            return does;
        };
        tap(Escape);
        ASSERT_TRUE(UI::IsOpened(UI::MainFunc));
        // The key is pressed and released while the menu covers its button. Nothing may happen
        // now, nor in the six frames after the next Escape, where a press that had been kept would
        // show.
        Key(key, true);
        EXPECT_FALSE(acts());
        Key(key, false);
        Frame();
        Key(Escape, true);
        EXPECT_FALSE(acts());
        Key(Escape, false);
        ASSERT_FALSE(UI::IsOpened(UI::MainFunc));
        // The counterpart: without the menu the same key works, so the silence before was due to
        // the window.
        Key(key, true);
        EXPECT_TRUE(acts());
        Key(key, false);
        // Gives the action a second to end before the next key is tried.
        Seconds(1);
    }
}

// The button that accepts the offer also confirms the dialog which the offer opens. One press must
// not do both, or the player would agree to a question he never saw.
TEST_F(PanelsTest, TheGamepadAsksAndAnswersWithTheSameKey) {
    // The press and the release come 0.1 seconds apart, so the game runs frames with the dialog
    // open while the button is still down.
    auto tap = [&] {
        using Kind = platform::window::Event::Kind;
        for (auto kind : {Kind::PadDown, Kind::PadUp}) {
            platform::window::Post({.kind = kind, .button = 0});
            Seconds(0.1f);
        }
    };
    int agreed = 0;
    main->SetHandleAction(HandleType::Gamble, [&] {
        UIDialog::Show(
            "question", [&] { ++agreed; }, {}, true);
    });
    tap();
    EXPECT_TRUE(UI::IsOpened(UI::Dialog));
    EXPECT_EQ(agreed, 0);
    tap();
    EXPECT_FALSE(UI::IsOpened(UI::Dialog));
    EXPECT_EQ(agreed, 1);
}

TEST_F(PanelsTest, ThePauseMenuHoldsTimeAndEveryWayOutLetsItRun) {
    Click(main->transform(), "HandleSqure/PauseButton");
    auto menu = UI::Panel<UIMainFunc>();
    ASSERT_TRUE(menu && menu->IsOpen());
    EXPECT_EQ(Scale(), 0);
    Click(menu->transform(), "CloseBtn");
    EXPECT_FALSE(menu->IsOpen());
    EXPECT_EQ(Scale(), 1);

    // The second way out skips the close button: the return to the start closes the menu and
    // whatever was opened over it, and the time scale has to go back to 1 there too.
    Click(main->transform(), "HandleSqure/PauseButton");
    UI::Open(UI::Mail);
    TransitionHelper::ToStart(); // the connection was lost
    EXPECT_FALSE(UI::IsOpened(UI::Mail)) << "the next player has other mails";
    EXPECT_EQ(Scale(), 1);
    EXPECT_FALSE(menu->IsOpen());
}

// The buttons write the setting and apply it at once, without a step to confirm: the stored value,
// the joystick area and the render quality are all read while the menu is still open.
TEST_F(PanelsTest, SettingsHoldAtOnce) {
    auto menu = UI::Open<UIMainFunc>();
    Click(menu->transform(), "Panel/GraphicsContainer/Choice/EffectBtn");
    Click(menu->transform(), "Panel/ControlContainer/Choice/FreeBtn");
    EXPECT_EQ(GameContext::setting->GetInt(SettingConst::Graphics, 1), 2);
    EXPECT_TRUE(main->_joystickArea->activeSelf());
    EXPECT_FALSE(menu->CheckSetting(SettingConst::Graphics, 2, 1));
    // The volume is stored as a whole percentage that is cut and not rounded: 0.555 gives 55.5 and
    // is kept as "55".
    menu->bgmBar->OnValueChange(0.555f);
    EXPECT_EQ(GameContext::setting->Get(SettingConst::Audio_BGM), "55");
    EXPECT_EQ(platform::render::Quality(), 4) << "the best";
}

// The offers stand in places, and DoHandleAction runs the first one that is taken. It doesn't
// remove what it ran; that is done by SetHandleAction with nullptr.
TEST_F(PanelsTest, OfSeveralOffersTheEarliestRunsAndANewOneTakesTheLastFreedPlace) {
    std::string done;
    // Each action adds its letter, so done tells which offers ran and in what order.
    auto offer = [&](HandleType type, char name) { main->SetHandleAction(type, [&done, name] { done += name; }); };
    offer(HandleType::Drop, 'a');
    offer(HandleType::Crate, 'b');
    offer(HandleType::Weapon, 'c');
    main->DoHandleAction();
    // The order matters: b leaves the second place first and a leaves the first place last, so d
    // goes to the first place, ahead of c. The next run therefore adds d to the a that is there.
    main->SetHandleAction(HandleType::Crate, nullptr);
    main->SetHandleAction(HandleType::Drop, nullptr);
    offer(HandleType::Gamble, 'd'); // where the first one was
    EXPECT_EQ(main->handleName->text, "抽奖");
    main->DoHandleAction();
    main->SetHandleAction(HandleType::Gamble, nullptr);
    // Taking back an offer that is already gone must change nothing. The offer c is still there,
    // runs next and completes "adc".
    main->SetHandleAction(HandleType::Gamble, nullptr);
    main->DoHandleAction();
    EXPECT_EQ(done, "adc");
    EXPECT_TRUE(main->handleBtn_->activeSelf());
    main->SetHandleAction(HandleType::Weapon, nullptr);
    EXPECT_FALSE(main->HaveHandleAction());
    EXPECT_FALSE(main->handleBtn_->activeSelf());
}

TEST_F(PanelsTest, AMaskThatOpensAgainWhileItUncoversKeepsItsWork) {
    Seconds(2);
    auto mask = UI::Open<UIMask>();
    mask->CloseMask();
    // The mask is still uncovering at this point. Its earlier closing must neither swallow the
    // work handed to OpenMask nor run it twice, and the mask still has to close in the end.
    Seconds(0.1f);
    int runs = 0;
    UI::OpenMask([&] { ++runs; });
    Seconds(3);
    EXPECT_EQ(runs, 1);
    EXPECT_FALSE(mask->IsOpen());
}

TEST_F(PanelsTest, AnnouncementsScrollOneAfterTheOtherAlsoWhilePaused) {
    // The strip has to move by real time, since announcements also come while the game is halted.
    platform::time::SetScale(0);
    auto ticker = UI::Open<UIBroadcastTip>();
    ticker->AddMesageTip("一二三四五六七");
    ticker->AddMesageTip("再见");
    // Compares the span of the words with the strip, whose middle is zero. With a strip 200 wide
    // and words 50 wide, positions above -150 and below 100 count as visible.
    auto shows = [&](const char* text) { // some of it stands in the strip
        auto words = ticker->broadTipText->rectTransform();
        float strip = words->transform()->parent()->rect()->size().x / 2, from = words->anchoredPosition.x;
        return ticker->broadTipText->text == text && from < strip && from + words->size().x > -strip;
    };
    Seconds(0.1f);
    EXPECT_TRUE(shows("通知：一二三四五六七"));
    // The longer text is still seen after 21.1 seconds and has made way by 21.6. The shorter one
    // is still seen at 39.1 and gone by 39.6, so it needs less time to cross, and the ticker
    // closes after the last one.
    Seconds(21);
    EXPECT_TRUE(shows("通知：一二三四五六七"));
    Seconds(0.5f);
    EXPECT_TRUE(shows("通知：再见"));
    Seconds(17.5f);
    EXPECT_TRUE(shows("通知：再见"));
    Seconds(0.5f);
    EXPECT_FALSE(ticker->IsOpen());
}

// Counts the used entries of the platform's table of objects; a life of 0 marks a free one.
// Objects of every kind count, so a leak shows wherever it hangs.
int LivingObjects() {
    return static_cast<int>(std::ranges::count_if(platform::Slots::at, [](auto& slot) { return slot.life != 0; }));
}

TEST_F(PanelsTest, PanelsThatOpenAndCloseLeaveNothingBehind) {
    auto round = [&] {
        for (std::string name : AllPanels) {
            // A failed assertion only leaves this round, not the whole test.
            ASSERT_TRUE(UI::Open(name)) << name;
            Frame();
            UI::Close(name);
            EXPECT_FALSE(UI::IsOpened(name)) << name;
        }
        // Some panels halt the game. Time has to run again before rest waits, or what moves by
        // game time would still be there when it counts.
        platform::time::SetScale(1);
    };
    auto rest = [&] { // what fades or flies off does so
        Seconds(5);
        return LivingObjects();
    };
    // The first round is not measured, because a panel that is made on its first opening may stay
    // for the next one. After it, twenty more rounds must end with the same number of objects.
    round();
    int before = rest();
    for (int i = 0; i < 20; ++i) round();
    EXPECT_EQ(rest(), before);
}

TEST_F(PanelsTest, TheWordsOfAPlayModeStandAboveWhatWasFound) {
    main->ShowCopyTime(true, "一命通关");
    UIHUDTip::Show("获得：护卫无人机信标", {}, 20);
    // Gives the world height of a point on the rectangle, where part 0 is the lower edge and 1 the
    // upper. With y at -10 and a height of 20 these are -10 and 10 before the transform. The last
    // component of 1 lets the matrix apply its translation.
    auto heightOf = [](platform::Transform& at, float part) { // from its lower to its upper edge
        auto area = at.rect()->rect();
        return (at.LocalToWorld() * platform::Vector4(0, area.y + part * area.height, 0, 1)).y;
    };
    int frames = 0;
    // The tip moves, so it is compared in each of 90 frames and not only where it starts or ends.
    for (int i = 0; i < 90; ++i) {
        Frame();
        for (auto& plate : UI::Panel<UIHUDTip>()->gameObject()->GetComponentsInChildren<platform::CanvasGroup>()) {
            ++frames;
            EXPECT_LT(heightOf(*plate->transform(), 1), heightOf(*main->_copyTimeTxt->transform(), 0));
        }
    }
    // Without this the test would pass if no plate had ever been found.
    EXPECT_GT(frames, 30);
}

TEST_F(PanelsTest, AffixesOfADungeonHaveTheColoursOfTheirGrades) {
    constexpr int Faster = 305, Shielded = 301, Frail = 308; // green, blue, purple
    auto panel = UI::Open<UICopy>();
    panel->UpdateView(1, {Faster, Shielded, Frail});
    // The affixes are given in the order of their grades, so row 0 has quality 2 and row 2 has
    // quality 4.
    for (int row : {0, 1, 2}) EXPECT_EQ(panel->_copyAffixTxts[row]->color, ColorUtil::GetColorByQuality(2 + row));
}

// No slot was clicked before, so UpdateKey has to find one itself: the first two keys fill slots 0
// and 1 in turn.
TEST_F(PanelsTest, AKeyThatIsTappedInThePackTakesAFreeSlot) {
    auto panel = UI::Open<UICopy>();
    auto first = std::make_shared<ItemVo>(), second = std::make_shared<ItemVo>(), third = std::make_shared<ItemVo>();
    for (auto& key : {first, second}) panel->UpdateKey(key);
    EXPECT_EQ(panel->KeyViews[0]->item, first);
    EXPECT_EQ(panel->KeyViews[1]->item, second);
    // Both slots are taken now, and the third key replaces the one in slot 0.
    panel->UpdateKey(third);
    EXPECT_EQ(panel->KeyViews[0]->item, third);
}

// The button on the main screen has one sign for a full pack and one for new things. Both have to
// be right whether or not the pack panel exists, so everything is done once before it is made and
// once after.
TEST_F(PanelsTest, ThePackKeyTellsWhatIsInThePack) {
    constexpr int Rifle = 41011;
    hero->WeaponCtrl->InitialWeapon({MakeItem(Rifle, 1)});
    auto& pack = PackageMgr::Instance();
    auto signs = [&] { return std::pair(main->packFullObj->activeSelf(), main->packRedPoint->activeSelf()); };
    for (bool made : {false, true}) {
        EXPECT_EQ(UI::Get(UI::UIPACK) != nullptr, made);
        // Fills the pack cell by cell. The sign for a full pack must stay off until the last cell
        // is taken, so it is checked before each item.
        for (int cell = 0; cell < PackageMgr::CellLimit; ++cell) {
            EXPECT_FALSE(signs().first);
            pack.UpdatePackageItem(MakeItem(Rifle, 100 + cell, cell));
        }
        EXPECT_EQ(signs(), std::pair(true, true));
        // Number 100 is the item in cell 0. One free cell ends the full state, while the other new
        // items keep the red point.
        pack.RemovePackageItemByOid(100);
        EXPECT_EQ(signs(), std::pair(false, true));
        pack.Clear(); // another player
        EXPECT_EQ(signs(), std::pair(false, false));
        // Leaves the pack on the tab of parts, so in the second round the weapons arrive while the
        // panel stands on another tab.
        UI::Open<UIPack>()->ShowPackItemByTag(ShowPackTag::Part); // there it stays
        UI::Close(UI::UIPACK);
    }
}

// The key exists once, so putting it into slot 1 has to take it out of slot 0.
TEST_F(PanelsTest, OneKeyFitsOneSlot) {
    auto panel = UI::Open<UICopy>();
    auto key = std::make_shared<ItemVo>();
    key->itemNum = 1;
    for (int slot : {0, 1}) {
        // Stands for a click on that slot, which decides where UpdateKey puts the key, free or
        // not.
        panel->clickKeyIndex = slot;
        UI::Open(UI::UIPACK);
        panel->UpdateKey(key);
        EXPECT_FALSE(UI::IsOpened(UI::UIPACK)) << "the choice is made";
    }
    EXPECT_EQ(panel->KeyViews[0]->item, nullptr);
    EXPECT_EQ(panel->KeyViews[1]->item, key);
}

// The second victory comes after 1.5 seconds and has to start the banner's time anew. It is still
// open 1.5 seconds later and closed after 2.1, so with the first start alone it would have gone
// before the check.
TEST_F(PanelsTest, TheBannerOfAVictoryGoesByItselfAndBeginsAnewForTheNextOne) {
    auto win = [] { UI::Open<UIBattleResult>()->ShowComplete(true); };
    win();
    Seconds(1.5f);
    win();
    Seconds(1.5f);
    EXPECT_TRUE(UI::IsOpened(UI::BattleResult));
    UIHUDTip::Show("获得：齿轮", {}, 20);
    // A tip waits in the queue until it may be shown, so an empty queue means that it is on the
    // screen.
    auto isShown = [] { return UI::Panel<UIHUDTip>()->hudTipQueue.empty(); };
    Seconds(0.2f);
    EXPECT_FALSE(isShown()) << "it rises across the banner";
    Seconds(0.4f);
    EXPECT_FALSE(UI::IsOpened(UI::BattleResult));
    EXPECT_TRUE(isShown());
}

// A tip normally waits for the banner to go, but here the banner can't go while the pack holds
// time. If the tip waited all the same, the player would get no answer to his sale.
TEST_F(PanelsTest, WhoOpensHisPackBelowTheBannerOfAVictoryIsAnsweredThere) {
    UI::Open<UIBattleResult>()->ShowComplete(true);
    UI::Open(UI::UIPACK); // time stands still, and the banner with it
    Seconds(0.5f);
    UIHUDTip::Show("出售成功，获得：30金币", {}, 20);
    Seconds(0.5f);
    EXPECT_TRUE(UI::Panel<UIHUDTip>()->hudTipQueue.empty());
}

TEST_F(PanelsTest, ACompletedTrainingIsRememberedAndLeadsHome) {
    GameContext::training = std::make_shared<TrainingVo>();
    GameContext::training->completeDifficulty = 2;
    int left = 0;
    auto panel = UI::Open(UI::UICOMPELETE)->GetComponent<UIComplete>();
    CommonAwardVo award;
    award.gold = 5;
    award.tzCoin = 3;
    panel->SetCompleteInfo(4, award, [&] { ++left; });
    EXPECT_EQ(panel->diffoutInfo->text, "难度4");
    // Gold and the other coin make one cell each, although award.items is still empty.
    EXPECT_EQ(panel->awards->Count(), 2);
    award.items.resize(20, {.itemId = 41011, .itemNum = 1});
    // Fills the same panel again. Both callbacks count in left, so the 1 after the click shows
    // that the earlier one was replaced and not added to.
    panel->SetCompleteInfo(4, award, [&] { ++left; });
    Seconds(1);
    auto window = panel->backGround->rect()->rect();
    for (int i = 0; i < panel->awards->Count(); ++i) {
        auto cell = panel->awards->At<AwardItem>(i)->transform();
        // The middle of the cell is brought into the space of the background, and half its size is
        // added on each axis. In a window 800 wide, a cell of 100 fits with its middle at 340, as
        // 390 is below 400, but not at 350.
        auto at = panel->backGround->InverseTransformPoint(cell->position());
        auto half = cell->rect()->size() * 0.5f;
        EXPECT_LT(std::abs(at.x) + half.x, window.width / 2) << i;
        EXPECT_LT(std::abs(at.y) + half.y, window.height / 2) << i;
    }
    Click(panel->transform(), "BackGround/ConfirmBtn");
    EXPECT_FALSE(panel->IsOpen());
    EXPECT_EQ(left, 1);
    EXPECT_EQ(GameContext::training->completeDifficulty, 2); // no dungeon, no new record
}

} // namespace
} // namespace Tessar
