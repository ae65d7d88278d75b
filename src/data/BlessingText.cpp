#include "data/BlessingText.h"

#include "data/StringManager.h"

static std::string Translated(const std::string& key) { return services.Strings->GetString(key); }

std::string BlessingName(AlterType blessing, SpiritBuffType spirit) {
    return Translated("AlterType_" + std::string(Name(blessing))) + (spirit == SpiritBuffType::Empty ? "" : "++");
}

std::string BlessingInfo(AlterType blessing, SpiritBuffType spirit) {
    const std::string info = Translated("AlterType_" + std::string(Name(blessing)) + "_Info");
    if (spirit == SpiritBuffType::Empty) return info;
    std::string gift;
    switch (spirit) {
    case SpiritBuffType::Attack: gift = Translated("Attack") + " +15"; break;
    case SpiritBuffType::Hp: gift = Translated("HealthPoint") + " +3"; break;
    case SpiritBuffType::Shield: gift = Translated("Shield") + " +5"; break;
    default: break;
    }
    return info + "\n\n" + Translated("AlterSpiritBuffInfo") + "\n" + gift;
}
