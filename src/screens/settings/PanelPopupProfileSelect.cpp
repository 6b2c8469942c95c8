#include "screens/settings/PanelPopupProfileSelect.h"

#include "config/Localization.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "online/frontend/PlayerNames.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_User.h"
#include "online/service/Ask.h"
#include "save/PlayerData.h"
#include "save/PlayerProfileData.h"
#include "save/ProfileSelectData.h"
#include "screens/social/FriendCard.h"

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

void PopupOfTwoProfiles::Ask(const std::string& question) { labelInfo->SetText(question); }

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
