#pragma once

#include <vector>

#include "platform/assets/asset.h"
#include "platform/ui/text_anchor.h"

namespace platform {
class Transform;
}

namespace Tessar {

// "Prefabs/Config/NoviceConfig.asset"
struct NoviceConfig : platform::Asset {
    std::vector<int> levels; // RoomStyles of the novice run's layers
    FIELDS_OF(NoviceConfig, platform::Asset, levels)
};

// Layout of a tutorial tip. Rotations are degrees.
struct TipTextCfg {
    platform::Vector2 guideAnimOffset{46.5f, -52}; // of the pointing hand, from the target
    platform::Vector3 guideAnimScale{1, 1, 1};
    platform::Vector3 TipBgAchoredPosition;
    platform::Vector3 TipBgRotate;
    platform::Vector3 TipTextRotate;
    platform::TextAnchor textAlignment = platform::TextAnchor::UpperLeft;
};

// Where a thing hung before the tutorial moved it.
struct ParentTransArgs {
    platform::Ref<platform::Transform> parent;
    int index = 0; // among the parent's children
};

} // namespace Tessar
