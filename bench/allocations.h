#pragma once

#include <cstdint>

// How often this program has taken memory with new since its start.
int64_t Allocations();
