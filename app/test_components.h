#pragma once
// Small things to try out shooting, physics, sound and turning in test scenes. The game itself uses none of them.

#include <deque>

#include "enemies/enemy_types.h"
#include "platform/assets/asset.h"
#include "platform/audio/audio_source.h"
#include "platform/physics/rigid_body.h"
#include "platform/scene/object.h"

namespace platform {
struct Template;
}

namespace Tessar {

// Flies straight on and strikes whatever it meets.
class ShootTest : public platform::Component {
public:
    bool isLineForce = false;
    int force = 10;
    float speed = 5; // units a second
    float delay = 0; // seconds before it flies
    platform::Vector3 dir{0, 0, 1};
    float curTime = 0;     // of the delay, what is left
    float destoryTime = 0; // seconds it has flown

    void SetDirection(platform::Vector3 direction) { dir = direction; }
    void OnStart() override { curTime = delay; }
    void OnFrame() override;
    void OnCollisionEnter(const platform::Collision& collision) override;
    FIELDS_OF(ShootTest, platform::Component, isLineForce, force, speed, delay, dir, curTime, destoryTime)
};

// Throws balls with the J key and keeps the last five.
class ShootB : public platform::Component {
public:
    platform::AssetRef<platform::Template> bullet;
    float speed = 20; // units a second
    int ballIndex = 0;
    std::deque<platform::Ref<platform::SceneObject>> objBall;

    void OnStart() override { objBall.clear(); }
    void OnFrame() override;
    FIELDS_OF(ShootB, platform::Component, bullet, speed, ballIndex)
};

// The mixer's volumes, and a sound each on the Q and E keys.
class TestAudioPlay : public platform::Component {
public:
    platform::Ref<platform::AudioSource> PlayerSource, EnemySource;
    platform::AssetRef<platform::AudioMixer> AudioMixer;

    void SetMasterVolume(float decibels) { AudioMixer->SetVolume("MasterVolume", decibels); }
    void SetBGMVolume(float decibels) { AudioMixer->SetVolume("MusicVolume", decibels); }
    void SetSEVolume(float decibels) { AudioMixer->SetVolume("SoundEffectVolume", decibels); }
    void OnFrame() override;
    FIELDS_OF(TestAudioPlay, platform::Component, PlayerSource, EnemySource, AudioMixer)
};

class Rotator : public platform::Component {
public:
    float rightSpeed = 10, upSpeed = 10; // degrees a second about the right and the up axis

    void OnFrame() override;
    FIELDS_OF(Rotator, platform::Component, rightSpeed, upSpeed)
};

struct TestParam {
    int id = 0;
    EnemyMoveType moveType = EnemyMoveType::FreeMove;
    FIELDS(TestParam, id, moveType)
};

struct TestConfig : platform::Asset {
    TestParam param;
    FIELDS_OF(TestConfig, platform::Asset, param)
};

} // namespace Tessar

// Shoots with the J key.
class shoot : public platform::Component {
public:
    int Speed = 10;                                // units a second
    platform::AssetRef<platform::Template> Bullet; // with a rigid body
    platform::Ref<platform::Transform> FPonit;     // where it leaves

    void OnFrame() override;
    FIELDS_OF(shoot, platform::Component, Speed, Bullet, FPonit)
};
