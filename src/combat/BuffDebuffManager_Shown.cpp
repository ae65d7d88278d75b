#include "combat/BuffDebuffManager.h"

#include "data/AlterTypes.h"
#include "flow/GameManager.h"
#include "meta/AlterManager.h"
#include "ui/Banner.h"
#include "ui/BlessingRow.h"
#include "ui/IconEffects.h"
#include "ui/UIManager.h"

// Blessings and synergies, as they are seen when they come and when they act.

static void TellNews(const Banner::News& news) {
    if (services.Ui->underCanvasGroup) services.Ui->Get<Banner>().Tell(news);
}

void BuffDebuffManager::Announce(SynergyType synergy) {
    ShowAtWork(synergy);
    TellNews({"NewSynergy", InfoOf(synergy)});
    services.Alter->UnlockSynergy(synergy);
}

// Who hurries on has another one by then: what the rainbow question mark brings, it takes away in the next room.
void BuffDebuffManager::TellBrought(AlterType by, AlterType blessing) {
    auto isHeld = [this, blessing, isRainbow = by == AlterType::RainbowQuestionmark] {
        return std::ranges::any_of(run.slots, [&](const auto& slot) { return slot.kind == blessing && slot.isRainbow == isRainbow; });
    };
    TellNews({.key = "AlterType_" + std::string(Name(by)), .what = InfoOf(blessing), .isStillSo = isHeld});
}

void BuffDebuffManager::ShowAtWork(Kind kind, const std::vector<int>& slots) {
    if (services.Ui->hud && !services.Game->stageEnd) services.Ui->Get<IconEffects>().ShowAtWork(kind, slots);
}
