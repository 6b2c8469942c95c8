#pragma once
#include <vector>

#include "alliance/economy/DonationRequestData.h"
#include "online/records/QV_Types.h"
#include "ui/PopUpBase.h"

class ItemInfo;
class PanelMenuItemObject;
class QV_User;

class PanelPopupAllianceDonateSelectItemObject : public engine::UIView {
public:
    void EnableRequest(const ItemRequest& request, bool valid, bool hasPrice);
    void ShowCount(std::int64_t count);  // hidden for 0
    void SelectRequest(bool selected);
    const ItemRequest& Request() const { return _request; }
    Event<PanelPopupAllianceDonateSelectItemObject*> OnRequestSelectEvent;
    HANDLER(OnButton_Select_Req);

private:
    WIDGET(SceneObject, objItem);
    WIDGET(UISprite, spriteSelected);
    WIDGET(UISprite, spriteCost);
    WIDGET(UILabel, labelCost);

    Ref<PanelMenuItemObject> _item;
    ItemRequest _request;
    bool _canSelect = false;
};

// A group of items that need a certain progress, such as a player level. The group's heading names it.
class PanelPopupAllianceDonateSelectGroupObject : public engine::UIView {
public:
    void EnableObject(const ItemRequestData& group);

protected:
    friend class PanelPopupAllianceDonateSelect;
    WIDGET(UILabel, labelTitle);
    WIDGET(UIGrid, gridGroup);
};

// The player chooses a gift for another player, or an item to ask the alliance or friends for.
class PanelPopupAllianceDonateSelect : public PopUpBase {
public:
    static void Open(Ptr<QV_User> user);  // `user` gets the gift; null: the player asks the alliance for an item
    static void AskFriends() { Open(nullptr, true); }
    HANDLER(OnButton_Donate);

private:
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelLeft);
    WIDGET(UIScrollView, scrollItems);
    WIDGET(UITable, tableItems);
    WIDGET(SceneObject, labelEmpty);
    WIDGET(SceneObject, objChosen);
    WIDGET(UILabel, labelItem);
    WIDGET(UILabel, labelDesc);  // what the item does, or why it would be useless for its receiver
    WIDGET(SceneObject, objGain);
    WIDGET(SceneObject, objLoyalty);
    WIDGET(UILabel, labelLoyalty);
    WIDGET(UILabel, labelXP);
    WIDGET(UILabel, labelSend);

    static void Open(Ptr<QV_User> user, bool asksFriends);
    void ShowPopup(Ptr<QV_User> user);
    void CompleteEnablePanel() override;
    Routine ShowLeft();
    void AddGroup(const ItemRequestData& group);
    void TellUse(const ItemInfo& item);
    void SetRequest(PanelPopupAllianceDonateSelectItemObject* item);
    void Give();
    Ptr<QV_User> _user;
    bool _asksFriends = false;
    std::vector<Ref<PanelPopupAllianceDonateSelectItemObject>> _items;
    Ref<PanelPopupAllianceDonateSelectItemObject> _chosen;
};
