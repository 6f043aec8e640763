#pragma once

#include <string>

#include "platform/scene/component.h"

namespace Tessar {

class UIHUD;

// A character of the story who says something while the hero is near. So far the story has none.
class TimeLineNPC : public platform::Component {
public:
    int m_SpeakIndex = -1; // of the speech bubble; -1 for none
    std::string m_SpeakText;

    static platform::Ref<TimeLineNPC> AttanchSceneObject(platform::Ref<platform::SceneObject> object);
    void InitSpeakInfo(float speakRange, std::string speakText);

    void OnTriggerEnter(platform::Ref<platform::Collider> other) override;
    void OnTriggerStay(platform::Ref<platform::Collider> other) override;
    void OnTriggerExit(platform::Ref<platform::Collider> other) override;
    FIELDS_OF(TimeLineNPC, platform::Component)
};

} // namespace Tessar
