#include "dungeon/crate.h"

RECORD(Tessar::Crate)
