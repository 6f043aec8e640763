#include "app/test_code.h"

#include "app/data/player_config.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "app/transition_helper.h"
#include "services/item_vo.h"
#include "services/player_vo.h"
#include "ui/ui.h"

namespace Tessar {
namespace {

// The player's record with the weapon that everybody begins with.
void InitWeaponData() {
    GameContext::playerData = std::make_shared<PlayerVo>();
    auto config = ResourceManager::Instance().SyncLoad<PlayerConfig>("Prefabs/Config/Player/PlayerConfig1.asset");
    auto row = config ? DataLoader::Instance().GetItem(config->startWeaponId) : nullptr;
    if (!row) return;
    auto weapon = std::make_shared<ItemVo>();
    weapon->Init(row);
    weapon->cellId = 0;

    auto& partIds = GameContext::game->config.PartIds;
    for (size_t slot = 0; slot < partIds.size() && weapon->weapon && slot < weapon->weapon->parts.size(); ++slot) {
        auto partRow = partIds[slot] > 0 ? DataLoader::Instance().GetItem(partIds[slot]) : nullptr;
        if (!partRow) continue;
        auto part = std::make_shared<ItemVo>();
        part->Init(partRow);
        part->cellId = static_cast<int>(slot);
        weapon->weapon->parts[slot] = part;
    }
    GameContext::playerData->weapons.push_back(weapon);
}

} // namespace

void TestCode::Init() {
    UI::Open(UI::MAIN);
    InitWeaponData();
    GameContext::game->TryToCreateHero({0, 0, 0});
    GameContext::game->InitCamera();
    TransitionHelper::ToHall();
}

} // namespace Tessar
