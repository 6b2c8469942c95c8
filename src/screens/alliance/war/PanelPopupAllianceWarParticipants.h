#pragma once
#include "ui/PopUpBase.h"

struct ActiveMemberInfo;

class PanelPopupAllianceWarParticipantObject : public engine::UIView {
public:
    void EnableParticipant(const std::string& userName, int points, int places, const ActiveMemberInfo* member);
    HANDLER(OnButton_Profile);

private:
    WIDGET(UISprite, spriteItemsBkg);
    WIDGET(UILabel, labelPlayerName);
    WIDGET(UILabel, labelPlayerStats);
    WIDGET(UILabel, labelPoints);
    WIDGETS(UISprite, spritesCharacterFrame);
    WIDGETS(UITexture, texturesCharacter);

    std::string _userName;
};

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
    void ShowMembers();
    std::vector<Ref<PanelPopupAllianceWarParticipantObject>> participantObjects;
};
