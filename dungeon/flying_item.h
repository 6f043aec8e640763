#pragma once

#include "foundation/engine_object.h"
#include "platform/core/delegate.h"

namespace Tessar {

enum class FlyItemType { Energy, Gold, TzCoin, YzCoin };
ENUM_NAMES(FlyItemType, Energy, Gold, TzCoin, YzCoin)

// A coin or crystal. It lies for a moment, then flies to the hero as soon as he is near, and is kept for the next drop.
class FlyingItem : public EngineNative::EngineObject {
public:
    explicit FlyingItem(FlyItemType type) : ItemType(type) {}

    const FlyItemType ItemType;
    platform::Ref<platform::Transform> target; // the hero
    float flySpeed = 10;                       // units a second
    float awakeDelay = 0;                      // seconds that it has lain
    bool delayOver = false;
    bool BIsAwake = false;                                             // in play; else idle
    int itemNum = 0;                                                   // how much it is worth
    platform::Delegate<void(platform::Ref<FlyingItem>)> touchCallback; // it has reached the hero
    bool manualControl = false;                                        // somebody else moves it
    bool effectItem = false;                                           // comes at once, from any distance

    void Start(int num, platform::Vector3 pos);
    void DoUpdate();
    void OnTouchTarget();
};

} // namespace Tessar
