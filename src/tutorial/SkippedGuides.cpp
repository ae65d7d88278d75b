#include "engine/Engine.h"
#include "engine/Store.h"

// STAND-IN: the first-time guides. Until they exist, a new player starts as if he had skipped them.
constexpr bool areGuidesSkipped = true;

static void SkipGuides() {
    if (!areGuidesSkipped || Store::Has("Tutorial")) return;
    const std::pair<const char*, int> values[] = {{"Tutorial", 4}, {"TutorialClear", 1}, {"TutorialDie", 2}, {"TutorialBattle", 1}, {"SelectedStage", 1},
                                                  {"TutorialSkip", 1}, {"NPCEscape_DungeonMaster", 1}, {"DungeonMasterDialogIndex", -1},
                                                  {"PlayerUnlock_Archer", 1}, {"PlayerUnlock_SwordMan", 1}, {"PlayerUnlock_Magician", 1}, {"PlayerUnlock_Theif", 1}};
    for (auto& [key, value] : values) Store::SetInt(key, value);
    Store::SetText("Inventory", "SilverKey_3;Hourglass_3");
}

static const AtStart skip(AtStart::BeforeFirstScene, &SkipGuides);
