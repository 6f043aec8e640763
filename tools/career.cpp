// usage: career SEED STEP...     plays an account of its own through these steps, with what it finds on the way:
//                                city1 to city5, trial1 to trial6, boss1 to boss6; or a weapon or part by its id,
//                                which he is given. The same SEED, a number, repeats it
//        career weapons [ID...]  tells what weapons deal by the second, to one enemy and to five; all by default, and
//                                with a part whose id is among them
// For those who balance the game. The hero can't die; what he lost is reckoned in lives.

#include <algorithm>
#include <fmt/core.h>
#include <optional>
#include <regex>

#include "app/data/data_loader.h"
#include "app/data/weapon_data.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/players/hands.h"
#include "app/players/human_player.h"
#include "app/players/stored_data.h"
#include "app/resource_manager.h"
#include "app/run.h"
#include "app/scene_ctrl.h"
#include "app/transition_helper.h"
#include "combat/effects/buff_factory.h"
#include "combat/property.h"
#include "combat/weapons/part.h"
#include "combat/weapons/weapon_base.h"
#include "combat/weapons/weapon_ctrl.h"
#include "dungeon/dungeon_helper.h"
#include "dungeon/room_ctrl.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "foundation/debugger.h"
#include "foundation/game_const.h"
#include "foundation/random_mananger.h"
#include "foundation/string_utils.h"
#include "guide/boss_train_helper.h"
#include "net/net_proxy.h"
#include "net/proto/common_generated.h"
#include "net/proto/login_generated.h"
#include "net/proto/records_generated.h"
#include "net/proto/shop_generated.h"
#include "net/proto_read.h"
#include "platform/core/random.h"
#include "platform/core/time.h"
#include "platform/scene/scene.h"
#include "server/game_server.h"
#include "services/item_vo.h"
#include "services/login_ctrl.h"
#include "services/pack_ctrl.h"
#include "services/package_mgr.h"
#include "services/shop_ctrl.h"
#include "ui/item_text.h"
#include "ui/ui.h"
#include "units/player.h"

using namespace Tessar;
using Item = std::shared_ptr<ItemVo>;

namespace {

// Thirty frames make a second of play, so limits given in frames can be read as time: 900 are 30
// seconds, 3000 are 100.
constexpr float FrameLength = 1 / 30.0f;

// True only once a change of scene is wholly over: the hero exists, is active and takes input, and
// no mask covers the game. The hero is tested before he is used, since between scenes there may be
// none.
bool IsFreeIn(SceneType place) {
    auto hero = GameContext::hero;
    return GameContext::curScene == place && hero && hero->EnableInput() && hero->gameObject()->activeInHierarchy() &&
           !UI::IsOpened(UI::UIMASK);
}

// ---- an account

class Career {
public:
    // Goes from the hall to the connection, then to a guest account, the login with it and the
    // hall again. Each stage needs what the one before it brought, and the seeds come last.
    explicit Career(uint32_t seed) : server_({.port = -1, .debug = true}, Server::Tables::Read()) {
        platform::time::HoldRealTime(platform::time::WallMilliseconds()); // it goes with the frames
        Wait([] { return IsFreeIn(SceneType::Hall); });
        Game::Instance().config.networkMode = true;
        player_.skips = true;
        auto& net = *GameContext::NetClient;
        // The client's line leads to server_ in this same process. It must be set before Connect
        // below, which asks for it.
        Network::NetProxy::OwnServer = [this] { return server_.Connect(); };
        net.SetServer({}, 0);
        PackCtrl::Instance().Init();
        bool connected = false;
        // A failure is thrown out of DoUpdate, so the loop below ends either with a connection or
        // with the exception.
        net.Connect([&] { connected = true; }, [] { throw std::runtime_error("there is no line to the server"); });
        while (!connected) net.DoUpdate(); // without any frame, or chance wouldn't repeat itself
        std::string account;
        // The answer writes into a local variable, which is why the constructor waits right after
        // the request instead of going on.
        net.Request<Proto::GuestLoginTos>(
            [&](const Network::ProtoWrapper& answer) {
                account = ToText(answer.As<Proto::GuestLoginToc>().openAccount());
            },
            std::string("a device"), std::string());
        Wait([&] { return !account.empty(); });
        bool entered = false;
        // The game's own login code takes the answer first and the flag is set after it, so the
        // wait below ends only when the login has been dealt with.
        auto enter = [&](const Network::ProtoWrapper& answer) {
            Login::LoginCtrl::Instance().TocGameLogin(answer);
            entered = true;
        };
        net.Request<Proto::GameLoginTos>(enter, account, std::string());
        Wait([&] { return entered; });
        Answers();
        Wait([] { return IsFreeIn(SceneType::Hall); });
        // Seeding comes after the login, so chance used up on the way here has no effect on the
        // steps. Three sources need it: the platform's, the game's and that of the player on the
        // server, who must have logged in to be found there.
        platform::random::Seed(seed);
        RandomMananger::Instance().Init(static_cast<int>(seed));
        server_.ForEachPlayer([=](Server::Player& player) { player.Seed(seed); });
    }

    // Asks the server for the thing by a debug command and ignores the answer itself; the frames
    // in Answers let the pack take it in before the next step.
    void Give(const std::string& itemId) {
        // Passed as a function because the list of arguments has to be built inside the message's
        // own builder.
        auto command = [&](auto& builder) { return builder.CreateVectorOfStrings({itemId}); };
        GameContext::NetClient->Request<Proto::DebugCommandTos>([](auto&) {}, std::string("item"), command);
        Answers();
    }

    // Expects a step that IsStep has accepted, as it relies on the last character being a digit
    // and on the first letter telling the kind. It starts and ends in the hall.
    void Play(const std::string& step) {
        constexpr float Longest = 150; // minutes
        TidyUp();
        // "boss3" gives 3. The gold is noted after the first TidyUp, so what that one spends or
        // earns isn't put down to this step.
        int number = step.back() - '0', gold = PackageMgr::Instance().gold;
        lost_ = seconds_ = 0;
        server_.ForEachPlayer([](Server::Player& player) { // trials are open to him, and each day is a new one
            auto& game = player.Game();
            if (!game.city) game.city = std::make_unique<Proto::CityPoT>();
            // Raises the progress to 1 at least and leaves greater progress alone: 0 becomes 1, 4
            // stays 4.
            game.city->maxCompleteStep = std::max(game.city->maxCompleteStep, 1);
            game.bossTrain->challengeCount = game.training->challengeInfo->count = 0;
        });
        if (step.starts_with("city")) TransitionHelper::ToNewCity(number);
        else if (step.starts_with("boss")) BossTrainHelper::Begin(number);
        else BeginTrial(number);
        auto place = step[0] == 'c' ? SceneType::City : step[0] == 'b' ? SceneType::BossTrain : SceneType::Copy;
        // Counting begins only after he has arrived, so the way there costs neither time nor
        // lives.
        if (!player_.PlayUntil([=] { return IsFreeIn(place); }, 3)) throw std::runtime_error("no way into " + step);
        counts_ = true;
        bool done = false;
        int spent = 0;
        // He plays in short turns so that he can tidy up between them, but only while no enemy is
        // alive, since requests let frames pass. Coming back to the hall ends the loop as a win;
        // otherwise it ends after 9000 counted seconds.
        while (!done && seconds_ < Longest * 60) {
            done = player_.PlayUntil([] { return IsFreeIn(SceneType::Hall); }, 0.5f);
            if (!done && IsFreeIn(place) && EnemyManager::Instance().GetAliveEnemyList().empty()) spent += TidyUp();
        }
        // Switched off before the way home and the shopping, which belong to no fight. From here
        // on Frame doesn't refill his health either.
        counts_ = false;
        if (!done) TransitionHelper::ToHall();
        Wait([] { return IsFreeIn(SceneType::Hall); });
        spent += TidyUp() + Shop();
        // What was spent is added back, so the signed number is his income: from 1000 gold to 1300
        // with 500 spent shows +800 gold, 500 used. A life is reckoned as 8 points, so 20 lost
        // points are 2.5 lives.
        fmt::print("{}: {} after {:.0f} min, {:.1f} lives, {:+} gold, {} used; {}\n", step, done ? "won" : "given up",
                   seconds_ / 60, lost_ / 8.0f, PackageMgr::Instance().gold - gold + spent, spent, Carries());
        // A career takes long; flushing shows each step's line at once, even when the output goes
        // into a file.
        std::fflush(stdout);
    }

private:
    // The server is told of the run and of the change of scene before the game itself enters the
    // battle.
    static void BeginTrial(int difficulty) {
        auto run = DungeonHelper::CreateTraining({1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12}, difficulty);
        RoomCtrl::Instance().TosUpdateCopy(*run);
        SceneCtrl::Instance().TosChangeScene(Proto::SceneTypePo::Copy);
        TransitionHelper::ToNewBattle(run);
    }

    // Asks before the first frame, so a condition that already holds costs none. After 3000 frames
    // without it, it throws, which ends the whole career.
    void Wait(const std::function<bool()>& until) {
        for (int frames = 0; frames < 3000 && !until(); ++frames) Frame();
        if (!until()) throw std::runtime_error("the game doesn't go on");
    }
    // For requests whose answer sets no flag that Wait could look at. Code that reads the pack or
    // the weapons after a request must call this first, or it sees the old state.
    void Answers() {
        for (int frames = 0; frames < 5; ++frames) Frame();
    }

    // Wait, Answers and player_ let time pass through here, so it is the one place where time and
    // losses are counted. Waiting for the net before the frame ties answers to frames rather than
    // to the speed of the machine, which a repeatable SEED needs.
    void Frame() {
        if (GameContext::NetClient) GameContext::NetClient->WaitForAnswer();
        game_.engine().Frame(FrameLength);
        if (!counts_ || !GameContext::hero) return;
        auto& stats = GameContext::hero->propertyMgr->UnitProperty;
        seconds_ += FrameLength;
        // Health below zero counts as zero: with 8 points, a drop to 5 loses 3 and a drop to -4
        // loses 8. In the very first counted frame full_ is still 0, so nothing is lost.
        if (stats.hp < full_) lost_ += full_ - std::max(stats.hp, 0);
        // Refilling him each counted frame keeps him alive. The maximum is read anew because it
        // can change on the way, and the next frame is compared with this value.
        full_ = stats.hp = GameContext::hero->HpMax();
    }

    // What he does with the things he has found. Answers the gold that it costs.
    int TidyUp() {
        int before = PackageMgr::Instance().gold;
        // The steps below take slot 0 for the gun and slot 1 for the blade, so a blade in front is
        // switched back first.
        if (Held(1) && IsBlade(*Held(0)) && !IsBlade(*Held(1))) { // he was striking
            PackCtrl::Instance().TosSwitchWeapon();
            Answers();
        }
        // The order matters: Mount works on the gun chosen here, and it takes the parts out of the
        // weapons in the pack before Grow uses these up or SellSome sells them.
        TakeBest(0, false);
        TakeBest(1, true);
        Mount();
        Grow();
        // Taken before the sale, so that its proceeds count as income and don't hide what the
        // upgrade cost.
        int spent = before - PackageMgr::Instance().gold;
        SellSome();
        return spent;
    }

    // The best quality comes first, and equals keep their order in the pack. The list is a copy,
    // so callers may send requests and let frames pass while they go through it, though the pack
    // changes meanwhile.
    static std::vector<Item> Found(int type) {
        std::vector<Item> found;
        for (auto& item : PackageMgr::Instance().playerPackageItems)
            if (item && item->config && item->config->gType == type) found.push_back(item);
        std::ranges::stable_sort(found, std::greater(), [](auto& item) { return item->config->quality; });
        return found;
    }
    // A slot beyond the end of the list answers null, just as an empty one does, so callers need a
    // single test.
    static Item Held(int slot) {
        auto carried = PackageMgr::Instance().CarriedWeapons();
        return slot < static_cast<int>(carried.size()) ? carried[static_cast<size_t>(slot)] : nullptr;
    }

    // The deduction puts the pistol between two grades: one of quality 3 is worth 1.5, so it loses
    // to other weapons of quality 2 but still beats those of quality 1.
    static float Worth(const ItemVo& weapon) {
        constexpr int RecruitsPistol = 1007;
        return static_cast<float>(weapon.config->quality) - (weapon.config->pType == RecruitsPistol ? 1.5f : 0);
    }

    // A weapon without data passes for a summoning one. IsBetter refuses those, so he never picks
    // a weapon whose style is unknown.
    static WeaponStyle StyleOf(const ItemVo& weapon) {
        auto data = ResourceManager::Instance().SyncLoad<WeaponData>(
            fmt::format("Prefabs/Config/Weapon/{}.asset", weapon.itemId));
        return data ? data->weaponType : WeaponStyle::SUMMON;
    }
    static bool IsBlade(const ItemVo& weapon) { return StyleOf(weapon) == WeaponStyle::SWORD; }

    // An empty slot takes whatever is of the right sort. Otherwise the new one must be worth
    // strictly more, so that equals aren't exchanged to and fro.
    static bool IsBetter(const Item& held, const Item& item, bool blade) {
        return StyleOf(*item) != WeaponStyle::SUMMON && IsBlade(*item) == blade &&
               (!held || Worth(*held) < Worth(*item));
    }

    // He buys a gun that is better than his, and looks at other offers as long as he could pay one. Answers the price.
    int Shop() {
        constexpr int Prices[] = {150, 150, 400, 1200, 4000, 24000, 80000}; // without any discount, by quality
        constexpr auto Tab = Proto::ShopTabTypePo::Weapon;
        // A reference, so that each visit and the sum at the end see the gold as it is after the
        // purchases.
        auto& gold = PackageMgr::Instance().gold;
        int before = gold;
        for (int visit = 0; visit < 40; ++visit) {
            auto held = Held(0);
            // Quality 5 is the last that may look one grade up, which keeps the index within the
            // seven prices; the test must stay ahead of the lookup. With a gun of quality 2 he
            // goes on while he has 1200 * 6 / 5 = 1440 gold.
            if (!held || held->config->quality > 5 || gold < Prices[held->config->quality + 1] * 6 / 5) break;
            // A cell of -1 means that no offer was better than his gun and within his means.
            int cell = -1, itemId = 0;
            bool answered = false;
            GameContext::NetClient->Request<Proto::ShopDataTos>(
                [&](const Network::ProtoWrapper& answer) {
                    answered = true;
                    for (auto* offer : *answer.As<Proto::ShopDataToc>().tabData()->items()) {
                        auto item = std::make_shared<ItemVo>();
                        // IsBetter compares items, so each offer is made into one for the
                        // comparison only.
                        item->Init(DataLoader::Instance().GetItem(offer->item()->itemId()));
                        // held rises with each better offer, so the last one noted is the best:
                        // with a gun of quality 2 and affordable offers of 3, 5 and 4, the 5 is
                        // bought.
                        if (offer->priceType() == Proto::PriceTypePo::Gold && offer->price() <= gold &&
                            IsBetter(held, item, false))
                            held = item, cell = offer->item()->cellId(), itemId = item->itemId;
                    }
                },
                Tab);
            Wait([&] { return answered; });
            if (cell >= 0) ShopCtrl::Instance().TosShopBuy(Tab, cell, itemId);
            else ShopCtrl::Instance().TosShopRefresh();
            Answers();
            UI::Close(UI::GetAwardEffect); // the game stands still behind it
            // The new gun must be in his hand before the next visit, which measures the offers by
            // Held(0).
            TakeBest(0, false);
            Mount();
        }
        return before - gold;
    }

    // Of the guns, or of the blades.
    void TakeBest(int slot, bool blade) {
        using enum Proto::WeaponPosTypePo;
        // Looks through the pack first and then through the other slots, raising held each time,
        // so the best of both wins. place and from then tell where it lies: a cell of the pack or
        // the number of a slot.
        auto held = Held(slot);
        int from = -1;
        auto place = Pack;
        for (auto& item : Found(ItemType::Weapon))
            if (IsBetter(held, item, blade)) held = item, from = item->cellId;
        // The blade's slot never takes from slot 0, but the gun's slot may take from slot 1, where
        // a gun can have ended up.
        for (int other = 0; other < WeaponCtrl::OpenSlots; ++other)
            if (auto item = Held(other);
                item && other != slot && (other > 1 || slot == 0) && IsBetter(held, item, blade))
                held = item, from = other, place = Equip;
        // Nothing better was found, so no request is sent.
        if (from < 0) return;
        PackCtrl::Instance().TosMoveWeapon(held->oid, place, from, Equip, slot, -1);
        Answers();
    }

    // The weapon in hand gets better by all others that lie in the pack, when they are enough.
    void Grow() {
        auto held = Held(0);
        // Without a weapon, or with one that can't be upgraded now, nothing is used up.
        if (!held || !PackageMgr::Instance().CheckWeaponCanUpgrade(*held)) return;
        std::vector<int> oids;
        for (auto& item : Found(ItemType::Weapon))
            if (PackageMgr::IsMaterial(*item, *held)) oids.push_back(item->oid);
        PackCtrl::Instance().TosUpgradeWeapon(held->oid, oids);
        Answers();
    }

    // All but his best things, so that there is always room for what he finds.
    void SellSome() {
        constexpr size_t Many = 70;
        auto things = Found(ItemType::Weapon), parts = Found(ItemType::Part);
        things.insert(things.end(), parts.begin(), parts.end());
        // Guns and blades were put in ahead of the parts and the sort is stable, so among things
        // of equal quality the parts are sold first. With 60 weapons and 15 parts, the last 5 go.
        std::ranges::stable_sort(things, std::greater(), [](auto& item) { return item->config->quality; });
        for (size_t i = Many; i < things.size(); ++i) {
            PackCtrl::Instance().TosSellItem(things[i]->oid, 1);
            Answers();
        }
    }

    // What a part is worth to the gun: the damage that it adds, less half of the energy that this takes, as much of it
    // comes back, and energy to go on shooting.
    static float Use(const ItemVo& part, const ItemVo& gun) {
        constexpr int Scatter = 7, EnergyOfHits = 9, EnergyOfKills = 10; // kinds of parts
        int kind = part.config->pType;
        // Scattered shots don't all hit, so only half of their added damage counts, and less still
        // for a laser.
        float strikes = kind != Scatter ? 1 : StyleOf(gun) == WeaponStyle::LASER ? 0.3f : 0.5f; // the rest flies past
        // The small share for other kinds settles ties by quality, and it keeps a part without
        // gain or cost above zero, so that Mount can still use it for an empty place.
        float energy = kind == EnergyOfHits ? 0.1f : kind == EnergyOfKills ? 0.05f : 0.01f;
        auto gain = ItemText::GainOf(*part.config, *gun.config);
        // For a plain part of quality 3 that adds 10 damage and takes 4 energy, this is 10 - 2 +
        // 0.03 = 8.03; a scattering one in a laser comes to 3 - 2 + 0.03 = 1.03.
        return gain.damage * strikes - gain.energy / 2 + energy * static_cast<float>(part.config->quality);
    }

    // The most useful part of each kind goes into the gun in his hand, also out of other guns.
    void Mount() {
        // Gathers the loose parts, picks the best set, takes out of the gun what isn't in it and
        // puts in what is lacking. Parts that already sit right stay where they are, which saves
        // requests.
        auto gun = Held(0);
        if (!gun || !gun->weapon) return;
        for (auto& other : Found(ItemType::Weapon)) TakeOut(*other, [](auto&) { return true; });
        // Starts at 2, since slot 0 is the gun itself and the blade in slot 1 keeps its parts.
        for (int slot = 2; slot < WeaponCtrl::OpenSlots; ++slot)
            if (auto other = Held(slot)) TakeOut(*other, [](auto&) { return true; });

        // Parts already in the gun join those from the pack, so that they compete on equal terms.
        auto all = Found(ItemType::Part);
        for (auto& part : gun->weapon->parts)
            if (part) all.push_back(part);
        // A part whose energy costs more than its damage brings is left in the pack, even if a
        // place stays empty.
        std::erase_if(all,
                      [&](auto& part) { return !PartHelper::Fits(part->itemId, gun->itemId) || Use(*part, *gun) < 0; });
        std::ranges::stable_sort(all, std::greater(), [&](auto& part) { return Use(*part, *gun); });
        std::vector<Item> best;
        // As the list is sorted, the first part of each kind is its best. With two places and uses
        // of 9 and 7 for one kind and 5 for another, the 9 and the 5 are chosen.
        for (auto& part : all) {
            auto same = [&](auto& other) { return other->config->pType == part->config->pType; };
            if (best.size() < gun->weapon->parts.size() && std::ranges::none_of(best, same)) best.push_back(part);
        }
        auto isBest = [&](const ItemVo& part) { return std::ranges::find(best, part.oid, &ItemVo::oid) != best.end(); };
        // Taking out comes before putting in, because a new part needs an empty place.
        TakeOut(*gun, [&](auto& part) { return !isBest(part); });
        for (auto& part : best) {
            // Looked up anew for each part, since the frames in Answers may have changed the gun.
            auto& parts = Held(0)->weapon->parts;
            if (std::ranges::any_of(parts, [&](auto& other) { return other && other->oid == part->oid; })) continue;
            // The index of the first empty place is what the request needs: if only the second of
            // three is empty, it sends 1.
            auto free = std::ranges::find(parts, nullptr);
            if (free == parts.end()) break; // what should make room didn't fit into the pack
            PackCtrl::Instance().TosInlayPart(part->oid, gun->oid, static_cast<int>(free - parts.begin()));
            Answers();
        }
    }

    void TakeOut(const ItemVo& weapon, const std::function<bool(const ItemVo&)>& which) {
        // Goes through a copy, because each request empties a place in the weapon's own list while
        // the loop is still running. The weapon must have its list of parts.
        for (auto& part : std::vector(weapon.weapon->parts)) {
            if (!part || !which(*part)) continue;
            PackCtrl::Instance().TosUnloadPart(weapon.oid, part->oid);
            Answers();
        }
    }

    // Gives the ids with their parts behind them, in a form like 41071+12+30, 42001; empty slots
    // are left out.
    static std::string Carries() {
        std::string text;
        for (auto& item : PackageMgr::Instance().CarriedWeapons()) {
            if (!item) continue;
            text += fmt::format("{}{}", text.empty() ? "" : ", ", item->itemId);
            for (auto& part : item->weapon->parts)
                if (part) text += fmt::format("+{}", part->itemId);
        }
        return text;
    }

    // Declared first, so it is made before the server and the player and outlives both.
    GameRun game_;
    Server::GameServer server_;
    // He plays by calling Frame, so his frames are counted like those of Wait and Answers.
    HumanPlayer player_{[this] { Frame(); }};
    bool counts_ = false;
    float seconds_ = 0;
    // Points lost in this step, and his health after the latest refill, with which the next frame
    // is compared.
    int lost_ = 0, full_ = 0;
};

// ---- weapons

// Enemies that only stand there.
std::vector<platform::Ref<Enemy>> Place(std::vector<platform::Vector3> places) {
    // The answer keeps the order of the places, and Measure relies on it when it puts each enemy
    // back by its index.
    std::vector<platform::Ref<Enemy>> all;
    for (auto place : places) {
        constexpr auto AtOnce = OpenCity::EnemyBorthType::Immediately;
        all.push_back(EnemyManager::Instance().SyncSpwanEnemyById(1002, place, nullptr, AtOnce));
    }
    return all;
}

// Averages over the whole measurement; the damage is the sum for all targets together.
struct Strength {
    float damage, energy; // a second
};

// Starts a fresh game, so nothing is left over from the weapon before. Hero and targets are put
// back and refilled before each frame, and what the frame took from them is added up.
Strength Measure(const ItemCo& item, int enemies, int partId) {
    constexpr float Seconds = 20;
    constexpr int Much = 1'000'000;
    // These settings start the game in a battle room instead of the hall, which is why the wait
    // below looks for SceneType::Copy.
    GameRun game({}, R"({"playGameRoomId": [1], "playGameLayer": 1, "startEnemyId": 0})");
    platform::time::HoldRealTime(platform::time::WallMilliseconds()); // it goes with the frames
    auto frame = [&] { game.engine().Frame(FrameLength); };
    for (int frames = 0; frames < 900 && !IsFreeIn(SceneType::Copy); ++frames) frame();
    auto hero = GameContext::hero;
    auto weapon = std::make_shared<ItemVo>();
    weapon->Init(DataLoader::Instance().GetItem(item.id));
    std::vector<Item> held{weapon};
    bool summons = WeaponCtrl::PetIdOf(*weapon) > 0;
    // The weapon under test moves to slot 1 and a common one fills slot 0. The key is never
    // pressed in this case, so that other weapon adds nothing to the result.
    if (summons) { // it works from the second hand
        weapon->cellId = 1;
        held.push_back(std::make_shared<ItemVo>());
        held.back()->Init(DataLoader::Instance().GetItem(41071));
    }
    // The part takes the first place; a weapon without places is measured bare.
    if (partId && !weapon->weapon->parts.empty()) {
        weapon->weapon->parts[0] = std::make_shared<ItemVo>();
        weapon->weapon->parts[0]->Init(DataLoader::Instance().GetItem(partId));
    }
    hero->WeaponCtrl->InitialWeapon(held);
    auto data = hero->WeaponCtrl->GetCurWeapon()->GetWeaponData();
    bool blade = data->weaponType == WeaponStyle::SWORD;
    // True for the ids 44010 to 44019, which only strike when the key is let go.
    bool charges = item.id / 10 == 4401;

    Buff::BuffHelper::AddPermanentBuff(Buff::BuffType::ST_InverseSpace, {}, nullptr, hero); // they leave him alone
    auto at = hero->transform()->position();
    std::vector<platform::Vector3> places;
    // A blade needs its targets within reach, while guns are tried from further away.
    float distance = blade ? 1.8f : summons ? 3.0f : 5.0f;
    // Sets them in a row, centred before him: five stand at -2.2, -1.1, 0, 1.1 and 2.2, a single
    // one at 0.
    for (int i = 0; i < enemies; ++i)
        places.push_back(at + platform::Vector3(1.1f * static_cast<float>(i - enemies / 2), 0, distance));
    auto targets = Place(places);
    int64_t damage = 0, energy = 0;
    for (int i = 0; i < Seconds / FrameLength; ++i) {
        // A charging weapon gets the key for 63 frames and is let go for 3, so it strikes about
        // every 2.2 seconds. Others have it held down throughout.
        Hands::Press(Hands::KeySpace, !summons && !(charges && i % 66 > 62));
        auto& stats = hero->propertyMgr->UnitProperty;
        // Filled up each frame, so the weapon never has to pause for lack of energy; the drop
        // during the frame is what it used.
        int before = stats.ep = stats.epMax;
        stats.hp = hero->HpMax();
        for (size_t n = 0; n < targets.size(); ++n) {
            // With so much health no target dies, and what is missing after the frame is the
            // damage. Putting them back undoes any push, so the distance stays the same for each
            // shot.
            targets[n]->propertyMgr->UnitProperty.hp = Much;
            targets[n]->transform()->SetPosition(places[n]);
        }
        hero->transform()->SetPosition(at);
        frame();
        energy += before - stats.ep;
        for (auto& target : targets) damage += Much - target->propertyMgr->UnitProperty.hp;
    }
    // The key's state isn't part of this game object, so it is let go here before the next
    // measurement.
    Hands::Press(Hands::KeySpace, false);
    return {static_cast<float>(damage) / Seconds, static_cast<float>(energy) / Seconds};
}

// ---- what he was asked for

bool IsStep(const std::string& word) { return std::regex_match(word, std::regex("city[1-5]|trial[1-6]|boss[1-6]")); }

// Throws when there is no such weapon or part.
std::shared_ptr<const ItemCo> ItemOf(const std::string& word) {
    // A word that isn't a number equals no id and ends in the exception too, so a mistyped step
    // such as "city9" is caught here. The tables must be loaded, so a game has to exist.
    for (auto& row : DataLoader::Instance().GetItem())
        if (row->id == ReadInt(word) && (row->gType == ItemType::Weapon || row->gType == ItemType::Part)) return row;
    throw std::runtime_error("there is no step, weapon or part " + word);
}

void PlayCareer(uint32_t seed, const std::vector<std::string>& steps) {
    // Made before the words are checked, because ItemOf needs the tables of a running game.
    Career career(seed);
    for (auto& step : steps)
        if (!IsStep(step)) ItemOf(step); // rather now than after an hour
    for (auto& step : steps)
        if (IsStep(step)) career.Play(step);
        else career.Give(step);
}

void MeasureWeapons(const std::vector<std::string>& ids) {
    std::vector<std::shared_ptr<const ItemCo>> weapons;
    int part = 0;
    {
        // This game serves only to read the tables and ends with the block, before Measure starts
        // its own. The rows are shared, so they outlast it.
        GameRun game;
        for (auto& id : ids) {
            auto row = ItemOf(id);
            // For a part, exchange stores the new id and answers the earlier one: 0 for the first
            // part, anything else for a second, which is refused.
            if (row->gType == ItemType::Weapon) weapons.push_back(row);
            else if (std::exchange(part, row->id)) throw std::runtime_error("only one part can be measured at a time");
        }
        if (weapons.empty())
            for (auto& row : DataLoader::Instance().GetItem())
                if (row->gType == ItemType::Weapon) weapons.push_back(row);
    }
    for (auto& row : weapons) {
        // Each number of enemies gets a game of its own. The energy printed is that of the fight
        // with one.
        auto one = Measure(*row, 1, part), five = Measure(*row, 5, part);
        fmt::print("{} {}: {:.0f} to one, {:.0f} to five, {:.1f} energy\n", row->id, row->name, one.damage, five.damage,
                   one.energy);
        std::fflush(stdout);
    }
}

} // namespace

int main(int argc, char** argv) {
    std::vector<std::string> words(argv + 1, argv + argc);
    utils::Debugger::setLogLevel(utils::Debugger::LogLevel_ERROR);
    try {
        bool measures = !words.empty() && words[0] == "weapons";
        // "weapons" isn't a number, so it leaves the seed empty; that is why the test below asks
        // for the seed only when nothing is measured.
        auto seed = words.empty() ? std::nullopt : ReadInt(words[0]);
        if (!measures && (!seed || words.size() < 2))
            throw std::runtime_error("the first lines of tools/career.cpp tell what it can do");
        // Made before the first game starts, and it lasts until the work is done.
        StoredData stored; // the player's own game isn't concerned
        // Drops the word that chose the mode, so only ids or steps are left. A negative seed wraps
        // round: -1 becomes 4294967295.
        words.erase(words.begin());
        if (measures) MeasureWeapons(words);
        else PlayCareer(static_cast<uint32_t>(*seed), words);
    } catch (const std::exception& e) {
        fmt::print(stderr, "{}\n", e.what());
        return 1;
    }
}
