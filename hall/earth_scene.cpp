/*
 * Lets the player turn a globe and pick a city on it. OnStart lays out each icon by comparing its
 * configured difficulty with the world difficulty reached, and may play a reveal that blocks touch
 * until it ends. After that OnFrame passes the pointer to Drag, which either rotates the globe or
 * hands an icon to Tap. Tap weighs the city in progress against the daily limit, then enters,
 * refuses or asks first. The highest difficulty tapped is kept in the player preferences and
 * steers both the layout and the limit.
 */
#include "hall/earth_scene.h"

#include "app/data/city_config.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "app/scene_ctrl.h"
#include "app/transition_helper.h"
#include "city/city_area_block_manager.h"
#include "foundation/debugger.h"
#include "foundation/game_const.h"
#include "foundation/player_prefs_util.h"
#include "foundation/time_util.h"
#include "net/proto/records_generated.h"
#include "platform/input/input.h"
#include "platform/physics/physics.h"
#include "platform/render/camera.h"
#include "platform/tween/tween.h"
#include "platform/ui/pointer_event.h"
#include "services/analytics_sdk.h"
#include "ui/ui.h"
#include "ui/ui_dialog.h"

namespace Tessar {

namespace tween = platform::tween;
using OpenCity::CityAreaBlockManager;
using platform::Seconds;
using platform::Vector3;

namespace {

// Callers have to expect null: Lay and Tap then leave the icon alone.
std::shared_ptr<const CityAreaConfig> ConfigOf(const CityIconInfo& city) {
    return ResourceManager::Instance().SyncLoad<CityAreaConfig>(
        fmt::format("Prefabs/Config/OpenWorld/SpAreaConfig/{}.asset", city.cityId));
}

std::shared_ptr<OpenCity::CityVo> City() {
    return CityAreaBlockManager::Exists() ? CityAreaBlockManager::Instance().Data : nullptr;
}

bool WasCreatedToday(int difficulty) {
    auto city = City();
    return city && TimeUtil::CheckIsToday(city->GetLastCreateTime(difficulty));
}

int HighestTapped() { return PlayerPrefsUtil::GetInt(GamePlayerPrefs::MAXDIFFCULT); }

// A city can be made once a day, but for the two that the player is working on.
bool IsUsedUp(int difficulty) {
    // With 5 as the highest tapped, 5 and 4 stay open however often they were made today, while 3
    // is used up once it was made today.
    int highest = HighestTapped();
    return WasCreatedToday(difficulty) && difficulty != highest && difficulty != highest - 1;
}

void Show(const CityIconInfo& city, bool show) {
    if (city.cityIcon) city.cityIcon->SetActive(show);
    for (auto& point : city.cityPathPoints)
        if (point) point->SetActive(show);
}

// Every tap tells the server of the city: who ends the game now would wake up there.
void StayAtHome() { SceneCtrl::Instance().TosChangeScene(Proto::SceneTypePo::Hall); }

void EnterNew(int cityId) {
    TransitionHelper::ToNewCity(cityId);
    AnalyticsSdk::EnterNewCity(cityId);
}

} // namespace

void EarthScene::OnStart() {
    UI::Open(UI::UIEarth);
    // Set before the loop, because Lay may switch it off again for a reveal.
    canTouch = true;
    for (auto& city : cityIconInfos) Lay(city);
}

void EarthScene::OnDestroy() { UI::Close(UI::UIEarth); }

// ---- icons

bool EarthScene::IsLocked(int difficulty) const {
    // The city in progress is never locked, as entering it means going on and not making it anew.
    // Without city data nothing is locked.
    auto city = City();
    bool inProgress = city && city->Difficulty == difficulty && !city->AreaBlocks.empty();
    return city && !inProgress && IsUsedUp(difficulty);
}

void EarthScene::Lay(const CityIconInfo& city) {
    auto config = ConfigOf(city);
    if (!config || !city.cityIcon) return;
    auto icon = city.cityIcon->transform();
    // An old pulse must be gone before the scale is read below, or the new one would start from a
    // size in mid-swing.
    tween::Kill(icon, true);
    if (city.lockObj) city.lockObj->SetActive(false);

    // With 3 reached, cities up to 3 are shown and perhaps locked, 4 is the next one, and 5 and
    // above are hidden. City 4 gets its reveal until it has been tapped once, and pulses from then
    // on. With 0 reached, city 1 pulses straight away without a reveal.
    int reached = GameContext::worldDifficulty, difficulty = config->cityDifficulty;
    if (difficulty > reached + 1) return Show(city, false);
    if (difficulty <= reached) {
        Show(city, true);
        if (city.lockObj && IsLocked(difficulty)) city.lockObj->SetActive(true);
    } else if (reached != 0 && HighestTapped() < difficulty) {
        canTouch = false;
        Show(city, false);
        StartRoutine(ShowNextDifficlutCity(city));
    } else {
        Show(city, true);
        tween::Scale(icon, icon->localScale() * 1.2f, 0.5f).SetLoops(tween::Endless, platform::Loop::YoYo);
    }
}

// Lights the path point by point, then pops the icon up. Five points take 1.0 second, the pause
// 0.3 and the scaling 0.6, so touch returns after about 1.9 seconds. The city is copied because
// the routine outlives the call.
platform::Routine EarthScene::ShowNextDifficlutCity(CityIconInfo city) {
    for (auto& point : city.cityPathPoints) {
        co_await Seconds{0.2f};
        if (point) point->SetActive(true);
    }
    auto icon = city.cityIcon->transform();
    // Remembered before the icon is shrunk to nothing, since the last tween has to bring it back
    // to this size.
    Vector3 size = icon->localScale();
    icon->SetLocalScale(Vector3(0));
    city.cityIcon->SetActive(true);
    co_await Seconds{0.3f};
    // The sequence may finish after the scene object is gone, so the callback holds a Ref that it
    // can test.
    platform::Ref<EarthScene> self = this;
    tween::Sequence()
        .Append(tween::Scale(icon, size * 1.3f, 0.2f))
        .Append(tween::Scale(icon, size * 0.9f, 0.2f))
        .Append(tween::Scale(icon, size, 0.2f).SetEase(platform::Ease::InOutQuad))
        .Call([self] {
            if (self) self->canTouch = true;
        });
}

// ---- pointer

void EarthScene::OnFrame() {
    if (!canTouch) return;
    bool down = platform::input::PointerDown(); // a quick tap is over by the next frame
    if (down) {
        lastMousePos = Vector3(platform::input::PointerPosition(), 0);
        // A new press forgets the old target, and Drag picks another one under the pointer.
        dragObj = nullptr;
    }
    if ((down || platform::input::PointerHeld()) && !platform::ui::PointerOverElement()) Drag();
    else dragObj = nullptr;
}

void EarthScene::Drag() {
    auto pointer = platform::input::PointerPosition();
    auto camera = platform::Camera::Main();
    if (!dragObj && camera) {
        constexpr float Far = 1000;
        auto ray = camera->ScreenRay(pointer);
        auto hit = platform::physics::Raycast(ray.origin, ray.direction, Far, {.triggers = true});
        // Only triggers can be picked, so the globe and the icons need trigger colliders. Another
        // collider in front of them blocks the pick.
        if (hit && hit->collider->isTrigger) dragObj = hit->collider->gameObject();
    }
    if (!dragObj) return;
    if (dragObj == gameObject()) {
        // Turns by the way since the last call, not since the press. At a speed of 10, three
        // pixels to the right give -30 about the y axis.
        Vector3 delta = Vector3(pointer, 0) - lastMousePos;
        lastMousePos = Vector3(pointer, 0);
        transform()->Rotate({0, -delta.x * RotationSpeed, delta.y * RotationSpeed}, false);
        return;
    }
    auto tapped =
        std::ranges::find_if(cityIconInfos, [&](auto& city) { return city.cityIcon && city.cityIcon == dragObj; });
    if (tapped != cityIconInfos.end()) Tap(*tapped);
}

void EarthScene::Tap(const CityIconInfo& icon) {
    auto config = ConfigOf(icon);
    if (!config) return;
    // Raised before the checks below, so a city harder than all those tapped before counts as the
    // highest and IsUsedUp lets it pass. The value stays raised even if the player then declines.
    if (HighestTapped() < config->cityDifficulty)
        PlayerPrefsUtil::SetInt(GamePlayerPrefs::MAXDIFFCULT, config->cityDifficulty);
    // Announced before the outcome is known. The refusal and the dialog's cancel take it back
    // through StayAtHome.
    SceneCtrl::Instance().TosChangeScene(Proto::SceneTypePo::City);

    auto city = City();
    bool isUnfinished = city && !city->AreaBlocks.empty();
    // Asks about the city in progress, not the tapped one. Going back in needs all of it: made
    // today, blocks left, and the same id as the tapped city.
    bool isTodays = city && city->config && WasCreatedToday(city->config->cityDifficulty);
    if (isTodays && isUnfinished && city->CityId == config->id) {
        utils::Debugger::Log("进入当日已创建的城市");
        TransitionHelper::ToCity();
    } else if (isTodays && IsUsedUp(config->cityDifficulty)) {
        StayAtHome();
        UIDialog::Show("今日无法重复进入该城市");
    } else if (!isUnfinished) { // there is nothing to lose
        utils::Debugger::Log("进入当日新城市");
        EnterNew(icon.cityId);
    } else { // even if it is from another day
        utils::Debugger::Log("进入当日覆盖的新城市");
        // The dialog is answered after Tap has returned, so its callback holds a copy of the id
        // and no reference to the icon.
        UIDialog::Show(
            "进入新城市后，原城市进度将不再保留，是否确定进入", [id = config->id] { EnterNew(id); }, &StayAtHome, true);
    }
}

} // namespace Tessar

RECORD(Tessar::EarthScene)
