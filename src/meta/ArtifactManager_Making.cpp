#include "meta/ArtifactManager.h"
#include "meta/Buy.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "meta/RewardOfferGrants.h"
#include "platform/Manager.h"
#include "ui/MakingPanel.h"
#include "ui/UIManager.h"

// One artifact is made at a time, by the trusted clock alone, whose UTC is also what is stored.

static double MakingTime() { return 60.0 * ArtifactManager::Data().makingArtifactTime; }  // s

Price ArtifactManager::MakingPrice(int artifact) { return {.gold = Data().makeArtifactPrice, .items = {{PieceOf(artifact), Data().maxPieceCount}}}; }

void ArtifactManager::SelectArtifact(int artifact) {
    if (MakingArtifactIndex == none) selectedUpgradeArtifactIndex = artifact == selectedUpgradeArtifactIndex ? none : artifact;
}

void ArtifactManager::Begin(const DateTime& now) {
    MakingArtifactStartTimer = now;
    MakingArtifactEndTimer = now + MakingTime();
}

void ArtifactManager::MakeArtifactStart() {
    DateTime now;
    const int chosen = selectedUpgradeArtifactIndex;
    if (!services.ServerTime->TryGetTrustedUtcTime(now)) return services.ServerTime->RequestTrustedServerTime();
    if (MakingArtifactIndex != none || chosen == none || Level(chosen) >= Data().maxArtifactLevel) return;
    Buy(MakingPrice(chosen), [&] {
        MakingArtifactIndex = whole + chosen;
        Begin(now);
    });
}

// Times that can't be are damaged: it begins anew, and what was paid for it stays paid.
std::optional<double> ArtifactManager::MakingTimeLeft() {
    constexpr double tolerance = 0.6, ahead = 60;  // s; the trusted time is asked for again now and then, to the second
    DateTime now;
    if (MakingArtifactIndex == none || !services.ServerTime->TryGetTrustedUtcTime(now)) return std::nullopt;
    const DateTime start = MakingArtifactStartTimer->ToUtc(), end = MakingArtifactEndTimer->ToUtc();
    if (std::abs(end - start - MakingTime()) <= tolerance && start - now <= ahead) return std::max(0.0, end - now);
    const Store::Transaction repair;
    Begin(now);
    return MakingTime();
}

void ArtifactManager::GetArtifact() {
    const auto left = MakingTimeLeft();
    if (!left) return services.ServerTime->RequestTrustedServerTime();
    if (*left > 0 && Level(MakingArtifactIndex - whole) < Data().maxArtifactLevel) return RewardOfferGrants::ArtifactReward();
    Finish();
}

void ArtifactManager::RewardArtfactAD() { if (MakingTimeLeft()) Finish(); }

// Who has brought it to its highest level meanwhile gets back what he paid.
void ArtifactManager::Finish() {
    const int made = MakingArtifactIndex - whole;
    const bool isTooLate = Level(made) >= Data().maxArtifactLevel;
    Buy({}, [&] {
        MakingArtifactIndex = none;
        selectedUpgradeArtifactIndex = none;
        if (!isTooLate) return AddArtifact(whole + made);
        const Price paid = MakingPrice(made);
        services.Progression->AddGold(paid.gold, false);
        for (auto [item, count] : paid.items) services.Inventory->AddItem(item, count);
    });
    if (!isTooLate && Level(made) == 1) news.set(static_cast<std::size_t>(made));
    services.Ui->Get<MakingPanel>().ShowMade(made, isTooLate);
}
