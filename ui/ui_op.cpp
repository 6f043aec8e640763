/*
 * Plays the story as a chain of steps and then starts the game. PlayStoryStep sets up picture and
 * text and hands the movement to a tween sequence, whose last call leads through GetAction to the
 * next step or to Skip. The typing runs beside it in OnFrame, with its own timer, so neither waits
 * for the other. Skip is also the way out for a player who has seen enough.
 */
#include "ui/ui_op.h"

#include <algorithm>
#include <array>

#include "app/audio_manager.h"
#include "app/game.h"
#include "app/game_context.h"
#include "foundation/game_const.h"
#include "foundation/ticks.h"
#include "platform/core/time.h"
#include "platform/prefs/prefs.h"
#include "platform/tween/tween.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text.h"
#include "ui/ui.h"

namespace Tessar {
namespace {

struct StoryStep {
    platform::Vector2 from, to; // of the picture
    // The text has to be typed within about this time, as it fades afterwards. At the default 0.05
    // seconds a letter, 8 seconds are enough for 160 letters.
    float seconds;              // for its way
    const char* text;
};

const std::array Story{
    StoryStep{{0, 0},
              {0, -880},
              8,
              "    由于人工智能的飞速发展。在未来，科技速\n度已经远远超越摩尔定律。人类的衣食住行基\n"
              "本被AI主宰，机器包办了一切。在机器及生化\n技术在几何级的科技发展速度下，人类制定了\n机器法则。"},
    StoryStep{{-320, 0},
              {320, -360},
              6,
              "第一定律：机器人不得伤害人类个体\n第二定律：机器人必须服从人给予它的命令\n"
              "第三定律：在不违反一、二定律情况下，尽可\n能保护自己的生存"},
    StoryStep{{320, -360},
              {-320, 0},
              10,
              "    作为造物主的人类与他的创造物签订了一份不\n平等条约，而这理性的三定律成为了人类奴役机器\n"
              "的控制砝码。同时人类也给予了机器自由的意志。\n终于有一天AI发动了为彻底解放自由意志的战争，\n"
              "推翻机器法则。而人类这时候也被迫拿起武器与自\n己的创作物进行主权争夺的战争。"},
};

} // namespace

void UIOP::Open() {
    constexpr int Music = 1015;
    UIBehaviour::Open();
    AudioManager::Instance().PlayBGM(Music);
    PlayStoryStep(0);
}

void UIOP::PlayStoryStep(int index) {
    constexpr float FadeIn = 2, FadeOut = 2, TextFadeOut = 1.5f;
    auto& step = Story.at(index);
    // Ends a sequence that may still run, so that its last call cannot start a further step on top
    // of this one.
    platform::tween::KillAll();
    if (index < static_cast<int>(_storyBgs.size())) _storyBgImg->sprite = _storyBgs[index];
    _storyBgImg->SetNativeSize();
    _storyBgImg->color = {1, 1, 1, 0};
    platform::Ref<platform::RectTransform> place = _storyBgImg->transform()->rect();
    place->SetAnchoredPosition(step.from);

    _story = step.text;
    _typed = 0;
    _charTimer = 0;
    _storyText->text.clear();
    // The step before has faded the text to nothing, so it needs its full colour again.
    _storyText->color = {1, 1, 1, 1};

    platform::Ref<UIOP> self = this;
    platform::tween::Sequence()
        .Append(platform::tween::Fade(_storyBgImg, 1, FadeIn))
        .Join(platform::tween::MoveAnchored(place, step.to, step.seconds))
        .Append(platform::tween::Fade(_storyBgImg, 0, FadeOut))
        .Join(platform::tween::Fade(_storyText, 0, TextFadeOut))
        .Call([self, index] { self->GetAction(index); });
}

void UIOP::GetAction(int index) {
    // With three steps, 0 and 1 lead on to the next; after 2 the story is over.
    if (index + 1 < static_cast<int>(Story.size())) PlayStoryStep(index + 1);
    else Skip();
}

void UIOP::Skip() {
    // Comes first, or a sequence still under way could start another step after the panel has
    // closed.
    platform::tween::KillAll();
    UI::Close(UI::UIOP);
    platform::prefs::SetInt(GamePlayerPrefs::SHOWOP, 1);
    GameContext::game->StartInit();
}

// On their way pictures cover just their stage, so that has to cover the screen.
void UIOP::CoverScreen() {
    auto stage = _storyBgImg->transform()->parent();
    // The larger ratio wins: a screen of 1600 x 720 over a stage of 1280 x 720 gives 1.25 and 1,
    // and a scale of 1.25 leaves no gap at the sides.
    auto covers = transform()->rect()->size() / stage->rect()->size();
    stage->SetLocalScale(platform::Vector3(std::max(covers.x, covers.y)));
}

void UIOP::OnFrame() {
    CoverScreen();
    if (_typed >= _story.size()) return;
    _charTimer += platform::time::Delta();
    // A long frame may owe several letters. The second condition stops at the end of the text,
    // even if more are due.
    for (int letters = TakeTicks(_charTimer, _charInterval); letters > 0 && _typed < _story.size(); --letters) Type();
}

void UIOP::Type() {
    constexpr int Click = 60103;
    if (_story[_typed] == '\n') ++_typed; // comes with the first letter of its line
    // In UTF-8 the bytes after the first of a letter have the form 10xxxxxx, which the mask tests.
    // 由 is E7 94 B1, so _typed moves on by three and the text is not cut inside a letter.
    do ++_typed;
    while (_typed < _story.size() && (_story[_typed] & 0xC0) == 0x80); // a letter may be several bytes
    _storyText->text = _story.substr(0, _typed);
    AudioManager::Instance().PlaySE(Click, false);
}

} // namespace Tessar

RECORD(Tessar::UIOP)
