#pragma once
#include "ui/PopUpBase.h"

struct ActiveMemberInfo;

// A member at war: what he has brought, and his robots.
class PanelPopupAllianceWarParticipantObject : public engine::UIView {
public:
    void EnableParticipant(const std::string& userName, int points, int places, const ActiveMemberInfo* member);
    HANDLER(OnButton_Profile);

private:
    WIDGET(UISprite, spriteItemsBkg);
    WIDGET(UILabel, labelPlayerName);
    WIDGET(UILabel, labelPlayerStats);
    WIDGET(UILabel, labelPoints);
    WIDGETS(UISprite, spritesCharacterFrame);  // with a robot in each
    WIDGETS(UITexture, texturesCharacter);

    std::string _userName;
};

// Who of the player's alliance takes part in the war.
class PanelPopupAllianceWarParticipants : public PopUpBase {
public:
    static void Open();

private:
    WIDGET(UILabel, labelTitle);
    WIDGET(UIScrollView, panelInfo);
    WIDGET(UIGrid, gridInfo);
    WIDGET(UILabel, labelEmpty);
    WIDGET(UILabel, labelDefenders);  // what they bring just by being of many kinds

    void ShowPopup();
    void ShowMembers();  // as they stand now
    std::vector<Ref<PanelPopupAllianceWarParticipantObject>> participantObjects;
};
