#pragma once
// How the hero arrives: each place's folder has an arrival.cpp, which runs in the loaded scene. These are the steps
// that they share. Leaving and loading: app/transition_helper.h.

#include <initializer_list>
#include <string>

#include "platform/core/delegate.h"
#include "platform/core/math.h"
#include "ui/ui.h"

namespace Tessar {

struct Arrival {
    static void AtHall();                                                         // hall/arrival.cpp
    static void AtCity();                                                         // city/arrival.cpp
    static void AtArena(int bossId, const std::string& sceneName, bool endsCity); // guide/arrival.cpp, like the next
    static void AtBossTrain();
    static void AtGuideScene();
    // TransitionHelper::CheckToBattle, in dungeon/arrival.cpp, is that of the dungeon.

    // In every loaded scene, before any of them: no page is open, time runs, and nothing holds the controls any longer.
    static void BeginAfresh();

    static void OpenPanels(std::initializer_list<const char*> names);
    static void UpdateQuitButton();
    static void UseNormalView();                        // of the play camera
    static void UseBossView();                          // he sees more while he fights a boss
    static void NeedHero();                             // makes him, if need be, and his camera
    static void PutHiddenHero(platform::Vector3 place); // he stands there, unseen until the mask opens
    static void OpenBlackMask(platform::Action whenCovered);
    static void ShowHero();

    // Does something with a panel, if it has been made.
    template <class Panel, class F> static void With(F&& change) {
        if (auto panel = UI::Panel<Panel>()) change(*panel);
    }
};

} // namespace Tessar
