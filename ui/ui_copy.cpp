#include "ui/ui_copy.h"

RECORD(Tessar::UICopy)
