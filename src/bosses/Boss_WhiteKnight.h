#pragma once

#include "enemies/Enemy.h"

// Leads the white generals, who fall with him.
// STAND-IN: has no more than others call so far.
class Boss_WhiteKnight : public Enemy {};
