#pragma once

#include "save/SavePreview.h"
#include "ui/Panel.h"

// A saved game as the player knows it again: his heroes, how long he has played, and his gold.
class SavedGame : public Component {
public:
    void Show(const SavePreview& game, bool isRicher);  // the richer one stands out
    void ShowNone(const std::string& why);              // a text's id

    FIELD(Ref<Object>, heroes);                         // a place for each, by PlayerType; empty while he hasn't got him
    FIELD(Ref<Text>, status);
    FIELD(Ref<Text>, playTime);
    FIELD(Ref<Text>, gold);
};

// The player's progress here and in the cloud, side by side, and one answer: to put this one there, or that one here. It shows
// what UserDataManager knows, which does the rest. He may leave while a save is on its way, but not while a load is.
//     services.Ui->Get<CloudPopup>().OpenCloudLoadPopup();
class CloudPopup : public Popup {
public:
    void OpenCloudSavePopup() { OpenFor(Wish::Save); }
    void OpenCloudLoadPopup() { OpenFor(Wish::Load); }
    void Refresh() override;
    void Back() override;

    void CloudSave();
    void CloudLoad();
    void ConnectGamesService();
    void LookAgain();
    OPERATIONS(CloudSave, CloudLoad, ConnectGamesService, LookAgain);

    // How it ended, as ids of texts. What isn't saved brings him back here. Who has left meanwhile reads it where he is.
    void ShowResult(bool isSaved, const std::string& heading, const std::string& text);

    FIELD(Ref<Text>, title);
    FIELD(Ref<SavedGame>, device);
    FIELD(Ref<SavedGame>, cloud);
    FIELD(Ref<Image>, direction);
    FIELD(Ref<Text>, consequence);
    FIELD(std::vector<Ref<Object>>, answers);           // one of them is shown, by Answer,
    FIELD(Ref<Text>, progress);                         // or why there is none
    FIELD(Ref<Object>, leave);

private:
    enum class Wish { Save, Load };
    enum class Answer { Save, Load, SignIn, LookAgain, None };
    void OpenFor(Wish what);
    Answer PossibleAnswer() const;

    Wish wish = Wish::Save;
    SavePreview here;
};
