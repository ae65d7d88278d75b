#include "dungeon/Torch.h"

#include "flow/ArcadeManager.h"

COMPONENT(Torch);

Torch::Torch() = default;

void Torch::OnCreated() { if (lightTransform) lightTransformLocalScale = lightTransform->LocalScale(); }

void Torch::OnFirstFrame() {
    hasStarted = true;
    TryApplyCurrentSkin();
}

void Torch::TryApplyCurrentSkin() { if (hasStarted) SetSkin(services.Arcade->TorchSkinIndex); }

void Torch::SetSkin(int index) {
    if (index < 0 || static_cast<std::size_t>(index) >= torchSkins.size()) return;
    for (std::size_t i = 0; i < torchSkins.size(); ++i) torchSkins[i]->SetActive(i == static_cast<std::size_t>(index));
}
