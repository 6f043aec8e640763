#pragma once

#include <string>
#include <vector>

#include "platform/scene/object.h"

namespace Tessar {

class UIHUD;

// People who talk in turn, each as long as the silence after him. The player hears whom he sees, and in a dungeon only
// those in the hero's room.
class NpcTip : public platform::Component {
public:
    struct RoleText {
        platform::Ref<platform::SceneObject> role; // who speaks
        std::string tip;                           // and what he says
        FIELDS(RoleText, role, tip)
    };
    std::vector<RoleText> roleTexts;
    float interval = 2; // seconds
    int hudIndex = -1;  // of the speech bubble, -1 for none

    void OnCreate() override;
    void OnFrame() override;
    void OnDisable() override;
    FIELDS_OF(NpcTip, platform::Component, roleTexts, interval)

private:
    bool IsSeen(const platform::Transform& speaker) const;
    void Hide();

    platform::Ref<UIHUD> uiHUD;
    int _selectIndex = -1; // who spoke last
    float _timer = 0;      // seconds since the last change
    bool _show = false;
};

} // namespace Tessar
