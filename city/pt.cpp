/*
 * Holds the RECORD entry of Pt, whose code is all inline.
 */
#include "city/pt.h"

RECORD(Tessar::OpenCity::Pt)
