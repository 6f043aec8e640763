#pragma once
// Parts that are built into weapons.

#include <memory>

#include "platform/core/ref.h"

namespace Tessar {

class WeaponBase;
struct ItemVo;
struct PartConfig;
namespace Battle::Affix {
class Affix;
}

class Part : public platform::Tracked {
public:
    Part();
    ~Part() override;

    platform::Ref<WeaponBase> Owner;
    std::shared_ptr<ItemVo> itemVo;
    std::shared_ptr<const PartConfig> CfgData;

    // The bonus it grants while its weapon is in hand, or null.
    platform::Ref<Battle::Affix::Affix> Affix() const;

    void Init();
    void OnActive(); // reckons its level anew
    void OnDisactive();

private:
    platform::Own<Battle::Affix::Affix> affix_;
};

struct PartHelper {
    static std::shared_ptr<const PartConfig> GetPartConfig(int partId); // null, and logged, when there is none
    static platform::Own<Part> CreatePart(int partId);                  // null when configuration or item are missing
    static bool Fits(int partId, int weaponId);                         // a blade has no use for what changes shots
};

} // namespace Tessar
