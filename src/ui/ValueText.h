#pragma once

#include "engine/ui/Canvas.h"

// A number of the game that a text shows, found by its name:
//
//     static const ShownValue gold("Gold", [] { return profile->Gold(); });
struct ShownValue {
    ShownValue(const char* name, int (*get)());
    static const ShownValue* Find(std::string_view name);
    const char* name;
    int (*get)();
};
void Read(Loading& loading, const Value& value, const ShownValue*& field);

// Keeps the text beside it at a value: <value of="ArcadeCoin" format="{}/5"/>. Nobody has to follow its changes.
class ValueText : public Component {
public:
    FIELD(const ShownValue*, of);
    FIELD(std::string, format, "{}");
    FIELD(bool, isShort, false);  // 1500 is 1.5K

    void OnEnabled() override { Show(); }
    void OnLateTick() override { Show(); }

private:
    void Show();
    int shown = 0;
    bool isShown = false;
};
