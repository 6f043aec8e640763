#pragma once
// Which clips an animator plays, and when it goes from one to the next:
//
//     {
//         "parameters": {"Speed": 0, "IsDead": false, "Hurt": "trigger"},
//         "layers": [{
//             "states": [                                                    // the first one is played at the start
//                 {"name": "Idle", "clip": "Animations/Human/Idle.anim", "blend": 0.1},
//                 {"name": "Run", "clip": "Animations/Human/Run.anim", "blend": 0.1, "speedParameter": "RunRate"},
//                 {"name": "Hurt", "clip": "Animations/Human/Hurt.anim"}
//             ],
//             "transitions": [                                               // the first one that fits is taken
//                 {"from": "Idle", "to": "Run", "when": ["Speed > 0.1"]},
//                 {"from": "Run", "to": "Idle", "when": ["Speed <= 0.1"]},
//                 {"to": "Hurt", "when": ["Hurt", "!IsDead"]},               // from every state
//                 {"from": "Hurt", "to": "Idle", "exitTime": 1}              // when the clip is over
//             ]
//         }]
//     }

#include "platform/animation/clip.h"

namespace platform {

struct AnimatorState {
    std::string name;
    AssetRef<AnimationClip> clip; // none: nothing moves
    float speed = 1;
    std::string speedParameter; // multiplies the speed
    float blend = 0;            // seconds in which the object passes over from the pose before
    FIELDS(AnimatorState, name, clip, speed, speedParameter, blend)
};

// "Speed > 0.1" (also <, >=, <=, ==, !=), "IsDead", "!IsDead". A trigger is used up by the transition that it opens.
struct AnimatorCondition {
    enum Test : uint8_t { Less, LessEqual, Equal, NotEqual, GreaterEqual, Greater };
    std::string parameter;
    Test test = NotEqual;
    float value = 0;
    int index = -1; // of the parameter
    static const FieldType& GetFieldType();
};

struct AnimatorTransition {
    std::string from; // empty: every state. Into its own state that leads only with a trigger, which restarts it
    std::string to;
    std::vector<AnimatorCondition> when; // all of them
    float exitTime = 0;                  // normalised time that the state must have reached
    int fromIndex = -1, toIndex = -1;
    FIELDS(AnimatorTransition, from, to, when, exitTime)
};

// Later layers lie over earlier ones where their clips move something.
struct AnimatorLayer {
    std::vector<AnimatorState> states;
    std::vector<AnimatorTransition> transitions;
    std::vector<std::string> during; // stays in its first state unless the first layer is in one of these; empty: all
    FIELDS(AnimatorLayer, states, transitions, during)
    int Find(std::string_view state) const; // -1 when there is none
};

struct AnimatorParameter {
    std::string name;
    float value = 0; // at the start; 1 is true
    bool trigger = false;
};

// By name, in the order of the file.
struct AnimatorParameters {
    std::vector<AnimatorParameter> list;
    int Find(std::string_view name) const; // -1 when there is none
    static const FieldType& GetFieldType();
};

struct ClipOverride {
    std::string name; // of the clip that is replaced
    AssetRef<AnimationClip> clip;
    FIELDS(ClipOverride, name, clip)
};

struct AnimatorController : Asset {
    AnimatorParameters parameters;
    std::vector<AnimatorLayer> layers;
    std::vector<ClipOverride> clips; // in place of those of the states: for controllers that build on another one

    // One that goes by the layers and parameters of `original`, but may replace its clips at any time.
    static std::shared_ptr<AnimatorController> MakeOverride(std::shared_ptr<const AnimatorController> original);
    // Replaces a clip by its name; none gives the original back. Animators that use this controller show it
    // when they next enter a state with that clip, or at once when the controller is set again.
    void SetClip(std::string_view name, std::shared_ptr<const AnimationClip> clip);

    const AnimatorController& Graph() const; // where layers and parameters are described
    std::shared_ptr<const AnimationClip> ClipOf(const AnimatorState& state) const;
    std::vector<std::shared_ptr<const AnimationClip>> AllClips() const; // of all states, each once

    void OnRead(ReadContext& context) override;
    FIELDS_OF(AnimatorController, Asset, parameters, layers, clips)

private:
    std::shared_ptr<const AnimationClip> Replace(std::shared_ptr<const AnimationClip> clip,
                                                 std::string_view name) const;
    std::shared_ptr<const AnimatorController> original_;
};

} // namespace platform
