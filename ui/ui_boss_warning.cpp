/*
 * Plays the siren when the banner opens and starts the boss music once the siren's length has
 * passed. Open starts that wait as a routine, and Close ends it, so a banner closed early brings
 * no music.
 */
#include "ui/ui_boss_warning.h"

#include "app/audio_manager.h"
#include "platform/animation/animator.h"
#include "platform/audio/audio_clip.h"

namespace Tessar {
namespace {

platform::Routine PlayBossMusic(float delay) {
    co_await platform::Seconds{delay};
    auto& audio = AudioManager::Instance();
    audio.PlayBGM(audio.BGMConfig->BossRoomId);
}

} // namespace

void UIBossWarning::Open() {
    UIBehaviour::Open();
    auto& audio = AudioManager::Instance();
    auto sounds = audio.GetAudioCfg<AudioConfigBoss7001>(AudioType::Boss7001Cfg);
    // Without the sound settings the id is -1. If no clip is found the delay is 0, and the music
    // doesn't wait for a siren.
    auto siren = audio.GetSEAudioClip(sounds ? audio.PlaySE(sounds->WarningSE, false) : -1);
    StopRoutine(_music);
    _music = StartRoutine(PlayBossMusic(siren ? siren->Length() : 0));
}

void UIBossWarning::Close() {
    UIBehaviour::Close();
    StopRoutine(_music);
}

float UIBossWarning::GetAnimStateTime() {
    auto animator = gameObject()->GetComponent<platform::Animator>();
    return animator ? animator->NormalizedTime() : 0;
}

} // namespace Tessar

RECORD(Tessar::UIBossWarning)
