#include "platform/render/shader_kind.h"

#include <map>
#include <string>

namespace platform {
namespace {

using Style = ShaderKind::Style;

constexpr Vector4 White{1, 1, 1, 1}, None{0, 0, 0, 0}, One{1, 0, 0, 0}, Whole{0, 0, 1, 1};

const std::vector<ShaderKind>& Kinds() {
    static const auto& kinds = *new std::vector<ShaderKind>{
        // Units, weapons, vehicles: whatever acts.
        {"AI/AI_Anim",
         Style::Lit,
         true,
         2000,
         {{"_Color", White},              // multiplies the shape's own colours
          {"_Cover", None},               // how much of those _Color replaces, 0 to 1
          {"_Environmentalcolor", White}, // multiplies the light on it; its opacity is the whole surface's
          {"_hit", None},                 // flashes in this colour, by its opacity
          {"_Rim", {1, 1, 1, 0.35f}},     // light along the edges, by its opacity
          {"_DissolveThreshold", None},   // how much of it has crumbled away, 0 to 1
          {"_UV_ID", None},               // turns the colours marked as accents: another number, another paint
          {"_maps", Whole},               // textures
          {"_color_maps", Whole}}},
        // Floors, walls and props.
        {"AI/AI_scens",
         Style::Lit,
         false,
         2000,
         {{"_Color", White},
          {"_Cover", None},
          {"_Environmentalcolor", White},
          {"_Rim", {1, 1, 1, 0.1f}},
          {"_Cutoff", One}, // 1 is solid, 0 is gone; between them it is see-through from queue 2500 on
          {"_DissolveThreshold", None},
          {"_maps", Whole}}},
        {"Plain", Style::Plain, false, 2000, {{"_Color", White}, {"_maps", Whole}}},
        {"Bullet", Style::Orb, true, 2000, {{"_Color", White}}},
        {"Glow", Style::Glowing, false, 3100, {{"_Color", White}, {"_maps", Whole}}},
        {"Ghost",
         Style::Ghost,
         false,
         3000,
         {{"_Color", {0.45f, 0.85f, 1, 0.8f}},
          {"_Cover", {0.85f, 0, 0, 0}},
          {"_hit", None},
          {"_DissolveThreshold", None}}},
        {"Icon", Style::Icon, false, 3000, {{"_Color", White}, {"_iCON", Whole}}},
        // They lie flat, a hair above the floor; those that lie higher cover the others. A pool without a picture is
        // round.
        {"Mark",
         Style::Mark,
         false,
         2400,
         {{"_Color", White}, {"_Environmentalcolor", White}, {"_Cutoff", One}, {"_maps", Whole}}},
        {"Pool", Style::Pool, false, 2440, {{"_Color", White}, {"_maps", Whole}}},
        {"Shadow", Style::Blob, false, 2450, {{"_Color", {0, 0, 0, 0.45f}}}},
    };
    return kinds;
}

} // namespace

int PropertyId(std::string_view name) {
    static auto& ids = *new std::map<std::string, int, std::less<>>;
    auto found = ids.find(name);
    if (found == ids.end()) found = ids.emplace(name, static_cast<int>(ids.size()) + 1).first;
    return found->second;
}

const ShaderKind::Property* ShaderKind::Find(int property) const {
    for (auto& candidate : properties)
        if (candidate.id == property) return &candidate;
    return nullptr;
}

const ShaderKind* FindShaderKind(std::string_view name) {
    for (auto& kind : Kinds())
        if (kind.name == name) return &kind;
    return nullptr;
}

} // namespace platform
