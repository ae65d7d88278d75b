#include "data/OfferTypes.h"

#include "data/AlterTypes.h"
#include "engine/Fields.h"
#include "engine/Saved.h"

static_assert(Int(AlterType::Total) <= mostBlessings, "stores and saves need a seventh word");
const AlterType noBlessing = AlterType::Total;

std::string_view Name(AlterType blessing) { return Name<AlterType>(blessing); }
void Read(Loading& loading, const Value& value, AlterType& blessing) { Read<AlterType>(loading, value, blessing); }
std::string SavedText(AlterType blessing) { return SavedText<AlterType>(blessing); }
bool ReadSaved(std::string_view text, AlterType& blessing) { return ReadSaved<AlterType>(text, blessing); }
