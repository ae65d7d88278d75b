#include "ui/InfoPopup.h"

#include "characters/Player.h"
#include "characters/SwipeDetector.h"
#include "data/Fill.h"
#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "engine/Clock.h"
#include "engine/draw/Camera.h"
#include "flow/GameManager.h"
#include "ui/OfferPlate.h"
#include "ui/UIManager.h"

COMPONENT(InfoPopup);
COMPONENT(InfoIcon);

void InfoPopup::Show(const Sprite& picture, const std::string& name, const std::string& info) {
    closing.Stop();
    endsByTwoFingers = unread.empty();         // else it would take along what he hasn't read yet
    Fill({picture, name, info});
    Raise(0);
    Open();
    ThisObject().SetAsLastSibling();           // also over a window that has opened since it did
}

void InfoPopup::OnDisabled() {
    unread.clear();
    told = 0;
    Popup::OnDisabled();
}

void InfoPopup::Fill(const Info& what) {
    icon->sprite = what.picture;
    icon->ThisObject().SetActive(bool(what.picture));
    title->Set(what.name);
    text->Set(what.text);
}

void InfoPopup::ShowFor(PointerEvents& element, const Mortal* owner, std::function<Info()> ask) {
    element.Replace(PointerEvents::Enter, owner, [popup = Ref(this), ask = std::move(ask)](const Pointer&) {
        const auto [picture, name, info] = ask();
        popup->Show(picture, name, info);
        popup->opened = Clock::unscaledTime;
    });
    element.Replace(PointerEvents::Exit, owner, [popup = Ref(this), place = element.Beside<RectTransform>()](const Pointer& touch) {
        constexpr double tap = 0.3;            // s
        constexpr float swipe = 7;             // units, from which on he leads the hero
        if (!popup || popup->closing.IsRunning()) return;  // what he has got meanwhile stands there now, and goes by itself
        const Canvas* canvas = place ? Canvas::Of(place->ThisObject()) : nullptr;
        const bool isStill = canvas && !touch.isScrolling && Distance(touch.position, touch.start) < swipe * canvas->Scale();
        const bool isTap = isStill && touch.isLifted && Clock::unscaledTime < popup->opened + tap;
        const bool isAsked = isTap && !services.Input->StepsOn();
        isAsked || !popup->unread.empty() ? void(popup->closing = popup->Start(popup->CloseSoon(isAsked ? place : nullptr))) : popup->Close();
    });
}

void InfoPopup::ShowBriefly(const Info& what) {
    unread.push_back(what);                    // until he has read it, or a swipe that begins on an icon would end it
    endsByTwoFingers = false;                  // two thumbs play on
    if (closing.IsRunning()) return;
    Show(what.picture, what.name, what.text);
    closing = Start(CloseSoon());
}

// A window that has opened since lies over it, or he is on his way to the next room. Behind that he reads nothing, so it waits.
bool InfoPopup::IsCovered() const {
    if (services.Game->IsCovered()) return true;
    const Ref<Object> window = services.Ui->TopPopup();
    return window && window->Parent() == ThisObject().Parent() && window->SiblingIndex() > ThisObject().SiblingIndex();
}

void InfoPopup::Raise(float by) {
    RectTransform& window = *Beside<RectTransform>();
    window.AnchoredPosition(window.AnchoredPosition() + Vec2{0, by - std::exchange(raised, by)});
}

// It has two places, so far apart that he is in sight at one of them wherever he stands.
void InfoPopup::GiveWay() {
    constexpr float head = 1.1f, feet = -0.3f;  // cells, from where he stands. The camera follows a frame later, so it isn't quite all of him
    constexpr float upperBand = 25;            // units, where the display lies
    const auto hero = services.Game->CurPlayer();
    const auto& camera = services.Game->mainCamera;
    if (!hero || !camera) return;
    const Canvas& canvas = *Canvas::Of(ThisObject());
    auto height = [&](float cells) { return canvas.ToCanvas(camera->ToScreen(hero->ThisObject().Position() + Vec2{0, cells})).y; };
    const float top = height(head), bottom = height(feet), size = Beside<RectTransform>()->Rect().size.y;
    const float usual = Beside<RectTransform>()->WorldRect().Centre().y - raised;
    const float most = RectTransform::Of(canvas.ThisObject())->WorldRect().Max().y - upperBand - size / 2 - usual;
    const float other = raised > 0 ? 0 : std::min(size + top - bottom, most);
    auto hides = [&](float by) { return top > usual + by - size / 2 && bottom < usual + by + size / 2; };
    if (hides(raised) && !hides(other)) Raise(other);
}

// What he has touched to read of it takes its words along. A fight is hidden by it, and so is what altars and gates offer: there
// he gets a glance, and none at what comes from the last room. While his finger is on an icon, he reads on.
Routine InfoPopup::Read(Ref<Map> room, Ref<RectTransform> touched) {
    constexpr double glance = 3;               // s
    const double whole = std::max(glance, ReadingTime(title->Get() + text->Get()));
    auto lasts = [whole, room] {
        const auto& now = services.Grid->curMap;
        const bool hides = now && (now->HasFoes() || IsShown(&services.Ui->Get<OfferPlate>().ThisObject()));
        return !hides ? whole : now == room ? glance : 0;
    };
    double asked = 0, &seen = touched ? asked : told;
    for (; seen < lasts() && (!touched || touched->ThisObject().IsActive()); co_await NextFrame) {
        if (!IsCovered()) seen += Clock::unscaledDelta;
        if (!touched) GiveWay();
    }
    seen = 0;
}

Routine InfoPopup::CloseSoon(Ref<RectTransform> touched) {
    const Ref<Map> room = services.Grid->curMap;
    if (touched) {
        if (std::erase_if(unread, [this](const Info& what) { return what.name == title->Get(); })) told = 0;
        co_await Read(room, touched);
    }
    for (; !unread.empty(); unread.pop_front()) {
        Fill(unread.front());
        Interface::Settle(ThisObject());       // its height says whom it hides
        co_await Read(room);
    }
    Close();
}

void InfoIcon::OnFirstFrame() {
    services.Ui->Get<InfoPopup>().ShowFor(*Beside<PointerEvents>(), this, [what = of, picture = Beside<Image>()->sprite] {
        return InfoPopup::Info{picture, services.Strings->GetString(what), services.Strings->GetString(what + "_Info")};
    });
}
