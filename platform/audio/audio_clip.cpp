#include "platform/audio/audio_clip.h"

#include <filesystem>

#include "platform/audio/synthesizer.h"

namespace platform {

std::string AudioClip::name() const { return std::filesystem::path(path).stem().string(); }

bool AudioClip::Load(std::string_view bytes, ReadContext& context) {
    if (!Asset::Load(bytes, context)) return false;
    int problems = context.Problems();
    if (tempo <= 0) context.Problem("the tempo must be more than 0");
    else frames_ = PlanTones(*this, plan_, context);
    if (frames_ == 0 && context.Problems() == problems) context.Problem("nothing sounds");
    return context.Problems() == problems;
}

std::shared_ptr<const Samples> AudioClip::GetSamples() const {
    if (!samples_) samples_ = std::make_shared<Samples>(Synthesize(*this, plan_, frames_));
    return samples_;
}

} // namespace platform
