// What fights ask of a boss's arena, of the boss training and of the tutorial.

#include "app/venue.h"

#include "app/audio_manager.h"
#include "app/data/data_loader.h"
#include "app/data/difficulty_helper.h"
#include "app/data/difficulty_tables.h"
#include "app/data/drop_tables.h"
#include "app/scene_main.h"
#include "dungeon/drop_manager.h"
#include "enemies/bosses/boss_common.h"
#include "enemies/enemy_manager.h"
#include "foundation/engine_extensions.h"
#include "foundation/random_mananger.h"
#include "guide/boss_scene.h"
#include "guide/boss_train_scene.h"
#include "guide/guide_city_scene.h"
#include "guide/time_line_manager.h"
#include "ui/ui.h"

namespace Tessar {

using platform::Ref;
using platform::Transform;
using platform::Vector3;

namespace {

// Where a boss waits for the hero.
struct InArena : Venue {
    static auto& Scene() { return SceneMain::Instance().BossScene; } // null while the hero is on his way

    int BossId() const override { return Scene() ? Scene()->BossId : 0; }

    bool GoOn(Boss_Common&, const platform::Action&) const override {
        if (Scene()) Scene()->CompleteBoss();
        return false;
    }

    void Leave() const override {
        if (Scene()) Scene()->Leave();
    }

    Ref<Transform> Stage(const Boss_Common& boss) const override {
        return Scene() ? Scene()->transform() : Venue::Stage(boss);
    }

    void DropLoot(Enemy& enemy, Vector3 position) const override {
        bool ofSovereign = Scene() && Scene()->sceneName() == BossScene::SceneName::BOSS_Scenes_2;
        if (!ofSovereign) Venue::DropLoot(enemy, position); // he has called them for himself alone
    }

    void DropBossLoot(Boss_Common& boss, Vector3 position) const override {
        if (Scene() && Scene()->DropPoint) position = Scene()->DropPoint->position();
        else if (Scene() && !Scene()->Points.empty())
            position = RandomMananger::Instance().Select(Scene()->Points)->position();
        Venue::DropBossLoot(boss, position);
    }

    std::optional<Points> EnemyPoints() const override { return Scene() ? Scene()->Points : Venue::EnemyPoints(); }
};

struct InTraining : Venue {
    static Ref<BossTrainRoom> Room() {
        auto& scene = SceneMain::Instance().BossTrainScene;
        return scene ? scene->curRoom : nullptr;
    }

    std::shared_ptr<const EnemyDifficultyCo> Difficulty(int enemyId) const override {
        auto& scene = SceneMain::Instance().BossTrainScene;
        if (!scene) return Venue::Difficulty(enemyId);
        auto level = scene->Level();
        if (!level) return nullptr;
        return DataLoader::Instance().GetBossTrainEnemyDifficulty(DifficultyHelper::IsBoss(enemyId) ? level->bossDfId
                                                                                                    : level->enemyDfId);
    }

    void BossBeaten(Boss_Common& boss) const override {
        auto room = Room();
        if (!room || EnemyManager::Instance().GetAliveBossCount(&boss) > 0) return;
        room->CompleteBoss();
        room->OpenDoorTrigger();
    }

    Ref<Transform> Grave(const Boss_Common&) const override { return Room() ? Room()->transform() : nullptr; }
    bool WatchesChange() const override { return false; } // others may still be fighting him

    // The room's crate holds it all, but for a boss's energy.
    void DropLoot(Enemy&, Vector3) const override {}
    void DropBossLoot(Boss_Common&, Vector3 position) const override {
        auto& scene = SceneMain::Instance().BossTrainScene;
        auto level = scene ? scene->Level() : nullptr;
        if (!level) return;
        DropExtraParam extra;
        extra.fixedPosOffset = true;
        DropManager::Instance().DropEnergy(DropType::Monster, level->energyRate, level->energyRange, position, extra);
    }

    std::optional<Points> EnemyPoints() const override {
        if (!SceneMain::Instance().BossTrainScene) return Venue::EnemyPoints();
        return Room() ? Room()->MonsterPoints : Points{};
    }
};

struct InTutorial : Venue {
    // Its fights are as easy as the first room of the tutorial's dungeon.
    std::shared_ptr<const EnemyDifficultyCo> Difficulty(int enemyId) const override {
        constexpr int FirstRoom = 21;
        auto level = DifficultyHelper::GetLevelDifficultyCoByDiffAndLevel(0, FirstRoom);
        return level ? DifficultyHelper::GetEnemyDifficultyCo(*level, enemyId) : nullptr;
    }

    void EnemyLeft() const override {
        auto& enemies = EnemyManager::Instance();
        if (enemies.GetAliveEnemies().empty()) enemies.CheckGuideEnemyStep();
    }

    bool GoOn(Boss_Common& boss, const platform::Action& removeBody) const override {
        constexpr int Warlord = 7061, Machine = 7221, MachineAgain = 7222; // a cutscene tells their end
        if (boss.id == Warlord || boss.id == MachineAgain) {
            Vector3 at = boss.Position, angles = boss.transform()->eulerAngles();
            int cutscene = boss.id == Warlord ? 1020 : 1019;
            UI::OpenMask([=] { TimeLineManager::Instance().PlayTimeLine(cutscene, at, angles, removeBody); });
            return true;
        }
        if (boss.id == Machine)
            UI::OpenMask([=] {
                TimeLineManager::Instance().PlayTimeLine(1018, true, true, [removeBody] {
                    AudioManager::Instance().PlayBGM(AudioManager::Instance().BGMConfig->BossRoomId);
                    removeBody();
                });
            });
        return false;
    }

    std::optional<Points> EnemyPoints() const override {
        auto& stage = SceneMain::Instance().GuideCityScene;
        if (!stage) return Venue::EnemyPoints();
        return EngineExtensions::Children(stage->transform()->Find("MonsterPoints"));
    }
};

} // namespace

const Venue& Venue::Arena() {
    static const InArena venue;
    return venue;
}

const Venue& Venue::Training() {
    static const InTraining venue;
    return venue;
}

const Venue& Venue::Tutorial() {
    static const InTutorial venue;
    return venue;
}

} // namespace Tessar
