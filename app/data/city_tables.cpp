#include "app/data/city_tables.h"

RECORD(Tessar::CityAffixCo)
RECORD(Tessar::CityAwardAffixCo)
RECORD(Tessar::CityBuildCo)
RECORD(Tessar::CityCopyCo)
RECORD(Tessar::CityDecorateCo)
RECORD(Tessar::CityEnemyCo)
RECORD(Tessar::CityProgressCo)
