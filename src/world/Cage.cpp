#include "world/Cage.h"

#include "data/NPCTypes.h"
#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "dungeon/LockText.h"
#include "engine/Tween.h"
#include "flow/GameManager.h"
#include "flow/TransitionManager.h"
#include "meta/DialogManager.h"
#include "meta/Infomation.h"
#include "ui/BottomMenu.h"
#include "ui/InfoPopup.h"
#include "ui/UIManager.h"
#include "world/Footprint.h"
#include "world/NPC.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

COMPONENT(Cage);
COMPONENT(PetBox);

void Cage::Init(NPCType type) {
    npc = type;
    captive->sprite = Sprite(NPC::PictureOf(type));
}

void Cage::OpenCage() {
    GridManager& grid = *services.Grid;
    if (isOpen || grid.npcCage != Ref(this) || !IsCaptive()) return;
    if (!grid.curMap->IsWon()) return SayShut("NotInFight");
    isOpen = true;
    Start(Open());
}

Routine Cage::Open() {
    exclamationMark->SetActive(false);
    animator->SetBool("Open", true);
    services.Sound->PlayOneShotSFX(OpenSFX());
    co_await PlayedAnimation(animator, "Open");
    Free();
    services.Ui->Get<BottomMenu>().ButtonLockCheck();
    Beside<Footprint>()->Become(TileTrigger::Obstacle);
    co_await Leave();
    services.Grid->npcCage = nullptr;
}

const SoundClip& Cage::OpenSFX() const { return services.Sound->cageOpenSFX; }
bool Cage::IsCaptive() const { return !Infomation::IsFree(npc); }

// Brings the light back also when the room goes meanwhile.
struct Darkness {
    Darkness() { services.Transitions->ScreenFadeOutBlack(); }
    Darkness(const Darkness&) = delete;
    ~Darkness() { services.Transitions->ScreenFadeInBlack(); }
};

// Whom he has freed talks to him, and nobody sees him go.
Routine Cage::Leave() {
    co_await Until([] { return services.Game->selectedNPC == NPCType::Total; });
    const Darkness darkness;
    co_await Seconds(1);
    captive->ThisObject().SetActive(false);
}

void Cage::Free() {
    Infomation::SetFree(npc);
    DialogManager::dialogIndex[npc] < 0 ? services.Dialogs->OpenNPCEscape(npc) : services.Dialogs->Play(npc);
}

const SoundClip& PetBox::OpenSFX() const { return services.Sound->boxOpenSFX; }
bool PetBox::IsCaptive() const { return services.Progression->petEscape == 0; }

// It hops out and is gone, and the player reads who it was and where it went.
Routine PetBox::Leave() {
    Object& pet = captive->ThisObject();
    co_await Tween::LocalMoveY(pet, pet.LocalPosition().y + 1, 0.35f).SetEase(Ease::OutQuad).Finished();
    co_await Tween::Fade(*captive, 0, 0.5f).Finished();
}

void PetBox::Free() {
    const std::string who = captive->sprite.Name();
    services.Ui->Get<InfoPopup>().ShowBriefly({captive->sprite, services.Strings->GetString(who), services.Strings->GetString(who + "_Freed")});
    services.Progression->petEscape = 1;
    if (services.Progression->tutorialPet == 0) services.Progression->tutorialPet = 1;
}
