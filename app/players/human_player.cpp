#include "app/players/human_player.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "app/data/item_tables.h"
#include "app/game_context.h"
#include "app/players/way_finder.h"
#include "app/scene_main.h"
#include "city/city_area_block_manager.h"
#include "city/city_helper.h"
#include "city/safe_house.h"
#include "combat/property.h"
#include "dungeon/crate.h"
#include "dungeon/drop_manager.h"
#include "dungeon/drop_object.h"
#include "dungeon/room.h"
#include "dungeon/room_check_box.h"
#include "dungeon/room_manager.h"
#include "enemies/enemy.h"
#include "foundation/engine_wrappers.h"
#include "foundation/game_const.h"
#include "guide/boss_train_scene.h"
#include "guide/guide_city_scene.h"
#include "guide/guide_manager.h"
#include "hall/hub_triggers.h"
#include "net/net_proxy.h"
#include "platform/core/time.h"
#include "platform/physics/physics.h"
#include "platform/scene/scene.h"
#include "platform/ui/touch_point.h"
#include "platform/window/window.h"
#include "services/item_vo.h"
#include "services/package_mgr.h"
#include "ui/ui.h"
#include "ui/ui_main.h"
#include "units/carrier.h"
#include "units/carrier_ctrl.h"
#include "units/player.h"

namespace Tessar {

using platform::Ref;
using platform::Vector2;
using platform::Vector3;
using Input = platform::window::Event;

namespace {

constexpr float FrameLength = 1 / 30.0f;

Vector3 Flat(Vector3 way) { return {way.x, 0, way.z}; }
Vector3 Here() { return GameContext::hero->transform()->position(); }
float Far(Vector3 place) { return glm::length(Flat(place - Here())); }

// Whether nothing solid of that width stands between him and the place.
bool Sees(Vector3 place, float width) {
    constexpr uint32_t Solid = 1u << GameLayer::Wall | 1u << GameLayer::Decorate | 1u << GameLayer::Build;
    Vector3 eye = Here() + platform::Up * 0.9f;
    return !platform::physics::SphereCast(eye, width, Flat(place - eye), Far(place), {.layers = Solid});
}

Ref<platform::Transform> WidgetAt(const std::string& path) {
    auto object = platform::scenes::FindActive("UI/Canvas/" + path);
    return object ? object->transform() : nullptr;
}

// Where the entrance in that cell is, else the cell's middle.
Vector3 PlaceIn(const OpenCity::AreaBlockVo& block, OpenCity::Pt pt) {
    auto& city = OpenCity::CityAreaBlockManager::Instance();
    auto cell = city.GetCityGrid(block, pt);
    auto body = cell ? cell->gameObject() : nullptr;
    auto entrance = body ? body->GetComponentInChildren<TriggerUIHandle>() : nullptr;
    return entrance ? entrance->transform()->position() : city.CellCenter(block, pt);
}

// Of the bosses that the map of the city shows, and the way to the last one, what is nearest to that place.
std::optional<Vector3> CityGoal(Vector3 from) {
    auto city = OpenCity::CityAreaBlockManager::CurrentCity();
    if (GameContext::curScene != SceneType::City || !city || city->AreaBlocks.empty()) return std::nullopt;
    auto& block = city->AreaBlocks[0];
    std::optional<Vector3> nearest;
    for (auto& [pt, grid] : *block.gridVos) {
        bool lives = OpenCity::CityUtil::HasBoss(grid) && !OpenCity::CityUtil::IsBossBeaten(grid);
        if (!lives && grid.bossId != GameConst::CityFinalBossFlag) continue;
        auto place = PlaceIn(block, pt);
        if (!nearest || glm::distance(place, from) < glm::distance(*nearest, from)) nearest = place;
    }
    return nearest;
}

// Where he goes next: what he can use, else further on along the way.
std::optional<Vector3> Goal(std::optional<Vector3> loot, std::optional<Vector3> inCity) {
    if (auto& house = SceneMain::Instance().SafeHouse) return house->CityTrigger->transform()->position();
    if (auto tank = Carrier::CarrierCtrl::Instance().Find(1001, 0);
        tank && !Carrier::CarrierCtrl::Instance().CurCarrier)
        if (auto body = tank->CarrierVO.gameObject) return body->transform()->position();
    if (loot) return loot;
    if (inCity) return inCity;
    for (auto& crate : platform::scenes::FindComponents<Crate>())
        if (!crate->hasOpened) return crate->transform()->position();
    if (auto& training = SceneMain::Instance().BossTrainScene)
        if (auto next = training->RoomAt(training->curRoom->Data.index + 1)) return next->transform()->position();
    for (auto& place : platform::scenes::FindComponents<TriggerUIHandle>())
        if (place->HandleAction) return place->transform()->position();

    auto room = RoomManager::Exists() ? RoomManager::Instance().curRoom : nullptr;
    if (GameContext::curScene == SceneType::Copy && room) {
        if (!room->PostAisle || !room->PostAisle->postCheckBox) return room->Center();
        auto before = room->PostAisle->prevCheckBox->transform()->position();
        auto behind = room->PostAisle->postCheckBox->transform()->position();
        return Far(before) > 1.2f && Far(behind) > glm::distance(before, behind) ? before : behind + (behind - before);
    }
    auto& stage = SceneMain::Instance().GuideCityScene;
    if (stage && stage->EnemyTriggerRoot)
        for (auto* trigger : stage->EnemyTriggerRoot->Children())
            if (trigger->gameObject()->activeInHierarchy()) return Vector3(0, 0, trigger->position().z);
    return std::nullopt;
}

// In a room, or a street of the city, that opens again when nobody is left there.
bool IsLockedIn() {
    if (GameContext::curScene == SceneType::Copy) return true;
    return GameContext::curScene == SceneType::City && OpenCity::CityAreaBlockManager::Exists() &&
           OpenCity::CityAreaBlockManager::Instance().BattleCtrl.CurBattleArea;
}

std::optional<Vector3> NearestEnemy() {
    std::optional<Vector3> nearest;
    for (auto& enemy : Fighter::Foes()) {
        auto place = enemy->transform()->position();
        if (!nearest || Far(place) < Far(*nearest)) nearest = place;
    }
    return nearest;
}

} // namespace

bool HumanPlayer::PlayUntil(const std::function<bool()>& done, float minutes) {
    int end = frames_ + static_cast<int>(minutes * 60 / FrameLength);
    while (!done() && frames_ < end) Frame();
    LetGo();
    return done();
}

// ---- hands

void HumanPlayer::Step() {
    frame_();
    if (auto& net = GameContext::NetClient) net->WaitForAnswer(); // he is no faster than the server
    ++frames_;
}

bool HumanPlayer::Tap(const std::string& path) {
    auto place = platform::ui::TouchPoint(WidgetAt(path));
    if (!place) return false;
    TapAt(*place);
    return true;
}

void HumanPlayer::TapAt(Vector2 place) {
    for (auto kind : {Input::Kind::PointerDown, Input::Kind::PointerUp}) {
        platform::window::Post({.kind = kind, .pointer = 1, .position = place});
        Step();
    }
}

void HumanPlayer::Drag(const std::string& from, const std::string& to) {
    auto start = platform::ui::MiddleOf(WidgetAt(from)), end = platform::ui::MiddleOf(WidgetAt(to));
    if (!start || !end) return;
    auto send = [&](Input::Kind kind, Vector2 place) {
        platform::window::Post({.kind = kind, .pointer = 1, .position = place});
        Step();
    };
    send(Input::Kind::PointerDown, *start);
    for (int step = 1; step <= 5; ++step) send(Input::Kind::PointerMove, *start + (*end - *start) * (step / 5.0f));
    send(Input::Kind::PointerUp, *end);
}

// ---- panels

// A tap on what the hand points at; for a thing in the world, anywhere.
void HumanPlayer::TouchHint() {
    auto& hint = *GuideManager::Instance().CurGuide;
    if (!hint.canHandle) return;
    auto& props = hint.GuidePropInfo.propsPreParentMap;
    auto target = hint.GuidePropInfo.propPanel.empty() || props.empty() ? nullptr : props[0].first;
    TapAt(platform::ui::MiddleOf(target ? target->transform() : nullptr).value_or(platform::window::Size() / 2.0f));
}

// A part goes to the weapon that is shown, a pet into the second hand.
void HumanPlayer::UsePack() {
    constexpr Vector2 Outside(20, 20);
    if (WidgetAt("UIPack/PartSelectPanel")) return TapAt(Outside);
    auto& items = PackageMgr::Instance().playerPackageItems;
    auto has = [](int type) { return [type](auto& item) { return item && item->config->gType == type; }; };
    auto item =
        std::ranges::find_if(items, [](auto& item) { return item && item->itemId == GameConst::GuidePetWeaponId; });
    bool pet = item != items.end();
    if (!pet) item = std::ranges::find_if(items, has(ItemType::Part));
    if (careless || item == items.end() || std::exchange(packUsed_, true)) {
        Tap("UIPack/CloseBtn");
        return;
    }
    auto cell = "UIPack/PackBg/ItemGroup/Viewport/Content/ItemGrid_" + std::to_string(item - items.begin());
    Drag(cell, pet ? "UIPack/PackBg/EquipGroup/EquipGrid_1" : "UIPack/PackBg/ItemInfoBg/ItemIcon");
}

bool HumanPlayer::Touches() {
    if (GuideManager::Instance().CurGuide) return TouchHint(), true;
    if (UI::IsOpened(UI::RELIVE)) return deaths += Tap("UIRelive/ReliveBackGround/Btns/ShareRelive"), true;
    if (UI::IsOpened(UI::Dialog)) return Tap("UIDialog/Btns/ButtonOK"), true;
    if (UI::IsOpened(UI::UICOMPELETE)) return Tap("UICompelete/BackGround/ConfirmBtn"), true;
    if (UI::IsOpened(UI::GetAwardEffect)) return TapAt(platform::window::Size() / 2.0f), true;
    if (UI::IsOpened(UI::UIPACK)) return UsePack(), true;
    packUsed_ = false;
    if (skips && UI::IsOpened(UI::UITimeLine) && Tap("UITimeLine/SkipBtn")) return true;
    return false;
}

// What is offered here. Where that leads nowhere, as with a trader whom he can't pay, he goes on.
bool HumanPlayer::Use() {
    constexpr int Patience = 5; // times
    auto main = UI::Panel<UIMain>();
    if (!main || !main->HaveHandleAction()) {
        uses_ = 0;
        return false;
    }
    return uses_ < Patience && Tap("UIMain/HandleSqure/HandleButton") && ++uses_;
}

// ---- on foot

// Something near that he can take. What he hasn't got after a while lies out of reach.
std::optional<Vector3> HumanPlayer::Loot() {
    constexpr float Near = 10;
    constexpr int Patience = 150; // frames
    if (PackageMgr::Instance().PackageFull()) return std::nullopt;
    bool lesson = GameContext::curScene == SceneType::Guide; // there everything has to be taken
    for (auto& drop : DropManager::Instance().dropObjects) {
        if (!drop || !drop->gameObject()) continue;
        auto place = drop->transform()->position();
        if (lesson || (Far(place) < Near && ++tried_[drop->transform()->Id()] < Patience)) return place;
    }
    return std::nullopt;
}

void HumanPlayer::Frame() {
    bool plays = GameContext::hero && GameContext::hero->gameObject()->activeInHierarchy() && !UI::IsOpened(UI::UIMASK);
    if (!GameContext::hero) Tap("UIDialog/Btns/ButtonOK"); // a question before he begins
    else if (!plays) hands_.Hold({});
    else if (Touches()) hands_.Hold({});
    else if (!GameContext::hero->EnableInput() || platform::time::Scale() == 0) hands_.Hold({});
    else GoOn();
    Step();
}

// Fights, takes what lies about, uses what is offered here if he has come for it, and walks on.
void HumanPlayer::GoOn() {
    constexpr float Sight = 13, There = 3;
    cityGoal_ = CityGoal(cityGoal_.value_or(Here())); // on the way there another may become the nearest
    auto loot = Loot();
    bool hasCome = !cityGoal_ || Far(*cityGoal_) < There;
    if (!loot && hasCome && Use()) return hands_.Hold({});
    auto enemy = NearestEnemy();
    if (enemy && (Far(*enemy) < Sight || IsLockedIn())) Fight();
    else if (auto goal = Goal(loot, cityGoal_)) WalkTo(*goal);
    else if (!Fight()) hands_.Hold({});
}

bool HumanPlayer::Fight() {
    constexpr float Range = 13, Near = 1.5f;
    constexpr int Patience = 300; // frames
    auto enemy = NearestEnemy();
    if (!enemy) return false;
    int health = 0;
    for (auto& foe : Fighter::Foes()) health += foe->propertyMgr->UnitProperty.hp + foe->propertyMgr->UnitProperty.es;
    if (std::exchange(health_, health) != health) lastHit_ = frames_;
    // He sees over what his blows don't get him over. Where nobody can walk to, only shots help: he tries both in turn.
    bool walksAround = (frames_ - lastHit_) / Patience % 2 == 1 && Far(*enemy) > Near;
    if (!walksAround && Far(*enemy) < Range && Sees(*enemy, 0.1f)) hands_.Hold(fighter_.Keys());
    else WalkTo(*enemy);
    return true;
}

void HumanPlayer::WalkTo(Vector3 place) {
    constexpr int Patience = 30, Stroll = 40; // frames
    constexpr float Moved = 0.5f, Near = 0.6f, Width = 0.3f;
    if (frames_ < lostUntil_) return;
    if (frames_ >= lookAgain_) {
        auto leadsThere = [&] { return !way_.empty() && glm::distance(Flat(way_.back()), Flat(place)) < 1; };
        bool isOnIt = std::ranges::any_of(way_, [](auto& step) { return Far(step) < 1; });
        if (Sees(place, Width)) way_.assign(1, place);
        else if (!isOnIt || !leadsThere()) way_ = FindWay(Here(), place); // a new look may miss a narrow gap
        lookAgain_ = frames_ + (leadsThere() ? Patience : 3 * Patience);
        if (Far(before_) < Moved) {     // never the same way twice in a row: that frees him from any corner
            constexpr float Turn = 137; // degrees
            auto aside = platform::FromEuler({0, Turn * static_cast<float>(frames_ / Patience), 0}) * platform::Forward;
            lostUntil_ = lookAgain_ = frames_ + Stroll; // and then a way from there
            before_ = Vector3(1e6f);
            way_.clear();
            return hands_.Hold(Hands::KeysOf(aside));
        }
        before_ = Here();
    }
    // The farthest of the next steps that he sees.
    constexpr size_t Ahead = 8;
    auto next = std::ranges::min_element(way_, {}, Far);
    if (next == way_.end()) return hands_.Hold(Hands::KeysOf(Flat(place - Here())));
    for (auto step = next; step != way_.end() && step - next < static_cast<long>(Ahead); ++step)
        if (Far(*step) < Near || Sees(*step, Width)) next = step;
    hands_.Hold(Hands::KeysOf(Flat(*next - Here())));
}

} // namespace Tessar
