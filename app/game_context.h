#pragma once

#include <memory>

#include "app/scene_type.h"
#include "platform/core/ref.h"

class CameraController;

namespace platform {
class SceneObject;
}

namespace Tessar {

class Cat;
class Game;
class Player;
struct BossTrainVo;
struct PlayerVo;
struct SettingVo;
struct TrainingVo;
namespace Network {
class NetProxy;
}

// What the whole game shares.
struct GameContext {
    static inline platform::Ref<Game> game;                   // the root object
    static inline int userId = 0;                             // who is logged in
    static inline platform::Ref<CameraController> cameraCtrl; // of the main virtual camera
    static inline platform::Ref<Player> hero;                 // absent until he is made
    static inline std::shared_ptr<PlayerVo> playerData;       // null until the login
    static inline platform::Ref<Tessar::Cat> Cat;
    static inline SceneType curScene = SceneType::None;
    static inline int worldDifficulty = 0;                       // of the open city, as far as the player has come
    static inline std::shared_ptr<TrainingVo> training;          // null until the login
    static inline std::shared_ptr<BossTrainVo> bossTrainData;    // null until the login
    static std::shared_ptr<SettingVo> setting;                   // never null
    static inline platform::Ref<platform::SceneObject> NavPlane; // the ground that units find their way on
    static inline std::shared_ptr<Network::NetProxy> NetClient;  // null after the quit

    static void SetCurState(SceneType sceneType); // a place where the hero has his pack

    static void Reset(); // at the end of a game, for the next one in this process
};

} // namespace Tessar
