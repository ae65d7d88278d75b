#include "ui/LevelPanel.h"

#include <fmt/format.h>

#include "characters/Player.h"
#include "flow/GameManager.h"
#include "meta/Infomation.h"

COMPONENT(LevelPanel);

static const Color expSliderColor[] = {Color::Hex(0xa1ef79), Color::Hex(0xffce00)};  // on the way, full

void LevelPanel::OnCreated() {
    auto& touch = ThisObject().Add<PointerEvents>();
    touch.Listen(PointerEvents::Enter, this, [this](const Pointer&) { expBalloon->SetActive(true); });
    touch.Listen(PointerEvents::Exit, this, [this](const Pointer&) { expBalloon->SetActive(false); });
}

// Pieces lead to the first levels, experience to the further ones.
void LevelPanel::Refresh() {
    const Infomation& profile = *services.Progression;
    const PlayerType hero = services.Game->selectedPlayerType;
    const int level = profile.playerLevel[hero], plusLevel = profile.playerPlusLevel[hero];
    int value = 0, most = 0;
    if (level < Infomation::maxLevel) {
        value = profile.playerPiece[hero], most = Infomation::playerMaxPiece[std::max(level, 0)];
    } else {
        most = Infomation::playerPlusLevelNeedExp[std::min(plusLevel, Infomation::maxPlusLevel - 1)];
        value = plusLevel < Infomation::maxPlusLevel ? profile.playerPlusExperience[hero] : most;
    }
    playerLevelText->Set(fmt::format("{:02}", level < Infomation::maxLevel ? level : level + plusLevel));
    expSlider->Range(0, static_cast<float>(most));
    expSlider->SetSilently(static_cast<float>(value));
    expSliderBar->colour = expSliderColor[value == most];
    expBalloonText->Set(fmt::format("{}/{}", value, most));
}
