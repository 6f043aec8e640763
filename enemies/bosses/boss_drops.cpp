// What a boss leaves behind.

#include "app/data/data_loader.h"
#include "app/data/difficulty_helper.h"
#include "app/data/difficulty_tables.h"
#include "app/data/drop_tables.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/scene_helper.h"
#include "app/scene_main.h"
#include "city/city_area_block_manager.h"
#include "dungeon/drop_manager.h"
#include "enemies/bosses/boss_common.h"
#include "foundation/debugger.h"
#include "foundation/game_const.h"
#include "foundation/player_prefs_util.h"
#include "foundation/random_mananger.h"
#include "guide/boss_scene.h"
#include "guide/boss_train_scene.h"
#include "guide/guide_finds.h"
#include "guide/guide_manager.h"

namespace Tessar {

using platform::Vector3;

namespace {

// The first bosses of the tutorial leave a weapon's part. True when one was dropped.
bool DropPart(Vector3 position) {
    auto& guide = GuideManager::Instance();
    int itemId = 0;
    if (guide.CurBattleGuid == GuideStep::DefendEenmy3 && !guide.GetGuideStepState(GuideStep::PickUpPart)) {
        itemId = 2049;
    } else if (!guide.GetGuideStepState(GuideStep::DropPart2)) {
        guide.SetGuideState(GuideStep::DropPart2);
        itemId = 2001;
    }
    return itemId && DropWithHint(itemId, position, GuideStep::PickUpPart, 0.3f);
}

void DropInTraining(int bossId, const LevelDifficultyCo& level, Vector3 position) {
    auto row = DataLoader::Instance().GetDrop(level.bossDropGroupID);
    if (!row) return utils::Debugger::LogWarning("怪物掉落 {0} 未配置", bossId);
    DropExtraParam extra;
    extra.ignoreGoldDropRate = extra.ignoreEnergyDropRate = extra.ignoreItemDropRate = true;
    extra.goldMultiply = level.goldMultiply;
    DropManager::Instance().GeneralDrop(*row, {}, position, row->copyGroup, row->copyGoodsCount, extra);
}

// Only energy: the room's crate holds the rest.
void DropInBossTraining(Vector3 position) {
    auto& training = SceneMain::Instance().BossTrainScene;
    auto level = training ? training->Level() : nullptr;
    if (!level) return;
    DropExtraParam extra;
    extra.fixedPosOffset = true;
    DropManager::Instance().DropEnergy(DropType::Monster, level->energyRate, level->energyRange, position, extra);
}

} // namespace

void Boss_Common::CalcDrop(Vector3 position) {
    bool tutorial = GameContext::game->config.needGuide && PlayerPrefsUtil::GetInt(GamePlayerPrefs::GUIDESCENE) == 0;
    if (tutorial && DropPart(position)) return;
    if (SceneHelper::IsTraining()) {
        auto level = DifficultyHelper::GetCurLevelDifficultyCo();
        if (!level || level->bossDropGroupID <= 0) return Enemy::CalcDrop(position);
        return DropInTraining(id, *level, position);
    }
    if (GameContext::curScene == SceneType::BossTrain) return DropInBossTraining(position);
    if (auto& arena = SceneMain::Instance().BossScene) {
        if (arena->DropPoint) position = arena->DropPoint->position();
        else if (!arena->Points.empty()) position = RandomMananger::Instance().Select(arena->Points)->position();
    }
    auto city = OpenCity::CityAreaBlockManager::CurrentCity();
    if (city && !city->AreaBlocks.empty()) DropInCity(position);
}

} // namespace Tessar
