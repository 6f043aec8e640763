#pragma once

#include <string>
#include <vector>

#include "foundation/ui_behaviour.h"
#include "platform/ui/sprite_atlas.h"

namespace platform {
class Image;
class Text;
} // namespace platform

namespace Tessar {

// The opening story, told once: three pictures that drift by while their text is typed. Then the game goes on.
class UIOP : public UIBehaviour {
public:
    platform::Ref<platform::Image> _storyBgImg;
    platform::Ref<platform::Text> _storyText;
    std::vector<platform::SpriteRef> _storyBgs; // one for each step
    float _charInterval = 0.05f;                // seconds between two letters

    using UIBehaviour::Open;
    void Open() override;
    void PlayStoryStep(int index);
    void Skip(); // to its end
    void OnFrame() override;
    FIELDS_OF(UIOP, UIBehaviour, _storyBgImg, _storyText, _storyBgs, _charInterval)
    METHODS(UIOP, Skip)

private:
    void GetAction(int index); // what follows a step
    void Type();
    void CoverScreen();

    std::string _story; // of this step
    size_t _typed = 0;  // bytes of it that are to be read
    float _charTimer = 0;
};

} // namespace Tessar
