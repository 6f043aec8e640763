#include "app/data/room_tables.h"

RECORD(Tessar::RoomStyleCo)
RECORD(Tessar::RoomStructCo)
RECORD(Tessar::EventRoomCo)
RECORD(Tessar::EnemyConfigCo)
RECORD(Tessar::EnemyAccessCo)
RECORD(Tessar::BossCo)
RECORD(Tessar::BossTrapCo)
