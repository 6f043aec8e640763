#pragma once

#include <string>

#include "platform/scene/object.h"

namespace Tessar {

class Room;

enum class NPCTipSource {
    None,   // says its own text
    Random, // says the next hint of the loading screen each time
};

// A robot that talks to the hero when he comes near. It has no bubble to talk with yet.
class TechNPCTip : public platform::Tracked {
public:
    TechNPCTip(platform::Ref<Room> room, std::string tip, platform::Ref<platform::SceneObject> object, bool noticeSkill,
               float distance)
        : room(room), tipText(std::move(tip)), sceneObject(object), noticeSkill(noticeSkill), distance(distance) {}

    platform::Ref<Room> room;                        // talks only while this is the current one; null: always
    std::string tipText;
    platform::Ref<platform::SceneObject> sceneObject;
    bool noticeSkill;                                // also points at the skill button
    float distance;                                  // how near
    NPCTipSource Source = NPCTipSource::None;

    void HideTip() {}
};

} // namespace Tessar
