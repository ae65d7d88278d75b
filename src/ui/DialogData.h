#pragma once

#include "data/NPCTypes.h"
#include "engine/Records.h"
#include "engine/draw/Sprite.h"

// What a character of the dungeon says, one record for each NPCType: RecordOf<DialogData>("BlackSmith"). Texts are keys
// of the text table.
struct DialogData {
    struct Chat {
        FIELD(std::string, chatId);
        FIELD(CharacterType, characterType, CharacterType::None);  // who speaks
    };
    struct Answer {
        FIELD(std::vector<std::string>, answerId);
    };
    struct Dialog {
        FIELD(bool, isEscape, false);  // the character leaves at its end
        FIELD(std::vector<Chat>, chat);
        FIELD(std::vector<Answer>, answer, {});
        FIELD(std::vector<Sprite>, sprite, {});
        FIELD(std::vector<Sprite>, sprite2, {});
    };

    FIELD(std::string, nameId);
    FIELD(std::string, nameId2, "");
    FIELD(bool, isInCludeRepeatDialogAnswer, false);  // the first meetings lead to the character's service, too
    FIELD(std::vector<Dialog>, dialog, {});           // the first meetings, in their order
    FIELD(Dialog, repeatDialog);                      // every later one
};
