/*
 * Defines DataLoader's functions for the tables of layers, rooms, enemies and bosses; the first
 * call of a getter reads the file, later ones use the kept rows.
 */
#include "app/data/room_tables.h"

#include "app/data/table_file.h"

RECORD(Tessar::RoomStyleCo)
RECORD(Tessar::RoomStructCo)
RECORD(Tessar::EventRoomCo)
RECORD(Tessar::EnemyConfigCo)
RECORD(Tessar::EnemyAccessCo)
RECORD(Tessar::BossCo)
RECORD(Tessar::BossTrapCo)

DATA_TABLE(Boss)
DATA_TABLE(BossTrap)
DATA_TABLE(EnemyAccess)
DATA_TABLE(EnemyConfig)
DATA_TABLE(EventRoom)
DATA_TABLE(RoomStruct)
DATA_TABLE(RoomStyle)
