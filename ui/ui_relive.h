#pragma once

#include "foundation/ui_behaviour.h"
#include "platform/scene/object.h"

namespace platform {
class Text;
}

namespace Tessar {

// Offered when the hero has died and may still come back; game time stands still meanwhile. The server counts revivals
// and is paid for them. In the tutorial and without a server the hero comes back by himself.
class UIRelive : public UIBehaviour {
public:
    platform::Ref<platform::Text> ReliveTipText, ReliveTipCountText;
    platform::Ref<platform::SceneObject> _connectedObj; // shown until the counts are there
    platform::Ref<platform::SceneObject> _shareBtn;     // the free revival
    platform::Ref<platform::SceneObject> _goldBtn, _diamondBtn, _closeBtn;
    platform::Ref<platform::Text> _goldPrice, _diamondPrice;
    int freeReliveTime = 0, goldReliveTime = 0;                     // revivals of that kind each day
    int freeTime = 0, shareTime = 0, goldTime = 0, diamondTime = 0; // those that were used today

    static bool IsNoviceLevel(); // the tutorial is on and not finished

    using UIBehaviour::Open;
    void Open() override;
    void FreshReliveBtnState(int freeTime, int shareTime, int goldTime, int diamondTime);
    void OnRefused() { _asked = false; } // by the server: the player may choose again

    void OnFreeReliveClick();
    void OnGoldReliveClick();
    void OnDiamondClick();
    void OnQuiteRelive(); // gives up
    void OnRelive();      // a revival that is paid here

    void OnCreate() override;
    FIELDS_OF(UIRelive, UIBehaviour, ReliveTipText, ReliveTipCountText, _connectedObj, _shareBtn, _goldBtn, _diamondBtn,
              _closeBtn, _goldPrice, _diamondPrice)
    METHODS(UIRelive, OnFreeReliveClick, OnGoldReliveClick, OnDiamondClick, OnQuiteRelive)

private:
    struct Price {
        int gold = 0, diamond = 0;
    };
    static Price LocalPrice();
    void ShowPrices(int gold, int diamond);
    void ShowLocalOffer();
    bool StartAsking();

    std::string _tip;    // outside the tutorial
    bool _asked = false; // a revival, whose answer hasn't come: a second tap must not pay twice
};

} // namespace Tessar
