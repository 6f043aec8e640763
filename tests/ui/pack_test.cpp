// The pack, as a player uses it: with a finger, against the local server.

#include "app/data/affix_config.h"
#include "app/data/data_loader.h"
#include "app/data/item_tables.h"
#include "app/data/weapon_data.h"
#include "combat/weapons/part.h"
#include "guide/guide_manager.h"
#include "net/proto/pack_generated.h"
#include "net/proto/records_generated.h"
#include "platform/core/time.h"
#include "platform/scene/scene.h"
#include "platform/ui/button.h"
#include "platform/ui/cell_list.h"
#include "platform/ui/text.h"
#include "platform/ui/touch_point.h"
#include "services/item_proto_converter.h"
#include "services/item_vo.h"
#include "services/pack_ctrl.h"
#include "services/package_mgr.h"
#include "tests/support/at_the_server.h"
#include "tests/support/message.h"
#include "ui/item_text.h"
#include "ui/ui.h"
#include "ui/ui_dialog.h"
#include "ui/ui_equip_grid.h"
#include "ui/ui_item_grid.h"
#include "ui/ui_pack.h"

namespace Tessar {
namespace {

using Proto::WeaponPosTypePo;

// Opens the pack on what the local server gave at login. Tests then act by touches or by direct
// requests, and compare three places that must agree: the pack's data, the weapons in the hero's
// hands and the grids on the panel.
struct PackTest : AtTheServer {
    enum {
        Rifle = 41011,
        Shotgun = 41021,
        FirePart = 2001,
        // Follows FirePart, so it is 2002.
        BetterFirePart,
        RecruitPistol = 41071,
        IcePart = 2007,
        FineIcePart = 2012,
        Bandage = 3001,
        WhiteKey = 5001
    };

    PackTest() {
        auto& player = *login.As<Proto::GameLoginToc>().gameData()->player();
        std::vector<std::shared_ptr<ItemVo>> weapons;
        for (auto* weapon : Each(player.weapons())) weapons.push_back(ItemProtoConverter::ToItemVo(*weapon));
        // The hands and the purse are filled before the panel opens, so that it finds them when it
        // first draws.
        hero->WeaponCtrl->InitialWeapon(weapons);
        pack.SetPurse({.gold = player.gold()});
        PackCtrl::Instance().Init();
        panel = UI::Open<UIPack>();
    }

    // Puts an item into the pack and gives its cell.
    int Give(int id, int count = 1) {
        // The item comes from the server by its debug command, with id and count as texts. The end
        // of the wait is a newly filled cell, so an item that merely joined an existing pile would
        // not be noticed.
        int before = Filled();
        GameContext::NetClient->Request<Proto::DebugCommandTos>(
            [](auto&) {}, std::string("item"),
            [&](auto& builder) {
                return builder.CreateVectorOfStrings({std::to_string(id), std::to_string(count)});
            });
        Wait([&] { return Filled() > before; });
        // Searches from the last cell down to 0, so of several items with this id the one in the
        // highest cell is found.
        for (int cell = PackageMgr::CellLimit; cell-- > 0;)
            if (auto& item = pack.playerPackageItems[static_cast<size_t>(cell)]; item && item->itemId == id)
                return cell;
        return -1;
    }
    int Filled() const {
        return static_cast<int>(
            std::ranges::count_if(pack.playerPackageItems, [](auto& item) { return item != nullptr; }));
    }
    // Gives a share in the item, so a test can still compare it after it has left its cell. The
    // cell must exist: the -1 of a search without result must not come here.
    std::shared_ptr<ItemVo> At(int cell) const { return pack.playerPackageItems[static_cast<size_t>(cell)]; }
    std::shared_ptr<ItemVo> Carried(int slot) const { return hero->WeaponCtrl->ItemAt(slot); }

    // ---- a finger

    template <class T> static platform::Vector2 MiddleOf(const platform::Ref<T>& widget) {
        // The widget needs a place on the screen, as the result is used without asking whether
        // there is one.
        return *platform::ui::MiddleOf(widget->transform());
    }
    void Touch(platform::window::Event::Kind kind, platform::Vector2 at) {
        platform::window::Post({.kind = kind, .pointer = 1, .position = at});
        // A frame after each event lets the game see press, move and release one by one.
        Frame();
    }
    template <class A, class B> void Drag(const platform::Ref<A>& from, const platform::Ref<B>& to) {
        using Kind = platform::window::Event::Kind;
        Seconds(0.3f); // panels have settled
        // Both places are taken before the first touch, while nothing has moved yet.
        auto start = MiddleOf(from), end = MiddleOf(to);
        Touch(Kind::PointerDown, start);
        // A small step off the start begins the drag; the next one carries the item to its goal in
        // one go.
        Touch(Kind::PointerMove, start + platform::Vector2(-20, 0));
        Touch(Kind::PointerMove, end);
        Touch(Kind::PointerUp, end);
    }
    template <class T> void Tap(const platform::Ref<T>& widget) {
        using Kind = platform::window::Event::Kind;
        Seconds(0.3f);
        auto at = MiddleOf(widget);
        Touch(Kind::PointerDown, at);
        Touch(Kind::PointerUp, at);
    }
    void Agree() { // to the question on the screen
        auto dialog = UI::Panel<UIDialog>();
        // This ends Agree alone and not the test that called it, so what follows there still runs.
        ASSERT_TRUE(dialog && dialog->IsOpen()) << "nothing was asked";
        Tap(dialog->btnOK);
    }
    platform::Ref<UIItemGrid> Cell(int cell) const { return panel->UIItemGrids[static_cast<size_t>(cell)]; }
    platform::Ref<UIEquipGrid> Slot(int slot) const { return panel->UIEquipGrids[static_cast<size_t>(slot)]; }
    // These belong to the item that the info panel shows, so a test has to show the weapon before
    // it uses them.
    platform::Ref<UIEquipPartIcon> PartSlot(int slot) const {
        return panel->ItemInfoPanel->EquipPartIcons[static_cast<size_t>(slot)];
    }

    PackageMgr& pack = PackageMgr::Instance();
    platform::Ref<UIPack> panel;
};

TEST_F(PackTest, WeaponsGoWhereTheyAreDropped) {
    auto first = Carried(0);
    ASSERT_TRUE(first);
    int cell = Give(Shotgun);
    auto second = At(cell);
    // The hand is full and so is the cell: the two weapons swap, and the hero's weapon in use has
    // to become the new one as well.
    Drag(Cell(cell), Slot(0)); // they change places
    Wait([&] { return Carried(0) == second; });
    EXPECT_EQ(At(cell), first);
    EXPECT_EQ(Slot(0)->PackageItem, second);
    EXPECT_EQ(Cell(cell)->PackageItem, first);
    EXPECT_EQ(hero->WeaponCtrl->GetCurWeapon()->itemVo, second);

    // Cell 20 is empty, so there is nothing to swap with, and the first hand may not be left
    // without a weapon.
    Drag(Slot(0), Cell(20)); // the hand stays full
    EXPECT_EQ(Carried(0), second);
    Drag(Cell(cell), Slot(5)); // locked
    // The locked slot answers with a dialog; Agree fails if none has come.
    Agree();
    Drag(Cell(cell), Slot(3));
    Wait([&] { return Carried(3) == first; });
    EXPECT_FALSE(At(cell));

    // In a view of weapons alone it is shown where it was dropped, wherever the server puts it.
    panel->ShowPackItemByTag(ShowPackTag::Weapon);
    // In this view the 9 is a place on the panel and not the cell in the pack, so the item itself
    // is looked up by its oid afterwards.
    Drag(Slot(3), Cell(9));
    Wait([&] { return !Carried(3); });
    EXPECT_EQ(Cell(9)->PackageItem, first);
    EXPECT_EQ(pack.GetItemByOid(first->oid), first);
    // The place remembered for the drop is forgotten once it has been used.
    EXPECT_EQ(pack.targetDragCellIndex, -1);
}

// While the finger is on its way, the pack is put in order.
TEST_F(PackTest, OnlyWhatWasPickedUpIsDropped) {
    // The shotgun lies in cell 0 and the rifle in 1. Putting things in order brings the rifle to
    // 0, under the finger that has picked up the shotgun.
    Give(Shotgun);
    Give(Rifle);
    auto rifle = At(1);
    using Kind = platform::window::Event::Kind;
    Seconds(0.3f);
    auto start = MiddleOf(Cell(0)), end = MiddleOf(Slot(1));
    Touch(Kind::PointerDown, start);
    Touch(Kind::PointerMove, start + platform::Vector2(-20, 0));
    PackCtrl::Instance().TosArrangePack();
    Wait([&] { return At(0) == rifle; });
    Touch(Kind::PointerMove, end);
    Touch(Kind::PointerUp, end);
    bool answered = false;
    // If the drop had sent a move, it would have gone out before this request. Waiting for this
    // answer gives such a move its time, so that the empty hand below means something.
    GameContext::NetClient->Request<Proto::ArrangePackTos>([&](auto&) { answered = true; });
    Wait([&] { return answered; });
    EXPECT_FALSE(Carried(1));
}

// Opening stops the game's time by setting its scale to 0, and closing has to set it going again
// at 1.
TEST_F(PackTest, TheGameWaitsWhileItIsOpen) {
    EXPECT_EQ(platform::time::Scale(), 0) << "he can't see who attacks him";
    UI::Close(UI::UIPACK);
    EXPECT_EQ(platform::time::Scale(), 1);
}

// The panel's cells count what the view shows. The part fills a cell of the pack but none here, so
// the key, which has no view of its own, comes second, at 1.
TEST_F(PackTest, AViewShowsItsKindAndWhatHasNoView) {
    Give(Shotgun);
    panel->ShowPackItemByTag(ShowPackTag::Weapon);
    Give(FirePart);
    EXPECT_FALSE(Cell(1)->PackageItem);
    int key = Give(WhiteKey);
    EXPECT_EQ(Cell(1)->PackageItem, At(key));
    auto part = std::make_shared<ItemVo>();
    // Cell 1 of the pack holds the part given above. Its config makes a second one that comes
    // without the server, and the view has to leave this one out too.
    part->Init(At(1)->config);
    pack.AddPackageItem(part); // comes back from a weapon that was given up
    EXPECT_FALSE(Cell(2)->PackageItem);
}

TEST_F(PackTest, TextsTellWhatTheFightDoes) {
    for (auto& row : DataLoader::Instance().GetItem()) {
        auto text = ItemText::Of(*row);
        // A pair of braces left in the text is a place where no number was put in.
        EXPECT_EQ(text.find("{}"), text.npos) << row->name << ": " << text;
        auto next = DataLoader::Instance().GetItem(row->nextLvId);
        auto weapon = row->gType == ItemType::Weapon ? DataLoader::Instance().GetWeapon(row->pType) : nullptr;
        // A part, or a weapon without a pet, has to read differently in its next grade; otherwise
        // an upgrade would seem to give nothing. The last grade has no next one and is passed
        // over.
        bool grows = next && (row->gType == ItemType::Part || (weapon && !weapon->petId)); // pets in every second grade
        EXPECT_FALSE(grows && text == ItemText::Of(*next)) << row->name << " and the next one";
    }
    auto atk = Carried(0)->config ? hero->WeaponCtrl->GetCurWeapon()->GetWeaponData()->weaponAtk : 0;
    // The g format drops zeros at the end, so the expected text holds 12 and not 12.000000.
    EXPECT_TRUE(panel->ItemInfoPanel->itemInfo->text.starts_with(fmt::format("伤害{:g} · 每秒", atk)))
        << panel->ItemInfoPanel->itemInfo->text;
    constexpr int Beacon = 47021;
    panel->ShowEquipInfo(At(Give(Beacon)));
    EXPECT_THAT(panel->ItemInfoPanel->itemInfo->text, testing::EndsWith("\n放在副手或背包中生效"));
}

// The same part is judged against the weapon on show: five shots added to one make six times the
// damage, so +500%. Cases compare the end of the text, so the line about the weapon has to come
// last.
TEST_F(PackTest, APartTellsWhatItMakesOfTheWeaponThatIsShown) {
    constexpr int Launcher = 41066, Axe = 42011, Scatter = 2041; // five more shots
    int part = Give(Scatter);
    constexpr int Sniper = 41046, Flamer = 44026, Piercing = 2046; // 40 % more critical hits, but of plain damage
    int piercing = Give(Piercing);
    struct {
        int weapon, part;
        const char* line;
    } cases[] = {{Launcher, part, "流星火箭筒：伤害最高+500%，耗能+33%"},
                 {Axe, part, "点能量"},
                 {Sniper, piercing, "长矛狙击枪：伤害最高+8%"},
                 {Flamer, piercing, "每次减弱14%"}};
    for (auto& c : cases) {
        // The weapon must be shown before the part is tapped, because the line is made for the
        // weapon on show.
        panel->ShowEquipInfo(At(Give(c.weapon)));
        Tap(Cell(c.part));
        EXPECT_THAT(panel->UIPartSelectPanel->partDes->text, testing::EndsWith(c.line));
        panel->UIPartSelectPanel->CloseSelectPanel();
    }
}

TEST_F(PackTest, PartsAreBuiltInReplacedAndTakenOut) {
    int fire = Give(FirePart), better = Give(BetterFirePart);
    // Parts change cells on their way, so they are followed by their oids.
    int oid = At(fire)->oid, betterOid = At(better)->oid;
    panel->ShowEquipInfo(Carried(0));
    Drag(Cell(fire), PartSlot(0));
    Agree();
    // A reference into the weapon's own list: later waits see the change as long as the answer
    // alters this very item and doesn't replace it.
    auto& parts = Carried(0)->weapon->parts;
    Wait([&] { return parts[0] != nullptr; });
    EXPECT_EQ(parts[0]->oid, oid);
    auto& mounted = hero->WeaponCtrl->GetCurWeapon()->InLayParts[0];
    ASSERT_TRUE(mounted);
    EXPECT_FALSE(mounted->CfgData->icon.path().empty()) << "the main screen shows it";
    EXPECT_FALSE(At(fire));
    EXPECT_EQ(PartSlot(0)->CurPart, parts[0]);

    // Dropped on the text and not on a slot, the part has to find the slot that holds one of its
    // kind. The old part then goes back to the pack.
    Drag(Cell(better), panel->ItemInfoPanel->itemInfo); // finds the one of its kind
    Agree();
    Wait([&] { return parts[0] && parts[0]->oid == betterOid; });
    EXPECT_EQ(hero->WeaponCtrl->GetCurWeapon()->InLayParts[0]->itemVo, parts[0]);
    EXPECT_TRUE(pack.GetItemByOid(oid));

    Tap(PartSlot(0));
    Tap(panel->UIPartSelectPanel->uninstallBtn);
    Wait([&] { return parts[0] == nullptr; });
    // The hero's weapon has to let go of the part together with the item's record; otherwise it
    // would go on working in a fight.
    EXPECT_FALSE(hero->WeaponCtrl->GetCurWeapon()->InLayParts[0]);
    EXPECT_TRUE(pack.GetItemByOid(betterOid));
    EXPECT_FALSE(panel->UIPartSelectPanel->gameObject()->activeSelf());
}

// The answer comes when the player looks at another weapon already.
TEST_F(PackTest, APartGoesIntoTheWeaponItWasMeantFor) {
    int gun = Give(Shotgun), part = Give(IcePart);
    auto weapon = At(gun), shown = Carried(0);
    panel->ShowEquipInfo(weapon);
    // Sent for the shotgun, and the panel turns to another weapon before the answer. The answer
    // has to go by the oid it names, not by what is on show: neither the shown weapon nor its slot
    // may get the part.
    PackCtrl::Instance().TosInlayPart(At(part)->oid, weapon->oid, 0);
    panel->ShowEquipInfo(shown);
    Wait([&] { return weapon->weapon->parts[0] != nullptr; });
    EXPECT_FALSE(shown->weapon->parts[0]);
    EXPECT_FALSE(PartSlot(0)->CurPart);
}

TEST_F(PackTest, ThingsGrowByWhatTheyUseUp) {
    // More than one upgrade needs, so that it can be seen whether the choice stops in time.
    for (int i = 0; i < 12; ++i) Give(Shotgun);
    int gold = 1'000'000;
    // Given to both sides, so that the game's purse and the server's account begin alike and the
    // cost can be checked exactly.
    server.ForEachPlayer([=](Server::Player& player) { player.Info().gold = gold; });
    pack.SetPurse({.gold = gold});
    auto weapon = Carried(0);
    Tap(Slot(0));
    Tap(panel->ItemInfoPanel->upgradeBtn);
    auto upgrade = panel->UIPartUpgradePanel;
    ASSERT_TRUE(upgrade->gameObject()->activeInHierarchy());
    Tap(upgrade->allSelectBtn);
    EXPECT_GE(upgrade->totalAddExp, weapon->config->lvUpExp);
    EXPECT_LT(upgrade->selectedItems.size(), 12u) << "takes no more than it needs";
    // Noted before the request, since the panel's choice and cost may be others once the upgrade
    // is done.
    int cost = upgrade->costGoldNum, left = Filled() - static_cast<int>(upgrade->selectedItems.size());
    Tap(upgrade->upgradeBtn);
    // The upgrade puts a new item in the place of the old one, under the same oid. That is why the
    // pointer tells that it has happened, and why the hand, the slot and the panel must all be
    // checked for the new item.
    Wait([&] { return Carried(0) != weapon; });
    EXPECT_EQ(Carried(0)->itemId, weapon->config->nextLvId);
    EXPECT_EQ(Carried(0)->oid, weapon->oid);
    auto inHand = hero->WeaponCtrl->GetCurWeapon();
    EXPECT_EQ(inHand->GetWeaponData()->weaponId, Carried(0)->itemId) << "it fights as what it has become";
    // A higher grade may have another number of places for parts, and the weapon in hand must
    // follow.
    EXPECT_EQ(inHand->InLayParts.size(), Carried(0)->weapon->parts.size());
    EXPECT_EQ(pack.gold, gold - cost);
    EXPECT_EQ(Filled(), left);
    EXPECT_EQ(upgrade->upgradeItem, Carried(0));
    EXPECT_EQ(Slot(0)->PackageItem, Carried(0));
}

TEST_F(PackTest, AnUpgradedPartWorksOnItsWeapon) {
    // The server alone is given gold, as the request goes out directly and not through the panel.
    server.ForEachPlayer([](Server::Player& player) { player.Info().gold = 1'000'000; });
    auto weapon = Carried(0);
    auto& parts = weapon->weapon->parts;
    PackCtrl::Instance().TosInlayPart(At(Give(FirePart))->oid, weapon->oid, 0);
    Wait([&] { return parts[0] != nullptr; });
    // Read from the hero's buffs and not from the item: the upgrade has to renew the effect that
    // already works on him.
    auto fire = [&] { return hero->buffMgr->GetIntValueByType(Buff::BuffType::ST_AtkFire); };
    EXPECT_EQ(fire(), 3);
    PackCtrl::Instance().TosUpgradePart(weapon->oid, parts[0]->oid, {At(Give(FineIcePart))->oid});
    // The next grade has a higher id, so the part is known to have grown when its id passes that
    // of FirePart.
    Wait([&] { return parts[0]->itemId > FirePart; });
    EXPECT_GT(fire(), 3);
    EXPECT_EQ(hero->WeaponCtrl->GetCurWeapon()->InLayParts[0]->itemVo, parts[0]);
}

TEST_F(PackTest, TheRecruitsPistolIsNeverUsedUp) {
    // Four of them lie in the pack, so an empty choice can't come from a lack of weapons.
    for (int i = 0; i < 4; ++i) Give(RecruitPistol); // as any other weapon they would do
    auto upgrade = panel->UIPartUpgradePanel;
    upgrade->OpenUpgradePanel(Carried(0));
    Tap(upgrade->allSelectBtn);
    EXPECT_TRUE(upgrade->selectedItems.empty());
    EXPECT_FALSE(pack.CheckWeaponCanUpgrade(*Carried(0)));
}

// Flames may take Frost but not the two plain weapons, and the carried weapon takes these two but
// none with a star. The order counts as well: the rifle is offered first, though it was given
// last.
TEST_F(PackTest, OnlyWeaponsWithStarsFeedThoseWithStars) {
    constexpr int Flames = 44023, Frost = 44033; // both have one
    for (int id : std::vector<int>{Flames, Frost, Shotgun, Rifle}) Give(id);
    auto upgrade = panel->UIPartUpgradePanel;
    for (auto& [upgraded, food] :
         {std::pair(At(0), std::vector<int>{Frost}), {Carried(0), std::vector<int>{Rifle, Shotgun}}}) {
        upgrade->OpenUpgradePanel(upgraded);
        std::vector<int> offered;
        for (int i = 0; i < upgrade->selectItems->Count(); ++i)
            offered.push_back(upgrade->selectItems->At<SelectItem>(i)->packageItem->itemId);
        EXPECT_EQ(offered, food) << upgraded->config->name;
    }
}

TEST_F(PackTest, AWeaponKnowsInWhichHandItIs) {
    int cell = Give(Shotgun);
    Drag(Cell(cell), Slot(1));
    Wait([&] { return Carried(1) != nullptr; });
    auto first = Carried(0);
    PackCtrl::Instance().TosSwitchWeapon();
    Wait([&] { return Carried(1) == first; });
    // After the exchange each item must bear the number of the hand it is in now, because requests
    // and answers name the hands by it.
    for (int slot : {0, 1}) EXPECT_EQ(Carried(slot)->cellId, slot);
}

TEST_F(PackTest, AnUpgradeLeavesAloneWhatThePlayerLooksAtByNow) {
    auto weapon = Carried(0), other = At(Give(Rifle)), food = At(Give(Shotgun));
    auto upgrade = panel->UIPartUpgradePanel;
    PackCtrl::Instance().TosUpgradeWeapon(weapon->oid, {food->oid});
    // Opened for another weapon while the upgrade of the first is under way. The shotgun is still
    // on offer, hence 1; the answer must take it off the list without turning the panel to the
    // upgraded weapon.
    upgrade->OpenUpgradePanel(other);
    EXPECT_EQ(upgrade->selectItems->Count(), 1);
    Wait([&] { return Carried(0) != weapon; });
    EXPECT_EQ(upgrade->upgradeItem, other);
    EXPECT_EQ(upgrade->selectItems->Count(), 0) << "it is used up";
}

TEST_F(PackTest, ThingsAreSoldThrownAwayAndPutInOrder) {
    // Given as drug, part and weapon, they have to be put in order with the weapon first.
    int drug = Give(Bandage), part = Give(FirePart), gun = Give(Shotgun);
    auto weapon = At(gun);
    int gold = pack.gold;
    PackCtrl::Instance().TosArrangePack();
    Wait([&] { return At(0) == weapon; });
    EXPECT_EQ(Cell(0)->PackageItem, weapon);
    EXPECT_EQ(Filled(), 3);

    Tap(Cell(0));
    Tap(panel->ItemInfoPanel->sellBtn);
    Agree();
    Wait([&] { return !At(0); });
    EXPECT_EQ(pack.gold, gold + weapon->config->sellPrice);
    EXPECT_FALSE(panel->ItemInfoPanel->gameObject()->activeSelf());
    EXPECT_FALSE(Cell(0)->PackageItem);

    panel->ShowPackItemByTag(ShowPackTag::Part);
    // In the view of parts the first cell is the part, wherever it lies in the pack.
    Tap(Cell(0));
    Tap(panel->UIPartSelectPanel->destoryBtn);
    Agree();
    // The bandage is what remains.
    Wait([&] { return Filled() == 1; });
    EXPECT_FALSE(Cell(0)->PackageItem);
    static_cast<void>(drug + part);
}

// Gives PackCtrl moves that can't be carried out. Each must leave one error and both the hand and
// the pack as they were.
TEST_F(PackTest, AMoveThatCantBeDoneTakesNothingAway) {
    auto weapon = Carried(0);
    auto answer = [](int target) {
        // The source cell isn't set and so stays 0: the weapon is to go from the first hand to the
        // pack.
        Proto::MoveWeaponTocT toc;
        toc.srcWeapon = std::make_unique<Proto::WeaponMovePoT>();
        toc.srcWeapon->srcType = WeaponPosTypePo::Equip;
        toc.srcWeapon->targetType = WeaponPosTypePo::Pack;
        toc.srcWeapon->targetCellId = target;
        return toc;
    };
    // Cells run from 0 to CellLimit - 1, so these are the nearest values outside on either side.
    for (int target : {-1, PackageMgr::CellLimit})
        PackCtrl::Instance().TocMoveWeapon(Message<Proto::MoveWeaponToc>(answer(target)));
    auto twice = answer(5);
    // The weapon that should come in exchange is the very one that leaves, so the same item would
    // be taken twice.
    twice.replaceWeapon = std::make_unique<Proto::WeaponMovePoT>(*twice.srcWeapon);
    PackCtrl::Instance().TocMoveWeapon(Message<Proto::MoveWeaponToc>(twice));
    EXPECT_EQ(log.TakeErrors().size(), 3u);
    EXPECT_EQ(Carried(0), weapon);
    EXPECT_EQ(Filled(), 0);
    // Now the goal is a cell that holds something already, and the answer names nothing to come in
    // exchange.
    int taken = Give(Shotgun);
    PackCtrl::Instance().TocMoveWeapon(Message<Proto::MoveWeaponToc>(answer(taken)));
    // Puts a kind of place that doesn't exist first into the source, then into the goal. With the
    // full cell above that makes three errors.
    for (auto place : {&Proto::WeaponMovePoT::srcType, &Proto::WeaponMovePoT::targetType}) {
        auto unknown = answer(5);
        unknown.srcWeapon->srcCellId = taken;
        (*unknown.srcWeapon).*place = static_cast<WeaponPosTypePo>(7);
        PackCtrl::Instance().TocMoveWeapon(Message<Proto::MoveWeaponToc>(unknown));
    }
    EXPECT_EQ(log.TakeErrors().size(), 3u);
    EXPECT_EQ(At(taken)->itemId, Shotgun);
    EXPECT_EQ(Carried(0), weapon);
}

TEST_F(PackTest, AHintEndsWithWhatItShows) {
    // Set before ShowGuide, so that the hint is shown at all.
    Game::Instance().config.needGuide = true;
    auto& guide = GuideManager::Instance();
    int part = Give(FirePart);
    guide.ShowGuide(GuideStep::InlayPart1);
    // Without a hint on show, its absence at the end would prove nothing.
    ASSERT_TRUE(guide.CurGuide);
    panel->ShowEquipInfo(Carried(0));
    // Sent directly and not by the finger: the hint must end because the part is built in,
    // whichever way that came about, and the step must be noted as done.
    PackCtrl::Instance().TosInlayPart(At(part)->oid, Carried(0)->oid, 0);
    Wait([&] { return Carried(0)->weapon->parts[0] != nullptr; });
    EXPECT_FALSE(guide.CurGuide);
    EXPECT_TRUE(guide.GetGuideStepState(GuideStep::InlayPart1));
}

} // namespace
} // namespace Tessar
