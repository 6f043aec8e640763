#pragma once
// Short effects: explosions, hits, spawns, the glow of buffs. By number,
//
//     EffectManager::Instance().SpwanEffect(2001, 3, position, nullptr);
//
// which plays a copy of "Effects/2001.prefab"; or by template, for effects that configurations name.

#include <deque>
#include <map>
#include <unordered_map>

#include "app/effect_obj.h"
#include "foundation/scene_singleton.h"
#include "platform/assets/template.h"

namespace Tessar {

// Some of it has no caller yet.
class EffectManager : public SceneSingleton<EffectManager> {
public:
    // Null when there is no such effect.
    platform::Ref<EffectObj> SpwanEffect(int id, float despwanDelay, platform::Vector3 position,
                                         platform::Ref<platform::Transform> follower);
    void DespwanEffectObj(platform::Ref<EffectObj> obj) { obj->OnDespwan(); }

    // An effect that stays until it is given back. Null for a null template.
    platform::Ref<platform::SceneObject> SpwanCommonEffect(const std::shared_ptr<const platform::Template>& effect,
                                                           platform::Ref<platform::Transform> parent);
    void DespwanCommonEffect(platform::Ref<platform::SceneObject> instance); // destroys it when it isn't from here
    void DespwanCommonEffectDelay(platform::Ref<platform::SceneObject> instance, float delay); // seconds of game time

    void AwakeInit() override;
    void OnFrame() override;

    FIELDS_OF(EffectManager, platform::Component)

private:
    platform::Own<EffectObj> Make(int id, const std::vector<platform::Own<EffectObj>>& others);

    platform::Ref<platform::Transform> _commonEffNode;                  // idle common effects hang here
    std::map<int, std::vector<platform::Own<EffectObj>>> _effectObjMap; // by effect number, the oldest first
    std::vector<EffectObj*> _tempEffects;                               // those of the present frame
    std::unordered_map<uint64_t, std::deque<platform::Ref<platform::SceneObject>>> _commonEffects; // idle, by template
    std::unordered_map<uint64_t, uint64_t> _prefabIdMapping; // from each common effect to its template
};

} // namespace Tessar
