/*
 * Builds a hit out of parts and adds it up element by element. CalcDamageResult folds the parts
 * into one result for each element, and the totals are drawn from those results. The Elements
 * table ties an element to its fields, so that sums, rolls and totals are plain loops over it.
 * SetProp has to come before UpdateCrit, which rolls by the chances it brings in, and DamageOf
 * needs a sum made after the last part was added.
 */
#include "combat/damage.h"

#include <algorithm>

#include "foundation/math_utils.h"
#include "platform/core/random.h"

namespace Tessar::Battle {
namespace {

// The fields of each element, in the order in which elements are always gone through.
struct ElementFields {
    DamageAttr attr;
    int DamageProperty::*atk;
    int DamageProperty::*debuff;
    int DamageProperty::*store;
    float DamageProperty::*crit;
    float DamageProperty::*critAtk;
    DamageResultUnit DamageResult::*result;
    bool Damage::*isCrit;
};

// Field names are pasted together from the element's name, so a new element needs fields of the
// same pattern in DamageProperty, DamageResult and Damage.
#define ELEMENT(Name, name)                                                                                            \
    {                                                                                                                  \
        DamageAttr::Name, &DamageProperty::atk_##name, &DamageProperty::atk_debuff_##name,                             \
            &DamageProperty::atk_store_##name, &DamageProperty::crit_##name, &DamageProperty::crit_atk_##name,         \
            &DamageResult::name, &Damage::is_crit_##name                                                               \
    }
// FieldsOf uses the enum's value as an index here, so the rows have to keep the order of
// DamageAttr.
constexpr ElementFields Elements[] = {ELEMENT(None, none), ELEMENT(Fire, fire), ELEMENT(Ice, ice),
                                      ELEMENT(Poison, poison), ELEMENT(Lightning, lightning)};
#undef ELEMENT

const ElementFields& FieldsOf(DamageAttr attr) { // unknown elements count as none
    auto index = static_cast<size_t>(attr);
    // A negative value turns into a huge index and so ends up at none too.
    return Elements[index < std::size(Elements) ? index : 0];
}

} // namespace

// ---- DamageProperty

DamageProperty operator+(const DamageProperty& a, const DamageProperty& b) {
    DamageProperty sum = a;
    for (auto& element : Elements) {
        sum.*element.atk += b.*element.atk;
        sum.*element.debuff += b.*element.debuff;
        sum.*element.store += b.*element.store;
        sum.*element.crit += b.*element.crit;
        // Chances of 0.1 and 0.2 add up to 0.3, but bonuses of 0.5 and 0.8 give 0.8.
        sum.*element.critAtk = std::max(a.*element.critAtk, b.*element.critAtk);
    }
    return sum;
}

void DamageProperty::AddAtk(DamageAttr attr, int atk, bool checkDebuff) {
    auto& element = FieldsOf(attr);
    // With the check, -5 goes to the debuff and leaves an attack of 10 alone; without it the
    // attack itself drops to 5.
    this->*(atk < 0 && checkDebuff ? element.debuff : element.atk) += atk;
}

void DamageProperty::AddStoreAtk(DamageAttr attr, int atk) { this->*FieldsOf(attr).store += atk; }

void DamageProperty::AddCrit(DamageAttr attr, float crit, float crit_atk) {
    auto& element = FieldsOf(attr);
    this->*element.crit += crit;
    this->*element.critAtk = std::max(this->*element.critAtk, crit_atk);
}

int DamageProperty::TotalDamage() const {
    int total = 0;
    for (auto& element : Elements) total += this->*element.atk + this->*element.debuff;
    return total;
}

// Each of the two drops values of the other sign: for 5 and -3 this gives 5, and DebuffIntFormula
// gives -3.
int DamageProperty::BuffIntFormula(int a, int b) { return std::max(a, 0) + std::max(b, 0); }
int DamageProperty::DebuffIntFormula(int a, int b) { return std::min(a, 0) + std::min(b, 0); }

// ---- Damage: building

Damage& Damage::AddOne(int value, DamageAttr damageType) {
    damages.push_back({value, 0, damageType});
    return *this;
}

void Damage::AddStore(int value, DamageAttr damageType) { damages.push_back({0, value, damageType}); }

Damage& Damage::SetProp(const Battle::DamageProperty& dmgProperty) {
    DamageProperty = DamageProperty + dmgProperty;
    // The sum keeps the old time of its left side, so the new one is copied over by hand.
    DamageProperty.readyTime = dmgProperty.readyTime;
    for (auto& element : Elements) {
        // The parts come from the argument and not from the sum above, so what was there before is
        // not added twice. A zero makes no part.
        if (dmgProperty.*element.atk > 0) AddOne(dmgProperty.*element.atk, element.attr);
        if (dmgProperty.*element.debuff < 0) AddOne(dmgProperty.*element.debuff, element.attr);
        if (dmgProperty.*element.store > 0) AddStore(dmgProperty.*element.store, element.attr);
    }
    return *this;
}

Damage& Damage::UpdateCrit() {
    for (auto& element : Elements) {
        float chance = DamageProperty.*element.crit;
        // An element without a chance draws no random number, and a critical from an earlier roll
        // is cleared.
        this->*element.isCrit = chance > 0 && platform::random::Value() < chance;
    }
    return *this;
}

Damage& Damage::SetSource(platform::Ref<Unit> unit) {
    source = unit;
    return *this;
}
Damage& Damage::SetCloseAttack(bool closeAttack) {
    CloseAttack = closeAttack;
    return *this;
}
Damage& Damage::SetShock(int force) {
    shock = force;
    return *this;
}
Damage& Damage::SetHurtDir(platform::Vector3 direction) {
    hurtDir = direction;
    return *this;
}
Damage& Damage::SetAttackId(uint32_t id) {
    attackId = id;
    return *this;
}

bool Damage::HasGUID(uint32_t guid) const { return std::ranges::find(_attackees, guid) != _attackees.end(); }
void Damage::AddGUID(uint32_t guid) {
    if (!HasGUID(guid)) _attackees.push_back(guid);
}

// ---- Damage: results

void Damage::CalcDamageResult() {
    // Starting from zero lets this run any number of times without counting a part twice.
    DamageResult = {};
    for (auto& part : damages) {
        auto& unit = DamageResult.*FieldsOf(part.type).result;
        (part.value < 0 ? unit.debuff_value : unit.value) += part.value;
        unit.store_value += part.store_value;
    }
    for (auto& element : Elements) {
        auto& unit = DamageResult.*element.result;
        // Parts of 10 and -4 with a charge of 3 make 9.
        unit.result = unit.value + unit.debuff_value + unit.store_value;
    }
}

bool Damage::HasDamageAttr(DamageAttr attr) {
    CalcDamageResult();
    // Charge counts and debuffs take away, so an element whose attack is cancelled out is not
    // present.
    return (DamageResult.*FieldsOf(attr).result).result > 0;
}

DamageAttr Damage::GetMainDamageAttr() {
    CalcDamageResult();
    // The order of the table decides, not the amount: 1 of fire beside 50 of ice gives Fire.
    for (auto& element : Elements)
        if (element.attr != DamageAttr::None && (DamageResult.*element.result).result > 0) return element.attr;
    return DamageAttr::None;
}

platform::Color Damage::GetColor() { return ColorOf(GetMainDamageAttr()); }

platform::Color Damage::ColorOf(DamageAttr attr) {
    switch (attr) {
    case DamageAttr::Fire: return {1, 0, 0, 1};
    case DamageAttr::Ice: return {0, 0, 1, 1};
    case DamageAttr::Poison: return {0, 1, 0, 1};
    case DamageAttr::Lightning: return {1, 0, 1, 1};
    // Leaves the switch for the white below, which values outside the enum get as well.
    case DamageAttr::None: break;
    }
    return {1, 1, 1, 1};
}

int Damage::DamageOf(DamageAttr attr) const {
    auto& element = FieldsOf(attr);
    int result = (DamageResult.*element.result).result;
    if (result <= 0) return 0; // a debuff never takes from other elements
    if (!(this->*element.isCrit)) return result;
    // The bonus comes on top of the hit: 10 with a bonus of 0.5 makes 10 + 5 = 15. It applies to
    // the whole result, charge included.
    return result + MathUtils::RoundToInt(static_cast<float>(result) * DamageProperty.*element.critAtk);
}

int Damage::CalcTotalDamage() {
    CalcDamageResult();
    int total = 0;
    // Elements are cut off at 0 one by one, so fire at -4 beside ice at 10 totals 10 and not 6.
    for (auto& element : Elements) total += DamageOf(element.attr);
    return total;
}

int Damage::CalcFullDamage() {
    CalcDamageResult();
    int total = 0;
    for (auto& element : Elements) total += std::max((DamageResult.*element.result).value, 0);
    return total;
}

int Damage::CalcStoreDamage() {
    CalcDamageResult();
    int total = 0;
    for (auto& element : Elements) total += std::max((DamageResult.*element.result).store_value, 0);
    return total;
}

float Damage::CalcCritDamage() {
    CalcDamageResult();
    float total = 0;
    for (auto& element : Elements) {
        int value = (DamageResult.*element.result).value;
        // Goes by the chance and not by the roll or the bonus: 20 with a chance of 0.25 counts as
        // 5.
        if (value >= 1) total += static_cast<float>(value) * DamageProperty.*element.crit;
    }
    return total;
}

} // namespace Tessar::Battle
