#include "dungeon/fight_rooms.h"

#include "app/data/room_tables.h"
#include "dungeon/room_manager.h"
#include "enemies/enemy_manager.h"
#include "foundation/debugger.h"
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
    _script = ElementGo->AddComponent<EngineNative::BaseScript>();
}

void ChallengeRoom::TriggerEnter() { Offer(HandleType::Challenge, {this, &ChallengeRoom::Challenge}); }

void ChallengeRoom::Challenge() {
    if (!Pay(Property->gold)) return;
    TakeBack();
    if (_npcTrigger) _npcTrigger->gameObject()->SetActive(false);
    RoomManager::Instance().SetDoorState(true);
    _script->StartRoutine(ShowChallengeTip());
}

platform::Routine ChallengeRoom::ShowChallengeTip() {
    co_await platform::Seconds{0.2f};
    co_await platform::Seconds{1};
    for (int left = 3; left > 0; --left) {
        UIHUDTip::Show(std::to_string(left), {1, 1, 1, 1}, 100);
        co_await platform::Seconds{1};
    }

    _monsterBox = ElementGo->transform()->Find("Monster");
    std::vector<Ref<Transform>> points;
    if (_monsterBox) points.assign(_monsterBox->Children().begin(), _monsterBox->Children().end());
    auto& groups = Property->data->monsterGroupIds;
    if (points.empty() || groups.empty()) {
        utils::Debugger::LogError("此房间配置怪物生成点为0！");
        co_return;
    }
    int groupId = RandomMananger::Instance().Select(groups);
    auto enemies = EnemyManager::Instance().GetEnemyNumConfig(groupId);
    if (!enemies) {
        utils::Debugger::LogError("未找到EnemyNumConfig id:{0}", groupId);
        co_return;
    }
    Model::EnemyWaveVo wave;
    for (auto& enemy : *enemies) wave.enemyNums.push_back({enemy.EnemyId, enemy.EnemyNum});
    _fighting = true;
    RoomManager::Instance().CreateEnemies(points, wave);
}

void ChallengeRoom::OnEnemyDie() {
    if (!_fighting || EnemyManager::Instance().GetAliveRoomEnemyCount() > 0) return; // or a stray one fell
    _fighting = false;
    auto& manager = RoomManager::Instance();
    manager.SetDoorState(false);
    auto place = _monsterBox->GetChild(platform::random::Range(0, _monsterBox->ChildCount()))->position();
    manager.CreateCrate({place.x, 0, place.z}, CrateType::CHALLENGE);
    if (!IsUsedUp(++triggerCount) && _npcTrigger) _npcTrigger->gameObject()->SetActive(true);
}

// ---- treasure monster

void GoldMonsterRoom::Enter() {
    EventRoom::Enter();
    auto monsters = _monsterGen || !ElementGo ? nullptr : ElementGo->transform()->Find("Monster");
    _monsterGen = true;
    if (!monsters) return;
    for (auto* place : monsters->Children())
        EnemyManager::Instance().CreateEnemyById(Property->data->dropId, place->position(), nullptr,
                                                 OpenCity::EnemyBorthType::Immediately);
}

} // namespace Tessar
