#pragma once

#include "platform/window/window.h"

namespace platform {

// Everything between the start and the quit of one game. Tests make as many as they like, one after the other.
class Engine {
public:
    explicit Engine(const window::Options& options = {}); // without a display unless the options say so
    ~Engine();                                            // ends all scenes; nothing is left behind

    // One frame of the given length. The whole frame runs without window, graphics or sound device.
    void Frame(float seconds);

    // Frames as real time passes, until the window is closed or Quit is called. A frame covers 0.25 s at most.
    void Run();

    // Ends Run after the current frame.
    static void Quit();
    static bool Quitting(); // by Quit or by closing the window
};

} // namespace platform
