/*
 * Plays effects from copies that it keeps for reuse, in two separate pools. Numbered effects stay
 * in _effectObjMap whether active or idle: SpwanEffect wakes an idle copy or makes one, and
 * OnFrame runs their clocks until they switch themselves off. Template effects leave
 * _commonEffects while in use and come back through DespwanCommonEffect, which finds the right
 * queue by _prefabIdMapping.
 */
#include "app/effect_manager.h"

#include <algorithm>
#include <ranges>

#include "app/resource_manager.h"
#include "foundation/timer.h"

namespace Tessar {

using platform::Ref;
using platform::SceneObject;
using platform::Template;
using platform::Transform;

void EffectManager::AwakeInit() { _commonEffNode = SceneObject::Create("CommonEffects", transform())->transform(); }

Ref<EffectObj> EffectManager::SpwanEffect(int id, float despwanDelay, platform::Vector3 position,
                                          Ref<Transform> follower) {
    auto& effects = _effectObjMap[id];
    // Looks from the newest copy back; rend means that all copies are busy or that there are none
    // yet.
    auto idle = std::ranges::find_if(effects | std::views::reverse, [](auto& effect) { return !effect->IsActive; });
    EffectObj* chosen = nullptr;
    if (idle != effects.rend()) {
        chosen = idle->get();
    } else {
        auto fresh = Make(id, effects);
        // The list for this number stays empty after a failed load, so the next call tries to load
        // again.
        if (!fresh) return nullptr;
        // Taken before the move below, which leaves fresh empty.
        chosen = fresh.get();
        effects.push_back(std::move(fresh));
    }
    chosen->OnSpwan(despwanDelay, position, follower);
    return chosen;
}

platform::Own<EffectObj> EffectManager::Make(int id, const std::vector<platform::Own<EffectObj>>& others) {
    Ref<SceneObject> source;
    if (!others.empty()) {
        // This copy may be playing right now; the constructor of EffectObj switches the new
        // instance off, so it starts idle all the same.
        source = others.front()->gameObject;
    } else {
        auto effect = ResourceManager::Instance().SyncLoad<Template>("Effects/" + std::to_string(id) + ".prefab");
        if (!effect) return nullptr;
        source = effect->object();
    }
    auto rootName = "EffectRoot_" + std::to_string(id);
    auto root = transform()->Find(rootName);
    if (!root) root = SceneObject::Create(rootName, transform())->transform();
    auto instance = SceneObject::Instantiate(source, root);
    instance->SetName("Effect" + std::to_string(id));
    return platform::Make<EffectObj>(Ref(this), id, instance);
}

void EffectManager::OnFrame() {
    // Updates run from this list and not from the map, so an update that spawned an effect would
    // not upset the loop over the map.
    _tempEffects.clear();
    for (auto& [id, effects] : _effectObjMap)
        for (auto& effect : effects)
            if (effect->IsActive) _tempEffects.push_back(effect.get());
    for (auto* effect : _tempEffects) effect->OnUpdate();
}

Ref<SceneObject> EffectManager::SpwanCommonEffect(const std::shared_ptr<const Template>& effect,
                                                  Ref<Transform> parent) {
    if (!effect) return nullptr;
    auto key = effect->object()->Id();
    auto& idle = _commonEffects[key];
    if (idle.empty()) {
        auto instance = effect->Instantiate(parent);
        instance->SetActive(true);
        // Written once for each copy: its id stays the same through later reuse, and so does the
        // queue it returns to.
        _prefabIdMapping[instance->Id()] = key;
        return instance;
    }
    auto instance = idle.front();
    idle.pop_front();
    // The last user may have moved, turned or scaled the copy, so it takes the template's local
    // placement again under its new parent before it shows.
    auto& original = effect->object()->place();
    auto& place = instance->place();
    place.SetParent(parent, false);
    place.SetLocalPosition(original.localPosition());
    place.SetLocalRotation(original.localRotation());
    place.SetLocalScale(original.localScale());
    instance->SetActive(true);
    return instance;
}

void EffectManager::DespwanCommonEffect(Ref<SceneObject> instance) {
    if (!instance) return;
    auto known = _prefabIdMapping.find(instance->Id());
    if (known == _prefabIdMapping.end()) return instance->Destroy();
    instance->SetActive(false);
    // Leaves the user's hierarchy, so that destroying the former parent doesn't take the idle copy
    // along.
    instance->place().SetParent(_commonEffNode, false);
    _commonEffects[known->second].push_back(instance);
}

void EffectManager::DespwanCommonEffectDelay(Ref<SceneObject> instance, float delay) {
    if (!instance) return;
    auto timer = Util::TimerManager::Instance().Create(Util::Timer::DEC, delay, instance, false);
    // By then another scene may have begun, with another manager: some effects hang on what outlives scenes.
    timer->EndHandler = [instance] { Instance().DespwanCommonEffect(instance); };
}

} // namespace Tessar

RECORD(Tessar::EffectManager)
