#pragma once

#include "engine/Component.h"

class PlayerMove;

// Lets the hero hear the swipe detector while he is in play.
class PlayerInputHandler : public Component {
public:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    Ref<PlayerMove> playerMove;
};
