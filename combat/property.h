#pragma once
// The numbers of a unit. Its manager copies them from the configuration; from then on the game uses the copy.

#include <optional>

namespace Tessar::Property {

struct UnitProperty {
    int hp = 0, hpMax = 0; // hit points, and their most before buffs
    int ep = 0, epMax = 0; // energy
    int energyCost = 0;    // energy for each attack, before buffs
    int es = 0, esMax = 0; // energy shield
    int atk = 0;
    float atkSpd = 0;       // attacks a second; infinite without an interval
    float atkRg = 0;        // distance
    float mvSpd = 0;        // units a second, before buffs
    float tnSpd = 0;        // degrees a second
    float weight = 0;       // resists being pushed
    float viewRg = 0;       // how far it looks for targets
    float safeRg = 0;       // distance that an enemy keeps from its target
    float critRate = 0;     // chance, a fraction
    float critAtkRate = 0;  // extra damage, a fraction
    float hpAbsorbRate = 0; // chances and amounts of what a kill brings
    int hpAbsorbValue = 0;
    float epAbsorbRate = 0;
    int epAbsorbValue = 0;
    float wealthRate = 0;
    int wealthValue = 0;
};

struct PlayerProperty : UnitProperty {};
struct EnemyProperty : UnitProperty {};
struct PetProperty : UnitProperty {};
struct TankEnemyProperty : UnitProperty {};
struct WeaponProperty : UnitProperty {}; // of the weapon in hand

// Without configuration asset, a unit has no stats at all: everything is 0.
class PropertyMgr {
public:
    virtual ~PropertyMgr() = default;

    Property::UnitProperty UnitProperty; // as they are now

    virtual void InitByUnitId(int id); // fresh stats, at their full
    virtual void Recalculate() {}      // puts the configured stats back
};

class PlayerPropertyMgr : public PropertyMgr {
public:
    Property::PlayerProperty PlayerProperty;                // as configured, like the base records of the others
    std::optional<Property::WeaponProperty> WeaponProperty; // its attack and criticals are read here

    void InitByUnitId(int id) override;
    void Recalculate() override;
    void UpdateWeapon(const std::optional<Property::WeaponProperty>& weapon); // takes the place of the previous one
};

class EnemyPropertyMgr : public PropertyMgr {
public:
    Property::EnemyProperty EnemyProperty;
    void InitByUnitId(int id) override;
    void Recalculate() override { UnitProperty = EnemyProperty; }
};

class PetPropertyMgr : public PropertyMgr {
public:
    Property::PetProperty PetProperty;
    void InitByUnitId(int id) override;
    void Recalculate() override { UnitProperty = PetProperty; }
};

class TankEnemyPropertyMgr : public PropertyMgr {
public:
    Property::TankEnemyProperty TankEnemyProperty;
    void InitByUnitId(int id) override;
    void Recalculate() override { UnitProperty = TankEnemyProperty; }
};

class TrapPropertyMgr : public PropertyMgr {
public:
    void InitByUnitId(int id) override;
};

} // namespace Tessar::Property
