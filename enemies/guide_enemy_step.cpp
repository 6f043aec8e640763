// The end of the tutorial's battles.

#include "app/data/data_loader.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/scene_main.h"
#include "app/transition_helper.h"
#include "city/city_vo.h"
#include "dungeon/drop_manager.h"
#include "dungeon/dungeon_helper.h"
#include "enemies/enemy_manager.h"
#include "foundation/game_const.h"
#include "foundation/timer.h"
#include "guide/guide_city_scene.h"
#include "guide/guide_manager.h"
#include "guide/time_line_manager.h"
#include "net/proto/records_generated.h"
#include "units/carrier_ctrl.h"
#include "units/player.h"

namespace Tessar {
namespace {

GuideManager& Guide() { return GuideManager::Instance(); }
GuideCityScene& Stage() { return *SceneMain::Instance().GuideCityScene; }

// The battle is over. A way opens and the next trigger waits, where they have a number.
void Won(GuideStep step, int openedWall, int trigger) {
    // Clearing CurBattleGuid makes further calls of CheckGuideEnemyStep return early, so a battle
    // is not ended twice. A 0 for wall or trigger means there is none, as in LeaveTank.
    Guide().SetGuideState(step);
    Guide().CurBattleGuid = GuideStep::None;
    if (openedWall) Stage().CloseAirWall(openedWall);
    if (trigger) Stage().SetEnemyTrigger(trigger);
}

void EndFirstBattle() {
    TimeLineManager::Instance().PlayTimeLine(
        1002, true, false,
        [] {
            // The hero is looked up when the callback runs, not when it is made, since he may be
            // gone by then.
            if (GameContext::hero) GameContext::hero->IsPringSkill = false; // he may walk again
        },
        false);
    Stage().SetAirWall(2);
    Won(GuideStep::DefendEenmy1, 1, 1);
}

void EnterGuideDungeon() {
    // His place in the city is noted before the switch to the dungeon, while his transform still
    // tells it.
    if (GameContext::hero) Guide().PlayerPosition = GameContext::hero->transform()->position();
    constexpr int LessonLook = 10;
    OpenCity::CopyVo copy{.id = 10, .roomStyleId = 2, .roomNum = 2, .bossId = 7171, .affixIds = {}};
    TransitionHelper::ToNewBattle(DungeonHelper::CreateCopy(LessonLook, copy, 0, {}));
    if (auto stage = Stage().gameObject()) stage->SetActive(false);
}

void OpenDungeon() {
    // The step is not marked as done here, unlike in Won; only the running battle is cleared. If
    // no door object is found, the way in is open but neither the camera nor the guide points to
    // it.
    Guide().CurBattleGuid = GuideStep::None;
    Stage().OpenCopyPoint(1, &EnterGuideDungeon);
    auto door = Stage().GetOpenPointObj(1);
    if (!door) return;
    GameContext::game->SetSublens(door->transform(), [door] { Guide().ShowGuide(GuideStep::InToCopy, door); });
}

void CallWarlord() {
    // Won comes first because it clears CurBattleGuid; it must not run after the next enemy has
    // been created for its own step.
    Won(GuideStep::DefendEenmyEx1, 0, 1);
    Guide().CreateGuideEnemy(GuideStep::DefendEenmy5,
                             {{{-1.85f, 0, 60}, {0, 180, 0}, 7061, OpenCity::EnemyBorthType::Direct}});
}

void LeaveTank() {
    Won(GuideStep::DefendEenmy5, 0, 0);
    if (GameContext::hero && GameContext::hero->PlayerCarrier) Carrier::CarrierCtrl::Instance().ExitCarrier(true);
}

// The drone falls where its keeper died. It can be taken once the player has been told.
void DropPet() {
    // The step is marked before the drop is made, so it counts as done even if no drop comes about
    // and the function returns early.
    Guide().SetGuideState(GuideStep::DefendEenmy10);
    auto item = DataLoader::Instance().GetItem(GameConst::GuidePetWeaponId);
    auto drop = DropManager::Instance().DropItemCo(item, Guide().SpecialPostion, false);
    if (!drop || !drop->gameObject()) return;
    auto timer = Util::TimerManager::Instance().Create(Util::Timer::DEC, 0.5f, nullptr, false);
    // Three delayed callbacks follow each other: the timer, the camera, the guide. Each tests
    // `drop` again, as it may have vanished while they waited. Only the last one hands it to
    // AddDropObject, which is why it can't be taken earlier.
    timer->EndHandler = [drop] {
        if (!drop) return;
        GameContext::game->SetSublens(drop->transform(), [drop] {
            auto point = drop ? drop->transform()->Find("DropPoint") : nullptr;
            Guide().ShowGuide(GuideStep::PickPet, point ? point->gameObject() : drop->gameObject(), [drop] {
                if (drop) DropManager::Instance().AddDropObject(drop);
            });
        });
    };
}

} // namespace

void EnemyManager::CheckGuideEnemyStep() {
    auto step = Guide().CurBattleGuid;
    // Does nothing between battles, for a step that is already done, or without the city stage,
    // which Stage() dereferences unchecked.
    if (step == GuideStep::None || Guide().GetGuideStepState(step) || !SceneMain::Instance().GuideCityScene) return;
    switch (step) {
    case GuideStep::DefendEenmy1: return EndFirstBattle();
    case GuideStep::DefendEenmy2: return Won(step, 2, 2);
    case GuideStep::DefendEenmy3: return Won(step, 3, 3);
    case GuideStep::DefendEenmy4: return OpenDungeon();
    case GuideStep::DefendEenmyEx1: return CallWarlord();
    case GuideStep::DefendEenmy5: return LeaveTank();
    case GuideStep::DefendEenmy6: return Won(step, 1, 2);
    // CurBattleGuid stays set here, unlike after Won, because the fight is not over.
    case GuideStep::DefendEenmy7: return Guide().SetGuideState(step); // its boss gets up once more
    case GuideStep::DefendEenmy8: return Won(step, 0, 0);
    case GuideStep::DefendEenmy9: return Won(step, 1, 2);
    case GuideStep::DefendEenmy10: return DropPet();
    default: return;
    }
}

} // namespace Tessar
