#pragma once

#include <bitset>

#include "data/ArtifactData.h"
#include "engine/Saved.h"
#include "framework/Managers.h"

enum class InventoryItemType : int;
struct Price;

// Eight numbers as one text, "3;10;0;0;2;0;0;0". What can't be read is 0.
struct EightLevels : std::array<int, 8> {};
std::string SavedText(const EightLevels& levels);
bool ReadSaved(std::string_view text, EightLevels& levels);

// What artifacts and stones add to the hero.
struct ArtifactStats {
    int artifactAttack = 0, artifactShield = 0, artifactDefenseRate = 0, stoneAttack = 0, stoneShield = 0;
    float artifactMoveSpeed = 0, stoneMoveSpeed = 0, stoneDefenseRate = 0, stoneVampireRate = 0, stoneBossDamageRate = 0, stoneGoldPlusRate = 0;
    float stoneAttackSpeed = 1;                   // factor
    bool isArtifact1 = false, isArtifact2 = false, isArtifact3 = false, isArtifact4 = false;  // is made: it may ...
    float artifactReflectRate = 0, artifactDarkSlashRate = 0, artifactReviveRate = 0;         // ... do this. percent
};

// The four artifacts and the eight stones, which last over runs. An artifact is made of pieces, which lie in the inventory;
// ten of them and ten minutes at the fortune teller's are one level. Stones only have levels. All are counted from 0.
class ArtifactManager : public Singleton<ArtifactManager>, public ArtifactStats {
public:
    static constexpr int artifacts = 4, stones = 8, none = -1;

    void OnCreated() override;
    void OnFirstFrame() override;
    void Load();                                  // what is stored may be damaged, or come from another device
    void Init();                                  // works out what follows, for the current hero

    static int Pieces(int artifact);
    static int Level(int artifact) { return Artifact().at(static_cast<std::size_t>(whole + artifact)); }  // 0: it isn't made
    static bool IsFound(int artifact) { return Pieces(artifact) > 0 || Level(artifact) > 0; }
    static int StoneLevel(int stone) { return std::min(Stone().at(static_cast<std::size_t>(stone)), HighestStoneLevel()); }
    static int HighestStoneLevel();
    static const ArtifactData& Data() { return RecordOf<ArtifactData>(); }

    // Levels of artifacts stand behind their pieces, which are written for the cloud only.
    static inline Saved<EightLevels> Artifact{"Artifact"}, Stone{"Stone"};

    // ---- What he gets, and hasn't looked at yet (ArtifactManager_Gifts.cpp) ----
    void AddArtifact(int index, int value = 1);   // 0 to 3 are pieces, 4 to 7 whole
    enum class Fire { Forgets, Keeps };           // whether a gift survives a revival at the last camp fire
    void AddStone(int stone, int levels, Fire fire = Fire::Forgets);  // each that is too much is worth 10 gold
    int AddArtifactWithoutPresentationForCoupon(int index, int value);  // how many he could use
    void AddStoneForCoupon(int stone, int levels) { AddStone(stone, levels, Fire::Keeps); }
    int AddAllStonesWithoutPresentationForCoupon(int levels);  // the gold that came of it
    void RefreshAfterCouponReward(bool artifactChanged, bool stoneChanged) { if (artifactChanged || stoneChanged) Init(); }
    static inline std::bitset<artifacts + stones> news;  // artifacts, then stones. He looks at them at home, in another scene
    static bool IsNew(int index) { return news[static_cast<std::size_t>(index)]; }
    void Look(int index);

    // ---- One artifact at a time is being made (ArtifactManager_Making.cpp) ----
    void SelectArtifact(int artifact);            // a second time: none
    static Price MakingPrice(int artifact);
    void MakeArtifactStart();
    std::optional<double> MakingTimeLeft();       // s; nothing as long as nobody knows the true time
    void GetArtifact();                           // it is his, if it is ready; else it can be had at once
    void RewardArtfactAD();
    static inline Saved<int> MakingArtifactIndex{"MakingArtifactIndex", none};                    // 4 to 7
    static inline Saved<int> selectedUpgradeArtifactIndex{"SelectedUpgradeArtifactIndex", none};  // 0 to 3
    static inline Saved<DateTime> MakingArtifactStartTimer{"MakingArtifactStartTimer"}, MakingArtifactEndTimer{"MakingArtifactEndTimer"};

    // ---- Effects (ArtifactManager_Effects.cpp) ----
    void DarkSlash();                             // cuts through all that stands before the hero
    void ArtifactEffect(int index);                // its icon shows that it is at work

    void KeepRun() { CheckPointArtifact = Artifact(), CheckPointStone = Stone(); }
    void RestoreRun();
    Unsaved<EightLevels> CheckPointArtifact, CheckPointStone;

private:
    static constexpr int whole = artifacts;       // where levels begin
    static InventoryItemType PieceOf(int artifact);
    int RaiseStone(int stone, int levels, Fire fire);
    void CountMade();
    void ShowAsNew(int index);
    void ForgetNews();
    void CheckMaking() { MakingTimeLeft(); }
    void Begin(const DateTime& now);
    void Finish();
};
