#include "ui/AbyssRunPanel.h"

#include <fmt/format.h>

#include "characters/Player.h"
#include "data/StringManager.h"
#include "dungeon/AbyssRun.h"
#include "dungeon/GridManager.h"
#include "flow/GameManager.h"
#include "meta/Buy.h"
#include "ui/Alram.h"
#include "ui/BlessingRow.h"
#include "ui/PriceTag.h"
#include "ui/Redraw.h"
#include "ui/TalkPanel.h"
#include "ui/UIManager.h"

COMPONENT(AbyssRunPanel);

static std::string Place() {
    return fmt::format("{} B {}F", services.Strings->GetString("Stage" + std::to_string(GridManager::AbyssMiddleSaveSelectedStage)), AbyssRun::floor());
}

void AbyssRunPanel::OnEnabled() {
    place->Set(Place());
    date->Set(AbyssRun::date());
    const std::vector<Kind> kept = GridManager::AbyssMiddleSaveHeld();
    ShowCopies(*held, static_cast<int>(kept.size()));
    for (int i = 0; Kind kind : kept) held->Child(i++).Find<Image>()->sprite = Sprite(PictureOf(kind));
    lost->SetActive(!services.Game->CurPlayer()->TakesBlessing());
    ServicePanel::OnEnabled();
}

void AbyssRunPanel::Refresh() {
    const Price cost{.gold = services.Grid->AbyssMiddleSavePrice()};
    price->Find<PriceTag>()->Show(cost);
    ShowReach(*price->Parent()->Find<Button>(), IsWithinReach(cost));
}

void AbyssRunPanel::GoOn() {
    if (!services.Grid->AbyssMiddleSaveGoOn()) return;
    Close();
    services.Ui->Get<TalkPanel>().End();
}

void AbyssRunPanel::Delete() { AskToDelete("AbyssRunDelete", [this] { Back(); }); }

void AbyssRunPanel::AskToDelete(const char* text, std::function<void()> then) {
    services.Alert->Open([then = std::move(then)] {
        services.Grid->AbyssMiddleSaveClear();
        GridManager::AbyssMiddleSaveLoadCount.Forget();
        then();
    }, services.Strings->GetString(text, Place(), AbyssRun::date()), 2);
}
