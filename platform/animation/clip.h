#pragma once
// Animation clips: how an object and its children move for a few seconds. A file reads like this:
//
//     {
//         "loop": true,
//         "ease": "InOutSine",                                  // of all keys that don't say another
//         "parts": [
//             {"path": "ArmLeft", "rotation": [[0, [-30, 0, 0]], [0.3, [30, 0, 0]], [0.6, [-30, 0, 0]]]},
//             {"path": "Flash", "active": [[0, false], [0.2, true], [0.3, false]]}
//         ],
//         "events": [{"time": 0.2, "call": "AnimationTrigger"}] // a method that some component lists with METHODS
//     }

#include "platform/animation/curve.h"
#include "platform/assets/asset.h"

namespace platform {

struct ClipEvent {
    float time = 0;   // seconds from the start of the pass
    std::string call; // called on all components of the animated object that have a method of this name
    FIELDS(ClipEvent, time, call)
};

// Any number among the described fields of a part's components, or a property of its own material such as "_Cutoff".
struct ClipField {
    std::string name;
    Curve value;
    FIELDS(ClipField, name, value)
};

struct ClipPart {
    std::string path;     // of the child, or the name of any one below; empty for the animated object itself
    VectorCurve position; // local; on a canvas the anchored one
    VectorCurve offset;   // the same, from where it stands without the clip: fits figures of all sizes
    VectorCurve rotation; // local, Euler angles in degrees
    VectorCurve scale;
    SwitchCurve active;
    ColorCurve color; // the field of that name
    std::vector<ClipField> fields;
    FIELDS(ClipPart, path, position, offset, rotation, scale, active, color, fields)
};

struct AnimationClip : Asset {
    std::string name;  // the file's, without ending, unless set
    float length = 0;  // seconds; up to the last key or event unless set
    bool loop = false; // else it holds its end
    Ease ease = Ease::Linear;
    AssetRef<AnimationClip> over; // moves like that one where it has no part of its own
    std::vector<ClipPart> parts;
    std::vector<ClipEvent> events; // in order of time

    void OnRead(ReadContext& context) override;
    FIELDS_OF(AnimationClip, Asset, name, length, loop, ease, over, parts, events)
};

// A place in a clip that moves on with time and meets the clip's events, each once in each pass.
class Playhead {
public:
    Playhead() = default;
    // A start in the middle leaves out the events up to there, those at that very time, too.
    explicit Playhead(std::shared_ptr<const AnimationClip> clip, float normalizedTime = 0);

    const std::shared_ptr<const AnimationClip>& clip() const { return clip_; }
    float Length() const { return clip_ ? clip_->length : 0; }
    float Seconds() const;        // within the pass
    float NormalizedTime() const; // 1 for each pass of a loop; others stay at 1
    bool Over() const;            // never for a loop

    // Goes on by this time. Stops at the next event and returns it, with the time that is left in `seconds`. Null when
    // there is none; what is then left in `seconds` lies beyond the end.
    const ClipEvent* Advance(double& seconds);

private:
    bool Loops() const;
    std::shared_ptr<const AnimationClip> clip_;
    int passes_ = 0;  // completed ones
    double time_ = 0; // within the pass
    size_t nextEvent_ = 0;
};

// Calls a method on all components of the object that list it with METHODS.
void CallMethods(SceneObject& object, const std::string& method);

} // namespace platform
