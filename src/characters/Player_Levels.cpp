#include <fmt/format.h>

#include <charconv>

#include "characters/HeroGrowth.h"
#include "characters/Player.h"
#include "combat/BuffDebuffManager.h"
#include "data/PlayerProgressData.h"
#include "data/PlayerTypes.h"
#include "flow/ArcadeManager.h"
#include "framework/Logger.h"
#include "meta/ArtifactManager.h"
#include "meta/Infomation.h"

void Read(Loading& loading, const Value& value, FieldChanges& field) {
    field.changes.clear();
    for (const Value& part : value.parts) {
        const char* number = part.text.c_str();
        using enum FieldChanges::Change::How;
        const auto how = *number == '*' ? Multiplies : *number == '+' || *number == '-' ? Adds : Sets;
        float amount = 0;
        if (auto [end, error] = std::from_chars(number + (*number == '+' || *number == '*'), number + part.text.size(), amount);
            error != std::errc() || *end) loading.Problem(part, "not a number: " + part.text);
        field.changes.push_back({part.name, amount, how});
    }
}

// ---- Number fields by their names ----

namespace {

struct NumberField {
    NumberField(Component& owner, const Field& field) : place(reinterpret_cast<char*>(&owner) + field.offset), kind(field.kind) {}

    bool IsNumber() const { return kind == &fieldKind<int> || kind == &fieldKind<float> || kind == &fieldKind<bool>; }
    float Get() const {
        if (kind == &fieldKind<int>) return static_cast<float>(*reinterpret_cast<int*>(place));
        if (kind == &fieldKind<bool>) return *reinterpret_cast<bool*>(place);
        return *reinterpret_cast<float*>(place);
    }
    void Set(float value) const {
        if (kind == &fieldKind<int>) *reinterpret_cast<int*>(place) = static_cast<int>(value);
        else if (kind == &fieldKind<bool>) *reinterpret_cast<bool*>(place) = value != 0;
        else *reinterpret_cast<float*>(place) = value;
    }
    char* place;
    const FieldKind* kind;
};

}  // namespace

static NumberField Find(Player& hero, std::string_view name) {
    for (const Field& field : hero.Class().describe().fields)
        if (field.name == name)
            if (NumberField number(hero, field); number.IsNumber()) return number;
    throw FormatError(std::string(hero.Class().name) + " has no number field " + std::string(name));
}

void Player::Apply(const FieldChanges& line) {
    const int plusHP = levelPlusHP, plusShield = levelPlusShield;
    for (auto& [name, value, how] : line.changes) {
        using enum FieldChanges::Change::How;
        const NumberField field = Find(*this, name);
        authored.try_emplace(name, field.Get());
        field.Set(how == Adds ? field.Get() + value : how == Multiplies ? field.Get() * value : value);
    }
    if (levelPlusHP != plusHP) HP(hp + levelPlusHP - plusHP);  // what raises the maximum heals as much
    if (levelPlusShield != plusShield) Shield(shield + levelPlusShield - plusShield);
}

void Player::ForgetLevels() {
    for (auto& [name, value] : authored) Find(*this, name).Set(value);
    authored.clear();
}

// ---- Levels and ultimates ----

int Player::Level() const { return services.Progression->playerLevel[playerType]; }
bool Player::HasUltimateA() const { return services.Progression->SelectedUltimateSkillA(playerType); }
bool Player::HasUltimateB() const { return services.Progression->SelectedUltimateSkillB(playerType); }

static const HeroGrowth& GrowthOf(PlayerType type) {
    static const HeroGrowth none;
    const HeroGrowth* found = FindRecord<HeroGrowth>(Name(type));
    return found ? *found : none;
}

void Player::LevelInit() {
    const auto& levels = GrowthOf(playerType).levels;
    for (int i = 0; i < std::min(Level(), static_cast<int>(levels.size())); ++i) Apply(levels[static_cast<std::size_t>(i)]);
    if (HasUltimateA()) UltimateSkillA();
    else if (HasUltimateB()) UltimateSkillB();
    services.Artifacts->Init();
}

void Player::UltimateSkillA() { Apply(GrowthOf(playerType).ultimateA); }
void Player::UltimateSkillB() { Apply(GrowthOf(playerType).ultimateB); }

// ---- The blessings of plus levels ----

void Player::GrantPassive(int index, const std::vector<AlterType>& offered, Saved<int>& chosen, const char* letter) {
    if (index < 0) return;
    if (index < static_cast<int>(offered.size())) {
        const AlterType blessing = offered[static_cast<std::size_t>(index)];
        if (!services.Arcade->IsBanned(blessing)) services.Buffs->AlterOn(blessing);
        return;
    }
    Logger::Warning(fmt::format("Invalid Passive Alter {} selection {} for {}. Resetting.", letter, index, Name(playerType)));
    chosen = -1;
}

void Player::PassiveAlterA() {
    Infomation& profile = *services.Progression;
    GrantPassive(profile.PassiveAlterA(playerType), profile.ProgressData(playerType).passiveAlterA, profile.playerPassiveAlterA[playerType], "A");
}

void Player::PassiveAlterB() {
    Infomation& profile = *services.Progression;
    GrantPassive(profile.PassiveAlterB(playerType), profile.ProgressData(playerType).passiveAlterB, profile.playerPassiveAlterB[playerType], "B");
}
