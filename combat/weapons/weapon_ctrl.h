#pragma once
// The hero's weapons: one in hand, one on the back, five in the pack. Slots count through all of them, 0 to 6.

#include <memory>
#include <vector>

#include "combat/weapons/part.h"
#include "platform/core/ref.h"

namespace platform {
class Transform;
}

namespace Tessar {

class Pet;
class Player;
class WeaponBase;
struct ItemVo;

// A weapon in the pack.
struct WeaponPacked {
    std::shared_ptr<ItemVo> itemVo;
    std::vector<platform::Own<Part>> parts; // one for each slot; null where it is empty
    static std::shared_ptr<WeaponPacked> FromItemVo(std::shared_ptr<ItemVo> itemVo);
};

// Some of it has no caller yet.
class WeaponCtrl : public platform::Tracked {
public:
    static constexpr int WeaponNum = 2, PackWeaponNum = 5, MainWeaponIndex = 0;
    static constexpr int Slots = WeaponNum + PackWeaponNum;
    static constexpr int OpenSlots = 4; // that the player may use; a weapon he finds goes into the first free one

    explicit WeaponCtrl(platform::Ref<Player> owner) : Owner(owner) {}

    std::vector<platform::Ref<WeaponBase>> weaponList;         // in hand, on the back; null is empty
    std::vector<std::shared_ptr<WeaponPacked>> packWeaponList; // null is empty
    platform::Ref<Player> Owner;
    platform::Ref<platform::Transform> rightHandPoint, leftHandPoint, backPoint, firePoint; // bones of the hero's model

    // ---- set-up
    void UpdateWeaponTransform(); // finds the bones; again after a change of the model, before the old one goes
    void InitialWeapon();         // from the player's data
    void InitialWeapon(const std::vector<std::shared_ptr<ItemVo>>& weaponItemVos);

    // ---- in hand and on the back
    platform::Ref<WeaponBase> GetCurWeapon() const; // the one in hand, or null
    void InstallWeapon(int index, platform::Ref<WeaponBase> weapon);
    void UninstallWeapon(int index, bool destroyGameObject);
    void ResetWeapon(const std::vector<platform::Ref<WeaponBase>>& weapons);
    void ReplaceWeapon(std::shared_ptr<ItemVo> weaponVo); // builds the one in the slot that it names anew
    void UpdateWeapon(std::shared_ptr<ItemVo> weaponVo);  // likewise, and it counts as a switch: the server gave it
    void GetWeapon(int id);                               // granted without the server
    void GetWeapon(platform::Ref<WeaponBase> weapon);
    int FindEmptyWeaponIndex() const; // -1 when there is none
    void RemoveWeaponByOid(int oid);

    // ---- in the pack, by pack slot
    void EquipPackWeapons(int index, std::shared_ptr<ItemVo> packageItem);
    void PackWeaponUninstall(int index);
    void PackWeaponInstallPart(int index, std::shared_ptr<ItemVo> partVo, platform::Own<Part> part);
    void PackWeaponUninstallPart(int index, int partOid);

    // ---- pets that come with weapons, by weapon slot
    void SummomPetByWeapon(int index, std::shared_ptr<ItemVo> packageItem);
    void DesummonPetByWeapon(int petId, int index);
    void InstallPetPart(int index, int petId, platform::Ref<Part> part);
    void UninstallPetPart(int index, int petId, platform::Ref<Part> part);

    // ---- what follows from the weapon in hand
    void UpdateFirePosition(platform::Ref<WeaponBase> weapon);
    void UpdateCurWeaponProperty(platform::Ref<WeaponBase> weapon);
    void UpdateCurWeaponPartAffix(); // levels of parts have changed
    void ChangeActionToNoEgState();  // the hero's animations
    void ChangeActionByWeapon();

    // ---- main screen
    void SetMainUIPartsInfo();
    void SetWeaponEnergy(int cost);
    void UpdateSwitchBtnState();

    const std::vector<platform::Ref<WeaponBase>>& GetWeaponList() const { return weaponList; }
    const std::vector<std::shared_ptr<WeaponPacked>>& GetPackWeapons() const { return packWeaponList; }
    bool HasWeapon(int index) const;            // slots 0 and 1 only
    int SlotOf(const WeaponBase* weapon) const; // 0, 1 or -1
    static int PetIdOf(const ItemVo& weapon);   // of the pet that comes with it; 0 for none
    static void GivePartAffixes(const std::vector<platform::Own<Part>>& parts, platform::Ref<Pet> pet);
    std::vector<int> GetWeaponIds() const;               // of those two
    int GetWeaponIndexByOid(int oid) const;              // weapon slot, or -1
    std::shared_ptr<ItemVo> GetItemByOid(int oid) const; // a weapon or a part on one, or null
    std::shared_ptr<ItemVo> ItemAt(int index) const;     // of the weapon in that slot, or null

private:
    void HangOnBones();
    static bool CheckSlot(const ItemVo& item); // the slot that the server names is there
    void PutIntoPack(std::shared_ptr<ItemVo> item);
    platform::Ref<WeaponBase> MakeWeapon(std::shared_ptr<ItemVo> item) const;
    const std::vector<platform::Own<Part>>* PartsAt(int index) const; // of the weapon in that slot
};

} // namespace Tessar
