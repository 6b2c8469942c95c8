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
    WIDGET(SceneObject, buttonRival);
    WIDGET(UILabel, labelNick);
    WIDGET(UIGrid, gridRewards);
    WIDGET(UILabel, labelOr);
    WIDGET(UISprite, buttonSelect);
    WIDGET(UILabel, labelSelect);

    int _index = 0;
    Callback<int> _callbackSelect;
};

class PanelPopupRivalChoice : public PopUpBase {
public:
    static bool Offer(Callback<> chosen);  // false if there is nothing to choose
    void ShowPopup(const std::vector<SquadInfo>& info);
    void OnSelectRival(int index);
    void OnButton_Close() override { ClosePopup(true); }  // the question comes again before the next fight

protected:
    WIDGET(UILabel, labelSeason);
    WIDGET(UILabel, labelInfo);
    WIDGET(UIGrid, gridRivals);
};

// A new rival is introduced with an animation, during which the popup can't be closed.
class PanelPopupRivalInfo : public PopUpBase {
public:
    static void Show(bool isNew);
    void ShowPopup(const SquadInfo& rival, bool isNew);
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
