/*
 * Applies RECORD to PostProcess, whose fields stand in the header.
 */
#include "platform/render/post_process.h"

RECORD(platform::PostProcess)
