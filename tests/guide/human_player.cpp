/*
 * Plays the game by held keys and posted pointer events, though it reads the game's state directly
 * to decide. Each call of Frame picks one reaction: hints and panels come first, then the handle
 * button, an enemy, and last the way to the next goal. Fight and WalkTo turn a wished direction
 * into keys and let Around bend it past obstacles. Step alone advances the game and frames_, which
 * is the clock for strolling, for changing sides and for the limit in PlayUntil.
 */
#include "tests/guide/human_player.h"

#include <algorithm>
#include <chrono>
#include <optional>
#include <thread>
#include <utility>

#include "app/data/item_tables.h"
#include "app/game_context.h"
#include "app/scene_main.h"
#include "dungeon/crate.h"
#include "dungeon/drop_manager.h"
#include "dungeon/drop_object.h"
#include "dungeon/room.h"
#include "dungeon/room_check_box.h"
#include "dungeon/room_manager.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "foundation/game_const.h"
#include "guide/boss_train_scene.h"
#include "guide/guide_city_scene.h"
#include "guide/guide_manager.h"
#include "hall/hub_triggers.h"
#include "platform/core/time.h"
#include "platform/navigation/navigation.h"
#include "platform/physics/physics.h"
#include "platform/scene/scene.h"
#include "platform/ui/touch_point.h"
#include "platform/window/window.h"
#include "services/item_vo.h"
#include "services/package_mgr.h"
#include "ui/ui.h"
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

Ref<platform::Transform> WidgetAt(const std::string& path) {
    auto object = platform::scenes::FindActive("UI/Canvas/" + path);
    return object ? object->transform() : nullptr;
}

// What lies around to be taken in the tutorial.
std::optional<Vector3> Loot() {
    // With a full pack nothing counts as loot, or he would be sent to things he has no room for.
    // Frame also asks this, so the handle button waits until nothing lies around.
    if (GameContext::curScene != SceneType::Guide || PackageMgr::Instance().PackageFull()) return std::nullopt;
    for (auto& drop : DropManager::Instance().dropObjects)
        if (drop && drop->gameObject()) return drop->transform()->position();
    return std::nullopt;
}

// Where he goes next: what he can use, else further on along the way.
std::optional<Vector3> Goal() {
    if (auto tank = Carrier::CarrierCtrl::Instance().Find(1001, 0);
        tank && !Carrier::CarrierCtrl::Instance().CurCarrier)
        if (auto body = tank->CarrierVO.gameObject) return body->transform()->position();
    if (auto loot = Loot()) return loot;
    for (auto& crate : platform::scenes::FindComponents<Crate>())
        if (!crate->hasOpened) return crate->transform()->position();
    // Rooms are taken in order of their index: from room 2 he heads for room 3. Without a
    // following room the search goes on below.
    if (auto& training = SceneMain::Instance().BossTrainScene)
        if (auto next = training->RoomAt(training->curRoom->Data.index + 1)) return next->transform()->position();
    for (auto& place : platform::scenes::FindComponents<TriggerUIHandle>())
        if (place->HandleAction) return place->transform()->position();

    auto room = RoomManager::Exists() ? RoomManager::Instance().curRoom : nullptr;
    if (GameContext::curScene == SceneType::Copy && room) {
        if (!room->PostAisle || !room->PostAisle->postCheckBox) return room->Center();
        auto before = room->PostAisle->prevCheckBox->transform()->position();
        auto behind = room->PostAisle->postCheckBox->transform()->position();
        // First the near check box, then a point as far beyond the second as the two lie apart, so
        // that he walks right through. With boxes at z 10 and 14, standing at z 5 gives 10; at z
        // 9, closer than 1.2, or at z 12, already between them, it gives 14 + 4 = 18.
        return Far(before) > 1.2f && Far(behind) > glm::distance(before, behind) ? before : behind + (behind - before);
    }
    auto& stage = SceneMain::Instance().GuideCityScene;
    // The first active child is the goal. Only its z is used, so he stays on the line x = 0.
    if (stage && stage->EnemyTriggerRoot)
        for (auto* trigger : stage->EnemyTriggerRoot->Children())
            if (trigger->gameObject()->activeInHierarchy()) return Vector3(0, 0, trigger->position().z);
    return std::nullopt;
}

std::optional<Vector3> NearestEnemy() {
    std::optional<Vector3> nearest;
    for (auto& enemy : EnemyManager::Instance().GetAliveEnemyList()) {
        auto place = enemy->transform()->position();
        if (!nearest || Far(place) < Far(*nearest)) nearest = place;
    }
    return nearest;
}

} // namespace

// done is asked before each round and once more at the end, so success in the last round counts.
// Half a minute makes about 900 frames; a round with a drag takes eight, so the end can be overrun
// a little.
bool HumanPlayer::PlayUntil(const std::function<bool()>& done, float minutes) {
    int end = frames_ + static_cast<int>(minutes * 60 / FrameLength);
    while (!done() && frames_ < end) Frame();
    LetGo();
    return done();
}

// ---- hands

void HumanPlayer::Step() {
    if (online && frames_ % 4 == 0) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    game_.engine().Frame(FrameLength);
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

// Both places are measured before the press; if either is missing, nothing is sent. From x 100 to
// x 200 the moves go to 120, 140, 160, 180 and 200, one a frame.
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
    // CurGuide must be set, which Touches checks. While canHandle is false no tap is sent, yet
    // Touches still reports true, so he stands still and waits.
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
    // The order matters: packUsed_ is set only when there is something to drag and he isn't
    // careless. The first call then drags, and the next one finds it set and closes the pack.
    if (careless || item == items.end() || std::exchange(packUsed_, true)) {
        Tap("UIPack/CloseBtn");
        return;
    }
    auto cell = "UIPack/PackBg/ItemGroup/Viewport/Content/ItemGrid_" + std::to_string(item - items.begin());
    Drag(cell, pet ? "UIPack/PackBg/EquipGroup/EquipGrid_1" : "UIPack/PackBg/ItemInfoBg/ItemIcon");
}

// Answers at most one thing a call, and true keeps Frame from walking or fighting. An open panel
// gives true even if its button wasn't found; only the skip button must really be tapped.
bool HumanPlayer::Touches() {
    if (GuideManager::Instance().CurGuide) return TouchHint(), true;
    // Tap's result is added as 0 or 1, so waiting for a button that isn't there yet doesn't count
    // as a death.
    if (UI::IsOpened(UI::RELIVE)) return deaths += Tap("UIRelive/ReliveBackGround/Btns/ShareRelive"), true;
    if (UI::IsOpened(UI::Dialog)) return Tap("UIDialog/Btns/ButtonOK"), true;
    if (UI::IsOpened(UI::UIPACK)) return UsePack(), true;
    packUsed_ = false;
    if (skips && UI::IsOpened(UI::UITimeLine) && Tap("UITimeLine/SkipBtn")) return true;
    return false;
}

// ---- on foot

void HumanPlayer::Frame() {
    // The conditions below act while they are tested, so their order is the order of his
    // priorities. The hero is checked first because the later branches use him.
    bool plays = GameContext::hero && GameContext::hero->gameObject()->activeInHierarchy() && !UI::IsOpened(UI::UIMASK);
    if (!GameContext::hero) Tap("UIDialog/Btns/ButtonOK"); // a question before he begins
    else if (!plays) hands_.Hold({});
    else if (Touches()) hands_.Hold({});
    else if (!GameContext::hero->EnableInput() || platform::time::Scale() == 0) hands_.Hold({});
    else if (!Loot() && Tap("UIMain/HandleSqure/HandleButton")) hands_.Hold({});
    else {
        constexpr float Sight = 13;
        auto enemy = NearestEnemy();
        auto goal = Goal();
        // An enemy 20 away is left alone while there is a goal, and is gone for when there is
        // none.
        if (enemy && (Far(*enemy) < Sight || !goal)) Fight(*enemy);
        else if (goal) WalkTo(*goal);
        else hands_.Hold({});
    }
    Step();
}

void HumanPlayer::Fight(Vector3 enemy) {
    constexpr float Range = 10;
    auto way = Flat(enemy - Here());
    auto keys = Hands::KeysOf(Around(Hands::FightingWay(way, static_cast<float>(frames_) * FrameLength)));
    if (glm::length(way) < Range) keys.insert(Hands::KeySpace);
    hands_.Hold(keys);
}

void HumanPlayer::WalkTo(Vector3 place) {
    constexpr int Straight = 300, Stroll = 40; // frames. Now and then he strolls about, which frees him from any corner
    // Of every 300 frames, ten seconds, the first 40 go to strolling, without regard to place or
    // obstacles. At frame 600 the direction is 2 * 137 = 274 degrees.
    if (frames_ % Straight < Stroll) {
        constexpr float Turn = 137; // degrees: never the same way twice in a row
        return hands_.Hold(Hands::KeysOf(platform::FromEuler({0, Turn * static_cast<float>(frames_ / Straight), 0}) *
                                         platform::Forward));
    }
    auto path = platform::navigation::FindPath(Here(), place); // only around things in a room
    // Corners within 0.5 count as reached. An empty path, or one with only such corners, leads
    // straight to the place.
    for (auto& corner : path)
        if (Far(corner) > 0.5f) return hands_.Hold(Hands::KeysOf(Around(Flat(corner - Here()))));
    hands_.Hold(Hands::KeysOf(Around(Flat(place - Here()))));
}

// The way, or the next best one when something stands in it. Who gets nowhere tries the other side.
Vector3 HumanPlayer::Around(Vector3 way) {
    constexpr int Patience = 45; // frames
    // Checked only if he walks or fights on such a frame. Less than 0.5 covered since the last
    // check flips side_; at -1 the angles below are tried as 0, -45, 45, -90, 90, -135.
    if (frames_ % Patience == 0) {
        if (glm::distance(before_, Here()) < 0.5f) side_ = -side_;
        before_ = Here();
    }
    constexpr float Look = 1.6f, Width = 0.35f;
    constexpr uint32_t Solid = 1u << GameLayer::Wall | 1u << GameLayer::Decorate | 1u << GameLayer::Build;
    for (float angle : {0, 45, -45, 90, -90, 135}) {
        auto turned = platform::FromEuler({0, angle * static_cast<float>(side_), 0}) * way;
        if (!platform::physics::SphereCast(Here() + platform::Up * 0.6f, Width, turned, Look, {.layers = Solid}))
            return turned;
    }
    return -way;
}

} // namespace Tessar
