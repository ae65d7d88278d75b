#pragma once

#include "composition/Managers.h"

// The book of blessings that were met, and the bans on them.
// STAND-IN: has no more than others call so far.
class AlterBook : public Singleton<AlterBook> {
public:
};
