#include "dungeon/LockText.h"

#include "characters/Player.h"
#include "data/MonsterTypes.h"
#include "data/StringManager.h"
#include "flow/GameManager.h"
#include "ui/OfferPlate.h"
#include "ui/UIManager.h"
#include "world/SoundManager.h"

static void Refuse(const std::string& why) {
    services.Sound->PlayOneShotSFX(services.Sound->doorLockSFX);
    if (!services.Ui->hud || !services.Ui->Get<OfferPlate>().Says(why)) services.Game->CurPlayer()->Say(why);
}

void SayShut(const std::string& textKey) { Refuse(services.Strings->GetString(textKey)); }
void SayShut(MonsterType boss) { Refuse(ShutUntil(boss)); }

std::string ShutUntil(MonsterType boss) {
    return services.Strings->GetString("AbyssDoorReady", services.Strings->GetString(std::string(Name(boss))));
}
