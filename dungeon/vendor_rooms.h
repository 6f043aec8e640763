#pragma once
// Rooms with a machine or a vendor.

#include "dungeon/event_room.h"

namespace platform {
class Animator;
}

namespace Tessar {

// Gives one drink of energy to whoever comes near.
class WaterCooler : public platform::Component {
public:
    bool hasUsed = false;
    platform::Ref<class WaterCoolerRoom> room;

    void UseWater();

    void OnFrame() override;
    void OnDisable() override;
    FIELDS_OF(WaterCooler, platform::Component)

private:
    bool _near = false; // the hero can reach it
};

class WaterCoolerRoom : public EventRoom {
public:
    platform::Ref<WaterCooler> waterCooler; // works only while the hero is in the room

    void Generate() override;
    void Enter() override;
    void Exit() override;
    void AddTriggerCount();
};

// A machine that takes gold and drops goods, or nothing.
class GambleRoom : public EventRoom {
public:
    platform::Ref<EngineNative::TriggerWrapper> triggerWrapper; // where one stands at it

    void Generate() override;
    void Gamble();
    void GambleAnimationEnd(); // the draw

private:
    void TriggerEnter();
};

// Sells a chance at a permanent improvement. Each purchase raises the price, each prize makes the next one rarer.
class ChanceRoom : public EventRoom {
public:
    void Generate() override;

protected:
    explicit ChanceRoom(HandleType handleType) : _handleType(handleType) {}
    virtual void Buy() = 0;
    virtual void Warn() const {}                         // of what a purchase can do
    bool TakePrice(int prizeId);                         // false when he can't pay, or the prize wouldn't help
    bool Draw(int& chance, int fall, int prizeId) const; // whether he won the prize, which then lies there
    void Close();                                        // nothing more is sold

private:
    void NpcTriggerEnter();
    void NpcTriggerExit();
    void ShowPrice(); // at the key

    HandleType _handleType;
    platform::Ref<EngineNative::TriggerWrapper> _npcTrigger; // in front of the vendor
    platform::Ref<platform::Animator> _npcAnimator;
};

// A greater shield.
class ShieldRoom : public ChanceRoom {
public:
    ShieldRoom();
    void ShieldUpgrade();

protected:
    void Buy() override { ShieldUpgrade(); }
};

// More life. What isn't a prize is bad for the stomach.
class FoodRoom : public ChanceRoom {
public:
    FoodRoom();
    void FoodBuy();

protected:
    void Buy() override { FoodBuy(); }
    void Warn() const override;
};

// A bench, for its looks.
class InlayRoom : public EventRoom {};

} // namespace Tessar
