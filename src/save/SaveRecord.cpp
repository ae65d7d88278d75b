#include "save/SaveRecord.h"

#include "engine/Error.h"
#include "meta/AchieveManager.h"
#include "meta/ArtifactManager.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "save/StoredForms.h"

SaveRecord Snapshot() {
    if (services.Achievements) services.Achievements->SavePlayTime();
    SaveRecord record;
    for (const SaveField& field : SaveFields()) record[field.name] = field.read();
    return record;
}

void Install(const SaveRecord& record, const std::function<void()>& alongside) {
    SaveRecord whole = record;
    const auto played = ReadPlayedTime(whole["PlayTime"], whole["PlayTimeHour"]);
    if (!played) throw FormatError("Cloud play time is invalid.");
    whole["PlayTime"] = std::to_string(played->seconds);
    whole["PlayTimeHour"] = std::to_string(played->hours);
    whole.try_emplace("UsedEventCoupons");  // those of this device may be another player's
    {
        Store::Transaction all;
        for (const SaveField& field : SaveFields())
            if (auto text = whole.find(field.name); text != whole.end()) field.write(text->second);
        alongside();
    }
    // Who still lives would write over it what he remembers.
    if (services.Achievements) services.Achievements->ApplyLoadedPlayTime();
    if (services.Artifacts) services.Artifacts->Load();
    if (services.Inventory) services.Inventory->Load();
    if (services.Progression) services.Progression->InfomationInit();
}
