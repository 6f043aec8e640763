#pragma once

#include "platform/scene/object.h"

namespace Tessar {

class Room;

enum class DecorateType { Breakable, Unbreakable };
ENUM_NAMES(DecorateType, Breakable, Unbreakable)

// A prop that attacks can break, or at least shake. Who attacks takes the damage from `curHp`, and breaks the prop when
// nothing is left.
class Decorate : public platform::Component {
public:
    std::string id;              // of its configuration
    DecorateType type = {};
    bool init = false;           // it is set up: nothing may hit it before
    float curHp = 1;
    platform::Ref<Room> owner;   // null in the open city

    bool IsInCurrentRoom() const;
    void Hit(int force);                   // an unbreakable one shakes
    virtual void BreakDecorate(int force);

    FIELDS_OF(Decorate, platform::Component, id, type)
};

} // namespace Tessar
