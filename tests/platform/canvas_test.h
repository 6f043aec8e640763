/*
 * Builds a UI canvas from JSON for a test: Show writes the children into a prefab in the test's
 * world, instantiates it and runs one frame. Get then reaches components by path below that
 * canvas, so Show has to come first.
 */
#pragma once

#include <gmock/gmock.h>

#include "platform/assets/template.h"
#include "tests/support/touch.h"

namespace platform {

// A canvas with the children that a test writes down.
struct CanvasTest : testing::Test {
    World world;
    Touch touch{world};
    Ref<SceneObject> canvas;

    void Show(const std::string& children) {
        // The counter gives each call its own path, Test1 and then Test2, so no earlier prefab is
        // overwritten.
        auto path = "Assets/Res/Test" + std::to_string(++shown_) + ".prefab";
        world.Write(path, R"({"name": "Canvas", "Canvas": {}, "children": [)" + children + "]}");
        canvas = assets::Load<Template>(path)->Instantiate();
        world.Frame();
    }
    template <class T> Ref<T> Get(std::string_view path) {
        return canvas->transform()->Find(path)->gameObject()->GetComponent<T>();
    }

private:
    int shown_ = 0;
};

} // namespace platform
