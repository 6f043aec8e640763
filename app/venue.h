#pragma once
// What a fight asks of the place where it is fought. Each place's folder answers in its venue.cpp. What stands in
// app/venue.cpp holds for the hall, and wherever a place has no answer of its own.

#include <memory>
#include <optional>
#include <vector>

#include "platform/core/delegate.h"
#include "platform/core/math.h"
#include "platform/core/ref.h"

namespace platform {
struct Transform;
}

namespace Tessar {

class Boss_Common;
class Enemy;
struct EnemyDifficultyCo;

// A place keeps nothing here: it only knows whom to ask.
class Venue {
public:
    using Points = std::vector<platform::Ref<platform::Transform>>;

    static const Venue& Here(); // by GameContext::curScene

    // ---- who fights

    virtual void Join(Enemy&) const {} // it appears, and belongs to the present fight
    // How much stronger than its configuration it is; null for not at all. Warnings follow the run instead
    // (DifficultyHelper::GetRunEnemyDifficultyCo), also where a place has a difficulty of its own.
    virtual std::shared_ptr<const EnemyDifficultyCo> Difficulty(int enemyId) const;
    virtual int BossId() const { return 0; }                 // of the boss that the hero has to do with, 0 for none
    virtual int MostArrows(const Enemy&) const { return 0; } // arrows point to it while no more than so many fight

    // ---- how it ends

    virtual void EnemyLeft() const {}              // some have gone, a frame ago: the next wave, or the end
    virtual void BossFalls() const {}              // he has no life left,
    virtual void BossBeaten(Boss_Common&) const {} // and lies there: with the last of them the fight is won
    // Then the way out opens, or the story goes on. True when that takes care of his body.
    virtual bool GoOn(Boss_Common&, const platform::Action& removeBody) const;
    virtual void Leave() const {} // the hero goes: a boss without life is beaten, though still falling
    virtual platform::Ref<platform::Transform> Grave(const Boss_Common&) const; // his remains belong to it; or null
    virtual platform::Ref<platform::Transform> Stage(const Boss_Common& boss) const {
        return Grave(boss);
    }                                                   // his changes
    virtual bool WatchesChange() const { return true; } // the hero stands still meanwhile, and nothing hurts him

    // ---- what is left behind

    virtual void DropLoot(Enemy&, platform::Vector3 position) const;
    virtual void DropBossLoot(Boss_Common&, platform::Vector3 position) const;

    // ---- the ground

    virtual bool IsClosed(const Enemy&) const { return false; } // nobody gets out of its fight, so it finds the hero
    virtual std::optional<Points> EnemyPoints() const; // where they may appear. Nothing, which is logged, without any
    virtual platform::Vector3 KeepInside(platform::Vector3 place) const { return place; } // back from behind a wall
    virtual bool IsInFight(platform::Vector3) const { return true; } // who appears there can take part

private:
    static const Venue& Dungeon(); // dungeon/venue.cpp
    static const Venue& City();    // city/venue.cpp
    static const Venue& Arena();   // guide/venue.cpp, like the next
    static const Venue& Training();
    static const Venue& Tutorial();
};

} // namespace Tessar
