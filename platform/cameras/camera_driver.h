#pragma once

#include "platform/scene/component.h"

namespace platform {

struct VirtualCamera;

// Stands beside the Camera that is to show the live virtual camera, and glides from one to the next.
class CameraDriver : public Component {
public:
    float blendTime = 2; // seconds of scaled game time that a change takes; 0 cuts

    Ref<VirtualCamera> Live() const { return live_; } // null when there is none: the camera then stays as it is

    // Ends a glide that is under way: from now on the live camera's picture is shown, with what it follows in the middle.
    void Cut();

    static Ref<CameraDriver> Main(); // the main camera's; null when it has none

    void OnEnable() override;
    void OnDisable() override;

    FIELDS_OF(CameraDriver, Component, blendTime)

private:
    friend void UpdateCameras();
    struct View {
        Vector3 position{0};
        Quaternion rotation;
        float fieldOfView = 30;
    };
    static VirtualCamera* Best();
    static View ViewOf(const VirtualCamera& camera);
    void Update();
    void Show(const View& view);

    Ref<VirtualCamera> live_;
    View shown_, from_;                   // the picture now, without noise; and where the running change began
    float blended_ = 0, blendLength_ = 0; // seconds
    bool started_ = false;                // it has shown something
};

// For the engine: once a frame, when everything that cameras follow has moved.
void UpdateCameras();

} // namespace platform
