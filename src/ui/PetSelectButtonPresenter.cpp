#include "ui/PetSelectButtonPresenter.h"

namespace {

bool NameHas(const Object& object, std::string_view part) {
    std::string name = object.name;
    for (char& c : name) c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
    return name.find(part) != name.npos;
}

void SetCanvasGroup(const Ref<CanvasGroup>& group, float alpha, bool interactive) {
    if (!group) return;
    group->alpha = alpha;
    group->blocksTouches = interactive;
}

Object& FindActualButton(Object& root) {
    for (Object* child : root.Children())
        if (NameHas(*child, "petselectbtn") && !NameHas(*child, "lock") && !NameHas(*child, "text")) return *child;
    return root;
}

}  // namespace

PetSelectButtonPresenter::PetSelectButtonPresenter(Ref<Object> buttonRoot, Ref<RectTransform> buttonRect,
                                                   Ref<CanvasGroup> buttonCanvasGroup, Ref<CanvasGroup> lockCanvasGroup)
    : buttonRoot(buttonRoot), buttonRect(buttonRect), buttonCanvasGroup(buttonCanvasGroup), lockCanvasGroup(lockCanvasGroup) {}

void PetSelectButtonPresenter::CacheLockedLayout() {
    if (lockedLayout || !buttonRect) return;
    lockedLayout = {buttonRect->anchorMin, buttonRect->anchorMax, buttonRect->pivot, buttonRect->at, buttonRect->size,
                    buttonRect->ThisObject().LocalScale()};
}

void PetSelectButtonPresenter::SetUnlocked(bool isUnlocked, Ref<RectTransform> lockReference, Ref<Object> unlockedButtonRoot,
                                           Ref<Object> fallbackLockObject) {
    if (!buttonRoot) return;
    if (isUnlocked) {
        AlignUnlockedButton(unlockedButtonRoot, lockReference);
        HideEmbeddedLock();
    } else {
        RestoreLockedLayout();
    }
    SetCanvasGroup(buttonCanvasGroup, isUnlocked ? 1.0f : 0.0f, isUnlocked);
    SetCanvasGroup(lockCanvasGroup, isUnlocked ? 0.0f : 1.0f, !isUnlocked);
    if (lockReference) lockReference->ThisObject().SetActive(!isUnlocked);
    else if (fallbackLockObject) fallbackLockObject->SetActive(!isUnlocked);
    buttonRoot->SetActive(true);
}

void PetSelectButtonPresenter::AlignUnlockedButton(const Ref<Object>& unlockedButtonRoot, const Ref<RectTransform>& lockReference) {
    if (!unlockedButtonRoot) return;
    Ref<RectTransform> button = FindActualButton(*unlockedButtonRoot).Find<RectTransform>();
    if (!button) return;
    if (lockReference) {
        button->Anchors(lockReference->anchorMin, lockReference->anchorMax);
        button->pivot = lockReference->pivot;
    }
    button->AnchoredPosition(lockReference ? lockReference->AnchoredPosition() : Vec2{});
}

// The lock that is a part of the button: the child called so, else the second one.
void PetSelectButtonPresenter::HideEmbeddedLock() const {
    auto children = buttonRoot->Children();
    auto named = std::ranges::find_if(children, [](Object* child) { return NameHas(*child, "lock"); });
    Object* lock = named != children.end() ? *named : children.size() > 1 ? children[1] : nullptr;
    if (!lock) return;
    lock->SetActive(false);
    SetCanvasGroup(lock->Find<CanvasGroup>(), 0, false);
}

void PetSelectButtonPresenter::RestoreLockedLayout() const {
    if (!lockedLayout || !buttonRect) return;
    buttonRect->Anchors(lockedLayout->anchorMin, lockedLayout->anchorMax);
    buttonRect->pivot = lockedLayout->pivot;
    buttonRect->SizeDelta(lockedLayout->size);
    buttonRect->AnchoredPosition(lockedLayout->at);
    buttonRect->ThisObject().LocalScale(lockedLayout->scale);
}
