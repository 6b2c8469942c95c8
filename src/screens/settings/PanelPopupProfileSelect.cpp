#include "config/Localization.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "online/frontend/PlayerNames.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_Types.h"
#include "online/records/QV_User.h"
#include "online/service/Ask.h"
#include "save/PlayerData.h"
#include "save/PlayerProfileData.h"
#include "save/ProfileSelectData.h"
#include "screens/social/FriendCard.h"
#include "ui/PopUpBase.h"

// A profile at a glance.
class PopupProfileStats : public engine::UIView {
public:
    void Enable(const QV_User& user);
    void Enable();  // the one that is played
    void Fill(const std::string& name, const ProfileSelectData& profile);

protected:
    WIDGET(UITexture, textureRobot);
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelLevel);
    WIDGET(UILabel, labelRobots);
    WIDGET(UILabel, labelGold);
};

// Two profiles side by side, of which the player keeps one.
class PopupOfTwoProfiles : public PopUpBase {
protected:
    void Ask(const std::string& question) { labelInfo->SetText(question); }

    WIDGET(UILabel, labelInfo);
    WIDGET(PopupProfileStats, profileLeft);
    WIDGET(PopupProfileStats, profileRight);
};

// The one that his account belongs to, and the one that he plays. Of the texts it takes the question and, as the left
// button, whose profile the first one is.
class PanelPopupProfileSelect : public PopupOfTwoProfiles {
public:
    void ShowTexts(const PopupTexts& texts) override;
};

// Two saves of one profile. Of the texts it takes the question and, as the buttons, what each save says of the player.
class PanelPopupSaveSelect : public PopupOfTwoProfiles {
public:
    void ShowTexts(const PopupTexts& texts) override;
};

LAYOUT_CLASS(PopupProfileStats);
LAYOUT_CLASS(PanelPopupProfileSelect);
LAYOUT_CLASS(PanelPopupSaveSelect);

void PopupProfileStats::Enable(const QV_User& user) {
    ProfileSelectData profile;
    profile.Load(user.customData);
    Fill(PlayerNames::GetUserName(user), profile);
}
void PopupProfileStats::Enable() {
    PlayerProfileData::Mine->UpdateMyProfileData();
    Fill(PlayerNames::GetUserName(), *PlayerData::Instance->m_profileSelectData);
}
void PopupProfileStats::Fill(const std::string& name, const ProfileSelectData& profile) {
    textureRobot->SetPicture(FriendCard::Face(profile.m_bestCharacter));
    labelName->SetText(UILabel::Plain(name));
    labelLevel->SetText(Localize("k_LEVEL_LABEL", std::max(profile.m_playerLevel, 1)));
    labelRobots->SetNumber(profile.m_characterCount);
    labelGold->SetText(FormatText("{0:N0}", profile.m_goldCurrency));
}

void PanelPopupProfileSelect::ShowTexts(const PopupTexts& texts) {
    Ask(texts.body);
    profileLeft->Object().SetActive(false);
    profileRight->Enable();
    AskService(GetProfile::Of(texts.left), {this, [this](auto& user) {
                                                if (!user) return;
                                                profileLeft->Object().SetActive(true);
                                                profileLeft->Enable(**user);
                                            }});
}

void PanelPopupSaveSelect::ShowTexts(const PopupTexts& texts) {
    Ask(texts.body);
    for (auto [view, packed] :
         {std::pair(profileLeft.Get(), &texts.left), std::pair(profileRight.Get(), &texts.right)}) {
        ProfileSelectData profile;
        profile.Load(*packed);
        view->Fill(PlayerNames::GetUserName(), profile);
    }
}
