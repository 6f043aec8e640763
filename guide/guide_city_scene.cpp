/*
 * Runs one stage of the tutorial, from the trigger that the hero walks into to the fight or
 * cutscene that follows. The constructor hooks a callback to each trigger, and the callback hands
 * its number to OnEnemyEntranceEnter, which starts the first step that GuideManager still reports
 * as open. Walls, triggers, enemy points and copy points are found by name through Part, so the
 * names in the stage object must match the numbers used here. A part that is missing is logged and
 * skipped.
 */
#include "guide/guide_city_scene.h"

#include <fmt/format.h>

#include "app/resource_manager.h"
#include "app/scene_main.h"
#include "enemies/pets/pet_manager.h"
#include "foundation/engine_wrappers.h"
#include "foundation/game_const.h"
#include "foundation/timer.h"
#include "guide/guide_battle.h"
#include "guide/guide_ctrl.h"
#include "guide/guide_manager.h"
#include "guide/time_line_manager.h"
#include "hall/hub_triggers.h"
#include "platform/assets/template.h"
#include "platform/core/log.h"
#include "platform/physics/collider.h"
#include "ui/ui.h"

namespace Tessar {

using platform::Ref;
using platform::SceneObject;
using platform::Transform;

namespace {

// The first boss may die where the way on begins. The lesson of the part that he leaves comes first.
bool LearnsOfParts() {
    auto& guide = GuideManager::Instance();
    // In stage 1, once DefendEenmy3 is done, the next trigger would build stage 2. This holds it
    // back until PickUpPart is done, no hint is running and the pack is closed.
    return guide.GuideSceneIndex == 1 && guide.GetGuideStepState(GuideStep::DefendEenmy3) &&
           (!guide.GetGuideStepState(GuideStep::PickUpPart) || guide.CurGuide || UI::IsOpened(UI::UIPACK));
}

void ArmLater(Ref<SceneObject> trigger) {
    auto timer = Util::TimerManager::Instance().Create(Util::Timer::DEC, 0.5f, nullptr, false);
    timer->EndHandler = [trigger] {
        // The stage may be replaced within the half second, so the trigger is checked again.
        if (trigger) trigger->SetActive(true);
    };
}

} // namespace

GuideCityScene::GuideCityScene(Ref<SceneObject> object) {
    SetGameObject(object);
    object->KeepAcrossScenes();
    EnemyPointRoot = transform()->Find("EnemyGroupRoot");
    AirWallPointRoot = transform()->Find("AirWallRoot");
    EnemyTriggerRoot = transform()->Find("EnemyTriggerRoot");
    CopyPointRoot = transform()->Find("CopyPoints");
    if (!EnemyTriggerRoot) return;
    Ref<GuideCityScene> self = this;
    for (int i = 0; i < EnemyTriggerRoot->ChildCount(); ++i) {
        auto trigger = EnemyTriggerRoot->GetChild(i)->gameObject();
        trigger->AddComponent<EngineNative::TriggerWrapper>()->TriggerEnterAction =
            [self, trigger, i](const std::any&, Ref<platform::Collider> other) {
                if (other->gameObject()->tag() != GameTag::Player || !self) return;
                // Off at once, so that one entry starts one fight; ArmLater brings it back while
                // the lesson still runs.
                trigger->SetActive(false);
                if (LearnsOfParts()) return ArmLater(trigger);
                // Numbers follow the order of the children, from 1: the third child reports 3.
                // SetEnemyTrigger goes by name, so the two agree only if that child is named 3.
                self->OnEnemyEntranceEnter(i + 1);
            };
    }
}

// ---- its parts

Ref<SceneObject> GuideCityScene::Part(Ref<Transform> root, const std::string& name) const {
    auto part = root ? root->Find(name) : nullptr;
    if (!part) platform::log::Error("{} has no {}", gameObject() ? gameObject()->name() : "the stage", name);
    return part ? part->gameObject() : nullptr;
}

void GuideCityScene::Switch(Ref<Transform> root, const std::string& name, bool on) {
    if (auto part = Part(root, name)) part->SetActive(on);
}

void GuideCityScene::SetAirWall(int index) {
    Switch(AirWallPointRoot, "Group_" + std::to_string(index), true);
    PetManager::CallThroughDoor();
}
void GuideCityScene::CloseAirWall(int index) { Switch(AirWallPointRoot, "Group_" + std::to_string(index), false); }
void GuideCityScene::SetEnemyTrigger(int index) { Switch(EnemyTriggerRoot, std::to_string(index), true); }
void GuideCityScene::CloseEnemyTrigger(int index) { Switch(EnemyTriggerRoot, std::to_string(index), false); }

std::vector<Ref<Transform>> GuideCityScene::GetEnemyPoints(int index) const {
    auto group = Part(EnemyPointRoot, "EnemyGroup_" + std::to_string(index));
    // The group itself counts as a point, so a group with three plain children makes four enemies
    // in Fight. Inactive points are included.
    return group ? group->GetComponentsInChildren<Transform>(true) : std::vector<Ref<Transform>>{};
}

void GuideCityScene::OpenCopyPoint(int index, platform::Action clickPointAction) {
    auto point = Part(CopyPointRoot, "CopyPoint_" + std::to_string(index));
    if (!point) return;
    point->SetActive(true);
    // Needs a child RoomCheckCube that carries an EnterCityCopy. A later call replaces the action.
    point->transform()->Find("RoomCheckCube")->gameObject()->GetComponent<EnterCityCopy>()->HandleAction =
        clickPointAction;
}

void GuideCityScene::CloseCopyPoint(int index) {
    auto point = Part(CopyPointRoot, "CopyPoint_" + std::to_string(index));
    if (!point) return;
    point->transform()->Find("RoomCheckCube")->gameObject()->GetComponent<EnterCityCopy>()->HandleAction = nullptr;
    point->SetActive(false);
}

Ref<SceneObject> GuideCityScene::GetOpenPointObj(int index) const {
    return Part(CopyPointRoot, "CopyPoint_" + std::to_string(index) + "/CopyPoint");
}

void GuideCityScene::AddActorAsset(int index) {
    // A reference into the map, so the load below fills the entry. An actor that is already there
    // isn't loaded again.
    auto& actor = guideSceneActorAsset[index];
    if (!actor)
        actor = ResourceManager::Instance().SyncLoad<platform::Template>(fmt::format("Actors/Actor_{}.prefab", index));
}

std::shared_ptr<const platform::Template> GuideCityScene::GetActorAsset(int index) const {
    // Uses find, because [] would add an empty entry, which a const method can't do.
    auto found = guideSceneActorAsset.find(index);
    return found == guideSceneActorAsset.end() ? nullptr : found->second;
}

// ---- fights

namespace {

using OpenCity::EnemyBorthType;

void Fight(GuideStep step, const std::vector<Ref<Transform>>& points, int enemyId, EnemyBorthType borthType) {
    std::vector<GuideEnemyCreateArgs> enemies;
    for (auto& point : points) enemies.push_back({point->position(), point->eulerAngles(), enemyId, borthType});
    GuideManager::Instance().CreateGuideEnemy(step, enemies);
}

void PlayCutscene(int id, bool hideHero) {
    TimeLineManager::Instance().PlayTimeLine(id, true, hideHero, nullptr, true, TimeLineAudioCtrl::Stop);
}

} // namespace

void GuideCityScene::OnEnemyEntranceEnter(int index) {
    platform::log::Write(platform::log::Severity::Info, "进入战斗区域 : " + std::to_string(index));
    auto& guide = GuideManager::Instance();
    auto open = [&](GuideStep step) { return !guide.GetGuideStepState(step); };

    // The order of the branches is the order of the script: the first open step wins, whichever
    // trigger was met. With DefendEenmy2 and DefendEenmy3 done in a later stage, the choice starts
    // at DefendEenmyEx1.
    if (open(GuideStep::DefendEenmy2)) {
        Fight(GuideStep::DefendEenmy2, GetEnemyPoints(1), 2049, EnemyBorthType::JumpToPoint);
    } else if (open(GuideStep::DefendEenmy3)) {
        SetAirWall(3);
        PlayCutscene(1003, false);
    } else if (guide.GuideSceneIndex == 1) {
        guide.TosChangeNoviceStep(2);
        // The next stage takes the place of this one, so nothing may use this object after the
        // call.
        GuideManager::BuildStage(2);
    } else if (open(GuideStep::DefendEenmyEx1)) {
        Fight(GuideStep::DefendEenmyEx1, GetEnemyPoints(2), 2049, EnemyBorthType::JumpToPoint);
    } else if (open(GuideStep::DefendEenmy5)) {
        SetAirWall(2);
        WarnOfBoss(7061, true);
    } else if (open(GuideStep::DefendEenmy6)) {
        SetAirWall(1);
        Fight(GuideStep::DefendEenmy6, GetEnemyPoints(1), 2041, EnemyBorthType::JumpToPoint);
    } else if (open(GuideStep::DefendEenmy7)) {
        // The one step that asks which trigger it was: 3 brings the boss, 2 the cutscene, and
        // another number does nothing, though its trigger has been switched off.
        if (index == 3) {
            SetAirWall(2);
            WarnOfBoss(7221, true);
        } else if (index == 2) {
            UI::OpenMask([] { PlayCutscene(1013, true); });
        }
    } else if (open(GuideStep::DefendEenmy9)) {
        SetAirWall(1);
        Fight(GuideStep::DefendEenmy9, GetEnemyPoints(1), 2021, EnemyBorthType::Direct);
    } else if (open(GuideStep::DefendEenmy10)) {
        SetAirWall(1);
        UI::OpenMask([] { PlayCutscene(1016, true); });
    }
}

} // namespace Tessar
