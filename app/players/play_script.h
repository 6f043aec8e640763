#pragma once
// A player who follows a script, for pictures and trials. Each line names a frame and what he does in it, or how many
// frames later, as "+30". Lines are read when they are due, so that one can also play from a pipe, answer by answer.
//
//     30 down W                keys by their names: "W", "Space", "Left Shift"
//     60 up W
//     70 click UIMain/PackBtn  a widget by its path, or a place in pixels from the lower left corner
//     75 press 640 360         and the same in parts
//     80 move 700 360
//     85 release 700 360
//     86 type ann              letters, into the field that was clicked
//     +1 walk -4 12.5          he runs there by his keys, around what stands in the way, for 20 s at the most
//     +1 fight 20              he fights whoever is near for so many seconds, or until all are gone
//     +1 play 60               he goes on by himself for so many seconds, or until he dies or comes elsewhere: he
//                              fights, enters what the map shows, follows hints
//     +1 tell                  prints where he stands, who is near, the keys on the screen, and what it costs to draw
//     87 room 3                he stands in that room of the dungeon's layer
//     88 weapon 42011          he holds nothing but that one
//     88 win                   the enemies there die
//     89 stand 0 -2 AreaBlock_0/SafeHouse    he stands two units south of that object
//     90 picture pack.png      what is shown after that frame
//     120 end

#include <functional>
#include <istream>
#include <string>

#include "app/players/human_player.h"

namespace Tessar {

class PlayScript {
public:
    explicit PlayScript(std::istream& lines) : lines_(lines) {}

    // Plays to the end; `frame` runs one frame of the game. False when a line couldn't be understood or done: the log
    // has it.
    bool Play(const std::function<void()>& frame);

private:
    bool Do(const std::string& word, const std::string& rest);
    void Frame();
    bool Walk(platform::Vector2 to);
    void Fight(float seconds);
    void PlayOn(float seconds);

    std::istream& lines_;
    std::function<void()> frame_;
    int now_ = 0; // frames since the beginning
    HumanPlayer player_{[this] { Frame(); }};
};

} // namespace Tessar
