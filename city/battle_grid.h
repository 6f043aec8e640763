#pragma once

#include <any>
#include <optional>
#include <string>
#include <utility>

#include "city/city_vo.h"
#include "platform/scene/object.h"

namespace Tessar::OpenCity {

class CityAreaBattleCtrl;

enum class BattleGridType { NormalBattleGrid, SpBattleGrid, SpBattleGridEx, BossBattleGrid };

// A place of the city that is fought for once: some cells of street, or the ground of a boss.
class ICityBattleGrid : public platform::Tracked {
public:
    ICityBattleGrid(const AreaBlockVo& area, Pt pt, CityAreaBattleCtrl& owner, BattleGridType type)
        : areaBlock(area), pt(pt), battleGridType(type), owner(owner) {}

    AreaBlockVo areaBlock;
    Pt pt; // its cell, or that of the leader of several
    BattleGridType battleGridType;
    platform::Ref<platform::SceneObject> battleGridObj;     // stands in its middle
    platform::Ref<platform::SceneObject> enterCheckTrigger; // the hero who comes here starts the fight
    bool isActive = false;                                  // it may be fought for again. So far none is
    bool isInBattle = false;

    virtual bool needBattle() = 0;              // whether the hero who comes has to fight. May differ each time
    virtual bool hasCreateAllEnemy() const = 0; // nobody else will come
    // Opposite corners of the ground that its barriers close in; none without them.
    virtual std::optional<std::pair<platform::Vector3, platform::Vector3>> Bounds() const { return {}; }
    virtual void EnterBattleGrid() = 0;
    virtual void StayBattleGrid() {}    // each frame of the fight
    virtual void ExiteBattleGrid() = 0; // it is won
    virtual void RecoverBattleGrid() {} // opens it again. So far nothing calls this
    virtual void ActiveBattleGrid() { isActive = true; }
    virtual void InactiveBattleGrid() { isActive = false; }

protected:
    void MakeObject(const std::string& name, platform::Vector3 middle);
    void WatchTrigger(); // tells the owner when the hero comes

    CityAreaBattleCtrl& owner;

private:
    void OnTrigger(const std::any&, platform::Ref<platform::Collider> other);
};

} // namespace Tessar::OpenCity
