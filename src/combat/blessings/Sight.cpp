#include "characters/Foes.h"
#include "characters/FollowCamera.h"
#include "characters/Player.h"
#include "combat/Blessing.h"
#include "dungeon/GridManager.h"
#include "enemies/Enemy.h"

// What he sees in the dark, and how far.

// Eyes of monsters, also of those that come later: they ask as they appear.
class Blessing_RedEye : public Blessing {
    void OnEnabled() override { Light(true); }
    void OnDisabled() override { Light(false); }
    static void Light(bool isOn) {
        if (!services.Grid->curMap) return;
        ForEachFoe([](const Node&) { return true; }, [isOn](Enemy& foe, const NodeRef&) { foe.SetRedEye(isOn); }, AllFoes | AskNobody | Flashing | Immortal);
    }
};
COMPONENT(Blessing_RedEye);

// Ways out. Those of further rooms are lit as the room is laid out.
class Blessing_BlueEye : public Blessing {
    void OnEnabled() override { Light(true); }
    void OnDisabled() override { Light(false); }
    static void Light(bool isOn) { services.Grid->LightExits(isOn); }
};
COMPONENT(Blessing_BlueEye);

// These change his light by their rows.
class Lamp : public Blessing {
    void OnEnabled() override { Hero().Shine(); }
    void OnDisabled() override { Hero().Shine(); }
};
using Blessing_Torch = Lamp;
COMPONENT(Blessing_Torch);
using Synergy_PurpleEye = Lamp;
COMPONENT(Synergy_PurpleEye);
using Synergy_PeculiarTaste = Lamp;
COMPONENT(Synergy_PeculiarTaste);

class Blessing_EyePatch : public Lamp {
    void OnEnabled() override { Cover(true); }
    void OnDisabled() override { Cover(false); }
    void Cover(bool isOn) {
        Hero().Shine();
        if (services.FollowCamera) services.FollowCamera->DeepenNight(isOn);
    }
};
COMPONENT(Blessing_EyePatch);
