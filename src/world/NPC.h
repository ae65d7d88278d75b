#pragma once

#include "data/NPCTypes.h"
#include "engine/Animator.h"
#include "engine/Tween.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/WorldText.h"

// Somebody who stands in a room and talks when the hero walks into him. Who he is his object's name says.
class NPC : public Component {
public:
    void OnCreated() override;
    void OnEnabled() override;
    bool SelectNPC();                          // the talk begins; false: there is nothing more to say
    void Connect();                            // the hero stands beside him: his name rises
    void DisConnect();

    static std::string PictureOf(NPCType npc); // as the dungeon master looks today
    static std::string NameOf(NPCType npc);

    FIELD(Ref<SpriteRenderer>, picture, nullptr);
    FIELD(Ref<Animator>, animator, nullptr);
    FIELD(Ref<WorldText>, nameText, nullptr);

private:
    Routine Idle();
    Tween MoveName(float to);
    NPCType npcType = NPCType::Total;
};
