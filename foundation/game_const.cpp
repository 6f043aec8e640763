/*
 * Looks up the progress total of a world difficulty in the city tables, and the displayed label of
 * a weapon grade.
 */
#include "foundation/game_const.h"

#include "app/data/city_tables.h"
#include "app/data/data_loader.h"
#include "app/data/weapon_data.h"
#include "foundation/debugger.h"

namespace Tessar {

int GameConst::GetTotalWorldProgress(int wordDifficulty) {
    if (auto row = DataLoader::Instance().GetCityProgress(wordDifficulty)) return row->totalExp;
    utils::Debugger::LogError("{0}世界难度未配置总进度值", wordDifficulty);
    // A difficulty without a row is logged and still yields a usable total.
    return 100;
}

const char* QualityConst::GetQuality(WeaponGrade grade) {
    switch (grade) {
    case WeaponGrade::WHITE: return "白色品质";
    case WeaponGrade::GREEN: return "绿色品质";
    case WeaponGrade::BLUE: return "蓝色品质";
    case WeaponGrade::PURPLE: return "紫色品质";
    case WeaponGrade::ORANGE: return "橙色品质";
    case WeaponGrade::RED: return "红色品质";
    }
    // Reached by values outside the named grades, since the switch has no default.
    return "";
}

} // namespace Tessar

RECORD(Tessar::RangeFloatArea)
RECORD(Tessar::RangeIntArea)
