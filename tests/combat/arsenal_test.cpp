// Every kind of weapon in the hero's hand, used as a player uses it.

#include "tests/combat/fight.h"
#include "tests/units/in_the_hall.h"

#include "app/data/data_loader.h"
#include "combat/magic_circle.h"
#include "combat/part.h"
#include "foundation/game_const.h"
#include "platform/physics/collider.h"
#include "services/item_vo.h"

namespace Tessar {
namespace {

struct Arsenal : InTheHall {
    platform::Ref<Target> AddTarget(platform::Vector3 position) {
        auto body = platform::SceneObject::Create("target");
        body->SetTag(GameTag::Enemy);
        body->SetLayer(GameLayer::Enemy);
        auto capsule = body->AddComponent<platform::CapsuleCollider>();
        capsule->center = {0, 0.9f, 0};
        capsule->height = 1.8f;
        capsule->radius = 0.35f;
        auto target = platform::Make<Target>();
        target->SetGameObject(body);
        target->Type = Unit::TYPE_ENEMY;
        target->Unit::InitComponents();
        target->transform()->SetPosition(position);
        target->propertyMgr = std::make_unique<Property::EnemyPropertyMgr>();
        target->propertyMgr->UnitProperty.hp = 1000;
        target->enemyData_ = std::make_shared<EnemyConfig>();
        target->bIsActive = true;
        platform::Ref<Target> added = target.get();
        EnemyManager::Instance().AddToPool(std::move(target));
        return added;
    }
};

TEST_F(Arsenal, EachKindOfWeaponHurtsWhoStandsAhead) {
    struct Case {
        int weapon;
        const char* name;
        float distance;
    };
    constexpr Case cases[] = {
        {41011, "rifle", 4},        {41011, "rifle, close", 0.75f}, {41043, "sniper rifle, close", 0.75f},
        {42011, "axe", 1.2f},       {43012, "laser flash", 4},      {43024, "held laser", 4},
        {43033, "lightning", 4},    {44012, "charged shot", 4},     {44023, "flame", 2},
        {47021, "beacon", 1.2f},
    };
    for (auto [id, name, distance] : cases) {
        SCOPED_TRACE(name);
        hero->WeaponCtrl->UninstallWeapon(WeaponCtrl::MainWeaponIndex, true);
        Frame();
        EXPECT_EQ(hero->WeaponCtrl->firePoint->ChildCount(), 0) << "the weapon before left something at the muzzle";
        hero->WeaponCtrl->GetWeapon(id);
        hero->FullEnergy();
        auto target = AddTarget(hero->transform()->position() + hero->transform()->forward() * distance);
        Seconds(0.2f);
        Key(KeySpace, true);
        Seconds(1.5f);
        Key(KeySpace, false);
        Seconds(1);
        EXPECT_FALSE(target->hits.empty());
        EXPECT_EQ(Stats().ep < hero->EpMax(), hero->EpCost() > 0) << "of " << hero->EpCost() << " for each attack";
        target->propertyMgr->UnitProperty.hp = 0;
        target->gameObject()->SetActive(false);
        Seconds(0.5f);
    }
    EXPECT_TRUE(log.errors.empty()) << log.errors.front();
}

TEST_F(Arsenal, AWeaponOnTheBackOutlivesAChangeOfTheModel) {
    hero->WeaponCtrl->UninstallWeapon(WeaponCtrl::MainWeaponIndex, true);
    hero->WeaponCtrl->GetWeapon(43024); // its emitter stands at the hero's muzzle
    if (!hero->WeaponCtrl->HasWeapon(1)) hero->WeaponCtrl->GetWeapon(41011);
    auto& weapons = *hero->WeaponCtrl;
    auto change = [&] {
        auto held = weapons.GetWeaponList()[0], other = weapons.GetWeaponList()[1];
        for (int slot : {0, 1}) weapons.UninstallWeapon(slot, false);
        weapons.InstallWeapon(0, other);
        weapons.InstallWeapon(1, held);
        Frame();
    };
    change();
    hero->ChangeCharModel(GameContext::game->config.curPlayerIndex == 1 ? 2 : 1);
    Frame();
    change();
    hero->FullEnergy();
    auto target = AddTarget(hero->transform()->position() + hero->transform()->forward() * 4.0f);
    Key(KeySpace, true);
    Seconds(1);
    Key(KeySpace, false);
    EXPECT_FALSE(target->hits.empty());
    EXPECT_TRUE(log.errors.empty()) << log.errors.front();
}

// The values that grow with a part's level all have their place in its configuration.
TEST_F(Arsenal, EveryPartFitsTheWeaponInHand) {
    auto weapon = hero->WeaponCtrl->GetCurWeapon();
    ASSERT_TRUE(weapon);
    int parts = 0;
    for (auto& item : DataLoader::Instance().GetItem()) {
        if (item->gType != ItemType::Part) continue;
        SCOPED_TRACE(item->id);
        auto part = PartHelper::CreatePart(item->id);
        ASSERT_TRUE(part);
        weapon->InstallPart(0, std::move(part));
        hero->TriggerSkill(TriggerSkillType::UseCharSkillPost, {platform::Ref<Unit>(hero)});
        Frame();
        weapon->UninstallPart(0);
        EXPECT_TRUE(hero->Skills.empty());
        ASSERT_TRUE(log.errors.empty()) << log.errors.front();
        ++parts;
    }
    EXPECT_GT(parts, 50);
    auto& circles = MagicCircleManager::Instance().magicCircles;
    EXPECT_FALSE(circles.empty()) << "one kind of part lays them";
    Seconds(11);
    EXPECT_TRUE(circles.empty());
}

TEST_F(Arsenal, AnEnergyCircleGivesAsLongAsItLasts) {
    auto circle = MagicCircleHelper::CreateMagicCircle(1, hero->transform()->position());
    ASSERT_TRUE(circle);
    for (int second : {2, 4}) {
        hero->CostEnergy(hero->EpMax());
        Seconds(2);
        EXPECT_GT(Stats().ep, 0) << "until second " << second;
    }
    Seconds(2);
    hero->CostEnergy(hero->EpMax());
    Seconds(1);
    EXPECT_EQ(Stats().ep, 0);
}

} // namespace
} // namespace Tessar
