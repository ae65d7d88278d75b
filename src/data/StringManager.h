#pragma once

#include "composition/Managers.h"
#include "data/Texts.h"

class Text;

// The game's texts in the language that the player chose. Texts of the interface that have a key change with it by
// themselves, and so does the font that is asked first for their letters.
class StringManager : public Singleton<StringManager> {
public:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnDestroyed() override;

    std::string GetString(const std::string& id) const;    // the id itself when there is no such text
    const std::string* Find(const std::string& id) const;  // or null
    void StringChange(Text& text, const std::string& id) const;                         // follows the player's language
    void StringChange(Text& text, const std::string& id, LanguageCode language) const;  // stays in this one


private:
    LanguageCode Language() const;
    void ShowLanguage();
    std::unordered_map<std::string, Texts> texts;
};
