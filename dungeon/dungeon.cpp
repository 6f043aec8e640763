#include "dungeon/dungeon.h"

#include "app/scene_main.h"
#include "services/dungeon_vo.h"

namespace Tessar {

int Dungeon::Difficulty() const { return Data ? Data->difficulty : 0; }

bool Dungeon::HasFixedWeapon() const {
    constexpr int FixWeaponPlayMode = 3;
    return Data && Data->playMode == FixWeaponPlayMode;
}

bool Dungeon::IsInCity() const {
    constexpr int City = 1;
    return Data && static_cast<int>(Data->type) == City;
}

const std::vector<std::shared_ptr<const AffixConfig>>& Dungeon::CurrentAffixes() {
    static const std::vector<std::shared_ptr<const AffixConfig>> none;
    return SceneMain::Exists() && SceneMain::Instance().Dungeon ? SceneMain::Instance().Dungeon->affixConfigs : none;
}

} // namespace Tessar
