/*
 * Plays the game at random and reports a problem when the hero's place is no longer a finite
 * number or nothing can be done for too long. Play() repeats one round per frame: Act() posts
 * input or sends the hero elsewhere, the engine runs a frame, the line moves on, and Check()
 * judges the result. Check() also measures how long the player has been helpless, and Act() holds
 * back its shortcuts when that grows. The choices are drawn from one generator, so an added or
 * moved draw changes what a seed plays.
 */
#include "tests/play/random_player.h"

#include <array>
#include <cmath>

#include "app/game_context.h"
#include "app/scene_ctrl.h"
#include "app/scene_main.h"
#include "app/transition_helper.h"
#include "city/city_area_block_manager.h"
#include "city/city_ctrl.h"
#include "combat/damage.h"
#include "dungeon/dungeon.h"
#include "dungeon/dungeon_helper.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "guide/boss_train_helper.h"
#include "guide/boss_train_vo.h"
#include "net/net_proxy.h"
#include "net/proto/records_generated.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/prefs/prefs.h"
#include "platform/scene/scene.h"
#include "platform/ui/button.h"
#include "platform/ui/touch_point.h"
#include "platform/window/window.h"
#include "services/trial.h"
#include "tests/play/bad_line.h"
#include "ui/ui.h"
#include "ui/ui_dialog.h"
#include "ui/ui_difficulty_select.h"
#include "ui/ui_main_func.h"
#include "units/player.h"

namespace Tessar {

using platform::Vector2;
using Input = platform::window::Event;

namespace {

// Seconds without any way to do something. The longest cutscene is shorter.
constexpr float LongestWait = 60;

std::optional<Vector2> PlaceOf(platform::Button& button) {
    return button.interactable ? platform::ui::TouchPoint(button.transform()) : std::nullopt;
}

// The hero can act: he is there and shown, listens to input, time runs and no mask covers the
// screen. This decides both whether he may meet somebody or be hit and whether the helpless time
// starts over.
bool IsFree() {
    auto hero = GameContext::hero;
    return hero && hero->gameObject()->activeInHierarchy() && hero->EnableInput() && platform::time::Scale() > 0 &&
           !UI::IsOpened(UI::UIMASK);
}

} // namespace

void RandomPlayer::Play(float seconds) {
    // Counts on from what was played before, so a second call adds its seconds; the first problem
    // ends the play.
    for (float end = played_ + seconds; played_ < end && problem_.empty();) {
        platform::Guarded("a player's deed", [this] { Act(); });
        float length = FrameLength();
        game_.engine().Frame(length);
        // The line moves after the engine, so it carries what the game has just sent, and what it
        // delivers is there for the next frame.
        if (line_ && line_->Frame()) Note("loses the line");
        played_ += length;
        Check(length);
    }
}

float RandomPlayer::FrameLength() {
    constexpr std::array lengths{0.001f, 0.008f, 0.1f, 0.25f};
    // One frame in ten, on average, gets an odd length between 1 ms and 250 ms.
    return Chance(0.1f) ? lengths[Below(lengths.size())] : 1 / 30.0f;
}

void RandomPlayer::Act() {
    // The rolls are independent, so one frame can bring several deeds. At 30 frames a second, a
    // chance of 0.2 makes about six key events a second.
    if (Chance(0.2f)) PressKeys();
    if (Chance(0.02f)) TapAnything();
    if (Chance(0.05f)) TapButton();
    // After 15 of the 60 seconds Travel() is withheld, as it could lift him out of a dead end that
    // Check() is meant to find.
    if (helpless_ > LongestWait / 4) { // he must get out of this by what the screen offers
        if (Chance(0.02f)) GoBack();
        return;
    }
    // At 30 frames a second he tries to leave about every 11 seconds, or nearly every second with
    // a haste of 10.
    if (Chance(0.003f * haste_)) Travel();
    if (Chance(0.005f)) MeetSomebody();
    if (Chance(0.005f)) Suffer();
}

void RandomPlayer::PressKeys() {
    constexpr std::array keys{26, 4, 22, 7, 13, 14, 12, 18, 8, 20, 44, 41}; // W A S D J K I O E Q, space and escape
    bool down = Chance(0.6f);
    platform::window::Post({.kind = down ? Input::Kind::KeyDown : Input::Kind::KeyUp, .key = keys[Below(keys.size())]});
}

void RandomPlayer::GoBack() {
    constexpr int Escape = 41;
    // Escape may still be held from PressKeys(), so it is released first to make the next press a
    // new one.
    for (auto kind : {Input::Kind::KeyUp, Input::Kind::KeyDown, Input::Kind::KeyUp})
        platform::window::Post({.kind = kind, .key = Escape});
}

Vector2 RandomPlayer::AnyPlace() {
    auto size = platform::window::Size();
    // Drawn in two declarators, as their order is fixed; among the arguments of one call it isn't,
    // and a seed could give different places.
    int x = Below(static_cast<int>(size.x)), y = Below(static_cast<int>(size.y));
    return Vector2(x, y);
}

void RandomPlayer::TapAnything() {
    Vector2 place = AnyPlace();
    constexpr std::array kinds{Input::Kind::PointerDown, Input::Kind::PointerMove, Input::Kind::PointerUp};
    // Downs, moves and ups come without any match, on pointers 0 to 2. TapButton() uses 4, so its
    // taps don't get mixed up with these.
    platform::window::Post({.kind = kinds[Below(kinds.size())], .pointer = Below(3), .position = place});
}

void RandomPlayer::TapButton() {
    std::vector<std::pair<std::string, Vector2>> buttons;
    for (auto& button : platform::scenes::FindComponents<platform::Button>())
        if (auto place = PlaceOf(*button)) buttons.emplace_back(button->gameObject()->name(), *place);
    if (buttons.empty()) buttons.emplace_back("the screen", AnyPlace()); // some hints want no more
    auto& [name, place] = buttons[Below(buttons.size())];
    Note("taps " + name);
    platform::window::Post({.kind = Input::Kind::PointerDown, .pointer = 4, .position = place});
    platform::window::Post({.kind = Input::Kind::PointerUp, .pointer = 4, .position = place});
}

void RandomPlayer::Travel() {
    if (!GameContext::hero) return; // the game is still beginning
    if (line_) return TravelOnline();
    if (UI::IsOpened(UI::START)) { // he has logged out, and back in again
        Note("logs in");
        UI::Dispose(UI::START);
        return TransitionHelper::ToHall();
    }
    switch (Below(9)) {
    // Note() comes first, so the story names the journey even if the step that follows throws.
    case 0: return Note("to the hall"), TransitionHelper::ToHall();
    case 1: return Note("home by drill"), TransitionHelper::ToHallByDrill();
    case 2: return Note("to a city"), TransitionHelper::ToNewCity(1 + Below(3));
    case 3: return Note("to the globe"), TransitionHelper::ToEarth();
    case 4: return Note("to a boss"), TransitionHelper::ToBossScene(std::array{7301, 7311, 7271, 7001}[Below(4)]);
    case 5: return Note("to the boss training"), TransitionHelper::ToBossTrain();
    case 6: return Note("to the tanks"), TransitionHelper::ToTankWar(1001);
    case 7:
        if (!OpenCity::CityAreaBlockManager::CurrentCity()) return;
        return Note("back to the city"), TransitionHelper::ToCity();
    default:
        auto run = DungeonHelper::CreateTraining({1 + Below(3), 1 + Below(3)}, Below(4), 0);
        if (run) Note("to a dungeon"), TransitionHelper::ToNewBattle(run);
    }
}

void RandomPlayer::TravelOnline() {
    if (!GameContext::NetClient->Connected() || UI::IsOpened(UI::START)) return;
    auto tell = [](Proto::SceneTypePo place) { SceneCtrl::Instance().TosChangeScene(place); };
    switch (Below(7)) {
    case 0: return Note("home by drill"), TransitionHelper::ToHallByDrill();
    case 1:
        Note("to a city"), tell(Proto::SceneTypePo::City), TransitionHelper::ToNewCity(1 + Below(3));
        if (GameContext::worldDifficulty > 0) return;
        GameContext::worldDifficulty = 1; // which opens the trials. The server learns it now, as he may never arrive
        return OpenCity::CityCtrl::Instance().TosUpdateCity();
    case 2: return Note("to a boss"), tell(Proto::SceneTypePo::Boss), TransitionHelper::ToBossScene(7301);
    case 3:
        // One step beyond what he has completed may be tried: a maximum of 2 allows 1 to 3.
        return Note("to the boss training"),
               BossTrainHelper::Begin(1 + Below(1 + GameContext::bossTrainData->maxCompleteDifficulty));
    case 4:
        if (!OpenCity::CityAreaBlockManager::CurrentCity()) return;
        return Note("back to the city"), tell(Proto::SceneTypePo::City), TransitionHelper::ToCity();
    case 5:
        if (Chance(0.5f)) platform::prefs::SetString("guest_device_id", ""); // he comes back as somebody else
        if (auto menu = UI::Open<UIMainFunc>()) {
            Note("switches the account");
            menu->SwitchAccount();
            UI::Panel<UIDialog>()->OnOK();
        }
        return;
    default:
        if (!IsFree()) return; // no door is open to him on his way, when the last entry isn't counted yet
        Trial::Stage.Enter([this] {
            if (auto levels = UI::Open<UIDifficultySelect>()) Note("to a dungeon"), levels->OnButtonEnterClick();
        });
    }
}

void RandomPlayer::MeetSomebody() {
    if (!GameContext::hero || !IsFree()) return;
    constexpr std::array ids{1001, 1002, 1003, 2005, 2011, 2021, 2031, 2041, 2061, 3005, 7001, 7301};
    int id = ids[Below(ids.size())];
    Note("meets " + std::to_string(id));
    auto place = GameContext::hero->transform()->position() + platform::Vector3(Below(9) - 4, 0, Below(9) - 4);
    EnemyManager::Instance().CreateEnemyById(id, place, nullptr, OpenCity::EnemyBorthType::Immediately);
}

void RandomPlayer::Suffer() {
    auto hero = GameContext::hero;
    if (!hero || !IsFree()) return;
    Note("is hit");
    Battle::Damage damage;
    damage.AddOne(Chance(0.5f) ? 100'000 : 10, Battle::DamageAttr::None);
    hero->TakeDamage(damage);
}

void RandomPlayer::Check(float seconds) {
    auto hero = GameContext::hero;
    if (hero) {
        auto place = hero->transform()->position();
        // One infinite or undefined coordinate makes the sum so, too; opposite infinities add up
        // to NaN, which isn't finite either.
        if (!std::isfinite(place.x + place.y + place.z)) problem_ = "the hero is nowhere\n";
    }
    bool onGlobe = platform::scenes::Current().name() == "earth";            // which is touched itself
    bool atLogin = UI::IsOpened(UI::START) && !UI::IsOpened(UI::NetWaiting); // he has left the game
    // A single frame with something to do resets the count.
    helpless_ = IsFree() || onGlobe || atLogin ? 0 : helpless_ + seconds;
    if (helpless_ < LongestWait) return;
    Note("gives up");
    problem_ = "there is no way out of the scene " + platform::scenes::Current().name() + ":";
    // Of these three only the first that applies is named, since the later tests need a hero to
    // ask.
    if (!hero) problem_ += " no hero;";
    else if (!hero->gameObject()->activeInHierarchy()) problem_ += " the hero is hidden;";
    else if (!hero->EnableInput()) problem_ += " the hero doesn't listen;";
    if (platform::time::Scale() == 0) problem_ += " time stands still;";
    if (UI::IsOpened(UI::UIMASK)) problem_ += " the mask is up;";
    auto size = platform::window::Size();
    if (auto front = platform::ui::HitTest({size.x / 2, size.y / 2})) {
        problem_ += " in front is";
        // Names the object at the middle of the screen and then its parents up to the root, which
        // tells where it belongs.
        for (platform::Ref<platform::Transform> part = front->transform(); part; part = part->parent())
            problem_ += " " + part->gameObject()->name();
    }
    problem_ += "\n";
}

void RandomPlayer::Note(std::string what) {
    constexpr size_t Told = 25;
    // The oldest deed makes room: the 26th pushes out the first.
    if (story_.size() == Told) story_.pop_front();
    story_.push_back(std::to_string(played_) + " " + platform::scenes::Current().name() + ": " + std::move(what));
}

std::string RandomPlayer::Story() const {
    std::string text;
    for (auto& deed : story_) text += deed + "\n";
    return text;
}

} // namespace Tessar
