/*
 * Event rooms in which enemies appear. In the challenge, the character's zone offers the fight,
 * Challenge takes the gold and shuts the doors, ShowChallengeTip counts down and brings the
 * enemies, and OnEnemyDie opens the doors and leaves a crate. _fighting links the last two: it is
 * set only if enemies really came, and cleared with the win. The treasure monster's room needs no
 * payment and fills itself on the first Enter.
 */
#include "dungeon/fight_rooms.h"

#include "app/data/room_tables.h"
#include "dungeon/room_manager.h"
#include "enemies/enemy_manager.h"
#include "foundation/debugger.h"
#include "foundation/engine_extensions.h"
#include "foundation/random_mananger.h"
#include "platform/core/random.h"
#include "ui/ui_hud_tip.h"
#include "ui/ui_main.h"

namespace Tessar {

using platform::Ref;
using platform::Transform;

// ---- challenge

void ChallengeRoom::Generate() {
    EventRoom::Generate();
    if (!ElementGo) return;
    _npcTrigger = AddZone("orobot", {this, &ChallengeRoom::TriggerEnter}, {this, &EventRoom::TakeBack});
    // A finished room keeps its layout, but nobody is there to offer another fight.
    if (complete && _npcTrigger) _npcTrigger->gameObject()->SetActive(false);
    _script = ElementGo->AddComponent<EngineNative::BaseScript>();
}

namespace {

// One of the room's groups; nobody, which is logged, when there is none.
Model::EnemyWaveVo DrawEnemies(const EventRoomCo& row) {
    Model::EnemyWaveVo wave;
    // A row without groups gives an empty wave; ShowChallengeTip then finds nobody new and opens
    // the doors.
    if (row.monsterGroupIds.empty()) return wave;
    int groupId = RandomMananger::Instance().Select(row.monsterGroupIds);
    auto enemies = EnemyManager::Instance().GetEnemyNumConfig(groupId);
    if (!enemies) utils::Debugger::LogError("未找到EnemyNumConfig id:{0}", groupId);
    else
        for (auto& enemy : *enemies) wave.enemyNums.push_back({enemy.EnemyId, enemy.EnemyNum});
    return wave;
}

} // namespace

void ChallengeRoom::TriggerEnter() { Offer(HandleType::Challenge, {this, &ChallengeRoom::Challenge}, Property->gold); }

void ChallengeRoom::Challenge() {
    // Payment comes first: a hero who can't afford it keeps the offer, the character and open
    // doors. After it, both offer and character go, so he can't pay twice for one fight.
    if (!Pay(Property->gold)) return;
    TakeBack();
    if (_npcTrigger) _npcTrigger->gameObject()->SetActive(false);
    RoomManager::Instance().SetDoorState(true);
    _script->StartRoutine(ShowChallengeTip());
}

platform::Routine ChallengeRoom::ShowChallengeTip() {
    // The enemies come 4.2 seconds after the payment: 0.2 + 1, then one second each for 3, 2 and
    // 1.
    co_await platform::Seconds{0.2f};
    co_await platform::Seconds{1};
    for (int left = 3; left > 0; --left) {
        UIHUDTip::Show(std::to_string(left), {1, 1, 1, 1}, 100);
        co_await platform::Seconds{1};
    }

    _monsterBox = ElementGo->transform()->Find("Monster");
    // Others may be alive already, so only a rise counts. From 1 to 4 the fight is on; if it stays
    // at 1, nobody came.
    int before = EnemyManager::Instance().GetAliveEnemyCount();
    auto enemies = DrawEnemies(*Property->data);
    RoomManager::Instance().CreateEnemies(EngineExtensions::Children(_monsterBox), enemies);
    _fighting = EnemyManager::Instance().GetAliveEnemyCount() > before;
    if (!_fighting) RoomManager::Instance().SetDoorState(false); // nobody can come
}

void ChallengeRoom::OnEnemyDie() {
    // Deaths during the countdown or after the win change nothing here. Of three enemies, the
    // first two to fall leave the doors shut.
    if (!_fighting || EnemyManager::Instance().GetAliveRoomEnemyCount() > 0) return; // or a stray one fell
    _fighting = false;
    auto& manager = RoomManager::Instance();
    manager.SetDoorState(false);
    auto place = _monsterBox->GetChild(platform::random::Range(0, _monsterBox->ChildCount()))->position();
    platform::Action opened{this, &EventRoom::Given};
    // Given hangs on the opening of the crate, not on the win, so the room counts as complete only
    // once the crate is opened.
    manager.CreateCrate({place.x, 0, place.z}, CrateType::CHALLENGE,
                        [opened](Ref<Crate> crate) { crate->Opened = opened; });
    // The win is counted before the test: with a limit of 1 the character stays away after the
    // first, with 0 he returns each time.
    if (!IsUsedUp(++triggerCount) && _npcTrigger) _npcTrigger->gameObject()->SetActive(true);
}

// ---- treasure monster

void GoldMonsterRoom::Enter() {
    EventRoom::Enter();
    auto monsters = _monsterGen || complete || !ElementGo ? nullptr : ElementGo->transform()->Find("Monster");
    // Set even when nothing appears, so later visits don't try again.
    _monsterGen = true;
    if (!monsters) return;
    for (auto* place : monsters->Children())
        EnemyManager::Instance().CreateEnemyById(Property->data->dropId, place->position(), nullptr,
                                                 OpenCity::EnemyBorthType::Immediately);
}

} // namespace Tessar
