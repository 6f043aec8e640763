/*
 * Loads a sprite atlas at once and registers it under its file name without folder and extension,
 * so "ui/icons.atlas" becomes "icons". A missing atlas is logged, not thrown to the caller.
 */
#include "foundation/sprite_atlas_util.h"

#include <filesystem>

#include "app/resource_manager.h"
#include "foundation/debugger.h"
#include "platform/ui/sprite_atlas.h"

namespace Tessar {

void SpriteAtlasUtil::Register(const std::string& atlasPath) {
    try {
        auto atlas = ResourceManager::Instance().SyncLoad<platform::SpriteAtlas>(atlasPath);
        if (!atlas) throw std::runtime_error("no sprite atlas " + atlasPath);
        platform::atlases::Register(std::filesystem::path(atlasPath).stem().string(), atlas);
    } catch (const std::exception& e) {
        utils::Debugger::LogException(e);
    }
}

} // namespace Tessar
