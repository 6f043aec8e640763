/*
 * Fills a unit's values from its configuration asset. The player, enemy, pet and tank managers
 * reset a base block of their own, fill it from the asset and call Recalculate; the trap manager
 * writes its attack straight into UnitProperty. For the player, UnitProperty is the base block
 * plus the share of the weapon in hand, which is swapped when the weapon changes. An asset that
 * doesn't load leaves the base block at its defaults.
 */
#include "combat/property.h"

#include <algorithm>

#include "app/data/carrier_co.h"
#include "app/data/enemy_config.h"
#include "app/data/pet_config.h"
#include "app/data/player_config.h"
#include "app/data/trap_config.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "foundation/debugger.h"
#include "services/player_vo.h"

namespace Tessar::Property {

namespace {

std::string Path(const char* kind, int id) { return fmt::format("Prefabs/Config/{}{}.asset", kind, id); }

template <class Config> auto Load(const char* kind, int id) {
    return ResourceManager::Instance().SyncLoad<Config>(Path(kind, id), 0, true);
}

} // namespace

void PropertyMgr::InitByUnitId(int) {
    UnitProperty = {};
    Recalculate();
}

void PlayerPropertyMgr::InitByUnitId(int id) {
    PlayerProperty = {};
    // Forgets the old weapon first, or Recalculate would add its share to the new values.
    WeaponProperty.reset();
    if (auto config = Load<PlayerConfig>("Player/PlayerConfig", id)) {
        auto& from = config->playerProperty;
        PlayerProperty.tnSpd = GameContext::game->config.turnSpeed;
        PlayerProperty.mvSpd = from.moveSpeed;
        PlayerProperty.atk = from.atk;
        auto account = GameContext::playerData ? *GameContext::playerData : PlayerVo();
        // The higher of configuration and account counts, 120 out of 100 and 120, and the unit
        // starts with full points.
        PlayerProperty.hp = PlayerProperty.hpMax = std::max(from.hp, account.hp);
        PlayerProperty.es = PlayerProperty.esMax = std::max(from.shild, account.es);
        PlayerProperty.ep = PlayerProperty.epMax = from.energy;
        PlayerProperty.weight = 1;
    }
    // Outside the condition, so that a failed load also clears the previous values from
    // UnitProperty.
    Recalculate();
}

void PlayerPropertyMgr::Recalculate() {
    UnitProperty = PlayerProperty;
    // UnitProperty has just been overwritten and holds no weapon share. The exchange empties
    // WeaponProperty, so UpdateWeapon adds the share without first subtracting one that is no
    // longer there.
    UpdateWeapon(std::exchange(WeaponProperty, std::nullopt));
}

// Takes off the old share and adds the new one: mvSpd 4 with an old share of -1 goes back to 5,
// then to 5.5 with a new share of 0.5. energyCost is replaced instead of summed, and is 0 without
// a weapon.
void PlayerPropertyMgr::UpdateWeapon(const std::optional<Property::WeaponProperty>& weapon) {
    auto add = [this](const Property::WeaponProperty& share, float sign) {
        UnitProperty.tnSpd += sign * share.tnSpd;
        UnitProperty.mvSpd += sign * share.mvSpd;
        UnitProperty.viewRg += sign * share.viewRg;
    };
    if (WeaponProperty) add(*WeaponProperty, -1);
    WeaponProperty = weapon;
    UnitProperty.energyCost = weapon ? weapon->energyCost : 0;
    if (weapon) add(*weapon, 1);
}

void EnemyPropertyMgr::InitByUnitId(int id) {
    EnemyProperty = {};
    if (auto config = Load<EnemyConfig>("Enemy/", id)) {
        auto& from = config->enemyProperty;
        EnemyProperty.tnSpd = GameContext::game->config.turnSpeed;
        EnemyProperty.mvSpd = from.enemySpeed;
        EnemyProperty.hp = EnemyProperty.hpMax = platform::ToInt(from.enemyHp);
        EnemyProperty.atk = platform::ToInt(from.enemyAtk);
        // Attacks per second: an interval of 0.5 s gives 2. The interval must not be 0.
        EnemyProperty.atkSpd = 1 / from.enemyAtkInterval;
        EnemyProperty.weight = from.enemyWeight;
        EnemyProperty.atkRg = from.enemyAtkRange;
        EnemyProperty.viewRg = from.enemyViewRange;
        EnemyProperty.safeRg = from.enemySafeRange;
    }
    Recalculate();
}

void PetPropertyMgr::InitByUnitId(int id) {
    PetProperty = {};
    if (auto config = Load<PetConfig>("Pet/", id)) {
        PetProperty.tnSpd = GameContext::game->config.turnSpeed;
        PetProperty.mvSpd = config->moveSpeed;
        PetProperty.hp = PetProperty.hpMax = config->petHp;
        PetProperty.atk = config->petAtk;
        PetProperty.atkSpd = 1 / config->atkInterval;
        PetProperty.weight = config->weight;
        PetProperty.atkRg = config->atkRange;
        PetProperty.viewRg = config->veiwRange;
    }
    Recalculate();
}

void TankEnemyPropertyMgr::InitByUnitId(int id) {
    TankEnemyProperty = {};
    if (auto config = Load<Carrier::CarrierCo>("Carrier/", id)) {
        TankEnemyProperty.mvSpd = config->carrierSpd;
        TankEnemyProperty.hp = config->carrierHp;
        TankEnemyProperty.tnSpd = config->carrierRotateSped;
    }
    Recalculate();
}

void TrapPropertyMgr::InitByUnitId(int id) {
    // Comes first because it resets UnitProperty, which would wipe the attack set below.
    PropertyMgr::InitByUnitId(id);
    if (auto config = Load<TrapConfig>("Trap/", id)) UnitProperty.atk = config->attack;
    else utils::Debugger::LogError("{0}路径不存在", Path("Trap/", id));
}

} // namespace Tessar::Property
