#pragma once
#include <vector>

#include "alliance/economy/AllianceBoostItem.h"
#include "online/clan/ClanChange.h"
#include "ui/PopUpBase.h"

// A multiplier of the alliance's points. It is active, or waits to be started.
class PanelPopupMultiplierObject : public engine::UIView {
public:
    void EnableMultiplier(const AllianceBoostItem& item, bool activated);
    void UpdateMultiplier();  // updates its countdown, and whether the player may start it
    HANDLER(OnButton_Select);

private:
    WIDGET(UISprite, spriteBkg);
    WIDGET(UILabel, labelName);
    WIDGET(SceneObject, objActive);
    WIDGET(SceneObject, objInactive);
    WIDGET(SceneObject, buttonUse);
    WIDGET(UILabel, labelTimer);

    static void OnUsed(ClanChange::Outcome outcome);
    AllianceBoostItem _item;
};

// Lists all multipliers that the members have earned. They help the whole alliance, and can be started by the member
// who has earned them, or by a leader.
class PanelPopupMultiplier : public PopUpBase {
public:
    static void Open();

private:
    WIDGET(UILabel, labelMultiplier);
    WIDGET(UIScrollView, scrollActive);
    WIDGET(UIGrid, gridActive);
    WIDGET(SceneObject, objNoneActive);
    WIDGET(UIScrollView, scrollInactive);
    WIDGET(UIGrid, gridInactive);
    WIDGET(SceneObject, objNoneInactive);

    void LoadMultipliers();
    void Appear() override;
    Routine DelayedUpdateMultipliers();
    std::vector<Ref<PanelPopupMultiplierObject>> active_, inactive_;
};
