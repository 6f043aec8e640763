#pragma once
// Stands on which the hero's other characters wait to be played.

#include <vector>

#include "platform/scene/object.h"

namespace platform {
class Animator;
}

namespace Tessar {

class UIHUD;
class UIMain;

// Some of it has no caller yet.
class SelectPlayerModel : public platform::Component {
public:
    int playerIndex = -1; // number of the character

    virtual void SetIndex(int index) { playerIndex = index; }
    virtual void OnNearPlayer() {}    // in each frame that the hero is near
    virtual void OnFarawayPlayer() {} // once, when he has left or the stand goes
    virtual void ResetSelectState() {}

    void OnFrame() override;
    void OnDisable() override;
    FIELDS_OF(SelectPlayerModel, platform::Component, playerIndex)

protected:
    platform::Ref<UIMain> uiMain(); // null until there is one
    platform::Ref<UIHUD> uiHud();

    float _checkRange = 1.5f; // how near
    bool _hasChecked = false; // looks no longer

private:
    platform::Ref<UIMain> _uiMain;
    platform::Ref<UIHUD> _uiHud;
    bool _overDistance = true;
};

// Lets the player change to this character. The old one then stands where the hero was.
class SpacePlayerModel : public SelectPlayerModel {
public:
    void OnNearPlayer() override;
    void OnFarawayPlayer() override;
    void SelectPerson();
    void OnStart() override;
    FIELDS_OF(SpacePlayerModel, SelectPlayerModel)
};

// Opens when the hero comes near; the character steps out of it.
class SelectPlayerSolider : public SelectPlayerModel {
public:
    std::vector<platform::Ref<platform::SceneObject>> _soliderMeshes;
    platform::Ref<platform::SceneObject> _selectSoliderObj; // the one that steps out, a SpacePlayerModel

    void SetIndex(int index) override;
    void OnStart() override;
    void OnNearPlayer() override;
    void SoliderOut(); // told by the animation
    FIELDS_OF(SelectPlayerSolider, SelectPlayerModel, _soliderMeshes, _selectSoliderObj)
    METHODS(SelectPlayerSolider, SoliderOut)

private:
    platform::Ref<platform::Animator> _animator;
};

} // namespace Tessar
