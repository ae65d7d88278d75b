#pragma once

#include "data/Texts.h"
#include "framework/Managers.h"

class Text;

// The game's texts in the language that the player chose. Texts of the interface that have a key change with it by
// themselves, and so does the font that is asked first for their letters.
class StringManager : public Singleton<StringManager> {
public:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnDestroyed() override;

    std::string GetString(const std::string& id) const;    // the id itself when there is no such text
    // The text with its holes filled, {0} by the first value: GetString("StoryEndSteps", 12)
    template <class... Values>
        requires(sizeof...(Values) > 0)
    std::string GetString(const std::string& id, const Values&... values) const { return Fill(GetString(id), {Told(values)...}); }
    std::string Fill(const std::string& text, std::initializer_list<std::string> values) const;
    std::string Number(double number) const;               // 1.5 or "1,5"
    std::string_view Comma() const;                        // between two things of a list
    const std::string* Find(const std::string& id) const;  // or null
    static inline LanguageCode (*Chosen)() = [] { return LanguageCode{}; };  // by the player: his profile answers it. Else English
    void ShowLanguage();                                   // after a change of that
    void StringChange(Text& text, const std::string& id) const;                         // follows the player's language
    void StringChange(Text& text, const std::string& id, LanguageCode language) const;  // stays in this one

private:
    template <class T>
    std::string Told(const T& value) const {
        if constexpr (std::is_arithmetic_v<T>) return Number(static_cast<double>(value));
        else return std::string(value);
    }
    const Texts& In(LanguageCode language) const;
    mutable std::unordered_map<LanguageCode, Texts> texts;  // of the languages that were needed so far
};
