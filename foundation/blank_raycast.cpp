#include "foundation/blank_raycast.h" // registers the component, which only templates name

RECORD(Tessar::BlankRaycast)
