#include "combat/BuffDebuffManager.h"

#include "flow/GameManager.h"
#include "meta/AlterManager.h"
#include "ui/Banner.h"
#include "ui/BlessingRow.h"
#include "ui/IconEffects.h"
#include "ui/UIManager.h"

// Blessings and synergies, as they are seen when they come and when they act.

static void TellNews(const std::string& heading, Kind kind) {
    if (services.Ui->underCanvasGroup) services.Ui->Get<Banner>().Tell({heading, InfoOf(kind)});
}

void BuffDebuffManager::Announce(SynergyType synergy) {
    ShowAtWork(synergy);
    TellNews("NewSynergy", synergy);
    services.Alter->UnlockSynergy(synergy);
}

void BuffDebuffManager::TellBrought(AlterType by, AlterType blessing) { TellNews("AlterType_" + std::string(Name(by)), blessing); }

void BuffDebuffManager::ShowAtWork(Kind kind, const std::vector<int>& slots) {
    if (services.Ui->hud && !services.Game->stageEnd) services.Ui->Get<IconEffects>().ShowAtWork(kind, slots);
}
