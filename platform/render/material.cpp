/*
 * Holds the values a material gives to its shader's properties and condenses them into the look
 * that the renderer takes. Getters for numbers ask the shader kind first, then the given values,
 * then the shader's own default. Setters all go through Writable, which also discards the
 * condensed look, and Look makes it again when next asked. Kind and Look keep their results in
 * mutable members, so even const calls write to the material.
 */
#include "platform/render/material.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "platform/core/log.h"
#include "platform/ui/pages.h"

namespace platform {
namespace {

using Json = nlohmann::ordered_json;

// What sort of value a name gets is told by its JSON alone; the shader is not asked, so names it
// lacks are read as well.
struct MaterialValuesType final : FieldType {
    void Read(void* to, const Json& from, ReadContext& context) const override {
        if (!from.is_object()) return context.Problem("expected names with their values");
        auto& values = *static_cast<MaterialValues*>(to);
        for (auto& [name, json] : from.items()) {
            ReadContext::Place place(context, name);
            int property = PropertyId(name);
            // A value already there for this property is dropped whole, not merged, so Find meets
            // at most one. Values of other properties stay.
            std::erase_if(values.all, [&](auto& value) { return value.property == property; });
            ReadValue(values.all.emplace_back(MaterialValues::Value{property}), json, context);
        }
    }

    // An object is a texture with its placement, a string without "#" just the sprite, and a
    // number goes to x: 0.5 becomes (0.5, 0, 0, 0). The rest, "#" strings included, is read as a
    // colour.
    static void ReadValue(MaterialValues::Value& value, const Json& json, ReadContext& context) {
        if (json.is_object()) {
            FieldTypeOf<MaterialTexture>().Read(&value.texture, json, context);
        } else if (json.is_string() && !json.get_ref<const std::string&>().starts_with('#')) {
            FieldTypeOf<AssetRef<Sprite>>().Read(&value.texture.sprite, json, context);
        } else if (json.is_number()) {
            value.number.x = json.get<float>();
        } else {
            Color color;
            FieldTypeOf<Color>().Read(&color, json, context);
            value.number = {color.r, color.g, color.b, color.a};
        }
    }

    void Copy(void* to, const void* from, CopyContext&) const override {
        *static_cast<MaterialValues*>(to) = *static_cast<const MaterialValues*>(from);
    }

    void Visit(const void* at, std::string_view field, FieldVisitor& visitor) const override {
        for (auto& value : static_cast<const MaterialValues*>(at)->all)
            FieldTypeOf<MaterialTexture>().Visit(&value.texture, field, visitor);
    }
};

const int ColorId = PropertyId("_Color"), HitId = PropertyId("_hit"), LightId = PropertyId("_Environmentalcolor"),
          RimId = PropertyId("_Rim"), DissolveId = PropertyId("_DissolveThreshold"), CutoffId = PropertyId("_Cutoff"),
          VariantId = PropertyId("_UV_ID"), CoverId = PropertyId("_Cover"), MapsId = PropertyId("_maps"),
          ColorMapsId = PropertyId("_color_maps"), IconId = PropertyId("_iCON");

} // namespace

const FieldType& MaterialValues::GetFieldType() {
    static const auto& type = *new MaterialValuesType;
    return type;
}

// The pointer lasts only until `all` grows or shrinks.
const MaterialValues::Value* MaterialValues::Find(int property) const {
    for (auto& value : all)
        if (value.property == property) return &value;
    return nullptr;
}

// Without a name, "Materials/Track.json" gives "Track". A path with no slash or no dot works too:
// npos + 1 is 0, and substr up to npos keeps everything.
std::string Material::Name() const {
    if (!name.empty()) return name;
    auto stem = path.substr(path.rfind('/') + 1);
    return stem.substr(0, stem.rfind('.'));
}

const ShaderKind& Material::Kind() const {
    // `shader` is a public field that may change at any time, so the kept kind counts only while
    // the name it was found for is still the same.
    if (kind_ && kindName_ == shader) return *kind_;
    kindName_ = shader;
    kind_ = FindShaderKind(shader);
    // kindName_ already holds the unknown name, so the fallback is kept and the error is logged
    // once, not at each call. The default shader has to exist, as the result is dereferenced.
    if (!kind_) {
        log::Error("material {}: no shader is called \"{}\"", Name(), shader);
        kind_ = FindShaderKind(Material().shader);
    }
    return *kind_;
}

int Material::RenderQueue() const { return renderQueue >= 0 ? renderQueue : Kind().renderQueue; }

bool Material::Has(int property) const { return Kind().Find(property) != nullptr; }

Vector4 Material::GetVector(int property) const {
    auto* known = Kind().Find(property);
    if (!known) return Vector4(0);
    auto* value = properties.Find(property);
    return value ? value->number : known->value;
}

float Material::GetFloat(int property) const { return GetVector(property).x; }

Color Material::GetColor(int property) const {
    auto value = GetVector(property);
    return {value.x, value.y, value.z, value.w};
}

std::shared_ptr<const Sprite> Material::GetTexture(int property) const {
    auto* value = properties.Find(property);
    return value ? value->texture.sprite.get() : nullptr;
}

Vector2 Material::GetTextureOffset(int property) const {
    auto* value = properties.Find(property);
    return value ? value->texture.offset : Vector2(0);
}

Vector2 Material::GetTextureScale(int property) const {
    auto* value = properties.Find(property);
    return value ? value->texture.scale : Vector2(1);
}

// A value not given so far starts with the shader's default number, so that setting only a texture
// does not change what GetVector returns. The pointer is for use at once, before another value is
// added.
MaterialValues::Value* Material::Writable(int property) {
    auto* known = Kind().Find(property);
    if (!known) return nullptr;
    // Makes the next Look start afresh. Writing to `properties` directly skips this and leaves an
    // existing look as it was.
    look_.kind = nullptr;
    if (auto* value = properties.Find(property)) return const_cast<MaterialValues::Value*>(value);
    return &properties.all.emplace_back(MaterialValues::Value{property, known->value, {}});
}

void Material::SetVector(int property, const Vector4& number) {
    if (auto* value = Writable(property)) value->number = number;
}

void Material::SetFloat(int property, float number) { SetVector(property, {number, 0, 0, 0}); }

void Material::SetColor(int property, const Color& color) { SetVector(property, {color.r, color.g, color.b, color.a}); }

void Material::SetTexture(int property, std::shared_ptr<const Sprite> sprite) {
    if (auto* value = Writable(property)) value->texture.sprite = std::move(sprite);
}

void Material::SetTextureOffset(int property, Vector2 offset) {
    if (auto* value = Writable(property)) value->texture.offset = offset;
}

void Material::SetTextureScale(int property, Vector2 scale) {
    if (auto* value = Writable(property)) value->texture.scale = scale;
}

std::shared_ptr<Material> Material::MakeInstance() const {
    static constexpr std::string_view Mark = " (Instance)";
    auto instance = std::make_shared<Material>(*this);
    // Written out because the copy loses its path, from which a nameless material takes its name.
    // An instance of an instance keeps a single mark.
    instance->name = Name();
    if (!instance->name.ends_with(Mark)) instance->name += Mark;
    instance->path.clear();
    return instance;
}

const MaterialLook& Material::Look() const {
    auto& kind = Kind();
    // Kinds are compared by address; Writable sets the pointer to null, which matches none.
    if (look_.kind == &kind) return look_;
    look_ = {};
    look_.kind = &kind;
    auto color = [&](int property) { return Has(property) ? Color32(GetColor(property)) : Color32(); };
    look_.color = color(ColorId);
    look_.surroundings = color(LightId);
    look_.rim = color(RimId);
    if (Has(HitId)) look_.hit = color(HitId);
    look_.dissolve = GetFloat(DissolveId);
    // Without the property opacity stays 1, where GetFloat would give 0 and so nothing to see.
    if (Has(CutoffId)) look_.opacity = GetFloat(CutoffId);
    look_.variant = GetFloat(VariantId);
    look_.cover = GetFloat(CoverId);
    // Each one found overwrites the one before, so the last of the three that has a sprite
    // decides.
    for (int property : {MapsId, ColorMapsId, IconId}) {
        // GetTexture looks only at the given values, so Has must leave out textures for properties
        // this shader lacks.
        auto sprite = Has(property) ? GetTexture(property) : nullptr;
        if (!sprite) continue;
        auto area = sprite->TextureArea();
        auto offset = GetTextureOffset(property), scale = GetTextureScale(property);
        look_.texture = sprite->texture;
        // Marks of all kinds lie on a floor. Those that show just their picture share a page, and are drawn in one go.
        bool onGround = kind.style == ShaderKind::Style::Mark || kind.style == ShaderKind::Style::Pool;
        // A shifted or repeated picture would reach into its neighbours on the shared page, so it
        // keeps its own texture.
        if (onGround && offset == Vector2(0) && scale == Vector2(1)) {
            auto part = pages::Find(sprite, pages::Use::Ground);
            look_.texture = part.texture;
            area = part.TextureArea();
        }
        // Offset and scale are relative to the sprite's area: an area from x 0.5 with width 0.5,
        // offset 0.5 and scale 0.5 gives x 0.75 and width 0.25.
        look_.textureArea = {area.x + offset.x * area.width, area.y + offset.y * area.height, area.width * scale.x,
                             area.height * scale.y};
    }
    return look_;
}

bool Material::LoadBuiltIn(std::string_view wanted) {
    if (!FindShaderKind(wanted)) return false;
    name = shader = wanted;
    return true;
}

} // namespace platform

RECORD(platform::MaterialTexture)
RECORD(platform::Material)
