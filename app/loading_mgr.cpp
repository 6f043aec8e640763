/*
 * Notes where a scene change leads, starts it with the loading scene, and names the scene that
 * comes after.
 */
#include "app/loading_mgr.h"

#include "app/resource_manager.h"
#include "platform/scene/scene.h"

namespace Tessar {

void LoadingMgr::LoadToTarget(LoadingTarget target, LoadingParam extraParam) {
    ++Count;
    // Target and Param go together, as SceneName answers from both.
    Target = target;
    Param = std::move(extraParam);
    ResourceManager::Instance().LoadScene("Assets/Scenes/loading.scene");
    platform::scenes::Load("loading");
}

std::string LoadingMgr::SceneName() const {
    switch (Target) {
    case LoadingTarget::Start: return "BackGround";
    case LoadingTarget::Earth: return "earth";
    case LoadingTarget::Fight: return "game";
    case LoadingTarget::Base: return "home";
    case LoadingTarget::Tank: return "tankWar";
    case LoadingTarget::GuideScene: return "newgame";
    // The only name that the caller chooses, through extraParam.
    case LoadingTarget::BossScene: return Param.RealSceneName;
    case LoadingTarget::BossTrain: return "BossPlay";
    default: return {};
    }
}

} // namespace Tessar
