#include "guide/boss_train_scene.h"

#include "app/game_context.h"
#include "foundation/debugger.h"
#include "ui/ui_dialog.h"

namespace Tessar {

void BossTrainRoom::Init() {
    MonsterPoints.clear();
    if (auto points = transform()->Find("MonsterPoints"))
        for (auto* point : points->Children()) MonsterPoints.push_back(point);
}

platform::Vector3 BossTrainRoom::GetHeroBornPosition() const {
    auto point = transform()->Find("HeroPoint");
    return (point ? point : transform())->position();
}

void BossTrainScene::Init() {
    auto room = platform::Make<BossTrainRoom>();
    room->SetGameObject(transform()->Find("NormalRoom")->gameObject());
    room->Init();
    curRoom = room.get();
    roomList.push_back(std::move(room));
}

void BossTrainHelper::OpenEntry() {
    if (GameContext::worldDifficulty <= 0) return UIDialog::Show("通过【开放世界-难度1】后可解锁");
    utils::Debugger::LogError("boss training can't be played yet");
}

} // namespace Tessar
