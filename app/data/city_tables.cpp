/*
 * Applies RECORD to each row type of the city and DATA_TABLE to its table, named without the Co
 * suffix.
 */
#include "app/data/city_tables.h"

#include "app/data/table_file.h"

RECORD(Tessar::CityAffixCo)
RECORD(Tessar::CityAwardAffixCo)
RECORD(Tessar::CityBuildCo)
RECORD(Tessar::CityCopyCo)
RECORD(Tessar::CityDecorateCo)
RECORD(Tessar::CityEnemyCo)
RECORD(Tessar::CityProgressCo)

DATA_TABLE(CityAffix)
DATA_TABLE(CityAwardAffix)
DATA_TABLE(CityBuild)
DATA_TABLE(CityCopy)
DATA_TABLE(CityDecorate)
DATA_TABLE(CityEnemy)
DATA_TABLE(CityProgress)
