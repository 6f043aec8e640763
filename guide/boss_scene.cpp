#include "guide/boss_scene.h"

namespace Tessar {

BossScene::SceneName BossScene::BossIdToSceneName(int bossId) {
    switch (bossId) {
    case 7301: return SceneName::BOSS_Scenes_1;
    case 7311: return SceneName::BOSS_Scenes_2;
    case 7271: return SceneName::BOSS_Scenes_4;
    default: return SceneName::Enemy_Test_Scenes;
    }
}

void BossScene::Init() {
    BirthPosition = transform()->Find("HeroBorn")->position();
    DropPoint = transform()->Find("DropPoint");
    Points.clear();
    for (auto* point : transform()->Find("Points")->Children()) Points.push_back(point);
}

} // namespace Tessar
