#pragma once
#include <map>
#include <vector>

#include "player/items/InboxMessage.h"
#include "screens/alliance/AllianceSign.h"
#include "screens/alliance/chat/PanelMenuAllianceChat.h"
#include "screens/alliance/chat/PanelMenuAllianceUserChat.h"
#include "screens/menu/TabBar.h"
#include "screens/settings/PanelMenuSettingsToggleObject.h"
#include "screens/social/PanelMenuSocialFriends.h"
#include "ui/PanelBase.h"
#include "ui/events/PanelMenuSocialEvents.h"

class PanelMenuItemObject;

// A message's row in the list.
class PanelMenuSocialInboxObject : public engine::UIView {
public:
    void EnableMessage(const InboxMessage& message, Callback<> select);
    void ShowTime(const InboxMessage& message);
    void Highlight(bool on) { objSelected->SetActive(on); }
    HANDLER(OnButton_Select) { _select(); }

private:
    WIDGET(UISprite, spriteMessage);
    WIDGET(UIGrid, gridTexts);
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelDescription);
    WIDGET(UILabel, labelTimer);
    WIDGET(SceneObject, objUnread);
    WIDGET(SceneObject, objClaimed);
    WIDGET(SceneObject, objSelected);

    Callback<> _select;
};

// What was sent to the player: all messages on the left, the chosen one on the right with what it gives and where it
// leads. Invitations into alliances have a page of their own, and so has the chat.
class PanelMenuSocial : public PanelBase, public PanelMenuSocialEvents {
public:
    eSocialState State() const { return _state; }
    static eSocialState Shown();                   // NONE while it isn't there
    static std::map<eSocialState, int> Waiting();  // what is new on each page
    static eSocialState WaitingPage();  // that the number at the letter counts; the inbox when there is nothing new

    HANDLER(OnButton_Collect);
    HANDLER(OnButton_Next);
    HANDLER(OnButton_ClaimAll) { AttemptClaim(inboxMessages); }
    HANDLER(OnButton_Delete);
    HANDLER(OnButton_URL);
    HANDLER(OnButton_Navigate);
    HANDLER(OnButton_ToggleInvites);  // whether alliances may invite him

private:
    WIDGET(SceneObject, objInbox);
    WIDGET(PanelMenuAllianceUserChat, panelUserChat);
    WIDGET(PanelMenuAllianceChat, panelChat);
    WIDGET(PanelMenuSocialFriends, panelFriends);
    WIDGET(UIScrollView, scrollInbox);
    WIDGET(UIGrid, gridInbox);
    WIDGET(SceneObject, objEmpty);
    WIDGET(UILabel, labelEmpty);
    WIDGET(SceneObject, buttonAlliance);  // where no invitation waits
    WIDGET(UILabel, labelAlliance);
    HANDLER(OnButton_Alliance);
    WIDGET(SceneObject, buttonGoals);  // which send what arrives here
    HANDLER(OnButton_Goals);
    WIDGET(SceneObject, objInvites);
    WIDGET(PanelMenuSettingsToggleObject, toggleInvites);
    WIDGET(SceneObject, buttonClaimAll);
    WIDGET(SceneObject, objMessage);
    WIDGET(UITexture, textureMessage);
    WIDGET(SceneObject, objOwn);  // the player's robot, beside a short message that brings no picture
    WIDGET(UITexture, textureOwn);
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelText);
    WIDGET(UILabel, labelTime);
    WIDGET(UIGrid, gridItems);
    WIDGET(SceneObject, objClaimed);
    WIDGET(SceneObject, objClan);  // that invites the player
    WIDGET(AllianceSign, spriteClanIcon);
    WIDGET(UILabel, labelClanName);
    WIDGET(UILabel, labelClanMembers);
    WIDGET(UIGrid, gridButtons);
    WIDGET(SceneObject, buttonCollect);
    WIDGET(SceneObject, buttonNext);  // where there is nothing to collect, and other messages wait
    WIDGET(SceneObject, buttonDelete);
    WIDGET(SceneObject, buttonURL);
    WIDGET(UILabel, labelURL);
    WIDGET(UIButton, buttonNavigate);
    WIDGET(UILabel, labelNavigate);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void CompleteEnablePanel() override;
    void PrepareDisablePanel(bool instant) override;

    void ChangeState(eSocialState state);
    static std::vector<eSocialState> PagesNow();
    void ShowTabs();
    void ShowPages(bool instant);
    void ShowAllianceChat(bool instant);
    void LoadList();
    void ShowCompany();
    void ScrollToChosen();
    void LoadMessage(std::size_t index);
    void Choose(std::size_t index);  // the player does
    void ShowOwnRobot(const InboxMessage& message, bool hasNoPicture);
    void LoadItems(const InboxMessage& message);
    void LoadClan(const InboxMessage& message);
    void ShowClan(const Ptr<QV_Clan>& clan);
    void ShowBadges();
    void ShowInvitesToggle(bool instant);
    void Refresh();                   // the messages have changed
    std::size_t NextWaiting() const;  // that is new or holds a gift; the chosen one when there is no other
    Routine UpdateTime();
    Routine AskForInvites();
    void AttemptClaim(const std::vector<InboxMessage>& messages);
    void Claim(const std::vector<InboxMessage>& messages);
    Routine ShowFurtherRewards();
    const InboxMessage* Message() const {
        return inboxIndex < inboxMessages.size() ? &inboxMessages[inboxIndex] : nullptr;
    }

    static Ref<PanelMenuSocial> _instance;
    eSocialState _state = eSocialState::INBOX;
    std::vector<eSocialState> _pages;  // that are shown
    std::vector<InboxMessage> inboxMessages;
    std::size_t inboxIndex = 0;
    float middle = 0;         // of what the shown message says
    std::string _wanted;      // how the id of a message begins to which the player was led: it may still be on its way
    std::size_t _known = 0;   // messages on all pages
    std::int64_t _told = -1;  // the last one that he was shown: it is loaded again with each news
    std::vector<Ref<PanelMenuSocialInboxObject>> inboxObjects;
    std::vector<Ref<PanelMenuItemObject>> itemObjects;
    TabBar tabs;
};
