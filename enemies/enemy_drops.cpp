// What an enemy leaves behind.

#include "app/data/data_loader.h"
#include "app/data/difficulty_helper.h"
#include "app/data/difficulty_tables.h"
#include "app/data/drop_tables.h"
#include "app/data/enemy_config.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/scene_main.h"
#include "app/venue.h"
#include "combat/effects/affix_helper.h"
#include "dungeon/drop_manager.h"
#include "dungeon/dungeon.h"
#include "enemies/enemy.h"
#include "foundation/debugger.h"
#include "foundation/game_const.h"
#include "foundation/player_prefs_util.h"
#include "guide/guide_finds.h"
#include "guide/guide_manager.h"
#include "platform/core/random.h"

namespace Tessar {

using Battle::Affix::AffixHelper;
using platform::Vector3;
using utils::Debugger;

namespace {

// The tutorial shows the player how to take these. True when one was dropped.
bool DropLesson(Vector3 position) {
    struct Lesson {
        GuideStep step;
        int itemId;
    };
    // The hit point item falls as long as its step isn't done, and only after that the weapon; one
    // call drops one item at most.
    for (auto& [step, itemId] :
         {Lesson{GuideStep::PickUpHp, 3003}, Lesson{GuideStep::PickUpWeapon, GameConst::GuideDefaultWeaponId}})
        if (!GuideManager::Instance().GetGuideStepState(step)) return DropWithHint(itemId, position, step, 0.5f);
    return false;
}

// When a lesson's item falls, it is all this enemy leaves; the roll for energy comes only when no
// lesson was due.
void DropInTutorial(int enemyId, Vector3 position) {
    constexpr int DroneMaster = 2005; // it leaves the first pet
    auto& guide = GuideManager::Instance();
    // They belong to the first battle. When all fall there at once, the next ones bring what is left.
    auto battle = guide.CurBattleGuid;
    // Leans on the order of the enumerators: the steps from DefendEenmy1 to DefendEenmy3 count,
    // both ends included.
    bool early = battle >= GuideStep::DefendEenmy1 && battle <= GuideStep::DefendEenmy3;
    if (early && DropLesson(position)) return;
    // Only the spot is noted for the pet. The roll for energy still follows.
    if (guide.CurBattleGuid == GuideStep::DefendEenmy10 && enemyId == DroneMaster &&
        !guide.GetGuideStepState(GuideStep::PickPet))
        guide.SpecialPostion = position;
    // Passes about four times in five.
    if (platform::random::Value() > 0.2f)
        DropManager::Instance().DropEnergy(platform::random::Range(10, 20), position, true, 0);
}

} // namespace

// Loot needs a difficulty other than 0, a progress entry for it, and a drop row for this id at
// that difficulty. If one is missing, the call ends before anything falls.
void Enemy::DropInCity(Vector3 position) {
    int difficulty = DifficultyHelper::GetCurCityDifficulty();
    if (difficulty == 0) return; // he practises, and has seen no city yet
    if (!DataLoader::Instance().GetCityProgress(difficulty))
        return Debugger::LogError("{0}世界难度的进度未配置", difficulty);
    auto row = WorldDropHelper::GetDrop(id, difficulty);
    if (!row) return Debugger::LogError("世界怪物掉落 {0}，难度{1} 未配置", id, difficulty);

    auto& drops = DropManager::Instance();
    DropExtraParam extra;
    // In a dungeon, the extra drop comes on top of the general one, and the affixes must fill
    // extra before GeneralWorldDrop reads it. Elsewhere extra keeps its defaults.
    if (SceneMain::Instance().Dungeon) {
        drops.ExtraWorldCopyDrop(*row, position, DropType::Monster, {});
        extra.TakeAffixes();
        auto& affixes = Dungeon::CurrentAffixes();
        bool boss = DifficultyHelper::IsBoss(id);
        extra.itemCountPlus = AffixHelper::GetFeatureIntValue(
            affixes, boss ? AffixFeatureType::BossDropItemCountChange : AffixFeatureType::MonsterDropItemCountChange);
        // Qualities aren't added up: of 2 and 3, the combiner keeps 3.
        if (boss)
            extra.weaponQuality = AffixHelper::GetFeatureIntValue(affixes, AffixFeatureType::BossDropWeaponQuality,
                                                                  [](int a, int b) { return std::max(a, b); });
    }
    drops.GeneralWorldDrop(*row, position, DropType::Monster, extra);
}

// While the guide is wanted and GUIDESCENE is still 0, the tutorial alone decides the loot and the
// venue isn't asked.
void Enemy::CalcDrop(Vector3 position) {
    bool tutorial = GameContext::game->config.needGuide && PlayerPrefsUtil::GetInt(GamePlayerPrefs::GUIDESCENE) == 0;
    if (tutorial) return DropInTutorial(id, position);
    Venue::Here().DropLoot(*this, position);
}

} // namespace Tessar
