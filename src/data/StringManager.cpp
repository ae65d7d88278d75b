#include "data/StringManager.h"

#include "data/Infomation.h"
#include "engine/Content.h"

COMPONENT(StringManager);

void StringManager::OnCreated() {
    Singleton::OnCreated();
    texts = ReadTexts(CSVReader::Read(ReadContent("texts/texts.csv")));
}

std::string StringManager::GetString(const std::string& id) const {
    auto found = texts.find(id);
    if (found == texts.end()) return id;
    return found->second[services.Progression ? services.Progression->SelectedLanguage() : LanguageCode::USA];
}
