#pragma once

#include "platform/scene/component.h"

namespace platform {
class Text;
}

namespace Tessar {

// Shows on another panel what the main screen says about the player's money.
class Purse : public platform::Component {
public:
    platform::Ref<platform::Text> gold, diamond, tzCoin, yzCoin;

    void OnFrame() override;
    FIELDS_OF(Purse, platform::Component, gold, diamond, tzCoin, yzCoin)
};

} // namespace Tessar
