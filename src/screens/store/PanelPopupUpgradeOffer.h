#pragma once
#include <vector>

#include "player/offers/UpgradeOffer.h"
#include "screens/items/PanelMenuItemObject.h"
#include "ui/ParticleSpawnner.h"
#include "ui/PopUpBase.h"

// One thing of such an offer: covered at first, and framed by its worth.
class PanelPopupTitleOfferItemObject : public engine::UIView {
public:
    void InitItem(int tier, const ItemInfo& info);
    void ToggleItem(bool answers);  // uncovers it; then a press explains it

protected:
    WIDGET(SceneObject, objHidden);
    WIDGET(UIWidget, objItem);
    WIDGET(PanelMenuItemObject, item);
    WIDGET(UISprite, spriteGlow);
};

// A few things that help right now: they are uncovered one after the other, then their price falls before the player's
// eyes. After a lost fight, and with a layout of its own before a title fight. The opener hears of a purchase as the
// right button, and of the way on without one as the left.
class PanelPopupUpgradeOffer : public PopUpBase {
public:
    static bool AttemptOffer();  // after a lost fight; true when there is one for him now
    static bool Open(const UpgradeOfferItem& offer);
    void ShowPopup(UpgradeOfferItem offer);
    const UpgradeOfferItem& Offered() const { return _offer; }

    HANDLER(OnButton_Purchase);
    HANDLER(OnButton_Store);  // for the gold that is missing
    HANDLER(OnButton_Skip);   // all of it at once

private:
    WIDGET(UILabel, labelInfo);
    WIDGET(UISprite, spriteNPC);
    WIDGET(UITexture, textureRobot);  // whom it helps
    WIDGET(UIGrid, gridItems);
    WIDGET(ParticleSpawnner, vfxReveal);
    WIDGET(UIWidget, widgetCost);
    WIDGET(UILabel, labelCostInit);
    WIDGET(UISprite, spriteCostSlash);
    WIDGET(UISprite, spriteCostArrow);
    WIDGET(UILabel, labelCostDiscount);
    WIDGET(UIWidget, objBadge);
    WIDGET(UILabel, labelBadge);
    WIDGET(SceneObject, objButtons);
    WIDGET(UIButton, buttonCost);
    WIDGET(SceneObject, buttonStore);
    WIDGET(UILabel, labelCost);
    WIDGET(SceneObject, buttonClose);
    VALUE(std::string, sink, "UpgradeOffer");
    VALUE(bool, isForTitle, false);
    VALUE(int, bigDeal, 2);  // so much its things are worth together
    VALUE(int, hugeDeal, 3);

    void Appear() override;

    Routine DelayedLoadItems();
    Routine RevealPrice();
    void MakeRoom();   // for the price, which the things have filled until then
    void ShowOffer();  // the end of it
    void CloseUnpaid();

    UpgradeOfferItem _offer;
    std::vector<Ref<PanelPopupTitleOfferItemObject>> itemObjects;
};
