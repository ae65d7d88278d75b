#pragma once

#include "meta/PlayerSelect.h"
#include "ui/RoulettePage.h"

// Who goes along with the hero: all pets, what the chosen one does for him, and what it costs.
class PetPanel : public RoulettePage {
public:
    void OnCreated() override;
    void OnDisabled() override;
    void Refresh() override;
    Routine Tell(PetGain gain);                // what he has won

    void Look(PetType pet);
    void Choose();
    OPERATIONS(Look, Choose);

    FIELD(Ref<Image>, above);                  // the hero who plays
    FIELD(Ref<Image>, companion);              // beside him
    FIELD(std::vector<Ref<Object>>, pets);     // by PetType, then nobody
    FIELD(Ref<Image>, icon);
    FIELD(Ref<Text>, petName);
    FIELD(Ref<Text>, info);
    FIELD(Ref<Object>, gold);                  // what he has of it, while it is asked for
    FIELD(Ref<Object>, cores);
    FIELD(Ref<Button>, summonButton);
    FIELD(Ref<Button>, chooseButton);
    FIELD(Ref<Button>, buyPet);

private:
    struct Slot { Ref<Image> frame, pet; Ref<Object> lock; };
    void ShowAnswers(PetType pet) const;
    void PointAt(int pet) override;
    int SlotCount() const override { return Int(PetType::Total); }
    std::vector<Slot> slots;
};
