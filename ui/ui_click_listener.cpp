/*
 * Registers the click component, whose methods are all inline in its header.
 */
#include "ui/ui_click_listener.h"

RECORD(Tessar::Common::UiClickListener)
