#pragma once

#include <string>

#include "foundation/game_const.h"
#include "platform/core/delegate.h"

namespace Tessar {

enum class TrialKind { Stage, Boss };

// What keeps a player out of a trial.
enum class TrialBar { None, Locked, UsedUp };

// A kind of play that opens with the first city that is won, and may be entered some times a day. Every door to it asks
// here, and the server asks BarAt once more.
struct Trial {
    static const Trial Stage, Boss;

    TrialKind kind;
    const char* name;
    int entriesId; // row of the table General with the entries for each day; then come the price of more, and how often
                   // that may be paid

    static constexpr TrialBar BarAt(int worldDifficulty, int used, int entries) {
        return worldDifficulty <= 0 ? TrialBar::Locked : used >= entries ? TrialBar::UsedUp : TrialBar::None;
    }

    int Entries() const; // for each day
    int Used() const;    // of them, today
    TrialBar Bar() const;

    // Goes on with `enter` if he may. Else it tells him why not, in the door's own words if it has any, and sells more.
    void Enter(platform::Action enter, const std::string& locked = "", const std::string& usedUp = "") const;
    void Refresh() const;   // asks the server how many entries are used: a new day may have begun
    static void TurnBack(); // the server has refused the one that he is on his way to, and tells him why
};

inline constexpr Trial Trial::Stage{TrialKind::Stage, "关卡试炼", GeneralKeyConst::Training_ChalCount_Id};
inline constexpr Trial Trial::Boss{TrialKind::Boss, "首领试炼", GeneralKeyConst::BossTrain_ChalCount_Id};

} // namespace Tessar
