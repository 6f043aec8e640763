#include "ui/mini_map.h"

RECORD(Tessar::MiniMap)
