/*
 * Turns colour names into colours and swaps those that are hard to read, both from one JSON file.
 * The file is read when a name or a replacement is first needed and kept until Reset.
 */
#include "platform/assets/palette.h"

#include <charconv>
#include <map>
#include <nlohmann/json.hpp>

#include "platform/assets/asset.h"
#include "platform/core/log.h"

namespace platform::palette {
namespace {

constexpr const char* File = "Assets/Res/Prefabs/UI/Colors.json";

struct Colors {
    std::map<std::string, Color, std::less<>> named;
    std::vector<std::pair<Color, Color>> instead;
};
std::optional<Colors> colors; // once they were asked for

bool SameHue(const Color& a, const Color& b) { return a.r == b.r && a.g == b.g && a.b == b.b; }

const Colors& All() {
    if (colors) return *colors;
    // Filled before reading, so a missing or broken file is tried only once until Reset. What was
    // read before an error stays in use.
    colors.emplace();
    auto bytes = assets::Read(File);
    if (!bytes) return *colors;
    try {
        auto json = nlohmann::json::parse(*bytes, nullptr, true, true);
        for (auto& [name, value] : json.at("colors").items())
            colors->named[name] = ReadColor(value.get<std::string>()).value();
        // Comes after the names, because each replacement is looked up among them; an unknown one
        // throws and ends the reading.
        for (auto& [from, to] : json.at("instead").items())
            colors->instead.emplace_back(ReadColor(from).value(), colors->named.at(to.get<std::string>()));
    } catch (const std::exception& e) {
        log::Error("{}: {}", File, e.what());
    }
    return *colors;
}

} // namespace

std::optional<Color> Find(std::string_view text) {
    if (text.starts_with('#')) return ReadColor(text);
    auto slash = text.find('/');
    auto named = All().named.find(text.substr(0, slash));
    if (named == All().named.end()) return std::nullopt;
    Color color = named->second;
    if (slash == text.npos) return color;
    int percent = 0;
    auto* end = text.data() + text.size();
    auto read = std::from_chars(text.data() + slash + 1, end, percent);
    // The number must reach to the end and lie within 0 to 100: "ink/60" gives an opacity of 0.6
    // in place of the colour's own, while "ink/", "ink/60x" and "ink/101" give nothing.
    if (read.ec != std::errc() || read.ptr != end || percent < 0 || percent > 100) return std::nullopt;
    color.a = static_cast<float>(percent) / 100;
    return color;
}

Color Readable(const Color& color) {
    for (auto& [from, to] : All().instead)
        if (SameHue(from, color)) return {to.r, to.g, to.b, color.a};
    return color;
}

void Reset() { colors.reset(); }

} // namespace platform::palette
