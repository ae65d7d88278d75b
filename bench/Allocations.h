#pragma once

extern int allocations;  // since the program began
