/*
 * Turns the stored graphics setting into the renderer's quality level and switches the camera's
 * post-processing to match.
 */
#include "app/quality_manager.h"

#include "app/camera_controller.h"
#include "app/game_context.h"
#include "foundation/game_const.h"
#include "platform/render/render.h"
#include "services/setting_vo.h"

namespace Tessar {

void QualityManager::Update() {
    int graphics = GameContext::setting->GetInt(SettingConst::Graphics, Normal);
    // High gives 4, Low 0, and any other value 3, like Normal.
    platform::render::SetQuality(graphics == High ? 4 : graphics == Low ? 0 : 3);
    UpdatePostProcessing();
}

void QualityManager::UpdatePostProcessing() {
    // Without a camera nothing is switched, so this has to run again once there is one.
    if (!GameContext::cameraCtrl || !GameContext::cameraCtrl->PostProcess) return;
    bool best = GameContext::setting->GetInt(SettingConst::Graphics, Normal) == High;
    GameContext::cameraCtrl->PostProcess->SetEnabled(best);
}

} // namespace Tessar
