#include <fmt/format.h>

#include "characters/Player.h"
#include "data/PlayerProgressData.h"
#include "flow/GameManager.h"
#include "framework/Logger.h"
#include "meta/Infomation.h"
#include "meta/PlayerSelect.h"

static void Toggle(Saved<int>& chosen, int value, int none) { chosen = chosen == value ? none : value; }

static void SelectPassive(PlayerType hero, int index, const std::vector<AlterType>& offered, Saved<int>& chosen, const char* letter) {
    if (offered.empty()) return;               // no blessing stays with him
    if (index < 0 || index >= static_cast<int>(offered.size()))
        return Logger::Warning(fmt::format("Invalid Passive Alter {} index {} for {}", letter, index, Name(hero)));
    Toggle(chosen, index, -1);
}

void PlayerSelect::SelectPassiveAlterA(int index) {
    const PlayerType hero = tempSelectPlayerType;
    SelectPassive(hero, index, services.Progression->ProgressData(hero).passiveAlterA, Infomation::playerPassiveAlterA[hero], "A");
}

void PlayerSelect::SelectPassiveAlterB(int index) {
    const PlayerType hero = tempSelectPlayerType;
    SelectPassive(hero, index, services.Progression->ProgressData(hero).passiveAlterB, Infomation::playerPassiveAlterB[hero], "B");
}

void PlayerSelect::SelectUltimate(int index) {
    if (index != 1 && index != 2) return;
    Toggle(Infomation::playerUltimateSkill[tempSelectPlayerType], index, 0);
    if (tempSelectPlayerType == services.Game->selectedPlayerType) services.Game->CurPlayer()->Init();
}
