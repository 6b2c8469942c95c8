#pragma once
#include <vector>

#include "engine/base/Ptr.h"
#include "online/clan/ClanChange.h"
#include "ui/PopUpBase.h"

class AllianceBoostBase;
struct AllianceBoostItem;

class PanelPopupAllianceBoostObject : public engine::UIView {
public:
    void EnableBoost(Ptr<AllianceBoostBase> boost);
    void Refresh();
    HANDLER(OnButton_Buy);

private:
    void Buy(const std::vector<AllianceBoostItem>& ended);
    WIDGET(UISprite, spriteBkg);
    WIDGET(UISprite, spriteIcon);
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelEffect);
    WIDGET(SceneObject, objActive);
    WIDGET(UILabel, labelTimer);
    WIDGET(UIWidget, buttonBuy);
    WIDGET(UILabel, labelCost);
    WIDGET(UISprite, spriteCost);

    Ptr<AllianceBoostBase> _boost;
};

// Boosts that the treasury can pay for. They help all members in the alliance's fights.
class PanelPopupAllianceBoosts : public PopUpBase {
public:
    static void Open();

private:
    WIDGET(UILabel, labelWho);
    WIDGET(UILabel, labelBalance);
    WIDGET(UIGrid, gridBoosts);

    void Refresh();
    void Appear() override;
    Routine DelayedUpdateBoosts();
    std::vector<Ref<PanelPopupAllianceBoostObject>> boostObjects;
};
