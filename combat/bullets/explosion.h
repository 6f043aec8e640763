#pragma once

#include "combat/bullets/bullet_group.h"

namespace Tessar {

// Bullets that burst where they end.
class ExploreGroup : public BulletGroup {
public:
    int exploreAttack = 0;
    int exploreShock = 0; // knock-back force on enemies
    float exlporeRange = 0;
    platform::AssetRef<platform::Template> exEffect{"Prefabs/Effect/bomb.prefab"};
    float exploreDelay = 0;  // seconds from a bullet's end to the blast
    bool isExplored = false; // a blast is to come
    float exTime = 0;        // seconds that it has waited
    platform::Vector3 exlporePos{0};

    void StartMove() override;
    void BulletUpdate() override;
    void OnBulletDisable(platform::Ref<Bullet> bullet) override;

    FIELDS_OF(ExploreGroup, BulletGroup, exploreAttack, exploreShock, exlporeRange, exEffect, exploreDelay)

private:
    void ExploreDamage();
};

enum class FixedExploreState { Ready, BulletWait, BulletAnim, StartExplore, Damaged, Destroy };

// Shows the group's bullets before the blast. Times are seconds.
struct FixedExploreBulletControl {
    bool useControl = false;
    float activeDelay = 0;    // until they appear
    float disactiveDelay = 0; // until they go again
    FIELDS(FixedExploreBulletControl, useControl, activeDelay, disactiveDelay)
};

// A blast on the spot, after a warning.
class FixedExploreGroup : public BulletGroup {
public:
    int exploreAttack = 0;
    int exploreShock = 0; // knock-back force on enemies
    float exlporeRange = 0;
    float readyDelay = 0; // seconds that the warning shows
    platform::Ref<platform::SceneObject> warningEffect;
    FixedExploreBulletControl bulletExtraControl;
    platform::AssetRef<platform::Template> exEffect{"Prefabs/Effect/bomb.prefab"};
    float exploreDelay = 0; // seconds from the effect to the damage
    FixedExploreState state = FixedExploreState::Ready;
    float exTime = 0; // seconds in the present state
    platform::Vector3 exlporePos{0};

    void StartMove() override;
    void DoFixedUpdate() override;
    void OnStart() override; // one that stands in a scene shows its warning

    FIELDS_OF(FixedExploreGroup, BulletGroup, exploreAttack, exploreShock, exlporeRange, readyDelay, warningEffect,
              bulletExtraControl, exEffect, exploreDelay)

private:
    bool Passed(float seconds); // in this state; what is left over counts for the next
    void ShowBullets(bool on);
    void EndWarning();
    void EndBulletWait();
    void StartExplore();
};

} // namespace Tessar
