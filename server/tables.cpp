/*
 * Copies the game's data tables and the hero's starting values into one Tables object, so that
 * later lookups don't need the loader.
 */
#include "server/tables.h"

#include "app/data/data_loader.h"
#include "app/data/player_config.h"
#include "app/resource_manager.h"
#include "foundation/string_utils.h"

namespace Tessar::Server {

Tables Tables::Read() {
    auto& data = DataLoader::Instance();
    Tables tables;
// The comma makes the getter run before its map is copied: TAKE(items, Item) calls GetItem(0),
// then copies ItemMap.
#define TAKE(member, Name) data.Get##Name(0), tables.member = *data.Name##Map;
    TAKE(generals, General)
    TAKE(items, Item)
    TAKE(weapons, Weapon)
    TAKE(drugs, Drug)
    TAKE(gifts, Gift)
    TAKE(keys, Key)
    TAKE(levels, LevelDifficulty)
    TAKE(bossTrainLevels, BossTrainLevelDifficulty)
#undef TAKE
    if (auto hero = ResourceManager::Instance().SyncLoad<PlayerConfig>("Prefabs/Config/Player/PlayerConfig1.asset")) {
        tables.startWeaponId = hero->startWeaponId;
        tables.hp = hero->playerProperty.hp;
        tables.es = hero->playerProperty.shild;
        tables.ep = hero->playerProperty.energy;
    }
    return tables;
}

int Tables::General(int id, int otherwise) const {
    // The fallback serves both for a missing row and for a value that isn't a number.
    auto* row = Find(generals, id);
    return row ? ReadInt(row->value).value_or(otherwise) : otherwise;
}

} // namespace Tessar::Server
