#pragma once

namespace platform {

// Everything between the start and the quit of one game. Tests make as many as they like, one after the other.
class Engine {
public:
    Engine();
    ~Engine(); // ends all scenes; nothing is left behind

    // One frame of the given length. The whole frame runs without window, graphics or sound device.
    void Frame(float seconds);
};

} // namespace platform
