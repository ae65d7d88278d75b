#include "ui/TalentPanel.h"

#include "data/HeroPolicies.h"
#include "data/Pictures.h"
#include "data/PlayerProgressData.h"
#include "data/StringManager.h"
#include "meta/Infomation.h"
#include "meta/PlayerSelect.h"
#include "ui/BlessingText.h"
#include "ui/Redraw.h"

COMPONENT(TalentPanel);

struct Talent { std::string picture, name, info; };

// Each row opens with another level, and chooses by an operation of its own.
struct TalentRow {
    int opensAt;
    std::vector<Talent> (*offered)(PlayerType hero);
    int (*chosen)(PlayerType hero);
    void (*choose)(PlayerSelect& roster, int column);
};

static std::vector<Talent> Blessings(const std::vector<AlterType>& offered) {
    std::vector<Talent> talents;
    for (AlterType kind : offered) talents.push_back({PictureOf(kind), BlessingName(kind), UsualInfo(kind)});
    return talents;
}

static const TalentRow talentRows[] = {
    {1, [](PlayerType hero) { return Blessings(services.Progression->ProgressData(hero).passiveAlterA); },
     [](PlayerType hero) { return Infomation::playerPassiveAlterA[hero](); }, [](PlayerSelect& roster, int column) { roster.SelectPassiveAlterA(column); }},
    {3, [](PlayerType hero) { return Blessings(services.Progression->ProgressData(hero).passiveAlterB); },
     [](PlayerType hero) { return Infomation::playerPassiveAlterB[hero](); }, [](PlayerSelect& roster, int column) { roster.SelectPassiveAlterB(column); }},
    {5, [](PlayerType hero) {
         auto text = [](const std::string& key) { return services.Strings->GetString(key); };
         const std::string name(Name(hero));
         return std::vector<Talent>{{"Ultimate_A", text("UltimateA"), text(name + "_UltimateA")}, {"Ultimate_B", text("UltimateB"), text(name + "_UltimateB")}};
     },
     [](PlayerType hero) { return Infomation::playerUltimateSkill[hero] - 1; }, [](PlayerSelect& roster, int column) { roster.SelectUltimate(column + 1); }},
};

void TalentPanel::OnEnabled() {
    const PlayerType hero = services.PlayerSelection->tempSelectPlayerType;
    column = 0;
    for (row = 0; talentRows[row].offered(hero).empty();) ++row;  // the poor one has but ultimates
    Refresh();
}

void TalentPanel::Refresh() {
    const PlayerType hero = services.PlayerSelection->tempSelectPlayerType;
    Show(*above, PortraitOf(hero, Infomation::playerSkin[hero]));
    for (int i = 0; i < static_cast<int>(rows.size()); ++i) {
        const std::vector<Talent> offered = talentRows[i].offered(hero);
        const bool isOpen = Infomation::playerPlusLevel[hero] >= talentRows[i].opensAt;
        Show(*rows[static_cast<std::size_t>(i)], !offered.empty());
        Object& cards = *rows[static_cast<std::size_t>(i)]->Child("Cards");
        for (int k = 0; k < std::min(cards.ChildCount(), static_cast<int>(offered.size())); ++k) {
            Object& card = cards.Child(k);
            Show(*card.Find<Image>(), i == row && k == column ? "UI_CardSelected" : "UI_Card");
            Show(*card.Child("Icon")->Find<Image>(), offered[static_cast<std::size_t>(k)].picture);
            card.Child("Icon")->Find<Image>()->colour = isOpen ? white : Color{0.45f, 0.42f, 0.55f, 1};
            Show(*card.Child("Lock"), !isOpen);
            Show(*card.Child("Chosen"), isOpen && k == talentRows[i].chosen(hero));
        }
    }

    const TalentRow& told = talentRows[row];
    const Talent talent = told.offered(hero).at(static_cast<std::size_t>(column));
    Show(*icon, talent.picture);
    called->Set(talent.name);
    info->Set(talent.info);
    const bool isOpen = Infomation::playerPlusLevel[hero] >= told.opensAt;
    Show(choose->ThisObject(), isOpen);
    Show(locked->ThisObject(), !isOpen);
    Show(*chooseText, told.chosen(hero) == column ? "GiveUpTalent" : "ChooseTalent");
    locked->Set(services.Strings->GetString("PlayerPlusLevel_Lock", Infomation::maxLevel + told.opensAt));
}

void TalentPanel::Look(int place) {
    row = place / 10, column = place % 10;
    Refresh();
}

void TalentPanel::Choose() {
    talentRows[row].choose(*services.PlayerSelection, column);
    Refresh();
}
