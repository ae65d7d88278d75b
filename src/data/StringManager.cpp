#include "data/StringManager.h"

#include "data/Fill.h"
#include "engine/draw/Font.h"
#include "engine/ui/Canvas.h"

COMPONENT(StringManager);

void StringManager::OnCreated() {
    Singleton::OnCreated();
    TextTable::Find = [](std::string_view id) -> const std::string* {
        auto manager = services.Strings;
        return manager ? manager->Find(std::string(id)) : nullptr;
    };
    ShowLanguage();
}

void StringManager::OnFirstFrame() { ShowLanguage(); }  // the profile may have come after it

void StringManager::OnDestroyed() {
    if (services.Strings.Get() == this) TextTable::Find = nullptr;
}

void StringManager::ShowLanguage() {
    Fonts::Language(CodeOf(Chosen()));
    ++TextTable::changes;
}

const Texts& StringManager::In(LanguageCode language) const {
    if (texts[language].empty()) texts[language] = ReadTexts(language);
    return texts[language];
}

const std::string* StringManager::Find(const std::string& id) const {
    const Texts& all = In(Chosen());
    auto found = all.find(id);
    return found == all.end() ? nullptr : &found->second;
}

std::string StringManager::GetString(const std::string& id) const {
    const std::string* text = Find(id);
    return text ? *text : id;
}

std::string StringManager::Fill(const std::string& text, std::initializer_list<std::string> values) const {
    return ::Fill(Chosen(), text, [&](std::string_view hole) -> std::optional<std::string> {
        std::size_t index = 0;
        const bool isNumber = std::from_chars(hole.data(), hole.data() + hole.size(), index).ec == std::errc();
        return isNumber && index < values.size() ? std::optional(values.begin()[index]) : std::nullopt;
    });
}

std::string StringManager::Number(double number) const { return NumberText(Chosen(), number); }
std::string_view StringManager::Comma() const { return CommaOf(Chosen()); }

void StringManager::StringChange(Text& text, const std::string& id) const { text.Key(id); }

void StringManager::StringChange(Text& text, const std::string& id, LanguageCode language) const {
    auto found = In(language).find(id);
    text.Set(found == In(language).end() ? id : found->second);
}
