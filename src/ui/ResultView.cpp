#include "ui/ResultView.h"

#include <fmt/format.h>

#include "data/StringManager.h"
#include "engine/Tween.h"
#include "ui/PriceTag.h"
#include "ui/UIManager.h"
#include "world/SoundManager.h"

COMPONENT(ResultView);

constexpr float fillTime = 1, restTime = 0.4f;  // s, of all bars together, and before them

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
    ahead->SetActive(result.ahead.has_value());
    if (result.ahead) {
        ahead->Child("Text")->Find<Text>()->Set(result.ahead->text);
        const Ref<Object> price = ahead->Child("Price");
        price->SetActive(result.ahead->gold > 0);
        price->Find<PriceTag>()->number->Set(result.ahead->gold);
    }
    filling.Stop();
    Tweens::Kill(*pieces);
    pieces->ThisObject().SetActive(!result.pieces.empty());
    isLast = false;
    Open();
    if (!result.pieces.empty()) filling = Start(Fill(result.pieces, result.stars));
    co_await services.Ui->ShowUntilInput(&ThisObject(), {.pops = true});
}

// Each full bar wins another star.
Routine ResultView::Fill(std::vector<Pieces> bars, int level) {
    float all = 0;
    for (const Pieces& bar : bars) all += static_cast<float>(bar.now - bar.before);
    for (const Pieces& bar : bars) {
        pieces->Range(0, static_cast<float>(bar.most));
        pieces->SetSilently(static_cast<float>(bar.before));
        Refresh();
        if (&bar == &bars.front()) co_await WaitFor{.seconds = restTime, .realTime = true};
        const float seconds = fillTime * static_cast<float>(bar.now - bar.before) / std::max(1.0f, all);
        Tween::Value(*pieces, static_cast<float>(bar.now), seconds).SetUnscaled();
        co_await WaitFor{.seconds = seconds, .realTime = true};
        if (bar.now < bar.most) continue;
        Image& star = *stars.at(static_cast<std::size_t>(level));
        star.sprite = "UI_Star";
        Tween::PunchScale(star.ThisObject(), {0.8f, 0.8f}, 0.4f).SetUnscaled();
        services.Sound->PlayOneShotSFX(services.Sound->playerStarSFX, level++);
    }
    isLast = level == static_cast<int>(stars.size());
}

void ResultView::Refresh() { count->Set(isLast ? services.Strings->GetString("Max") : fmt::format("{}/{}", std::lround(pieces->Value()), std::lround(pieces->maxValue))); }
