#pragma once
#include "engine/widgets/Widgets.h"
#include "online/records/QV_Types.h"
#include "ui/PopUpBase.h"

class ProfileSelectData;
class QV_User;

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
    void Ask(const std::string& question);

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
