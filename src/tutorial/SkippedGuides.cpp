#include "engine/Device.h"
#include "engine/Engine.h"
#include "engine/Store.h"
#include "flow/GameManager.h"
#include "tutorial/Guides.h"

// A game without guides begins in the camp. Whoever is new gets what skipping them gives, and whatever was saved stays.
static void SkipGuides() {
    if (Guides::areOn) return;
    if (!Store::Has("Tutorial") && !Store::Has("Inventory")) Store::SetText("Inventory", "SilverKey_3;Hourglass_3");
    const std::pair<const char*, int> guides[] = {{"Tutorial", 5}, {"TutorialClear", 1}, {"TutorialDie", 2}, {"TutorialBattle", 1}, {"TutorialStone", 1}, {"TutorialSkip", 1}};
    const std::pair<const char*, int> firstValues[] = {{"SelectedStage", 1}, {"NPCEscape_DungeonMaster", 1}, {"DungeonMasterDialogIndex", -1},
                                                       {"PlayerUnlock_Archer", 1}, {"PlayerUnlock_SwordMan", 1}, {"PlayerUnlock_Magician", 1}, {"PlayerUnlock_Theif", 1}};
    for (auto& [key, seen] : guides)
        if (Store::GetInt(key) < seen) Store::SetInt(key, seen);
    for (auto& [key, value] : firstValues)
        if (!Store::Has(key)) Store::SetInt(key, value);
    if (!Store::Has("NoticeDate"))  // advice from the second day on, and none for a program
        Store::SetText("NoticeDate", SavedText(BusinessDay(Device::IsAttended() ? DateTime::UtcNow().Date() : DateTime::Latest())));
}

static const AtStart skip(AtStart::BeforeFirstScene, &SkipGuides);
