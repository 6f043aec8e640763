#pragma once

#include <string>

#include "platform/scene/component.h"

namespace platform {
class Text;
}

namespace Tessar {

// Words that name keys, "{Attack}" for that of the button Attack. They are seen only where a keyboard plays.
class KeyText : public platform::Component {
public:
    std::string text;
    platform::Ref<platform::Text> words;
    platform::Ref<platform::SceneObject> plate; // what is seen of them, below this object

    // The second text, or the first one where no keyboard plays or a key has no name.
    static std::string Choose(std::string touched, const std::string& keyed);

    void OnEnable() override { Update(); }
    void OnFrame() override { Update(); }
    FIELDS_OF(KeyText, platform::Component, text, words, plate)

private:
    void Update();

    bool _forKeys = false, _written = false; // as it was written last
};

} // namespace Tessar
