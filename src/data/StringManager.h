#pragma once

#include "composition/Managers.h"
#include "data/Texts.h"

struct StringRuntimeServices {
    MANAGER(Infomation, Progression);
};

// The game's texts in the language that the player chose.
// STAND-IN: looks texts up; fonts by language come with its own rules.
class StringManager : public Singleton<StringManager> {
public:
    void OnCreated() override;
    std::string GetString(const std::string& id) const;  // the id itself when there is no such text

    StringRuntimeServices services;

private:
    std::unordered_map<std::string, Texts> texts;
};
