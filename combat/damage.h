#pragma once
// One hit on its way from attacker to target.

#include <any>
#include <optional>
#include <vector>

#include "combat/damage_attr.h"
#include "platform/core/math.h"
#include "platform/core/ref.h"

namespace Tessar {
class Unit;
}

namespace Tessar::Battle {

// An attacker's offence, element by element. Chances and bonuses are fractions.
struct DamageProperty {
    int atk_none = 0, atk_fire = 0, atk_ice = 0, atk_poison = 0, atk_lightning = 0;
    // Never above 0.
    int atk_debuff_none = 0, atk_debuff_fire = 0, atk_debuff_ice = 0, atk_debuff_poison = 0, atk_debuff_lightning = 0;
    // Of a charged shot.
    int atk_store_none = 0, atk_store_fire = 0, atk_store_ice = 0, atk_store_poison = 0, atk_store_lightning = 0;
    // Chances, and the extra damage.
    float crit_none = 0, crit_fire = 0, crit_ice = 0, crit_poison = 0, crit_lightning = 0;
    float crit_atk_none = 0, crit_atk_fire = 0, crit_atk_ice = 0, crit_atk_poison = 0, crit_atk_lightning = 0;
    float readyTime = 0; // seconds; travels with the offence for skills that ask for it

    // Sums, but for the larger critical bonus of each element. Keeps a's `readyTime`.
    friend DamageProperty operator+(const DamageProperty& a, const DamageProperty& b);
    void AddAtk(DamageAttr attr, int atk, bool checkDebuff); // a negative one becomes a debuff when asked to
    void AddStoreAtk(DamageAttr attr, int atk);
    void AddCrit(DamageAttr attr, float crit, float crit_atk); // the larger bonus stays
    int TotalDamage() const;                                   // attacks and debuffs

    // To fold buffs with: what strengthens, and what weakens.
    static int BuffIntFormula(int a, int b);
    static int DebuffIntFormula(int a, int b);
};

struct DamageUnit {
    int value = 0;       // below 0 it weakens its element
    int store_value = 0; // from charging
    DamageAttr type = DamageAttr::None;
};

struct DamageResultUnit {
    int value = 0, debuff_value = 0, store_value = 0;
    int result = 0; // their sum
};

struct DamageResult {
    DamageResultUnit none, fire, ice, poison, lightning;
};

// Some of it has no caller yet.
class Damage {
public:
    std::vector<DamageUnit> damages;             // in the order in which they were added
    Battle::DamageProperty DamageProperty;       // what criticals are taken from
    Battle::DamageProperty NatureDamageProperty; // the attacker's offence without buffs
    Battle::DamageResult DamageResult;           // as of the last question
    bool is_crit_none = false, is_crit_fire = false, is_crit_ice = false, is_crit_poison = false,
         is_crit_lightning = false;
    platform::Ref<Unit> source; // whose hit it is
    int shock = 0;              // knock-back force
    std::optional<platform::Vector3> hurtDir;
    uint32_t attackId = 0; // the volley it belongs to; 0 for none
    bool CloseAttack = false;

    // These build a hit and return it.
    Damage& AddOne(int value, DamageAttr damageType);
    Damage& SetProp(const Battle::DamageProperty& dmgProperty); // once, on a fresh hit
    Damage& UpdateCrit();                                       // rolls each element that has a chance
    Damage& SetSource(platform::Ref<Unit> unit);
    Damage& SetCloseAttack(bool closeAttack);
    Damage& SetShock(int force);
    Damage& SetHurtDir(platform::Vector3 direction);
    Damage& SetAttackId(uint32_t id);
    void AddStore(int value, DamageAttr damageType);

    static platform::Color ColorOf(DamageAttr attr); // of damage numbers

    // Which units it has been applied to.
    bool HasGUID(uint32_t guid) const;
    void AddGUID(uint32_t guid);

    // Each of these sums the parts up anew.
    void CalcDamageResult();
    bool HasDamageAttr(DamageAttr attr);
    DamageAttr GetMainDamageAttr(); // the first element present; None only when there is no other
    platform::Color GetColor();     // of the damage number, by the main element
    int CalcTotalDamage();          // with criticals
    int CalcFullDamage();           // without them, debuffs and charge
    int CalcStoreDamage();
    float CalcCritDamage(); // attack weighted by its critical chance

    int DamageOf(DamageAttr attr) const; // of one element, with its critical, as of the last sum; never below 0

private:
    std::vector<uint32_t> _attackees;
};

} // namespace Tessar::Battle
