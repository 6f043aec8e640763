/*
 * Builds the pieces of a straight road towards +z or +x and reports when the hero and a boss step
 * on them. A piece needs its startPosition, direction and other settings before Generate, which
 * works out endPosition and builds the ground, with walls and triggers on all but the first kind.
 * Those triggers lead to OnTrigger, which keeps one flag for the hero and one for the boss and
 * calls the matching delegate. BrokenRoad is a separate component for ground that falls away: one
 * trigger starts a timer, and the timer then widens a second trigger that drops the hero.
 */
#include "city/city_boss_road_block.h"

#include <algorithm>

#include "app/data/city_tables.h"
#include "app/data/data_loader.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "city/city_area_block_manager.h"
#include "city/city_helper.h"
#include "city/house.h"
#include "city/pavement.h"
#include "enemies/bosses/boss_common.h"
#include "foundation/engine_wrappers.h"
#include "foundation/game_const.h"
#include "foundation/random_mananger.h"
#include "platform/animation/animator.h"
#include "platform/core/random.h"
#include "platform/core/time.h"
#include "platform/physics/collider.h"
#include "platform/physics/rigid_body.h"
#include "units/game_util.h"
#include "units/player.h"

namespace Tessar::OpenCity {

using EngineNative::TriggerWrapper;
using platform::Ref;
using platform::SceneObject;
using platform::Vector3;

namespace {

constexpr float Cell = CityVo::CellSize;

} // namespace

Vector3 CityBossRoadBlock::Ahead(Tessar::Direction direction) {
    return direction == Tessar::Direction::Up ? Vector3(0, 0, 1) : Vector3(1, 0, 0);
}

// Turns road coordinates into world ones: At(10, -5) is startPosition + (-5, 0, 10) for Up and
// startPosition + (10, 0, -5) for Right. The height stays that of startPosition.
Vector3 CityBossRoadBlock::At(float ahead, float aside) const {
    bool isUp = direction == Tessar::Direction::Up;
    return startPosition + (isUp ? Vector3(aside, 0, ahead) : Vector3(ahead, 0, aside));
}

// A heading of 90 turns local +z to world +x. The first side lies at negative aside, so it faces
// the road with 90 for Up and 0 for Right; the second side needs the opposite, 270 and 180.
float CityBossRoadBlock::Inwards(bool secondSide) const {
    return (direction == Tessar::Direction::Up ? 90.0f : 0.0f) + (secondSide ? 180.0f : 0.0f);
}

// ---- the usual piece

void CityBossRoadBlock::Generate() {
    constexpr int Whole = 23, Broken = 27; // CityBuild rows
    bool isUp = direction == Tessar::Direction::Up;
    size = isUp ? Pt{3, 1} : Pt{1, 3};
    // Set before the prefab is loaded, so the next piece has a place to begin even if this ground
    // is missing.
    endPosition = At(Cell, 0);
    centerGround = ResourceManager::Instance().Instantiate(
        CityHelper::PrefabPath(*DataLoader::Instance().GetCityBuild(roadBroken ? Broken : Whole)), transform());
    if (!centerGround) return; // told by the loader
    auto ground = centerGround->transform();
    ground->SetPosition(At(Cell / 2, 0));
    ground->SetLocalEulerAngles({0, isUp ? 270.0f : 0.0f, 0});
    // Only a whole piece gets a solid floor box and pavements. On a broken one the animator of the
    // first child is switched off, so the road doesn't move as soon as it is loaded.
    if (!roadBroken) {
        CreateFloorCollider(ground, Cell);
        Build::AddPavements(ground, {isUp, isUp, !isUp, !isUp}, index);
    } else if (!ground->Children().empty())
        if (auto animator = ground->Children()[0]->gameObject()->GetComponent<platform::Animator>())
            animator->SetEnabled(false);
    // The ground is turned so that its local x runs along the road in both directions. The trigger
    // is therefore 11 long and a full cell across.
    CreateAreaTrigger(ground, 11, Cell, true, true);
    AddSideWalls(Cell, Cell / 2);
}

void CityBossRoadBlock::AddSideWalls(float length, float distance) {
    for (bool second : {false, true})
        CreateClosure(At(length / 2, second ? distance : -distance), Inwards(second), length);
}

void CityBossRoadBlock::CreateClosure(Vector3 place, float heading, float size) {
    auto wall = SceneObject::Create("Closure", transform());
    wall->transform()->SetPosition(place);
    wall->transform()->SetLocalEulerAngles({0, heading, 0});
    // Local -z points away from the road, so the box reaches 15 outwards and its inner face stands
    // exactly on the given place. Move the offset together with the thickness, or the wall will
    // narrow the road.
    CityHelper::AddBox(wall, {0, 7.5f, -7.5f}, {size, 15, 15});
}

void CityBossRoadBlock::CreateFloorCollider(Ref<platform::Transform> parent, float size) {
    // The box is 2 thick with its centre 1 below the parent, which puts its top level with the
    // parent's origin.
    CityHelper::AddBox(SceneObject::Create("FloorCollider", parent), {0, -1, 0}, {size, 2, size});
}

void CityBossRoadBlock::AddBuildings(int cells, float distance) {
    // One side is finished before the other is begun, which gives sceneObjects its order. With two
    // cells the buildings stand 0.5 and 1.5 cells from the start. One that fails to load leaves no
    // entry, so those after it move up.
    for (bool second : {false, true})
        for (int i = 0; i < cells; ++i)
            CreateDecorateBuild(At((static_cast<float>(i) + 0.5f) * Cell, second ? distance : -distance),
                                Inwards(second));
}

void CityBossRoadBlock::CreateDecorateBuild(Vector3 place, float heading) {
    if (RandomBuilds.empty()) return;
    Pt look{platform::random::Range(0, 100), 0};
    auto building = ResourceManager::Instance().Instantiate(
        CityHelper::PrefabPath(*RandomMananger::Instance().Select(RandomBuilds), look), transform());
    if (!building) return;
    building->transform()->SetPosition(place);
    building->transform()->SetLocalEulerAngles({0, heading, 0});
    if (auto house = building->GetComponent<Build::House>()) house->Fit({Build::House::Beside::Street});
    sceneObjects.push_back(building);
}

void CityBossRoadBlock::Dispose() {
    // Ground, walls, buildings and triggers all hang below this object and go with it.
    if (gameObject()) gameObject()->Destroy();
}

void CityBossRoadBlock::ShowBrokenUnderFloor(bool show) {
    auto piece = centerGround ? centerGround->transform()->Find("Floor_street01_broken/box01/Object001") : nullptr;
    if (piece) piece->gameObject()->SetActive(show);
}

// ---- who comes

namespace {

// Travels inside the wrapper's std::any. OnTrigger must cast to exactly this type, as any other
// makes any_cast throw.
struct AreaTrigger {
    Ref<SceneObject> object;
    bool checkEnemy = false, checkPlayer = false;
};

} // namespace

Ref<SceneObject> CityBossRoadBlock::CreateAreaTrigger(Ref<platform::Transform> parent, float sizeX, float sizeZ,
                                                      bool checkEnemy, bool checkPlayer) {
    auto trigger = SceneObject::Create("AreaTrigger", parent);
    CityHelper::AddBox(trigger, {0, 1, 0}, {sizeX, 2, sizeZ})->SetTrigger(true);
    auto wrapper = trigger->AddComponent<TriggerWrapper>();
    wrapper->ExtraParam = AreaTrigger{trigger, checkEnemy, checkPlayer};
    wrapper->TriggerEnterAction = {this, &CityBossRoadBlock::OnTrigger};
    return trigger;
}

void CityBossRoadBlock::OnTrigger(const std::any& param, Ref<platform::Collider> other) {
    auto trigger = std::any_cast<AreaTrigger>(param);
    // The flags belong to the piece and not to a trigger, so each delegate is called at most once
    // however many triggers or colliders take part. They are set before the call, so entering
    // again during it has no effect.
    if (trigger.checkEnemy && !_bossEntered && other->gameObject()->tag() == GameTag::Enemy) {
        // Other enemies carry the same tag. Leaving before the flag is set keeps the piece waiting
        // for the boss.
        if (!platform::RefCast<Boss_Common>(UnitOf(other->gameObject()))) return;
        _bossEntered = true;
        if (BossTriggerEnterAction) BossTriggerEnterAction(this);
    } else if (trigger.checkPlayer && !_playerEntered && GameUtil::CheckPlayer(other, false)) {
        _playerEntered = true;
        if (PlayerTriggerEnterAction) PlayerTriggerEnterAction(this);
    }
}

// ---- the first one

void CityBossFirstBlock::Generate() {
    size = {3, 3};
    // Here startPosition counts as the centre of the middle cell, so the far edge of the three
    // cells is 1.5 cells ahead, not 3.
    endPosition = At(1.5f * Cell, 0);
    auto& city = CityAreaBlockManager::Instance();
    std::vector<Ref<Build::ICityGrid>> copied;
    for (int x = -1; x <= 1; ++x) {
        for (int y = -1; y <= 1; ++y) {
            Pt cell = pt + Pt{x, y};
            auto grid = city.GetCityGrid(areaBlock, cell);
            auto* vo = areaBlock.gridVos->Find(cell);
            // Several cells may lead to the same parent. A building over four of the nine cells is
            // found four times, and the list of copied grids lets it through once.
            if (!grid && vo) grid = city.GetCityGrid(areaBlock, vo->parentPt); // a part of a larger building
            if (!grid || std::ranges::count(copied, grid)) continue;
            copied.push_back(grid);
            auto copy = SceneObject::Instantiate(grid->gameObject(), transform());
            copy->transform()->SetPosition(grid->transform()->position());
            copy->transform()->SetRotation(grid->transform()->rotation());
            if (cell == pt) centerGround = copy;
            else sceneObjects.push_back(copy);
        }
    }
    if (centerGround) CreateFloorCollider(centerGround->transform(), 3 * Cell);
}

// ---- the one to fight on

void CityBossBattleBlock::Generate() {
    bool isUp = direction == Tessar::Direction::Up;
    size = isUp ? Pt{4, 2} : Pt{2, 4};
    endPosition = At(2 * Cell, 0);
    // Its template stands upright.
    centerGround = ResourceManager::Instance().Instantiate("Prefabs/Room/Floor/Indoor/1/boss/Floor_sys01_boss.prefab",
                                                           transform());
    if (!centerGround) return;
    auto ground = centerGround->transform();
    ground->SetPosition(At(Cell, 0));
    ground->SetLocalEulerAngles({-90, isUp ? 90.0f : 0.0f, 0});
    if (auto animator = centerGround->GetComponent<platform::Animator>()) animator->SetEnabled(false);
    // The ground is tipped by -90 about x, so each trigger is turned back by 90 to lie level. The
    // hero is noticed over 26 units along the road, the boss only within 2 of the middle.
    CreateAreaTrigger(ground, 26, 2 * Cell, false, true)->transform()->SetLocalEulerAngles({90, 0, 0});
    CreateAreaTrigger(ground, 4, 2 * Cell, true, false)->transform()->SetLocalEulerAngles({90, 0, 0});
    AddSideWalls(2 * Cell, Cell);
}

// ---- a breaking road

void BrokenRoad::OnStart() {
    auto init = transform()->Find("Triggers/trigger_init"), broke = transform()->Find("Triggers/trigger_broke");
    // Without both triggers the road can't break, so the component stops its own frame updates.
    if (!init || !broke) return SetEnabled(false);
    trigger_init = init->gameObject();
    trigger_broke = broke->gameObject()->GetComponent<platform::BoxCollider>();
    trigger_init->GetOrAddComponent<TriggerWrapper>()->TriggerEnterAction = {this, &BrokenRoad::InitTrigger};
    broke->gameObject()->GetOrAddComponent<TriggerWrapper>()->TriggerEnterAction = {this, &BrokenRoad::DropTrigger};
}

void BrokenRoad::InitTrigger(const std::any&, Ref<platform::Collider> other) {
    if (!GameUtil::CheckPlayer(other, false)) return;
    // Switched off so that a hero who steps back and forth can't start the timer again.
    trigger_init->SetActive(false);
    trigger_broke->SetSize({Cell, 2, 0});
    if (auto animator = transform()->Children()[0]->gameObject()->GetComponent<platform::Animator>())
        animator->Play("Broke");
    _timer = 0;
    _start = true;
    _check = false;
}

void BrokenRoad::OnFrame() {
    if (!_start) return;
    _timer += platform::time::Delta();
    if (!_check) {
        if (_timer < delay_time) return;
        // The time beyond the delay counts towards the breaking: at 0.21 s the timer goes on from
        // 0.01, and the trigger is sized in this same frame.
        _timer -= delay_time;
        _check = true;
        trigger_broke->gameObject()->SetActive(true);
    }
    SetTriggerBroken();
}

void BrokenRoad::SetTriggerBroken() {
    // Centre and depth change together, so the near edge stays at -Cell / 2 while the far one
    // advances. After 4.15 of the 8.3 seconds, broken is 0.5: the centre is at -Cell / 4, the
    // depth is Cell / 2, and the gap reaches the middle.
    float broken = std::min(_timer / broke_time, 1.0f);
    trigger_broke->transform()->SetLocalPosition({0, 0, (broken - 1) * Cell / 2});
    trigger_broke->SetSize({Cell, 2, broken * Cell});
    // The clamp yields exactly 1, so this comparison is sure to be met. The trigger stays behind
    // at full size and still drops the hero.
    if (broken == 1) SetEnabled(false);
}

void BrokenRoad::DropTrigger(const std::any&, Ref<platform::Collider> other) {
    auto hero = GameContext::hero;
    if (!hero || !GameUtil::CheckPlayer(other, false)) return;
    // Input goes first so that he can't steer while falling. With gravity on and the body no
    // longer kinematic, physics moves him; this class undoes none of it.
    hero->SetEnableInput(false);
    if (auto body = hero->GetComponent<platform::RigidBody>()) {
        body->SetGravity(true);
        body->SetKinematic(false);
    }
}

} // namespace Tessar::OpenCity

RECORD(Tessar::OpenCity::BrokenRoad)
