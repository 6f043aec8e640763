#include "guide/time_line_steps.h"

#include "app/audio_manager.h"

namespace Tessar {

void TimeLineSteps::PlayRunClip() { AudioManager::Instance().PlayHeroSE(&AudioConfigPlayer::RunClip); }

} // namespace Tessar

RECORD(Tessar::TimeLineSteps)
