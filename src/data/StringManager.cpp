#include "data/StringManager.h"

#include "data/Fill.h"
#include "engine/draw/Font.h"
#include "engine/ui/Canvas.h"
#include "meta/Infomation.h"

COMPONENT(StringManager);

void StringManager::OnCreated() {
    Singleton::OnCreated();
    TextTable::Find = [](std::string_view id) -> const std::string* {
        auto manager = services.Strings;
        return manager ? manager->Find(std::string(id)) : nullptr;
    };
    ShowLanguage();
}

void StringManager::OnFirstFrame() {
    if (services.Progression) services.Progression->LanguageChange.Add(this, &StringManager::ShowLanguage);
    ShowLanguage();
}

void StringManager::OnDestroyed() {
    if (services.Strings.Get() == this) TextTable::Find = nullptr;
    if (services.Progression) services.Progression->LanguageChange.Remove(this, &StringManager::ShowLanguage);
}

LanguageCode StringManager::Language() const {
    return services.Progression ? services.Progression->SelectedLanguage() : LanguageCode::USA;
}

void StringManager::ShowLanguage() {
    Fonts::Language(CodeOf(Language()));
    ++TextTable::changes;
}

const Texts& StringManager::In(LanguageCode language) const {
    if (texts[language].empty()) texts[language] = ReadTexts(language);
    return texts[language];
}

const std::string* StringManager::Find(const std::string& id) const {
    const Texts& all = In(Language());
    auto found = all.find(id);
    return found == all.end() ? nullptr : &found->second;
}

std::string StringManager::GetString(const std::string& id) const {
    const std::string* text = Find(id);
    return text ? *text : id;
}

std::string StringManager::Fill(const std::string& text, std::initializer_list<std::string> values) const {
    return ::Fill(Language(), text, [&](std::string_view hole) -> std::optional<std::string> {
        std::size_t index = 0;
        const bool isNumber = std::from_chars(hole.data(), hole.data() + hole.size(), index).ec == std::errc();
        return isNumber && index < values.size() ? std::optional(values.begin()[index]) : std::nullopt;
    });
}

std::string StringManager::Number(double number) const { return NumberText(Language(), number); }
std::string_view StringManager::Comma() const { return CommaOf(Language()); }

void StringManager::StringChange(Text& text, const std::string& id) const { text.Key(id); }

void StringManager::StringChange(Text& text, const std::string& id, LanguageCode language) const {
    auto found = In(language).find(id);
    text.Set(found == In(language).end() ? id : found->second);
}
