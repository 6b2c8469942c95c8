#include "config/Localization.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "online/backend/Ask.h"
#include "online/frontend/PlayerNames.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_Types.h"
#include "online/records/QV_User.h"
#include "player/PlayerData.h"
#include "player/ProfileSelectData.h"
#include "player/items/PlayerWallet.h"
#include "progression/PlayerProfileData.h"
#include "save/SyncInfo.h"
#include "screens/alliance/chat/UIChatMessage.h"
#include "screens/social/FriendCard.h"
#include "ui/ChangingText.h"
#include "ui/PopUpBase.h"

class PopupStats : public engine::UIView {
protected:
    void Fill(const ProfileSelectData& profile);

private:
    WIDGET(UITexture, textureRobot);
    WIDGET(UILabel, labelLevel);
    WIDGET(UILabel, labelRobots);
    WIDGET(UILabel, labelGold);
};

class PopupProfileStats : public PopupStats {
public:
    void Enable(const QV_User& user);
    void Enable();

private:
    WIDGET(UILabel, labelName);
};

class PopupSaveStats : public PopupStats {
public:
    void Show(const engine::Json& save);

private:
    WIDGET(UILabel, labelCash);
    WIDGET(UILabel, labelSaved, Optional);  // how long ago this save was made
};

// Asks the player to choose between the profile that belongs to an account and the current one. `texts` has the
// question, and as `left` the user name of the account's profile.
class PanelPopupProfileSelect : public PopUpBase {
public:
    void ShowTexts(const PopupTexts& texts) override;

private:
    WIDGET(UILabel, labelInfo);
    WIDGET(PopupProfileStats, profileLeft);
    WIDGET(PopupProfileStats, profileRight);
};

// Asks the player to choose between two saves of one profile. Of the popup's texts, `left` and `right` are JSON with
// what each save says about the player. Without a `title`, or a text for the left button (`center`), the usual ones
// stay.
class PanelPopupSaveSelect : public PopUpBase {
public:
    void ShowTexts(const PopupTexts& texts) override;

private:
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelInfo);
    WIDGET(PopupSaveStats, saveLeft);
    WIDGET(PopupSaveStats, saveRight);
    WIDGET(UILabel, labelButtonLeft);
};

LAYOUT_CLASS(PopupProfileStats);
LAYOUT_CLASS(PopupSaveStats);
LAYOUT_CLASS(PanelPopupProfileSelect);
LAYOUT_CLASS(PanelPopupSaveSelect);

void PopupProfileStats::Enable(const QV_User& user) {
    ProfileSelectData profile;
    profile.Load(user.customData);
    labelName->SetText(UILabel::Plain(PlayerNames::GetUserName(user)));
    Fill(profile);
}
void PopupProfileStats::Enable() {
    PlayerProfileData::Mine->UpdateMyProfileData();
    labelName->SetText(UILabel::Plain(PlayerNames::GetUserName()));
    Fill(*PlayerData::Instance->m_profileSelectData);
}
void PopupStats::Fill(const ProfileSelectData& profile) {
    textureRobot->SetPicture(FriendCard::Face(profile.m_bestCharacter));
    labelLevel->SetText(Localize("k_LEVEL_LABEL", std::max(profile.m_playerLevel, 1)));
    labelRobots->SetNumber(profile.m_characterCount);
    labelGold->SetText(FormatText("{0:N0}", profile.m_goldCurrency));
}

void PopupSaveStats::Show(const engine::Json& save) {
    ProfileSelectData profile;
    profile.Load(save["profile"].Text());
    Fill(profile);
    PlayerWallet wallet;
    wallet.LoadData(save["Wallet"].Text());
    labelCash->SetText(FormatText("{0:N0}", wallet.Cash()));
    const auto time = std::int64_t(SyncInfo(save["syncInfo"].Text()).timeStampSec);
    if (labelSaved) ChangingText::Show(*labelSaved, [=] { return Localize("k_SAVE_AGO", UIChatMessage::Ago(time)); });
}

void PanelPopupProfileSelect::ShowTexts(const PopupTexts& texts) {
    labelInfo->SetText(texts.body);
    profileLeft->Object().SetActive(false);
    profileRight->Enable();
    AskService(GetProfile::Of(texts.left), {this, [this](auto& user) {
                                                if (!user) return;
                                                profileLeft->Object().SetActive(true);
                                                profileLeft->Enable(**user);
                                            }});
}

void PanelPopupSaveSelect::ShowTexts(const PopupTexts& texts) {
    if (!texts.title.empty()) labelTitle->SetText(texts.title);
    labelInfo->SetText(texts.body);
    if (!texts.center.empty()) labelButtonLeft->SetText(texts.center);
    saveLeft->Show(engine::Json::Parse(texts.left).Or({}));
    saveRight->Show(engine::Json::Parse(texts.right).Or({}));
}
