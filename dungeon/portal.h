#pragma once

#include "platform/core/delegate.h"
#include "platform/scene/object.h"

namespace Tessar {

// The portal in which layers begin and end.
struct Portal {
    static constexpr const char* Path = "Prefabs/scenes/Interactive/Portal.prefab";

    static void HideNextLevel(platform::Ref<platform::SceneObject> portal); // it leads nowhere further down
    static void SetAction(platform::Ref<platform::SceneObject> portal, platform::Action action); // for who stands in it
    static void BackToCity(); // the dungeon below it is won
};

} // namespace Tessar
