#pragma once

#include <memory>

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
}

// Brings the server's news of the player's items into the pack.
class PackCtrl : public Singleton<PackCtrl> {
public:
    void Init(); // from now on pushes are heard
    void TocUpdatePack(const Network::ProtoWrapper& wrapper);
    void UpdatePack(const Proto::PackPo& packPo);                // other cells stay as they are
    std::shared_ptr<ItemVo> UpdateItem(const Proto::ItemPo& itemPo); // into its cell

    void TakeUpdate(const Proto::UpdateItemPo& update);          // the purse and the items that changed with it

    void TosGetItem(const ItemVo& item);                         // found or bought in a run
    void TocGetItem(const Network::ProtoWrapper& wrapper);
    void TosGetGold(int gold);                                   // likewise
    void TocGetGold(const Network::ProtoWrapper& wrapper);

    void TosGetDay2Award(); // waits in the hall from the second day on
    void TocGetDay2Award(const Network::ProtoWrapper& wrapper);

    void TosSwitchWeapon(); // the weapons in hand and on the back change places when the answer comes
    void TocSwitchWeapon(const Network::ProtoWrapper& wrapper);
};

} // namespace Tessar
