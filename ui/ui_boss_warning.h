#pragma once

#include "foundation/ui_behaviour.h"

namespace Tessar {

// Announces a boss, with a siren and then his music. Whoever opened it closes it.
class UIBossWarning : public UIBehaviour {
public:
    using UIBehaviour::Open;
    void Open() override;
    void Close() override;
    float GetAnimStateTime(); // how often the banner has run through
    FIELDS_OF(UIBossWarning, UIBehaviour)

private:
    platform::RoutineId _music = {}; // that comes after the siren
};

} // namespace Tessar
