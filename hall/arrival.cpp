// How the hero arrives in the hall: a drill brings him.

#include "app/arrival.h"

#include <cstdlib>

#include "app/game.h"
#include "app/game_context.h"
#include "app/scene_main.h"
#include "city/city_area_block_manager.h"
#include "foundation/game_const.h"
#include "foundation/player_prefs_util.h"
#include "foundation/time_util.h"
#include "guide/guide_manager.h"
#include "guide/time_line_manager.h"
#include "hall/hall.h"
#include "platform/animation/animator.h"
#include "services/analytics_sdk.h"
#include "ui/ui_main.h"
#include "ui/ui_mask.h"
#include "units/drill.h"
#include "units/player.h"
#include "units/unit_physics.h"

namespace Tessar {

using OpenCity::CityAreaBlockManager;
using platform::Ref;
using platform::Seconds;

namespace {

// Ends both branches of AppearInHall: 2.7 seconds into the drill's routine, or at once when there
// is no drill. It lifts the touch mask that AppearInHall put up, so any new way in has to come
// through here too or the screen stays masked.
void StepOutOfDrill() {
    if (GameContext::hero) {
        GameContext::hero->transform()->SetEulerAngles({0, 180, 0});
        GameContext::hero->ShowPlayer(false);
    }
    Arrival::With<UIMain>([](auto& main) { main.EnableTouchMask(false); });
}

// Once a day, until the player has it.
void TellOfGift() {
    // Any value but 0 silences the tip for good, before the date is looked at.
    if (PlayerPrefsUtil::GetInt(GamePlayerPrefs::GETGIFT) != 0) return;
    auto last = PlayerPrefsUtil::GetString(GamePlayerPrefs::GIFTTIPTIME);
    // The time is stored as decimal text. While none is stored, the date check is skipped and the
    // panel shows.
    if (!last.empty() && TimeUtil::CheckIsToday(std::strtoll(last.c_str(), nullptr, 10))) return;
    Arrival::With<UIMain>([](auto& main) { main.ShowGiftPanel(); });
}

// Runs on the drill's own clock of waits: the hero is out at 2.7 seconds, "Close" plays at 3.3,
// and the gift panel and the drill's end come at 5.0. The Ref is taken by value because the
// coroutine lives on after AppearInHall has returned.
platform::Routine ArriveByDrill(Ref<platform::Animator> drill) {
    co_await Seconds{2.7f};
    StepOutOfDrill();
    co_await Seconds{0.6f};
    drill->Play("Close");
    co_await Seconds{1.7f};
    TellOfGift();
    // Has to stay the last step, since the routine was started on this very drill.
    drill->gameObject()->Destroy();
}

void AppearInHall() {
    auto place = SceneMain::Instance().Hall->BirthPosition;
    if (GameContext::hero) GameContext::hero->SetEnableInput(false);
    Arrival::With<UIMain>([](auto& main) { main.EnableTouchMask(true); });
    Arrival::With<UIMask>([](auto& mask) { mask.bringsHero = false; });
    // Without a drill the hero still appears, but the gift panel is not offered, as only
    // ArriveByDrill calls TellOfGift.
    if (auto drill = PlaceDrill(place)) drill->StartRoutine(ArriveByDrill(drill));
    else StepOutOfDrill();
}

// The tutorial ends here.
void ReturnFromGuide() {
    GuideManager::Instance().TosUpdateGuide("Finish", "True");
    if (auto hero = GameContext::hero) {
        // Replaces the birth position that AtHall gave to PutHiddenHero, so a hero back from the
        // tutorial stands elsewhere than one brought by the drill.
        hero->transform()->SetPosition({1.37f, 2.5f, 14.33f});
        hero->transform()->SetEulerAngles({0, -99, 0});
    }
    TimeLineManager::Instance().PlayTimeLine(1021);
    AnalyticsSdk::FinishLevel("guide_5");
}

} // namespace

void Arrival::AtHall() {
    // The tutorial may have been left in its middle.
    if (TimeLineManager::Exist()) TimeLineManager::Instance().CutDownTimeLine();
    SceneMain::Instance().ClearGuideScene();
    // Has to come before Hall::Enter. Hall::Init aims the hall's cameras at GameContext::hero only
    // when the Hall is made, and without a hero it leaves them with no target.
    NeedHero();
    With<UIMain>([](auto& main) { main.ShowBossHp(false, 0, 0); });
    OpenPanels({UI::MAIN, UI::HUD});
    UI::Close(UI::MINI_MAP);
    With<UIMain>([](auto& main) { main.SetCoinBtnState(true); });
    UpdateQuitButton();

    auto& hall = Hall::Enter();
    NavHelper::ToHall();
    if (auto city = CityAreaBlockManager::CurrentCity()) city->ReliveTimes = 0;
    PutHiddenHero(hall.BirthPosition);
    if (auto hero = GameContext::hero) { // nobody sets out wounded
        hero->FullHp();
        hero->FullEnergy();
        hero->FullShield();
    }

    // All three must hold: the configuration wants the guide, GUIDESCENE is still 0, and the
    // BackToHall step is not done. With GUIDESCENE at 1, for example, the hero comes by
    // AppearInHall. The choice is made here, before the mask gets its callback.
    bool guided = GameContext::game->config.needGuide && PlayerPrefsUtil::GetInt(GamePlayerPrefs::GUIDESCENE) == 0 &&
                  !GuideManager::Instance().GetGuideStepState(GuideStep::BackToHall);
    OpenBlackMask(guided ? &ReturnFromGuide : &AppearInHall);
}

} // namespace Tessar
