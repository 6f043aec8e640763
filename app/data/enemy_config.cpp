/*
 * Applies RECORD to both enemy asset types and to several structs nested in them.
 */
#include "app/data/enemy_config.h"

RECORD(Tessar::EnemyProperty)
RECORD(Tessar::BorthCreateConfig)
RECORD(Tessar::BorthConfig)
RECORD(Tessar::ElementMaterials)
RECORD(Tessar::TrackMaterialConfig)
RECORD(Tessar::EnemyConfig)
RECORD(Tessar::JunmpEnemyConfig)
