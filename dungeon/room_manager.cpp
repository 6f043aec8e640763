/*
 * Builds the bodies of a layer's rooms, walls and check boxes and then runs the room the hero is
 * in. CreateDungeonRoom and CreateDungeonWall fill the scene and collect doors and checkBoxs,
 * which SetRoom and SetDoorState work on afterwards. SetRoom starts a fight by creating enemies
 * and closing the doors; OpenRoomDoor opens them again and may drop a crate. Enemies, spawn
 * points, crates and the position range are all taken from curRoom, so it has to be up to date
 * before these methods run.
 */
#include "dungeon/room_manager.h"

#include "app/audio_manager.h"
#include "app/data/data_loader.h"
#include "app/data/drop_tables.h"
#include "app/data/room_tables.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "app/scene_helper.h"
#include "app/scene_main.h"
#include "city/city_area_block_manager.h"
#include "combat/property.h"
#include "dungeon/boss_room.h"
#include "dungeon/decorate.h"
#include "dungeon/dungeon.h"
#include "dungeon/room_check_box.h"
#include "enemies/enemy_manager.h"
#include "enemies/pets/pet_manager.h"
#include "foundation/debugger.h"
#include "foundation/engine_extensions.h"
#include "foundation/game_const.h"
#include "foundation/random_mananger.h"
#include "foundation/timer.h"
#include "platform/animation/animator.h"
#include "platform/assets/template.h"
#include "platform/physics/collider.h"
#include "ui/ui.h"
#include "ui/ui_battle_result.h"
#include "units/player.h"
#include "units/player_guide_ctrl.h"

namespace Tessar {

using platform::Ref;
using platform::SceneObject;
using platform::Transform;
using platform::Vector3;

namespace {

constexpr float Cell = RoomConst::RoomSize;

// The root of one kind of thing; it goes with its scene.
Ref<Transform> RootOf(Ref<SceneObject>& root, const char* name) {
    if (!root) root = SceneObject::Create(name);
    return root->transform();
}

constexpr float EnemyDistance = 0.5f, CrateDistance = 1.4f; // from the hero, where they appear

// Without a hero each distance is the largest float, so NearestToHero passes over every place and
// returns 0, and a crate point never counts as too close.
float DistanceToHero(const Transform& place) {
    return GameContext::hero ? platform::Distance(place.position(), GameContext::hero->transform()->position())
                             : std::numeric_limits<float>::max();
}

// The place nearest to the hero among those that are further away than that; the first one when there is none.
size_t NearestToHero(const std::vector<Ref<Transform>>& points, float away) {
    // 0 is also the answer for an empty list, so callers check for places first. With distances
    // 0.3, 4 and 2 and away 0.5, the first is too close and the result is 2.
    size_t nearest = 0;
    float least = std::numeric_limits<float>::max();
    for (size_t i = 0; i < points.size(); ++i) {
        float distance = DistanceToHero(*points[i]);
        if (distance <= away || distance >= least) continue;
        nearest = i;
        least = distance;
    }
    return nearest;
}

} // namespace

int RoomManager::LayerStyle() const { return RoomStyle ? RoomStyle->greatStyle : 0; }

std::string RoomManager::GetElementPath(RoomElement element, int smallStyle, int elementIndex, int extraParam) const {
    std::string root = ResoucePath::ROOM;
    switch (element) {
    case RoomElement::Floor:
        return root + fmt::format("Floor/Indoor/{}/{}/Floor_{}.prefab", LayerStyle(), smallStyle, elementIndex);
    case RoomElement::Wall:
        return root + fmt::format("Wall/{}/{}/Wall_{}_{}.prefab", LayerStyle(), smallStyle, extraParam, elementIndex);
    case RoomElement::Element:
        return root + fmt::format("Room/{}/{}/{}/Room_{}.prefab", LayerStyle(), smallStyle, extraParam, elementIndex);
    }
    return {};
}

std::string RoomManager::GetEventElementPath(int eventType) const {
    constexpr int EventFolder = 20;
    return ResoucePath::ROOM + fmt::format("Room/{}/{}/Room_{}.prefab", LayerStyle(), EventFolder, eventType);
}

// ---- into the scene

void RoomManager::CreateDungeonRoom(Ref<Room> room) {
    auto body = SceneObject::Create("Room_" + std::to_string(room->Index));
    body->transform()->SetPosition(Vector3(static_cast<float>(room->pt.x), 0, static_cast<float>(room->pt.y)) * Cell);
    room->SetGameObject(body);

    if (auto boss = platform::RefCast<BossRoom>(room)) {
        boss->BuildFloor();
    } else {
        auto tile = ResourceManager::Instance().SyncLoad<platform::Template>(
            GetElementPath(RoomElement::Floor, room->SmallStyle, room->GetElementIndex(RoomElement::Floor), 0), 0,
            true);
        // Tiles go column by column with SizeY rows each: in a 2 x 2 room, tile 3 is column 1, row
        // 1. The half sets a tile at the middle of its cell. Without a template the floor is left
        // out.
        for (int i = 0; tile && i < room->Size(); ++i) {
            auto floor = tile->Instantiate(body->transform());
            float column = static_cast<float>(i / room->SizeY), row = static_cast<float>(i % room->SizeY);
            floor->transform()->SetLocalPosition({(column + 0.5f) * Cell, 0, (row + 0.5f) * Cell});
        }
    }
    if (room->RoomStyle == RoomStyle::Start) curRoom = room;
    try {
        room->Generate();
    } catch (const std::exception& e) {
        utils::Debugger::LogException(e); // the rest of the layer is still of use
    }
}

void RoomManager::CreateDungeonWall(MapLayer& layer) {
    auto root = RootOf(_wallRoot, "WallRoot");
    for (auto& wall : layer.WallList) {
        int hasDoor = wall->aisle ? 1 : 0;
        auto path = GetElementPath(RoomElement::Wall, wall->smallStyle, wall->elementIndex, hasDoor);
        if (wall->boss) path = fmt::format("{}Wall/{}/boss/Wall_{}_1.prefab", ResoucePath::ROOM, LayerStyle(), hasDoor);
        auto body = ResourceManager::Instance().Instantiate(path, root);
        if (wall->aisle) {
            // The check boxes are made even if the wall has no body, so that the way into the next
            // room is still noticed.
            CreateCheckBox(wall->aisle, RootOf(_checkBoxRoot, "CheckBoxRoot"));
            auto door = body ? body->transform()->Find("door") : nullptr;
            if (door) doors.push_back(door->gameObject());
            else if (body) utils::Debugger::LogError("Wall no door! {0}", path);
        }
        if (!body) continue;
        wall->InitEntity(body);
        body->SetTag(GameTag::Wall);
        body->SetLayer(GameLayer::Wall);
        bool upright = wall->dir == WallDirection::Vertical;
        float x = static_cast<float>(wall->pt.x), z = static_cast<float>(wall->pt.y);
        // A vertical wall stands on the left edge of its cell, another on the lower edge, each at
        // the middle of that edge: for cell (2, 3) that is (2, 3.5) or (2.5, 3), in cells. The
        // second kind needs the quarter turn below.
        body->transform()->SetLocalPosition(Vector3(upright ? x : x + 0.5f, 0, upright ? z + 0.5f : z) * Cell);
        body->transform()->SetLocalEulerAngles({0, upright ? 0.0f : 90.0f, 0});
    }
}

void RoomManager::CreateCheckBox(Ref<Aisle> aisle, Ref<Transform> root) {
    constexpr float FromDoor = 1, Height = 1;
    bool sideways = aisle->dir == Direction::Left || aisle->dir == Direction::Right;
    float x = static_cast<float>(aisle->pt.x), z = static_cast<float>(aisle->pt.y);
    Vector3 door = Vector3(sideways ? x : x + 0.5f, 0, sideways ? z + 0.5f : z) * Cell + Vector3(0, Height, 0);

    auto make = [&](Ref<Room> room, Direction arrow, bool guide) -> Ref<RoomCheckBox> {
        auto body = ResourceManager::Instance().Instantiate("Prefabs/Room/RoomCheckCube.prefab", root);
        if (!body) return nullptr;
        // For a door leading right, the earlier room's box lies one unit to its left and the later
        // room's one unit to its right, because the second call passes the reversed direction.
        body->transform()->SetPosition(door - Point::GetVector(arrow) * FromDoor); // its arrow points at the door
        auto box = body->GetOrAddComponent<RoomCheckBox>();
        // SetRoom comes first because it looks up the arrow that SetArrowDir turns.
        box->SetRoom(room);
        box->SetArrowDir(arrow);
        box->arrowGuide = guide;
        box->SetEnter({&SceneMain::Instance(), &SceneMain::CheckBox});
        checkBoxs.push_back(box);
        return box;
    };
    aisle->prevCheckBox = make(aisle->prevRoom, aisle->dir, true);
    aisle->postCheckBox = make(aisle->postRoom, Point::GetReverse(aisle->dir), false);
    // SetRoom only switches arrows that have arrowGuide, so this one stays hidden from here on.
    if (aisle->postCheckBox) aisle->postCheckBox->ShowArrow(false);
}

void RoomManager::ClearCoroutine() {
    if (_crateTimer) _crateTimer->Stop();
    _crateTimer = nullptr;
}

void RoomManager::ClearCheckBoxes() {
    for (auto& box : checkBoxs)
        if (box) box->gameObject()->Destroy();
    checkBoxs.clear();
    doors.clear();
}

// ---- the hero moves on

void RoomManager::SetRoom(Ref<Room> room) {
    if (GameContext::NavPlane) GameContext::NavPlane->transform()->SetPosition(room->Center());

    auto& props = SceneMain::Instance().SceneDecorates;
    props.clear();
    // The props come from curRoom while the boxes and the fight go by room, so the caller has to
    // make them the same first; CreateEnemies below relies on it too.
    if (curRoom && curRoom->gameObject()) curRoom->GetComponentsInChildren<Decorate>(true, props);

    for (auto& box : checkBoxs) {
        if (!box) continue;
        bool here = box->GetRoom() == room;
        // Only the boxes of other rooms react, so this room isn't reported again while the hero is
        // in it.
        box->EnableCollider(!here);
        if (box->arrowGuide) box->ShowArrow(here);
    }

    auto battle = platform::RefCast<BattleRoom>(room);
    bool fight = battle && battle->NeedCreateEnemy && !battle->complete;
    if (fight && battle->RoomStyle == RoomStyle::Boss) {
        // A number above 0 tells OpenRoomDoor that there was a real fight.
        battle->curWeaves = 1; // it brings its own
    } else if (fight && battle->WaveCount() > 0) {
        battle->curWeaves = 0;
        CreateEnemies();
        // CreateEnemies stops at the first wave that brings someone. If the first of 3 waves
        // brings nobody, curWeaves is 1 and the doors close; if none does, it reaches 3 and the
        // room is complete with open doors.
        fight = battle->curWeaves < battle->WaveCount();
        battle->complete = !fight; // nobody can come, so there is nothing to win
    } else {
        fight = false;
    }
    SetDoorState(fight);
}

void RoomManager::SetDoorState(bool closed) {
    auto blocks = [](Ref<SceneObject> door) { return door ? door->GetComponent<platform::BoxCollider>() : nullptr; };
    // SetRoom comes here for every room, so the sound is tied to a real change, read from the
    // first door. All doors of the layer share one state.
    if (auto first = doors.empty() ? nullptr : blocks(doors.front()); first && first->Enabled() != closed)
        if (auto sounds = AudioManager::Instance().GetAudioCfg<AudioConfigEnv>(AudioType::EnvCfg))
            AudioManager::Instance().PlaySE(closed ? sounds->CloseDoorClip : sounds->OpenDoorClip, false);

    for (auto& door : doors) {
        if (auto collider = blocks(door)) collider->SetEnabled(closed);
        if (auto animator = door ? door->GetComponent<platform::Animator>() : nullptr)
            animator->Play(closed ? "Close" : "Open");
    }
    // With the boxes inactive the hero can't set off a change of room during a fight.
    for (auto& box : checkBoxs)
        if (box) box->gameObject()->SetActive(!closed);
    bool wayOn = curRoom && curRoom->RoomStyle != RoomStyle::Boss && curRoom->RoomStyle != RoomStyle::End;
    if (GameContext::hero) GameContext::hero->PlayerGuideCtrl->ShowGuideArrow(!closed && wayOn);
    if (closed) PetManager::CallThroughDoor();
}

// ---- enemies

Ref<Transform> RoomManager::GetMonsterTransform(Ref<Room> room) const {
    // room only has to exist; the points are those of curRoom, which is also what the callers here
    // pass.
    if (!room || !curRoom || !curRoom->transform()) return nullptr;
    auto points = curRoom->ElementGo ? curRoom->ElementGo->transform()->Find("Monster") : nullptr;
    if (!points) points = curRoom->transform()->Find("Element/Monster");
    if (!points) utils::Debugger::LogError("未配置怪物生成点!");
    return points;
}

std::vector<Ref<Transform>> RoomManager::GetMonsterPoints(Ref<Room> room) const {
    return EngineExtensions::Children(GetMonsterTransform(room));
}

// Waves for which nobody can come are left out.
void RoomManager::CreateEnemies() {
    auto battle = platform::RefCast<BattleRoom>(curRoom);
    if (!battle || !battle->gameObject()) return;
    // Whether a wave came is judged by the number of living enemies. On success curWeaves isn't
    // raised here; the timer in the other overload does that later.
    int before = EnemyManager::Instance().GetAliveEnemyCount();
    for (; battle->curWeaves < battle->WaveCount(); ++battle->curWeaves) {
        CreateEnemies(GetMonsterPoints(battle), (*battle->waveData)[battle->curWeaves]);
        if (EnemyManager::Instance().GetAliveEnemyCount() > before) return;
    }
}

void RoomManager::CreateEnemies(const std::vector<Ref<Transform>>& points, const Model::EnemyWaveVo& wave) {
    std::vector<int> ids;
    // One id per enemy: 2 of id 5 and 1 of id 7 give 5, 5, 7, and a negative number counts as 0.
    // If there are only 2 places, the tail is dropped and 5, 5 remain.
    for (auto& enemy : wave.enemyNums) ids.insert(ids.end(), std::max(0, enemy.num), enemy.id);
    if (ids.empty()) return utils::Debugger::LogError("怪物数量为0");
    if (points.empty()) return utils::Debugger::LogError("此房间配置怪物生成点为0！");
    if (ids.size() > points.size()) {
        utils::Debugger::LogError("EnemyConfig配置中怪物的总数量大于部怪点的数量！");
        ids.resize(points.size());
    }

    auto free = points;
    // The first enemy gets the place nearest to the hero, though not right on him. That place then
    // leaves the list, so the random places for the others can't include it.
    size_t nearest = NearestToHero(free, EnemyDistance);
    std::vector<Ref<Transform>> places = {free[nearest]};
    free.erase(free.begin() + static_cast<ptrdiff_t>(nearest));
    auto others =
        RandomMananger::Instance().RandomSelectIndex(static_cast<int>(ids.size()) - 1, static_cast<int>(free.size()));
    for (int index : others.value_or(std::vector<int>())) places.push_back(free[index]);
    auto& enemies = EnemyManager::Instance();
    int before = enemies.GetAliveEnemyCount();
    for (size_t i = 0; i < places.size(); ++i)
        enemies.CreateEnemyById(ids[i], places[i]->position(), nullptr, OpenCity::EnemyBorthType::Immediately);

    auto battle = platform::RefCast<BattleRoom>(curRoom);
    // The wave counts as come only when the delay is over, and only if someone was created; until
    // then curWeaves still holds its number. The handler checks battle, since the room may be gone
    // by then.
    if (!battle || enemies.GetAliveEnemyCount() == before) return;
    constexpr bool Real = true;
    auto timer = Util::TimerManager::Instance().Create(Util::Timer::DEC, GameContext::game->config.EnemySpwanDelay,
                                                       nullptr, Real);
    timer->EndHandler = [battle] {
        if (battle) ++battle->curWeaves;
    };
}

// ---- the room is cleared

void RoomManager::OpenRoomDoor() {
    if (!curRoom || !curRoom->gameObject()) return;
    SetDoorState(false);
    auto battle = platform::RefCast<BattleRoom>(curRoom);
    if (battle && (battle->complete || battle->curWeaves == 0)) return; // a straggler fell: there was no other fight
    // Set before the crate is dropped, so that another call stops above and can't give the reward
    // twice.
    if (battle) battle->complete = true;
    auto monsters = GetMonsterTransform(curRoom);
    if (!monsters) return;
    if (!DropRoomCrate(CratePosition(*monsters)) || !battle) return;
    UI::Open(UI::BattleResult);
    auto hero = GameContext::hero;
    if (auto result = UI::Panel<UIBattleResult>())
        result->ShowComplete(hero && hero->propertyMgr->UnitProperty.hp == hero->HpMax());
}

Vector3 RoomManager::CratePosition(Transform& monsters) const {
    auto parent = monsters.parent();
    auto place = parent ? parent->Find("CratePoint") : nullptr;
    auto points = EngineExtensions::Children(&monsters);
    if (place && DistanceToHero(*place) <= CrateDistance) place = nullptr; // not on the hero himself
    // If CratePoint is 1 away from the hero and the monster points 0.9 and 3, the second point
    // gets the crate. If none is far enough the first one does, and without points the parent
    // node's own place is used.
    if (!place && !points.empty()) place = points[NearestToHero(points, CrateDistance)];
    auto position = place ? place->position() : monsters.position();
    return {position.x, 0, position.z};
}

bool RoomManager::DropRoomCrate(Vector3 pos) {
    auto missing = [](const char* table) {
        utils::Debugger::LogError("{0}不存在", table);
        return false;
    };
    auto& dungeon = SceneMain::Instance().Dungeon;
    if (!dungeon) return false;
    int layer = dungeon->CurrentLayerIndex + 1, dropId = 0, supply, other;
    if (SceneHelper::IsTraining()) {
        auto row = DataLoader::Instance().GetDropLayerWeight(1, layer);
        if (!row) return missing("DropLayerWeight");
        supply = row->crateDropEnergy;
        other = row->crateDropDrug;
    } else {
        auto city = OpenCity::CityAreaBlockManager::CurrentCity();
        if (!city) return false;
        auto row = DataLoader::Instance().GetWorldCratreDropByDiffAndLayer(city->Difficulty, layer);
        if (!row) return missing("OpenWorldRoomCrateDrop");
        supply = row->crateDropSupply;
        other = row->crateDropItem;
        dropId = row->id;
    }
    // Both weights share one draw: with 30 and 70, results 0 to 29 give SUPPLY and 30 to 99 give
    // DRUG.
    auto type = RandomMananger::Instance().Next(supply + other) < supply ? CrateType::SUPPLY : CrateType::DRUG;

    auto next = curRoom->PostAisle ? curRoom->PostAisle->postRoom : nullptr;
    bool lastFight = curRoom->RoomStyle == RoomStyle::Boss || (next && next->RoomStyle == RoomStyle::End);
    if (lastFight && dungeon->playMode) dungeon->playMode->ExtraAward(pos);
    CreateCrate(pos, type, [dropId](Ref<Crate> crate) {
        if (dropId > 0) crate->DropId = dropId;
    });
    return true;
}

void RoomManager::CreateCrate(Vector3 pos, CrateType crateType, platform::Delegate<void(Ref<Crate>)> crateSetAction) {
    constexpr float EffectSeconds = 0.8f, CrateDelay = 0.5f;
    if (auto effect = ResourceManager::Instance().Instantiate("Prefabs/Effect/EnemyGrow.prefab")) {
        effect->transform()->SetPosition(pos);
        effect->DestroyAfter(EffectSeconds);
    }
    // The hero may have moved on when the timer ends, so the crate is tied to the room of this
    // moment and left out if that room's body is gone.
    Ref<Room> room = curRoom;
    _crateTimer = Util::TimerManager::Instance().Create(Util::Timer::DEC, CrateDelay, nullptr, false);
    _crateTimer->EndHandler = [=] {
        if (!room || !room->gameObject()) return;
        auto body =
            ResourceManager::Instance().Instantiate("Prefabs/scenes/Interactive/Crate.prefab", room->transform());
        if (!body) return;
        body->transform()->SetPosition(pos);
        auto crate = body->GetOrAddComponent<Crate>();
        crate->Init();
        crate->ResetCrate(crateType);
        // Runs last, so that a drop id set here is applied to a crate that Init and ResetCrate are
        // done with.
        if (crateSetAction) crateSetAction(crate);
    };
}

platform::Vector4 RoomManager::GetPositionRange(bool wallInclude) const {
    // The result holds lowest x, highest x, lowest z, highest z, and curRoom must not be null.
    // With wallInclude each side moves in by half a unit: a one-cell room at x 2 spans 2 * Cell +
    // 0.5 to 3 * Cell - 0.5.
    float inwards = wallInclude ? 0.5f : 0;
    return {curRoom->pt.x * Cell + inwards, (curRoom->pt.x + curRoom->SizeX) * Cell - inwards,
            curRoom->pt.y * Cell + inwards, (curRoom->pt.y + curRoom->SizeY) * Cell - inwards};
}

} // namespace Tessar
