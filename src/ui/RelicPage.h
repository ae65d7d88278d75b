#pragma once

#include "ui/BookPanel.h"

enum class AlterType : int;

// The relic book: which blessings the altars can offer him, which of them he has banned, and the synergies that he has met.
class RelicPage : public BookPage {
public:
    void OnCreated() override;
    void OnEnabled() override;
    void Refresh() override;

    void Ban();                                // the chosen one, or allows it again
    void Place(int place);                     // shows the relic that is banned there, or buys the next place
    void NewRelic();
    OPERATIONS(Ban, Place, NewRelic);
    void LeafTo(AlterType relic);

    FIELD(Ref<ScrollView>, list);
    FIELD(Ref<Object>, places);
    FIELD(Ref<Object>, relics);
    FIELD(Ref<Object>, synergies);
    FIELD(Ref<Text>, banCount);
    FIELD(Ref<Text>, alterCount);
    FIELD(Ref<Text>, synergyCount);
    FIELD(Ref<Button>, ban);
    FIELD(Ref<Object>, newRelic);

private:
    bool IsFound(int slot) const override;
    Entry About(int slot) const override;
    void ShowPlaces() const;
    AlterType Chosen() const;
    std::vector<Ref<Object>> bans;             // on each relic
};

// Where a new one comes from
class NewRelicPanel : public Popup {
public:
    void Refresh() override;
    void Tell(AlterType found);                // it is his already
    void GetNewAlterGold();
    void GetNewAlterAD();
    OPERATIONS(GetNewAlterGold, GetNewAlterAD);
    FIELD(Ref<Button>, buy);

private:
    bool IsStill() const;
};
