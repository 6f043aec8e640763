#include "dungeon/play_mode.h"

#include <algorithm>

#include "app/scene_main.h"
#include "dungeon/dungeon.h"
#include "foundation/debugger.h"
#include "foundation/time_util.h"
#include "platform/core/time.h"
#include "ui/ui.h"
#include "ui/ui_main.h"

namespace Tessar {
namespace {

void ShowCopyTime(const std::string& text) {
    if (auto main = UI::Panel<UIMain>()) main->ShowCopyTime(true, text);
}

void PrepareAward() { utils::Debugger::Log("准备奖励中"); }

} // namespace

std::unique_ptr<IPlayMode> IPlayMode::Create(int playMode) {
    switch (playMode) {
    case Time: return std::make_unique<TimePlayMode>();
    case Life: return std::make_unique<LifePlayMode>();
    case FixWeapon: return std::make_unique<FixWeaponPlayMode>();
    default: return std::make_unique<NonePlayMode>();
    }
}

void TimePlayMode::DoUpdate() {
    _leftTime -= platform::time::Delta();
    ShowTime();
}

void TimePlayMode::ShowTime() const {
    ShowCopyTime("副本时间：" + TimeUtil::ConvertTime(std::max(0, static_cast<int>(_leftTime))));
}

void TimePlayMode::ExtraAward(platform::Vector3) {
    if (_leftTime > 0) PrepareAward();
}

void LifePlayMode::OnEnter() { ShowCopyTime("一命通关"); }

void LifePlayMode::ExtraAward(platform::Vector3) {
    auto& dungeon = SceneMain::Instance().Dungeon;
    if (dungeon && dungeon->reliveTimes == 0) PrepareAward();
}

void FixWeaponPlayMode::OnEnter() { ShowCopyTime("难上加难"); }
void FixWeaponPlayMode::ExtraAward(platform::Vector3) { PrepareAward(); }

} // namespace Tessar
