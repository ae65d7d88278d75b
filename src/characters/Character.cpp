#include "characters/Character.h"

#include <cmath>

#include "characters/Player.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "engine/Tween.h"
#include "flow/GameManager.h"

Character::Character() = default;

static void Show(const Ref<SpriteRenderer>& overlay, bool isShown) {
    if (overlay) overlay->ThisObject().SetActive(isShown);
}

void Character::OnCreated() {
    BoxCollider2D = Beside<Collider>();
    thisAnimator = ThisObject().FindBelow<Animator>();
    if (!thisRenderer) return;
    defaultColour = thisRenderer->colour;
    defaultMaterial = thisRenderer->material;
}

void Character::OnEnabled() {
    IsDie = IsDead = IsBigBangDamaged = false;
    ++activationVersion;
    ReleaseOccupiedNode();

    SortAt(ThisObject().Position().y);

    HPChange.Add(this, &Character::HPCheck);
    HPReduce.Add(this, &Character::HPDecrease);
    Stun = Frozen = Stone = ForceMoving = false;
    SetColliderEnabled(true);
    if (standing) standing->SetActive(true);
    tick = TickBinding::EachFrame(*this);
    if (isBlinkAll) Start(EndBlinkAll());

    if (!ExistHP() || IsDrop) return;
    ThisNode = services.Grid->GetNode(ThisObject().Position());
    if (!ThisNode) return;
    OccupyNode(ThisNode);
    PrevNode = ThisNode;
}

void Character::OnDisabled() {
    ++activationVersion;
    DisposeAndForget(tick);
    HPChange.Remove(this, &Character::HPCheck);
    HPReduce.Remove(this, &Character::HPDecrease);
    Tweens::Kill(ThisObject());
    ResetTransientStateForLifecycle();
    if (ThisNode) {
        ThisObject().Position(ThisNode->position);
        ReleaseOccupiedNode();
    }
    IsDie = false;
}

// Invulnerability stays, and so do HP, shield and statistics.
void Character::ResetTransientStateForLifecycle() {
    const bool looksChanged = isFrostbite || isInked || Fire || IsPoison || Stone || IsBlink || IsBlinkTrap || IsFlashing();
    Fire = IsPoison = IsBlink = IsBlinkTrap = IsBigBangDamaged = isInked = isFrostbite = false;
    FrozenTimer = StonedTimer = StunTimer = 0;
    ClearCrowdControl();
    if (looksChanged) RestoreDefaultRendererVisual();
}

void Character::ClearCrowdControl() {
    Stun = Frozen = Stone = ForceMoving = false;
    if (thisAnimator) thisAnimator->speed = 1;
    Show(FrozenRenderer, false);
    Show(StonedRenderer, false);
    ShowStun(false);
}

void Character::SortAt(float y) {
    if (thisRenderer) thisRenderer->sortingOrder = DepthAt(y);
    for (auto& overlay : {FrozenRenderer, StonedRenderer})
        if (overlay) overlay->sortingOrder = DepthAt(y) + 1;
}

// ---- What lasts for a while ----

bool Character::HasEnded(float& timer, float deltaTime) {
    if (timer <= 0 || (timer -= deltaTime) > 0) return false;
    timer = 0;
    return true;
}

void Character::FrameTick(float deltaTime) {
    if (isBlinkAll && thisPlayer) IsImmotal = true;  // also when a skill that protected him, too, has ended
    const bool thaws = HasEnded(FrozenTimer, deltaTime);
    if (thaws) {
        Frozen = false;
        Show(FrozenRenderer, false);
    }
    const bool softens = HasEnded(StonedTimer, deltaTime);
    if (softens) {
        Stone = false;
        if (thisRenderer) thisRenderer->colour = white;
        if (thisPlayer && thisPlayer->isHide) thisRenderer->colour = thisPlayer->GetHideColor();
        Show(StonedRenderer, false);
    }
    const bool wakes = HasEnded(StunTimer, deltaTime);
    if (wakes) {
        Stun = false;
        ShowStun(false);
    }
    if ((thaws || softens || wakes) && !Frozen && !Stone && !Stun && thisAnimator) thisAnimator->speed = 1;
}

// ---- HP and shield ----

static void Change(Character& character, int& pool, int value) {
    if (!services.Game->FloorStart()) return;
    const bool isLess = value < std::exchange(pool, value);
    if (isLess) character.HPReduce();
    character.HPChange();
}

void Character::HP(int value) { Change(*this, hp, value); }
void Character::Shield(int value) { Change(*this, shield, value); }

void Character::SetHP(int value) {
    hp = std::max(value, 0);
    HPChange();
}

void Character::SetShield(int value) {
    shield = std::max(value, 0);
    HPChange();
}

void Character::FinishOff() {
    if (!ExistHP()) return;
    SetShield(0);
    SetHP(0);
    HPReduce();
}

void Character::HPDecrease() {
    if (ExistHP()) {
        if (thisAnimator) thisAnimator->SetTrigger("Hurt");
        return;
    }
    ClearCrowdControl();
    if (thisRenderer) thisRenderer->colour = white;
    BeginDeath();
}

void Character::BeginDeath() { if (!IsDie) Start(Die()); }

void Character::Direction(::Direction value) {
    direction = value;
    if (thisRenderer) thisRenderer->flipX = value == ::Direction::Right;  // pictures look left
    if (thisAnimator) thisAnimator->SetFloat("Direction", static_cast<float>(Int(value)));
}

void Character::SetColliderEnabled(bool isEnabled) {
    if (!BoxCollider2D) BoxCollider2D = Beside<Collider>();
    if (BoxCollider2D) BoxCollider2D->Enabled(isEnabled);
}

void Character::ResetAnimatorBools() {
    for (const std::string& name : thisAnimator->BoolNames()) thisAnimator->SetBool(name, false);
}

// ---- The cell ----

bool Character::OccupyNode(const NodeRef& node) { return node && node->tile && node->tile->TryOccupy(*this); }
bool Character::ReleaseNode(const NodeRef& node) { return node && node->tile && node->tile->Release(*this); }

void Character::ReleaseOccupiedNode() {
    if (!ThisNode || !ThisNode->tile) return;
    SortInto("Character");
    ReleaseNode(ThisNode);
}

bool Character::TryTransferNodeOccupancy(const NodeRef& destination) {
    if (!OccupyNode(destination)) return false;  // first, so that it never stands nowhere
    if (destination == ThisNode) return true;
    ReleaseNode(ThisNode);
    PrevNode = ThisNode;
    PrevNodeTrigger = PrevNode && PrevNode->tile ? PrevNode->tile->TileTrigger : TileTrigger::Empty;
    ThisNode = destination;
    ThisNodeTrigger = destination->tile->TileTrigger;
    return true;
}

// ---- Falls ----

void Character::Drop() {
    if (std::exchange(IsDrop, true)) return;  // the floor can give way under a step that would have ended in the hole
    Start(DropCoroutine());
}

bool Character::IsMoving() const { return Tweens::IsTweening(ThisObject()); }

void Character::SortInto(std::string_view sortingLayer) {
    if (!thisRenderer) return;
    thisRenderer->SortingLayer(sortingLayer);
    if (thisPlayer) thisRenderer->ThisObject().layer = Layers::Number(sortingLayer == "Drop" ? "Default" : "Eye");  // that lies over the floor
}

void Character::FallOutOfSight(std::function<void()> landing) {
    constexpr float fallTime = 1;  // s
    constexpr float sunk = 0.2f;   // units; before, the hole's rim would cut off his head, later he would lie on the floor before it
    Object& object = ThisObject();
    const float depth = std::clamp(object.Position().y - 0.5f, 1.0f, 5.0f);  // units; below the room nothing would hide him, nor his sword
    const float timeOverTheEdge = fallTime * (1 - std::sqrt(1 - sunk / depth));  // he falls ever slower
    if (standing) standing->SetActive(false);
    Tween::MoveX(object, object.Position().x, timeOverTheEdge).OnComplete(this, [this] { SortInto("Drop"); });
    Tween::MoveY(object, object.Position().y - depth, fallTime).OnComplete(this, std::move(landing));
}
