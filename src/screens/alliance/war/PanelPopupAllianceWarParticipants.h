#pragma once
#include "ui/PopUpBase.h"

struct ActiveMemberInfo;

// A row with a member, what he has achieved in the war, and his robots.
class PanelPopupAllianceWarParticipantObject : public engine::UIView {
public:
    void EnableParticipant(const std::string& userName, int points, int places, const ActiveMemberInfo* member);
    HANDLER(OnButton_Profile);

private:
    WIDGET(UISprite, spriteItemsBkg);
    WIDGET(UILabel, labelPlayerName);
    WIDGET(UILabel, labelPlayerStats);
    WIDGET(UILabel, labelPoints);
    WIDGETS(UISprite, spritesCharacterFrame);  // frames around the robots
    WIDGETS(UITexture, texturesCharacter);

    std::string _userName;
};

// The members who take part in the war.
class PanelPopupAllianceWarParticipants : public PopUpBase {
public:
    static void Open();

private:
    WIDGET(UILabel, labelTitle);
    WIDGET(UIScrollView, panelInfo);
    WIDGET(UIGrid, gridInfo);
    WIDGET(UILabel, labelEmpty);
    WIDGET(UILabel, labelDefenders);  // additional points for defenders of many different kinds

    void ShowPopup();
    void ShowMembers();  // called again when something changes
    std::vector<Ref<PanelPopupAllianceWarParticipantObject>> participantObjects;
};
