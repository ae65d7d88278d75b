#include "ui/ArtifactTexts.h"

#include <fmt/format.h>

#include "characters/Player.h"
#include "data/StringManager.h"
#include "flow/GameManager.h"
#include "meta/ArtifactKinds.h"

static std::string Told(const std::string& key, const auto&... values) { return services.Strings->GetString(key, values...); }

std::string ArtifactPicture(int index) { return fmt::format("Item_Artifact{}{}", index % 4 + 1, index < 4 ? "_Piece" : ""); }
std::string StonePicture(int stone) { return std::string("Item_Stone") + static_cast<char>('A' + stone); }

static std::string Digits(const RaisedStat& stat, float value) {
    return services.Strings->Number(value * (stat.unit == RaisedStat::Share ? 100.0 : 1.0)) + (stat.unit == RaisedStat::Points ? "" : "%");
}
std::string ToldWorth(const RaisedStat& stat, float value) { return "+" + Digits(stat, value); }

// ---- Artifacts ----

std::string ArtifactLevel(int level) { return level > 1 ? fmt::format("+{}", level - 1) : ""; }
std::string ArtifactName(int artifact, int level) {
    return Told(fmt::format("Artifact_{}", level > 0 ? artifact + 4 : artifact)) + (level > 1 ? " " : "") + ArtifactLevel(level);
}

std::string ArtifactDoes(int artifact, int level) {
    const ArtifactKind& kind = artifactKinds[static_cast<std::size_t>(artifact)];
    const ArtifactGift gift = kind.giftAt(ArtifactManager::Data(), level);
    std::string text = gift.adds > 0 ? Told(kind.stat.text) + " " + ToldWorth(kind.stat, gift.adds) : "";
    if (level < 1) return text;
    return text.append(text.empty() ? "" : services.Strings->Comma()) + Told(fmt::format("Artifact_{}_Info", artifact + 4), gift.chance, gift.strength);
}

InfoPopup::Info ArtifactInfo(int artifact) {
    const int level = ArtifactManager::Level(artifact);
    if (!ArtifactManager::IsFound(artifact)) return {nullptr, Told("Artifact_Unknwon"), Told("Artifact_Unknwon_Info")};
    return {Sprite(ArtifactPicture(level > 0 ? artifact + 4 : artifact)), ArtifactName(artifact, level), ArtifactDoes(artifact, level)};
}

// ---- Stones ----

float StoneWorth(int stone) {
    const ArtifactStats& now = *services.Artifacts;
    return std::visit([&](auto field) { return static_cast<float>(now.*field - ArtifactStats().*field); }, stoneKinds[static_cast<std::size_t>(stone)].field);
}

std::string StoneName(int stone) { return Told(fmt::format("Stone_{}", stone)); }

std::string StoneDoes(int stone) {
    const StoneKind& kind = stoneKinds[static_cast<std::size_t>(stone)];
    const float each = ArtifactManager::Data().*kind.perLevel * services.Game->CurPlayer()->StoneBonus();
    return Told(fmt::format("Stone_{}_Info", stone), Told(kind.stat.text), Digits(kind.stat, each));
}

InfoPopup::Info StoneInfo(int stone) {
    if (ArtifactManager::StoneLevel(stone) < 1) return {nullptr, Told("Stone_Unknwon"), Told("Stone_Unknwon_Info")};
    const RaisedStat& stat = stoneKinds[static_cast<std::size_t>(stone)].stat;
    return {Sprite(StonePicture(stone)), StoneName(stone), fmt::format("{}\n\n{}\n{} {}", StoneDoes(stone), Told("StoneCurrent"), Told(stat.text), ToldWorth(stat, StoneWorth(stone)))};
}
