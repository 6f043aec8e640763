/*
 * Reads a script of timed steps and plays it on the running game. The constructor checks the lines
 * and sorts them by frame. Play then calls the given function until a step's frame is reached and
 * hands the step to Do, which posts input, saves a picture or acts on the dungeon directly. A step
 * that fails is logged and makes the result false, but the later ones are still played.
 */
#include "app/play_script.h"

#define SDL_MAIN_HANDLED
#include <SDL.h>

#include <algorithm>
#include <optional>
#include <sstream>
#include <stdexcept>

#include "app/game_context.h"
#include "app/scene_main.h"
#include "dungeon/dungeon.h"
#include "dungeon/map_layer.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "platform/engine.h"
#include "platform/core/log.h"
#include "platform/render/render.h"
#include "platform/scene/object.h"
#include "platform/scene/scene.h"
#include "platform/ui/canvas.h"
#include "platform/ui/rect_transform.h"
#include "platform/window/window.h"
#include "units/player.h"

namespace Tessar {

using platform::Vector2;
using Input = platform::window::Event;

PlayScript::PlayScript(const std::string& text) {
    static const std::string words[] = {"down", "up", "click", "press", "move", "release", "type", "room", "win",
                                        "picture", "end"};
    std::istringstream lines(text);
    for (std::string line; std::getline(lines, line);) {
        if (line.empty() || line[0] == '#') continue;
        std::istringstream in(line);
        Step step;
        // "30 click 640 360" gives frame 30, the word "click" and the rest "640 360". A missing
        // number or an unknown word throws here, before any step is played.
        if (!(in >> step.frame >> step.word) || !std::ranges::count(words, step.word))
            throw std::invalid_argument("can't understand the line \"" + line + "\" of the script");
        std::getline(in >> std::ws, step.rest);
        steps_.push_back(std::move(step));
    }
    // Stable, so steps of the same frame keep the order of their lines.
    std::ranges::stable_sort(steps_, {}, &Step::frame);
}

bool PlayScript::Play(const std::function<void()>& frame) {
    bool good = true;
    int now = 0;
    for (auto& step : steps_) {
        if (platform::Engine::Quitting()) break;
        // The count goes on from step to step: steps at 10, 10 and 25 run 10, 0 and 15 frames
        // before them.
        for (; now < step.frame && !platform::Engine::Quitting(); ++now) frame();
        if (!Do(step, frame)) {
            platform::log::Error("frame {} of the script: can't {} {}", step.frame, step.word, step.rest);
            good = false;
        }
    }
    return good;
}

// A place in pixels, or the middle of a widget.
static std::optional<Vector2> PlaceOf(const std::string& text) {
    std::istringstream in(text);
    // Two numbers are a place; other text is a path, looked up below the canvas first and then as
    // it stands.
    if (Vector2 place(0); in >> place.x >> place.y) return place;
    auto object = platform::scenes::FindActive("UI/Canvas/" + text);
    if (!object) object = platform::scenes::FindActive(text);
    auto* rect = object ? object->place().rect() : nullptr;
    if (!rect) return std::nullopt;
    auto area = rect->rect();
    // The area counts from the widget's own origin: with x -50 and width 100 the middle is at 0.
    return platform::ui::LocalToScreen(rect, {area.x + area.width / 2, area.y + area.height / 2});
}

static bool StandInRoom(int index) {
    auto& dungeon = SceneMain::Instance().Dungeon;
    auto room = dungeon && dungeon->CurrentLayer ? dungeon->CurrentLayer->GetRoom(index) : nullptr;
    if (!room || !GameContext::hero) return false;
    constexpr float HeroHeight = 0.5f, BeforeMiddle = 2.5f;
    // For a centre of (10, 0, 20) he stands at (10, 0.5, 17.5).
    GameContext::hero->transform()->SetPosition(room->Center() + platform::Vector3(0, HeroHeight, -BeforeMiddle));
    dungeon->EnterRoom(room);
    return true;
}

bool PlayScript::Do(const Step& step, const std::function<void()>& frame) {
    // It does nothing itself, but its frame number makes Play run the game that far.
    if (step.word == "end") return true;
    if (step.word == "picture") return platform::render::SavePicture(step.rest);
    if (step.word == "down" || step.word == "up") {
        int key = SDL_GetScancodeFromName(step.rest.c_str());
        platform::window::Post({.kind = step.word == "down" ? Input::Kind::KeyDown : Input::Kind::KeyUp, .key = key});
        // A name that SDL doesn't know makes the step fail.
        return key != SDL_SCANCODE_UNKNOWN;
    }
    if (step.word == "type") {
        platform::window::Post({.kind = Input::Kind::Text, .text = step.rest});
        return true;
    }
    // Without a number, atoi gives 0 and so room 0.
    if (step.word == "room") return StandInRoom(std::atoi(step.rest.c_str()));
    if (step.word == "win") {
        for (auto& enemy : EnemyManager::Instance().GetAliveRoomEnemyList()) {
            Battle::Damage damage;
            damage.AddOne(1'000'000, Battle::DamageAttr::None).SetSource(GameContext::hero);
            enemy->TakeDamage(damage);
        }
        return true;
    }
    // The words left over all need a place on the screen.
    auto place = PlaceOf(step.rest);
    if (!place) return false;
    auto send = [&](Input::Kind kind) { platform::window::Post({.kind = kind, .position = *place}); };
    if (step.word == "move") send(Input::Kind::PointerMove);
    if (step.word == "press" || step.word == "click") send(Input::Kind::PointerDown);
    // A frame passes between the two, so the game meets the press before the release.
    if (step.word == "click") frame();
    if (step.word == "release" || step.word == "click") send(Input::Kind::PointerUp);
    return true;
}

} // namespace Tessar
