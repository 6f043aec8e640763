/*
 * Puts the labels of keys into words that name buttons, and writes a component's text anew when
 * play passes between keyboard and touch. Update compares the current kind of play with the one it
 * wrote last, so most frames end there.
 */
#include "ui/key_text.h"

#include <map>

#include "platform/input/keys.h"
#include "platform/scene/object.h"
#include "platform/ui/text.h"

namespace Tessar {

namespace {

std::string LabelOf(const std::string& button) {
    static const std::map<std::string, std::string> Names = {
        {"Space", "空格"}, {"Return", "回车"}, {"Escape", "Esc"}, {"Backspace", "退格"}};
    auto label = platform::input::KeyOf(button);
    auto name = Names.find(label);
    return name == Names.end() ? label : name->second;
}

} // namespace

std::string KeyText::Choose(std::string touched, const std::string& keyed) {
    if (!platform::input::KeyboardPlays()) return touched;
    std::string text = keyed;
    // If KeyOf gives "J" for Attack, "Press {Attack}" becomes "Press J". The search goes on behind
    // the label, so a brace inside a label isn't read as another name.
    for (size_t open = 0; (open = text.find('{', open)) != text.npos;) {
        auto close = text.find('}', open);
        auto label = close == text.npos ? "" : LabelOf(text.substr(open + 1, close - open - 1));
        if (label.empty()) return touched;
        text.replace(open, close + 1 - open, label);
        open += label.size();
    }
    return text;
}

void KeyText::Update() {
    bool forKeys = platform::input::KeyboardPlays();
    if (_written && forKeys == _forKeys) return;
    _written = true;
    _forKeys = forKeys;
    // An empty first text hides the plate where no keyboard plays.
    words->text = Choose("", text);
    plate->SetActive(!words->text.empty());
}

} // namespace Tessar

RECORD(Tessar::KeyText)
