/*
 * Runs a boss fight from the hero's arrival until he goes. Init reads the places and objects from
 * the scene, and needs BossId and EndsCity set beforehand. Start then picks the boss's entrance by
 * arena: after the hero has walked in, with an announcement at once, or straight into the fight.
 * The ways meet in BeginFight; CompleteBoss opens the portal, whose state also tells Leave whether
 * the boss was beaten.
 */
#include "guide/boss_scene.h"

#include "app/arrival.h"
#include "app/data/difficulty_helper.h"
#include "app/game_context.h"
#include "city/city_area_block_manager.h"
#include "city/city_ctrl.h"
#include "enemies/bosses/boss_common.h"
#include "enemies/enemy_manager.h"
#include "foundation/engine_wrappers.h"
#include "foundation/input_ctrl.h"
#include "hall/hub_triggers.h"
#include "platform/cameras/virtual_camera.h"
#include "platform/physics/collider.h"
#include "services/analytics_sdk.h"
#include "units/game_util.h"
#include "units/player.h"

namespace Tessar {

using platform::Ref;
using platform::SceneObject;

BossScene::SceneName BossScene::BossIdToSceneName(int bossId) {
    switch (bossId) {
    case 7301: return SceneName::BOSS_Scenes_1;
    case 7311: return SceneName::BOSS_Scenes_2;
    case 7271: return SceneName::BOSS_Scenes_4;
    // Any other id gets the arena in which the fight begins without an announcement.
    default: return SceneName::Enemy_Test_Scenes;
    }
}

void BossScene::Init() {
    auto object = [this](const char* path) -> Ref<SceneObject> {
        auto child = transform()->Find(path);
        return child ? child->gameObject() : nullptr;
    };
    BirthPosition = transform()->Find("HeroBorn")->position();
    DropPoint = transform()->Find("DropPoint");
    // Cleared so that a second Init does not list the points twice.
    Points.clear();
    auto points = transform()->Find("Points");
    points->gameObject()->SetActive(false);
    for (auto* point : points->Children()) Points.push_back(point);
    bool hasRoute = sceneName() == SceneName::BOSS_Scenes_4; // which begins where he appears
    // The arena with a route needs at least one point, for at(0) throws on an empty list; the
    // others need a BossBorn.
    BossPosition = (hasRoute ? Points.at(0) : transform()->Find("BossBorn"))->position();

    if (auto view = object("CM_vcam"))
        if (auto camera = view->GetComponent<platform::VirtualCamera>(); camera && GameContext::hero)
            camera->follow = camera->lookAt = GameContext::hero->transform();
    PortalPoint = object("PortalPoint");
    PortalPoint->SetActive(false);
    // The search includes inactive objects, as the portal has just been switched off.
    if (auto way = PortalPoint->GetComponentInChildren<BackToHallMode>(true)) way->cityFinalBoss = EndsCity;
    _bossEnterTrigger = object("BossEnterTrigger");
    if (_bossEnterTrigger) _bossEnterTrigger->SetActive(false);
    BossObstruct = object("Colliders/BossObstruct");
}

void BossScene::Start() {
    Arrival::UseBossView(); // until he leaves
    switch (sceneName()) {
    case SceneName::BOSS_Scenes_2: WaitForHero(); break;
    case SceneName::BOSS_Scenes_1:
    case SceneName::BOSS_Scenes_4:
        SpawnBoss();
        AnnounceBoss();
        break;
    default: SpawnBoss(); BeginFight();
    }
    auto city = OpenCity::CityAreaBlockManager::CurrentCity();
    // Only the last boss of a city is reported, and only while a city with blocks is loaded.
    if (EndsCity && city && !city->AreaBlocks.empty()) AnalyticsSdk::EnterCityFinalBoss(city->Difficulty, BossId);
}

void BossScene::SpawnBoss() {
    EnemyManager::Instance().CreateEnemyById(BossId, BossPosition, {this, &BossScene::OnBossSpawned},
                                             OpenCity::EnemyBorthType::Immediately);
}

void BossScene::OnBossSpawned(Ref<Enemy> boss) {
    _boss = platform::RefCast<Boss_Common>(boss);
    boss->transform()->SetPosition(BossPosition);
    if (sceneName() != SceneName::BOSS_Scenes_4) return;
    // Point 0 is where he already stands, so a scene with four points gives him three to walk to.
    for (size_t i = 1; i < Points.size(); ++i) boss->FixedMovePoints.push_back(Points[i]->position());
}

void BossScene::WaitForHero() {
    auto& input = InputCtrl::Instance();
    // The input stays fixed on forward until AnnounceBoss lets go of it. In a scene with no
    // trigger that happens at once.
    input.FixDirection = true;
    input.direction = platform::Forward;
    SpawnBoss();
    if (!_bossEnterTrigger) return AnnounceBoss();
    _bossEnterTrigger->SetActive(true);
    auto zone = _bossEnterTrigger->GetOrAddComponent<EngineNative::TriggerWrapper>();
    zone->TriggerEnterAction = {this, &BossScene::BossEnterTrigger};
}

void BossScene::BossEnterTrigger(const std::any&, Ref<platform::Collider> who) {
    // Other units, the boss among them, may touch the zone too; only the hero counts.
    if (!GameContext::hero || UnitOf(who->gameObject()) != GameContext::hero) return;
    // Switched off first, so that the hero cannot set off a second announcement.
    _bossEnterTrigger->SetActive(false);
    AnnounceBoss();
}

void BossScene::AnnounceBoss() {
    InputCtrl::Instance().FixDirection = false;
    Boss_Common::Announce(gameObject(), {this, &BossScene::BeginFight});
}

void BossScene::BeginFight() {
    // The boss is null until OnBossSpawned has run.
    if (_boss) _boss->EnterSearchState();
}

void BossScene::Leave() {
    if (!PortalPoint) return; // he left before, and the scene with him
    // An active portal is the sign that CompleteBoss has run, so the victory is not counted twice.
    if (_boss && !_boss->IsAlive() && !PortalPoint->activeSelf()) CompleteBoss(); // they fell together
    // Asked after the line above, which may just have opened the portal. A hero who leaves a
    // living boss does not finish the city.
    if (EndsCity && PortalPoint->activeSelf()) OpenCity::CityAreaBlockManager::Instance().ExitFinalBoss();
}

void BossScene::CompleteBoss() {
    if (EndsCity) OpenCity::CityCtrl::Instance().TosCompleteCityStep();
    PortalPoint->SetActive(true);
    if (BossObstruct) BossObstruct->SetActive(false);
    if (!EndsCity) return;
    int difficulty = DifficultyHelper::GetCurCityDifficulty();
    if (difficulty > 0) AnalyticsSdk::KillBoss(difficulty, BossId);
}

} // namespace Tessar
