#pragma once

#include "engine/Saved.h"
#include "meta/PlayerSelect.h"
#include "ui/RoulettePage.h"

// The heroes by the camp fire: one of them large, all of them below, and what could be bought for him. It shows what the
// roster's manager and the profile say, all of it each time.
class RosterPanel : public RoulettePage {
public:
    void OnCreated() override;
    void OnDisabled() override;
    void Refresh() override;
    void Back() override;
    Routine Tell(HeroGain gain);               // what he has won

    void Look(PlayerType hero);
    void Choose();
    void Summon();
    void OpenNPCShopGoldPopup();
    void About();                              // all that is to be known of him
    void OpenPets();
    void ShowAbyssLevel(bool isShown);         // of each hero
    void OpenCostumes();
    void OpenTalents();
    void PlusLevelUpOpen();
    OPERATIONS(Look, Choose, Summon, OpenNPCShopGoldPopup, About, OpenPets, OpenCostumes, OpenTalents, PlusLevelUpOpen, ShowAbyssLevel);
    static inline Saved<bool> showsAbyssLevel{"ShowAbyssLevel"};

    FIELD(Ref<Image>, above);
    FIELD(Ref<Text>, title);
    FIELD(Ref<Object>, shop);                  // where there is more gold
    FIELD(std::vector<Ref<Image>>, stars);
    FIELD(Ref<Object>, growth);                // to his next level
    FIELD(Ref<Image>, growthIcon);
    FIELD(Ref<Slider>, pieces);
    FIELD(Ref<Text>, piecesText);
    FIELD(Ref<Text>, passive);
    FIELD(std::vector<Ref<Object>>, heroes);   // by PlayerType
    FIELD(Ref<Toggle>, abyssLevel);
    FIELD(Ref<Image>, petIcon);                // who goes along
    FIELD(Ref<Object>, petsLock);              // until the first one is free

    FIELD(Ref<Button>, freePieces);            // what he costs: one whom the player has,
    FIELD(Ref<Button>, buyPieces);
    FIELD(Ref<Button>, buyLevel);
    FIELD(Ref<Button>, buyHero);               // and one whom he hasn't
    FIELD(Ref<Text>, how);                     // he is won, or grows, without gold
    FIELD(Ref<Object>, plusLevelUp);           // and one at his last level
    FIELD(Ref<Object>, talents);
    FIELD(Ref<Button>, summonButton);
    FIELD(Ref<Text>, summonWait);              // until the next free one, else what it brings
    FIELD(Ref<Button>, chooseButton);

private:
    struct Slot { Ref<Image> frame, head, mark; Ref<Object> lock, ready; Ref<Text> abyssLevel; };
    void ShowSlot(const Slot& slot, PlayerType hero) const;
    void ShowHero(PlayerType hero) const;
    void ShowPrices(PlayerType hero) const;
    void ShowSummon() const;
    void PointAt(int hero) override;
    int SlotCount() const override { return static_cast<int>(slots.size()); }
    std::vector<Slot> slots;                   // by PlayerType
};
