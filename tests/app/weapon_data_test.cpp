/*
 * Checks that a weapon reads its position from the model hanging under the hand in the scene, and
 * its drop scale from its prefab. Without a model it reports an error and keeps the position it
 * had.
 */
#include "app/data/weapon_data.h"

#include <gmock/gmock.h>

#include "foundation/singleton.h"
#include "platform/scene/object.h"
#include "tests/support/log_capture.h"
#include "tests/support/world.h"

namespace Tessar {
namespace {

TEST(WeaponData, TakesItsPlaceFromTheHandInTheScene) {
    World world;
    // The number in the path is the weaponId set below; ReadNaScale gets its 2 from here.
    world.Write("Assets/Res/Prefabs/Weapon/Weapon_41051.prefab", R"({"scale": 2})");
    LogCapture log;
    auto hand = platform::SceneObject::Create("leftWeapon");
    hand->transform()->SetLocalPosition({5, 5, 5});
    WeaponData weapon;
    weapon.weaponId = 41051;
    weapon.weapponHand = WeaponHand::LEFT;
    weapon.weaponPoint = {9, 9, 9};
    weapon.ReadWeaponHandTransform();
    // The hand exists but is empty, so the old point must survive.
    EXPECT_EQ(weapon.weaponPoint, platform::Vector3(9, 9, 9));
    EXPECT_THAT(log.errors, testing::ElementsAre("武器没有正常挂载"));

    auto model = platform::SceneObject::Create("model", hand->transform());
    model->transform()->SetLocalPosition({1, 2, 3});
    weapon.ReadWeaponHandTransform();
    // The model's local position is taken, not the 5, 5, 5 of the hand.
    EXPECT_EQ(weapon.weaponPoint, platform::Vector3(1, 2, 3));
    weapon.ReadNaScale();
    EXPECT_EQ(weapon.weaponDropScale, platform::Vector3(2));
}

} // namespace
} // namespace Tessar
