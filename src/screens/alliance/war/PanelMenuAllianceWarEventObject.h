#pragma once
#include "engine/widgets/Widgets.h"
#include "screens/alliance/AllianceSign.h"

class AllianceWarManager;
enum class eAllianceWarStates : int;

class PanelMenuAllianceWarPhaseObject : public engine::UIView {
public:
    void Show(eAllianceWarStates phase, eAllianceWarStates now);

protected:
    WIDGET(UISprite, spriteDisc);
    WIDGET(UISprite, spriteIcon);
    WIDGET(UILabel, labelPhase);
};

// Shows a war: both alliances, the phase, the score, and what the player can do now.
class PanelMenuAllianceWarEventObject : public engine::UIView {
public:
    void EnableWarObject();

    Event<> OnSelect, OnWithdraw, OnRewards, OnMembers;
    HANDLER(OnButton_Select) { OnSelect(); }
    HANDLER(OnButton_Withdraw) { OnWithdraw(); }
    HANDLER(OnButton_Rewards) { OnRewards(); }
    HANDLER(OnButton_Members) { OnMembers(); }
    HANDLER(OnButton_Other);

private:
    WIDGET(UITexture, textureBkg);
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelWarTimer);  // time until the whole war ends
    WIDGET(UILabel, labelTimer);     // time until this phase ends
    WIDGETS(PanelMenuAllianceWarPhaseObject, phaseObjects);
    WIDGET(AllianceSign, signPlayer);
    WIDGET(UILabel, labelPlayerClanName);
    WIDGET(AllianceSign, signOpp);
    WIDGET(SceneObject, objUnknown);
    WIDGET(UILabel, labelOppClanName);
    WIDGET(UILabel, labelScore);
    WIDGET(UILabel, labelDesc);
    WIDGET(SceneObject, buttonEnter);
    WIDGET(UILabel, labelEnter);
    WIDGET(SceneObject, buttonWithdraw);
    WIDGET(SceneObject, buttonOther);
    WIDGET(UILabel, labelOther);

    void LoadInfo(const AllianceWarManager& war);
    void LoadWarStatus(const AllianceWarManager& war);
    Routine DelayedUpdateEvent();
};
