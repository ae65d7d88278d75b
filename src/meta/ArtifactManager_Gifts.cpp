#include <fmt/format.h>

#include "characters/Player.h"
#include "engine/Error.h"
#include "flow/GameManager.h"
#include "framework/Logger.h"
#include "meta/AchieveManager.h"
#include "meta/ArtifactManager.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "ui/UIManager.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

constexpr int goldPerLevel = 10;                  // of a stone that can't rise any more

static int AddNonNegativeWithoutOverflow(std::int64_t current, std::int64_t more) {
    return static_cast<int>(std::clamp<std::int64_t>(std::max<std::int64_t>(current, 0) + more, 0, std::numeric_limits<int>::max()));
}

static void Raise(auto& levels, int index, int by) {
    EightLevels raised = levels;
    int& level = raised.at(static_cast<std::size_t>(index));
    level = AddNonNegativeWithoutOverflow(level, by);
    levels = raised;
}

static bool HasFire() { return services.Game && services.Game->checkPointMap; }

// A medal can't take a gift away.
static void Achieved(const char* what, const std::function<void(AchieveManager&)>& tell) {
    try {
        tell(*services.Achievements);
    } catch (const std::exception& error) {
        Logger::Warning(fmt::format("[Artifact] {} 업적 갱신을 미룹니다: {}", what, error.what()));
    }
}

// ---- New to him ----

void ArtifactManager::ShowAsNew(int index) {
    news.set(static_cast<std::size_t>(index));
    services.Ui->ShowNewPin(UnderPanel::Artifact);
}

void ArtifactManager::Look(int index) {
    news.reset(static_cast<std::size_t>(index));
    if (news.none()) services.Ui->ShowNewPin(UnderPanel::Artifact, false);
}

void ArtifactManager::ForgetNews() {
    news.reset();
    services.Ui->ShowNewPin(UnderPanel::Artifact, false);
}

// ---- Artifacts ----

void ArtifactManager::CountMade() {
    for (int i = 0; i < artifacts; ++i)
        if (Level(i) < 1) return;
    Achieved("유물", [](AchieveManager& medals) { medals.AchieveCountSet(Achieve::MakeArtifactAll, 1); });
}

void ArtifactManager::AddArtifact(int index, int value) {
    if (index >= whole) {
        Raise(Artifact, index, value);
        CountMade();
        return Init();
    }
    if (!IsFound(index)) ShowAsNew(index);
    services.Inventory->AddItem(PieceOf(index), value);
    Init();
}

// A level beyond the last would be gone with the next start.
int ArtifactManager::AddArtifactWithoutPresentationForCoupon(int index, int value) {
    if (index < 0 || index >= whole + artifacts || value < 1) throw OutOfRangeError("index");
    const auto usable = [&](const EightLevels& all) {
        return index < whole ? value : std::clamp(Data().maxArtifactLevel - all.at(static_cast<std::size_t>(index)), 0, value);
    };
    const int raised = usable(Artifact);
    if (index < whole) {
        if (!services.Inventory) throw InvalidOperationError("Coupon artifact reward requires InventoryManager.");
        services.Inventory->AddItemWithoutPresentation(PieceOf(index), value);
        services.Inventory->AddToActiveCheckpointItemCount(PieceOf(index), value);
    }
    if (HasFire()) Raise(CheckPointArtifact, index, usable(CheckPointArtifact));
    Raise(Artifact, index, raised);
    if (index >= whole) CountMade();
    return raised;
}

// ---- Stones ----

// How many levels were too many
int ArtifactManager::RaiseStone(int stone, int levels, Fire fire) {
    auto room = [&](const EightLevels& all) { return std::max(0, HighestStoneLevel() - all.at(static_cast<std::size_t>(stone))); };
    const int raised = std::min(levels, room(Stone));
    Raise(Stone, stone, raised);
    if (fire == Fire::Keeps && HasFire()) Raise(CheckPointStone, stone, std::min(raised, room(CheckPointStone)));
    return std::max(0, levels - raised);
}

static int PayFor(int levels, bool includeActiveCheckpoint) {
    const int gold = AddNonNegativeWithoutOverflow(0, std::int64_t{levels} * goldPerLevel);
    services.Progression->AddGold(gold, includeActiveCheckpoint);
    if (services.Game) services.Game->stageGetGold = AddNonNegativeWithoutOverflow(services.Game->stageGetGold, gold);
    Achieved("스톤 초과 골드", [gold](AchieveManager& medals) { medals.AchieveCountAdd(Achieve::GetGold, gold); });
    return gold;
}

// A medal stays: at his last camp fire he has fewer again, and on a new phone none.
static void CountGrown() {
    const auto grown = static_cast<int>(std::ranges::count_if(ArtifactManager::Stone(), [](int level) { return level >= ArtifactManager::Data().stoneMaxLevel; }));
    Achieved("스톤", [grown](AchieveManager& medals) {
        if (grown > medals.AchieveCount[Achieve::StoneMaxLevelCount]) medals.AchieveCountSet(Achieve::StoneMaxLevelCount, grown);
    });
}

void ArtifactManager::AddStone(int stone, int levels, Fire fire) {
    const bool isFirst = StoneLevel(stone) < 1;
    const int tooMany = RaiseStone(stone, levels, fire);
    if (isFirst && StoneLevel(stone) > 0) ShowAsNew(artifacts + stone);
    Init();
    if (tooMany > 0) {
        services.ObjectPools->PopFromPool(Particles::Coin, services.Game->CurPlayer()->ThisObject().Position());
        PayFor(tooMany, fire == Fire::Keeps);
        services.Sound->PlayOneShotSFX(services.Sound->getGoldSFX);
    }
    CountGrown();
}

int ArtifactManager::AddAllStonesWithoutPresentationForCoupon(int levels) {
    if (levels < 1) throw OutOfRangeError("count");
    std::int64_t tooMany = 0;
    for (int stone = 0; stone < stones; ++stone) tooMany += RaiseStone(stone, levels, Fire::Keeps);
    const int gold = tooMany > 0 ? PayFor(AddNonNegativeWithoutOverflow(0, tooMany), true) : 0;
    CountGrown();
    return gold;
}
