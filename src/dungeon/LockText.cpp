#include "dungeon/LockText.h"

#include "characters/Player.h"
#include "data/StringManager.h"
#include "flow/GameManager.h"
#include "world/SoundManager.h"

void SayShut(const std::string& textKey) {
    services.Sound->PlayOneShotSFX(services.Sound->doorLockSFX);
    services.Game->CurPlayer()->Say(services.Strings->GetString(textKey));
}
