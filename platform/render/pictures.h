#pragma once

#include <memory>

#include "platform/render/billboards.h"
#include "platform/render/texture.h"

namespace platform {

// The pictures of billboards in one texture of 4 by 4 cells.
std::shared_ptr<Texture> MakeBillboardPictures();

} // namespace platform
