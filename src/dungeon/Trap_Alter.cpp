#include "dungeon/Trap_Alter.h"

#include "characters/Hits.h"
#include "characters/PlayerMove.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/ArcadeData.h"
#include "data/BuffData.h"
#include "data/Pictures.h"
#include "data/StringManager.h"
#include "devtools/CheatManager.h"
#include "dungeon/GridManager.h"
#include "dungeon/LockText.h"
#include "dungeon/Tile.h"
#include "engine/Animator.h"
#include "engine/Random.h"
#include "engine/Tween.h"
#include "engine/draw/WorldText.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "meta/AlterManager.h"
#include "meta/Infomation.h"
#include "tutorial/Tutorial4Manager.h"
#include "ui/BlessingRow.h"
#include "ui/IconEffects.h"
#include "ui/UIManager.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

// Shows what it gives.
class Trap_Alter_Fix : public Trap_Alter {
public:
    bool IsSecret() const override { return false; }
    FIELD(AlterType, fixedAlterType, AlterType::Total);  // the room's own choice, for the first use
    FIELD(Ref<Object>, arcadeWaveShardTextObject);       // its price, which the arcade shows

protected:
    AlterType Choose() const override;
    bool IsSold() const override;
    void Used() override { fixedAlterType = AlterType::Total; }
    void ShowPrice(bool isShown) override;
};

class Trap_Alter_Random : public Trap_Alter {
public:
    bool IsSecret() const override { return true; }
};

COMPONENT(Trap_Alter_Fix);
COMPONENT(Trap_Alter_Random);

constexpr int SpiritBuffRate = 3;                                  // percent, for each blessing drawn
constexpr float iconRest = 1, iconBob = 0.9f, iconNear = 1.5f, iconGone = 2;  // units over its foot
constexpr float iconTime = 0.5f;                                   // s, to move or fade
constexpr float shamansGift = 10;                                  // percent, for each use

static Player& Hero() { return BuffDebuffManager::Hero(); }
static bool IsShaman() { return Hero().playerType == PlayerType::Shaman; }
static void TellHero() { if (auto& move = Hero().thisPlayerMove) move->ConnectCheck(); }  // he may stand beside it
static bool IsWaveMode() { return services.Arcade->PlaysWaves(); }

Trap_Alter::Trap_Alter() = default;

void Trap_Alter::OnFirstFrame() {
    const float x = ThisObject().Position().x;
    const bool isInRightWall = x > static_cast<float>(services.Grid->numOfX - 2);
    if (x < 1 || isInRightWall) effect->LocalScale(0.58f);  // its light stays in there
    Object& gift = spiritBuffEffect->ThisObject();
    if (isInRightWall) gift.LocalPosition({-gift.LocalPosition().x, gift.LocalPosition().y});  // or the screen's edge cuts it off
    AlterSetting();
    RestIcon();
}

// ---- What it offers ----

bool IsOfferedIn(const Map& room, AlterType kind) {
    return std::ranges::any_of(room.AlterList, [kind](auto& altar) { return altar && altar->SelectedAlterType == kind; });
}

HeldBlessings::Step StepWith(AlterType kind) {
    std::vector<AlterType> held{kind};
    for (const auto& slot : services.Buffs->run.slots) held.push_back(slot.kind);
    return services.Buffs->StepWith(kind, held);
}

AlterType Trap_Alter::Choose() const {
    return services.Alter->Draw([](AlterType kind) { return services.Buffs->AlterCheck(kind); });
}

AlterType Trap_Alter_Fix::Choose() const {
    if (services.Arcade->Rules().onlyRainbows) return AlterType::RainbowQuestionmark;
    if (fixedAlterType != AlterType::Total) return fixedAlterType;
    return services.Alter->Draw([](AlterType kind) { return services.Buffs->AlterCheck(kind) && !IsOfferedIn(*services.Grid->curMap, kind); });
}

static bool IsOrdered() { return services.Cheats && services.Cheats->isAlterCheat; }

void Trap_Alter::AlterSetting() {
    ShowSpirit(SpiritBuffType::Empty);
    AlterType chosen = IsOrdered() && !IsSecret() ? services.Cheats->AlterTypeSelectCheat() : Choose();
    // What it has shown counts as offered until here, so he gets another one, if any is left.
    const bool hasOffered = std::exchange(SelectedAlterType, AlterType::Total) != AlterType::Total;
    if (hasOffered && chosen == AlterType::Total) chosen = Choose();
    Light(chosen != AlterType::Total);  // if nothing is left, it stays dark
    if (IsSecret() || IsOff) return;
    SelectedAlterType = chosen;
    iconRenderer->sprite = Sprite(PictureOf(chosen));
    RollSpirit();
}

void Trap_Alter::Light(bool isOn) {
    IsOff = !isOn;
    animator->SetBool("Off", IsOff);
    effect->SetActive(isOn);
    iconRenderer->ThisObject().SetActive(isOn);
    ShowPrice(isOn && IsSold());
}

void Trap_Alter::RollSpirit() {
    if (SelectedAlterType == AlterType::RainbowQuestionmark || SelectedAlterType == AlterType::Shuffle) return;  // it becomes others, without the gift
    if (Chance(SpiritBuffRate)) ShowSpirit(SpiritBuffType{Random::Range(Int(SpiritBuffType::Attack), Int(SpiritBuffType::Total))});
}

void Trap_Alter::ShowSpirit(SpiritBuffType spirit) {
    SelectedSpritBuffType = spirit;
    IsSpiritAlter = spirit != SpiritBuffType::Empty;
    spiritBuffEffect->ThisObject().SetActive(IsSpiritAlter);
    if (IsSpiritAlter) spiritBuffEffect->sprite = Sprite(PictureOf(spirit));
}

// ---- Its icon ----

static Object& Stopped(SpriteRenderer& icon) {
    Tweens::Kill(icon.ThisObject());
    return icon.ThisObject();
}

static void Bob(Object& icon, float delay) {
    Tween::LocalMoveY(icon, iconBob, 1).SetDelay(delay).SetLoops(-1, true).LinkTo(icon);
}

void Trap_Alter::RestIcon() {
    Object& icon = Stopped(*iconRenderer);
    icon.LocalPosition({0, iconRest});
    Bob(icon, 0);
    Tweens::Kill(*iconRenderer);
    Tween::Colour(*iconRenderer, white, iconTime);
}

void Trap_Alter::ConnectIcon() { Tween::LocalMoveY(Stopped(*iconRenderer), iconNear, iconTime); }

void Trap_Alter::DisconnectIcon() {
    if (IsOff) return;
    Object& icon = Stopped(*iconRenderer);
    Tween::LocalMoveY(icon, iconRest, iconTime);
    Bob(icon, iconTime);
}

void Trap_Alter::AlterIconBlind() {
    IsOff = true;
    animator->SetBool("Off", true);
    IsSpiritAlter = false;
    ShowPrice(false);
    effect->SetActive(false);
    spiritBuffEffect->ThisObject().SetActive(false);
    Object& icon = Stopped(*iconRenderer);
    Tweens::Kill(*iconRenderer);
    Tween::Fade(*iconRenderer, 0, iconTime);
    Tween::LocalMoveY(icon, iconGone, iconTime).OnComplete(&icon, [&icon] { icon.SetActive(false); });
}

// ---- Its use ----

bool Trap_Alter_Fix::IsSold() const { return IsWaveMode(); }

void Trap_Alter_Fix::ShowPrice(bool isShown) {
    arcadeWaveShardTextObject->SetActive(isShown);
    if (isShown) arcadeWaveShardTextObject->Child("Price")->Find<WorldText>()->Text(std::to_string(services.Arcade->alterShardCost));
}

// Who fights has no time to choose, and must not do so by a step aside.
bool Trap_Alter::IsGuarded() const {
    const Map& room = *services.Grid->curMap;
    const bool isFloor = room.mapType == MapType::MapStage && !IsWaveMode();
    return (isFloor || room.mapType == MapType::MapSpecialEnemy) && !room.IsWon();
}

// Who lives on one point has no use for health, and grows stronger instead.
static void Thank(Player& hero, const Gain& gain) {
    if (!hero.LivesOnOnePoint()) return void(Give(hero, gain));
    BuffDebuffManager& buffs = *services.Buffs;
    ++buffs.run.earned.PlusAttackDamage;
    buffs.Recount();
    services.ObjectPools->PopFromPool(Particles::AttackUp, hero.ThisObject().Position());
}

void Trap_Alter::UseAlter() {
    BuffDebuffManager& buffs = *services.Buffs;
    ArcadeManager& arcade = *services.Arcade;
    const Map& room = *services.Grid->curMap;
    Player& hero = Hero();
    const bool isSold = IsSold();
    if (isSold && arcade.waveShardCount < arcade.alterShardCost) return SayShut("ArcadeWaveLock");
    if (IsOff || IsGuarded()) return;
    if (IsSecret()) {
        SelectedAlterType = Choose();
        if (SelectedAlterType == AlterType::Total) return AlterIconBlind();
        if (!IsSpiritAlter) RollSpirit();
    }

    // What the use itself gives
    const bool isTaken = hero.AcceptsBlessing();
    if (IsShaman() && hero.Level() >= 2 && Chance(shamansGift)) Thank(hero, {.shield = 1});
    if (buffs.Has(AlterType::Prayer) && isTaken) {
        buffs.ShowAtWork(AlterType::Prayer);
        Thank(hero, {.heal = 1, .shield = Random::Range(0, 2)});
    }
    services.ObjectPools->PopFromPool(Particles::ItemLoot, hero.ThisObject().Position());

    // The choice is made
    const SpiritBuffType gift = SelectedSpritBuffType;
    Used();
    AlterIconBlind();
    if (!isSold && room.mapType != MapType::MapSpecialEnemy) BreakOthers();
    if (!HasChanceLeft()) AlterBreak();

    if (isTaken) {
        buffs.curSpiritBuffType = gift;
        buffs.AlterOn(SelectedAlterType);
        if (services.Ui->hud) services.Ui->Get<IconEffects>().HandOver(SelectedAlterType, iconRenderer->ThisObject().Position());
        if (IsSecret()) TellGained(SelectedAlterType, gift);
    }
    TellHero();
    services.Sound->PlayOneShotSFX(services.Sound->useAlterSFX);
    if (services.Tutorial4 && services.Tutorial4->tutorialTextIndex() == 4) services.Tutorial4->Done({4});
    else services.Alter->UseAlterGet();

    if (isSold) {
        arcade.waveShardCount -= arcade.alterShardCost;
        for (auto& altar : std::vector(room.AlterList)) altar->AlterChange();
    }
    const bool mayFoxHelp = !IsShaman() || ReviveCount == 1;  // a shaman revives it himself at first
    if (buffs.Has(AlterType::GoldenFox) && !IsBreak && !IsWaveMode() && mayFoxHelp) Start(GoldenFoxRevive());
}

void Trap_Alter::BreakOthers() {
    for (auto& altar : std::vector(services.Grid->curMap->AlterList))  // each leaves the list
        if (altar && altar != Ref<Trap_Alter>(this)) altar->AlterBreak();
}

void Trap_Alter::AlterBreak() {
    AlterIconBlind();
    IsBreak = true;
    animator->SetBool("Break", true);
    ThisObject().tag = "Obstacle";  // also for who looks at the room's things anew
    std::erase(services.Grid->curMap->AlterList, Ref<Trap_Alter>(this));
    services.Grid->TileAt(ThisObject())->SetTrigger(TileTrigger::Obstacle, &ThisObject());
}

// ---- Another chance ----

// Once, and twice for a shaman with the golden fox.
bool Trap_Alter::HasChanceLeft() const {
    return ReviveCount == 0 || (ReviveCount == 1 && IsShaman() && services.Buffs->Has(AlterType::GoldenFox));
}

void Trap_Alter::AlterRevive(float percent) {
    if (IsOff && !IsBreak && !IsWaveMode() && HasChanceLeft()) {
        ++ReviveCount;
        if (!Chance(percent)) {
            if (HasChanceLeft()) Start(GoldenFoxRevive());
            else AlterBreak();
            return;
        }
        // What is still seen is offered again.
        const bool isSeen = iconRenderer->ThisObject().ActiveSelf() && !IsSecret();
        if (isSeen && services.Buffs->AlterCheck(SelectedAlterType)) Light(true), ShowSpirit(SelectedSpritBuffType);
        else AlterSetting();
        if (IsSecret() && !IsOff) RollSpirit();
    } else if (!IsOff && !IsSecret() && RerollCount == 0 && IsShaman() && Hero().Level() >= 5 &&
               !services.Progression->SelectedUltimateSkillB(PlayerType::Shaman)) {
        ++RerollCount;
        AlterSetting();
    } else {
        return;
    }
    RestIcon();
    TellHero();
}

void Trap_Alter::AlterChange() {
    if (IsBreak || (IsSecret() && !IsOff)) return;
    AlterSetting();
    RestIcon();
    TellHero();
}

Routine Trap_Alter::GoldenFoxRevive() {
    co_await Seconds(0.25);
    BuffDebuffManager& buffs = *services.Buffs;
    const bool isLucky = Chance(static_cast<float>(buffs.Data().goldenFoxRate));
    if (isLucky) buffs.ShowAtWork(AlterType::GoldenFox);
    AlterRevive(isLucky ? 100 : 0);
}
