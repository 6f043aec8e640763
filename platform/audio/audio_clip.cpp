/*
 * Checks a sound recipe and plans its tones on loading, and makes the samples from that plan when
 * they are first asked for.
 */
#include "platform/audio/audio_clip.h"

#include <filesystem>

#include "platform/audio/synthesizer.h"

namespace platform {

std::string AudioClip::name() const { return std::filesystem::path(path).stem().string(); }

bool AudioClip::Load(std::string_view bytes, ReadContext& context) {
    if (!Asset::Load(bytes, context)) return false;
    // The context may hold problems from before, so only those added from here on count against
    // this clip.
    int problems = context.Problems();
    if (tempo <= 0) context.Problem("the tempo must be more than 0");
    else frames_ = PlanTones(*this, plan_, context);
    if (frames_ == 0 && context.Problems() == problems) context.Problem("nothing sounds");
    return context.Problems() == problems;
}

const std::shared_future<Samples>& AudioClip::GetSamples() const {
    constexpr float Long = 5; // seconds
    if (samples_.valid()) return samples_;
    auto make = [this] { return Synthesize(*this, plan_, frames_); };
    if (Length() > Long) samples_ = std::async(std::launch::async, make).share();
    else {
        samples_ = std::async(std::launch::deferred, make).share();
        // Runs the deferred work here. Unrun, it would never report itself ready, and the mix
        // would stay silent.
        samples_.wait();
    }
    return samples_;
}

AudioClip::~AudioClip() {
    if (samples_.valid()) samples_.wait(); // the thread reads from this clip
}

} // namespace platform

RECORD(platform::AudioClip)
