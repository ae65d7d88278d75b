#include "world/DamageMeter.h"

#include "data/StringManager.h"
#include "engine/Clock.h"
#include "engine/Tween.h"
#include "flow/GameManager.h"
#include "framework/Managers.h"

COMPONENT(DamageMeter);

constexpr double patience = 3;                 // s, without a hit: it is over. Older hits don't count any more
constexpr float low = 1.5f, shown = 1.7f, high = 1.9f;  // units over the dummy

void DamageMeter::OnDisabled() {  // the hero has left the camp
    hits.clear();
    text->ThisObject().SetActive(false);
}

void DamageMeter::Record(int damage) {
    const PlayerType striker = services.Game->selectedPlayerType;
    const bool isNew = hits.empty() || Clock::time - hits.back().time >= patience || hero != striker;
    if (isNew) hits.clear();
    hero = striker;
    if (hits.empty() || hits.back().time != Clock::time) hits.push_back({Clock::time, 0});
    hits.back().damage += damage;
    while (hits.size() > 2 && Clock::time - hits.front().time > patience) hits.erase(hits.begin());
    if (isNew) measuring.Stop(), measuring = Start(Measure());
}

// The first hit only starts the clock, unless it is the only one.
double DamageMeter::PerSecond() const {
    double sum = 0;
    for (std::size_t i = 1; i < hits.size(); ++i) sum += static_cast<double>(hits[i].damage);
    return sum > 0 ? sum / (hits.back().time - hits.front().time) : static_cast<double>(hits.front().damage);
}

void DamageMeter::Write() const {
    text->Text(services.Strings->GetString("DPS", services.Strings->GetString(std::string(Name(hero))), std::round(PerSecond() * 10) / 10));
}

Routine DamageMeter::Measure() {
    Object& label = text->ThisObject();
    Tweens::Kill(label);
    label.SetActive(true);
    label.LocalPosition({0, low});
    Tween::LocalMoveY(label, shown, 1);
    for (; Clock::time - hits.back().time < patience; co_await Seconds(0.1f)) Write();
    hits.clear();
    co_await Tween::LocalMoveY(label, high, 1).Finished();
    label.SetActive(false);
}
