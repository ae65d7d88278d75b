#include "ui/Banner.h"

#include "characters/Player.h"
#include "data/StringManager.h"
#include "engine/Clock.h"
#include "engine/Tween.h"
#include "engine/draw/Camera.h"
#include "flow/GameManager.h"
#include "ui/OfferPlate.h"
#include "ui/UIManager.h"

COMPONENT(Banner);

constexpr float slideTime = 0.3f, readingTime = 3;  // s

void Banner::Tell(const News& news) {
    waiting.push_back(news);
    if (waiting.size() == 1) Start(Show());
}

// A window lies there, or the plate of an altar, which can reach down so far, or the hero comes in there: some doors are on the left.
bool Banner::IsPlaceTaken() const {
    const Rectangle place = RectTransform::Of(ThisObject())->WorldRect();
    const OfferPlate& offers = services.Ui->Get<OfferPlate>();
    const bool isOffered = IsShown(&offers.ThisObject()) && offers.plate->WorldRect().min.y < place.Max().y;
    const auto hero = services.Game->CurPlayer();
    const auto& camera = services.Game->mainCamera;
    const bool hidesHim = hero && camera && place.Contains(Canvas::Of(ThisObject())->ToCanvas(camera->ToScreen(hero->ThisObject().Position())));
    return isOffered || hidesHim || services.Ui->HasOpenPopup();
}

Routine Banner::Show() {
    while (!waiting.empty()) {
        InfoPopup& more = services.Ui->Get<InfoPopup>();
        co_await While([this, &more] { return IsShown(&more.ThisObject()) || IsPlaceTaken(); });  // he reads what he has got, or can get
        const auto& [key, what, steps, isStillSo] = waiting.front();
        if (!isStillSo()) {
            waiting.pop_front();
            continue;
        }
        picture->sprite = what.picture;
        heading->Set(services.Strings->GetString(key));
        title->Set(what.name);
        for (int i = 0; i < marks->ChildCount(); ++i) marks->Child(i).SetActive(i < steps);
        more.ShowFor(*strip->ThisObject().Find<PointerEvents>(), this, [what] { return what; });
        strip->ThisObject().SetActive(true);
        const float away = -strip->Rect().size.x;
        co_await Tween::AnchoredMoveX(*strip, 0, slideTime).From(away).Finished();
        float left = readingTime;
        for (; left > 0 && isStillSo() && !IsPlaceTaken(); co_await NextFrame) {
            if (IsShown(&more.ThisObject())) left = readingTime;
            else if (!services.Game->IsCovered()) left -= Clock::delta;
        }
        co_await Tween::AnchoredMoveX(*strip, away, slideTime).Finished();
        strip->ThisObject().SetActive(false);
        if (left <= 0) waiting.pop_front();  // else it comes again
    }
}
