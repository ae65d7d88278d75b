#pragma once

#include "engine/ui/Controls.h"
#include "framework/Managers.h"

// The one alert that asks and tells, over everything else: a text, a character beside it, and as many buttons as it needs.
//
// Who shows it while something runs in the background keeps the token, and so closes only its own alert, never one that was
// opened since.
class Alram : public Singleton<Alram> {
public:
    using Action = std::function<void()>;

    void Open(Action method, const std::string& text, int needButtonNumber);  // 0: none, 1: confirm, else cancel, too
    int OpenWithToken(Action method, const std::string& text, int needButtonNumber);

    // These leave an alert alone that is already shown, and answer whether they opened theirs.
    bool TryOpenWithToken(Action method, const std::string& text, int needButtonNumber, int& token);
    bool TryOpenWithTokenPreservingTimeScale(Action method, const std::string& text, int needButtonNumber, int& token);
    bool TryOpenWithTokenPausingTimeScale(Action method, const std::string& text, int needButtonNumber, int& token);

    bool CloseIfOwned(int token);
    void Close();    // the game runs on at normal speed, or at the speed that was captured
    void Confirm();  // does what the opener asked for, then closes
    void Cancel();
    void Dismiss();  // by the back key: it cancels, or confirms where nothing else can be said
    OPERATIONS(Close, Confirm, Cancel);

    bool IsOpend() const { return isOpened; }

    FIELD(Ref<Object>, window, nullptr);
    FIELD(Ref<Text>, text, nullptr);
    FIELD(Ref<Object>, oneButton, nullptr);
    FIELD(Ref<Object>, twoButton, nullptr);
    FIELD(std::vector<Ref<Object>>, npcAnimation, {});  // one of them is shown, by chance

private:
    Action onConfirm;
    int openToken = 0;  // another one after each opening and closing
    std::optional<float> capturedTimeScale;
    bool isOpened = false;
};
