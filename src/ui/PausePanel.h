#pragma once

#include "data/InterfaceTypes.h"
#include "framework/Managers.h"
#include "ui/Panel.h"

class CloudPopup;

// The pause: the player's settings, his account, and the way out. What a control of the file sets stands in Setting.cpp. The
// game's manager opens and closes the panel, since time stands still meanwhile.
class PausePanel : public Popup {
public:
    void OnCreated() override;
    void OnEnabled() override;
    void Refresh() override;
    void Back() override;

    void SelectOptionTab(int index);
    void SelectLanguage(int index);
    void OpenGamesServicePopup() { gamesServicePopup->Open(); }
    void ConnectGamesService();               // the window stays open until it worked
    void OpenCloudSavePopup();
    void OpenCloudLoadPopup();
    void UseCoupon();
    void OpenLink(std::string page);          // of LinkData.xml
    void SendBugReport();                     // a letter to us, begun for him
    void Leave();                             // asks first
    OPERATIONS(SelectOptionTab, SelectLanguage, OpenGamesServicePopup, ConnectGamesService, OpenCloudSavePopup, OpenCloudLoadPopup, UseCoupon, OpenLink, SendBugReport, Leave);

    FIELD(std::vector<Ref<Object>>, pausePanelTabs);
    FIELD(std::vector<Ref<Object>>, tabButtons);
    FIELD(std::vector<Ref<Object>>, languages);  // buttons, by LanguageCode
    FIELD(Ref<Text>, account);
    FIELD(Ref<PointerEvents>, socialID);         // ten taps show who he is at the games service, for a letter to us
    FIELD(Ref<Object>, signInButton);
    FIELD(Ref<Object>, cloudPanel);              // the ways to his backup
    FIELD(Ref<InputField>, couponInput);
    FIELD(Ref<Button>, redeem);
    FIELD(Ref<Text>, goToCampButtonText);
    FIELD(Ref<Popup>, gamesServicePopup);
    FIELD(Ref<Popup>, giveUpPopup);
    FIELD(Ref<Popup>, quitPopup);

private:
    void OpenCloudPopup(void (CloudPopup::*open)());
    void SocialIDCheck();
    int socialIDCheckCount = 0;
    double lastSocialIDCheck = 0;                // s, unscaled
    bool showsSocialID = false;
};
