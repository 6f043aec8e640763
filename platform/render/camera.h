#pragma once

#include "platform/scene/component.h"

namespace platform {

struct Ray {
    Vector3 origin;
    Vector3 direction; // length 1
};

// Looks along its forward axis and shows what it sees. Screen points are pixels from the lower left corner.
struct Camera : Component {
    bool main = true;       // may show the game itself; others show what lies on special layers, say
    float fieldOfView = 30; // vertical, degrees
    float nearDistance = 0.3f, farDistance = 300;
    Color clearColor{0.07f, 0.09f, 0.14f, 1};
    bool keepsPicture = false; // draws over what cameras of less depth show, instead of clearing it
    int cullingMask = -1;      // one bit for each layer that it sees
    int depth = 0;             // cameras draw in this order
    Rect area{0, 0, 1, 1};     // of the screen, in parts of its size

    // The first active one that is a main camera; null when there is none.
    static Ref<Camera> Main();

    Matrix4 View() const;
    Matrix4 Projection() const;
    Rect ScreenArea() const; // pixels

    // x and y are pixels; z is how far the point lies ahead of the camera, negative behind it.
    Vector3 WorldToScreen(Vector3 world) const;
    Vector3 ScreenToWorld(Vector3 screen) const;
    // As above, but x and y run from 0 to 1 over what the camera shows.
    Vector3 WorldToViewport(Vector3 world) const;
    Vector3 ViewportToWorld(Vector3 viewport) const;
    Ray ScreenRay(Vector2 screen) const; // for what lies under a pointer

    void OnEnable() override;
    void OnDisable() override;

    FIELDS_OF(Camera, Component, main, fieldOfView, nearDistance, farDistance, clearColor, keepsPicture, cullingMask,
              depth)
};

// All active ones, in order of depth.
const std::vector<Camera*>& ActiveCameras();

} // namespace platform
