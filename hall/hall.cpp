/*
 * Finds the hall in the loaded scene and keeps one Hall for it in SceneMain. The first Enter makes
 * and fills it, while later calls only show it and start its music. Init skips what the scene
 * lacks, so NpcTip may be null and BirthPosition may stay zero.
 */
#include "hall/hall.h"

#include "app/audio_manager.h"
#include "app/game_context.h"
#include "app/scene_main.h"
#include "guide/tech_npc_tip.h"
#include "platform/cameras/virtual_camera.h"
#include "platform/scene/scene.h"
#include "units/player.h"

namespace Tessar {

Hall::Hall() = default;
Hall::~Hall() = default;

Hall& Hall::Enter() {
    auto& hall = SceneMain::Instance().Hall;
    if (!hall) {
        hall = platform::Make<Hall>();
        // Init searches below transform(), so the body has to be set first.
        hall->SetGameObject(platform::scenes::Current().GetRootObject("home"));
        hall->Init();
    }
    hall->gameObject()->SetActive(true);
    auto& audio = AudioManager::Instance();
    audio.PlayBGM(audio.BGMConfig->SpaceId);
    return *hall;
}

void Hall::Init() {
    CameraRig = platform::scenes::FindActive("CM_Hall");
    if (CameraRig && GameContext::hero)
        for (auto& camera : CameraRig->GetComponentsInChildren<platform::VirtualCamera>(true))
            camera->follow = camera->lookAt = GameContext::hero->transform();
    if (auto robot = transform()->Find("orobot")) {
        NpcTip = platform::Make<TechNPCTip>(nullptr, "", robot->gameObject(), false, 1);
        NpcTip->Source = NPCTipSource::Random;
    }
    if (auto point = transform()->Find("BorthPoint")) BirthPosition = point->position();
}

void Hall::Clear() {
    if (NpcTip) NpcTip->HideTip();
}

} // namespace Tessar
