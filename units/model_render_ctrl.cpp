/*
 * Collects the mesh renderers of a model, remembers their own materials, and then swaps materials
 * or sets shader properties on them. Init has to run first, since the other methods work on the
 * lists that it fills. Covering materials are kept one per type, and the highest ranked one
 * present is put on; when none is left, the originals return. Timers take covers and flashes back,
 * and they count on DoUpdate being called.
 */
#include "units/model_render_ctrl.h"

#include <algorithm>
#include <array>

#include "foundation/shader_util.h"
#include "platform/render/renderer.h"
#include "units/unit.h"

namespace Tessar {

using Enums::ModelRenderType;

namespace {

// The most important first.
constexpr std::array Ranking = {ModelRenderType::Custom, ModelRenderType::InverseSpace, ModelRenderType::Fire,
                                ModelRenderType::Ice,    ModelRenderType::Poison,       ModelRenderType::Lightning,
                                ModelRenderType::None};

constexpr const char* ShadowPlate = "ShdaowPanel"; // as the models spell it

// Marks around a model that keep their own look.
bool IsMark(const std::string& name) { return name == "Select" || name == "ChargeSpeedLine" || name == "Yujing"; }

} // namespace

ModelRenderCtrl::ModelRenderCtrl(platform::Ref<Unit> owner) : Owner(owner) {}
ModelRenderCtrl::ModelRenderCtrl(platform::Ref<platform::SceneObject> ovObj) : _ovObjs(ovObj) {}

void ModelRenderCtrl::Init() {
    _shadowRenderer = nullptr;
    Renders.clear();
    // Kept from the first Init on, so another model needs a new ModelRenderCtrl, as
    // Player::FindModelParts makes.
    if (!_ovObjs) _ovObjs = Owner->UnitModel ? Owner->UnitModel : Owner->gameObject();

    for (auto& render : _ovObjs->GetComponentsInChildren<platform::Renderer>(true)) {
        if (!platform::RefCast<platform::MeshRenderer>(render) &&
            !platform::RefCast<platform::SkinnedMeshRenderer>(render))
            continue;
        // Noted before the sorting below, so that RestoreOriginMaterial finds an entry for each
        // member of Renders; at() would throw without one.
        _originMats[render->Id()] = render->SharedMaterial();
        // The part right below the model decides, so whatever is nested in a mark or in the shadow
        // plate is sorted with it.
        auto& part = GetTopTransform(render->transform(), _ovObjs->transform())->gameObject()->name();
        if (part == ShadowPlate) {
            if (!_shadowRenderer) _shadowRenderer = render;
        } else if (!IsMark(part)) {
            Renders.push_back(render);
        }
    }
    if (Renders.empty()) return;
    auto material = Renders[0]->SharedMaterial();
    // The first renderer speaks for the whole model: a flash returns all parts to its colour.
    if (material && material->Has(ShaderUtil::HitId)) normalMatColor = material->GetColor(ShaderUtil::HitId);
}

platform::Ref<platform::Transform> ModelRenderCtrl::GetTopTransform(platform::Ref<platform::Transform> tf,
                                                                    platform::Ref<platform::Transform> root) {
    while (tf->parent() && tf->parent() != root) tf = tf->parent();
    return tf;
}

void ModelRenderCtrl::SetShadowActive(bool active) {
    if (_shadowRenderer) _shadowRenderer->gameObject()->SetActive(active);
}

void ModelRenderCtrl::SetEnable(bool enable) {
    for (auto& render : Renders)
        if (render) render->SetEnabled(enable);
}

void ModelRenderCtrl::SetMaterialFloat(int nameId, float v) {
    for (auto& render : Renders)
        if (auto material = render ? render->material() : nullptr) material->SetFloat(nameId, v);
}

CDTimer& ModelRenderCtrl::GetMaterialCDTimer(ModelRenderType renderType) {
    // Makes the timer on first use. References into a std::map stay valid when timers of other
    // types are added.
    return _matCdTimers.try_emplace(renderType, 1.0f).first->second;
}

void ModelRenderCtrl::ChangeMaterial(ModelRenderType renderType, std::shared_ptr<const platform::Material> mat,
                                     float duration) {
    // Stands before the comparison below, so that the same material given again runs for its full
    // duration anew.
    if (duration > 0) {
        auto& timer = GetMaterialCDTimer(renderType);
        timer.Stop(true); // takes back what it still waited for
        // The 0 keeps the callback from starting its own timer again.
        timer.Start(duration, [this, renderType] { ChangeMaterial(renderType, nullptr, 0); });
    }
    auto& current = _materials[renderType];
    // Taking back what was never given compares null with null and ends here.
    if (current == mat) return;
    current = std::move(mat);

    // What shows may belong to another type: while Ice is on, a new Poison is only stored, and it
    // comes up once Ice is taken back.
    auto real = CheckRealMaterial();
    if (!real) return RestoreOriginMaterial();
    for (auto& render : Renders)
        if (render) render->SetMaterial(real);
}

std::shared_ptr<const platform::Material> ModelRenderCtrl::CheckRealMaterial() const {
    // Ranking names each type of the enum; one left out of it would be stored but never show.
    for (auto type : Ranking)
        if (auto found = _materials.find(type); found != _materials.end() && found->second) return found->second;
    return nullptr;
}

void ModelRenderCtrl::RestoreOriginMaterial() {
    for (auto& render : Renders)
        if (render) render->SetMaterial(_originMats.at(render->Id()));
}

void ModelRenderCtrl::SetMaterialColor(int nameId, const platform::Color& color) {
    for (auto& render : Renders)
        for (int i = 0; render && i < render->MaterialCount(); ++i)
            if (auto material = render->material(i)) material->SetColor(nameId, color);
}

void ModelRenderCtrl::ChangeMaterialColor(int nameId, const platform::Color& color, float duration) {
    if (duration > 0) {
        // The timer of an earlier flash would otherwise cut the new one short.
        _changeColorTimer.Stop(true);
        _changeColorTimer.Start(duration, [this, nameId] { RestoreMaterialColor(nameId); });
    }
    SetMaterialColor(nameId, color);
}

void ModelRenderCtrl::RestoreMaterialColor(int nameId) {
    // A restore from outside ends the timer too, else it would paint over a later colour.
    StopChangeColorTimer();
    SetMaterialColor(nameId, normalMatColor);
}

void ModelRenderCtrl::StopChangeColorTimer() { _changeColorTimer.Stop(false); }

void ModelRenderCtrl::DoUpdate() {
    _changeColorTimer.DoUpdate();
    // A timer that ends here calls ChangeMaterial with duration 0, which adds no timer, so the map
    // isn't changed during the loop.
    for (auto& [type, timer] : _matCdTimers) timer.DoUpdate();
}

} // namespace Tessar
