/*
 * Checks how enemy groups, difficulty rows and boss traps are chosen from small tables and rows
 * that the tests make up. The reader avoids its last choice, and the fixture gives each test a new
 * one, while DifficultyHelper is asked through static calls. A group that can't be given is
 * nullopt plus an error, which is not the same as an empty group.
 */
#include <gmock/gmock.h>

#include "app/data/difficulty_helper.h"
#include "app/data/difficulty_tables.h"
#include "app/data/enemy_data_reader.h"
#include "foundation/random_mananger.h"
#include "tests/support/log_capture.h"
#include "tests/support/world.h"

namespace Tessar {
namespace {

using testing::ElementsAre;
using Group = std::vector<EnemyNumConfig>;

struct EnemyDataTest : testing::Test {
    World world;
    LogCapture log;
    EnemyDataReader reader;
};

TEST_F(EnemyDataTest, ChoosesAGroupForTheRoomAndNotTheSameTwice) {
    world.WriteTable("EnemyConfig", R"(
        {"id": 1, "roomStyleIds": [5], "roomSize": 2, "layers": [1], "weight": 9, "Count": [1001, 2]},
        {"id": 2, "roomStyleIds": [5, 6], "roomSize": 2, "layers": [1, 2], "weight": 1, "Count": [1002, 3, 1003, 1]},
        {"id": 3, "roomStyleIds": [5], "roomSize": 1, "layers": [1], "weight": 9, "Count": []})");
    // Count is a flat list of id and number in turns: [1002, 3, 1003, 1] becomes {1002, 3} and
    // {1003, 1}.
    Group first{{1001, 2}}, second{{1002, 3}, {1003, 1}};
    auto last = reader.GetEnemyConfig(5, 2, 1);
    for (int i = 0; i < 6; ++i) {
        auto next = reader.GetEnemyConfig(5, 2, 1);
        // Rows 1 and 2 both fit. Despite weights of 9 to 1 they must take turns, as the last one
        // is left out of the draw.
        EXPECT_EQ(next, last == first ? second : first);
        last = next;
    }
    EXPECT_EQ(reader.GetEnemyConfig(6, 2, 2), second);
    EXPECT_EQ(reader.GetEnemyConfig(6, 2, 2), second) << "the only one comes again";
    EXPECT_EQ(reader.GetEnemyConfig(0, 2, 2), second) << "style 0 suits every group";
    // Row 3 fits but has an empty Count, which is a valid group of nobody and no error.
    EXPECT_EQ(reader.GetEnemyConfig(5, 1, 1), Group{});
    EXPECT_TRUE(log.errors.empty());
    EXPECT_EQ(reader.GetEnemyConfig(7, 2, 1), std::nullopt);
    EXPECT_THAT(log.errors, ElementsAre("roomStyleId为7,roomSize为2,第1层的怪物配置不存在"));
}

TEST_F(EnemyDataTest, TellsWhichGroupIsMissingOrMalformed) {
    world.WriteTable("EnemyConfig", R"({"id": 4, "Count": [1001, 2, 1002, 1, 1003]},
                            {"id": 5, "roomSize": 1, "layers": [1]}, {"id": 6, "roomSize": 1, "layers": [1]})");
    EXPECT_EQ(reader.GetEnemyConfig(4), std::nullopt);
    EXPECT_EQ(reader.GetEnemyConfig(9), std::nullopt);
    EXPECT_EQ(reader.GetEnemyConfig(0, 1, 1), std::nullopt) << "none has any weight";
    EXPECT_THAT(log.errors, ElementsAre("id为4的怪物配置文件异常,配置敌人id-数量值应为偶数", "怪物组9不存在",
                                        "roomStyleId为0,roomSize为1,第1层的怪物配置不存在"));
}

TEST_F(EnemyDataTest, RowsAdmitEnemiesAndBossesByTheirLists) {
    // A 0 admits a whole kind, monsters below 7000 or bosses from 7000 to 7999, but only as the
    // first entry: {0, 5} lets 6 in, {5, 0} does not.
    struct {
        std::vector<int> monsters, bosses;
        int enemy;
        bool admitted;
    } cases[] = {
        {{0}, {}, 6999, true},  {{0}, {}, 7000, false}, {{}, {0}, 7999, true}, {{}, {0}, 8000, false},
        {{5, 0}, {}, 6, false}, {{5, 0}, {}, 5, true},  {{0, 5}, {}, 6, true}, {{}, {7301}, 7301, true},
    };
    for (auto& c : cases) {
        LevelDifficultyCo row;
        row.monsterIds = c.monsters;
        row.bossIds = c.bosses;
        EXPECT_EQ(DifficultyHelper::IsInLevelDifficulty(row, c.enemy), c.admitted) << c.enemy;
    }
}

TEST_F(EnemyDataTest, FindsWhatARowChangesAboutAnEnemy) {
    world.WriteTable("EnemyDifficulty", R"({"id": 3, "hpPct": 50})");
    LevelDifficultyCo row;
    row.enemyDfId = 3;
    EXPECT_EQ(DifficultyHelper::GetEnemyDifficultyCo(row, 1001)->hpPct, 50);
    // Enemy 7001 is looked up by bossDfId, still unset here, and that is no error; an id that is
    // set but not in the table is one.
    EXPECT_EQ(DifficultyHelper::GetEnemyDifficultyCo(row, 7001), nullptr);
    EXPECT_TRUE(log.errors.empty());
    row.bossDfId = 4;
    EXPECT_EQ(DifficultyHelper::GetEnemyDifficultyCo(row, 7001), nullptr);
    EXPECT_THAT(log.errors, ElementsAre("未找到EnemyDifficulty：4"));
}

TEST_F(EnemyDataTest, DrawsTheTrapOfABossRoomFromItsGroup) {
    world.WriteTable("BossTrap", R"({"id": 11, "groupId": 1}, {"id": 12, "groupId": 2}, {"id": 13, "groupId": 1})");
    std::set<int> drawn;
    // At even odds thirty draws miss one of the two traps once in 2^29 runs. The set drops repeats
    // and sorts, so the order of the draws doesn't matter.
    for (int i = 0; i < 30; ++i) drawn.insert(DifficultyHelper::RandomBossTrapIdByGroup(1));
    EXPECT_THAT(drawn, ElementsAre(11, 13));
    EXPECT_EQ(DifficultyHelper::RandomBossTrapIdByGroup(3), 0);
}

} // namespace
} // namespace Tessar
