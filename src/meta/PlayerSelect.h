#pragma once

#include "data/PlayerGachaData.h"
#include "engine/DateTime.h"
#include "engine/Routine.h"
#include "framework/Managers.h"
#include "meta/Buy.h"

ENUM(SummonType, Gold, AD);  // paid for, or the free one of the offer

// What a hero has got in the roster, for the page that tells of it: it is his already.
struct HeroGain {
    PlayerType hero = PlayerType::Total;
    enum Kind { NewHero, Pieces, Skin, PlusLevel } kind = Pieces;
    int level = 0, pieces = 0;  // those he had before
    bool wasDrawn = false;      // by a summon
};

struct PetGain {
    PetType pet = PetType::Total;
    bool isNew = true;          // else it left a spirit core
    bool wasDrawn = false;
};

// The camp's roster. It decides who may be chosen, summoned and improved, and what that costs. It has no page of its own:
// those ask it, and draw the profile each time anew (RosterPanel::Refresh), so nobody tells them what has changed, and one
// that closes ends nothing. What is paid for is given in the same moment, by Buy, and shown afterwards:
//
//     if (MaySpend() && Buy({.gold = price}, [&] { AddPieces(hero, 8); })) Show({hero, HeroGain::Pieces, level, pieces});
//
// Each subject has a source file of its own.
class PlayerSelect : public Singleton<PlayerSelect> {
public:
    static const PlayerGachaData& gachaData() { return RecordOf<PlayerGachaData>(); }
    bool movable() const;                      // somebody can be chosen; not while the first guide still tells of them
    bool MaySpend() const;                     // not before the first guide comes to it: nothing that costs something goes then

    // ---- Who is looked at. He need be neither open nor chosen ----
    PlayerType tempSelectPlayerType = PlayerType::SwordMan;
    int tempSelectPlayerSkin = 0;              // by its place among his skins
    PetType tempSelectPetType = PetType::Total;  // none
    void OpenPanel();                          // the roster, beginning with hero, skin and pet who are chosen
    void SelectPlayer(PlayerType hero);        // looks at him
    void SelectPlayer();                       // chooses him, in the skin that is looked at, if it is his
    void SelectPet(PetType pet) { tempSelectPetType = pet; }
    void SelectPet();

    // ---- Winning heroes (PlayerSelect_Summon.cpp) ----
    static std::vector<PlayerType> gachaNormalPlayerList();  // who can still be summoned
    static std::vector<PlayerType> gachaSpecialPlayerList();
    static float gachaSpecialRate();           // %, that one of the special ones comes
    static bool MayBringNewHero();             // one of them isn't here yet
    static PlayerType Draw(SummonType type);   // by these chances
    void PlayerGachaGold();
    void PlayerGachaAD();                      // asks for the free one
    void RewardPlayerGachaAD();                // is granted it
    static std::optional<Price> PlayerPrice(PlayerType hero);  // none: he comes only by a summon
    void PlayerPurchase();                     // the one who is looked at
    static bool PromisesNewHero();             // the next one for gold does
    bool IsSummonFree() const;                 // the offer is ready, and no new hero is promised for gold

    // What was won is still being shown, a hero or a pet: no summon begins. The page that shows it hands over its routine:
    // roster.showing = Start(Tell(gain)).
    bool isGacha() const { return showing.IsRunning(); }
    RoutineHandle showing;

    // ---- Pieces and levels (PlayerSelect_Pieces.cpp) ----
    static bool AddPieces(PlayerType hero, int count);  // also raises his level; true: to the last one
    static bool TakesPieces(PlayerType hero);           // he is open, and they raise him to his next level
    static int MissingPieces(PlayerType hero);          // to his next level; 0 at the last one
    static Price expBuyLevelPrice(PlayerType hero);     // of all of them
    static std::string GiftOf(PlayerType hero, int level);  // what it brings, also beyond the last one: the text's id
    static constexpr int piecesForGold = 8, piecesOfOffer = 4;
    void PlayerPurchaseExp();                  // some, for gold
    void PlayerPurchaseExpLevel();             // all that are missing
    void PlayerPurchaseExpAD();                // asks for the free ones
    void PlayerPurchaseExpReward();            // is granted them

    // ---- Levels beyond the last (PlayerSelect_Plus.cpp) ----
    static const Price* PlusLevelPrice(PlayerType hero);  // of the step that is due: those from 0, 2 and 4 cost materials. Null: none is
    static bool IsPlusLevelDue(PlayerType hero) { return PlusLevelPrice(hero) != nullptr; }
    void PlusLevelUp();
    void PlusLevelCheat();                     // for developers: he has all levels until the game ends

    // ---- Talents, which such levels open (PlayerSelect_Passives.cpp). Choosing one again gives it up ----
    void SelectPassiveAlterA(int index);       // among those that he is offered
    void SelectPassiveAlterB(int index);
    void SelectUltimate(int index);            // 1 or 2

    // ---- Skins (PlayerSelect_Skins.cpp) ----
    static std::optional<Price> SkinPrice(PlayerType hero, int skin);  // in tokens, of the season's event if it sells him. None: not for sale
    static std::string SubtitleOf(PlayerType hero, int skin);          // the text's id
    void SkinSelect(int skin);                 // looks at it
    void PurchaseSkin();                       // the one that is looked at, and puts it on
    void WearSkin();                           // one that is his

    // ---- Pets (PlayerSelect_Pets.cpp) ----
    static int GradeOf(PetType pet);           // from 1, the common ones, to 4
    static PetType DrawPet();                  // by the chances of the grades
    static Price PetPrice(PetType pet);
    void PetGachaSkinToken();                  // summons one
    void PetPurchase();                        // the one that is looked at
    void OpenPetTutorial();                    // the first pet is given here, once its box was found

    // After a purchase: the hero who plays is what he has become, and a page tells of it.
    void Show(const HeroGain& gain);
    void Show(const PetGain& gain);

    OPERATIONS(PlayerGachaGold, PlayerGachaAD, PlayerPurchase, PlayerPurchaseExp, PlayerPurchaseExpLevel, PlayerPurchaseExpAD,
               PlusLevelUp, PurchaseSkin, WearSkin, PetGachaSkinToken, PetPurchase);

private:
    HeroGain Summon(SummonType type);
    void Report(SummonType type, const HeroGain& gain) const;
    bool MayGrow() const;
    HeroGain GivePieces(int count);
};
