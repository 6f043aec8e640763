/*
 * Checks sound without a loudspeaker: by the state of the sources, by the samples of a clip, and
 * by a recording that is measured afterwards. The clips are JSON recipes behind mp3 names, which
 * the fixture writes into its World. Sources play on as frames pass, so counts of frames stand for
 * seconds; a default frame is 0.02 s. Only the last test opens a device, with SDL's dummy driver.
 */
#include <gmock/gmock.h>

#include "platform/audio/audio.h"
#include "platform/audio/audio_source.h"
#include "platform/prefs/paths.h"
#include "platform/scene/object.h"
#include "tests/support/heard.h"
#include "tests/support/log_capture.h"
#include "tests/support/world.h"

namespace platform {
namespace {

struct AudioTest : testing::Test {
    // The beep lasts 0.09 + 0.01 = 0.1 s. In the tune a beat is 0.5 s at tempo 120, so four steps
    // played twice make 4 s, while the second track's two half steps make 0.5 s and repeat.
    World world{{
        {"Assets/Res/beep.mp3", R"({"tones": [{"pitch": [400], "length": 0.09, "release": 0.01}]})"},
        {"Assets/Res/tune.mp3", R"({"loops": true, "tempo": 120, "tracks": [
            {"instrument": {"tones": [{"wave": "Triangle"}]}, "phrases": ["2x A4 . C5+E5 -"]},
            {"instrument": {"tones": [{"wave": "Noise"}]}, "step": 0.5, "phrases": ["x ."]}]})"},
        {"Assets/Res/mixer.asset", R"({"class": "AudioMixer", "parameters": [{"name": "Music", "decibels": -6}]})"},
    }};
    Ref<AudioSource> Source(const char* path) {
        auto source = SceneObject::Create("source")->AddComponent<AudioSource>();
        source->clip = AssetRef<AudioClip>(path);
        return source;
    }
};

TEST_F(AudioTest, SourcesKeepTimeByFrames) {
    auto source = Source("beep.mp3");
    EXPECT_NEAR(source->clip->Length(), 0.1f, 0.001);
    EXPECT_EQ(source->clip->name(), "beep");
    source->Play();
    time::SetScale(0); // a pause of the game is none of the sound
    // Four frames are 0.08 s, still within the beep; two more make 0.12 s and end it, although the
    // time scale is 0.
    world.Frames(4);
    EXPECT_TRUE(source->IsPlaying());
    world.Frames(2);
    EXPECT_FALSE(source->IsPlaying());
    source->loop = true;
    source->Play();
    world.Frames(20);
    EXPECT_TRUE(source->IsPlaying());
    source->gameObject()->SetActive(false);
    EXPECT_FALSE(source->IsPlaying());
    // Play on an inactive object is ignored, and nothing is kept for later: only playAtOnce starts
    // the sound on waking.
    source->Play();
    EXPECT_FALSE(source->IsPlaying());
    source->playAtOnce = true;
    source->gameObject()->SetActive(true);
    EXPECT_TRUE(source->IsPlaying());
    source->clip = nullptr;
    // Without a clip Play starts nothing, and the sound from before is over as well.
    source->Play();
    EXPECT_FALSE(source->IsPlaying());
}

TEST_F(AudioTest, MusicIsAsLongAsItsLongestTrackAndLoopsWithoutAGap) {
    auto clip = assets::Load<AudioClip>("Assets/Res/tune.mp3");
    ASSERT_TRUE(clip);
    EXPECT_FLOAT_EQ(clip->Length(), 4);
    auto& samples = clip->GetSamples().get();
    EXPECT_EQ(samples.Frames(), 4u * Samples::Rate);
    auto loudest = [&](float from, float to) {
        int most = 0;
        // Each frame holds two values, one per channel, so the index is doubled after rounding
        // down and always falls on the first of a pair.
        auto index = [](float seconds) { return static_cast<size_t>(seconds * Samples::Rate) * 2; };
        for (auto i = index(from); i < index(to); ++i) most = std::max<int>(most, std::abs(samples.values[i]));
        return most;
    };
    EXPECT_GT(loudest(0, 0.1f), 3000);
    EXPECT_LT(loudest(0.4f, 0.5f), 300); // a rest
    // The noise falls on every half second, so its eighth round begins at 3.5 s.
    EXPECT_GT(loudest(3.5f, 3.6f), 300); // the short track goes on to the end
}

TEST_F(AudioTest, ARecipeWithAFaultNamesIt) {
    world.Write("Assets/Res/bad.mp3", R"({"tracks": [{"instrument": {"tones": [{}]}, "phrases": ["A4 H4"]}]})");
    LogCapture log;
    EXPECT_FALSE(assets::Load<AudioClip>("Assets/Res/bad.mp3"));
    EXPECT_TRUE(log.HasError("bad.mp3 at tracks/0: \"H4\" is no note"));
}

TEST_F(AudioTest, WhatIsHeardFollowsTheMixerAndStaysWithinBounds) {
    auto wav = paths::PersistentData() / "heard.wav";
    // From here on each frame adds its share to the file, so 200 frames fill 4 s, one round of the
    // tune.
    ASSERT_TRUE(audio::Record(wav));
    auto source = Source("tune.mp3");
    source->loop = true;
    source->output = {AssetRef<AudioMixer>("mixer.asset"), "Music"};
    source->Play();
    world.Frames(200); // one round at -6 dB
    source->output.mixer->SetVolume("Music", -26);
    world.Frames(200); // one at -26
    source->output.mixer->SetVolume("Music", 20);
    world.Frames(200);
    source->Stop();
    world.Frames(50);
    LogCapture log;
    source->output.mixer->SetVolume("Voices", 0);
    EXPECT_TRUE(log.HasError("no parameter \"Voices\""));
    audio::Reset();

    // The later windows keep 0.1 s away from each change of volume. From -6 to -26 are 20
    // decibels, a factor of 10. The third round is 26 decibels above the first on paper, but is
    // held below full scale.
    double normal = Strength(wav, 0, 4), soft = Strength(wav, 4.1, 7.9), loud = Strength(wav, 8.1, 11.9);
    EXPECT_NEAR(normal / soft, 10, 1.5);
    EXPECT_GT(loud, normal * 2);
    EXPECT_LT(loud, 32767 * 0.7); // turned down, not cut off
    EXPECT_EQ(Strength(wav, 12.2, 12.9), 0);
    // 650 frames of 0.02 s are 13 s, with two channels of 16 bits each, behind a header of 44
    // bytes.
    EXPECT_EQ(std::filesystem::file_size(wav), 44 + 13 * Samples::Rate * 4u);
}

TEST_F(AudioTest, ADeviceIsFedFromItsOwnThread) {
    // Has to be set before the device is opened, and is removed at the end so that later tests do
    // not inherit it.
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    ASSERT_TRUE(audio::OpenDevice());
    std::vector<Ref<AudioSource>> sources;
    for (int i = 0; i < 200; ++i) {
        sources.push_back(Source(i % 2 ? "beep.mp3" : "tune.mp3"));
        sources.back()->Play();
        // Each source goes 20 frames, or 0.4 s, after it began. The tunes last 4 s, so they are
        // destroyed while they still sound and the device's thread may be mixing them. There is
        // nothing to compare; the test passes by running through.
        if (i > 20) sources[static_cast<size_t>(i - 20)]->gameObject()->Destroy();
        world.Frame();
    }
    unsetenv("SDL_AUDIODRIVER");
}

} // namespace
} // namespace platform
