#include "characters/Player.h"

#include "characters/HeroAttack.h"
#include "characters/HeroTokens.h"
#include "characters/PlayerMove.h"
#include "combat/BuffDebuffManager.h"
#include "data/Fill.h"
#include "data/PlayerTypes.h"
#include "data/SynergyTypes.h"
#include "dungeon/GridManager.h"
#include "engine/Clock.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "framework/MyMath.h"
#include "meta/ArtifactManager.h"
#include "meta/Infomation.h"
#include "meta/MonsterShopManager.h"
#include "meta/MysticManager.h"
#include "meta/PriestManager.h"
#include "meta/TreasureManager.h"
#include "world/Pet.h"

COMPONENT(Player);

void Read(Loading& loading, const Value& value, PlayerType& hero) { Read<PlayerType>(loading, value, hero); }

Player::Player() = default;

int Player::Tokens() const { return tokens ? tokens->Count() : 0; }
const PlayerData& Player::Data() const { return RecordOf<PlayerData>(Name(playerType)); }

void Player::OnCreated() {
    Character::OnCreated();
    Init();
}

void Player::Init() {
    thisPlayer = this;
    thisPlayerMove = ThisObject().FindBelow<PlayerMove>();

    const PlayerData& data = Data();
    ForgetLevels();
    levelPlusShield = levelPlusHP = 0;
    LevelAttackSpeedBonus = LevelMoveSpeedBonus = LevelCastingSpeedBonus = 0;
    MaxHP = data.hp;
    hp = GetMaxHP();
    shield = FullShield();
    HPChange();

    AttackDamagePlus = 0;
    ShieldRate = data.shieldRate;
    MoveSpeed = data.moveSpeed;
    Accuracy = data.accuracy;
    VampireRate = data.vampireRate;
    AttackDelayTime = data.attackDelayTime;
    DefencedAttackRate = data.defencedAttackRate;
    AttackDamage = data.attackDamage;
    AttackDistance = data.attackDistance;
    skillTime = data.skillTime;
    services.Progression->InitSkin(*this);
    AnimaitonSpeedInit();

    LevelInit();
    SetShield(FullShield() + services.Buffs->ShieldGiven());  // again: only now his stones count, and no longer those of who played before
    if (services.Mystic) services.Mystic->GiveAgain(*this);
    HPChange();
    AnimaitonSpeedInit();
    OnInit();
}

int Player::FullShield() const {
    if (!CarriesShield()) return 0;
    const float points = services.Arcade->ArcadeStoneArtifactStatRate *
                         static_cast<float>(services.Artifacts->artifactShield + services.Artifacts->stoneShield);
    return Data().shield + levelPlusShield + MyMath::FloorToInt(points) + (services.Grid->IsInAbyss() ? services.Priest->PlayerShield : 0) +
           services.Treasures->PlusShield + services.MonsterShop->purchaseShield +
           (FightsOnShield() ? services.MonsterShop->purchaseHP : 0) + (services.Mystic ? services.Mystic->ShieldGiven() : 0);
}

void Player::OnEnabled() {
    Character::OnEnabled();
    IsRevive = ReviveCount = 0;
    DrawOnRow(static_cast<int>(ThisObject().Position().y));
    FreeHands();
    AnimaitonSpeedInit();  // what was hidden has forgotten it
    PlayerHPSetting();
}

void Player::FreeHands() {
    isMoveable = isAttackable = true;
    skillOn = slideOn = false;
    if (thisPlayerMove) thisPlayerMove->SkillChargeEnd();
}

void Player::OnDisabled() {
    if (words) words->ThisObject().SetActive(false);  // what would end them ends now
    if (hpBar) hpBar->SetActive(false);
    StopAngelWingMovement();
    RestoreTemporaryObstacle();
    Character::OnDisabled();
    IsRevive = 0;
}

void Player::WearGlass(float seconds) {
    if (!glassBarriorObject || glassBarriorObject->ActiveSelf()) return;
    glass.Stop();  // of one that a hit broke: it would end this one too early
    glass = Start(MeltGlass(seconds));
}

void Player::EndOwnGlass() { glass.Stop(); }

Routine Player::MeltGlass(float seconds) {
    struct Worn {  // however it ends
        Ref<Object> glass;
        ~Worn() { if (glass) glass->SetActive(false); }
    };
    const Worn worn{glassBarriorObject};
    glassBarriorObject->SetActive(true);
    co_await Seconds(seconds);
}

bool Player::IsInFight() const { return services.Game->FloorStart() && ExistHP() && ThisNode && !services.Grid->curMap->PlayerInSafeArea(); }

// ---- How he looks ----

void Player::DrawOnRow(int y) {
    const int depth = DepthAt(static_cast<float>(y));
    if (thisRenderer) thisRenderer->sortingOrder = depth + 1;
    for (auto& overlay : {FrozenRenderer, StonedRenderer})
        if (overlay) overlay->sortingOrder = depth + 2;
    if (SkillGaugeRenderer) SkillGaugeRenderer->sortingOrder = depth + 3;
}

static void ForEachSprite(const Ref<Object>& pair, const std::function<void(SpriteRenderer&)>& change) {
    if (!pair) return;
    for (Object* child : pair->Children().first(2)) change(*child->Find<SpriteRenderer>());
}

void Player::SetShacklesSortingLayer(std::string_view layer) {
    ForEachSprite(shacklesObject, [&](SpriteRenderer& shackle) { shackle.SortingLayer(layer); });
}
void Player::SetShacklesSortingOrder(int order) {
    ForEachSprite(shacklesObject, [&](SpriteRenderer& shackle) { shackle.sortingOrder = order; });
}

Color Player::GetHideColor() const { return thisRenderer->colour.WithAlpha(0.5f); }
Color Player::GetOriginFromHideColor() const { return thisRenderer->colour.WithAlpha(1); }

void Player::Hide(int steps) {
    isHide = true;
    curHideTurn += steps;
    thisRenderer->colour = GetHideColor();
}

void Player::LeaveHiding() {
    if (curHideTurn > 0) BeSeen();
}

void Player::BeSeen() {
    if (!isHide) return;
    curHideTurn = 0;
    isHide = false;
    thisRenderer->colour = GetOriginFromHideColor();
}

void Player::Reveal() {
    if (smokeObject) smokeObject->SetActive(false);
    curHideTurn = 0;
    isHide = false;
    thisRenderer->colour = white;
}

void Player::Shine() {
    constexpr float least = 0.4f, everywhere = 20;
    if (!lightTransform) return;
    const Ref<Pet> pet = services.Game->CurPet();
    const float size = std::max(lightScale * services.Buffs->LightScale * (pet ? pet->lightScale : 1), least);
    Tweens::Kill(*lightTransform);
    Tween::Scale(*lightTransform, services.Buffs->Has(SynergyType::PurpleEye) ? everywhere : size, 0.5f);
}

// The hero hovers: his body and the wing's holder rise and sink together.
void Player::AngelWingMovement() {
    constexpr float height = 0.125f, beat = 1;  // units, s
    if (angelWingFlight.IsActive() || !angelWingObject || !thisPlayerAttack) return;
    Object* wing = angelWingObject->Parent();
    Object& attack = thisPlayerAttack->ThisObject();
    if (!wing || attack.ChildCount() == 0) return;
    Object& body = attack.Child(0);

    wing->Position(wing->Position() + Vec2{0, 0.05f});
    angelWingFlight = Sequence();
    for (float to : {height, -height}) {
        angelWingFlight.Append(Tween::LocalMoveY(body, to, beat).SetEase(Ease::Linear));
        angelWingFlight.Join(Tween::LocalMoveY(*wing, to, beat).SetEase(Ease::Linear));
    }
    angelWingFlight.SetLoops(-1);
}

void Player::StopAngelWingMovement() { angelWingFlight.Kill(); }

// ---- What he says ----

void Player::Say(const std::string& text) {
    words->Text(text);
    wordsShown.Stop();
    wordsShown = Start(ShowWords());
}

void Player::PlaceWords() {
    constexpr float over = 1.5f, under = -0.85f;  // units; over the upper rows lies the display
    const auto [x, y] = ThisObject().Position();
    const float half = words->Measure().x / 2, left = half - 0.5f, right = static_cast<float>(services.Grid->numOfX) - 0.5f - half;  // all of it in the room
    const bool isHigh = y + over > static_cast<float>(services.Grid->numOfY) - 1.2f;
    words->ThisObject().LocalPosition({std::max(left, std::min(x, right)) - x, isHigh ? under : over});
}

Routine Player::ShowWords() {
    constexpr double shortest = 1.8;  // s
    const Ref<Map> room = services.Grid->curMap;  // they are about what is there
    words->ThisObject().SetActive(true);
    const double end = Clock::time + std::max(shortest, ReadingTime(words->text));
    for (; Clock::time < end && services.Grid->curMap == room; co_await NextFrame) PlaceWords();  // he walks on
    words->ThisObject().SetActive(false);
}
