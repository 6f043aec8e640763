#pragma once
// Music and sound effects by number:
//
//     AudioManager::Instance().PlaySE(6010, false);
//
// Which number sounds when stands in the configurations, see app/data/audio_config.h.

#include <map>

#include "app/data/audio_config.h"
#include "platform/audio/audio_source.h"
#include "platform/scene/object.h"

namespace Tessar {

// Some of it has no caller yet.
class AudioManager : public platform::Component {
public:
    static AudioManager& Instance(); // made on the first call, and kept across scene loads
    static bool Exist() { return static_cast<bool>(_instance); }

    std::shared_ptr<const Tessar::BGMConfig> BGMConfig; // never null

    // The configuration of that type; null when there is none or it is no T.
    template <class T> std::shared_ptr<const T> GetAudioCfg(AudioType audioType) const {
        auto found = _audioCfgMap.find(audioType);
        return found == _audioCfgMap.end() ? nullptr : std::dynamic_pointer_cast<const T>(found->second);
    }
    const NormalEnemyClip* GetEnemyClipById(int id) const; // or null

    void PlayBGM(int id); // goes on when it plays already; 0 stops the first music source
    void StopBGM();
    int GetCurBGMIndex() const; // number of the music that plays, -1 for none

    // Answers the index of the effect source that plays it, for stopping it later; -1 when nothing sounds. What began
    // in this very frame doesn't begin again, unless it is to loop.
    int PlaySE(int id, bool isLoop);
    void PlayHeroSE(int AudioConfigPlayer::*clip); // one of the hero's sounds, such as &AudioConfigPlayer::RollClip
    void StopSEByIndex(int index);
    std::shared_ptr<const platform::AudioClip> GetSEAudioClip(int index) const; // null when there is no such source

    void ResetAudioManager(); // silence

    // Bring the player's settings to the mixer.
    void UpdateBgmVolume();
    void UpdateEffectVolumn();

    FIELDS_OF(AudioManager, platform::Component, _audioMixer, _bgmGroup, _seGroup, _bgmPoolNum, _sePoolNum)

private:
    using Source = platform::Ref<platform::AudioSource>;

    void InitAuidoManager();
    void LoadAudioConfig();
    Source AddSource(const char* name, const platform::AudioGroup& group, bool loop);
    bool HasSE(int index) const { return index >= 0 && index < static_cast<int>(_seList.size()); }

    static inline platform::Ref<AudioManager> _instance;

    platform::AssetRef<platform::AudioMixer> _audioMixer; // nothing reads it yet
    platform::AudioGroup _bgmGroup, _seGroup;
    int _bgmPoolNum = 0, _sePoolNum = 0; // sources for music and for effects

    std::map<AudioType, std::shared_ptr<const AudioConfig>> _audioCfgMap;
    std::map<int, NormalEnemyClip> _enemyClipMap; // by enemy id
    std::vector<Source> _allAudioSourceList, _bgmList, _seList;
};

} // namespace Tessar
