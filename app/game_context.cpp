#include "app/game_context.h"

#include "services/setting_vo.h"

namespace Tessar {

std::shared_ptr<SettingVo> GameContext::setting = std::make_shared<SettingVo>();

} // namespace Tessar
