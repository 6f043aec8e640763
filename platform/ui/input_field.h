#pragma once

#include "platform/ui/pointer_event.h"
#include "platform/ui/text.h"

namespace platform {

// A line to type into. Typed keys go to the field with the focus and don't reach the game, but for Enter, which ends the
// typing. Tab leads to the next field. Put an Image on the same
// object, before it, for the look of the field.
class InputField : public Graphic, public PointerDownHandler {
public:
    std::string text;    // what the player typed; letters as UTF-8
    std::string hint;    // shown faintly while the field is empty
    bool hidden = false; // shows dots in place of the letters; who comes back to it begins anew
    bool interactable = true;
    int limit = 0; // letters; 0 is any number
    float fontSize = 24;
    float padding = 12; // units at both ends

    void Focus();
    bool HasFocus() const;

    void OnPointerDown(const PointerEvent& event) override;
    void OnDisable() override;
    void Draw(Painter& painter) const override;
    FIELDS_OF(InputField, Graphic, text, hint, hidden, interactable, limit, fontSize, padding)

private:
    friend struct Typing;
    TextLayout Layout(const std::string& shown) const;
    std::string Shown() const;
    float Scroll(const TextLayout& layout) const; // how far the letters are moved to the left, so that the caret shows
    size_t caret_ = 0;                            // letters before it
    bool replaces_ = false;                       // the next letter takes the place of the text
};

} // namespace platform
