#pragma once
#include <vector>

#include "robots/SquadInfo.h"
#include "ui/ParticleSpawnner.h"
#include "ui/PopUpBase.h"

// One of the robots that can become the season's rival, with the rewards for beating it.
class PanelPopupRivalChoiceObject : public engine::UIView {
public:
    void Init(int i, const SquadInfo& rival, Callback<int> select, bool max);
    void MakeMain();  // the Return key chooses this robot
    HANDLER(OnButton_Select) { _callbackSelect(_index); }

private:
    WIDGET(SceneObject, buttonRival);  // holds the robot's card
    WIDGET(UILabel, labelNick);
    WIDGET(UIGrid, gridRewards);
    WIDGET(UILabel, labelOr);
    WIDGET(UISprite, buttonSelect);
    WIDGET(UILabel, labelSelect);

    int _index = 0;
    Callback<int> _callbackSelect;
};

// Asks at the beginning of a season which robot shall be the rival.
class PanelPopupRivalChoice : public PopUpBase {
public:
    static bool Offer(Callback<> chosen);  // false: there is nothing to choose
    void ShowPopup(const std::vector<SquadInfo>& info);
    void OnSelectRival(int index);
    void OnButton_Close() override { ClosePopup(true); }  // the question comes again before the next fight

protected:
    WIDGET(UILabel, labelSeason);
    WIDGET(UILabel, labelInfo);
    WIDGET(UIGrid, gridRivals);
};

// Shows the season's rival, and the rewards for beating it. A new rival is introduced with an animation, during which
// the popup can't be closed.
class PanelPopupRivalInfo : public PopUpBase {
public:
    static void Show(bool isNew);
    void ShowPopup(const SquadInfo& rival, bool isNew);
    // Fills the card, the nickname and the rewards of a rival. The popup with the choice uses it, too.
    static void LoadCharacter(const SquadInfo& rival, SceneObject& card, UILabel& nick, engine::UIGrid& rewards);

private:
    WIDGET(SceneObject, objCharacter);
    WIDGET(UILabel, labelNick);
    WIDGET(SceneObject, objRewards);
    WIDGET(UIGrid, gridRewards);
    WIDGET(SceneObject, labelClose);
    WIDGET(ParticleSpawnner, vfxNew);
    WIDGET(ParticleSpawnner, vfxRewards);
    void Appear() override;

    Routine DelayedShowCharacter();
};
