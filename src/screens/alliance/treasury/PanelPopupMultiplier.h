#pragma once
#include <vector>

#include "alliance/economy/AllianceBoostItem.h"
#include "online/clan/ClanChange.h"
#include "ui/PopUpBase.h"

class PanelPopupMultiplierObject : public engine::UIView {
public:
    void EnableMultiplier(const AllianceBoostItem& item, bool activated);
    void UpdateMultiplier();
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

// Lists all multipliers of the alliance's points that the members have earned. Each can be started by the member who
// has earned it, or by a leader.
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
