#pragma once

#include "platform/scene/object.h"

namespace Tessar {

enum class CrateType { WEAPON, SUPPLY, DRUG, SpecifyDrop, CHALLENGE };
ENUM_NAMES(CrateType, WEAPON, SUPPLY, DRUG, SpecifyDrop, CHALLENGE)

// A crate that opens when the hero comes close, and spills its reward. There is nothing in it yet.
class Crate : public platform::Component {
public:
    Tessar::CrateType crateType = {};
    int DropId = 0; // the row that says what is in it, for the kinds that need one

    void Init() {}
    void ResetCrate(Tessar::CrateType type) { crateType = type; } // shut again, with something else in it

    FIELDS_OF(Crate, platform::Component)
};

} // namespace Tessar
