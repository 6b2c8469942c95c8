#pragma once
#include "engine/widgets/Widgets.h"
#include "online/records/QV_Types.h"

class QV_User;

// A player in a list of found ones: who he is, and the way to speak with him.
class PanelMenuSocialUserObject : public engine::UIView {
public:
    void EnableMember(Ptr<QV_User> user, const std::string& allianceTag);
    HANDLER(OnButton_Select);  // his profile
    HANDLER(OnButton_Message);

private:
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelLevel);
    WIDGET(UILabel, labelTag);
    WIDGET(SceneObject, objSeasonPass);

    Ptr<QV_User> _user;
};
