#pragma once

#include <memory>
#include <vector>

#include "foundation/singleton.h"

namespace Tessar {

struct ItemVo;
namespace Network {
struct ProtoWrapper;
}
namespace Proto {
struct ItemPo;
struct PackPo;
struct UpdateItemPo;
struct WeaponMovePo;
enum class WeaponPosTypePo : int8_t;
} // namespace Proto

// What the player does with his items. Each request (Tos) changes nothing by itself; its answer (Toc) brings pack,
// weapons and panels up to date, or tells why not.
class PackCtrl : public Singleton<PackCtrl> {
public:
    using Answer = const Network::ProtoWrapper&;

    void Init(); // from now on pushes are heard

    // ---- news of items
    void TocUpdatePack(Answer wrapper);
    void UpdatePack(const Proto::PackPo& packPo);                    // other cells stay as they are
    std::shared_ptr<ItemVo> UpdateItem(const Proto::ItemPo& itemPo); // into its cell
    void TakeUpdate(const Proto::UpdateItemPo& update);              // the purse and the items that changed with it
    void SyncCheckRedPoint();                                        // the marks on the main screen's pack key

    // ---- items
    void TosGetItem(const ItemVo& item); // found or bought in a run
    void TosGetGold(int gold);           // picked up, or paid when below 0; 0 only asks how much there is
    void TosDiscardItem(int oid, int num);
    void TosSellItem(int oid, int num);
    void TosGetDay2Award();
    void TosArrangePack();
    void TocGetItem(Answer wrapper);
    void TocGetGold(Answer wrapper);
    void TocDiscardItem(Answer wrapper);
    void TocSellItem(Answer wrapper);
    void TocGetDay2Award(Answer wrapper);
    void TocArrangePack(Answer wrapper);

    // ---- weapons and their parts, in pack_weapons.cpp
    // Cells are those of the pack or the hero's weapon slots. `tagCellIndex` is the cell of the pack panel over which
    // the weapon was let go, -1 for none.
    void TosMoveWeapon(int srcWeaponOid, Proto::WeaponPosTypePo srcType, int srcCellId,
                       Proto::WeaponPosTypePo dstWeaponType, int dstCellId, int tagCellIndex);
    void TosSwitchWeapon(); // the weapons in hand and on the back change places when the answer comes
    void TosUpgradeWeapon(int scrOid, const std::vector<int>& materialOids);
    void TosInlayPart(int partOid, int weaponOid, int targetCellId);
    void TosUpgradePart(int weaponOid, int partOid, const std::vector<int>& materialOids); // weapon 0: in the pack
    void TosUnloadPart(int weaponOid, int partOid);
    void TocMoveWeapon(Answer wrapper);
    void TocSwitchWeapon(Answer wrapper);
    void TocUpgradeWeapon(Answer wrapper);
    void TocInlayPart(Answer wrapper);
    void TocUpgradePart(Answer wrapper);
    void TocUnloadPart(Answer wrapper);

private:
    void TakeUpgraded(int oid, const std::shared_ptr<ItemVo>& weapon);
    void TakeUpgraded(const std::shared_ptr<ItemVo>& weapon, const std::shared_ptr<ItemVo>& part);
    void SetCount(int oid, int left); // an item is used up at 0
};

} // namespace Tessar
