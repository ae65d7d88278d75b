#include "ui/ArtifactPanel.h"

#include <fmt/format.h>

#include "engine/Tween.h"
#include "meta/ArtifactKinds.h"
#include "ui/ArtifactTexts.h"
#include "ui/Redraw.h"
#include "ui/UIManager.h"

COMPONENT(ArtifactPanel);

constexpr float glowTime = 2;  // s, there or back

void ArtifactPanel::OnCreated() {
    auto tell = [this](Object& tile, int place, auto info) {
        services.Ui->Get<InfoPopup>().ShowFor(*tile.Find<PointerEvents>(), this, [place, info] {
            services.Artifacts->Look(place);
            return info();
        });
    };
    for (int i = 0; i < ArtifactManager::artifacts; ++i) tell(artifacts->Child(i), i, [i] { return ArtifactInfo(i); });
    for (int i = 0; i < ArtifactManager::stones; ++i) {
        Object& tile = stones->Child(i);
        tell(tile, ArtifactManager::artifacts + i, [i] { return StoneInfo(i); });
        Image& glow = *tile.Child("Glow")->Find<Image>();
        glow.colour = stoneKinds[static_cast<std::size_t>(i)].glow.WithAlpha(0);
        Tween::Fade(glow, 1, glowTime).SetLoops(-1, true);
    }
}

// What it adds stands beside its picture, its level on it. What he hasn't found is only guessed.
static void ShowTile(Object& tile, int place, const std::string& picture, bool isMade, const std::string& level, const RaisedStat& stat, float worth) {
    Image& icon = *tile.Child("Icon")->Find<Image>();
    Show(icon, picture);
    ShowFound(icon, isMade);
    Show(*tile.Child("New"), services.Artifacts->IsNew(place));
    Show(*tile.Child("Sign"), worth > 0);
    Show(*tile.Child("Sign")->Find<Image>(), stat.picture);
    tile.Child("Worth")->Find<Text>()->Set(worth > 0 ? ToldWorth(stat, worth) : "");
    tile.Child("Level")->Find<Text>()->Set(level);
}

void ArtifactPanel::ShowArtifact(int artifact) {
    constexpr RaisedStat chance{"", "UI_Star", RaisedStat::Percent};
    const int level = ArtifactManager::Level(artifact), pieces = ArtifactManager::Pieces(artifact);
    const ArtifactKind& kind = artifactKinds[static_cast<std::size_t>(artifact)];
    const ArtifactGift gift = ArtifactManager::IsFound(artifact) ? kind.giftAt(ArtifactManager::Data(), level) : ArtifactGift();
    Object& tile = artifacts->Child(artifact);
    const bool isStat = gift.adds > 0;
    ShowTile(tile, artifact, ArtifactPicture(artifact + 4), level > 0, ArtifactLevel(level), isStat ? kind.stat : chance, isStat ? gift.adds : gift.chance);
    tile.Child("Pieces")->Find<Text>()->Set(fmt::format("{}/{}", pieces, ArtifactManager::Data().maxPieceCount));
    ShowFound(*tile.Child("Piece")->Find<Image>(), pieces > 0);
}

void ArtifactPanel::ShowStone(int stone) {
    const int level = ArtifactManager::StoneLevel(stone);
    Object& tile = stones->Child(stone);
    ShowTile(tile, ArtifactManager::artifacts + stone, StonePicture(stone), level > 0, level > 0 ? std::to_string(level) : "", stoneKinds[static_cast<std::size_t>(stone)].stat, StoneWorth(stone));
    Show(*tile.Child("Glow"), level > 0 && level == ArtifactManager::HighestStoneLevel());
}

void ArtifactPanel::Refresh() {
    for (int i = 0; i < ArtifactManager::artifacts; ++i) ShowArtifact(i);
    for (int i = 0; i < ArtifactManager::stones; ++i) ShowStone(i);
}
