#pragma once

#include "data/ArcadeTypes.h"
#include "ui/Panel.h"

class PriceTag;

// The machine in the camp: its modes, and what they have won for the camp.
class ArcadePanel : public Popup {
public:
    void OnCreated() override;
    void OnEnabled() override;
    void Refresh() override;
    void Play();
    void OpenLooks();
    void ReturnFromLooks();                // with the mode that he had chosen
    void OpenLeaderboard();
    OPERATIONS(Play, OpenLooks, OpenLeaderboard);

    FIELD(Ref<Object>, modes);             // copies of its first card, one for each
    FIELD(Ref<Object>, chosen);            // what is told of one
    FIELD(Ref<Text>, charge);              // when the next coin comes
    FIELD(Ref<Text>, lock);                // why he can't play, in place of the answer
    FIELD(Ref<Object>, play);
    FIELD(Ref<Object>, ranking);           // for who is signed in

private:
    void Select(ArcadeMode mode);

    ArcadeMode selected = ArcadeMode::EnemyWave;
};

// Two ways to get a coin, for who has none.
class ArcadeCoinPanel : public Popup {
public:
    void Refresh() override;
    void EnterArcadeWithSkinToken();
    void GetArcadeCoinWithAD();
    OPERATIONS(EnterArcadeWithSkinToken, GetArcadeCoinWithAD);

    FIELD(Ref<Text>, charge);
    FIELD(Ref<Text>, offers);              // left today
    FIELD(Ref<PriceTag>, price);           // of one for skin tokens

private:
    void Refuse();
};

// The looks that he has won. He sees in the camp what he touches here.
class CampLookPanel : public Popup {
public:
    void OnEnabled() override;
    void Refresh() override;
    void SelectArcadeTile(int skin) { Select(0, skin); }
    void SelectArcadeTorch(int skin) { Select(1, skin); }
    void SelectArcadeCampfire(int skin) { Select(2, skin); }
    void Back() override;
    OPERATIONS(SelectArcadeTile, SelectArcadeTorch, SelectArcadeCampfire, Back);

    FIELD(std::vector<Ref<Object>>, looks);  // a row of cards for each CampLook
    FIELD(Ref<Text>, hint);                  // what wins the one that he has touched

private:
    void Select(std::size_t look, int skin);
};
