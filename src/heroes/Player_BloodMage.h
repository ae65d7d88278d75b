#pragma once

#include "characters/Player.h"

// STAND-IN: has only what a step asks of her.
class Player_BloodMage : public Player {
public:
    void StepStarts() override;

    FIELD(std::vector<Ref<SpriteRenderer>>, skin0SpriteLayerSorts, {});  // behind her, unless she looks up
};
