/*
 * Copies the placement of a weapon from the open scene, or its size from its template, into the
 * fields of a WeaponData. Three of the methods share one helper and differ in the mount they name
 * and the fields they fill. The fourth loads the weapon's template and takes nothing but the
 * scale.
 */
#include "app/data/weapon_data.h"

#include "app/resource_manager.h"
#include "platform/assets/template.h"
#include "platform/core/log.h"
#include "platform/scene/scene.h"

namespace Tessar {
namespace {

// What hangs first at a mount of the scene.
void ReadFirstChild(const char* mountName, platform::Vector3& position, platform::Vector3& angles,
                    platform::Vector3& scale) {
    auto mount = platform::scenes::FindActive(mountName);
    auto child = mount ? mount->transform()->GetChild(0) : nullptr;
    // Nothing has been written at this point, so the record keeps its former placement.
    if (!child) return platform::log::Error("武器没有正常挂载");
    position = child->localPosition();
    angles = child->localEulerAngles();
    scale = child->localScale();
}

} // namespace

void WeaponData::ReadWeaponHandTransform() {
    ReadFirstChild(weapponHand == WeaponHand::LEFT ? "leftWeapon" : "rightWeapon", weaponPoint, weaponEulerAngle,
                   weaponScale);
}
void WeaponData::ReadBackWeaponTransform() {
    ReadFirstChild("BackPoint", weaponBackPoint, weaponBackEulerAngle, weaponBackScale);
}
void WeaponData::SaveInlayStateTransform() {
    ReadFirstChild("WeaponContainer", weaponInlayPos, weaponInlayEulerAngle, weaponInlayScale);
}
void WeaponData::ReadNaScale() {
    auto weapon = ResourceManager::Instance().SyncLoad<platform::Template>(
        fmt::format("Prefabs/Weapon/Weapon_{}.prefab", weaponId));
    if (weapon) weaponDropScale = weapon->object()->transform()->localScale();
}

} // namespace Tessar

RECORD(Tessar::WeaponData)
