#pragma once

#include "data/NPCTypes.h"
#include "engine/Records.h"

// What one of the people says, one record for each NPCType: RecordOf<DialogData>("BlackSmith"). Texts are keys of the text
// table.
struct DialogData {
    struct Chat {
        FIELD(std::string, chatId);
        FIELD(CharacterType, characterType, CharacterType::None);  // whose name stands for "{0}" in it
        FIELD(std::vector<std::string>, answerId, {});             // none: the usual one, at last farewell. So is the last of several
    };
    using Dialog = std::vector<Chat>;

    FIELD(bool, isInCludeRepeatDialogAnswer, false);  // the first meeting leads to his service, too
    FIELD(std::vector<Dialog>, dialog, {});           // the first meetings, in their order
    FIELD(Dialog, repeatDialog);                      // every later one
};
