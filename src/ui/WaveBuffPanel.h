#pragma once

#include "ui/Panel.h"

// Three buffs, of which the player takes one. He can put the cards aside to look at the room, and get three others once.
class WaveBuffPanel : public Popup {
public:
    FIELD(std::vector<Ref<Object>>, cards);
    FIELD(Ref<Object>, others);
    FIELD(Ref<Button>, taken);                       // leads to the buffs that he has

    void OnEnabled() override;
    void Refresh() override;
    void Take(int card);
    void Others();
    void OpenTaken();
    void Back() override;                            // to the room, until the player wants them again
    OPERATIONS(Take, Others, OpenTaken, Back);
    bool isAside = false;

private:
    Routine Deal();
    bool isDealt = false;                            // all cards have arrived: they can be taken
};

// Those that he has taken, in their order.
class WaveBuffList : public Popup {
public:
    FIELD(Ref<Object>, rows);                        // the first one is copied
    void OnEnabled() override;
};
