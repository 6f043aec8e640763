#pragma once

#include <map>
#include <memory>
#include <vector>

#include "foundation/cd_timer.h"
#include "platform/core/math.h"

namespace platform {
struct Material;
class Renderer;
class SceneObject;
class Transform;
} // namespace platform

namespace Tessar {

class Unit;

namespace Enums {

// What a model can be covered with.
enum class ModelRenderType { None, Fire, Ice, Poison, Lightning, InverseSpace, Custom };

} // namespace Enums

// How a model is drawn for the moment: other materials, colour flashes, hidden. Its assets stay as they are.
class ModelRenderCtrl {
public:
    explicit ModelRenderCtrl(platform::Ref<Unit> owner);
    explicit ModelRenderCtrl(platform::Ref<platform::SceneObject> ovObj); // for a model without a unit
    void Init();
    void DoUpdate(); // once per frame

    platform::Ref<Unit> Owner;
    std::vector<platform::Ref<platform::Renderer>> Renders;
    platform::Color normalMatColor{0, 0, 0, 0}; // that flashes return to

    // One material can be given for each type; the most important one shows. Null takes it back, as does the end of
    // `duration`, in seconds; 0 for no end.
    void ChangeMaterial(Enums::ModelRenderType renderType, std::shared_ptr<const platform::Material> mat,
                        float duration);
    CDTimer& GetMaterialCDTimer(Enums::ModelRenderType renderType);
    std::shared_ptr<const platform::Material> CheckRealMaterial() const; // the one that shows, null for the model's own
    void RestoreOriginMaterial();

    // Properties of the shader by number, see ShaderUtil.
    void SetMaterialFloat(int nameId, float v);
    void SetMaterialColor(int nameId, const platform::Color& color);
    void ChangeMaterialColor(int nameId, const platform::Color& color, float duration); // a flash; 0 seconds: it stays
    void RestoreMaterialColor(int nameId);
    void StopChangeColorTimer();

    void SetEnable(bool enable);
    void SetShadowActive(bool active); // the plate under its feet

    // The ancestor of `tf` right below `root`; the topmost one when `root` isn't above it.
    static platform::Ref<platform::Transform> GetTopTransform(platform::Ref<platform::Transform> tf,
                                                              platform::Ref<platform::Transform> root);

private:
    platform::Ref<platform::SceneObject> _ovObjs;                              // the model
    std::map<uint64_t, std::shared_ptr<const platform::Material>> _originMats; // by the renderer's id
    std::map<Enums::ModelRenderType, std::shared_ptr<const platform::Material>> _materials;
    std::map<Enums::ModelRenderType, CDTimer> _matCdTimers;
    platform::Ref<platform::Renderer> _shadowRenderer;
    CDTimer _changeColorTimer{1};
};

} // namespace Tessar
