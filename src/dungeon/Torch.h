#pragma once

#include "framework/Managers.h"

// A torch on a wall. Its look follows the one chosen in the arcade; pets scale its light.
class Torch : public Component {
public:
    Torch();
    void OnCreated() override;
    void OnFirstFrame() override;
    void TryApplyCurrentSkin();
    void SetSkin(int index);

    FIELD(std::vector<Ref<Object>>, torchSkins, {});
    FIELD(Ref<Object>, lightTransform, nullptr);
    Vec2 lightTransformLocalScale{1, 1};

private:
    bool hasStarted = false;
};
