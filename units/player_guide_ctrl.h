#pragma once

#include "platform/scene/object.h"

namespace Tessar {

class Player;

// The arrow under the hero that points at the way out of a room.
class PlayerGuideCtrl {
public:
    explicit PlayerGuideCtrl(platform::Ref<Player> owner) : _owner(owner) {}
    void ShowGuideArrow(bool show);
    void DoUpdate(); // once per frame

private:
    platform::Ref<Player> _owner;
    platform::Ref<platform::SceneObject> _arrow; // null until it is first shown
};

} // namespace Tessar
