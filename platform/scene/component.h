#pragma once

#include <cstdint>

#include "platform/core/fields.h"
#include "platform/scene/routine.h"

namespace platform {

class Collider;
class SceneObject;
class Transform;
struct Collision;

// Which callbacks a class has. Only those are ever called, so that thousands of plain components cost nothing.
struct Callbacks {
    enum : uint32_t {
        Start = 1,
        Frame = 2,
        LateFrame = 4,
        PhysicsStep = 8,
        Contacts = 16,
        Animate = 32,
        Canvas = 64
    }; // no callback: the user interface looks after this class
};

// A part of a scene object. Classes list their described fields with FIELDS_OF(MyPart, Component, ...), and are
// made by SceneObject::AddComponent or out of a template. The callbacks are public; override those you need.
class Component : public Described {
public:
    Ref<SceneObject> gameObject() const;
    Ref<Transform> transform() const;

    // The component's own switch. While off it gets no OnFrame, OnAnimate, OnLateFrame and OnPhysicsStep, but
    // its contacts, and its routines go on.
    bool Enabled() const { return enabled; }
    void SetEnabled(bool on);
    bool ActiveAndEnabled() const;                                        // and its object is active, too
    bool Has(uint32_t callbacks) const { return callbacks_ & callbacks; } // any of these, see Callbacks

    virtual void OnCreate() {} // once, as soon as its object is active for the first time
    virtual void OnEnable() {}
    virtual void OnStart() {} // once, before the first frame or physics step in which it runs
    virtual void OnPhysicsStep() {}
    virtual void OnFrame() {}
    virtual void OnAnimate() {}    // after routines and tweens: for what moves by itself, such as animators
    virtual void OnLateFrame() {}  // after routines, tweens and animators
    virtual void OnDisable() {}    // switched off, its object became inactive, or it is being destroyed
    virtual void OnDeactivate() {} // its object became inactive, whatever the component's own switch
    virtual void OnDestroy() {}    // only after OnCreate

    // Contacts of the colliders on the same object; see platform/physics.
    virtual void OnTriggerEnter(Ref<Collider>) {}
    virtual void OnTriggerStay(Ref<Collider>) {}
    virtual void OnTriggerExit(Ref<Collider>) {}
    virtual void OnCollisionEnter(const Collision&) {}
    virtual void OnCollisionStay(const Collision&) {}
    virtual void OnCollisionExit(const Collision&) {}

    // Runs the routine up to its first wait. It ends with this component or when the object becomes inactive.
    RoutineId StartRoutine(Routine routine);
    void StopRoutine(RoutineId id);
    void StopAllRoutines();

    template <class T> static constexpr uint32_t CallbacksOf();

    bool enabled = true; // described field; code calls SetEnabled
    FIELDS(Component, enabled)

private:
    friend class SceneObject;
    friend class Transform;
    friend struct FrameLists;
    friend struct Routines;
    Ref<SceneObject> object_;
    bool created_ = false, running_ = false, started_ = false, waitsForStart_ = false;
    uint32_t callbacks_ = 0; // of its class
    int routines_ = 0;       // running ones
};

template <class T> constexpr uint32_t Component::CallbacksOf() {
    auto own = [](auto inherited, auto method) { return !std::is_same_v<decltype(inherited), decltype(method)>; };
    uint32_t callbacks = 0;
    if (own(&Component::OnStart, &T::OnStart)) callbacks |= Callbacks::Start;
    if (own(&Component::OnFrame, &T::OnFrame)) callbacks |= Callbacks::Frame;
    if (own(&Component::OnLateFrame, &T::OnLateFrame)) callbacks |= Callbacks::LateFrame;
    if (own(&Component::OnAnimate, &T::OnAnimate)) callbacks |= Callbacks::Animate;
    if (own(&Component::OnPhysicsStep, &T::OnPhysicsStep)) callbacks |= Callbacks::PhysicsStep;
    if (own(&Component::OnTriggerEnter, &T::OnTriggerEnter) || own(&Component::OnTriggerStay, &T::OnTriggerStay) ||
        own(&Component::OnTriggerExit, &T::OnTriggerExit) || own(&Component::OnCollisionEnter, &T::OnCollisionEnter) ||
        own(&Component::OnCollisionStay, &T::OnCollisionStay) || own(&Component::OnCollisionExit, &T::OnCollisionExit))
        callbacks |= Callbacks::Contacts;
    if constexpr (requires { T::InCanvas; }) callbacks |= Callbacks::Canvas;
    return callbacks;
}

} // namespace platform
