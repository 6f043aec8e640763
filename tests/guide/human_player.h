#pragma once
// Plays the tutorial as a person does: by keys and by touching what is on the screen. He fights whoever comes, follows every
// hint, walks on to whatever waits for him, and comes back when he has died.

#include <functional>
#include <string>
#include <vector>

#include "app/hands.h"
#include "app/run.h"
#include "platform/core/math.h"

namespace Tessar {

class HumanPlayer {
public:
    bool skips = false;    // every cutscene, as soon as he can
    bool careless = false; // closes every window at once, without having done what it is for
    bool online = false;   // leaves the server time to answer
    int deaths = 0;

    explicit HumanPlayer(GameRun& game) : game_(game) {}

    void Frame(); // looks, acts, and one frame passes
    bool PlayUntil(const std::function<bool()>& done, float minutes); // false when they are over before
    void LetGo() { hands_.Hold({}); }

private:
    bool Touches(); // answers what lies over the game
    void TouchHint();
    void UsePack();
    void Fight(platform::Vector3 enemy);
    void WalkTo(platform::Vector3 place);
    platform::Vector3 Around(platform::Vector3 way);

    bool Tap(const std::string& path);    // false when there is nothing to tap
    void TapAt(platform::Vector2 place);
    void Drag(const std::string& from, const std::string& to);
    void Step();

    GameRun& game_;
    Hands hands_;
    int frames_ = 0;
    bool packUsed_ = false;               // since it was opened
    platform::Vector3 before_{0};         // where he stood a moment ago
    int side_ = 1;                        // on which he goes around things
};

} // namespace Tessar
