#pragma once

#include "dungeon/Node.h"
#include "engine/Animator.h"
#include "engine/draw/SpriteRenderer.h"
#include "framework/Managers.h"
#include "world/Footprint.h"

// Stands in the way when Arc plays red light, green light. The hero pushes it one cell at a time, and into Arc.
class VideoTape : public Component {
public:
    void OnEnabled() override;
    void OnDisabled() override;
    void PushVideoTape();                      // away from the hero
    void ForceMove(const NodeRef& next, bool isRespawn);
    void Leave() { footprint->StandOn(nullptr); }  // its cell becomes what it was

    FIELD(Ref<SpriteRenderer>, renderer, nullptr);
    FIELD(Ref<Animator>, animator, nullptr);
    FIELD(Ref<Footprint>, footprint, nullptr);
    FIELD(float, moveSpeed, 2);                // units per second

private:
    void Arrive(const NodeRef& cell, bool isRespawn) const;
};
