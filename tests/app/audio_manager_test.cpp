/*
 * Tests music, sound effects, volumes and the sound configurations. Music is known by its number,
 * with -1 for none, and an effect by the index of its slot in a pool, which PlaySE returns and
 * StopSEByIndex takes. Two fixtures keep the cases apart: one leaves the assets to the test, the
 * other answers with the game's own.
 */
#include <gmock/gmock.h>
#include <nlohmann/json.hpp>
#include <set>

#include "app/asset_bundle_loader.h"
#include "app/audio_manager.h"
#include "app/game_context.h"
#include "platform/audio/audio.h"
#include "platform/prefs/paths.h"
#include "services/setting_vo.h"
#include "tests/support/heard.h"
#include "tests/support/log_capture.h"
#include "tests/support/world.h"

namespace Tessar {
namespace {

constexpr int Music = 1002, OtherMusic = 1003, Shot = 6001, Fire = 6009, Coin = 6401;

struct AudioConfigTest : testing::Test {
    World world;
    LogCapture log;
};

// With the game's own sounds.
struct AudioManagerTest : AudioConfigTest {
    AudioManagerTest() { AssetBundleLoader::AnswerAssets(); }
};

TEST_F(AudioManagerTest, MusicGoesOnWhenAskedForAgain) {
    EXPECT_FALSE(AudioManager::Exist());
    auto& audio = AudioManager::Instance();
    EXPECT_EQ(audio.GetCurBGMIndex(), -1);
    audio.PlayBGM(Music);
    // Ten frames are 0.2 seconds, as 25 make half a second further down. If the second PlayBGM
    // began the music anew, Time would be back near 0 and not above 0.1.
    world.Frames(10);
    audio.PlayBGM(Music);
    auto source = audio.gameObject()->GetComponentInChildren<platform::AudioSource>();
    EXPECT_GT(source->Time(), 0.1f);
    EXPECT_TRUE(source->loop);
    EXPECT_EQ(audio.GetCurBGMIndex(), Music);
    // 0 ends the music instead of naming a clip.
    audio.PlayBGM(0);
    EXPECT_EQ(audio.GetCurBGMIndex(), -1);
    audio.PlayBGM(OtherMusic);
    EXPECT_EQ(audio.GetCurBGMIndex(), OtherMusic);
    audio.PlayBGM(Music);
    EXPECT_EQ(audio.GetCurBGMIndex(), Music) << "the new music takes the place of the old";
    std::vector<platform::Ref<platform::AudioSource>> sources =
        audio.gameObject()->GetComponentsInChildren<platform::AudioSource>();
    // Counts what really sounds: the old music must not go on beneath the new one.
    EXPECT_EQ(std::ranges::count_if(sources, [](auto& one) { return one->IsPlaying(); }), 1);
    audio.PlayBGM(987); // missing: told, and silent
    audio.StopBGM();
    EXPECT_EQ(audio.GetCurBGMIndex(), -1);
    EXPECT_THAT(log.errors, testing::ElementsAre(testing::HasSubstr("AudioClip/BGM/987.mp3")));
}

TEST_F(AudioManagerTest, AFullPoolCutsAShotBeforeALoop) {
    auto& audio = AudioManager::Instance();
    // 0 and less mean no sound, so there is neither a slot nor an error.
    EXPECT_EQ(audio.PlaySE(0, false), -1);
    EXPECT_EQ(audio.PlaySE(-1, false), -1);
    EXPECT_TRUE(log.errors.empty());
    EXPECT_EQ(audio.PlaySE(Fire, true), 0);
    EXPECT_EQ(audio.PlaySE(Shot, false), 1);
    int last = 1;
    // Fills the pool. As long as slots are free, each flame gets a higher index than the last; the
    // first one that doesn't has pushed another sound out. Slot 0 holds a flame and slot 1 the
    // shot, so slot 1 has to be the one taken, and last ends as the highest slot.
    for (int index; (index = audio.PlaySE(Fire, true)) > last;) last = index;
    EXPECT_EQ(audio.GetSEAudioClip(1)->name(), std::to_string(Fire)) << "the shot gave way";
    EXPECT_EQ(audio.PlaySE(Shot, false), 0) << "nothing but loops: the first one gives way";
    EXPECT_EQ(audio.GetSEAudioClip(0)->name(), std::to_string(Shot));
    audio.StopSEByIndex(last);
    // One past the highest slot is accepted and does nothing.
    audio.StopSEByIndex(last + 1);
    EXPECT_EQ(audio.GetSEAudioClip(last + 1), nullptr);
    // A frame later the stopped slot is used again, before any flame is cut off.
    world.Frame();
    EXPECT_EQ(audio.PlaySE(Shot, false), last);
    audio.ResetAudioManager();
    EXPECT_EQ(audio.PlaySE(Shot, false), 0);
}

TEST_F(AudioManagerTest, ManyCoinsInOneFrameSoundOnce) {
    auto& audio = AudioManager::Instance();
    int first = audio.PlaySE(Coin, false);
    // A sound that is heard once shares the slot of its like from the same frame. Loops don't, as
    // each needs an index to be stopped by.
    for (int i = 0; i < 20; ++i) EXPECT_EQ(audio.PlaySE(Coin, false), first);
    EXPECT_NE(audio.PlaySE(Shot, false), first);
    EXPECT_NE(audio.PlaySE(Fire, true), audio.PlaySE(Fire, true)) << "each flame is stopped by itself";
    world.Frame();
    EXPECT_NE(audio.PlaySE(Coin, false), first);
}

TEST_F(AudioManagerTest, FlamesAreSilentInAPause) {
    auto wav = platform::paths::PersistentData() / "heard.wav";
    ASSERT_TRUE(platform::audio::Record(wav));
    auto& audio = AudioManager::Instance();
    // Frames go on at scale 0, so each call adds half a second to the recording: the flame until
    // 0.5, a pause until 1, a pause with the coin until 1.5, and play again until 2.
    auto halfASecond = [&](float scale) {
        platform::time::SetScale(scale);
        world.Frames(25);
    };
    audio.PlaySE(Fire, true);
    halfASecond(1);
    halfASecond(0);
    audio.PlaySE(Coin, false);
    halfASecond(0);
    halfASecond(1);
    platform::audio::Reset();
    // Leaves out 0.05 seconds at both ends, to keep clear of the changes: heard(0.5) measures from
    // 0.55 to 0.95.
    auto heard = [&](double from) { return platform::Strength(wav, from + 0.05, from + 0.45) > 10; };
    EXPECT_TRUE(heard(0));
    EXPECT_FALSE(heard(0.5));
    EXPECT_TRUE(heard(1)) << "what is heard only once goes on";
    EXPECT_TRUE(heard(1.5));
}

TEST_F(AudioManagerTest, SettingsTurnTheVolumes) {
    // Set before the manager is made, so it counts from the start; audio_effect is changed later
    // and needs UpdateEffectVolumn.
    GameContext::setting->Set("audio_bgm", "20");
    auto& audio = AudioManager::Instance();
    auto mixer = platform::assets::Load<platform::AudioMixer>("Assets/Res/Prefabs/Game/AudioMixer.asset");
    EXPECT_EQ(mixer->Volume("BGMVolume"), -20);
    EXPECT_EQ(mixer->Volume("SEVolumn"), -5);
    GameContext::setting->Set("audio_effect", "100");
    audio.UpdateEffectVolumn();
    EXPECT_EQ(mixer->Volume("SEVolumn"), 20);
}

TEST_F(AudioConfigTest, TheFirstConfigurationOfATypeStays) {
    world.Write("Assets/Res/Prefabs/Config/AuidoConfig/EnvAudioCfg.asset",
                R"({"class": "AudioConfigEnv", "AudioType": "EnvCfg", "OpenBoxClip": 5})");
    // Claims the type EnvCfg, though its class is another. The type stays with the first one, so
    // asking for it as AudioConfigItem gives null.
    world.Write("Assets/Res/Prefabs/Config/AuidoConfig/ItemAudioCfg.asset",
                R"({"class": "AudioConfigItem", "AudioType": "EnvCfg", "GetCoinClip": 6})");
    auto& audio = AudioManager::Instance();
    EXPECT_EQ(audio.GetAudioCfg<AudioConfigEnv>(AudioType::EnvCfg)->OpenBoxClip, 5);
    EXPECT_EQ(audio.GetAudioCfg<AudioConfigItem>(AudioType::EnvCfg), nullptr);
    EXPECT_TRUE(log.HasError("已经存在id为EnvCfg的音效配置，请检查配置表"));
    EXPECT_EQ(audio.GetEnemyClipById(9999), nullptr);
    EXPECT_EQ(audio.BGMConfig->LoginId, 0) << "a missing one is silence";
}

// Every number in a configuration, but for those under other keys.
void CollectSounds(const nlohmann::json& json, std::set<int>& sounds) {
    // Elements of an array come with their index as the key, so {"enemyId": 7, "clips": [6001,
    // 6002]} gives 6001 and 6002.
    for (auto& [key, value] : json.items()) {
        if (value.is_number()) {
            if (key != "enemyId" && key != "style") sounds.insert(value.get<int>());
        } else if (value.is_structured()) {
            CollectSounds(value, sounds);
        }
    }
}

TEST_F(AudioManagerTest, EverySoundOfTheConfigurationsIsThere) {
    for (auto* name : {"BGMConfig", "Boss7001Cfg", "CurveAudioCfg", "EnvAudioCfg", "ItemAudioCfg", "NormalEnemyCfg",
                       "PlayerAudioCfg", "UIAuidoCfg", "WeaponAudioCfg"}) {
        auto text = platform::assets::Read(std::string("Assets/Res/Prefabs/Config/AuidoConfig/") + name + ".asset");
        ASSERT_TRUE(text) << name;
        std::set<int> sounds;
        // The last argument lets the parser pass over comments in the configurations.
        CollectSounds(nlohmann::json::parse(*text, nullptr, true, true), sounds);
        EXPECT_FALSE(sounds.empty());
        for (int id : sounds) {
            // Compared as text, since two pointers to equal names may differ. The number 1002 in
            // BGMConfig leads to Assets/Res/AudioClip/BGM/1002.mp3.
            auto* folder = name == std::string("BGMConfig") ? "BGM/" : "SE/";
            auto clip = platform::assets::Load<platform::AudioClip>("Assets/Res/AudioClip/" +
                                                                    (folder + std::to_string(id)) + ".mp3");
            EXPECT_TRUE(clip) << name << " names " << id;
        }
    }
    auto& audio = AudioManager::Instance();
    EXPECT_TRUE(audio.GetAudioCfg<AudioConfigWeapon>(AudioType::WeaponCfg));
    EXPECT_TRUE(audio.GetAudioCfg<AudioConfigBoss7001>(AudioType::Boss7001Cfg));
    // With the game's configurations this number gets an answer, unlike in the test with two files
    // of its own.
    EXPECT_TRUE(audio.GetEnemyClipById(9999));
    EXPECT_TRUE(log.errors.empty());
}

} // namespace
} // namespace Tessar
