/*
 * Runs a boss chase along a road that is built block by block from a city cell. After a warning
 * and an entrance scene the hero is steered forward until he is near the boss, who then retreats
 * before him to the battle block. Triggers on the blocks report who enters; this extends the road,
 * removes what was passed and moves the closing walls. When the boss is dead, the whole road is
 * shifted so that its end meets the starting cell, and a trigger there ends the play. Frame
 * updates also handle breaking floors and falls.
 */
#include "city/city_boss_play.h"

#include <algorithm>
#include <fmt/core.h>

#include "app/data/city_tables.h"
#include "app/data/data_loader.h"
#include "app/data/difficulty_tables.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "city/city_area_block_manager.h"
#include "city/house.h"
#include "combat/damage.h"
#include "dungeon/drop_manager.h"
#include "enemies/behaviour/enemy_fsm.h"
#include "enemies/bosses/boss_common.h"
#include "enemies/enemy_manager.h"
#include "foundation/engine_wrappers.h"
#include "foundation/game_const.h"
#include "foundation/input_ctrl.h"
#include "foundation/random_mananger.h"
#include "foundation/timer.h"
#include "platform/cameras/virtual_camera.h"
#include "platform/core/time.h"
#include "platform/physics/collider.h"
#include "platform/physics/physics.h"
#include "platform/physics/rigid_body.h"
#include "platform/render/renderer.h"
#include "ui/ui.h"
#include "ui/ui_boss_warning.h"
#include "units/game_util.h"
#include "units/player.h"

namespace Tessar::OpenCity {

using FSM::Enemy::EnemyFSMHelper;
using platform::Ref;
using platform::SceneObject;
using platform::Vector3;

namespace {

constexpr float Cell = CityVo::CellSize;
constexpr const char* AirWall = "Prefabs/OpenWold/BattleNormalArea/AirWall.prefab";

// Only the renderers are switched, so an unseen wall still has its collider.
void ShowWall(Ref<platform::Transform> wall, bool show) {
    for (auto& part : wall->gameObject()->GetComponentsInChildren<platform::Renderer>(true)) part->SetEnabled(show);
}

// The caller's id comes first, then the one fixed in the config, then a random one of the current
// city. Ids below 1 count as unset, and 0 is returned when there is no city either.
int ChooseBoss(int wanted) {
    if (wanted >= 1) return wanted;
    if (int fixed = GameContext::game->config.openCityConfig.cityBossId; fixed >= 1) return fixed;
    auto city = CityAreaBlockManager::CurrentCity();
    return city ? city->RandomCityBossId() : 0;
}

} // namespace

// ---- how it begins

void CityBossPlay::Generate(Direction direction, Pt pt, const AreaBlockVo& area, bool isEndless, int bossId) {
    _direction = direction;
    _cityBlockPt = pt;
    areaBlock = area;
    loop = isEndless;
    _bossId = ChooseBoss(bossId);
    auto ahead = CityBossRoadBlock::Ahead(direction);
    // Without a city block, or when its cell isn't found, the road starts at the world's origin.
    bool isInCity = area.id >= 1;
    auto start = isInCity ? CityAreaBlockManager::Instance().GetCityGrid(area, pt) : nullptr;
    _fistRoadCenterPos = start ? start->transform()->position() : Vector3(0);

    _vcam = ResourceManager::Instance().Instantiate(
        fmt::format("Prefabs/VCam/CityBoss_vcam_{}.prefab", direction == Direction::Up ? "up" : "right"));
    if (auto camera = _vcam ? _vcam->GetComponent<platform::VirtualCamera>() : nullptr)
        camera->follow = GameContext::hero->transform();
    // The boxes are 15 deep and centred 7.5 off, so each has one face exactly at its place: this
    // one reaches backwards from there, the boss's one forwards.
    _roadClosureTf = AddClosure({0, 7.5f, -7.5f}, _fistRoadCenterPos - ahead * (Cell / 2), true);
    _bossClosureTf = AddClosure({0, 7.5f, 7.5f}, _fistRoadCenterPos + ahead * (4 * Cell), false);

    // This must be filled before the first AddBlock, which hands the list to the block ahead of
    // generating it.
    for (auto& row : DataLoader::Instance().GetCityBuild())
        if (Build::CanHaveEntrance(*row)) RandomBuilds.push_back(row);
    if (isInCity) {
        auto first = platform::Make<CityBossFirstBlock>();
        first->pt = pt;
        first->areaBlock = area;
        AddBlock(std::move(first), 0, _fistRoadCenterPos, false);
        _curBlock = allBlocks[0].get();
    } else {
        AddBlock(platform::Make<CityBossRoadBlock>(), 0, _fistRoadCenterPos, false);
    }
    // Blocks 1 to BossRoadIndex follow block 0. PlayerEnter makes further ones once the hero has
    // come that far.
    for (int i = 0; i < BossRoadIndex; ++i) GenerateNextRoad();

    // BeginRun gives the controls back and CloseIn the panels. Dispose releases both as well, in
    // case the play ends sooner.
    _controls.Take();
    _panels.Take();
    UI::Open(UI::BOSS_WARNING);
    DropManager::Instance().ClearAll();
    // One cell short of the boss's closure, which stands four cells ahead.
    monsterBornPos = _fistRoadCenterPos + ahead * (3 * Cell);
    BossBorn();
}

Ref<platform::Transform> CityBossPlay::AddClosure(Vector3 center, Vector3 place, bool isSeen) {
    auto closure = SceneObject::Create("Closure", transform());
    auto look = ResourceManager::Instance().Instantiate(AirWall, closure->transform());
    if (look) look->transform()->SetLocalScale({2, 1, 1});
    // BossEnter and BossDie put the boss's closure on the default layer later, when it is shown.
    if (!isSeen) closure->SetLayer(GameLayer::PlayerObstruct);
    auto box = closure->AddComponent<platform::BoxCollider>();
    box->SetCenter(center);
    box->SetSize({2 * Cell, 15, 15});
    closure->transform()->SetLocalEulerAngles({0, RoadHeading(), 0});
    closure->transform()->SetLocalPosition(place);
    ShowWall(closure->transform(), isSeen);
    return closure->transform();
}

// _boss is set in the callback and stays null if the enemy is no Boss_Common, so code that runs
// each frame has to test it.
void CityBossPlay::BossBorn() {
    EnemyManager::Instance().CreateEnemyById(
        _bossId, monsterBornPos,
        [this](Ref<Enemy> enemy) {
            _boss = platform::RefCast<Boss_Common>(enemy);
            if (!_boss) return;
            _boss->transform()->SetLocalEulerAngles({0, RoadHeading() + 180, 0}); // towards the hero
            _boss->backAction = true;
            _boss->backDirection = _boss->transform()->forward();
        },
        EnemyBorthType::Immediately);
}

void CityBossPlay::WarningAnimEnd() {
    auto scene = ResourceManager::Instance().Instantiate("Prefabs/Effect/Boss/7001BornAnim.prefab", transform());
    // Without the scene no animation end would ever come, and the hero would stay without
    // controls.
    if (!scene) return BeginRun(); // told by the loader
    scene->transform()->SetPosition(monsterBornPos);
    auto camera = scene->GetComponentInChildren<platform::VirtualCamera>(true);
    if (camera && _direction == Direction::Right) { // it was made for the other way
        auto place = camera->transform();
        auto at = place->localPosition(), turn = place->localEulerAngles();
        // Swapping x and z and turning by 90 degrees carries the shot over to the other axis: {2,
        // 3, -5} becomes {-5, 3, 2}.
        place->SetLocalPosition({at.z, at.y, at.x});
        place->SetLocalEulerAngles({turn.x, turn.y + 90, turn.z});
    }
    // The animation may end after the play is gone, so the handler tests this reference instead of
    // relying on this.
    Ref<CityBossPlay> self = this;
    scene->GetOrAddComponent<EngineNative::AnimationEventWrapper>()->AnimationEndAction = [self, scene, camera] {
        if (camera) camera->priority = 0;
        scene->DestroyAfter(2);
        if (self) self->BeginRun();
    };
}

// From here OnUpdate sets the direction each frame through KeepRunning, until CloseIn or Dispose
// clears FixDirection.
void CityBossPlay::BeginRun() {
    _controls.Release();
    InputCtrl::Instance().FixDirection = true;
    _movingForward = true;
    KeepRunning();
}

// Along the middle of the road, as trees and lamps stand beside it.
void CityBossPlay::KeepRunning() {
    constexpr float SteepestWithin = 3; // units from the middle
    auto ahead = CityBossRoadBlock::Ahead(_direction);
    auto aside = _fistRoadCenterPos - GameContext::hero->transform()->position();
    // Taking away the part along the road leaves just the way to its middle.
    aside -= ahead * Along(aside);
    aside.y = 0;
    // Within 3 units the pull grows with the distance, beyond that it is 1. At 1.5 units off it is
    // 0.5, a turn of about 27 degrees; at 6 units it is 1, which gives 45 degrees. The max also
    // avoids dividing by zero in the middle.
    aside /= std::max(platform::Length(aside), SteepestWithin);
    InputCtrl::Instance().direction = platform::Normalize(ahead + aside);
}

void CityBossPlay::CloseIn() {
    constexpr float BackSpeed = -8; // units a second
    // OnUpdate calls this while _movingForward is set, so clearing it makes this happen once.
    _movingForward = false;
    InputCtrl::Instance().FixDirection = false;
    _panels.Release();
    for (auto* panel : {UI::MINI_MAP, UI::MAIN, UI::HUD, UI::HUD_TIP}) UI::Open(panel);
    _boss->EnterSearchState();
    EnemyFSMHelper::ChangeMoveType(*_boss, EnemyMoveType::SpecifyMove, true);
    // The boss faces the hero, so a negative speed along his forward takes him away, up the road.
    _boss->MoveAt(BackSpeed, _boss->transform()->forward());
}

// ---- each frame

void CityBossPlay::OnUpdate() {
    constexpr float Showings = 3;
    auto warning = UI::Panel<UIBossWarning>();
    if (warning && warning->GetAnimStateTime() >= Showings) {
        // The panel goes first, so that the next frame doesn't find it and start the entrance
        // again.
        UI::Dispose(UI::BOSS_WARNING);
        WarningAnimEnd();
    }
    auto hero = GameContext::hero;
    if (!hero) return;
    if (_movingForward) KeepRunning();
    if (_movingForward && _boss) {
        float distance = Along(_boss->transform()->position()) - Along(hero->transform()->position());
        if (distance <= GameContext::game->config.openCityConfig.cityBackDistance) CloseIn();
    }
    if (_boss && !_reachedBattleArea) { // the wall goes with him
        auto ahead = CityBossRoadBlock::Ahead(_direction);
        auto place = _bossClosureTf->localPosition();
        // The wall is moved by the difference along the road only, keeping its height and side: a
        // wall at 40 with the boss at 46 moves by 6.
        _bossClosureTf->SetLocalPosition(place + ahead * (Along(_boss->transform()->position()) - Along(place)));
    }
    if (_brokeCheck) BreakRoad();
    CheckDrop();
}

void CityBossPlay::BreakRoad() {
    constexpr float Deep = 16385, Step = 1.5f, FallSpeed = 12;
    auto hero = GameContext::hero->transform();
    auto place = hero->position();
    auto below = platform::physics::RaycastAll(place + platform::Up, -platform::Up, Deep);
    // The ray starts one unit above his feet, so a distance over 1.5 means that the first hit is
    // more than half a unit below them. He is then lowered by 12 units a second.
    if (below.empty() || below.front().distance > Step) // the ground is gone
        hero->SetPosition(place - platform::Up * FallSpeed * platform::time::Delta());
    for (auto& hit : below) {
        auto piece = hit.collider->Body();
        // The list keeps a piece from getting a new timer on each frame that he stands on it.
        if (!piece || !piece->isKinematic || std::ranges::count(_brokenPieces, piece)) continue;
        // Pieces that were destroyed read as null; clearing them stops the list from growing.
        std::erase(_brokenPieces, nullptr);
        _brokenPieces.push_back(piece);
        auto timer = Util::TimerManager::Instance().Create(
            Util::Timer::DEC, GameContext::game->config.openCityConfig.brokeStartTime, piece->gameObject(), false);
        Ref<CityBossPlay> self = this;
        timer->EndHandler = [self, piece, place] {
            piece->SetKinematic(false);
            // The push acts where the hero was when the timer started, so a piece hit away from
            // its centre also tips over.
            piece->AddForceAt({0, -10, 0}, place);
            if (self) std::erase(self->_brokenPieces, piece);
        };
    }
}

void CityBossPlay::CheckDrop() {
    constexpr float Depth = -1, Seconds = 2;
    constexpr int Hurt = 2;
    auto hero = GameContext::hero;
    // A _dropTime of zero or less means that no fall is being timed. Once he is below -1 it counts
    // down from 2 seconds, whatever his height is by then, and ends at or below zero, ready for
    // the next fall.
    if (_dropTime <= 0) {
        if (hero->transform()->position().y >= Depth) return;
        _dropTime = Seconds;
    }
    _dropTime -= platform::time::Delta();
    if (_dropTime > 0) return;
    // He is put on the block after the one he entered last, or on that one if it is the end of the
    // road. Before any was entered, the first block serves.
    auto next = _curBlock ? GetBlock(_curBlock->index + 1) : nullptr;
    if (!next) next = _curBlock ? _curBlock : Ref(allBlocks.front().get()); // the road has no more
    hero->transform()->SetPosition(next->transform()->position() + CityBossRoadBlock::Ahead(_direction));
    if (auto body = hero->GetComponent<platform::RigidBody>()) { // by which a breaking road let him fall
        body->SetGravity(false);
        body->SetKinematic(true);
    }
    hero->SetEnableInput(true);
    Battle::Damage damage;
    damage.AddOne(Hurt, Battle::DamageAttr::None);
    hero->TakeDamage(damage);
    // No floor breaks under him until PlayerEnter sees him on a broken block again.
    _brokeCheck = false;
}

// ---- the road

Ref<CityBossRoadBlock> CityBossPlay::GetBlock(int index) const {
    // The index is searched for because it isn't the position in allBlocks: PlayerEnter removes
    // blocks from the front.
    auto found = std::ranges::find(allBlocks, index, [](auto& block) { return block->index; });
    return found == allBlocks.end() ? nullptr : found->get();
}

// The block's fields and its object must be set before Generate. The object is a child of the
// play's, so moving the play later moves the whole road.
void CityBossPlay::AddBlock(platform::Own<CityBossRoadBlock> made, int index, Vector3 start, bool isBroken) {
    auto& block = *made;
    block.index = index;
    block.startPosition = start;
    block.direction = _direction;
    block.roadBroken = isBroken;
    block.RandomBuilds = RandomBuilds;
    block.PlayerTriggerEnterAction = {this, &CityBossPlay::PlayerEnter};
    block.BossTriggerEnterAction = {this, &CityBossPlay::BossEnter};
    block.SetGameObject(SceneObject::Create("Block_" + std::to_string(index), transform()));
    block.transform()->SetPosition(start);
    block.Generate();
    block.GenerateNearBuild();
    // The new block isn't in the list yet, so back() is the one before it. Between two broken
    // blocks the earlier one's lower floor is hidden.
    if (isBroken && !allBlocks.empty() && allBlocks.back()->roadBroken) allBlocks.back()->ShowBrokenUnderFloor(false);
    allBlocks.push_back(std::move(made));
}

// An endless road has runs of broken pieces with a whole one between them.
bool CityBossPlay::NextIsBroken(int index) {
    if (_complete) return false;
    // Blocks 0 to 2 are whole, and from 3 on all are broken if HasBroken is set.
    if (!loop) return HasBroken && index > 2;
    // _brokenRoadCount holds how many broken pieces are still due. At zero this piece is whole and
    // a new number is drawn: a 4 gives one whole piece and then four broken ones.
    if (_brokenRoadCount >= 1 && index > 2) {
        --_brokenRoadCount;
        return HasBroken;
    }
    _brokenRoadCount = RandomMananger::Instance().Next(3, 6);
    return false;
}

void CityBossPlay::GenerateNextRoad() {
    int index = allBlocks.back()->index + 1;
    AddBlock(platform::Make<CityBossRoadBlock>(), index, allBlocks.back()->endPosition, NextIsBroken(index));
}

void CityBossPlay::GenerateBattleBlock() {
    AddBlock(platform::Make<CityBossBattleBlock>(), allBlocks.back()->index + 1, allBlocks.back()->endPosition, false);
}

void CityBossPlay::PlayerEnter(Ref<CityBossRoadBlock> block) {
    constexpr int LastThatGrows = 5;
    _curBlock = block;
    _brokeCheck = !_complete && block->roadBroken;
    // The wall follows to the start of the block he has just entered and shuts off the way back.
    _roadClosureTf->SetPosition(block->transform()->position());
    if (block->index < BossRoadIndex) return;
    std::erase_if(allBlocks, [&](auto& old) {
        // The block right behind him stays: on entering block 7, those up to 5 go and 6 is kept.
        bool isPassed = old->index < block->index - 1;
        if (isPassed) old->Dispose();
        return isPassed;
    });
    // MergeCopyAndCity has already laid the last pieces up to the city, and one more would run
    // past the join.
    if (_complete) return;
    // A road that isn't endless gets its battle block here, and a plain piece more for each later
    // block up to index 5.
    if (!loop && block->index == BossRoadIndex) return GenerateBattleBlock();
    if (loop || block->index <= LastThatGrows) GenerateNextRoad();
}

void CityBossPlay::BossEnter(Ref<CityBossRoadBlock> block) {
    // Every block reports the boss, but only the battle block ends his retreat and undoes what
    // CloseIn set.
    if (!platform::RefCast<CityBossBattleBlock>(block) || !_boss) return;
    _boss->backAction = false;
    _boss->RestoreMoveSpeed();
    EnemyFSMHelper::ChangeMoveType(*_boss, EnemyMoveType::FreeMove, true);
    // This stops OnUpdate from pulling the wall along with him, so it can stay at the end of the
    // block.
    _reachedBattleArea = true;
    _bossClosureTf->gameObject()->SetLayer(GameLayer::Default);
    _bossClosureTf->SetPosition(block->endPosition);
    ShowWall(_bossClosureTf, true);
}

// ---- the boss is dead: back into the city

void CityBossPlay::CloseRoadBehindBoss(float beyond) {
    auto& last = *allBlocks.back();
    // The stored positions date from when the block was made, but their difference still holds
    // after the road has moved. With 100 and 130 stored, the block now at 40 and 2 beyond, the
    // wall goes to 72.
    auto length = Along(last.endPosition) - Along(last.startPosition);
    auto ahead = CityBossRoadBlock::Ahead(_direction);
    auto start = last.transform()->position(); // wherever the road lies by now
    _bossClosureTf->SetPosition(start + ahead * (length + beyond));
    ShowWall(_bossClosureTf, true);
}

void CityBossPlay::BossDieStateEnter() {
    CloseRoadBehindBoss(0);
    // The boss still exists while he dies, and OnUpdate would otherwise draw the wall back to him.
    _reachedBattleArea = true;
}

// BossDie clears _boss, so afterwards _complete alone tells that he was beaten.
bool CityBossPlay::IsWon() const { return _complete || (_boss && !_boss->IsAlive()); }

void CityBossPlay::BossDie() {
    _brokeCheck = false;
    // Set before the merge, as this makes NextIsBroken answer with whole pieces and keeps
    // PlayerEnter from adding blocks. The wall is placed after the merge, when the road has its
    // final position.
    _complete = true;
    _boss = nullptr;
    MergeCopyAndCity();
    CloseRoadBehindBoss(2);
    auto object = _bossClosureTf->gameObject();
    // The wall no longer blocks; walking into it leaves the play.
    object->GetOrAddComponent<platform::BoxCollider>()->SetTrigger(true);
    object->SetLayer(GameLayer::Default);
    Ref<CityBossPlay> self = this;
    object->GetOrAddComponent<EngineNative::TriggerWrapper>()->TriggerEnterAction =
        [self](const std::any&, Ref<platform::Collider> other) {
            if (self && GameUtil::CheckPlayer(other, false)) self->ExitPlay();
        };
}

// The road is moved until it ends where the chase began.
void CityBossPlay::MergeCopyAndCity() {
    // KeepBuildings counts back through the last three blocks and matches them with the city's
    // cells, so these must be fresh.
    for (int i = 0; i < 3; ++i) GenerateNextRoad();
    CityAreaBlockManager::Instance().ReactiveBlockEntities();
    auto target = _fistRoadCenterPos - CityBossRoadBlock::Ahead(_direction) * (Cell / 2);
    // The road, the hero and the drops all move by the same offset, so nothing changes between
    // them. An end at 300 and a target of 20 shift them all by -280.
    auto offset = target - allBlocks.back()->endPosition;
    transform()->SetPosition(transform()->position() + offset);
    auto hero = GameContext::hero->transform();
    hero->SetPosition(hero->position() + offset);
    DropManager::Instance().MoveDropObjectPosition(offset);

    // Counts the cells from the block behind the hero to the end, and one extra. This is how far
    // back the city has to be cleared.
    int cellsLong = 1, from = _curBlock ? _curBlock->index - 1 : 0;
    for (auto& block : allBlocks)
        if (block->index >= from) cellsLong += _direction == Direction::Up ? block->size.y : block->size.x;
    KeepBuildings(cellsLong);
    ShowCityWalls(false);
}

// What stands in the city where the road now lies is hidden, but for large buildings that reach beyond it. Those and
// the houses next to where he arrives take the places of the road's own.
void CityBossPlay::KeepBuildings(int cellsLong) {
    auto& city = CityAreaBlockManager::Instance();
    bool isUp = _direction == Direction::Up;
    // Counts back from the starting cell and sideways from the road. From {5, 8}, 2 back and 1
    // aside is {6, 6} on a road going up and {3, 9} on one going right.
    auto cellAt = [&](int back, int aside) { return _cityBlockPt + (isUp ? Pt{aside, -back} : Pt{-back, aside}); };
    auto isLarge = [](const GridVo& vo) { return vo.width >= 2 || vo.height >= 2; };
    std::vector<Pt> kept;
    for (int aside : {-1, 1})
        for (int back : {1, 0})
            if (auto* vo = areaBlock.gridVos->Find(cellAt(back, aside)); vo && isLarge(*vo))
                kept.push_back(vo->parentPt);

    for (int back = 3; back >= 1; --back) {
        auto& block = *allBlocks[allBlocks.size() - back];
        for (int side : {0, 1}) {
            Pt cell = cellAt(back, side ? 1 : -1);
            auto* vo = areaBlock.gridVos->Find(cell);
            if (!vo || side >= static_cast<int>(block.sceneObjects.size())) continue;
            if (isLarge(*vo)) {
                // The large building of the city stays visible, so the road's own one in its place
                // must go.
                if (std::ranges::count(kept, vo->parentPt)) block.sceneObjects[side]->SetActive(false);
            } else if (auto grid = city.GetCityGrid(areaBlock, cell); grid && back == 1) {
                block.sceneObjects[side]->SetActive(false);
                // A copy is needed because the loop below hides the original, which isn't among
                // the kept ones.
                auto copy = SceneObject::Instantiate(grid->gameObject(), block.transform());
                copy->transform()->SetPosition(grid->transform()->position());
                copy->transform()->SetRotation(grid->transform()->rotation());
                copy->SetActive(true);
                block.sceneObjects.push_back(copy);
            }
        }
    }
    // The strip is seven cells wide, with the road's own line in the middle.
    for (int back = 1; back <= cellsLong; ++back)
        for (int aside = -3; aside <= 3; ++aside)
            if (auto grid = city.GetCityGrid(areaBlock, cellAt(back, aside));
                grid && !std::ranges::count(kept, grid->pt))
                grid->gameObject()->SetActive(false);
}

void CityBossPlay::ShowCityWalls(bool show) {
    auto entity = CityAreaBlockManager::Instance().GetAreaBlockEntity(areaBlock.id - 1);
    auto walls = entity && entity->transform() ? entity->transform()->Find("colliders") : nullptr;
    if (walls) walls->gameObject()->SetActive(show);
}

void CityBossPlay::ExitPlay() {
    ShowCityWalls(true);
    // The city walls are shown again before this, while the play is still whole, and the manager
    // is told last.
    Dispose();
    CityAreaBlockManager::Instance().ExitCityBoss();
}

void CityBossPlay::Dispose() {
    _controls.Release();
    _panels.Release();
    // After CloseIn the direction is already free, so only a play that ends during the run has to
    // reset it.
    if (_movingForward) InputCtrl::Instance().FixDirection = false; // he is his own master again
    // The camera was made without a parent and needs its own removal; blocks and closures are
    // children and go with the object.
    if (_vcam) {
        _vcam->SetActive(false);
        _vcam->DestroyAfter(2);
    }
    if (gameObject()) gameObject()->Destroy();
}

} // namespace Tessar::OpenCity
