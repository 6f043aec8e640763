/*
 * Keeps the vehicles of the scene in a registry by configuration and index, and lets the hero into
 * one of them at a time. A trigger beside a parked vehicle offers boarding on the main screen's
 * button; the press starts a jump, and the landing boards through EquipCarrier. While he drives,
 * CurCarrier and the hero's PlayerCarrier name the same vehicle, so they are set and cleared
 * together. A broken vehicle moves from the registry to the wrecks, where Find misses it although
 * it is still owned.
 */
#include "units/carrier_ctrl.h"

#include <algorithm>
#include <utility>

#include "app/game_context.h"
#include "platform/physics/collider.h"
#include "platform/tween/tween.h"
#include "ui/ui.h"
#include "ui/ui_hud_tip.h"
#include "ui/ui_main.h"
#include "units/carrier.h"
#include "units/game_util.h"
#include "units/player.h"

namespace Tessar::Carrier {

using platform::Ref;

namespace {

constexpr int TipSize = 30;

void TellBroken() { UIHUDTip::Show("载具已经损坏", {}, TipSize); }

} // namespace

CarrierCtrl::CarrierCtrl() = default;
CarrierCtrl::~CarrierCtrl() = default;

Ref<Player> CarrierCtrl::Owner() const { return GameContext::hero; }

// Looks up both levels without operator[], so that asking for an unknown vehicle adds no entry.
Ref<Carrier> CarrierCtrl::Find(int id, int index) const {
    auto vehicles = CarrierMap.find(id);
    if (vehicles == CarrierMap.end()) return nullptr;
    auto found = vehicles->second.find(index);
    return found == vehicles->second.end() ? nullptr : found->second.get();
}

Ref<Carrier> CarrierCtrl::Register(int id) {
    // Emptied slots stay in the map as null, so its size is an index that wasn't used before: with
    // 0 and 1 registered and 0 broken, the next one is still 2.
    int index = static_cast<int>(CarrierMap[id].size());
    auto carrier = platform::Make<Carrier>(id, index);
    return (CarrierMap[id][index] = std::move(carrier)).get();
}

void CarrierCtrl::CreateEmptyCarrier(int id, platform::Vector3 position, platform::Vector3 eulerAngle) {
    auto carrier = Register(id);
    carrier->CarrierVO.transform->SetPosition(position);
    carrier->CarrierVO.transform->SetEulerAngles(eulerAngle);
    carrier->CarrierVO.AttanchEmptyComponent();
}

void CarrierCtrl::EquipCarrier(int id, int index) {
    if (CurCarrier) return UIHUDTip::Show("您已经在驾驶载具了", {}, TipSize);
    auto carrier = index == -1 ? Register(id) : Find(id, index);
    if (carrier) Board(carrier);
    else TellBroken();
}

void CarrierCtrl::Board(Ref<Carrier> carrier) {
    CurCarrier = carrier;
    // From here on ResetPlayerMoveAniRate returns early, so whatever BreakOff ends doesn't put his
    // walking speed back.
    Owner()->PlayerCarrier = carrier;
    Owner()->BreakOff(); // else a roll or a push ends in the vehicle, and sets his speed there
    carrier->OnEquip();
}

void CarrierCtrl::DoUpdate() {
    if (CurCarrier) CurCarrier->OnUpdate();
}

void CarrierCtrl::ExitCarrier(bool destroyCarrier) {
    if (!CurCarrier) return;
    // Read first: once OnExit has run, the vehicle may no longer be there to ask.
    bool isWreck = !CurCarrier->CarrierLogic.IsAlive;
    CurCarrier->OnExit(destroyCarrier);
    Owner()->PlayerCarrier = nullptr;
    CurCarrier = nullptr;
    // Who was thrown out while he held fire goes on. Beside a whole one a held key would take him in again.
    if (isWreck) Owner()->HeedControls();
}

void CarrierCtrl::Forget(const Carrier& carrier) {
    // A vehicle outside the registry, such as one with index -1, fails this test and so can't push
    // out another's slot.
    if (Find(carrier.Id, carrier.Index) == &carrier)
        _wrecks.push_back(std::move(CarrierMap[carrier.Id][carrier.Index]));
}

void CarrierCtrl::Remove(Carrier& carrier) {
    // Comes first, because the lines below destroy the vehicle if the registry or the wrecks own
    // it. The caller must not use it afterwards.
    carrier.OnClear();
    if (Find(carrier.Id, carrier.Index) == &carrier) CarrierMap[carrier.Id][carrier.Index] = nullptr;
    std::erase_if(_wrecks, [&](auto& wreck) { return wreck.get() == &carrier; });
}

void CarrierCtrl::ClearAllCarrier() {
    // He gets out while his vehicle still exists; the maps are emptied last.
    ExitCarrier(true);
    for (auto& [id, vehicles] : CarrierMap)
        for (auto& [index, carrier] : vehicles)
            if (carrier) carrier->OnClear();
    for (auto& wreck : _wrecks) wreck->OnClear();
    CarrierMap.clear();
    _wrecks.clear();
}

// ---- boarding

void CarrierItem::Init(int carrierId, int carrierIndex) {
    id = carrierId;
    index = carrierIndex;
    UIMain = UI::Panel<Tessar::UIMain>();
}

void CarrierItem::OnTriggerEnter(Ref<platform::Collider> other) {
    if (!CarrierCtrl::Instance().CurCarrier && GameUtil::CheckPlayer(other, true)) Offer(true);
}

void CarrierItem::OnTriggerExit(Ref<platform::Collider> other) {
    if (!CarrierCtrl::Instance().CurCarrier && GameUtil::CheckPlayer(other, true)) Offer(false);
}

void CarrierItem::Offer(bool on) {
    // The exchange stores the new state and gives the old one, so a repeated call leaves the
    // button alone. A vehicle that he has left can thus be disabled without taking away the offer
    // of another.
    if (!UIMain || std::exchange(_offers, on) == on) return;
    if (on) UIMain->SetHandleAction(HandleType::Carrier, {this, &CarrierItem::CarrierCheck});
    else UIMain->SetHandleAction(HandleType::Carrier, nullptr);
}

void CarrierItem::CarrierCheck() {
    auto hero = GameContext::hero;
    if (!CarrierCtrl::Instance().Find(id, index)) return TellBroken();
    if (!hero->EnableInput()) return; // he is on his way already
    // Off for the whole jump, so a second press ends at the check above; landing turns it on
    // again.
    hero->SetEnableInput(false);
    hero->PlayAnimByName("Roll", 0, 0);

    auto at = transform()->position();
    auto land = [hero, at, self = Ref(this)] {
        if (!hero) return;
        if (self) { // else the vehicle was cleared away meanwhile
            hero->transform()->SetRotation(self->transform()->rotation());
            hero->transform()->SetPosition(at);
            if (hero->IsAlive()) CarrierCtrl::Instance().EquipCarrier(self->id, self->index);
        }
        hero->SetEnableInput(true);
    };
    // Half a second takes him to a point 1.5 above the vehicle, and landing then sets him down at
    // its own position.
    platform::tween::Move(hero->transform(), at + platform::Up * 1.5f, 0.5f).OnComplete(land);
}

} // namespace Tessar::Carrier

RECORD(Tessar::Carrier::CarrierItem)
