#pragma once

#include <string>

#include "platform/scene/object.h"

namespace platform {
class Collider;
}

namespace Tessar {

class Room;
class UIHUD;

enum class NPCTipSource {
    None,   // says its own text
    Random, // says the next hint of the loading screen each time
};

// A robot that talks to the hero when he comes near.
class TechNPCTip : public platform::Tracked {
public:
    TechNPCTip(platform::Ref<Room> room, std::string tip, platform::Ref<platform::SceneObject> object, bool noticeSkill,
               float distance);

    platform::Ref<Room> room; // talks only while this is the current one; null: always
    std::string tipText;
    platform::Ref<platform::SceneObject> sceneObject;
    platform::Ref<UIHUD> uiHUD;
    int hudIndex = -1; // of its speech bubble, -1 for none
    bool noticeSkill;  // also points at the skill button
    NPCTipSource Source = NPCTipSource::None;

    void OnTriggerEnter(platform::Ref<platform::Collider> other);
    void OnTriggerStay(platform::Ref<platform::Collider> other);
    void OnTriggerExit(platform::Ref<platform::Collider> other);
    void HideTip();

private:
    bool TalksTo(platform::Ref<platform::Collider> other) const;
    void ShowTip();

    bool _inRoom; // it was made for one, which may be gone
};

} // namespace Tessar
