#include <gtest/gtest.h>

#include <filesystem>
#include <regex>
#include <set>

#include "../Camp.h"
#include "data/CSVReader.h"
#include "data/Infomation.h"
#include "data/StringManager.h"
#include "engine/Asset.h"
#include "engine/Content.h"
#include "ui/UIManager.h"

namespace {

// A language that doesn't exist, in place of German: each text is its own id, «Attack», with the holes it has.
void InventLanguage() {
    std::string table = "ID,Germany\n";
    for (const CSVReader::Row& row : CSVReader::Read(ReadContent("texts/texts.csv"))) {
        const std::string &english = row.at("USA"), &id = row.at("ID");
        table += id + ",«" + id + "»";
        for (std::size_t start = 0; (start = english.find('{', start)) != english.npos; ++start)
            table += " " + english.substr(start, english.find('}', start) + 1 - start);
        table += "\n";
    }
    PutContent("texts/Germany.csv", table);
}

// What is left to read beside texts of the table, or nothing. Signs like "Lv. 3" are the same in all languages.
std::string Bare(std::string text) {
    text = std::regex_replace(text, std::regex("«[^»]*»|<[^>]*>"), " ");
    text = std::regex_replace(text, std::regex("\\b(Lv|X|K|B|F|G|HP|OK)\\b|\\bx[0-9]+|\\b[0-9.,]+[KF]\\b|\\?\\?\\?"), " ");
    return std::regex_search(text, std::regex("[A-Za-z\x80-\xff]")) ? text : "";
}

class Reader {
public:
    void Read(const std::string& where) {
        for (auto& text : Objects::All<Text>())
            if (text->ThisObject().IsActive() && !Bare(text->Get()).empty()) bare.try_emplace(text->Get(), where + ": " + text->ThisObject().name);
    }
    std::map<std::string, std::string> bare;  // and where it was seen first
};

}  // namespace

TEST(Languages, AreSpokenByTheWholeInterface) {
    InventLanguage();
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
