/*
 * Applies RECORD to each struct of city_config.h, across its three namespaces.
 */
#include "app/data/city_config.h"

RECORD(SpeicalAreaInfo)
RECORD(CitySpAreaInfo)
RECORD(CityLightingSetting)
RECORD(CityAreaConfig)
RECORD(Tessar::OpenCityBattleNum)
RECORD(Tessar::OpenCityConfig)
RECORD(Tessar::OpenCity::CityAreaBattleConfig)
