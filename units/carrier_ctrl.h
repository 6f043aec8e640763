#pragma once

#include <map>

#include "foundation/singleton.h"
#include "platform/scene/component.h"

namespace Tessar {
class Player;
class UIMain;
} // namespace Tessar

namespace Tessar::Carrier {

class Carrier;

// The vehicles of the scene, and the one that the hero drives.
class CarrierCtrl : public Singleton<CarrierCtrl> {
public:
    CarrierCtrl();
    ~CarrierCtrl() override;

    platform::Ref<Carrier> CurCarrier;                               // null while he walks
    std::map<int, std::map<int, platform::Own<Carrier>>> CarrierMap; // by configuration and index; null: broken or gone

    platform::Ref<Player> Owner() const;                                                       // the hero
    void CreateEmptyCarrier(int id, platform::Vector3 position, platform::Vector3 eulerAngle); // for the hero to board
    void EquipCarrier(int id, int index); // he boards it; with index -1 a new one, where he stands
    void ExitCarrier(bool destroyCarrier);
    void DoUpdate(); // once per frame, after the hero
    void ClearAllCarrier();

    platform::Ref<Carrier> Find(int id, int index) const; // null when it is broken or gone
    void Forget(const Carrier& carrier);                  // it is broken, but still to be seen
    void Remove(Carrier& carrier);                        // it is gone

private:
    platform::Ref<Carrier> Register(int id);
    void Board(platform::Ref<Carrier> carrier);

    std::vector<platform::Own<Carrier>> _wrecks; // broken ones that haven't exploded yet
};

// Lets the hero board the vehicle beside which he stands.
class CarrierItem : public platform::Component {
public:
    int id = 0, index = 0; // of the vehicle
    platform::Ref<Tessar::UIMain> UIMain;

    void Init(int id, int index);
    void CarrierCheck(); // he jumps in

    void OnTriggerEnter(platform::Ref<platform::Collider> other) override;
    void OnTriggerExit(platform::Ref<platform::Collider> other) override;
    void OnDisable() override { Offer(false); }
    FIELDS_OF(CarrierItem, platform::Component)

private:
    void Offer(bool on); // to board, on the main screen's button
    bool _offers = false;
};

} // namespace Tessar::Carrier
