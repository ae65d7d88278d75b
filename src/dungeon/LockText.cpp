#include "dungeon/LockText.h"

#include "engine/Tween.h"
#include "world/SoundManager.h"

void ShowLockText(Ref<Object> text, const LockRise& rise) {
    services.Sound->PlayOneShotSFX(services.Sound->doorLockSFX);
    if (!text || text->ActiveSelf()) return;
    text->SetActive(true);
    Tweens::Kill(text);
    text->LocalPosition({0, rise.from});
    Tween::LocalMoveY(*text, rise.to, rise.seconds).OnComplete([text] { text->SetActive(false); });
}
