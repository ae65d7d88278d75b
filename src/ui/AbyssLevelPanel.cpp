#include "ui/AbyssLevelPanel.h"

#include <fmt/format.h>

#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "dungeon/MapSpecial.h"
#include "flow/AbyssManager.h"
#include "framework/MyMath.h"
#include "ui/AbyssRunPanel.h"
#include "ui/UIManager.h"
#include "world/SoundManager.h"

COMPONENT(AbyssLevelPanel);

static std::string Told(const char* key, int value) { return services.Strings->GetString(key, value); }

static std::string AbyssLevelText(int level) {
    const AbyssManager& abyss = *services.Abyss;
    auto percent = [](float rate) { return MyMath::RoundToInt(rate * 100); };
    auto steps = [&](float rate, int step, float most) { return percent(std::min(rate * static_cast<float>(level / step), most)); };
    std::string text;
    if (level >= abyss.abyssLevelEnemyMoveSpeedRateStep)
        text += Told("AbyssLevel_Info_MoveSpeed", steps(abyss.AbyssLevelEnemyMoveSpeedRate, abyss.abyssLevelEnemyMoveSpeedRateStep, abyss.AbyssLevelEnemyMoveSpeedMaxRate)) + "\n";
    if (level >= abyss.abyssLevelEnemyAttackSpeedRateStep)
        text += Told("AbyssLevel_Info_AttackSpeed", steps(abyss.AbyssLevelEnemyAttackSpeedRate, abyss.abyssLevelEnemyAttackSpeedRateStep, abyss.AbyssLevelEnemyAttackSpeedMaxRate)) + "\n";
    if (level >= abyss.abyssLevelEnemyAttackDamageStep)
        text += Told("AbyssLevel_Info_AttackDamage", level / abyss.abyssLevelEnemyAttackDamageStep * abyss.AbyssLevelEnemyAttackDamage) + "\n";
    return text + Told("AbyssLevel_Info_HP", percent(abyss.AbyssLevelEnemyHPRate * static_cast<float>(level))) + "\n" +
           Told("AbyssLevel_Info_PurificationEXP", percent(abyss.AbyssLevelEnemyExperienceRate * static_cast<float>(level)));
}

void AbyssLevelPanel::OnEnabled() {
    picker->Begin(AbyssManager::AbyssLevel, 0, AbyssManager::AbyssLevelLimit());
    ServicePanel::OnEnabled();
}

void AbyssLevelPanel::Refresh() {
    info->Set(AbyssLevelText(picker->Level()));
    limit->Set(Told("AbyssLevelMaxLevelText", AbyssManager::AbyssLevelLimit()));
}

// A run that waits to go on keeps its level.
void AbyssLevelPanel::Confirm() {
    if (IsShown(busy)) return;
    const bool isOther = picker->Level() != AbyssManager::AbyssLevel;
    if (isOther && GridManager::AbyssMiddleSaveSelectedStage.IsStored()) AbyssRunPanel::AskToDelete("AbyssRunLevel", [this] { Apply(); });
    else Apply();
}

void AbyssLevelPanel::Apply() {
    AbyssManager::AbyssLevel = picker->Level();
    services.Ui->StageNameSet();
    if (const auto start = services.Grid->curMap.As<MapAbyssStart>()) start->ShowLevel();
    Celebrate(AbyssManager::IsHardcore() ? services.Sound->hardcoreOnSFX : services.Sound->blessLevelUpSFX);
}
