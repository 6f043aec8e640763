#include <climits>

#include <gtest/gtest.h>

#include "combat/damage.h"

namespace Tessar::Battle {
namespace {

TEST(Damage, SumsElementsWithDebuffsChargeAndCriticals) {
    DamageProperty offence;
    offence.atk_ice = 100;
    offence.atk_debuff_ice = -130; // more than there is: no damage, but nothing taken from others either
    offence.atk_poison = 15;
    offence.crit_poison = 2; // certain
    offence.crit_atk_poison = 0.5f;
    offence.atk_store_fire = 40;
    Damage hit;
    hit.SetProp(offence).UpdateCrit();
    EXPECT_EQ(hit.CalcTotalDamage(), 40 + 15 + 8); // 7.5 rounds away from zero
    EXPECT_EQ(hit.CalcFullDamage(), 115);
    EXPECT_EQ(hit.CalcStoreDamage(), 40);
    EXPECT_FLOAT_EQ(hit.CalcCritDamage(), 30);
    EXPECT_EQ(hit.GetMainDamageAttr(), DamageAttr::Fire);
    EXPECT_FALSE(hit.HasDamageAttr(DamageAttr::Ice));
    hit.AddOne(7, static_cast<DamageAttr>(9)); // an unknown element counts as none
    EXPECT_EQ(hit.DamageResult.none.value, 0);
    EXPECT_TRUE(hit.HasDamageAttr(DamageAttr::None));
}

TEST(Damage, AbsurdTotalsWrapRound) { // the sanitizer reports them where they are not meant to
    Damage hit;
    hit.AddOne(INT_MAX, DamageAttr::Fire).AddOne(INT_MAX, DamageAttr::Ice);
    EXPECT_EQ(hit.CalcTotalDamage(), -2);
}

TEST(Damage, OffencesAddButForTheLargerCriticalBonus) {
    DamageProperty a, b;
    a.AddAtk(DamageAttr::Fire, -5, true);
    a.AddCrit(DamageAttr::Fire, 0.1f, 0.5f);
    a.readyTime = 3;
    b.AddAtk(DamageAttr::Fire, 20, true);
    b.AddCrit(DamageAttr::Fire, 0.2f, 0.2f);
    auto sum = a + b;
    EXPECT_EQ(sum.atk_fire, 20);
    EXPECT_EQ(sum.atk_debuff_fire, -5);
    EXPECT_EQ(sum.TotalDamage(), 15);
    EXPECT_FLOAT_EQ(sum.crit_fire, 0.3f);
    EXPECT_FLOAT_EQ(sum.crit_atk_fire, 0.5f);
    EXPECT_FLOAT_EQ(sum.readyTime, 3);
}

} // namespace
} // namespace Tessar::Battle
