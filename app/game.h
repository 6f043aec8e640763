#pragma once

#include <string>
#include <vector>

#include "app/config_data.h"
#include "app/holds.h"
#include "foundation/scene_singleton.h"

namespace platform {
struct VirtualCamera;
}

namespace Tessar {

class Player;

// The root object. It stands in the first scene, outlives all others, starts the game up and drives every frame.
// Some of it has no caller yet.
class Game : public SceneSingleton<Game> {
public:
    Game();
    ~Game() override;

    ConfigData config;
    static inline std::string ConfigChanges; // JSON, applied when the root object is made

    // Runs after every scene load but that of the loading scene. It stays until the next scene change replaces it.
    platform::Action SceneLoadedAction;

    // ---- start

    void GlobalInit();
    void StartInit(); // to the login, by way of its scene
    void ShowLogin();
    void BeginLogin(); // the first one, which may need no question
    void TestInit();   // without login and server

    // ---- hero and camera

    void TryToCreateHero(platform::Vector3 startPos);          // unless there is one
    void InitHero(platform::Ref<platform::SceneObject> model); // a new one, with this model
    void ForgetHero();                                         // another player will come as a fresh one
    void InitCamera();
    void InitSpace();                    // puts him into the loaded hall
    platform::Routine DelayShowPlayer(); // he appears after a moment
    void InitGuide(int guideStep);       // the tutorial, from this stage on

    // ---- shots

    void SetMainCameraTarget(platform::Ref<platform::Transform> target); // null: it stays where it is
    // Shows something else for a while: the hero doesn't listen until ResSetSublens.
    void SetSublens(platform::Ref<platform::Transform> target, platform::Action CameraAction);
    void ResSetSublens();
    void SetSublens(std::vector<platform::Ref<platform::Transform>> targets); // one after the other, then back
    void EndShots();                                                          // their scene is being left

    // ---- for the engine

    bool Global() const override { return true; }
    void AwakeInit() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;
    void OnQuit();

    FIELDS_OF(Game, platform::Component, config)

private:
    void OnSceneLoaded(platform::Scene& scene);
    platform::Ref<platform::VirtualCamera> Camera(const char* name) const;
    platform::Routine SetNextLookTarget(platform::Ref<platform::VirtualCamera> first,
                                        platform::Ref<platform::VirtualCamera> second,
                                        std::vector<platform::Ref<platform::Transform>> targets);

    platform::Routine RunSoon(platform::Action cameraAction);

    void HoldShot(); // the hero waits until the camera has been sent back to him
    void EndShotSoon();
    platform::Routine LookBack();

    std::vector<platform::RoutineId> shots_; // what is still to come of them
    platform::RoutineId lookBack_ = 0;
    platform::Own<Player> hero_;
    float lastRealTime_ = 0;       // seconds since the start, in the previous frame
    Hold background_{Holds::time}; // the player is busy elsewhere
    Hold shot_{Holds::controls};   // something else is shown than the hero
};

} // namespace Tessar
