#pragma once
#include <vector>

#include "screens/social/Deeds.h"
#include "screens/social/FriendCard.h"
#include "ui/PanelBase.h"

struct ItemRequest;

// A friend's row: his best robot, how he is, and a sign when something waits for the player.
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
    WIDGET(UISprite, spriteOnline);  // a person who is here now
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelState);
    WIDGET(UISprite, spriteDue);
    WIDGET(SceneObject, objMore);  // what else waits with him
    WIDGET(UILabel, labelMore);

    Callback<> _select;
};

// The friends on one side; the chosen one's robot comes to visit and stands on the player's stage, with what the two
// may do together.
class PanelMenuSocialFriends : public PanelBase {
public:
    HANDLER(OnButton_Due);  // the golden one: what waits
    HANDLER(OnButton_Refuse);
    HANDLER(OnButton_More);  // what else waits with the same one
    HANDLER(OnButton_Gift);
    HANDLER(OnButton_Wish);  // asks all friends for something
    HANDLER(OnButton_Message);
    HANDLER(OnButton_Profile);
    HANDLER(OnButton_Challenge);  // though he waits for an answer
    HANDLER(OnButton_Find);
    HANDLER(OnButton_Code);     // who types the player's in is his friend
    HANDLER(OnButton_Machine);  // what its sign means

    static void BeginWith(const std::string& userName);  // when the page comes next; else with who waits first

private:
    WIDGET(UIScrollView, scrollFriends);
    WIDGET(UIGrid, gridFriends);
    WIDGET(SceneObject, objEmpty);
    WIDGET(UILabel, labelEmpty);
    WIDGET(UIGrid, gridTools);
    WIDGET(SceneObject, buttonFind);  // without friends the golden button does that
    WIDGET(SceneObject, objFriend);
    WIDGET(SceneObject, objPicture);  // where there is no stage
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
    WIDGET(SceneObject, objPrice);  // of what he gives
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
    WIDGET(SceneObject, objChallenge);  // in its place, with a smaller one: the golden button is for something else

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void PrepareDisablePanel(bool instant) override;

    void Refresh();  // the friends have changed
    Routine DelayedSeeWhoIsHere();
    Routine DelayedShowTimes();
    void ShowTimes();  // what changes with the clock
    void LoadFriend(std::size_t index);
    void LoadNobody();
    void ShowPrice(const ItemRequest* gift);  // null: he gives nothing
    static void Answer(const FriendCard& card, bool yes);
    const FriendCard* Chosen() const { return _chosen < _friends.size() ? &_friends[_chosen] : nullptr; }

    std::vector<FriendCard> _friends;
    std::size_t _chosen = 0;
    std::string _accepted;  // is a friend in a moment, and chosen then
    std::vector<Ref<PanelMenuSocialFriendObject>> _rows;
};
