#include "characters/Player.h"
#include "combat/Blessing.h"
#include "engine/draw/Material.h"

// The hero burns, from his revival until he has taken revenge.
class Synergy_RevengeIncarnation : public Blessing {
    void OnDisabled() override {
        if (auto& fire = Hero().revengeFire) fire->SetActive(false);
        Hero().WearMaterial(Material::Named("Default"));
    }
};
COMPONENT(Synergy_RevengeIncarnation);
