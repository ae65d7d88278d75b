#include "ui/InfoPopup.h"

#include "data/StringManager.h"
#include "engine/Clock.h"
#include "ui/UIManager.h"

COMPONENT(InfoPopup);
COMPONENT(InfoIcon);

void InfoPopup::Show(const Sprite& picture, const std::string& name, const std::string& info) {
    closing.Stop();
    icon->sprite = picture;
    icon->ThisObject().SetActive(bool(picture));
    title->Set(name);
    text->Set(info);
    Open();
}

void InfoPopup::ShowFor(PointerEvents& element, const Mortal* owner, std::function<Info()> ask) {
    element.Replace(PointerEvents::Enter, owner, [popup = Ref(this), ask = std::move(ask)](const Pointer&) {
        const auto [picture, name, info] = ask();
        popup->Show(picture, name, info);
        popup->opened = Clock::unscaledTime;
    });
    element.Replace(PointerEvents::Exit, owner, [popup = Ref(this), place = element.Beside<RectTransform>()](const Pointer& touch) {
        constexpr double tap = 0.3;            // s
        if (!popup) return;
        const bool isTap = place && place->Contains(Canvas::Of(place->ThisObject())->ToCanvas(touch.position)) && Clock::unscaledTime < popup->opened + tap;
        isTap ? void(popup->closing = popup->Start(popup->CloseSoon())) : popup->Close();
    });
}

void InfoPopup::ShowBriefly(const Info& what) {
    Show(what.picture, what.name, what.text);
    closing = Start(CloseSoon());
}

Routine InfoPopup::CloseSoon() {
    constexpr float seconds = 3;               // to read it while he walks
    co_await RealSeconds(seconds);
    Close();
}

void InfoIcon::OnFirstFrame() {
    services.Ui->Get<InfoPopup>().ShowFor(*Beside<PointerEvents>(), this, [what = of, picture = Beside<Image>()->sprite] {
        return InfoPopup::Info{picture, services.Strings->GetString(what), services.Strings->GetString(what + "_Info")};
    });
}
