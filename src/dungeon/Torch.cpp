#include "dungeon/Torch.h"

COMPONENT(Torch);

Torch::Torch() = default;

void Torch::OnCreated() { if (lightTransform) lightTransformLocalScale = lightTransform->LocalScale(); }

void Torch::OnFirstFrame() {
    hasStarted = true;
    TryApplyCurrentSkin();
}

// STAND-IN: the arcade lets players choose another one.
void Torch::TryApplyCurrentSkin() { if (hasStarted) SetSkin(0); }

void Torch::SetSkin(int index) {
    if (index < 0 || static_cast<std::size_t>(index) >= torchSkins.size()) return;
    for (std::size_t i = 0; i < torchSkins.size(); ++i) torchSkins[i]->SetActive(i == static_cast<std::size_t>(index));
}
