#include "data/StringManager.h"

#include "data/Infomation.h"
#include "engine/Content.h"
#include "engine/draw/Font.h"
#include "engine/ui/Canvas.h"

COMPONENT(StringManager);

// Which font is asked first, by LanguageCode.
static constexpr const char* fontLanguages[] = {"en", "ja", "ko", "es", "pt", "fr", "de", "ru", "zh-TW", "zh-CN", "vi", "it", "id"};
static_assert(std::size(fontLanguages) == Int(LanguageCode::Total));

void StringManager::OnCreated() {
    Singleton::OnCreated();
    texts = ReadTexts(CSVReader::Read(ReadContent("texts/texts.csv")));
    TextTable::Find = [](std::string_view id) -> const std::string* {
        auto manager = ManagerOf<StringManager>();
        return manager ? manager->Find(std::string(id)) : nullptr;
    };
    ShowLanguage();
}

void StringManager::OnFirstFrame() {
    if (services.Progression) services.Progression->LanguageChange.Add(this, &StringManager::ShowLanguage);
    ShowLanguage();
}

LanguageCode StringManager::Language() const { return services.Progression ? services.Progression->SelectedLanguage() : LanguageCode::USA; }

void StringManager::ShowLanguage() {
    Fonts::Language(fontLanguages[Int(Language())]);
    ++TextTable::changes;
}

const std::string* StringManager::Find(const std::string& id) const {
    auto found = texts.find(id);
    return found == texts.end() ? nullptr : &found->second[Language()];
}

std::string StringManager::GetString(const std::string& id) const {
    const std::string* text = Find(id);
    return text ? *text : id;
}

void StringManager::StringChange(Text& text, const std::string& id) const { text.Key(id); }
