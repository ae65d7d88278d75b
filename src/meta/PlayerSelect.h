#pragma once

#include "composition/Managers.h"
#include "data/PlayerGachaData.h"
#include "engine/Routine.h"

// What a hero has got in the roster, for the page that tells of it: it is his already.
struct HeroGain {
    PlayerType hero;
    enum Kind { NewHero, Pieces, Skin, PlusLevel } kind;
    int level = 0, pieces = 0;  // those he had before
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
    bool MaySpend() const;                     // not before the first guide comes to it: nothing that costs something goes then

    // ---- Who is looked at. He need be neither open nor chosen ----
    PlayerType tempSelectPlayerType = PlayerType::SwordMan;
    int tempSelectPlayerSkin = 0;              // by its place among his skins
    PetType tempSelectPetType = PetType::Total;  // none
    void OpenPanel();                          // the roster, beginning with hero, skin and pet who are chosen
    void SelectPlayer(PlayerType hero);        // looks at him
    void SelectPlayer();                       // chooses him, in the skin that is looked at, if it is his

    // ---- Summons (PlayerSelect_Summon.cpp) ----
    static std::vector<PlayerType> gachaNormalPlayerList();  // who can still be summoned
    static std::vector<PlayerType> gachaSpecialPlayerList();
    static float gachaSpecialRate();           // %, that one of the special ones comes

    // What came of a summon is still being shown, of a hero or a pet: no other one begins. The page that shows it hands over
    // the routine: roster.showing = Start(ShowSummon(...)).
    bool isGacha() const { return showing.IsRunning(); }
    RoutineHandle showing;

    // ---- Pieces and levels (PlayerSelect_Pieces.cpp) ----
    static bool AddPieces(PlayerType hero, int count);  // also raises his level; true: to the last one
    static int expBuyLevelPrice(PlayerType hero);       // gold for all that is missing to the next level; 0 at the last one

    // After a purchase: the hero who plays is what he has become, and a page tells of it.
    void Show(const HeroGain& gain);
};
