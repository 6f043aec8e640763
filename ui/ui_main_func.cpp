#include "ui/ui_main_func.h"

RECORD(Tessar::UIMainFunc)
