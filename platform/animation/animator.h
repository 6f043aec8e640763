#pragma once

#include <optional>

#include "platform/animation/controller.h"
#include "platform/animation/pose.h"

namespace platform {

// Plays the clips of a controller on its object and the children. When the object becomes inactive it forgets its
// parameters and states and begins anew the next time; calls in between have no effect.
// Layers count from 0.
class Animator : public Component {
public:
    AssetRef<AnimatorController> controller; // described field; code calls SetController
    float speed = 1;
    bool unscaled = false; // goes on while game time is held

    // Another one starts anew. The same one, or another override of it, goes on with its clips changed.
    void SetController(std::shared_ptr<const AnimatorController> controller);

    // Changes to the state at once, also when it is the present one. At a normalised time of 1 it stands at its end.
    void Play(std::string_view state, int layer = 0, float normalizedTime = 0);
    const std::string& CurrentState(int layer = 0); // empty when there is none
    bool IsInState(std::string_view state, int layer = 0) { return CurrentState(layer) == state; }
    bool InTransition(int layer = 0); // still passing over to the state that a transition led to
    // How far the present state has come: 1 at its end, in loops 1 more for each pass.
    float NormalizedTime(int layer = 0);

    // Parameters by name. One that the controller lacks takes no value and reads as 0.
    bool HasParameter(std::string_view name);
    void SetFloat(std::string_view name, float value);
    void SetInt(std::string_view name, int value) { SetFloat(name, static_cast<float>(value)); }
    void SetBool(std::string_view name, bool value) { SetFloat(name, value); }
    void SetTrigger(std::string_view name) { SetFloat(name, 1); }
    void ResetTrigger(std::string_view name) { SetFloat(name, 0); }
    float GetFloat(std::string_view name);
    int GetInt(std::string_view name) { return RoundToInt(GetFloat(name)); }
    bool GetBool(std::string_view name) { return GetFloat(name) != 0; }

    void OnAnimate() override;
    void OnDeactivate() override;
    FIELDS_OF(Animator, Component, controller, speed, unscaled)

private:
    struct Layer {
        int state = -1;
        uint32_t entries = 0; // how many states it has entered
        Playhead playhead;
        Pose::Layer pose;
        float blended = 0; // seconds since the state was entered
        bool byTransition = false;
    };

    const AnimatorController* Prepare(); // null while the object is inactive or there is no controller
    Layer* At(int layer);
    void Enter(size_t layer, int state, float normalizedTime, bool byTransition);
    const AnimatorTransition* FindTransition(size_t layer, std::optional<float>& wait) const;
    bool Fits(const AnimatorTransition& transition) const;
    bool IsTrigger(const AnimatorCondition& condition) const;
    bool Rests(size_t layer) const; // because of what the first layer does
    void Advance(size_t layer, double seconds);
    bool RunEvents(Layer& layer, double seconds);
    float Rate(const AnimatorState& state) const;

    std::shared_ptr<const AnimatorController> current_;
    const AnimatorController* graph_ = nullptr; // of the current one
    std::vector<float> parameters_;
    std::vector<Layer> layers_;
    std::unique_ptr<Pose> pose_;
    uint32_t restarts_ = 0; // how often all layers were replaced
    bool stale_ = true;     // the object doesn't stand as it should yet
};

// Plays a single clip, for things that know only one movement.
class Animation : public Component {
public:
    AssetRef<AnimationClip> clip;
    bool playAutomatically = true;

    void Play(); // from the start
    void Stop();
    bool IsPlaying() const { return playing_; }

    void OnEnable() override;
    void OnDeactivate() override { playing_ = false; }
    void OnAnimate() override;
    FIELDS_OF(Animation, Component, clip, playAutomatically)

private:
    Playhead playhead_;
    std::unique_ptr<Pose> pose_;
    uint32_t plays_ = 0;
    bool playing_ = false;
};

} // namespace platform
