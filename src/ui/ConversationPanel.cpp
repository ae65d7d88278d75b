#include "ui/ConversationPanel.h"

#include "data/StringManager.h"
#include "data/TextController.h"
#include "engine/Clock.h"
#include "engine/Tween.h"
#include "framework/PelkorInput.h"
#include "ui/UIManager.h"

COMPONENT(ConversationPanel);

constexpr float riseTime = 0.617f;             // s
constexpr float hidden = -94, standing = 50;   // canvas units, of who speaks

RoutineHandle ConversationPanel::Open(const Sprite& who, const std::string& name, std::vector<std::string> lines) {
    ThisObject().SetActive(true);
    ThisObject().SetAsLastSibling();
    npcIllustImage->sprite = who;
    npcNameText->Key(name);
    npcChatText->Set("");
    return Start(Talk(std::move(lines)));
}

Routine ConversationPanel::Talk(std::vector<std::string> lines) {
    RectTransform& speaker = *npcIllustImage->Beside<RectTransform>();
    npcChatObject->alpha = 0;
    speaker.AnchoredPosition({0, hidden});
    services.Ui->FadeInCommonDim({.alpha = 0.6f});
    Tween::AnchoredMoveY(speaker, standing, riseTime).SetEase(Ease::OutBack);
    co_await Seconds(riseTime);
    Tween::Fade(*npcChatObject, 1, 0.15f);
    for (const std::string& line : lines) co_await Say(services.Strings->GetString(line));
    Tween::Fade(*npcChatObject, 0, 0.15f);
    services.Ui->FadeOutCommonDim();
    Tween::AnchoredMoveY(speaker, hidden, riseTime).SetEase(Ease::InQuad);
    co_await Seconds(riseTime);
    ThisObject().SetActive(false);
}

// A touch in the middle of the line skips the rest of it. Who doesn't touch has time to read it.
Routine ConversationPanel::Say(std::string line) {
    const double start = Clock::RealTime();
    co_await services.Texts->TextControl(npcChatText, {line});
    const double typing = services.Texts->intervalForCharacterDisplay * npcChatText->Characters(), spent = Clock::RealTime() - start;
    if (spent < typing) co_return;
    const double end = Clock::RealTime() + 1 + typing / 2;
    co_await Until([end] { return Clock::RealTime() > end || PelkorInput::AnyInputIsPressed(); });
    co_await While([] { return PelkorInput::AnyInputIsPressed(); });
}
