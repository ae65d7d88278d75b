#pragma once

#include "engine/Sound.h"
#include "engine/ui/Canvas.h"
#include "framework/Managers.h"

// Types what people say, letter by letter. One text at a time: who comes later waits until the one before was read.
//
//     co_await services.Texts->TextControl(chatText, {services.Strings->GetString("NPC_Knight_Hello")});
class TextController : public Singleton<TextController> {
public:
    TextController();

    // While anything is held, `skip` shows a line whole at once. `autoEnd`: the next line, or the end, follows by
    // itself and not only when something is held. An object with "Shadow" in its name shows its text without colours.
    // `voice` is heard meanwhile, in place of a clicking of keys.
    Routine TextControl(Ref<Text> text, std::vector<std::string> lines, bool skip = true, bool autoEnd = true, SoundClip voice = nullptr);

    FIELD(float, intervalForCharacterDisplay, 0.05f);  // s, for each letter and each tag
    bool isTextControl = false;                        // a text is being typed. Others may clear it

private:
    class Typing;
    Typing* typing = nullptr;  // the one that counts, if others cleared the flag while it went on
};
