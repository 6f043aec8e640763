#include "ui/ui_difficulty_select.h"

RECORD(Tessar::UIDifficultySelect)
