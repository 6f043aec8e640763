#pragma once

#include <gtest/gtest.h>

#include "platform/scene/scene.h"
#include "platform/ui/canvas.h"
#include "platform/ui/input_field.h"
#include "platform/ui/touch_point.h"
#include "platform/window/window.h"
#include "tests/support/world.h"

// Uses the interface as a player does, by touching what is there to be seen. Widgets are named by their path, "UIPack"
// or "UIPack/CloseBtn". The test fails when there is no such widget on the screen or when something else covers it.
// Each action takes as many frames as a quick player needs.
class Touch {
public:
    explicit Touch(World& world) : world_(world) {}

    void Tap(std::string_view path, int finger = 1) {
        Press(path, finger);
        Release(finger);
    }

    void Press(std::string_view path, int finger = 1) { PressAt(CenterOf(path), finger); }
    void PressAt(platform::Vector2 pixels, int finger = 1) { Send(Kind::PointerDown, pixels, finger); }

    void Move(platform::Vector2 pixels, int finger = 1) { Send(Kind::PointerMove, at_[finger] + pixels, finger); }
    void MoveTo(std::string_view path, int finger = 1) {
        auto goal = CenterOf(path, false);
        for (int steps = 4; steps > 0; --steps) Move((goal - at_[finger]) / static_cast<float>(steps), finger);
    }

    void Release(int finger = 1) { Send(Kind::PointerUp, at_[finger], finger); }

    void Drag(std::string_view from, std::string_view to, int finger = 1) {
        Press(from, finger);
        MoveTo(to, finger);
        Release(finger);
    }

    // Replaces what stands in an input field.
    void Type(std::string_view path, std::string text) {
        auto object = platform::scenes::FindActive(path);
        auto field = object ? object->GetComponent<platform::InputField>() : nullptr;
        if (!field) {
            ADD_FAILURE() << "no input field " << path;
            return;
        }
        field->text.clear();
        Tap(path);
        platform::window::Post({.kind = Kind::Text, .text = std::move(text)});
        world_.Frame();
    }

    void Key(int key) {
        platform::window::Post({.kind = Kind::KeyDown, .key = key});
        world_.Frame();
        platform::window::Post({.kind = Kind::KeyUp, .key = key});
        world_.Frame();
    }

    platform::Vector2 CenterOf(std::string_view path, bool mustBeOnTop = true) {
        auto object = platform::scenes::FindActive(path);
        auto center = platform::ui::MiddleOf(object ? object->transform() : nullptr);
        if (!center) {
            ADD_FAILURE() << "nothing on the screen is called " << path;
            return {};
        }
        auto hit = platform::ui::HitTest(*center);
        if (mustBeOnTop && !(hit && hit->transform()->IsChildOf(object->transform())))
            ADD_FAILURE() << path
                          << " can't be touched: " << (hit ? hit->name() + " is in front" : "it takes no pointer");
        return *center;
    }

private:
    using Kind = platform::window::Event::Kind;
    void Send(Kind kind, platform::Vector2 pixels, int finger) {
        at_[finger] = pixels;
        platform::window::Post({.kind = kind, .pointer = finger, .position = pixels});
        world_.Frame();
    }

    World& world_;
    std::map<int, platform::Vector2> at_;
};
