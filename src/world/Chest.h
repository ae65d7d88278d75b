#pragma once

#include "engine/draw/SpriteRenderer.h"
#include "framework/Managers.h"

// The treasure chest in the camp: the higher its level, the finer it looks.
class Chest : public Component {
public:
    void OnEnabled() override { ChestSetting(); }
    void ChestSetting();                      // after each change of the level

    FIELD(Ref<SpriteRenderer>, picture, nullptr);
    FIELD(std::vector<Sprite>, looks, {});
};
