#include "engine/ObjectReader.h"
#include "engine/ui/Elements.h"
#include "ui/UIManager.h"

COMPONENT(Panel);
COMPONENT(Popup);

Panel::Panel() {
    std::erase_if(all, [](auto& panel) { return !panel; });
    all.push_back(this);
}

static const ShortElement element("popup", "RectTransform, CanvasGroup, Image takesTouches=true", [](Loading& loading, Value& popup, bool isNew) {
    if (isNew && !popup.Part("class")) SetAttribute(popup, "class", "Popup");
    PrepareElement(loading, popup, isNew);
});

void Popup::Open() { services.Ui->OpenPopup(ThisObject(), frame ? *frame : ThisObject()); }
void Popup::Close() { services.Ui->ClosePopup(ThisObject(), frame ? *frame : ThisObject()); }
