#include "ui/CloudPopup.h"

#include <fmt/format.h>

#include <algorithm>

#include "data/StringManager.h"
#include "save/CloudSaveUiHelper.h"
#include "save/UserDataManager.h"
#include "ui/Banner.h"
#include "ui/NotePopup.h"
#include "ui/Redraw.h"
#include "ui/TutorialCloudLoadPopup.h"
#include "ui/UIManager.h"
#include "ui/ValueText.h"

COMPONENT(SavedGame);
COMPONENT(CloudPopup);

// ---- One side ----

void SavedGame::Show(const SavePreview& game, bool isRicher) {
    ::Show(*ThisObject().Find<Image>(), isRicher ? "UI_CardSelected" : "UI_Card");
    ::Show(*heroes, true);
    for (PlayerType hero : Kinds<PlayerType>())
        ::Show(*heroes->Child(Int(hero)).Child("Head"), std::ranges::find(game.heroes, hero) != game.heroes.end());
    status->Set("");
    const auto [hours, seconds] = game.played;
    playTime->Set(fmt::format("{} {}:{:02}:{:02}", services.Strings->GetString("PlayTime"), hours, seconds / 60, seconds % 60));
    gold->Set(fmt::format("{} G", game.gold));
}

void SavedGame::ShowNone(const std::string& why) {
    ::Show(*ThisObject().Find<Image>(), "UI_Card");
    ::Show(*heroes, false);
    status->Set(services.Strings->GetString(why));
    playTime->Set("");
    gold->Set("-- G");
}

// ---- Both ----

void CloudPopup::OpenFor(Wish what) {
    if (!CloudSaveUiHelper::IsCloudSaveLoadAllowed()) return;
    wish = what;
    here = PreviewOf(Snapshot());
    if (CloudSaveUiHelper::IsSocialSignedIn() && !services.UserData->IsCloudPreviewLoadInProgress()) services.UserData->PreLoadAnew();
    Refresh();
    Open();
}

CloudPopup::Answer CloudPopup::PossibleAnswer() const {
    using enum CloudPreviewLoadState;
    const UserDataManager& saves = *services.UserData;
    if (saves.IsCloudLoadInProgress() || saves.IsCloudSaveWriteBusy() || saves.IsCloudPreviewLoadInProgress() || PlatformSocial::IsAuthenticationInProgress())
        return Answer::None;
    const CloudPreviewLoadState state = saves.PreviewState();
    if (!CloudSaveUiHelper::IsSocialSignedIn()) return Answer::SignIn;
    if (wish == Wish::Load) return state == Ready ? Answer::Load : Answer::LookAgain;
    return state == Ready || state == Empty || state == InvalidData ? Answer::Save : Answer::LookAgain;
}

void CloudPopup::Refresh() {
    const UserDataManager& saves = *services.UserData;
    const SaveRecord* record = saves.UserDataPreview();
    const SavePreview there = record ? PreviewOf(*record) : SavePreview();
    const bool isRicherHere = record && there.played < here.played, isRicherThere = here.played < there.played;
    device->Show(here, isRicherHere);
    if (record) cloud->Show(there, isRicherThere);
    else cloud->ShowNone(CloudSaveUiHelper::GetPreviewStatusText(saves));

    const Answer answer = PossibleAnswer();
    const bool isOnItsWay = saves.IsCloudLoadInProgress() || saves.IsCloudSaveWriteBusy();
    const bool isSave = wish == Wish::Save, loses = isSave ? isRicherThere : isRicherHere;
    ::Show(*title, isSave ? "SaveBackup" : "LoadBackup");
    ::Show(*direction, isSave ? "UI_ArrowRight" : "UI_ArrowLeft");
    ::Show(*consequence, std::string(isSave ? "CloudSave" : "CloudLoad") + (loses ? "Loses" : "Means"));
    consequence->colour = loses ? ValueText::tooLittle : Color::Hex(0xe2dbf4);
    consequence->Enabled(isOnItsWay || answer == Answer::Save || answer == Answer::Load);

    for (std::size_t i = 0; i < answers.size(); ++i) ::Show(*answers[i], answer == Answer{static_cast<int>(i)});
    ::Show(progress->ThisObject(), isOnItsWay);
    ::Show(*progress, saves.IsCloudLoadInProgress() ? "CloudLoading" : "CloudSaving");
    ::Show(*leave, !saves.IsCloudLoadInProgress());
}

void CloudPopup::Back() {
    if (!services.UserData->IsCloudLoadInProgress()) Close();
}

// ---- His answer ----

void CloudPopup::CloudSave() {
    here = PreviewOf(Snapshot());  // as it will lie there
    services.UserData->Save();
    Refresh();
}

void CloudPopup::CloudLoad() {
    services.UserData->Load();
    Refresh();
}

void CloudPopup::ConnectGamesService() {
    CloudSaveUiHelper::ConnectGamesService(*this);
    Refresh();
}

void CloudPopup::LookAgain() {
    services.UserData->PreLoadAnew();
    Refresh();
}

void CloudPopup::ShowResult(bool isSaved, const std::string& heading, const std::string& text) {
    const StringManager& texts = *services.Strings;
    const bool isThere = ThisObject().IsActive() || services.Ui->Get<TutorialCloudLoadPopup>().ThisObject().IsActive();
    if (!isThere) return services.Ui->Get<Banner>().Tell({"Backup", {"UI_Cloud", texts.GetString(heading), texts.GetString(text)}});
    if (isSaved && wish == Wish::Save) Close();
    services.Ui->Get<NotePopup>().Show({heading, "Portrait_Backup", text});
}
