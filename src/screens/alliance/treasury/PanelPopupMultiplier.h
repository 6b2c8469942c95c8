#pragma once
#include <vector>

#include "online/clan/ClanChange.h"
#include "progression/alliance/economy/AllianceBoostItem.h"
#include "ui/PopUpBase.h"

// A multiplier of the alliance's points: one that works, or one that waits to be started.
class PanelPopupMultiplierObject : public engine::UIView {
public:
    void EnableMultiplier(const AllianceBoostItem& item, bool activated);
    void UpdateMultiplier();  // its countdown, and whether he may start it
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

// All multipliers that the members have earned. Each belongs to all; who earned it, or a leader, starts it.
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
