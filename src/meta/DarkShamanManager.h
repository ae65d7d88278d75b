#pragma once

#include "data/OfferTypes.h"
#include "dungeon/PerRoom.h"
#include "engine/Saved.h"
#include "framework/Managers.h"

// How often the player liked each blessing, less how often he didn't: "Move_0;Attack_2;..."
struct Likes : std::array<int, mostBlessings> {};
std::string SavedText(const Likes& likes);
bool ReadSaved(std::string_view text, Likes& likes);

// What has become of her in a room: she talks, takes a present and sells a card, each of them once.
struct ShamanVisit {
    std::vector<DarkShamanCardType> selectedCardList;
    bool hasTalked = false, hasPresent = false, hasBought = false;
    AlterType likeDislikeAlter = noBlessing;             // does he like it? She waits for the answer

    // So does a card that was paid. He chooses what goes, and with a card of fate then also what comes.
    DarkShamanCardType owed = DarkShamanCardType::Total;
    std::vector<AlterType> changeAlterList, given, fateAlterList;
    const std::vector<AlterType>& Choices() const { return given.empty() ? changeAlterList : fateAlterList; }
};

// The dark shaman takes blessings from the hero, or makes others of them, for gold.
class DarkShamanManager : public Singleton<DarkShamanManager> {
public:
    const ShamanVisit& Visit() { return Here(); }        // in the hero's room
    void DarkShamanOpen();
    OPERATIONS(DarkShamanOpen);

    // After a talk and a present she asks whether he likes a blessing. The better she knows him, the more often it is one
    // that he has liked before.
    void DarkShamanAlterLikeOpen();
    void DarkShamanPresentOpen();
    void AlterLike();
    void AlterDislike();
    int GetLikeability() const;                          // percent
    int PresentPrice() const;
    static inline Saved<int> Likeability{"Likeability"};
    static inline Saved<Likes> likeAlterList{"LikeAlterList"};

    // ---- Cards ----
    struct Change { int place; AlterType off, on; };     // among the held ones; Total: nothing came for it
    using Changes = std::vector<Change>;
    static constexpr int cards = 3, choices = 3, leastBlessings = 3;
    bool ShowsCards() const;                             // to who holds enough blessings
    int PriceOf(DarkShamanCardType card) const;
    bool CanServe(DarkShamanCardType card) const;        // is there enough that could go, and come?
    Changes SelectDarkShamanBigCard(int card);           // buys it
    int ToChoose();                                      // so many of the visit's choices
    Changes SelectChangeAlterList(const std::vector<AlterType>& picked);
    Changes SelectFateAlterList(const std::vector<AlterType>& picked);

    void KeepRun() { atFire = visits; }
    void RestoreRun() { visits = atFire; }

private:
    ShamanVisit& Here();
    Changes Settle(const std::vector<int>& places, std::vector<AlterType> fresh);  // none: they are drawn, if the card gives any
    PerRoom<ShamanVisit> visits, atFire;
};
