/*
 * Runs a script of timed commands against the game. Play() reads one line at a time, runs frames
 * until the line is due, and hands its word and the rest to Do(), which posts input, moves the
 * hero, changes the fight or prints the state. Frames pass through Frame(), also those that
 * player_ steps while the hero walks, fights or plays on, so now_ stays the one clock for due
 * times and time limits. A line that fails is logged and makes Play() return false, but the script
 * goes on.
 */
#include "app/players/play_script.h"

#define SDL_MAIN_HANDLED
#include <SDL.h>

#include <fmt/format.h>

#include <iostream>
#include <optional>
#include <sstream>

#include "app/data/data_loader.h"
#include "app/data/item_tables.h"
#include "app/game_context.h"
#include "app/scene_main.h"
#include "combat/property.h"
#include "combat/weapons/weapon_ctrl.h"
#include "dungeon/dungeon.h"
#include "dungeon/map_layer.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "platform/core/log.h"
#include "platform/engine.h"
#include "platform/render/render.h"
#include "platform/scene/object.h"
#include "platform/scene/scene.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"
#include "platform/ui/touch_point.h"
#include "platform/window/window.h"
#include "services/item_vo.h"
#include "ui/ui.h"
#include "units/player.h"

namespace Tessar {

using platform::Vector2;
using platform::Vector3;
using Input = platform::window::Event;

constexpr float FrameLength = 1 / 30.0f; // seconds

// player_ gets this method as its step. Frames run past it would not be counted in now_, and later
// lines would come due too late.
void PlayScript::Frame() {
    frame_();
    ++now_;
}

bool PlayScript::Play(const std::function<void()>& frame) {
    frame_ = frame;
    bool good = true;
    for (std::string line; !platform::Engine::Quitting() && std::getline(lines_, line);) {
        if (line.empty() || line[0] == '#') continue;
        std::istringstream in(line);
        std::string when, word, rest;
        in >> when >> word;
        std::getline(in >> std::ws, rest);
        // With a plus the number counts from the current frame: at now_ 75, "+1" is due at 76, so
        // one frame runs first. A plain number that has already passed runs no frame, and the line
        // is done at once.
        int due = std::atoi(when.c_str()) + (when.starts_with('+') ? now_ : 0);
        while (now_ < due && !platform::Engine::Quitting()) Frame();
        if (word == "end") break;
        if (!Do(word, rest)) {
            platform::log::Error("frame {}: can't do \"{}\"", now_, line);
            good = false;
        }
    }
    return good;
}

// A place in pixels, or the middle of a widget.
static std::optional<Vector2> PlaceOf(const std::string& text) {
    std::istringstream in(text);
    // Two numbers win over a name. Text such as "UIMain/PackBtn" fails at the first number and is
    // looked up as a path, first under the canvas, then from the top.
    if (Vector2 place(0); in >> place.x >> place.y) return place;
    auto object = platform::scenes::FindActive("UI/Canvas/" + text);
    if (!object) object = platform::scenes::FindActive(text);
    return platform::ui::MiddleOf(object ? object->transform() : nullptr);
}

static bool StandInRoom(int index) {
    auto& dungeon = SceneMain::Instance().Dungeon;
    auto room = dungeon && dungeon->CurrentLayer ? dungeon->CurrentLayer->GetRoom(index) : nullptr;
    if (!room || !GameContext::hero) return false;
    constexpr float HeroHeight = 0.5f, BeforeMiddle = 2.5f;
    // The hero is placed before the room is entered. With a centre at (10, 0, 20) he stands at
    // (10, 0.5, 17.5).
    GameContext::hero->transform()->SetPosition(room->Center() + platform::Vector3(0, HeroHeight, -BeforeMiddle));
    dungeon->EnterRoom(room);
    return true;
}

static bool StandAt(const std::string& text) {
    std::istringstream in(text);
    Vector3 offset(0);
    std::string path;
    in >> offset.x >> offset.z >> std::ws;
    // The path is the whole remainder of the line, so names with spaces work.
    std::getline(in, path);
    auto object = platform::scenes::FindActive(path);
    if (!object || !GameContext::hero) return false;
    auto place = object->transform()->position() + offset;
    // The object's height is dropped: beside one at (5, 1, 8), "0 -2" puts the hero at (5, 0, 6).
    GameContext::hero->transform()->SetPosition({place.x, 0, place.z});
    return true;
}

static void WinRoom() {
    for (auto& enemy : EnemyManager::Instance().GetAliveRoomEnemyList()) {
        Battle::Damage damage;
        // The enemies go through their own TakeDamage() with the hero as source, instead of being
        // removed.
        damage.AddOne(1'000'000, Battle::DamageAttr::None).SetSource(GameContext::hero);
        enemy->TakeDamage(damage);
    }
}

static bool TakeWeapon(int id) {
    auto row = DataLoader::Instance().GetItem(id);
    if (!row || row->gType != ItemType::Weapon || !GameContext::hero) return false;
    auto weapon = std::make_shared<ItemVo>();
    weapon->Init(row);
    GameContext::hero->WeaponCtrl->InitialWeapon({weapon});
    return true;
}

static bool PressKey(const std::string& name, bool down) {
    // An unknown name gives SDL_SCANCODE_UNKNOWN, which makes the line count as failed.
    int key = SDL_GetScancodeFromName(name.c_str());
    Hands::Press(key, down);
    return key != SDL_SCANCODE_UNKNOWN;
}

// Nobody sees these frames: they pass much faster without pictures.
class Unseen {
public:
    Unseen() { platform::render::SetActive(false); }
    ~Unseen() { platform::render::SetActive(wasActive_); }

private:
    // This initializer runs before the constructor's body, so it still sees the old state. Drawing
    // that was already off therefore stays off afterwards.
    bool wasActive_ = platform::render::Active();
};

bool PlayScript::Walk(Vector2 to) {
    constexpr float Near = 0.4f, Patience = 20;
    Unseen unseen;
    auto left = [&] {
        auto place = GameContext::hero->transform()->position();
        return glm::distance(Vector2(place.x, place.z), to);
    };
    // 20 s at 30 frames a second give about 600 frames. The loop relies on Step() coming back
    // through Frame(), as nothing else here moves now_. The hero is checked before each round
    // because left() reads his position, and he may vanish during a step.
    for (int end = now_ + static_cast<int>(Patience / FrameLength); now_ < end && GameContext::hero; player_.Step()) {
        if (left() < Near) break;
        player_.WalkTo({to.x, 0, to.y});
    }
    // The keys are released on arrival and on timeout alike, or he would run on during the next
    // lines.
    player_.LetGo();
    return GameContext::hero && left() < Near;
}

void PlayScript::Fight(float seconds) {
    Unseen unseen;
    // Ends at the time limit, when the hero is gone, or as soon as player_.Fight() returns false.
    for (int end = now_ + static_cast<int>(seconds / FrameLength); now_ < end && GameContext::hero; player_.Step())
        if (!player_.Fight()) break;
    player_.LetGo();
}

void PlayScript::PlayOn(float seconds) {
    Unseen unseen;
    auto scene = GameContext::curScene;
    auto goesOn = [&] {
        // A missing hero doesn't count as dead; only one who is there and not alive ends the play.
        bool isDead = GameContext::hero && !GameContext::hero->IsAlive();
        return GameContext::curScene == scene && !isDead && !UI::IsOpened(UI::RELIVE);
    };
    // PlayUntil() wants the condition for stopping, hence the negation, and its limit in minutes:
    // 60 s become 1.
    player_.PlayUntil([&] { return !goesOn(); }, seconds / 60);
}

static std::string PathOf(platform::Ref<platform::Transform> place) {
    std::string path;
    // The path stops below "Canvas", so it can go straight back into a click, where PlaceOf() puts
    // "UI/Canvas/" in front. Without a canvas above, it runs from the root, which PlaceOf() tries
    // second.
    for (; place && place->gameObject()->name() != "Canvas"; place = place->parent())
        path = place->gameObject()->name() + (path.empty() ? "" : "/") + path;
    return path;
}

static void Tell() {
    auto say = [](const std::string& line) { std::cout << line << "\n"; };
    if (auto hero = GameContext::hero) {
        auto place = hero->transform()->position();
        say(fmt::format("hero at {:.1f} {:.1f}, health {} of {}, energy {} of {}, shield {}{}", place.x, place.z,
                        hero->propertyMgr->UnitProperty.hp, hero->HpMax(), hero->propertyMgr->UnitProperty.ep,
                        hero->EpMax(), hero->propertyMgr->UnitProperty.es, hero->EnableInput() ? "" : ", can't move"));
        for (auto& enemy : EnemyManager::Instance().GetAliveEnemyList()) {
            auto at = enemy->transform()->position();
            say(fmt::format("  {} at {:.1f} {:.1f}, health {}", enemy->gameObject()->name(), at.x, at.z,
                            enemy->propertyMgr->UnitProperty.hp));
        }
    }
    for (auto& button : platform::scenes::FindComponents<platform::Button>()) {
        auto place = platform::ui::TouchPoint(button->transform());
        // Buttons without a touch point or not interactable are left out, so the list holds what
        // can be pressed now.
        if (!place || !button->interactable) continue;
        std::string words;
        for (auto& text : button->gameObject()->GetComponentsInChildren<platform::Text>()) words += " " + text->text;
        say(fmt::format("  key {} ({:.0f} {:.0f}){}", PathOf(button->transform()), place->x, place->y, words));
    }
    platform::render::Picture(); // without a window nothing is drawn until somebody asks
    say(fmt::format("{} draw calls, {} vertices", platform::render::DrawCalls(), platform::render::DrawnVertices()));
    // Marks the end of the answer. std::endl also flushes, so a program reading through a pipe
    // gets the whole text before it sends its next line.
    std::cout << "told" << std::endl;
}

bool PlayScript::Do(const std::string& word, const std::string& rest) {
    if (word == "picture") return platform::render::SavePicture(rest);
    if (word == "down" || word == "up") return PressKey(rest, word == "down");
    // The comma makes commands without a result of their own count as done.
    if (word == "type") return platform::window::Post({.kind = Input::Kind::Text, .text = rest}), true;
    if (word == "room") return StandInRoom(std::atoi(rest.c_str()));
    if (word == "stand") return StandAt(rest);
    if (word == "win") return WinRoom(), true;
    if (word == "weapon") return TakeWeapon(std::atoi(rest.c_str()));
    if (word == "tell") return Tell(), true;
    if (word == "fight") return Fight(static_cast<float>(std::atof(rest.c_str()))), true;
    if (word == "play") return PlayOn(static_cast<float>(std::atof(rest.c_str()))), true;
    if (word == "walk") {
        std::istringstream in(rest);
        Vector2 to(0);
        // Both numbers must be read before he sets out; otherwise the line fails and no frame
        // passes.
        return in >> to.x >> to.y && Walk(to);
    }
    if (word != "press" && word != "click" && word != "move" && word != "release") return false;
    auto place = PlaceOf(rest);
    if (!place) return false;
    auto send = [&](Input::Kind kind) { platform::window::Post({.kind = kind, .position = *place}); };
    if (word == "move") send(Input::Kind::PointerMove);
    if (word == "press" || word == "click") send(Input::Kind::PointerDown);
    // The press and the release fall into different frames. A click thus costs a frame: one done
    // at frame 70 leaves now_ at 71.
    if (word == "click") Frame();
    if (word == "release" || word == "click") send(Input::Kind::PointerUp);
    return true;
}

} // namespace Tessar
