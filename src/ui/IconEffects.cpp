#include "ui/IconEffects.h"

#include "data/Pictures.h"
#include "engine/Tween.h"
#include "engine/draw/Camera.h"
#include "ui/BlessingRow.h"
#include "ui/OfferPlate.h"
#include "ui/UIManager.h"

COMPONENT(IconEffects);

constexpr float growTime = 0.5f, flashTime = 0.3f, burnTime = 1;       // s
constexpr float liftTime = 0.25f, flyTime = 0.45f;                     // s
constexpr float middleHeight = 22, besides = 26;                       // units above the middle; from one to the next
constexpr float unburnt = 0.25f, burnt = 0.6f;                         // of the material "Dissolve"

Object& IconEffects::Copy(Vec2 place) {
    if (!services.Ui->Get<OfferPlate>().ThisObject().ActiveSelf()) ThisObject().SetAsLastSibling();  // over windows that were opened since
    Object* idle = nullptr;
    for (Object* icon : icons->Children())
        if (!icon->ActiveSelf() && icon->SiblingIndex() > 0) idle = icon;
    Object& copy = idle ? *idle : icons->Child(0).CopyInactive(&*icons);
    copy.SetActive(true);
    copy.Position(place);
    return copy;
}

// The first place in the middle where none plays.
Vec2 IconEffects::FreeMiddle() const {
    const Vec2 middle = icons->Position() + Vec2{0, middleHeight};
    for (int i = 0;; ++i) {
        const Vec2 place = middle + Vec2{besides * static_cast<float>(i % 2 ? (i + 1) / 2 : -i / 2), 0};
        if (i > 4 || std::ranges::none_of(icons->Children(), [&](Object* icon) { return icon->ActiveSelf() && (icon->Position() - place).Length() < 1; })) return place;
    }
}

void IconEffects::ShowAtWork(Kind kind, const std::vector<int>& slots) {
    PlayInMiddle(PictureOf(kind));
    Start(ShowOverRow(kind, slots));
}

void IconEffects::PlayInMiddle(const Sprite& icon) { Start(Play(&Copy(FreeMiddle()), icon, {1.5f, 2, 2.5f})); }

Routine IconEffects::ShowOverRow(Kind kind, std::vector<int> slots) {
    co_await EndOfFrame;                                               // it may have come just now
    if (services.Ui->HasOpenPopup()) co_return;                        // which lies over the row
    BlessingRow& row = services.Ui->Get<BlessingRow>();
    row.Refresh();
    Interface::Settle(*row.icons);                                     // one that has just come has no place yet
    auto flash = [&](const Ref<Object>& icon) { if (icon) Start(Play(&Copy(RectTransform::Of(*icon)->WorldRect().Centre()), PictureOf(kind), {0.5f, 1, 1.5f})); };
    if (slots.empty()) flash(row.IconOf(kind));
    for (int slot : slots) flash(row.IconAt(slot));
}

// It grows in, swells and fades, while a second picture of it flashes in its place.
Routine IconEffects::Play(Ref<Object> copy, Sprite icon, Growth growth) {
    Object &swelling = copy->Child(0), &flash = copy->Child(1);
    Image &picture = *swelling.Find<Image>(), &second = *flash.Find<Image>();
    picture.sprite = second.sprite = icon;
    picture.material = nullptr;
    picture.colour = clear;
    second.colour = white;
    swelling.LocalScale(growth.from);
    flash.LocalScale(growth.to);
    flash.SetActive(false);
    Tween::Colour(picture, white, growTime);
    co_await Tween::Scale(swelling, growth.to, growTime).SetEase(Ease::Linear).Finished();
    flash.SetActive(true);
    Tween::Fade(picture, 0, growTime);
    co_await Tween::Scale(swelling, growth.beyond, growTime).SetEase(Ease::Linear).Finished();
    co_await Tween::Fade(second, 0, flashTime).Finished();
    copy->SetActive(false);
}

void IconEffects::Burn(const std::string& icon, const std::string& next, float aside) { Start(BurnAt(icons->Position() + Vec2{aside, middleHeight}, icon, next)); }

Routine IconEffects::BurnAt(Vec2 place, std::string icon, std::string next) {
    Start(Dissolve(&Copy(place), Sprite(icon), true));
    if (next.empty()) co_return;
    co_await Seconds(1);
    Start(Dissolve(&Copy(place), Sprite(next), false));
}

Routine IconEffects::Dissolve(Ref<Object> copy, Sprite icon, bool away) {
    Object& burning = copy->Child(0);
    Image& picture = *burning.Find<Image>();
    copy->Child(1).SetActive(false);
    picture.sprite = icon;
    picture.colour = clear;
    picture.material = Material::Named("Dissolve")->Copy();
    picture.material->Number("Burn_Value", away ? unburnt : burnt);
    burning.LocalScale(1.5f);
    Tween::Colour(picture, white, growTime);
    co_await Tween::Scale(burning, 2, growTime).SetEase(Ease::Linear).Finished();
    co_await Tween::Number(*picture.material, "Burn_Value", away ? burnt : unburnt, burnTime).Finished();
    copy->SetActive(false);
}

std::optional<Vec2> IconEffects::OnCanvas(Vec2 place) const {
    const auto camera = Camera::Main();
    if (!camera) return std::nullopt;
    return Canvas::Of(*icons)->ToCanvas(camera->ToScreen(place));
}

void IconEffects::Collect(const Sprite& icon, Vec2 place, const Object& counter, int count) {
    const auto from = OnCanvas(place);
    const Vec2 to = RectTransform::Of(counter.Child(1))->WorldRect().Centre();  // its picture, beside the number
    for (int i = 0; from && i < count; ++i) Start(Fly(&Copy(*from), icon, to, 0.06 * i));
}

void IconEffects::HandOver(Kind kind, Vec2 place) {
    if (const auto from = OnCanvas(place)) Start(FlyIntoRow(kind, *from));
}

Routine IconEffects::FlyIntoRow(Kind kind, Vec2 from) {
    co_await EndOfFrame;                                               // what it completes has come, too
    BlessingRow& row = services.Ui->Get<BlessingRow>();
    const Ref<Object> icon = row.Reveal(kind);
    if (!icon) co_return;
    const Vec2 to = RectTransform::Of(*icon)->WorldRect().Centre();
    Ref<Image> held = icon->Find<Image>();
    held->colour = clear;                                              // until it arrives
    Ref<Object> copy = &Copy(from);
    Object& flying = copy->Child(0);
    Image& picture = *flying.Find<Image>();
    copy->Child(1).SetActive(false);
    picture.sprite = PictureOf(kind);
    picture.material = nullptr;
    picture.colour = white;
    flying.LocalScale(1);
    co_await Tween::Scale(flying, 1.8f, liftTime).SetEase(Ease::OutBack).Finished();
    ThisObject().SetAsLastSibling();                                   // over the menu, where the row lies
    Tween::Scale(flying, 1, flyTime).SetEase(Ease::InQuad);
    co_await Tween::Move(*copy, to, flyTime).SetEase(Ease::InQuad).Finished();
    copy->SetActive(false);
    if (!held) co_return;
    held->colour = white;
    Tween::PunchScale(held->ThisObject(), {0.4f, 0.4f}, 0.3f, 1);
}

Routine IconEffects::Fly(Ref<Object> copy, Sprite icon, Vec2 to, double delay) {
    Object& flying = copy->Child(0);
    Image& picture = *flying.Find<Image>();
    copy->Child(1).SetActive(false);
    picture.sprite = icon;
    picture.material = nullptr;
    picture.colour = clear;
    flying.LocalScale(0.7f);
    co_await Seconds(delay);
    picture.colour = white;
    co_await Tween::Move(*copy, to, 0.45f).SetEase(Ease::InQuad).Finished();
    copy->SetActive(false);
}
