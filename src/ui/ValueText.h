#pragma once

#include "engine/ui/Canvas.h"

// A number of the game that a text shows, found by its name:
//
//     static const ShownValue gold("Gold", [] { return profile->Gold(); });
struct ShownValue {
    ShownValue(std::string_view name, int (*get)());
    static const ShownValue* Find(std::string_view name);
    std::string_view name;
    int (*get)();
};
void Read(Loading& loading, const Value& value, const ShownValue*& field);

// Keeps the text beside it at a value: <value of="ArcadeCoin" format="{}/5"/>. Nobody has to follow its changes.
class ValueText : public Component {
public:
    FIELD(const ShownValue*, of);
    FIELD(std::string, format, "{}");
    FIELD(bool, isShort, false);  // 1500 is 1.5K
    FIELD(int, needed, 0);        // "3/5", red while it is too little

    static inline const Color tooLittle = Color::Hex(0xff8a7a);

    void OnEnabled() override { Show(); }
    void OnLateTick() override { Show(); }

private:
    void Show();
    std::pair<int, int> shown;    // and how much of it was needed
    bool isShown = false;
    Color enough;                 // the text's own colour
};
