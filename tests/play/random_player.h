#pragma once
// Plays without any sense: walks, fires, rolls, taps whatever can be tapped, dies, leaves for elsewhere at odd moments,
// on a machine whose frames are long and short by turns, and on a bad line, if he is given one. The same seed plays the
// same game.

#include <deque>
#include <random>
#include <string>
#include <vector>

#include "app/run.h"
#include "platform/core/math.h"

namespace Tessar {

class BadLine;

class RandomPlayer {
public:
    RandomPlayer(GameRun& game, unsigned seed, BadLine* line = nullptr)
        : game_(game), line_(line), random_(seed), haste_(Chance(0.3f) ? 10 : 1) {}

    void Play(float seconds);

    // What he did last, to find out what a problem comes from.
    std::string Story() const;
    // What no game may ever show him; empty when all is well.
    const std::string& Problem() const { return problem_; }

private:
    int Below(int end) { return std::uniform_int_distribution(0, end - 1)(random_); }
    bool Chance(float part) { return std::uniform_real_distribution(0.0f, 1.0f)(random_) < part; }
    float FrameLength();

    platform::Vector2 AnyPlace(); // on the screen
    void Act();
    void PressKeys();
    void GoBack();
    void TapAnything();
    void TapButton();
    void Travel();
    void TravelOnline(); // as panels and portals do, which tell the server
    void MeetSomebody();
    void Suffer();
    void Check(float seconds);
    void Note(std::string what);

    GameRun& game_;
    BadLine* line_; // to the server; null: he plays alone
    std::mt19937 random_;
    float haste_; // how much more often than others he leaves for elsewhere, also while he is on his way
    std::deque<std::string> story_; // his last deeds
    std::string problem_;
    float played_ = 0;   // seconds
    float helpless_ = 0; // seconds since he could last do something
};

} // namespace Tessar
