#pragma once

#include <memory>
#include <vector>

#include "city/city_vo.h"
#include "platform/scene/object.h"

namespace platform {
class Animator;
class Collider;
class FracturedObject;
class MeshRenderer;
class ParticleSystem;
} // namespace platform

namespace Tessar {

class Room;
struct DecorateConfig;

enum class DecorateType { Breakable, Unbreakable };
ENUM_NAMES(DecorateType, Breakable, Unbreakable)

// A prop that attacks can break, or at least shake. Who attacks takes the damage from `curHp`, and breaks the prop when
// nothing is left.
class Decorate : public platform::Component {
public:
    std::string id; // of its configuration; with "0" nothing ever hits it
    DecorateType type = {};
    bool init = false; // it is set up: nothing may hit it before
    float curHp = 1;
    platform::Ref<Room> owner; // null in the open city
    // Where the city has placed it, null elsewhere. Nothing reads these yet.
    std::shared_ptr<OpenCity::AreaBlockVo> AreaBlock;
    OpenCity::Pt Pt;

    bool IsInCurrentRoom() const;
    void Hit(int force);                   // an unbreakable one shakes
    virtual void BreakDecorate(int force); // once
    void BreakDecorate(platform::Vector3 /*breakPos*/) { BreakDecorate(0); }

    // Bursts a prepared object; its pieces lie still after that time.
    platform::Routine Fractured(platform::Ref<platform::FracturedObject> fracturedObj, platform::Vector3 position,
                                float force, float stopTime);

    void OnStart() override;
    FIELDS_OF(Decorate, platform::Component, id, type)

protected:
    bool Broken() const { return _broken; }
    platform::Ref<platform::SceneObject> _bombEffect; // hidden until it breaks; or null

private:
    void SetUpBreakable();
    void ShowBomb();
    void CalcDrop(platform::Vector3 position);
    void DropInTraining(platform::Vector3 position);
    void DropInCity(platform::Vector3 position);
    platform::Routine HideAndDestroy(platform::Ref<platform::Animator> anim); // once the pieces have come to rest
    platform::Routine HideObj();

    std::shared_ptr<const DecorateConfig> _cfg;
    platform::Ref<platform::Collider> _collier;
    std::vector<platform::Ref<platform::MeshRenderer>> _meshRenderers;
    platform::Ref<platform::SceneObject> _breakObj;                       // its pieces, hidden until it breaks; or null
    platform::Ref<platform::Animator> _animator;                          // of an unbreakable one
    std::vector<platform::Ref<platform::ParticleSystem>> particleSystems; // of an unbreakable one
    bool _broken = false;
};

// A prop with a small character on it, which falls when the prop breaks.
class DocorateScifi : public Decorate {
public:
    int actorId = 0; // 0 for any
    platform::Ref<platform::Transform> actorPoint;
    platform::Ref<platform::SceneObject> actor;

    void OnStart() override;
    using Decorate::BreakDecorate;
    void BreakDecorate(int force) override;
    FIELDS_OF(DocorateScifi, Decorate, actorId)
};

} // namespace Tessar
