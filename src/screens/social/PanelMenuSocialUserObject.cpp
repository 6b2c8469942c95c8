#include "screens/social/PanelMenuSocialUserObject.h"

#include "app/GameManager.h"
#include "config/Localization.h"
#include "engine/widgets/Layout.h"
#include "online/frontend/AsyncGameManager.h"
#include "online/frontend/MachineSign.h"
#include "online/frontend/PlayerNames.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_User.h"
#include "save/PlayerProfileData.h"
#include "screens/alliance/chat/PanelPopupAlliancePrivateChat.h"
#include "screens/home/PanelPopupPlayerProfile.h"

LAYOUT_CLASS(PanelMenuSocialUserObject);

// That of his account, when he goes by another one.
static std::string AccountName(const QV_User& user) {
    bool isOther = !user.firstName.empty() && user.firstName != PlayerNames::GetUserName(user);
    return isOther ? " (" + UILabel::Plain(user.firstName) + ")" : "";
}

void PanelMenuSocialUserObject::EnableMember(Ptr<QV_User> user, const std::string& allianceTag) {
    _user = user;
    Object().SetActive(true);
    labelName->SetText(MachineSign::Name(*user) + AccountName(*user));
    labelLevel->SetText(user->profileScores ? Localize("k_LEVEL_LABEL", int(user->profileScores->level)) : "");
    labelTag->SetText(allianceTag.empty() ? "" : UILabel::Plain("[" + allianceTag + "]"));
    objSeasonPass->SetActive(PlayerProfileData::HasSeasonPass(user->extras));
}

void PanelMenuSocialUserObject::OnButton_Select() { PanelPopupPlayerProfile::Open(_user->userName); }
void PanelMenuSocialUserObject::OnButton_Message() {
    PanelPopupAlliancePrivateChat::Open(_user->userName, AsyncGameManager::GetUserName(*_user));
}
