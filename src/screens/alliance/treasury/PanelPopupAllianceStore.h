#pragma once
#include <vector>

#include "online/records/QV_Item.h"
#include "ui/PopUpBase.h"

class PanelPopupAllianceDonateSelectItemObject;
class QV_User;

class PanelPopupAllianceStoreMemberObject : public engine::UIView {
public:
    void EnableMember(const QV_User& member, Callback<> give);
    HANDLER(OnButton_Give) { _give(); }

private:
    WIDGET(UILabel, labelName);

    Callback<> _give;
};

// The store room of the player's alliance. Members put items in, and leaders give them to members.
class PanelPopupAllianceStore : public PopUpBase {
public:
    static void Open();
    HANDLER(OnButton_PutIn);
    HANDLER(OnButton_Give);
    bool EscapeKeyHandler() override;  // the back key first leads from the list of members to the items

private:
    WIDGET(UILabel, labelInfo);
    WIDGET(UIScrollView, scrollItems);
    WIDGET(UIGrid, gridItems);
    WIDGET(UIScrollView, scrollMembers);
    WIDGET(UIGrid, gridMembers);
    WIDGET(SceneObject, objChosen);
    WIDGET(UILabel, labelItem);
    WIDGET(UILabel, labelDesc);
    WIDGET(UILabel, labelOwn);
    WIDGET(SceneObject, buttonPutIn);
    WIDGET(SceneObject, buttonGive);

    void TellWhyNot(bool isGift);
    void Ask();
    void Follow(const std::vector<QV_Item>& now);
    void ShowItems();
    void Choose(std::size_t index);
    void ChooseOwn();
    void ToggleMembers(bool shown);
    void GiveTo(const std::string& userName);

    std::vector<QV_Item> _items;
    std::size_t _chosen = 0;
    bool _isGiving = false;
    std::vector<Ref<PanelPopupAllianceDonateSelectItemObject>> _tiles;
    std::vector<Ref<PanelPopupAllianceStoreMemberObject>> _members;
};
