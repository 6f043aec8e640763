#pragma once
// Scripted moments such as cutscenes: clips on tracks along one line of time, which a Director plays. In a template:
//
//     "Director": {"tracks": [
//         {"object": "Leader", "clips": [
//             {"class": "MoveClip", "length": 2, "position": [[0, [0, 0, 0]], [2, [0, 0, 5]]]},
//             {"class": "StateClip", "start": 2, "state": "Greet"}
//         ]},
//         {"name": "CameraTrack", "clips": [
//             {"class": "CameraShot", "length": 5, "position": [0, 3, -6], "lookAt": [0, 1, 0]}
//         ]}
//     ]}
//
// clips.h has the general kinds of clips. A kind of one's own derives from SequenceClip and makes a behaviour.

#include <memory>

#include "platform/assets/asset.h"

namespace platform {

class Director;
class SceneObject;

// What one clip does during one play. Made anew for each.
struct ClipBehaviour {
    virtual ~ClipBehaviour() = default;
    // Time has reached the clip; or the sequence goes on after a pause, within the clip.
    virtual void OnStart() {}
    virtual void OnFrame(float /*seconds*/) {} // since the clip's start; at each evaluation within it, and at its end
    virtual void OnEnd() {}                    // time has left the clip, or the sequence was stopped within it

    Ref<Director> director;
    Ref<SceneObject> object; // what the track moves; null when it is bound to nothing
};

struct SequenceClip : Asset {
    float start = 0;  // seconds
    float length = 0; // seconds; one without length only starts
    virtual std::shared_ptr<ClipBehaviour> CreateBehaviour() const { return std::make_shared<ClipBehaviour>(); }
    FIELDS_OF(SequenceClip, Asset, start, length)
};

struct SequenceTrack {
    std::string name;   // for code that binds something to the track
    std::string object; // path of what it moves, below the director's object; empty: what code binds
    std::vector<AssetRef<SequenceClip>> clips;
    FIELDS(SequenceTrack, name, object, clips)
};

} // namespace platform
