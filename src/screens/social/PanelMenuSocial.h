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

// The screen with messages, friends, alliance invitations and the chat.
class PanelMenuSocial : public PanelBase, public PanelMenuSocialEvents {
public:
    eSocialState State() const { return _state; }
    static eSocialState Shown();                   // NONE if the screen is closed
    static std::map<eSocialState, int> Waiting();  // number of new things, by page
    static eSocialState WaitingPage();             // the first page with something new, or else the inbox

    HANDLER(OnButton_Collect);
    HANDLER(OnButton_Next);
    HANDLER(OnButton_ClaimAll) { AttemptClaim(inboxMessages); }
    HANDLER(OnButton_Delete);
    HANDLER(OnButton_URL);
    HANDLER(OnButton_Navigate);
    HANDLER(OnButton_ToggleInvites);  // switches invitations from alliances on or off

private:
    WIDGET(SceneObject, objInbox);
    WIDGET(PanelMenuAllianceUserChat, panelUserChat);
    WIDGET(PanelMenuAllianceChat, panelChat);
    WIDGET(PanelMenuSocialFriends, panelFriends);
    WIDGET(UIScrollView, scrollInbox);
    WIDGET(UIGrid, gridInbox);
    WIDGET(SceneObject, objEmpty);
    WIDGET(UILabel, labelEmpty);
    WIDGET(SceneObject, buttonAlliance);
    WIDGET(UILabel, labelAlliance);
    HANDLER(OnButton_Alliance);
    WIDGET(SceneObject, buttonGoals);
    HANDLER(OnButton_Goals);
    WIDGET(SceneObject, objInvites);
    WIDGET(PanelMenuSettingsToggleObject, toggleInvites);
    WIDGET(SceneObject, buttonClaimAll);
    WIDGET(SceneObject, objMessage);
    WIDGET(UITexture, textureMessage);
    WIDGET(SceneObject, objOwn);
    WIDGET(UITexture, textureOwn);
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelText);
    WIDGET(UILabel, labelTime);
    WIDGET(UIGrid, gridItems);
    WIDGET(SceneObject, objClaimed);
    WIDGET(SceneObject, objClan);
    WIDGET(AllianceSign, spriteClanIcon);
    WIDGET(UILabel, labelClanName);
    WIDGET(UILabel, labelClanMembers);
    WIDGET(UIGrid, gridButtons);
    WIDGET(SceneObject, buttonCollect);
    WIDGET(SceneObject, buttonNext);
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
    void Choose(std::size_t index);
    void ShowOwnRobot(const InboxMessage& message, bool hasNoPicture);
    void LoadItems(const InboxMessage& message);
    void LoadClan(const InboxMessage& message);
    void ShowClan(const Ptr<QV_Clan>& clan);
    void ShowBadges();
    void ShowInvitesToggle(bool instant);
    void Refresh();
    std::size_t NextWaiting() const;  // the next message that is new or has a gift, or else the current one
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
    std::vector<eSocialState> _pages;
    std::vector<InboxMessage> inboxMessages;
    std::size_t inboxIndex = 0;
    float middle = 0;  // horizontal centre of the shown message's text
    // Beginning of the id of a message to show, which may not have arrived yet.
    std::string _wanted;
    std::size_t _known = 0;   // number of messages on all pages
    std::int64_t _told = -1;  // id of the message for which OnMessageShown was raised most recently; -1: none
    std::vector<Ref<PanelMenuSocialInboxObject>> inboxObjects;
    std::vector<Ref<PanelMenuItemObject>> itemObjects;
    TabBar tabs;
};
