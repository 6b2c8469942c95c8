#pragma once
#include <vector>

#include "player/offers/UpgradeOffer.h"
#include "screens/items/PanelMenuItemObject.h"
#include "ui/ParticleSpawnner.h"
#include "ui/PopUpBase.h"

// An item of the offer, hidden at first.
class PanelPopupTitleOfferItemObject : public engine::UIView {
public:
    void InitItem(int tier, const ItemInfo& info);
    void ToggleItem(bool answers);  // reveals the item; `answers`: a press on it explains it

protected:
    WIDGET(SceneObject, objHidden);
    WIDGET(UIWidget, objItem);
    WIDGET(PanelMenuItemObject, item);
    WIDGET(UISprite, spriteGlow);
};

// An offer of a few items that help in the player's situation. The callback gets the right button for a purchase, and
// the left one if the player continues without it.
class PanelPopupUpgradeOffer : public PopUpBase {
public:
    static bool AttemptOffer();  // false if there is no offer
    static bool Open(const UpgradeOfferItem& offer);
    void ShowPopup(UpgradeOfferItem offer);
    const UpgradeOfferItem& Offered() const { return _offer; }

    HANDLER(OnButton_Purchase);
    HANDLER(OnButton_Store);
    HANDLER(OnButton_Skip);

private:
    WIDGET(UILabel, labelInfo);
    WIDGET(UISprite, spriteNPC);
    WIDGET(UITexture, textureRobot);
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
    VALUE(int, bigDeal, 2);  // sum of the items' value tiers from which the badge speaks of a bigger deal
    VALUE(int, hugeDeal, 3);

    void Appear() override;

    Routine DelayedLoadItems();
    Routine RevealPrice();
    void MakeRoom();   // moves the items, which cover the position of the price until then
    void ShowOffer();  // shows everything as it stands at the end of the animation
    void CloseUnpaid();

    UpgradeOfferItem _offer;
    std::vector<Ref<PanelPopupTitleOfferItemObject>> itemObjects;
};
