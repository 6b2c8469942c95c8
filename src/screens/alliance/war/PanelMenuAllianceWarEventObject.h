#pragma once
#include "engine/widgets/Widgets.h"
#include "screens/alliance/AllianceSign.h"

class AllianceWarManager;
enum class eAllianceWarStates : int;

// A phase of the war on its time line: done, under way, or still to come.
class PanelMenuAllianceWarPhaseObject : public engine::UIView {
public:
    void Show(eAllianceWarStates phase, eAllianceWarStates now);

protected:
    WIDGET(UISprite, spriteDisc);
    WIDGET(UISprite, spriteIcon);
    WIDGET(UILabel, labelPhase);
};

// The card of a war: who meets whom, how far it is, how it stands, and what the player can do about it now. It takes
// the page, so that of several wars one is shown at a time; the time line has all phases, for who wonders what comes
// next.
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
    WIDGET(UILabel, labelWarTimer);  // of the whole war
    WIDGET(UILabel, labelTimer);     // of this phase
    WIDGETS(PanelMenuAllianceWarPhaseObject, phaseObjects);
    WIDGET(AllianceSign, signPlayer);
    WIDGET(UILabel, labelPlayerClanName);
    WIDGET(AllianceSign, signOpp);
    WIDGET(SceneObject, objUnknown);  // in place of the rival's sign
    WIDGET(UILabel, labelOppClanName);
    WIDGET(UILabel, labelScore);
    WIDGET(UILabel, labelDesc);
    WIDGET(SceneObject, buttonEnter);
    WIDGET(UILabel, labelEnter);
    WIDGET(SceneObject, buttonWithdraw);
    WIDGET(SceneObject, buttonOther);  // several wars run
    WIDGET(UILabel, labelOther);

    void LoadInfo(const AllianceWarManager& war);
    void LoadWarStatus(const AllianceWarManager& war);
    Routine DelayedUpdateEvent();
};
