#pragma once

namespace Tessar {

// Every way from one scene to another. Each leaves the present one in order, loads the next, and says what happens there.
struct TransitionHelper {
    static void ToHall();
    static void ToStart(); // the login

    static void ClearAll(); // what the play world has put into the scene being left
};

} // namespace Tessar
