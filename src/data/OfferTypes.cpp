#include "data/OfferTypes.h"

#include "data/AlterTypes.h"
#include "engine/Fields.h"

const AlterType noBlessing = AlterType::Total;

void Read(Loading& loading, const Value& value, AlterType& blessing) { Read<AlterType>(loading, value, blessing); }
