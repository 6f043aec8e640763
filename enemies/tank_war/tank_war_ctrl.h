#pragma once

#include <memory>
#include <vector>

#include "foundation/scene_singleton.h"

namespace Tessar {
class Decorate;
}

namespace Tessar::TankWar {

class TankEnemyMngr;

// The arena, with its marked places.
class TankWarVO {
public:
    explicit TankWarVO(platform::Ref<platform::SceneObject> sceneObj);

    platform::Ref<platform::Transform> transform;
    platform::Ref<platform::Transform> playerBorthPoint;
    std::vector<platform::Ref<platform::Transform>> boxPointList, enemyPointList;
    std::vector<platform::Ref<Decorate>> boxDecoroteList; // crates
    platform::Ref<platform::Transform> boxRoot, enemyRoot;
    platform::Ref<platform::SceneObject> wayHome; // closed until the battle is won

    void CreateBoxDocrates(); // on other places each time
    void ClearDecorates();
};

// The tank battle: the hero drives through an arena of crates, where enemy tanks roam. He wins it when none is left.
class TankWarCtrl : public SceneSingleton<TankWarCtrl> {
public:
    TankWarCtrl();
    ~TankWarCtrl() override;

    platform::Ref<platform::SceneObject> sceneObj; // the arena
    std::unique_ptr<TankWarVO> tankWarVO;          // null until the hero arrives, like the next one
    std::unique_ptr<TankEnemyMngr> tankEnemyMngr;

    void InitTankWar(); // the hero arrives, in his tank

    void OnFrame() override;
    void OnDestroy() override;
    FIELDS_OF(TankWarCtrl, platform::Component, sceneObj)

private:
    void Win();
    platform::Routine ShowWayHome();

    platform::Vector3 usualView_{0}; // of the play camera
};

} // namespace Tessar::TankWar
