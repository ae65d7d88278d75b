#include "dungeon/LockText.h"

#include "engine/Tween.h"
#include "world/SoundManager.h"

void ShowLockText(Ref<Object> text) {
    services.Sound->PlayOneShotSFX(services.Sound->doorLockSFX);
    if (!text || text->ActiveSelf()) return;
    text->SetActive(true);
    Tweens::Kill(text);
    text->LocalPosition({0, 0.8f});
    Tween::LocalMoveY(*text, 1, 1).OnComplete([text] { text->SetActive(false); });
}
