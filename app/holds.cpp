/*
 * Ties each kind of hold to what it stops.
 */
#include "app/holds.h"

#include "app/game_context.h"
#include "platform/core/time.h"
#include "ui/ui.h"
#include "units/player.h"

namespace Tessar {

// With two holds, time runs again only after both have ended.
constinit Held Holds::time([] { platform::time::SetScale(time.Any() ? 0 : 1); });

constinit Held Holds::controls([] {
    if (GameContext::hero) GameContext::hero->HeedControls();
});

constinit Held Holds::panels(&UI::HeedHolds);

} // namespace Tessar
