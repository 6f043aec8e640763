#pragma once

#include <map>
#include <memory>
#include <vector>

#include "foundation/engine_object.h"
#include "platform/core/delegate.h"

namespace platform {
struct Template;
}

namespace Tessar {

// The place of one stage of the tutorial. It outlives scene loads until the next stage is built. The script reaches its
// parts by their numbers. Some of it has no caller yet.
class GuideCityScene : public EngineNative::EngineObject {
public:
    explicit GuideCityScene(platform::Ref<platform::SceneObject> object);

    // Null where the stage has none.
    platform::Ref<platform::Transform> EnemyPointRoot, AirWallPointRoot, EnemyTriggerRoot, CopyPointRoot;

    void SetAirWall(int index);      // closes a way
    void CloseAirWall(int index);    // opens it again
    void SetEnemyTrigger(int index); // from now on it waits for the hero, once
    void CloseEnemyTrigger(int index);
    std::vector<platform::Ref<platform::Transform>> GetEnemyPoints(int index) const; // of a group, its own place first

    void OpenCopyPoint(int index, platform::Action clickPointAction); // the way into a dungeon
    void CloseCopyPoint(int index);
    platform::Ref<platform::SceneObject> GetOpenPointObj(int index) const; // to show to the player

    void AddActorAsset(int index); // has an actor at hand for the stage's scenes
    std::shared_ptr<const platform::Template> GetActorAsset(int index) const; // null when it wasn't added

    void OnEnemyEntranceEnter(int index); // the hero has met a trigger: the next fight or cutscene begins

private:
    platform::Ref<platform::SceneObject> Part(platform::Ref<platform::Transform> root, const std::string& name) const;
    void Switch(platform::Ref<platform::Transform> root, const std::string& name, bool on);

    std::map<int, std::shared_ptr<const platform::Template>> guideSceneActorAsset;
};

} // namespace Tessar
