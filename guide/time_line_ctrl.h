#pragma once

#include <string>

#include "app/holds.h"
#include "platform/scene/object.h"

namespace platform {
class Director;
}

namespace Tessar {

// One cutscene that stands in the scene. Its director sits on the child "TimeLine", with the actors below it.
class TimeLineCtrl {
public:
    TimeLineCtrl(int id, platform::Ref<platform::SceneObject> instance); // throws when it has no director

    int Id; // the number in the template's name
    platform::Ref<platform::SceneObject> sceneObject;
    platform::Ref<platform::Transform> transform;
    platform::Ref<platform::Director> Director;
    std::string cameraTrackOutput;  // name of the track that moves the game's camera, or empty
    Hold Controls{Holds::controls}; // while it shows others than the hero, who stands there, too
    bool HasCalledScript = false;   // by a clip, in this play: a skip mustn't do it again

    void PlayTimeLine(); // from the beginning
    void PauseTimeLine();
    void ResumeTimeLine(); // and the game, when the pause has stopped it
    void StopTimeLine();
    void UpdateTimeLine(); // once a frame

private:
    void SetTimeLineCamera();

    static constexpr float _updateInterval = 0.02f;           // seconds of game time that a step waits for
    static constexpr float _timeLineForwardInterval = 0.033f; // seconds that it then moves on, at least
    float _updateTimer = 0;                                   // game time since the last step
};

} // namespace Tessar
