#include "bosses/Boss_Gorgon.h"

#include "characters/FollowCamera.h"
#include "characters/Player.h"
#include "data/NPCTypes.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "engine/Animator.h"
#include "engine/Random.h"
#include "engine/draw/Particles.h"
#include "flow/GameManager.h"
#include "framework/MyMath.h"
#include "framework/Yielders.h"
#include "meta/Infomation.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

COMPONENT(Boss_Gorgon);

constexpr float chargeTime = 1, openTime = 0.217f;  // s: her light shrinks; she opens her eyes, or her mouth
constexpr float gazeTime = 0.35f, breathTime = 0.1f;  // s, from then on until it reaches him
constexpr float lightSize = 3;

void Boss_Gorgon::StartAttacks() {
    Attack(PoisonNovas());
    Attack(Repeat({.pause = [this] { return SkillPause(); }, .attack = [this] { return IsAngry() ? Breath() : Gaze(); }, .holdsStill = true}));
}

void Boss_Gorgon::ResetScene(bool) { HideLight(); }

void Boss_Gorgon::Fallen() {
    HideLight();
    Infomation::SetFree(NPCType::BlackSmith);  // she had him in her nest
}

void Boss_Gorgon::HideLight() {
    gazes = false;
    ShowEye();
    Tweens::Kill(*lightObject);
    lightObject->LocalScale(lightSize);
    lightObject->SetActive(false);
}

// ---- Angry ----

bool Boss_Gorgon::IsAngry() const { return HP() <= MyMath::CeilToInt(static_cast<float>(MaxHP) * 0.3f); }

void Boss_Gorgon::FrameTick(float deltaTime) {
    Boss::FrameTick(deltaTime);
    if (gazes) ShowEye();
    if (IsAngry() && ExistHP() && CanAct() && services.Game->FloorStart() && thisRenderer->colour == white) thisRenderer->colour = angryColor;
}

// ---- Her claws ----

Routine Boss_Gorgon::Blow() {
    const Danger red(AttackNode, 1.3f);
    services.Sound->PlayOneShotSFX(services.Sound->enemyWindUpSFX);
    thisAnimator->SetBool("AttackReady", true);
    co_await Seconds(1);
    thisAnimator->SetBool("Attack", true);
    thisAnimator->SetBool("AttackReady", false);
    services.Sound->PlayOneShotSFX(services.Sound->bossGorgonAttackSFX);
    co_await Yielders::WaitForAnimation(thisAnimator, "Attack");
}

// ---- Spores. Nothing that befalls her keeps them from coming, and there are often two at once. ----

Routine Boss_Gorgon::PoisonNovas() {
    const WaitFor play = Until([this] { return IsPlayRunning(); });
    while (true) {
        co_await play;
        co_await Seconds(poisonNovaTime);
        co_await play;
        std::vector<NodeRef> cells = services.Grid->curMap->nodes;
        std::erase_if(cells, [](const NodeRef& cell) { return !cell->tile->IsFloorTileEnemy(); });
        if (!cells.empty()) Attack(PoisonNova(Random::Of(cells)));
    }
}

Routine Boss_Gorgon::PoisonNova(NodeRef cell) {
    constexpr Warned spore{sporeTime, Particles::PoisonSpore, Particles::PoisonWave, &SoundManager::novaSFX, Guards::Wound, 1};
    services.Sound->PlayOneShotSFX(services.Sound->enemyWindUpSFX);
    co_await StrikeArea(Around(cell, 1), cell, spore);
}

// ---- Her skills. Both begin alike, but only the breath turns cells red. ----

Routine Boss_Gorgon::Charge() {
    lightObject->LocalScale(lightSize);
    lightObject->SetActive(true);
    thisAnimator->SetBool("SkillReady", true);
    services.Sound->PlayOneShotSFX(services.Sound->bossGorgonChargeSFX);
    Tween::Scale(*lightObject, 0, chargeTime).OnComplete(this, [this] { lightObject->SetActive(false); });
    co_await Seconds(chargeTime);
    thisAnimator->SetBool("Skill", true);
    thisAnimator->SetBool("SkillReady", false);
    co_await Seconds(openTime);
    services.FollowCamera->Shake(Int(ShakeType::Attack));
}

// Her eyes meet his unless he looks away. Straight above or below her, only the opposite way is away.
bool Boss_Gorgon::IsSeenBy(const Player& hero) const {
    const Vec2 way = hero.ThisObject().Position() - ThisObject().Position(), look = WayOf(hero.Direction());
    return way.x * look.x + way.y * look.y <= 0;
}

void Boss_Gorgon::ShowEye() {
    Object& sign = eye->ThisObject();
    sign.SetActive(gazes);
    if (!gazes) return;
    const Player& hero = *services.Game->CurPlayer();
    sign.Position(hero.ThisObject().Position() + Vec2{0, 1.3f});
    eye->sprite = IsSeenBy(hero) ? "Effect_Sign_Seen" : "Effect_Sign_Unseen";
}

Routine Boss_Gorgon::Gaze() {
    gazes = true;
    co_await Charge();
    services.ObjectPools->PopFromPool(Particles::PertrificationWave, ThisNode->position);
    services.Sound->PlayOneShotSFX(services.Sound->bossGorgonStonedSFX);
    co_await Seconds(gazeTime);
    gazes = false;
    ShowEye();
    Attack(PetrifyHero());
    thisAnimator->SetBool("Skill", false);
    if (stunTime <= 0) co_return;
    struct Petrified {                        // however it ends
        Boss_Gorgon& her;
        MaterialRef skin = her.defaultMaterial;
        ~Petrified() {
            her.thisAnimator->SetBool("Stun", false);
            her.Stone = false;                // nobody else can do this to her
            her.WearMaterial(skin);
        }
    };
    const Petrified petrified{*this};
    thisAnimator->SetBool("Stun", true);
    Stone = true;
    WearMaterial(Material::Named("Grey"));
    co_await Seconds(stunTime);
}

Routine Boss_Gorgon::PetrifyHero() {
    const Ref<Player> hero = services.Game->CurPlayer();
    if (!IsSeenBy(*hero) || !hero->Petrify(stonedTime)) co_return;
    co_await Seconds(stonedTime);
    Harm(*hero, {.damage = 1, .by = this, .guards = Guards::Barrior});
}

static void ShowBreath(const NodeRef& from, Direction way) {
    constexpr float turns[] = {0, 180, 90, 270};  // it is drawn upwards
    constexpr float pace = 1.8f;               // units/s for each cell, so that its clouds come to rest at the wall
    const NodeRef next = from->GetNode(way);
    const Ref<Object> breath = next ? services.ObjectPools->PopFromPool(Particles::PoisonBreath, next->position) : nullptr;
    if (!breath) return;
    breath->Rotation(turns[Int(way)]);
    const auto cells = std::ranges::count_if(CellsIn(Ahead(from, way)), [](const NodeRef& cell) { return cell->tile->TileType != TileType::Wall; });
    for (auto& clouds : breath->AllBelow<ParticleSystem>()) clouds->speed = pace * static_cast<float>(cells);
}

Routine Boss_Gorgon::Breath() {
    const ::Direction way = Direction();
    const NodeRef own = ThisNode;
    const Area band = Facing(own, way, [](int ahead, int aside) { return ahead > 0 && std::abs(aside) <= 2; });
    {
        const Danger red(band, chargeTime + openTime + breathTime);
        co_await Charge();
        ShowBreath(own, way);
        services.Sound->PlayOneShotSFX(services.Sound->bossGorgonBreathSFX);
        co_await Seconds(breathTime);
    }
    Player& hero = *services.Game->CurPlayer();
    if (hero.ThisNode && band(*hero.ThisNode)) Harm(hero, {.by = this});
    co_await Seconds(0.7f);
    thisAnimator->SetBool("Skill", false);
}
