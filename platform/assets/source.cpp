#include "platform/assets/source.h"

#include <algorithm>
#include <fmt/format.h>
#include <optional>

#include "platform/assets/asset.h"

namespace platform::source {
namespace {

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
        if (at == 0 && end == text.size()) {
            json = *word;
            return;
        }
        auto value = word->is_string() ? word->get<std::string>() : word->dump();
        text.replace(at, end - at, value);
        at += value.size();
    }
    json = text;
}

} // namespace

void FillIn(Json& file, const Json& words) {
    if (!file.is_object()) return;
    Json all = Json::object();
    if (auto own = file.find("with"); own != file.end()) {
        if (own->is_object()) all = *own;
        file.erase("with");
    }
    if (words.is_object()) all.update(words);
    if (!all.empty()) Replace(file, all);
}

std::vector<Json> ReadLayers(std::string_view bytes, ReadContext& context) {
    constexpr size_t Deepest = 20;
    std::vector<Json> layers;
    std::optional<std::string> file(bytes);
    Json words = Json::object();
    while (file) {
        Json json;
        try {
            json = Json::parse(*file, nullptr, true, true); // comments are welcome
        } catch (const Json::exception& e) {
            context.Problem(e.what());
            return {};
        }
        file = std::nullopt;
        if (json.is_object()) {
            // What is filled in here holds for what the file builds on, too.
            if (auto own = json.find("with"); own != json.end() && own->is_object()) {
                Replace(*own, words);
                own->update(words);
                words = *own;
            }
            FillIn(json, words);
            if (auto base = json.find("base"); base != json.end()) {
                auto path = base->is_string() ? base->get<std::string>() : "";
                json.erase("base");
                file = assets::Read(assets::FullPath(path));
                if (!file) context.Problem(fmt::format("no asset \"{}\" to build on", path));
                if (layers.size() == Deepest) {
                    context.Problem("builds on itself");
                    return {};
                }
            }
        }
        layers.push_back(std::move(json));
    }
    std::ranges::reverse(layers);
    return layers;
}

} // namespace platform::source
