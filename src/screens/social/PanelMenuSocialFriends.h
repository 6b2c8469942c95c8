#pragma once
#include <vector>

#include "screens/social/Deeds.h"
#include "screens/social/FriendCard.h"
#include "ui/PanelBase.h"

struct ItemRequest;

class PanelMenuSocialFriendObject : public engine::UIView {
public:
    void EnableFriend(const FriendCard& card, Callback<> select);
    void ShowState(const FriendCard& card) { labelState->SetText(card.State()); }
    void Highlight(bool on) { objSelected->SetActive(on); }
    HANDLER(OnButton_Select) { _select(); }

private:
    WIDGET(SceneObject, objSelected);
    WIDGET(UISprite, spriteFrame);
    WIDGET(UITexture, textureRobot);
    WIDGET(UISprite, spriteOnline);  // shown if the friend is a person who is online now
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelState);
    WIDGET(UISprite, spriteDue);
    WIDGET(SceneObject, objMore);
    WIDGET(UILabel, labelMore);

    Callback<> _select;
};

class PanelMenuSocialFriends : public PanelBase {
public:
    HANDLER(OnButton_Due);
    HANDLER(OnButton_Refuse);
    HANDLER(OnButton_More);
    HANDLER(OnButton_Gift);
    HANDLER(OnButton_Wish);
    HANDLER(OnButton_Message);
    HANDLER(OnButton_Profile);
    HANDLER(OnButton_Challenge);  // challenges the friend, although another matter is open
    HANDLER(OnButton_Find);
    HANDLER(OnButton_Code);
    HANDLER(OnButton_Machine);  // explains the sign of players that the game itself plays

    // The friend to show when the page opens next.
    static void BeginWith(const std::string& userName);

private:
    WIDGET(UIScrollView, scrollFriends);
    WIDGET(UIGrid, gridFriends);
    WIDGET(SceneObject, objEmpty);
    WIDGET(UILabel, labelEmpty);
    WIDGET(UIGrid, gridTools);
    WIDGET(SceneObject, buttonFind);
    WIDGET(SceneObject, objFriend);
    WIDGET(SceneObject, objPicture);
    WIDGET(UITexture, textureRobot);
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelLevel);
    WIDGET(UILabel, labelMachine);
    WIDGET(UITexture, textureOwn);
    WIDGET(UITexture, textureOther);
    WIDGET(UILabel, labelWon);
    WIDGET(UILabel, labelLost);
    WIDGET(DeedLines, lately);
    WIDGET(SceneObject, objTask);
    WIDGET(UILabel, labelTask);
    WIDGET(UIButton, buttonDue);
    WIDGET(UILabel, labelDue);
    WIDGET(SceneObject, objPrice);
    WIDGET(UISprite, spritePrice);
    WIDGET(UILabel, labelPrice);
    WIDGET(UILabel, labelOwn);
    WIDGET(SceneObject, buttonRefuse);
    WIDGET(SceneObject, buttonMore);
    WIDGET(UILabel, labelMore);
    WIDGET(SceneObject, buttonGift);
    WIDGET(UIButton, buttonWish);
    WIDGET(UILabel, labelWish);
    WIDGET(SceneObject, buttonProfile);
    WIDGET(SceneObject, objChallenge);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void PrepareDisablePanel(bool instant) override;

    void Refresh();
    Routine DelayedSeeWhoIsHere();
    Routine DelayedShowTimes();
    void ShowTimes();
    void LoadFriend(std::size_t index);
    void LoadNobody();
    void ShowPrice(const ItemRequest* gift);  // null: the friend needs no gift
    static void Answer(const FriendCard& card, bool yes);
    const FriendCard* Chosen() const { return _chosen < _friends.size() ? &_friends[_chosen] : nullptr; }

    std::vector<FriendCard> _friends;
    std::size_t _chosen = 0;
    // User name of the player whose row is selected when the list is filled again.
    std::string _accepted;
    std::vector<Ref<PanelMenuSocialFriendObject>> _rows;
};
