#include <fmt/format.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <sstream>

#include "../Camp.h"
#include "InventedLanguage.h"
#include "data/Fill.h"
#include "data/InterfaceTypes.h"
#include "data/NPCTypes.h"
#include "data/StringManager.h"
#include "engine/Asset.h"
#include "engine/Content.h"
#include "engine/Utf.h"
#include "engine/draw/Font.h"
#include "engine/draw/WorldText.h"
#include "meta/Infomation.h"
#include "ui/UIManager.h"

namespace {

class Reader {
public:
    void Read(const std::string& where) {
        for (auto& text : Objects::All<Text>())
            if (text->ThisObject().IsActive() && !InventedLanguage::Bare(text->Get()).empty()) bare.try_emplace(text->Get(), where + ": " + text->ThisObject().name);
    }
    std::map<std::string, std::string> bare;  // and where it was seen first
};

}  // namespace

namespace {

constexpr float smallest = 5;  // size of a letter that is still read well

// A place of a text, as tests/Places.h has written it down
struct Place {
    Vec2 room;
    std::string font;
    float size = 0;
    bool isBold = false, wraps = false, shrinks = false, fits = false;
};

std::map<std::string, std::vector<Place>> ReadPlaces() {
    std::ifstream table("tests/places.tsv");
    std::map<std::string, std::vector<Place>> places;
    std::string line, id, flags;
    EXPECT_TRUE(table.is_open()) << "no tests/places.tsv here: tests are started in the project's folder";
    std::getline(table, line);
    while (std::getline(table, line)) {
        std::istringstream cells(line);
        Place place;
        std::getline(cells, id, '\t');
        cells >> place.room.x >> place.room.y >> place.size >> place.font;
        flags.clear();
        cells >> flags;
        auto has = [&](char flag) { return flags.find(flag) != flags.npos; };
        place.isBold = has('b'), place.wraps = has('w'), place.shrinks = has('s'), place.fits = has('f');
        places[id].push_back(place);
    }
    return places;
}

// Texts that have no place of their own stand where others of their kind do.
std::string KindOf(const std::string& id) {
    static const std::regex kinds[] = {
        std::regex("(AlterType|SynergyType|Pet|MonsterShopItem|Achieve|Item|ArcadeWaveBuffType|NPC|Stone|Artifact|DarkShamanCardType|MysticCard|ArcadeMode|Boss|Notice|Reminder)(?:_|[0-9]).*?(_Info|_Name|_Title)?"),
        std::regex("(Tutorial|Stage)[0-9]+(_Text)?.*"), std::regex("\\w+?(_Level)[0-9](Info)"), std::regex("\\w+?(_Passive|_Active|_Subtitle|_UltimateA|_UltimateB|_Hall|_Info)()")};
    std::smatch parts;
    for (const std::regex& kind : kinds)
        if (std::regex_match(id, parts, kind)) return parts.str(1) + "*" + parts.str(2);
    return id;
}

// Sets a text as its place does. The size that it is shown in, of that which was meant: 1 at most
float Set(TextLayout& layout, const std::string& text, const Place& place) {
    auto fits = [&](float scale) {
        layout.Set(text, {.font = place.font, .size = place.size * scale, .width = place.wraps ? place.room.x : 0, .bold = place.isBold});
        return layout.Size().x <= place.room.x + 0.6f && (place.fits || layout.Size().y <= place.room.y + 0.6f);
    };
    float scale = 1;
    while (!fits(scale) && scale > 0.3f) scale -= 0.02f;
    return scale;
}

// Whether a line ends within a word, where no hyphen shows it
bool CutsWord(const TextLayout& layout, const std::string& text) {
    std::u32string letters;  // as a layout counts them; a line break of the text marks the letter before it
    for (char32_t letter : ToCharacters(std::regex_replace(text, std::regex("<[^>]*>"), ""))) {
        if (letter == U'\n' && !letters.empty()) letters.back() = U' ';
        else if (letter != U'\n' && letter != U'\u00ad') letters += letter;
    }
    auto isLetter = [&](int index) {
        const char32_t c = letters[static_cast<std::size_t>(index)];
        return ((c | 0x20) >= U'a' && (c | 0x20) <= U'z') || (c >= 0xc0 && c < 0x1f00) || (c >= U'가' && c <= U'힣');
    };
    const std::vector<Glyph>& glyphs = layout.Glyphs();
    for (std::size_t i = 1; i < glyphs.size(); ++i)
        if (glyphs[i].at.y < glyphs[i - 1].at.y && glyphs[i].character == glyphs[i - 1].character + 1 && isLetter(glyphs[i].character) && isLetter(glyphs[i - 1].character))
            return true;
    return false;
}

}  // namespace

TEST(Languages, FitTheirPlaces) {
    auto places = ReadPlaces();
    std::map<std::string, std::vector<Place>> kinds;
    for (auto& [id, all] : places) kinds[KindOf(id)].insert(kinds[KindOf(id)].end(), all.begin(), all.end());
    for (LanguageCode language : Kinds<LanguageCode>()) {
        Fonts::Language(CodeOf(language));
        for (auto& [id, text] : ReadTexts(language)) {
            const bool isSeen = places.contains(id);
            const std::string filled = Fill(language, text, [](std::string_view) { return std::optional<std::string>("12"); });
            std::string fault;  // in any place of its own, or in all places of its kind
            for (const Place& place : isSeen ? places[id] : kinds[KindOf(id)]) {
                TextLayout layout;
                const float scale = Set(layout, filled, place);
                const std::string where = fmt::format(" in {:g} x {:g}, where letters are {:g} high", place.room.x, place.room.y, place.size);
                std::string found;
                if (scale < 0.9f && scale * place.size < smallest) found = fmt::format("is shown at {:.0f} %", scale * 100) + where;
                else if (CutsWord(layout, filled)) found = "is cut within a word" + where;
                fault = found;
                if (found.empty() != isSeen) break;
            }
            if (!fault.empty()) ADD_FAILURE() << Name(language) << ", " << id << " " << fault << ": " << filled;
        }
    }
    Fonts::Language("en");
}

TEST(Languages, AreSpokenByTheWholeInterface) {
    InventedLanguage::PutInPlaceOfGerman();
    Camp camp;
    services.Progression->SelectedLanguage(LanguageCode::Germany);
    camp.play.Wait(0.1);
    Reader reader;
    reader.Read("Camp");
    for (auto& file : std::filesystem::directory_iterator(ContentPath("panels"))) {
        const std::string name = file.path().stem();
        if (name == "BlessingCheatConsole") continue;  // for developers
        Object& panel = Assets::Template("Panels/" + name).CopyInactive(&services.Ui->ThisObject());
        if (auto window = panel.Find<Popup>()) window->Open();
        panel.SetActive(true);
        camp.play.Wait(0.5);
        reader.Read(name);
        panel.Destroy();
    }
    for (auto& [text, where] : reader.bare)
        ADD_FAILURE() << where << " says \"" << text << "\" in every language: a sample in a panel needs a key, too";
}

// In the pause, in the camp among people and in a run. Nothing on the screen or in the room says anything in the old one.
TEST(Languages, ChangeAllThatIsShown) {
    InventedLanguage::PutInPlaceOfGerman();
    for (NPCType npc : Kinds<NPCType>()) Store::SetInt(std::string(Name(npc)) + "Unlock", 1);
    Camp camp;
    auto change = [&](const char* language) { camp.play.Press("Pause").Wait(0.5).Press("Tab_Language").Press(language).Press("Continue").Wait(0.5); };
    for (const char* room : {"", "Alter_Three", "Alter_Knight", "Adder"}) {
        if (*room) EXPECT_EQ(Script::Do(std::string("enter ") + room), "ok");
        camp.play.Wait(2);
        change("Language_Korea");
        change("Language_Germany");
        auto check = [&](const Object& object, const std::string& shown) {
            const bool isOld = std::ranges::any_of(ToCharacters(shown), [](char32_t c) { return c >= U'가' && c <= U'힣'; });
            EXPECT_FALSE(isOld && object.IsActive()) << object.Parent()->name << "/" << object.name << " still says " << shown;
        };
        for (auto& text : Objects::All<Text>()) check(text->ThisObject(), text->Get());
        for (auto& text : Objects::All<WorldText>()) check(text->ThisObject(), text->text);
    }
}
