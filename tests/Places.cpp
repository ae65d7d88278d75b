#include "Places.h"

#include <fmt/format.h>

#include <cstdlib>
#include <fstream>
#include <map>
#include <regex>
#include <set>

#include "engine/Device.h"
#include "engine/draw/WorldText.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransform.h"
#include "ui/InventedLanguage.h"

namespace {

const char* const file = std::getenv("PLACES");
std::map<std::string, std::set<std::string>> places;  // by the text's id
std::map<std::string, std::string> bare;              // and where it was seen first

std::string PathOf(const Object& object) {
    std::string path = object.name;
    for (const Object* above = object.Parent(); above && !above->Find<Canvas>(); above = above->Parent()) path = above->name + "/" + path;
    return path;
}

void Note(const Object& object, const std::string& shown) {
    if (!InventedLanguage::Bare(shown).empty()) bare.try_emplace(shown, PathOf(object));
}

}  // namespace

void Places::Begin() {
    if (!file) return;
    InventedLanguage::PutInPlaceOfGerman();
    Device::facts.language = "de";
}

void Places::Look() {
    if (!file || Fonts::Language() != "de") return;  // a test that is about languages
    for (auto& text : Objects::All<Text>()) {
        const Object& object = text->ThisObject();
        const std::string& shown = text->Get();
        if (!object.IsActive() || shown.empty()) continue;
        Note(object, shown);
        static const std::regex whole("^«([^»]*)»[ 0-9.,]*$");
        std::smatch match;
        const RectTransform* rect = RectTransform::Of(object);
        if (!rect || !std::regex_match(shown, match, whole)) continue;
        const Vec2 room = rect->Rect().size;
        if (room.x < 1) continue;  // it has not been laid out yet
        places[match.str(1)].insert(fmt::format("{:.0f}\t{:.0f}\t{}\t{}\t{}{}{}{}", room.x, room.y, text->fontSize, text->font, text->bold ? "b" : "", text->wraps ? "w" : "", text->shrinks ? "s" : "", text->fits ? "f" : ""));
    }
    for (auto& text : Objects::All<WorldText>())
        if (text->ThisObject().IsActive()) Note(text->ThisObject(), text->text);
}

void Places::Write() {
    if (!file) return;
    std::ofstream table(file);
    table << "ID\twidth\theight\tsize\tfont\tbold, wraps, shrinks, fits\n";
    for (auto& [id, all] : places)
        for (const std::string& place : all) table << id << '\t' << place << '\n';
    for (auto& [text, where] : bare) std::printf("%s says \"%s\" in every language\n", where.c_str(), text.c_str());
}
