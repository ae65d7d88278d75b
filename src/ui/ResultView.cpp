#include "ui/ResultView.h"

#include <fmt/format.h>

#include "engine/Tween.h"
#include "ui/UIManager.h"

COMPONENT(ResultView);

constexpr float fillTime = 0.8f;  // s

Routine ResultView::Show(Result result) {
    above->sprite = result.picture;
    title->Set(result.name);
    news->Key(result.news);
    answer->Key(result.answer);
    about->Set(result.about);
    about->ThisObject().SetActive(!result.about.empty());
    stars[0]->ThisObject().Parent()->SetActive(result.stars >= 0);
    for (int i = 0; i < static_cast<int>(stars.size()); ++i) stars[static_cast<std::size_t>(i)]->sprite = i < result.plusStars ? "UI_StarPlus" : i < result.stars ? "UI_Star" : "UI_StarEmpty";
    for (std::size_t i = 0; i < facts.size(); ++i) {
        facts[i]->SetActive(i < result.facts.size());
        if (!facts[i]->ActiveSelf()) continue;
        facts[i]->Child("Sign")->Find<Image>()->sprite = result.facts[i].picture;
        facts[i]->Child("Text")->Find<Text>()->Set(result.facts[i].text);
    }
    pieces->ThisObject().SetActive(result.pieces.most > 0);
    pieces->Range(0, static_cast<float>(result.pieces.most));
    pieces->SetSilently(static_cast<float>(result.pieces.before));
    Tweens::Kill(*pieces);
    Tween::Value(*pieces, static_cast<float>(result.pieces.now), fillTime).SetDelay(0.4f).SetUnscaled();
    co_await services.Ui->ShowUntilInput(&ThisObject(), {.pops = true});
}

void ResultView::Refresh() { count->Set(fmt::format("{} / {}", std::lround(pieces->Value()), std::lround(pieces->maxValue))); }
