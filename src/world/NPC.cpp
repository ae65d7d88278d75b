#include "world/NPC.h"

#include <fmt/format.h>

#include "data/NPCTypes.h"
#include "data/Pictures.h"
#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "dungeon/MapLobby.h"
#include "engine/Random.h"
#include "meta/DialogManager.h"
#include "meta/Infomation.h"
#include "meta/MysticManager.h"
#include "world/SoundManager.h"

COMPONENT(NPC);

std::string NPC::PictureOf(NPCType npc) {
    return npc == NPCType::DungeonMaster ? ::PictureOf(services.Progression->DungeonMasterType()) : ::PictureOf(npc);
}

std::string NPC::NameOf(NPCType npc) {
    const bool isMaster = npc == NPCType::DungeonMaster;
    return services.Strings->GetString(isMaster ? std::string(Name(services.Progression->DungeonMasterType())) : fmt::format("NPC_{}_Name", Name(npc)));
}

void NPC::OnCreated() {
    const auto known = Parse<NPCType>(ThisObject().name);
    if (!known) throw FormatError("nobody is called " + ThisObject().name);
    npcType = *known;
}

void NPC::OnEnabled() {
    picture->sprite = Sprite(PictureOf(npcType));
    Start(Idle());
}

// Mostly he breathes. In one of five moments he does something else.
Routine NPC::Idle() {
    constexpr int rare = 10;                   // percent, for each of the two
    for (std::string pose = "Idle1";;) {
        animator->SetBool(pose, true);
        co_await PlayedAnimation(animator, pose);
        const int roll = Random::Range(0, 100);
        pose = pose != "Idle1" || roll >= 2 * rare ? "Idle1" : roll < rare ? "Idle2" : "Idle3";
    }
}

bool NPC::SelectNPC() {
    const Ref<Map> room = services.Grid->curMap;
    if (npcType == NPCType::Mystic && services.Mystic->IsTaken(room)) return false;
    if (const auto camp = room.As<MapLobby>(); camp && camp->campFirePetTutorialBallon) camp->campFirePetTutorialBallon->SetActive(false);
    services.Dialogs->Play(npcType);
    services.Sound->PlayOneShotSFX(services.Sound->npcSelectSFX);
    return true;
}

// ---- His name ----

constexpr float low = 0.8f, shown = 1, high = 1.2f;  // units over him

Tween NPC::MoveName(float to) {
    Tweens::Kill(nameText->ThisObject());
    return Tween::LocalMoveY(nameText->ThisObject(), to, 1);
}

void NPC::Connect() {
    Object& label = nameText->ThisObject();
    nameText->Text(NameOf(npcType));
    if (!label.ActiveSelf()) label.LocalPosition({0, low});
    label.SetActive(true);
    MoveName(shown);                           // back, when it was just leaving
}

void NPC::DisConnect() {
    if (!nameText->ThisObject().ActiveSelf()) return;
    MoveName(high).OnComplete(this, [this] { nameText->ThisObject().SetActive(false); });
}
