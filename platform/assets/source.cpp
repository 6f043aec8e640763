/*
 * Turns the JSON of an asset into layers, the deepest base first, for the caller to read one over
 * the other. On the way from a file to its bases it gathers the words under "with" and puts them
 * in wherever a string has "$" and a word.
 */
#include "platform/assets/source.h"

#include <algorithm>
#include <fmt/format.h>
#include <utility>

#include "platform/assets/asset.h"

namespace platform::source {
namespace {

// Digits count too, but an underscore ends a word. The cast matters, as isalnum is undefined for
// negative values.
bool IsLetter(char c) { return std::isalnum(static_cast<unsigned char>(c)); }

void Replace(Json& json, const Json& words) {
    if (json.is_structured())
        for (auto& part : json) Replace(part, words);
    if (!json.is_string()) return;
    auto text = json.get<std::string>();
    for (size_t at = 0; (at = text.find('$', at)) != text.npos;) {
        size_t end = at + 1;
        while (end < text.size() && IsLetter(text[end])) ++end;
        auto word = words.find(text.substr(at + 1, end - at - 1));
        if (word == words.end()) {
            at = end;
            continue;
        }
        // A string that is nothing but the word takes over its type: with hp as 5, "$hp" becomes
        // the number 5, but "HP $hp" the text "HP 5".
        if (at == 0 && end == text.size()) {
            json = *word;
            return;
        }
        auto value = word->is_string() ? word->get<std::string>() : word->dump();
        text.replace(at, end - at, value);
        // Goes on behind the inserted text, so a "$" in a value is not replaced again and can't
        // loop.
        at += value.size();
    }
    json = text;
}

} // namespace

Json Parse(std::string_view bytes, ReadContext& context) {
    try {
        auto json = Json::parse(bytes, nullptr, true, true); // comments are welcome
        if (json.is_object()) return json;
        context.Problem("expected an object");
    } catch (const Json::exception& e) {
        context.Problem(e.what());
    }
    return {};
}

std::vector<Json> ReadLayers(std::string_view bytes, ReadContext& context) {
    auto file = Parse(bytes, context);
    return file.is_null() ? std::vector<Json>() : ReadLayers(std::move(file), context);
}

std::vector<Json> ReadLayers(Json file, ReadContext& context) {
    constexpr size_t Deepest = 20;
    std::vector<Json> layers;
    Json words = Json::object();
    while (!file.is_null()) {
        // What is filled in here holds for what the file builds on, too.
        if (auto own = file.find("with"); own != file.end()) {
            if (own->is_object()) {
                Replace(*own, words);
                // Words from the files built on this one win. If the file says hp 5 and its base
                // says hp 1 and speed 2, the base is filled with 5 and 2.
                own->update(words);
                words = std::move(*own);
            }
            file.erase("with");
        }
        // Done before "base" is read, so that its path may contain words as well.
        if (!words.empty()) Replace(file, words);

        Json base;
        if (auto named = file.find("base"); named != file.end()) {
            auto path = named->is_string() ? named->get<std::string>() : "";
            file.erase("base");
            auto bytes = assets::Read(assets::FullPath(path));
            // A base that isn't found is reported and the layers so far still count, but one that
            // can't be parsed discards them all.
            if (!bytes) context.Problem(fmt::format("no asset \"{}\" to build on", path));
            else if (base = Parse(*bytes, context); base.is_null()) return {};
        }
        layers.push_back(std::exchange(file, std::move(base)));
        // Files that build on each other in a circle would never end; the 21st layer stops them.
        if (layers.size() > Deepest) {
            context.Problem("builds on itself");
            return {};
        }
    }
    std::ranges::reverse(layers);
    return layers;
}

} // namespace platform::source
