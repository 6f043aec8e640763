/*
 * Plays music and sound effects by number on two pools of audio sources. The first call of
 * Instance makes the component, fills the pools and loads the configurations; later calls return
 * the same one. To play, a clip is loaded through ResourceManager and given to a source chosen
 * from the pool; for effects the index of that source goes back to the caller. Volume is set on
 * the mixers of the two groups, not on single sources.
 */
#include "app/audio_manager.h"

#include <algorithm>
#include <charconv>

#include "app/game_context.h"
#include "app/resource_manager.h"
#include "foundation/debugger.h"
#include "foundation/game_const.h"
#include "services/setting_vo.h"

namespace Tessar {
namespace {

constexpr const char* ConfigFolder = "Prefabs/Config/AuidoConfig/";

// Maps 0 to -30, 50 to -5 and 100 to 20; a setting that was never stored counts as 50.
float Decibels(const char* setting) { // of a volume from 0 to 100
    return static_cast<float>(GameContext::setting->GetInt(setting, 50)) * 0.5f - 30;
}

} // namespace

AudioManager& AudioManager::Instance() {
    if (_instance) return *_instance;
    auto object = ResourceManager::Instance().Instantiate("Prefabs/Game/AuidoManager.prefab");
    // Without the prefab a bare object takes its place. Its pool sizes stay 0, so no sources are
    // made and PlayBGM and PlaySE return early.
    if (!object) object = platform::SceneObject::Create("");
    object->SetName("AudioManager");
    object->KeepAcrossScenes();
    _instance = object->GetOrAddComponent<AudioManager>();
    _instance->InitAuidoManager();
    _instance->LoadAudioConfig();
    return *_instance;
}

// Needs the pool sizes and groups that come with the prefab's component, so it runs after the
// component is there.
void AudioManager::InitAuidoManager() {
    for (int i = 0; i < _bgmPoolNum; ++i) _bgmList.push_back(AddSource("BGMAudio", _bgmGroup, true));
    for (int i = 0; i < _sePoolNum; ++i) _seList.push_back(AddSource("SE", _seGroup, false));
    UpdateBgmVolume();
    UpdateEffectVolumn();
}

AudioManager::Source AudioManager::AddSource(const char* name, const platform::AudioGroup& group, bool loop) {
    auto source = platform::SceneObject::Create(name, transform())->AddComponent<platform::AudioSource>();
    source->output = group;
    source->loop = loop;
    _allAudioSourceList.push_back(source);
    return source;
}

void AudioManager::LoadAudioConfig() {
    auto& resources = ResourceManager::Instance();
    BGMConfig = resources.SyncLoad<Tessar::BGMConfig>(std::string(ConfigFolder) + "BGMConfig.asset");
    if (!BGMConfig) BGMConfig = std::make_shared<Tessar::BGMConfig>();
    for (auto* name : {"Boss7001Cfg", "CurveAudioCfg", "EnvAudioCfg", "ItemAudioCfg", "NormalEnemyCfg",
                       "PlayerAudioCfg", "UIAuidoCfg", "WeaponAudioCfg"}) {
        auto config = resources.SyncLoad<AudioConfig>(std::string(ConfigFolder) + name + ".asset");
        if (!config) continue;
        // The first configuration of a type stays. A later one is logged and skipped whole, its
        // enemy clips included.
        if (!_audioCfgMap.try_emplace(config->AudioType, config).second) {
            utils::Debugger::LogError("已经存在id为{0}的音效配置，请检查配置表", config->AudioType);
            continue;
        }
        if (auto enemies = std::dynamic_pointer_cast<const AudioConfigNormalEnemy>(config))
            for (auto& clip : enemies->enemyClips) _enemyClipMap.try_emplace(clip.enemyId, clip);
    }
}

const NormalEnemyClip* AudioManager::GetEnemyClipById(int id) const {
    auto found = _enemyClipMap.find(id);
    return found == _enemyClipMap.end() ? nullptr : &found->second;
}

void AudioManager::PlayBGM(int id) {
    if (_bgmList.empty()) return;
    if (id == 0) return _bgmList[0]->Stop();
    auto clip =
        ResourceManager::Instance().SyncLoad<platform::AudioClip>("AudioClip/BGM/" + std::to_string(id) + ".mp3");
    // Used when every source is busy with other music: the first one is then taken over.
    Source chosen = _bgmList[0];
    for (auto& source : _bgmList) {
        if (!source->IsPlaying()) {
            chosen = source;
            break;
        }
        // Reached for busy sources only, so the search ends at the first idle source or at one
        // that plays this clip already.
        if (source->clip.get() == clip) return;
    }
    chosen->Stop();
    chosen->clip = clip;
    chosen->Play();
}

void AudioManager::StopBGM() {
    for (auto& source : _bgmList) source->Stop();
}

int AudioManager::GetCurBGMIndex() const {
    for (auto& source : _bgmList) {
        if (!source->IsPlaying()) continue;
        // Stays -1 when the clip's name doesn't begin with a number; a name of "12" gives 12.
        int id = -1;
        auto name = source->clip->name();
        std::from_chars(name.data(), name.data() + name.size(), id);
        return id;
    }
    return -1;
}

// Tries the mp3 first and then the wav. Both 0 and -1 stand for no sound.
int AudioManager::PlaySE(int id, bool isLoop) {
    if (id == 0 || id == -1 || _seList.empty()) return -1;
    auto& resources = ResourceManager::Instance();
    std::string path = "AudioClip/SE/" + std::to_string(id);
    auto clip = resources.SyncLoad<platform::AudioClip>(path + ".mp3", 0, true);
    if (!clip) clip = resources.SyncLoad<platform::AudioClip>(path + ".wav");
    if (!clip) return -1;

    // Many at once, such as coins, would be no more than louder, and cut off what else is heard.
    auto chosen = std::ranges::find_if(_seList, [&](auto& source) {
        // A time of 0 on a playing source means that it has only just begun.
        return source->IsPlaying() && source->Time() == 0 && !source->loop && source->clip.get() == clip;
    });
    if (chosen != _seList.end() && !isLoop) return static_cast<int>(chosen - _seList.begin());

    // An idle source is best, then one whose sound doesn't loop, and only when all of them loop
    // the first. With a looping, a one-shot and an idle source the choice is index 2; if that one
    // plays a one-shot too, it is index 1.
    chosen = std::ranges::find_if(_seList, [](auto& source) { return !source->IsPlaying(); });
    if (chosen == _seList.end()) chosen = std::ranges::find_if(_seList, [](auto& source) { return !source->loop; });
    if (chosen == _seList.end()) chosen = _seList.begin();
    auto& source = **chosen;
    // The chosen source may still be playing another sound, which ends here before the clip
    // changes.
    source.Stop();
    source.clip = clip;
    source.loop = source.silentInPause = isLoop; // a flame waits with the game, a shot dies away
    source.Play();
    return static_cast<int>(chosen - _seList.begin());
}

// Silent when the hero's configuration wasn't loaded, or when the number in it is 0 or -1.
void AudioManager::PlayHeroSE(int AudioConfigPlayer::*clip) {
    if (auto clips = GetAudioCfg<AudioConfigPlayer>(AudioType::PlayerCfg)) PlaySE((*clips).*clip, false);
}

// An index names a source, not a sound: once its sound has ended, PlaySE may give the same index
// to another. An index out of range, such as the -1 of PlaySE, does nothing.
void AudioManager::StopSEByIndex(int index) {
    if (!HasSE(index) || !_seList[static_cast<size_t>(index)]->IsPlaying()) return;
    auto& source = *_seList[static_cast<size_t>(index)];
    source.loop = false;
    source.Stop();
}

std::shared_ptr<const platform::AudioClip> AudioManager::GetSEAudioClip(int index) const {
    return HasSE(index) ? _seList[static_cast<size_t>(index)]->clip.get() : nullptr;
}

// Stops music and effects alike; the sources stay in their pools and can play again.
void AudioManager::ResetAudioManager() {
    for (auto& source : _allAudioSourceList) source->Stop();
}

void AudioManager::UpdateBgmVolume() {
    if (_bgmGroup.mixer) _bgmGroup.mixer->SetVolume("BGMVolume", Decibels(SettingConst::Audio_BGM));
}

void AudioManager::UpdateEffectVolumn() {
    if (_seGroup.mixer) _seGroup.mixer->SetVolume("SEVolumn", Decibels(SettingConst::Audio_Effect));
}

} // namespace Tessar

RECORD(Tessar::AudioManager)
