#include "meta/ArtifactManager.h"

#include "characters/Player.h"
#include "data/ItemTypes.h"
#include "flow/DungeonMasterManager.h"
#include "flow/GameManager.h"
#include "framework/MyMath.h"
#include "meta/ArtifactKinds.h"
#include "meta/InventoryManager.h"
#include "platform/Manager.h"

COMPONENT(ArtifactManager);

// ---- What is stored ----

std::string SavedText(const EightLevels& levels) { return SavedText(std::vector(levels.begin(), levels.end())); }

bool ReadSaved(std::string_view text, EightLevels& levels) {
    for (int& level : levels) {
        const std::size_t end = std::min(text.find(';'), text.size());
        if (!ReadSaved(text.substr(0, end), level)) level = 0;
        level = std::max(level, 0);
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return true;
}

void ArtifactManager::OnCreated() {
    Singleton::OnCreated();
    Load();
    Init();
}

void ArtifactManager::OnFirstFrame() {
    services.Inventory->ArtifactChange.Add(this, &ArtifactManager::Init);
    services.ServerTime->TrustedServerTimeReady.Add(this, &ArtifactManager::CheckMaking);
    Init();
    CheckMaking();
}

void ArtifactManager::Load() {
    EightLevels levels = Artifact;
    for (std::size_t i = whole; i < levels.size(); ++i) levels[i] = std::min(levels[i], Data().maxArtifactLevel);
    if (levels != Artifact()) Artifact = levels;
    auto bound = [](Saved<int>& choice, int first) { if (choice < first || choice >= first + artifacts) choice.Forget(); };
    bound(MakingArtifactIndex, whole);
    bound(selectedUpgradeArtifactIndex, 0);
    KeepRun();
}

void ArtifactManager::RestoreRun() {
    Artifact = CheckPointArtifact;
    Stone = CheckPointStone;
    ForgetNews();
    Init();
}

// ---- What follows ----

InventoryItemType ArtifactManager::PieceOf(int artifact) { return InventoryItemType{Int(InventoryItemType::Artifact0) + artifact}; }
int ArtifactManager::Pieces(int artifact) { return services.Inventory ? services.Inventory->GetItemCount(PieceOf(artifact)) : 0; }
int ArtifactManager::HighestStoneLevel() { return Data().stoneMaxLevel + (services.DungeonMaster ? services.DungeonMaster->StoneMax() : 0); }

void ArtifactManager::Init() {
    static_cast<ArtifactStats&>(*this) = {};
    EightLevels pieces = Artifact;
    std::array<ArtifactGift, artifacts> gifts;
    for (int i = 0; i < artifacts; ++i) {
        const auto at = static_cast<std::size_t>(i);
        pieces[at] = Pieces(i);
        if (IsFound(i)) gifts[at] = artifactKinds[at].giftAt(Data(), Level(i));
    }
    if (pieces != Artifact()) Artifact = pieces;
    artifactAttack = static_cast<int>(gifts[0].adds);
    artifactShield = static_cast<int>(gifts[1].adds);
    artifactMoveSpeed = gifts[2].adds;
    artifactDefenseRate = static_cast<int>(gifts[3].adds);
    isArtifact1 = Level(0) > 0, isArtifact2 = Level(1) > 0, isArtifact3 = Level(2) > 0, isArtifact4 = Level(3) > 0;
    artifactReflectRate = gifts[1].chance, artifactDarkSlashRate = gifts[2].chance, artifactReviveRate = gifts[3].chance;

    const Ref<Player> hero = services.Game ? services.Game->CurPlayer() : nullptr;
    const float bonus = hero ? hero->StoneBonus() : 1;
    for (int i = 0; i < stones; ++i) {
        const StoneKind& kind = stoneKinds[static_cast<std::size_t>(i)];
        const float worth = Data().*kind.perLevel * static_cast<float>(StoneLevel(i)) * bonus;
        if (auto* points = std::get_if<int ArtifactStats::*>(&kind.field)) this->**points = MyMath::FloorToInt(worth);
        else if (float& rate = this->*std::get<float ArtifactStats::*>(kind.field); worth > 0) rate = MyMath::Round((rate + worth) * 1000) / 1000;
    }
    if (hero) hero->AnimaitonSpeedInit();
}
