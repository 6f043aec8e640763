/*
 * Builds a player record with one weapon, opens the main panels, creates the hero and then takes
 * one branch of the configuration: tutorial, city, dungeon or hall. The tutorial and the city
 * bring their own scene, while the dungeon is built in the scene that is already loaded. The
 * branches share GameContext, so the record and the hero have to be there before a branch runs.
 */
#include "app/test_code.h"

#include <algorithm>

#include "app/data/data_loader.h"
#include "app/data/guide_config.h"
#include "app/data/item_tables.h"
#include "app/data/player_config.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "app/scene_main.h"
#include "app/transition_helper.h"
#include "combat/effects/affix.h"
#include "combat/effects/affix_helper.h"
#include "dungeon/dungeon.h"
#include "dungeon/dungeon_helper.h"
#include "dungeon/room_ctrl.h"
#include "enemies/enemy_manager.h"
#include "foundation/debugger.h"
#include "foundation/game_const.h"
#include "foundation/player_prefs_util.h"
#include "guide/guide_manager.h"
#include "platform/core/random.h"
#include "services/item_vo.h"
#include "services/player_vo.h"
#include "services/training_vo.h"
#include "ui/ui.h"
#include "units/player.h"

namespace Tessar {
// Replaces the whole record, so whatever it held is gone. If the player configuration or the
// weapon's row is missing, the new record stays without a weapon.
void TestCode::InitWeaponData() {
    GameContext::playerData = std::make_shared<PlayerVo>();
    auto config = ResourceManager::Instance().SyncLoad<PlayerConfig>("Prefabs/Config/Player/PlayerConfig1.asset");
    auto row = config ? DataLoader::Instance().GetItem(config->startWeaponId) : nullptr;
    if (!row) return;
    auto weapon = std::make_shared<ItemVo>();
    weapon->Init(row);
    // The weapon is 1 and a part is its slot plus 2, so the ids never meet: slot 0 gives 2, slot 3
    // gives 5.
    weapon->oid = 1;
    weapon->cellId = 0;

    auto& partIds = GameContext::game->config.PartIds;
    // Ends at the shorter of the two lists. An id of 0 or less, or one without a row, leaves its
    // slot empty and does not shift the later parts.
    for (size_t slot = 0; slot < partIds.size() && weapon->weapon && slot < weapon->weapon->parts.size(); ++slot) {
        auto partRow = partIds[slot] > 0 ? DataLoader::Instance().GetItem(partIds[slot]) : nullptr;
        if (!partRow) continue;
        auto part = std::make_shared<ItemVo>();
        part->Init(partRow);
        part->oid = static_cast<int>(slot) + 2;
        part->cellId = static_cast<int>(slot);
        weapon->weapon->parts[slot] = part;
    }
    GameContext::playerData->weapons.push_back(weapon);
}

namespace {

platform::Routine CreateTestEnemyAsync(int enemyId, int index) {
    // Spreads the enemies over time: index 0 does not wait, index 3 waits 0.6 seconds.
    co_await platform::Seconds{static_cast<float>(index) * 0.2f};
    platform::Vector3 place(platform::random::Range(0.5f, 14.5f), 0, platform::random::Range(0.5f, 14.5f));
    EnemyManager::Instance().CreateEnemyById(enemyId, place, nullptr, OpenCity::EnemyBorthType::Immediately);
}

} // namespace

void TestCode::TryToCreateTestEnemy(const ConfigData& config) {
    if (config.startEnemyId == 0) return;
    // A number of 0 or less creates nobody.
    for (int index = 0; index < config.startEnemyNum; ++index)
        GameContext::game->StartRoutine(CreateTestEnemyAsync(config.startEnemyId, index));
}

namespace {

void OpenFightPanels() {
    for (auto* panel : {UI::MINI_MAP, UI::HUD_TIP, UI::UIMASK}) UI::Open(panel);
    UI::Close(UI::UIMASK);
}

void GiveDefaultAffixes() {
    auto hero = GameContext::hero;
    for (auto& affix : GameContext::game->config.DefaultAfix)
        Battle::Affix::AffixHelper::CreateAffix(affix.affixId, affix.level, hero, hero);
}

void StartCity() {
    auto& config = GameContext::game->config;
    OpenFightPanels();
    TransitionHelper::ToNewCity(config.openCityConfig.cityId);
    GiveDefaultAffixes();
}

// In the scene that is there already.
void StartDungeon(bool novice) {
    auto& config = GameContext::game->config;
    OpenFightPanels();
    // A copy, so the novice levels below replace it without changing the configuration.
    auto styles = config.playGameRoomId;
    if (novice) {
        auto rules = ResourceManager::Instance().SyncLoad<NoviceConfig>("Prefabs/Config/NoviceConfig.asset");
        styles = rules ? rules->levels : std::vector<int>();
    }
    // The configuration counts layers from 1, the run from 0: 3 becomes 2, while 0 and 1 both
    // become 0.
    auto run =
        DungeonHelper::CreateTraining(styles, novice ? 0 : config.Difficulty, std::max(config.playGameLayer, 1) - 1);
    if (!run) return;
    // Must be set before CreateDungeon, which builds from the run that RoomCtrl holds.
    RoomCtrl::Instance().Data = run;
    GameContext::curScene = SceneType::Copy; // rooms ask for it while they are built
    SceneMain::Instance().CreateDungeon();
    SceneMain::Instance().EnterNextLayer();
    TestCode::TryToCreateTestEnemy(config);
    GameContext::game->StartRoutine(GameContext::game->DelayShowPlayer());
    GiveDefaultAffixes();
    SceneMain::Instance().Dungeon->CurrentLayer->OnEnter();
    if (auto hero = GameContext::hero) {
        hero->FullHp();
        hero->FullEnergy();
    }
}

} // namespace

void TestCode::Init() {
    InitWeaponData();
    auto& config = GameContext::game->config;
    UI::Open(UI::MAIN);
    UI::Open(UI::HUD);
    GameContext::game->TryToCreateHero({0, 0, 0});
    GameContext::game->InitCamera();

    // Zero or less keeps the world difficulty as it is.
    if (config.startWorldDifficulty > 0) GameContext::worldDifficulty = config.startWorldDifficulty;
    // The tutorial wins over a city or dungeon that is configured as well.
    if (config.needGuide) {
        PlayerPrefsUtil::SetInt(GamePlayerPrefs::GUIDESCENE, 0); // it may have been played before
        return GameContext::game->InitGuide(GuideManager::StageAfter(config.GuideStep));
    }
    // Before any login there is no record, and a dungeon that is asked for is played as asked.
    bool novice = GameContext::training ? GameContext::training->completeDifficulty < 1 : !config.playGameInTime();
    // A city goes first, then a dungeon, then the hall. With a record whose completeDifficulty is
    // 0 the novice dungeon is played, even if another was asked for; with 2 and no dungeon asked
    // for, it is the hall. Without a record the second test always holds, so the hall is not
    // reached.
    if (config.openCityConfig.openCity) StartCity();
    else if (config.playGameInTime() || novice) StartDungeon(novice);
    else TransitionHelper::ToHall();
}

} // namespace Tessar
