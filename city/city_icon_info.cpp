/*
 * Holds the RECORD line, where SceneObject is a complete type.
 */
#include "city/city_icon_info.h"

#include "platform/scene/object.h"

RECORD(Tessar::CityIconInfo)
