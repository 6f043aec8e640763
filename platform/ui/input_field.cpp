/*
 * Lets the player type into one line of text. ui::TakeKeyEvent receives the window's events and
 * hands those for the focused field to Typing, which edits its text and caret; Draw shows the
 * outcome. The focus, the input method's unfinished words and the state of the control key are
 * shared by all fields, so one field at most is typed into. The caret counts letters while the
 * text is stored as UTF-8 bytes, and ByteOf leads from one to the other.
 */
#include "platform/ui/input_field.h"

#include <SDL_scancode.h>
#include <algorithm>
#include <utility>

#include "platform/core/time.h"
#include "platform/scene/scene.h"
#include "platform/ui/painter.h"
#include "platform/ui/touch_point.h"
#include "platform/ui/ui.h"
#include "platform/window/window.h"

namespace platform {
namespace {

Ref<InputField> focused;
std::string composing; // what an input method shows at the caret
bool control = false;  // that key is held

// Where the letter with this number begins, counted from 0; past the end it is the text's length.
// In "é1" letter 1 begins at byte 2.
size_t ByteOf(std::string_view text, size_t letter) {
    auto rest = text;
    while (letter-- > 0 && !rest.empty()) TakeLetter(rest);
    return text.size() - rest.size();
}

void SetFocus(Ref<InputField> field) {
    // Without this, pressing the focused field again would drop the words still being composed.
    if (focused == field) return;
    focused = field;
    composing.clear();
    Rect area{};
    if (field)
        if (auto at = ui::LocalToScreen(field->rectTransform(),
                                        Vector2(field->rectTransform()->rect().x, field->rectTransform()->rect().y)))
            area = {at->x, at->y, field->rectTransform()->size().x, field->rectTransform()->size().y};
    window::SetTextInput(field != nullptr, area);
}

// The next one that could be clicked, in the order of the screen's objects; the first one after the last.
Ref<InputField> Following(const InputField& field) {
    auto fields = scenes::FindComponents<InputField>();
    // The field itself stays in the list even if it can't be clicked, as its place tells which one
    // follows.
    std::erase_if(fields, [&](auto& other) { return other.get() != &field && !ui::TouchPoint(other->transform()); });
    auto place = std::ranges::find(fields, &field, [](auto& other) { return other.get(); });
    if (fields.empty() || place == fields.end()) return nullptr;
    return ++place == fields.end() ? fields.front() : *place;
}

} // namespace

// ---- changing the text

struct Typing {
    InputField& field;

    // Nobody can mend dots: what he types first takes their place.
    void ReplaceHidden() {
        if (!std::exchange(field.replaces_, false)) return;
        field.text.clear();
        field.caret_ = 0;
    }

    void Insert(std::string_view typed) {
        // Comes before the letters are counted, else hidden text about to vanish would use up the
        // limit.
        ReplaceHidden();
        std::string clean;
        size_t letters = CountLetters(field.text);
        while (!typed.empty()) {
            auto before = typed;
            char32_t letter = TakeLetter(typed);
            if (letter < ' ' || letter == 0x7f || letter == 0xfffd) continue; // one line, and nothing broken
            // With a limit of 5 and 3 letters present, pasting "abcd" adds "ab".
            if (field.limit > 0 && letters >= static_cast<size_t>(field.limit)) break;
            // Copies the bytes that TakeLetter has just taken off the front.
            clean += before.substr(0, before.size() - typed.size());
            ++letters;
        }
        field.text.insert(ByteOf(field.text, field.caret_), clean);
        field.caret_ += CountLetters(clean);
    }

    void Erase(size_t letter) {
        size_t from = ByteOf(field.text, letter), to = ByteOf(field.text, letter + 1);
        // Both are the same at the end of the text, where no letter is left to erase.
        if (from == to) return;
        field.text.erase(from, to - from);
        field.caret_ = letter;
    }

    // The keys that do something in a line of text. Letters arrive as text.
    void Press(int key) {
        size_t length = CountLetters(field.text);
        // `text` is public and may have become shorter since the last key.
        field.caret_ = std::min(field.caret_, length);
        switch (key) {
        case SDL_SCANCODE_BACKSPACE:
            // Clears hidden text as a whole; the caret is then 0 and nothing more is erased.
            ReplaceHidden();
            if (field.caret_ > 0) Erase(field.caret_ - 1);
            break;
        case SDL_SCANCODE_DELETE: Erase(field.caret_); break;
        // Subtracts 1 only above 0, as the unsigned caret would wrap around.
        case SDL_SCANCODE_LEFT: field.caret_ -= field.caret_ > 0; break;
        case SDL_SCANCODE_RIGHT: field.caret_ += field.caret_ < length; break;
        case SDL_SCANCODE_HOME: field.caret_ = 0; break;
        case SDL_SCANCODE_END: field.caret_ = length; break;
        case SDL_SCANCODE_V:
            if (control) Insert(window::ClipboardText());
            break;
        case SDL_SCANCODE_TAB:
            if (auto next = Following(field)) next->Focus();
            break;
        case SDL_SCANCODE_ESCAPE:
        case SDL_SCANCODE_RETURN:
        case SDL_SCANCODE_KP_ENTER: SetFocus(nullptr); break;
        default: break;
        }
    }
};

void InputField::Focus() {
    if (!interactable || !ui::StateOf(transform()).interactable) return;
    caret_ = CountLetters(text);
    // Only when the focus is gained: a second press on the field mustn't make the next letter wipe
    // what was just typed.
    if (!HasFocus()) replaces_ = hidden;
    SetFocus(this);
}

bool InputField::HasFocus() const { return focused == this; }

void InputField::OnDisable() {
    if (HasFocus()) SetFocus(nullptr);
}

void InputField::OnPointerDown(const PointerEvent& event) {
    Focus();
    auto at = ui::ScreenToLocal(rectTransform(), event.position);
    // Focus() refuses a field that isn't interactable, and its caret then stays where it was.
    if (!HasFocus() || !at) return;
    auto layout = Layout(Shown());
    float x = at->x - rectTransform()->rect().x - padding + Scroll(layout);
    // Counts the letters whose middle lies left of the press: with two letters 10 wide, a press at
    // 14 passes the middle at 5 but not the one at 15, so the caret is 1.
    caret_ = static_cast<size_t>(
        std::ranges::count_if(layout.letters, [&](auto& letter) { return letter.foot.x + letter.advance / 2 < x; }));
}

// ---- showing it

std::string InputField::Shown() const {
    auto shown = text;
    // Only in the copy: composed words enter `text` when they arrive as a Text event.
    if (HasFocus()) shown.insert(ByteOf(text, caret_), composing);
    if (!hidden) return shown;
    std::string dots;
    for (size_t i = CountLetters(shown); i > 0; --i) dots += "•";
    return dots;
}

TextLayout InputField::Layout(const std::string& shown) const {
    return TextLayout(shown, {.size = fontSize, .marks = false, .wrap = false}, 0);
}

namespace {
float CaretX(const TextLayout& layout, size_t letters) {
    // The caret may still count the letters of a longer text that has since been replaced.
    letters = std::min(letters, layout.letters.size());
    return letters == 0 ? 0 : layout.letters[letters - 1].foot.x + layout.letters[letters - 1].advance;
}
} // namespace

float InputField::Scroll(const TextLayout& layout) const {
    float room = rectTransform()->size().x - 2 * padding;
    // A caret at 330 in a room of 300 moves the letters by 30. Without the focus the line shows
    // its beginning.
    return HasFocus() ? std::max(CaretX(layout, caret_ + CountLetters(composing)) - room, 0.0f) : 0;
}

void InputField::Draw(Painter& painter) const {
    auto shown = Shown();
    auto layout = Layout(shown);
    Rect inner = painter.area;
    inner.x += padding;
    inner.width -= 2 * padding;
    // Two units wider at each end, so that the caret, 2 wide around its place, isn't cut off
    // there.
    painter.ClipTo({inner.x - 2, inner.y, inner.width + 4, inner.height});
    float scroll = Scroll(layout);
    if (shown.empty()) {
        constexpr float Faint = 0.45f;
        DrawLetters(painter, Layout(hint), inner, TextAnchor::MiddleLeft, {color.r, color.g, color.b, color.a * Faint});
    } else {
        DrawLetters(painter, layout, {inner.x - scroll, inner.y, inner.width, inner.height}, TextAnchor::MiddleLeft,
                    color);
    }
    bool blink = std::fmod(time::Real(), 1.0f) < 0.6f;
    if (!HasFocus() || !blink) return;
    float x = inner.x - scroll + CaretX(layout, caret_ + CountLetters(composing)), height = fontSize * 1.2f;
    painter.Quad({x - 1, inner.y + (inner.height - height) / 2, 2, height}, color);
}

} // namespace platform

namespace platform::ui {

bool TakeKeyEvent(const window::Event& event) {
    using Kind = window::Event::Kind;
    if (event.kind == Kind::PointerDown) { // a press elsewhere ends the typing; one on a field has just begun it
        auto over = HitTest(event.position);
        if (focused && !(over && over->transform()->IsChildOf(focused->transform()))) SetFocus(nullptr);
        return false;
    }
    // Followed even without a focus, so that a control key pressed before the field was clicked
    // counts for pasting.
    bool isKey = event.kind == Kind::KeyDown || event.kind == Kind::KeyUp;
    if (isKey && (event.key == SDL_SCANCODE_LCTRL || event.key == SDL_SCANCODE_RCTRL))
        control = event.kind == Kind::KeyDown;
    if (!focused) return false;
    Typing typing{*focused};
    if (event.kind == Kind::Text) {
        composing.clear();
        typing.Insert(event.text);
    } else if (event.kind == Kind::Composing) {
        composing = event.text;
    } else if (event.kind == Kind::KeyDown && composing.empty()) { // else the input method uses the key
        // May move or end the focus, so `focused` can be another field or none afterwards; the
        // answer below rests on the key alone.
        typing.Press(event.key);
        bool isDone = event.key == SDL_SCANCODE_RETURN || event.key == SDL_SCANCODE_KP_ENTER;
        return !isDone; // what was typed for may now happen
    }
    return event.kind == Kind::KeyDown;
}

void ResetFocus() {
    focused = nullptr;
    composing.clear();
    control = false;
}

} // namespace platform::ui

RECORD(platform::InputField)
