#include "bosses/Boss_Arc.h"

#include "characters/FollowCamera.h"
#include "characters/Player.h"
#include "characters/PlayerMove.h"
#include "dungeon/GridManager.h"
#include "dungeon/MapBossStage.h"
#include "engine/Animator.h"
#include "engine/Random.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "flow/TransitionManager.h"
#include "framework/Yielders.h"
#include "world/Rented.h"
#include "world/SoundManager.h"
#include "world/VideoTape.h"

COMPONENT(Boss_Arc);

static NodeRef CellAt(int x, int y) { return services.Grid->curMap->At(x, y); }
static Area BelowStage(const Area& area) {
    return [area](const Node& cell) { return cell.y <= 4 && area(cell); };
}

Ref<Boss_Arc> Boss_Arc::Here() {
    const auto hall = services.Grid->isBossMap ? services.Grid->curMap.As<MapBossStage>() : nullptr;
    return hall ? hall->boss.As<Boss_Arc>() : nullptr;
}

// ---- Its life ----

void Boss_Arc::StartAttacks() {
    isDamaged = isAttack = isSkill = isRedLight = false;
    prevSkillIndex = -1;
    Attack(Repeat({.pause = [this] { return attackTime; }, .attack = [this] { return BombAttack(); }}));
    Attack(Repeat({.pause = [this] { return attackTime; }, .attack = [this] { return PlugAttack(); }}));
    Attack(Repeat({.pause = [this] { return skillTime; }, .attack = [this] { return SkillAttack(); }}));
}

void Boss_Arc::OnDisabled() {
    Unplug();
    Boss::OnDisabled();
}

void Boss_Arc::ResetScene(bool isOn) {
    Unplug();
    ReturnVideoTape();
    ShowHint(-1);
    if (isOn && ThisNode) ThisNode->tile->TileType = TileType::Floor;  // all around it is a wall to the hero
}

void Boss_Arc::Fallen() {
    ShowHint(-1);
    services.Arcade->WaveBossFell(ArcadeWaveBossType::Arc);
    services.Transitions->ArcadeClear();
}

void Boss_Arc::StrikeHero() { Harm(*services.Game->CurPlayer(), {.by = this, .guards = Guards::Unseen}); }

// ---- Bombs: three at a time, each over its row and column ----

Routine Boss_Arc::BombAttack() {
    while (isDamaged || IsShown("GreenRedLight")) {  // who must stand still can't flee
        co_await While([this] { return isDamaged || IsShown("GreenRedLight"); });
        co_await Seconds(0.5);
    }
    std::vector<NodeRef> cells = services.Grid->curMap->nodes;
    std::erase_if(cells, [](const NodeRef& cell) { return !cell->tile->IsFloorTileEnemy(); });
    Random::Shuffle(cells);
    for (std::size_t i = 0; i < std::min<std::size_t>(cells.size(), 3); ++i) {
        Attack(Bomb(cells[i]));
        co_await Seconds(bombAttackTime);
    }
    co_await Seconds(2);
}

Routine Boss_Arc::Bomb(NodeRef at) {
    constexpr Warned blast{.seconds = 2, .sound = &SoundManager::arcBombSFX, .guards = Guards::Unseen};
    const Rented bomb(services.ObjectPools->PopFromPool(Particles::ArcExplosion, at->position));  // it bursts by itself
    services.Sound->PlayOneShotSFX(services.Sound->enemyWindUpSFX);
    co_await StrikeArea(BelowStage(RowAndColumn(at, 4)), at, blast);
    services.FollowCamera->Shake(0);
    co_await Seconds(0.5);
}

// ---- Plugs: three in a row, each where the hero stands ----

Routine Boss_Arc::PlugAttack() {
    struct Attacking {
        bool& isAttack;
        ~Attacking() { isAttack = false; }
    };
    auto isOther = [this] { return isSkill || isDamaged || thisAnimator->GetBool("Change"); };
    while (isOther()) {
        co_await While(isOther);
        co_await Seconds(0.5);
    }
    isAttack = true;
    const Attacking attacking{isAttack};
    for (int i = 0; i < 3; ++i) {
        const NodeRef cell = services.Game->CurPlayer()->ThisNode;
        constexpr Warned strike{.seconds = 1, .guards = Guards::Unseen};
        const Rented falling(services.ObjectPools->PopFromPool(Particles::ArcPlug, cell->position));
        services.Sound->PlayOneShotSFX(services.Sound->enemyWindUpSFX);
        co_await StrikeArea(Around(cell, 0), cell, strike);
        if (cell == CellAt(2, 4)) PlugIn(0, cell);
        if (cell == CellAt(10, 4)) PlugIn(1, cell);
        if (plugged[0] && plugged[1]) ShortCircuit();
        co_await Seconds(plugAttackTime);
    }
}

void Boss_Arc::PlugIn(std::size_t socket, const NodeRef& cell) {
    services.Sound->PlayOneShotSFX(services.Sound->arcPlugInSFX);
    plug.at(socket)->SetActive(true);
    plugged[socket] = cell;
    const Player& hero = *services.Game->CurPlayer();
    if (hero.ThisNode == cell) {
        for (const NodeRef& next : {cell->GetNode(0, -1), cell->GetNode(socket == 0 ? 1 : -1, 0)}) {
            if (!next || !next->tile->IsFloorTileEnemy()) continue;
            hero.Beside<PlayerMove>()->ForceMove(next);
            break;
        }
    }
    cell->tile->SetTrigger(TileTrigger::Obstacle, plug[socket]);
}

void Boss_Arc::Unplug() {
    for (std::size_t socket = 0; socket < plugged.size(); ++socket) {
        if (const NodeRef cell = std::exchange(plugged[socket], nullptr); cell && cell->tile->triggerObj == plug.at(socket)) cell->tile->SetTrigger(TileTrigger::Empty, nullptr);
        if (plug.at(socket)->ActiveSelf()) plug[socket]->SetActive(false);
    }
}

void Boss_Arc::ShortCircuit() {
    services.Sound->PlayOneShotSFX(services.Sound->arcPlugDamagedSFX);
    services.FollowCamera->Shake(2);
    Unplug();
    thisAnimator->SetBool("Shock", true);
    plugEffectAnimator->SetBool("LightningStrike", true);
    plugEffectAnimator->Play("LightningStrike");
    Hurt(*this, plugDamage);
}

// ---- Its games. Each is shown on its screen by the bool of its name, and by a number. ----

static std::string TypeOf(std::string_view game) { return game == "GreenRedLight" ? "GreenRedType" : std::string(game) + "Type"; }
bool Boss_Arc::IsShown(std::string_view game) const { return thisAnimator->GetBool(game); }
int Boss_Arc::Phase() const { return isSkill || IsShown("Change") ? prevSkillIndex + 1 : 0; }

int Boss_Arc::Shown() const {
    for (std::string_view game : {"GreenRedLight", "Color", "Light"})
        if (IsShown(game)) return static_cast<int>(thisAnimator->GetFloat(TypeOf(game)));
    return 0;
}

std::string_view Boss_Arc::Demand() const { return IsShown("GreenRedLight") && Shown() > 0 ? "StandStill" : ""; }

void Boss_Arc::Show(std::string_view game, int value) {
    thisAnimator->SetFloat(TypeOf(game), static_cast<float>(value));
    thisAnimator->Play(game);
}

void Boss_Arc::ShowHint(int index) {
    for (int i = 0; i < static_cast<int>(skillHint.size()); ++i)
        if (skillHint[static_cast<std::size_t>(i)]->ActiveSelf() != (i == index)) skillHint[static_cast<std::size_t>(i)]->SetActive(i == index);
}

// However it ends, the screen shows nothing of it any more.
struct Boss_Arc::Game {
    Boss_Arc& arc;
    const char* name;
    ~Game() {
        arc.isSkill = arc.isRedLight = false;
        if (!arc.thisAnimator) return;
        arc.thisAnimator->SetBool("Change", false);
        arc.thisAnimator->SetBool(name, false);
        arc.thisAnimator->SetFloat(TypeOf(name), 0);
    }
};

// While plugs fall it waits for them, and they for it: who was kept waiting comes next, or one of them would never come.
Routine Boss_Arc::SkillAttack() {
    auto isOther = [this] { return isAttack || isDamaged; };
    while (isOther()) {
        co_await While(isOther);
        co_await Seconds(0.5);
    }
    std::vector<int> others{0, 1, 2};
    std::erase(others, prevSkillIndex);
    prevSkillIndex = Random::Of(others);
    skill = Attack(prevSkillIndex == 0 ? GreenRedLight() : prevSkillIndex == 1 ? RGB() : LeftRightLight());
    co_await skill;
}

Routine Boss_Arc::Change(std::string game) {
    services.Sound->PlayOneShotSFX(services.Sound->arcChangeSFX);
    ShowHint(game == "Light" ? 0 : game == "Color" ? 1 : 2);
    thisAnimator->SetBool("Change", true);
    thisAnimator->Play("Change");
    thisAnimator->SetBool(game, true);
    co_await Seconds(2);
    isSkill = true;
    thisAnimator->SetBool("Change", false);
}

Routine Boss_Arc::GreenRedLight() {
    enum Shown { Green, Red, Amber };
    constexpr float amberTime = 0.5f, turnTime = 0.25f;  // s: who sees it can still end his step
    {
        const Game game{*this, "GreenRedLight"};
        co_await Change(game.name);
        if (!videoTape) TrySpawnVideoTape();
        for (int i = 0; i < 4; ++i) {
            Show(game.name, Green);
            co_await Seconds(Random::Range(1.0f, 3.0f) - amberTime);
            Show(game.name, Amber);
            co_await Seconds(amberTime);
            Show(game.name, Red);
            co_await Seconds(turnTime);
            services.Sound->PlayOneShotSFX(services.Sound->arcPauseSFX);
            isRedLight = true;
            co_await Seconds(Random::Range(1.0f, 3.0f));
            isRedLight = false;
        }
    }
    if (videoTape && !videoTape->animator->GetBool("Destroy")) co_await DestroyVideoTape();
}

Routine Boss_Arc::ShowToRemember(std::string game, std::vector<int> values) {
    for (int value : values) {
        for (int shown : {value, 0}) {
            Show(game, shown);
            co_await Seconds(0.5);
        }
    }
}

// What it strikes in its games shows no red cells: to remember is the game.
static constexpr Warned Sudden(SoundClip SoundManager::*sound) { return {.seconds = 0, .sound = sound, .guards = Guards::Unseen}; }

Routine Boss_Arc::RGB() {
    constexpr Particles lights[] = {Particles::ColorExplosionRed, Particles::ColorExplosionGreen, Particles::ColorExplosionBlue};
    std::vector<int> colours;                  // from 1 on
    while (colours.size() < 5)
        if (const int next = Random::Range(1, 4); colours.empty() || next != colours.back()) colours.push_back(next);

    const Game game{*this, "Color"};
    co_await Change(game.name);
    co_await ShowToRemember(game.name, colours);
    for (int colour : colours) {
        std::vector<NodeRef> spots{CellAt(3, 2), CellAt(6, 2), CellAt(9, 2)};
        Random::Shuffle(spots);
        std::ranges::copy(spots, called.begin());
        const Rented red(services.ObjectPools->PopFromPool(lights[0], spots[0]->position)), green(services.ObjectPools->PopFromPool(lights[1], spots[1]->position)),
            blue(services.ObjectPools->PopFromPool(lights[2], spots[2]->position));
        co_await Seconds(2);
        services.FollowCamera->Shake(0);
        const NodeRef safe = spots[static_cast<std::size_t>(colour - 1)];
        const Area isSafe = Around(safe, 1);
        co_await StrikeArea(BelowStage([isSafe](const Node& cell) { return !isSafe(cell); }), safe, Sudden(&SoundManager::arcRGBExplosionSFX));
        called = {};
        co_await Seconds(1);
    }
}

Routine Boss_Arc::LeftRightLight() {
    std::vector<int> sides;                    // 1: left, 2: right
    while (sides.size() < 5) sides.push_back(Random::Range(1, 3));

    const Game game{*this, "Light"};
    co_await Change(game.name);
    co_await ShowToRemember(game.name, sides);
    for (std::size_t i = 0; i < sides.size(); ++i) {
        const NodeRef middle = CellAt(sides[i] == 1 ? 4 : 8, 2);
        const Vec2 place = middle->position + Vec2{0, 0.5f};
        if (i == 0) {
            services.ObjectPools->PopFromPool(Particles::ArcAlert, place);
            co_await Seconds(2);
        }
        services.ObjectPools->PopFromPool(Particles::ArcLightWave, place);
        co_await Seconds(0.2);
        services.FollowCamera->Shake(0);
        const int x = middle->x;
        co_await StrikeArea(BelowStage([x](const Node& cell) { return std::abs(cell.x - x) <= 2; }), middle, Sudden(&SoundManager::arcLightExplosionSFX));
        co_await Seconds(1.1);
    }
}

// ---- The tape ----

bool Boss_Arc::TrySpawnVideoTape() {
    const NodeRef cell = CellAt(Random::Range(0, 2) == 0 ? 3 : 9, 2);
    const Ref<Object> tape = services.ObjectPools->PopFromPoolVideoTape(cell->position);
    videoTape = tape ? tape->Find<VideoTape>() : nullptr;
    return bool(videoTape);
}

bool Boss_Arc::ReturnVideoTape() {
    if (!videoTape) return true;
    videoTape->Leave();
    if (!services.ObjectPools->TryReturnOwnedInstance(&videoTape->ThisObject())) return false;
    videoTape = nullptr;
    return true;
}

Routine Boss_Arc::DestroyVideoTape() {
    videoTape->animator->SetBool("Destroy", true);
    co_await Yielders::WaitForAnimation(videoTape->animator, "Destroy");
    ReturnVideoTape();
}

void Boss_Arc::VideoTapeDamaged() {
    if (ReturnVideoTape()) Attack(VideoTapeDamagedCoroutine());
}

Routine Boss_Arc::VideoTapeDamagedCoroutine() {
    struct Open {
        bool& isDamaged;
        ~Open() { isDamaged = false; }
    };
    thisAnimator->SetBool("Damaged", true);
    co_await Seconds(0.1);
    services.Sound->PlayOneShotSFX(services.Sound->arcVideoTapeDamagedSFX);
    services.FollowCamera->Shake(2);
    skill.Stop();
    isDamaged = true;
    const Open open{isDamaged};
    Hurt(*this, plugDamage);
    co_await Yielders::WaitForAnimation(thisAnimator, "Damaged");
}

// A tape that broke as the game ended doesn't come again: it would stay, for free.
void Boss_Arc::VideoTapeRespawn() { Attack(VideoTapeRespawnCoroutine()); }

Routine Boss_Arc::VideoTapeRespawnCoroutine() {
    if (videoTape) co_await DestroyVideoTape();
    if (!videoTape && IsShown("GreenRedLight")) TrySpawnVideoTape();
}
