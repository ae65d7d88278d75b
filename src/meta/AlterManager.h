#pragma once

#include "data/OfferTypes.h"
#include "data/SynergyTypes.h"
#include "engine/Saved.h"
#include "framework/Managers.h"

// A set of blessings that the store keeps, as six words: AlterType1 to AlterType6.
class AlterSet {
public:
    using Words = std::array<int, alterWords>;
    explicit AlterSet(const char* key, const Words& otherwise = {}) : AlterSet(key, otherwise, std::make_index_sequence<alterWords>()) {}
    bool Has(AlterType kind) const;
    void Set(AlterType kind, bool isIn);
    std::vector<AlterType> List() const;      // in the order of their kinds
    void Keep();                              // stores what it begins with, since a later version may begin with others

private:
    template <std::size_t... i>
    AlterSet(const std::string& key, const Words& otherwise, std::index_sequence<i...>)
        : words{Saved<int>((key + static_cast<char>('1' + i)).c_str(), otherwise[i])...} {}
    Saved<int> words[alterWords];
};

// The relics: the blessings that the player has found, for good. All that a run offers is one of them, but none that he
// has banned.
class AlterManager : public Singleton<AlterManager> {
public:
    void OnCreated() override;

    static inline AlterSet owned{"AlterType", {0x6040197, 0x40100000, 0x60804, 0x18000698, 0, 0}};  // a new player has 22
    static inline AlterSet banned{"BanAlterType"};     // also some that he no longer owns
    static inline AlterSet spirits{"SpiritAlterType"};  // once came with a spirit's gift
    static std::vector<AlterType> notOwnAlterList();
    static std::vector<AlterType> banAlterList();
    static std::vector<AlterType> notBanAlterList();

    void GetNewAlter(AlterType kind) { owned.Set(kind, true); }
    void RemoveAlter(AlterType kind) { owned.Set(kind, false); }
    void GetNewSpiritAlter(AlterType kind) { spirits.Set(kind, true); }
    void UseAlterGet();                       // an altar was used, and perhaps he finds one

    // One that may be offered; Total if none is eligible.
    AlterType Draw(const std::function<bool(AlterType)>& isEligible = [](AlterType) { return true; }) const;
    AlterType DrawGift() const;               // for who isn't asked whether he wants it: no vow, and nothing that takes all others
    bool ShuffleAlterCheck(AlterType kind) const;  // may another blessing become this one?

    int BanCount() const;                     // places for bans that come with the book
    static inline Saved<int> BanPlus{"BanPlusCount"};  // more that were bought

    void UnlockSynergy(SynergyType type);     // in the collection, for good
    static inline SavedTable<SynergyType, int> synergyUnlock{"SynergyUnlock_"};  // 1: met before
};
