// How the hero arrives in a boss's arena, in the training and in the tutorial.

#include "app/arrival.h"

#include "app/audio_manager.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/scene_main.h"
#include "city/city_helper.h"
#include "guide/boss_scene.h"
#include "guide/boss_train_scene.h"
#include "guide/guide_city_scene.h"
#include "guide/guide_manager.h"
#include "platform/scene/scene.h"
#include "ui/ui_main.h"
#include "units/player.h"
#include "units/unit_physics.h"

namespace Tessar {

using platform::Vector3;

void Arrival::AtArena(int bossId, const std::string& sceneName, bool endsCity) {
    GameContext::curScene = SceneType::Boss;
    GameContext::game->InitCamera();
    auto& arena = SceneMain::Instance().BossScene;
    // A second arrival finds the arena already built and keeps its boss and its flag.
    if (!arena) {
        arena = platform::Make<BossScene>();
        arena->SetGameObject(platform::scenes::Current().GetRootObject(sceneName));
        // Both values go in before Init, which picks the boss's place by the id and hands the flag
        // to the portal.
        arena->BossId = bossId;
        arena->EndsCity = endsCity;
        arena->Init();
    }
    NavHelper::ToBoss();
    UI::Close(UI::MINI_MAP);
    OpenCity::CityHelper::ShowWorldProgress(false);
    UpdateQuitButton();
    // Init has to come first, as it reads this position from the scene.
    PutHiddenHero(arena->BirthPosition);
    OpenBlackMask([] {
        ShowHero();
        // The boss comes only now, when the hero is shown. The scene is looked up again because it
        // may be gone by the time this runs.
        if (auto& scene = SceneMain::Instance().BossScene) scene->Start();
    });
}

void Arrival::AtBossTrain() {
    GameContext::curScene = SceneType::BossTrain;
    // Zero is only a provisional place: the hero is moved to his room's point once the training is
    // set up.
    GameContext::game->TryToCreateHero(Vector3(0));
    UI::Open(UI::MAIN);
    UI::Close(UI::MINI_MAP);
    OpenPanels({UI::HUD, UI::HUD_TIP});
    UpdateQuitButton();
    GameContext::game->InitCamera();
    auto& training = SceneMain::Instance().BossTrainScene;
    if (!training) {
        training = platform::Make<BossTrainScene>();
        training->SetGameObject(platform::scenes::Current().GetRootObject("BossPlay"));
        training->Init();
    }
    auto& audio = AudioManager::Instance();
    audio.PlayBGM(audio.BGMConfig->BossRoomId); // throughout: nobody is announced
    NavHelper::ToBoss();
    // This needs the current room, so it stands after Init.
    PutHiddenHero(training->curRoom->GetHeroBornPosition());
    OpenBlackMask(&ShowHero);
}

void Arrival::AtGuideScene() {
    UI::Close(UI::MINI_MAP);
    GameContext::curScene = SceneType::Guide;
    auto& stage = SceneMain::Instance().GuideCityScene;
    // The guide's city is switched back on here, not built; without one, only the hero is moved.
    if (stage && stage->gameObject()) stage->gameObject()->SetActive(true);
    if (GameContext::hero) GameContext::hero->transform()->SetPosition(GuideManager::Instance().PlayerPosition);
}

} // namespace Tessar
