#pragma once

namespace Tessar {

// What a player without an account has stays on this machine, in the records that a server would keep.
struct OfflineGame {
    static void Store();  // with the next flush of the preferences; only when the configuration says so (keepGame)
    static bool OfferGuide(); // who is new is asked whether he wants the tutorial; false for all others
    static bool Resume(); // brings him to the hall with all that he had; false when there is nothing to go on with
};

} // namespace Tessar
