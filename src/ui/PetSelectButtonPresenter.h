#pragma once

#include "engine/ui/Canvas.h"

// Switches the camp's pet button between locked and unlocked, each in its own place.
class PetSelectButtonPresenter {
public:
    PetSelectButtonPresenter(Ref<Object> buttonRoot, Ref<RectTransform> buttonRect, Ref<CanvasGroup> buttonCanvasGroup,
                             Ref<CanvasGroup> lockCanvasGroup);
    void CacheLockedLayout();  // while the button still looks locked
    void SetUnlocked(bool isUnlocked, Ref<RectTransform> lockReference, Ref<Object> unlockedButtonRoot, Ref<Object> fallbackLockObject);

private:
    struct Layout {
        Vec2 anchorMin, anchorMax, pivot, at, size, scale;
    };
    void RestoreLockedLayout() const;
    static void AlignUnlockedButton(const Ref<Object>& unlockedButtonRoot, const Ref<RectTransform>& lockReference);
    void HideEmbeddedLock() const;

    Ref<Object> buttonRoot;
    Ref<RectTransform> buttonRect;
    Ref<CanvasGroup> buttonCanvasGroup, lockCanvasGroup;
    std::optional<Layout> lockedLayout;
};
