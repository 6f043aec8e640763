#pragma once
// All panels, by name. Each is made once, from "Prefabs/UI/" + name + ".prefab", and then only shown and hidden; it
// survives scene loads.
//
//     if (auto shop = UI::Open<UIShop>()) shop->ShowTab(2);
//     if (auto main = UI::Panel<UIMain>()) main->UpdateGold(10); // only if it was made already

#include <any>
#include <string>

#include "platform/core/delegate.h"
#include "platform/scene/object.h"

namespace Tessar {

// Some of it has no caller yet.
class UI {
public:
    using Object = platform::Ref<platform::SceneObject>;

    static constexpr const char *MAIN = "UIMain", *MINI_MAP = "UIMiniMap", *HUD = "UIHUD", *START = "UIStart",
                                *UIMASK = "UIMask", *ITEM_TIP = "UIItemTip", *BOSS_WARNING = "UIBossWarning",
                                *RELIVE = "UIRelive", *BattleResult = "UIBattleResult", *HUD_TIP = "UIHUDTip",
                                *Difficulty_Select = "UIDifficultySelect", *Dialog = "UIDialog",
                                *UICOMPELETE = "UICompelete", *UIPACK = "UIPack", *Copy = "UICopy",
                                *UIGuide = "UIGuide", *Shop = "UIShop", *NetWaiting = "UINetWaiting", *UIOP = "UIOP",
                                *Mail = "UIMail", *GiftCode = "UIGiftCode", *UITimeLine = "UITimeLine",
                                *MainFunc = "UIMainFunc", *GetAwardEffect = "UIGetAwardEffect",
                                *DifficultySelectBossTrain = "UIDifficultySelectBossTrain",
                                *UIPlayEntrancePanel = "UIPlayEntrancePanel", *UIEarth = "UIEarth",
                                *UIBroadcastTip = "UIBroadcastTip";

    static void Init(); // makes the root of all panels, once

    // Shows the panel on top of the others; one that is open already fills itself anew. Null without a template.
    static Object Open(const std::string& name, platform::Ref<platform::Transform> parent = nullptr,
                       bool needBehaviour = true, const std::any& extraParam = {});
    template <class T> static platform::Ref<T> Open(const std::any& extraParam = {}) {
        auto panel = Open(NameOf<T>(), nullptr, true, extraParam);
        return panel ? panel->template GetComponent<T>() : nullptr;
    }
    static void OpenMask(platform::Action action); // runs it once the mask has covered the screen
    static void Close(const std::string& name, bool needBehaviour = true); // without behaviour no close action runs
    static void Dispose(const std::string& name);                          // the next Open makes a new one
    static void Toggle(const std::string& name);
    static bool IsOpened(const std::string& name);

    // These never make a panel; null when it wasn't made yet.
    template <class T> static platform::Ref<T> Panel() { return GetBehaviour<T>(NameOf<T>()); }
    static Object Get(const std::string& name);
    template <class T> static platform::Ref<T> GetBehaviour(const std::string& name) {
        auto panel = Get(name);
        return panel ? panel->GetComponent<T>() : nullptr;
    }

    static Object GetCreate(const std::string& name); // makes it hidden when there is none
    static Object Create(const std::string& name);    // a new one that nobody knows of
    static void Attach(Object ui, platform::Ref<platform::Transform> parent = nullptr);
    static void Cache(const std::string& name, Object ui);
    static void Remove(const std::string& name);
    static void Clear(); // forgets all, without destroying them

    // For the story's scenes, which need the whole screen. Others who do take Holds::panels. Panels that the player has to
    // answer stay, like the mask, the ticker and the mail.
    static void HideAll();
    static void RecoverAllUI();  // shows again what was hidden, unless others still hide it
    static void ClearHideFlag(); // nobody hides panels any more, and nothing comes back by itself
    static void HeedHolds();     // Holds::panels was taken, or given back
    static void ClosePages();    // what covered the place that was left; news stay
    static void CloseAll();      // but for the mask and the ticker: the next player begins anew

    static Object sceneObject;                      // the root, null before Init
    static platform::Ref<platform::Transform> root; // its canvas, the parent of all panels

    static void Reset(); // at quit

private:
    // A panel is called like its class, or as its PanelName says.
    template <class T> static constexpr const char* NameOf() {
        if constexpr (requires { T::PanelName; }) return T::PanelName;
        else return T::RecordName;
    }
};

} // namespace Tessar
