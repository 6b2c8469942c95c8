#pragma once
#include <vector>

#include "robots/SquadInfo.h"
#include "ui/ParticleSpawnner.h"
#include "ui/PopUpBase.h"

// One of the robots that offer themselves as the season's rival, and what there is to win from it.
class PanelPopupRivalChoiceObject : public engine::UIView {
public:
    void Init(int i, const SquadInfo& rival, Callback<int> select, bool max);
    void MakeMain();  // Return takes this one
    HANDLER(OnButton_Select) { _callbackSelect(_index); }

private:
    WIDGET(SceneObject, buttonRival);  // the robot's card
    WIDGET(UILabel, labelNick);
    WIDGET(UIGrid, gridRewards);
    WIDGET(UILabel, labelOr);
    WIDGET(UISprite, buttonSelect);
    WIDGET(UILabel, labelSelect);

    int _index = 0;
    Callback<int> _callbackSelect;
};

// Who shall it be? Asked once, when a season begins.
class PanelPopupRivalChoice : public PopUpBase {
public:
    static bool Offer(Callback<> chosen);  // false: there is nothing to choose
    void ShowPopup(const std::vector<SquadInfo>& info);
    void OnSelectRival(int index);
    void OnButton_Close() override { ClosePopup(true); }  // he is asked again before his next fight

protected:
    WIDGET(UILabel, labelSeason);
    WIDGET(UIGrid, gridRivals);
};

// The season's rival, and what there is to win from it. A new one is pointed at first, and can't be closed before.
class PanelPopupRivalInfo : public PopUpBase {
public:
    static void Show(bool isNew);
    void ShowPopup(const SquadInfo& rival, bool isNew);
    // Its card, its name among the crowd, and the rewards as tiles: for whoever shows a rival.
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
