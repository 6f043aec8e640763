#pragma once

#include <map>
#include <memory>

#include "foundation/engine_object.h"

namespace platform {
struct Template;
}

namespace Tessar {

// The place of one stage of the tutorial. It outlives scene loads until the next stage is built.
class GuideCityScene : public EngineNative::EngineObject {
public:
    explicit GuideCityScene(platform::Ref<platform::SceneObject> object);

    platform::Ref<platform::Transform> EnemyTriggerRoot; // its children notice the hero; null where there are none

    void AddActorAsset(int index);     // has an actor at hand for the stage's scenes
    void SetEnemyTrigger(int index);   // switches one on, by its name

private:
    std::map<int, std::shared_ptr<const platform::Template>> guideSceneActorAsset;
};

} // namespace Tessar
