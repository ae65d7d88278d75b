#include "ui/OfferPlate.h"

#include "dungeon/GridManager.h"
#include "engine/Tween.h"
#include "engine/draw/Camera.h"
#include "flow/GameManager.h"
#include "ui/IconEffects.h"
#include "ui/Redraw.h"
#include "ui/UIManager.h"

COMPONENT(OfferPlate);

constexpr float fadeTime = 0.3f;                      // s
constexpr float upperBand = 25, lowerBand = 71;       // units at the edges, where the display and the pad lie
constexpr float gap = 2;                              // units, to what it tells of
constexpr float farAlpha = 0.6f;
constexpr float leastScale = 0.85f;                   // of a plate that has too little room: letters are no smaller than notes

void OfferPlate::Tell(std::vector<Offer> told, Heights nearOnes, std::optional<Heights> all) {
    near = nearOnes, whole = all.value_or(near), room = services.Grid->curMap;
    if (told == shown) return;
    shown = std::move(told);
    ShowCopies(*offers, static_cast<int>(shown.size()));
    for (int i = 0; const auto& [what, more, isNear] : shown) {
        Object& row = offers->Child(i++);
        row.Find<CanvasGroup>()->alpha = isNear ? 1 : farAlpha;
        row.FindBelow<Image>()->sprite = what.picture;
        const auto texts = row.AllBelow<Text>();
        texts[0]->Set(what.name), texts[1]->Set(what.text), texts[2]->Set(more);
        Show(texts[1]->ThisObject(), !what.text.empty());
        Show(texts[2]->ThisObject(), !more.empty());
    }
    ThisObject().SetActive(true);
    Object& effects = services.Ui->Get<IconEffects>().ThisObject();
    if (effects.SiblingIndex() > ThisObject().SiblingIndex()) effects.SetSiblingIndex(ThisObject().SiblingIndex());  // they hide none of it
    Interface::Settle(plate->ThisObject());
    GiveWay();
    Tweens::Kill(*group);
    Tween::Fade(*group, 1, fadeTime);
}

bool OfferPlate::Says(const std::string& more) const { return std::ranges::find(shown, more, &Offer::more) != shown.end(); }

void OfferPlate::Close() {
    if (shown.empty()) return;
    shown.clear();
    Tweens::Kill(*group);
    Tween::Fade(*group, 0, fadeTime).OnComplete(this, [this] { ThisObject().SetActive(false); });
}

void OfferPlate::OnTick() {
    if (room == services.Grid->curMap) return GiveWay();
    Close();
    Tweens::Kill(*group, true);  // behind the curtain: it isn't seen in the next room
}

void OfferPlate::GiveWay() {
    const Canvas& canvas = *Canvas::Of(ThisObject());
    auto height = [&](float y) { return canvas.ToCanvas(services.Game->mainCamera->ToScreen({0, y})).y; };
    const Rectangle all = RectTransform::Of(ThisObject())->WorldRect();
    const float top = all.Max().y - upperBand, bottom = all.min.y + lowerBand, size = plate->Rect().size.y;
    struct Space { float above, below; float Most() const { return std::max(above, below); } };
    auto beside = [&](const Heights& sight) { return Space{top - height(sight.high) - gap, height(sight.low) - gap - bottom}; };
    const Space space = beside(beside(whole).Most() < size * leastScale ? near : whole);
    const float scale = std::clamp(space.Most() / std::max(size, 1.0f), leastScale, 1.0f), half = size * scale / 2;
    const float wanted = space.above > space.below ? top - space.above + half : bottom + space.below - half;
    plate->ThisObject().LocalScale(scale);
    plate->AnchoredPosition({0, std::clamp(wanted, bottom + half, std::max(bottom + half, top - half)) - all.Centre().y});
}
