#pragma once

#include "platform/assets/asset.h"
#include "platform/render/shader_kind.h"
#include "platform/render/sprite.h"

namespace platform {

// A texture in a material, and which part of it is laid over the surface.
struct MaterialTexture {
    AssetRef<Sprite> sprite;
    Vector2 offset{0}, scale{1}; // scale 2 shows it twice
    FIELDS(MaterialTexture, sprite, offset, scale)
};

// The values that a material gives to its shader's properties. In JSON:
//     {"_Color": "#ff8000", "_Cutoff": 0.5, "_maps": {"sprite": "Textures/Track.png", "scale": [4, 1]}}
class MaterialValues {
public:
    struct Value {
        int property;
        Vector4 number = Vector4(0);
        MaterialTexture texture = {};
    };
    std::vector<Value> all;

    const Value* Find(int property) const; // null when none is given

    static const FieldType& GetFieldType();
};

// All that a drawn thing takes from its material, ready for the graphics card.
struct MaterialLook {
    const ShaderKind* kind = nullptr;
    std::shared_ptr<const Texture> texture; // null for none
    Vector4 textureArea{0, 0, 1, 1};        // offset, then scale
    Color32 color, hit{0, 0, 0, 0}, surroundings, rim;
    float dissolve = 0, opacity = 1, variant = 0, cover = 0;
};

// How a surface looks: a kind of shader and values for its properties (shader_kind.h lists both). A property that the
// shader lacks is not there, and setting it does nothing.
struct Material : Asset {
    std::string name; // without one it is named after its file
    std::string shader = "AI/AI_scens";
    int renderQueue = -1; // lower ones are drawn first, those from 2500 see-through; -1 is the shader's own
    MaterialValues properties;

    std::string Name() const;
    int RenderQueue() const;

    const ShaderKind& Kind() const;
    bool Has(int property) const;
    float GetFloat(int property) const; // 0 when there is none
    void SetFloat(int property, float value);
    Color GetColor(int property) const;
    void SetColor(int property, const Color& value);
    Vector4 GetVector(int property) const;
    void SetVector(int property, const Vector4& value);
    std::shared_ptr<const Sprite> GetTexture(int property) const;
    void SetTexture(int property, std::shared_ptr<const Sprite> sprite);
    Vector2 GetTextureOffset(int property) const;
    void SetTextureOffset(int property, Vector2 offset);
    Vector2 GetTextureScale(int property) const;
    void SetTextureScale(int property, Vector2 scale);

    std::shared_ptr<Material> MakeInstance() const; // a copy that may be changed, named "... (Instance)"

    const MaterialLook& Look() const; // for the renderer

    // Each kind of shader has a material of its name, with the values of the beginning.
    bool LoadBuiltIn(std::string_view name) override;

    FIELDS_OF(Material, Asset, name, shader, renderQueue, properties)

private:
    MaterialValues::Value* Writable(int property); // null when the shader has none
    mutable const ShaderKind* kind_ = nullptr;     // of the shader called kindName_
    mutable std::string kindName_;
    mutable MaterialLook look_; // made anew when its kind is another one
};

} // namespace platform
