#include "ui/HeroInfoPanel.h"

#include <fmt/format.h>

#include "characters/HeroGrowth.h"
#include "data/Pictures.h"
#include "data/PlayerData.h"
#include "data/PlayerProgressData.h"
#include "data/StringManager.h"
#include "meta/Infomation.h"
#include "meta/PlayerSelect.h"
#include "ui/InfoPopup.h"
#include "ui/UIManager.h"

COMPONENT(HeroInfoPanel);

static const Color reached = Color::Hex(0xf4ecd8), ahead = Color::Hex(0x8f84b4);
static const Color struck = Color::Hex(0xf7cf6b), himself = Color::Hex(0x8fd0ff), floorTile = Color::Hex(0x413662);  // of the cells

// What his levels have added to a value so far
static float GrownBy(PlayerType hero, std::string_view field) {
    float sum = 0;
    const HeroGrowth* growth = FindRecord<HeroGrowth>(Name(hero));
    for (std::size_t level = 0; growth && level < std::min<std::size_t>(growth->levels.size(), static_cast<std::size_t>(Infomation::playerLevel[hero])); ++level)
        for (const FieldChanges::Change& change : growth->levels[level].changes)
            if (change.field == field && change.how == FieldChanges::Change::Adds) sum += change.value;
    return sum;
}

// "14 +2"
static std::string WithBonus(const std::string& value, float bonus, const char* unit = "") {
    return bonus >= 0.005f ? fmt::format("{} <color=green>+{}{}</color>", value, services.Strings->Number(bonus), unit) : value;
}

void HeroInfoPanel::OnCreated() {
    for (MedalType medal : Kinds<MedalType>())
        services.Ui->Get<InfoPopup>().ShowFor(*medals[static_cast<std::size_t>(medal)]->Beside<PointerEvents>(), this, [medal] {
            const std::string name(Name(medal));
            return InfoPopup::Info{Sprite(PictureOf(medal)), services.Strings->GetString("MedalName_" + name), services.Strings->GetString("MedalSubScription_" + name)};
        });
}

void HeroInfoPanel::OnEnabled() {
    Refresh();
    all->ToTop();
}

void HeroInfoPanel::Refresh() {
    const PlayerType hero = services.PlayerSelection->tempSelectPlayerType;
    const std::string name(Name(hero));
    const std::string skin = services.Progression->ProgressData(hero).skinDatas.at(static_cast<std::size_t>(services.PlayerSelection->tempSelectPlayerSkin)).name;
    auto text = [](const std::string& key) { return services.Strings->GetString(key); };
    title->Set(text(skin));
    subtitle->Set(text(PlayerSelect::SubtitleOf(hero, services.PlayerSelection->tempSelectPlayerSkin)));
    passive->Set(text(name + "_Passive"));
    active->Set(text(name + "_Active"));
    story->Set(text(hero == PlayerType::Ghoul ? "GhoulPlayer_Info" : name + "_Info"));  // a monster has the other one
    for (int level = 0; level < Infomation::maxLevel; ++level) {
        Text& line = *levels[static_cast<std::size_t>(level)];
        line.Set(text(PlayerSelect::GiftOf(hero, level + 1)));
        const bool isReached = level < Infomation::playerLevel[hero];
        line.colour = isReached ? reached : ahead;
        line.ThisObject().Child(0).Find<Image>()->sprite = isReached ? "UI_Star" : "UI_StarEmpty";
    }
    for (MedalType medal : Kinds<MedalType>()) medals[static_cast<std::size_t>(medal)]->colour = Infomation::HasMedal(hero, medal) ? white : Color{0.3f, 0.3f, 0.4f, 1};
    ShowStats(hero);
}

static void ShowReach(const Object& grid, const Reach& reach) {
    int shown = 0;
    for (char cell : reach.cells)
        if (cell != ' ') grid.Child(shown++).Find<Image>()->colour = cell == 'x' ? struck : cell == 'o' ? himself : floorTile;
}

void HeroInfoPanel::ShowStats(PlayerType hero) const {
    const PlayerData& data = RecordOf<PlayerData>(Name(hero));
    ShowReach(*blow, data.blow ? *data.blow : RecordOf<Reach>("Ahead"));
    ShowReach(*skill, data.skill ? *data.skill : RecordOf<Reach>("Nobody"));
    hp->Set(WithBonus(fmt::format("{}", data.hp), GrownBy(hero, "levelPlusHP")));
    shield->Set(WithBonus(fmt::format("{}", data.shield), GrownBy(hero, "levelPlusShield")));
    gaurd->Set(WithBonus(fmt::format("{}", data.shieldRate), GrownBy(hero, "ShieldRate")));
    attack->Set(WithBonus(fmt::format("{}", data.attackDamage), GrownBy(hero, "AttackDamage")));
    attackSpeed->Set(WithBonus("100%", GrownBy(hero, "LevelAttackSpeedBonus") * 100, "%"));
    moveSpeed->Set(WithBonus("100%", GrownBy(hero, "LevelMoveSpeedBonus") * 100, "%"));
    for (int i = 0; i < static_cast<int>(difficulty.size()); ++i) difficulty[static_cast<std::size_t>(i)]->SetActive(i < data.difficulty);
}
