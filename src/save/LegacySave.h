#pragma once

#include "save/SaveRecord.h"

// A save in the binary form of versions of long ago: a tree of objects, of which the root's fields are texts, or objects that
// hold one. Throws an error that tells what is wrong with it.
SaveRecord ReadLegacySave(std::string_view bytes);
bool HasBinaryFormatterHeader(std::string_view bytes);
