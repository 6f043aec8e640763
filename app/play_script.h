#pragma once
// A player who follows a script, for pictures and trials. Each line names a frame and what he does in it:
//
//     30 down W                keys by their names: "W", "Space", "Left Shift"
//     60 up W
//     70 click UIMain/PackBtn  a widget by its path, or a place in pixels from the lower left corner
//     75 press 640 360         and the same in parts
//     80 move 700 360
//     85 release 700 360
//     86 type ann              letters, into the field that was clicked
//     87 room 3                he stands in that room of the dungeon's layer
//     88 win                   the enemies there die
//     90 picture pack.png      what is shown after that frame
//     120 end

#include <functional>
#include <string>
#include <vector>

namespace Tessar {

class PlayScript {
public:
    // Throws std::invalid_argument, naming the line, when one can't be understood.
    explicit PlayScript(const std::string& text);

    // Plays the whole script; `frame` runs one frame of the game. False when a picture couldn't be written or a widget
    // wasn't there: the log has the line.
    bool Play(const std::function<void()>& frame);

private:
    struct Step {
        int frame;
        std::string word, rest;
    };
    bool Do(const Step& step, const std::function<void()>& frame);
    std::vector<Step> steps_;
};

} // namespace Tessar
