/*
 * Turns a text with marks into placed letters and lines. The constructor goes through the text
 * once: Marks takes off the marks and knows the look that holds, TakeLetter decodes the rest, and
 * each letter gets its x at once. Its y has to wait until the line ends, because the largest
 * letter decides how deep the line stands. A balanced text whose last line is short is then laid
 * out again at narrower widths, by the same constructor.
 */
#include "platform/ui/text_layout.h"

#include <algorithm>
#include <charconv>
#include <optional>

#include "platform/assets/palette.h"
#include "platform/ui/font.h"

namespace platform {

char32_t TakeLetter(std::string_view& text) {
    constexpr char32_t Broken = 0xfffd;
    auto first = static_cast<unsigned char>(text[0]);
    // The first byte tells the length. 0 marks bytes that can't begin a letter, 0x80 to 0xc1;
    // those from 0xf8 on come out as 3 here and are refused below.
    size_t length = first < 0x80 ? 1 : first >= 0xf0 && first < 0xf8 ? 4 : first >= 0xe0 ? 3 : first >= 0xc2 ? 2 : 0;
    if (length == 0 || first >= 0xf8 || length > text.size()) {
        text.remove_prefix(1);
        return Broken;
    }
    // Keeps the bits of the first byte that belong to the letter; each further byte adds six. E4
    // B8 AD gives 4, then 0x138, then 0x4E2D.
    char32_t letter = length == 1 ? first : first & (0xff >> (length + 1));
    for (size_t i = 1; i < length; ++i) {
        auto next = static_cast<unsigned char>(text[i]);
        if ((next & 0xc0) != 0x80) {
            // Takes off the first byte only, so that the one that didn't fit is read again and may
            // begin a good letter.
            text.remove_prefix(1);
            return Broken;
        }
        letter = letter << 6 | (next & 0x3f);
    }
    text.remove_prefix(length);
    return letter <= 0x10ffff ? letter : Broken;
}

// Knows nothing of marks: their letters and line breaks count as well.
size_t CountLetters(std::string_view text) {
    size_t count = 0;
    while (!text.empty()) TakeLetter(text), ++count;
    return count;
}

namespace {

// ---- marks

struct Look {
    Color color{0, 0, 0, -1};
    float size;
    bool bold;
};

// By its name or its parts.
std::optional<Color> FindColor(std::string_view text) {
    static constexpr std::pair<std::string_view, std::string_view> Names[] = {
        {"white", "#ffffff"},  {"black", "#000000"},  {"red", "#ff4040"},    {"green", "#40e060"}, {"blue", "#4090ff"},
        {"yellow", "#ffe040"}, {"orange", "#ffa030"}, {"purple", "#c060ff"}, {"grey", "#9098a0"},
    };
    // These names come first, so a palette colour of the same name isn't reached.
    for (auto& [name, parts] : Names)
        if (text == name) return ReadColor(parts);
    return palette::Find(text);
}

// The looks that hold at a place of the text, the latest last.
class Marks {
public:
    // The text's own look lies at the bottom and is never closed, so there is one at any time.
    explicit Marks(const TextStyle& style) : looks_{{"", {.size = style.size, .bold = style.bold}}} {}
    const Look& Now() const { return looks_.back().second; }

    // Takes a mark off the text when it begins with one; anything else stays as it is written.
    bool Take(std::string_view& text) {
        auto end = text.find('>');
        if (text[0] != '<' || end == text.npos) return false;
        auto mark = text.substr(1, end - 1);
        // A mark that can't be opened or closed stays in the text, and its "<" is then laid out
        // like any other letter.
        if (!(mark.starts_with('/') ? Close(mark.substr(1)) : Open(mark))) return false;
        text.remove_prefix(end + 1);
        return true;
    }

private:
    bool Open(std::string_view mark) {
        auto equals = mark.find('=');
        auto name = mark.substr(0, equals);
        auto value = equals == mark.npos ? std::string_view() : mark.substr(equals + 1);
        if (value.size() > 1 && value.front() == '"' && value.back() == '"') value = value.substr(1, value.size() - 2);
        // Starts from the look that holds, so marks add up: a size within bold letters stays bold.
        auto look = Now();
        if (name == "b" && value.empty()) {
            look.bold = true;
        } else if (name == "color") {
            auto color = FindColor(value);
            if (!color) return false;
            look.color = *color;
        } else if (name == "size") {
            int size = 0;
            auto read = std::from_chars(value.data(), value.data() + value.size(), size);
            // Sizes go from 1 to 500. Reading stops at the first sign that isn't a digit, so
            // "30px" counts as 30.
            if (read.ec != std::errc() || size <= 0 || size > 500) return false;
            look.size = static_cast<float>(size);
        } else {
            return false;
        }
        // The name points into the text, which therefore has to outlive the Marks.
        looks_.emplace_back(name, look);
        return true;
    }
    bool Close(std::string_view name) {
        // Marks close in reverse order only: in "<b><size=30>x</b>" the "</b>" stays written,
        // since the size is still open.
        if (looks_.size() < 2 || looks_.back().first != name) return false;
        looks_.pop_back();
        return true;
    }
    std::vector<std::pair<std::string_view, Look>> looks_;
};

// ---- lines

bool IsWide(char32_t c) { return c >= 0x2e80 && c < 0xffe0; } // Chinese letters and signs
bool Contains(std::u32string_view set, char32_t c) { return set.find(c) != set.npos; }

// Chinese may break between any two letters, but no line starts with a closing sign or ends with an opening one.
bool MayBreakBetween(char32_t before, char32_t after) {
    // The break comes after the last of several blanks, so they stay with the line they end.
    if (before == ' ') return after != ' ';
    if (Contains(U"，。、！？；：）》」』】〉…—,.!?;:)%", after) || after == ' ') return false;
    if (Contains(U"（《「『【〈(", before)) return false;
    return IsWide(before) || IsWide(after);
}

} // namespace

TextLayout::TextLayout(std::string_view text, const TextStyle& style, float width) {
    constexpr float Tolerance = 0.01f; // eight letters of 25 fit into 200
    Marks marks(style);
    auto whole = text;
    float limit = style.wrap && width > 0 ? width + Tolerance : 1e9f;

    size_t first = 0, breakAt = 0; // of the line being filled: its first letter, and where it may end
    float x = 0, top = 0;
    // Closes the line with the letters from `first` up to `end`; those from `end` on already
    // belong to the next one.
    auto endLine = [&](size_t end) {
        float largest = 0;
        for (size_t i = first; i < end; ++i) largest = std::max(largest, letters[i].size);
        // An empty line has no letters to measure and takes its height from the look that holds.
        if (first == end) largest = marks.Now().size;
        size_t seen = end; // blanks at the end take no room
        while (seen > first && letters[seen - 1].letter == ' ') --seen;
        float lineWidth = seen > first ? letters[seen - 1].foot.x + letters[seen - 1].advance : 0;
        // All letters of a line share one foot line, set by the largest of them.
        for (size_t i = first; i < end; ++i) letters[i].foot.y = -top - font::Ascent() * largest;
        float height = font::LineHeight() * largest;
        lines.push_back({first, end, lineWidth, top, height});
        // Measured before the line spacing is added, so the last line leaves no gap below it.
        size = {std::max(size.x, lineWidth), top + height};
        top += height * style.lineSpacing;
        first = breakAt = end;
    };

    while (!text.empty()) {
        if (style.marks && marks.Take(text)) continue;
        auto at = static_cast<int>(text.data() - whole.data());
        char32_t letter = TakeLetter(text);
        // "\r\n" thus breaks the line once.
        if (letter == '\r') continue;
        if (letter == '\n') {
            endLine(letters.size());
            x = 0;
            continue;
        }
        auto& look = marks.Now();
        float advance =
            font::Advance(letter == '\t' ? U' ' : letter, look.bold) * look.size * (letter == '\t' ? 4.0f : 1.0f);
        // Must come before the check for the width, so that the line may also end right before
        // this letter.
        if (letters.size() > first && MayBreakBetween(letters.back().letter, letter)) breakAt = letters.size();
        // Blanks may stick out, and a line takes at least one letter, however narrow the limit.
        if (x + advance > limit && letters.size() > first && letter != ' ') {
            // Without a place to break, the word is cut before this letter.
            endLine(breakAt > first ? breakAt : letters.size());
            // Letters after the break move to the left edge. If the first of them stood at 150 and
            // x was 190, they move by 150 and x becomes 40. With none left over, x becomes 0.
            float moved = first < letters.size() ? letters[first].foot.x : x;
            for (size_t i = first; i < letters.size(); ++i) letters[i].foot.x -= moved;
            x -= moved;
        }
        letters.push_back({letter, {x, 0}, advance, look.size, look.color, look.bold, at});
        x += advance;
    }
    // Also runs for an empty text, which so has one line and a height.
    endLine(letters.size());

    constexpr float Short = 0.4f; // of the longest line: a last line that looks lost
    if (!style.balanced || !style.wrap || lines.size() < 2 || lines.back().width > size.x * Short) return;
    auto plain = style;
    plain.balanced = false;
    // Halves its way to the narrowest width that keeps the number of lines. With a width of 200
    // and a size of 24 it makes four tries, with steps of 50, 25, 12.5 and 6.25, the first at 150.
    // A try that fits is kept and the next one is narrower, otherwise wider; if none fits, the
    // first layout stays. `plain` isn't balanced, so the tries don't start tries of their own.
    for (float step = width / 4, tried = width - step; step > style.size / 4; step /= 2) {
        TextLayout narrower(whole, plain, tried);
        bool fits = narrower.lines.size() == lines.size();
        if (fits) *this = std::move(narrower);
        tried += fits ? -step / 2 : step / 2;
    }
}

Vector2 MeasureText(std::string_view text, const TextStyle& style) { return TextLayout(text, style, 0).size; }

} // namespace platform
