#include "ui/PagedPopup.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "characters/Player.h"
#include "data/PlayerTypes.h"
#include "engine/Asset.h"
#include "engine/Script.h"
#include "flow/GameManager.h"
#include "platform/ProgressionFunnel.h"

COMPONENT(BattlePages);
COMPONENT(StonePages);

void PagedPopup::Show() {
    above->sprite = "Portrait_" + services.Game->CurPlayer()->thisRenderer->sprite.Name();
    Open();
    Turn(0);
}

void PagedPopup::NextPage() { Turn(tutorialIndex + 1); }
void PagedPopup::PrevPage() { Turn(tutorialIndex - 1); }

void PagedPopup::ReadOn() {
    if (tutorialIndex + 1 < std::ssize(pages)) NextPage();
    else Close();
}

void PagedPopup::Turn(int page) {
    if (page < 0 || page >= std::ssize(pages)) return;
    const int before = std::exchange(tutorialIndex, page);
    if (isNoted) ProgressionFunnel::Record("tutorial", guide, page, "reached", page == before ? -1 : before);

    const PlayerType hero = services.Game->selectedPlayerType;
    std::string name = pages[static_cast<std::size_t>(page)];
    if (const std::string own = name + "_" + std::string(Name(hero)); Assets::Exists("Plays/" + own)) name = own;  // he does it in another way
    picture->Show(name);
    text->Key("Page_" + name);
    number->Set(fmt::format("{}/{}", page + 1, pages.size()));
    previous->SetActive(page > 0);
    answer->Key(page + 1 < std::ssize(pages) ? "ReadOn" : "Understood");
}

// ---- For programs that play ----

static const ScriptState pageState([](nlohmann::json& state) {
    for (auto& panel : Panel::all)
        if (const auto shown = panel.As<PagedPopup>(); shown && shown->IsActiveAndEnabled())
            state["guide"] = {{"name", shown->guide}, {"step", shown->tutorialIndex}, {"text", shown->text->Get()}, {"waits", "answer"}};
});
