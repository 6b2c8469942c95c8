#include "screens/social/PanelMenuSocial.h"

#include <algorithm>

#include "alliance/AllianceManager.h"
#include "alliance/AllianceTexts.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "config/inbox/Inbox.h"
#include "engine/base/FileWriter.h"
#include "engine/base/Text.h"
#include "engine/render/Window.h"
#include "engine/widgets/UISteady.h"
#include "fight/menu/MenuManagerEvents.h"
#include "hub/GameManager.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/AsyncAlliance.h"
#include "online/clan/ClanCalls.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanInvites.h"
#include "online/records/QV_Friends.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_AsyncRewards.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/AccountLevel.h"
#include "player/PlayerData.h"
#include "player/items/ItemInfo.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/XpLevels.h"
#include "save/PlayerSaveData.h"
#include "screens/alliance/AllianceActions.h"
#include "screens/alliance/AllianceBadges.h"
#include "screens/alliance/PanelPopupAllianceClanInfo.h"
#include "screens/frame/UIManager.h"
#include "screens/home/ScreenTarget.h"
#include "screens/home/SessionStart.h"
#include "screens/items/FullPurses.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/items/PanelPopupItemReward.h"
#include "screens/social/FriendCard.h"
#include "screens/squad/SquadLook.h"
#include "ui/ChangingText.h"
#include "ui/PopupManager.h"
#include "ui/TileList.h"
#include "ui/events/MenuEvents.h"
#include "ui/events/PanelMenuAllianceTabEvents.h"
#include "ui/events/PanelMenuNavigationEvents.h"
#include "ui/events/PanelMenuObjectivesEvents.h"
#include "ui/events/PanelMenuPlayerEvents.h"
#include "ui/events/PanelMenuSubNavigationEvents.h"
#include "ui/events/ScreenBackEvents.h"
#include "ui/widgets/NewsBadge.h"

LAYOUT_CLASS(PanelMenuSocialInboxObject);
LAYOUT_CLASS(PanelMenuSocial);

namespace {

// The time until a message expires. Empty if it stays, or if its gift was collected.
std::string TimeLeft(const InboxMessage& message) {
    std::int64_t seconds = message.m_RefRewardMsg->RemainingTime() / 1000;
    bool ends = message.m_bIsTimerActive && seconds > 0 && !message.IsClaimed();
    return ends ? Localize("k_INBOX_MSG_EXPIRES_IN", QVAsyncTimer::FormattedTime(seconds)) : "";
}

// Notes in the save that a gift was collected. Returns false if the save has noted it before.
bool Take(std::int64_t id) {
    constexpr std::size_t Remembered = 100;  // number of gifts; the oldest are forgotten
    std::string& known = PlayerData::Instance->m_takenMessages;
    std::vector<std::string> ids = Split(known, ',');
    if (std::ranges::count(ids, std::to_string(id))) return false;
    ids.push_back(std::to_string(id));
    if (ids.size() > Remembered) ids.erase(ids.begin());
    known = engine::Join(ids, ",");
    return true;
}

Ptr<QV_ClanInvite> InviteOf(const InboxMessage& message) {
    Ptr<QV_Player> player = QV_SignedIn::Player();
    return player && player->clanInvites ? player->clanInvites->GetInvite(message.m_productId) : nullptr;
}

// Keeps only the newest invitation of each alliance, and at most 20.
void KeepOneOfEach(std::vector<InboxMessage>& invites) {
    constexpr std::size_t Most = 20;
    std::vector<std::string> alliances;
    std::erase_if(invites, [&](const InboxMessage& message) {
        Ptr<QV_ClanInvite> invite = InviteOf(message);
        // Keeps an invitation whose details the service hasn't sent yet. When the player presses it, the game finds out
        // whether it is still valid.
        if (!invite) return false;
        bool isKnown = std::ranges::count(alliances, invite->id) > 0;
        alliances.push_back(invite->id);
        return isKnown;
    });
    if (invites.size() > Most) invites.erase(invites.begin() + Most, invites.end());
}

// The message's author gives a localisation key or the text itself.
std::string ButtonText(const InboxMessage& message) {
    const std::string& name = message.m_buttonName;
    return name.empty() ? Localize("k_INBOX_GO") : Localization::Has(name) ? Localize(name) : name;
}

bool MayBeInvited() {
    bool isFarEnough = AllianceManager::HasViewedAlliance() ||
                       AccountLevel::OfPlayer() >= GameVariables::Instance().AllianceUnlockLevel;
    return InboxMessage::TakesInvites() && isFarEnough;
}

}  // namespace

void PanelMenuSocialInboxObject::EnableMessage(const InboxMessage& message, Callback<> select) {
    _select = std::move(select);
    spriteMessage->SetSprite(message.RewardValid() ? "IconGift" : "IconMail");
    labelName->SetText(UILabel::Plain(message.m_RefRewardMsg->RewardName()));
    labelDescription->SetText(UILabel::Plain(message.m_RefRewardMsg->Description()));
    ShowTime(message);
    gridTexts->Reposition();
    objUnread->SetActive(!message.m_RefRewardMsg->IsRewardVisited());
    objClaimed->SetActive(message.IsClaimed());
}
void PanelMenuSocialInboxObject::ShowTime(const InboxMessage& message) {
    labelTimer->SetText(TimeLeft(message));
    SetActive(labelTimer, !TimeLeft(message).empty());
}

Ref<PanelMenuSocial> PanelMenuSocial::_instance;
eSocialState PanelMenuSocial::Shown() {
    return _instance && _instance->IsShown() ? _instance->_state : eSocialState::NONE;
}

void PanelMenuSocial::InitializePanel() {
    _instance = this;
    panelUserChat->Initialize(false), panelChat->Initialize(false), panelFriends->Initialize(false);
    ScreenBackEvents::OnSocialBackEvent.Add(this,
                                            [] { UIManager::OnMenuUITransitionEvent(UIManager::StateMenuBack()); });
    AllianceManager::OnUpdateReceiveInvitesToggleEvent.Add(this, [this] { ShowInvitesToggle(false); });
    AsyncAlliance::OnAllianceChangedEvent.Add(this, [this] {
        if (IsShown() && _state == eSocialState::INVITES) Refresh();
        if (IsShown() && _state == eSocialState::CHAT && panelChat->IsShown() != AllianceManager::IsInAlliance())
            ShowAllianceChat(false);
    });
    QV_Friends::OnChangedEvent.Add(this, [this] {
        if (IsShown()) ShowBadges();
    });
    PanelMenuNavigationEvents::OnRefreshNavigationEvent.Add(this, [this](auto state) {
        bool isAlliance = state == PanelMenuNavigationEvents::NavigationState::ALLIANCE;
        if (isAlliance && IsShown()) ShowBadges();
    });
    OnSocialAttemptChangeStateEvent.Add(this, [this](eSocialState state) {
        if (state != _state) ChangeState(state);
    });
    Inbox::OnArrived.Add(this, [this] {
        if (IsShown()) Refresh();
    });
    OnMessageWantedEvent.Add(this, [this](const std::string& message) {
        _wanted = message;
        if (IsShown() && !_wanted.empty()) Refresh();
    });
}

void PanelMenuSocial::PrepareEnablePanel(bool) {
    UIManager::OnMenuSubstateChangeEvent(1);
    tabs.Hide();
    inboxMessages.clear();
    _told = -1;
    ShowTabs();
    ShowPages(true);
    Refresh();
    RestartRoutine("UpdateTime", UpdateTime());
    RestartRoutine("AskForInvites", AskForInvites());
}

void PanelMenuSocial::CompleteEnablePanel() {
    if (Message()) LoadMessage(inboxIndex);
}

void PanelMenuSocial::PrepareDisablePanel(bool) {
    _pages.clear();  // while this page fades out, the tabs already belong to the next screen
    PanelMenuSubNavigationEvents::HideTabs();
    tabs.Show();
}

std::vector<eSocialState> PanelMenuSocial::PagesNow() {
    std::vector<eSocialState> pages{eSocialState::INBOX, eSocialState::FRIENDS};
    if (MayBeInvited()) pages.push_back(eSocialState::INVITES);
    if (GameManager::Instance->CanJoinChatServer() || QV_AsyncChat::IsConnected()) pages.push_back(eSocialState::CHAT);
    return pages;
}

static std::string TitleOf(eSocialState page) {
    return Localize(page == eSocialState::INBOX     ? "k_INBOX_TEXT"
                    : page == eSocialState::FRIENDS ? "k_FRIENDS"
                    : page == eSocialState::INVITES ? "k_INVITES_TEXT"
                                                    : "k_ALLIANCE_AL_CHAT");
}

void PanelMenuSocial::ShowTabs() {
    _pages = PagesNow();
    std::vector<std::string> names;
    for (eSocialState page : _pages) names.push_back(TitleOf(page));
    auto open = std::ranges::find(_pages, _state);
    if (open == _pages.end()) _state = _pages.front(), open = _pages.begin();
    PanelMenuSubNavigationEvents::OnSubNavigationNavEvent(int(open - _pages.begin()), names, [this](int page) {
        ChangeState(_pages[std::size_t(page)]);
        return true;
    });
}

std::map<eSocialState, int> PanelMenuSocial::Waiting() {
    std::map<eSocialState, int> counts{{eSocialState::FRIENDS, FriendCard::Waiting()},
                                       {eSocialState::CHAT, AllianceBadges::Private()}};
    for (const InboxMessage& message : InboxMessage::All())
        if (!message.m_RefRewardMsg->IsRewardVisited())
            ++counts[message.m_isInvite ? eSocialState::INVITES : eSocialState::INBOX];
    return counts;
}

eSocialState PanelMenuSocial::WaitingPage() {
    auto counts = Waiting();
    for (eSocialState page : {eSocialState::INBOX, eSocialState::FRIENDS, eSocialState::INVITES, eSocialState::CHAT})
        if (counts[page] > 0) return page;
    return eSocialState::INBOX;
}

void PanelMenuSocial::ShowBadges() {
    // A tab has come or gone, for example because the connection was lost.
    if (!_pages.empty() && _pages != PagesNow()) {
        const eSocialState open = _state;
        ShowTabs();
        if (_state != open) CallLater("ChangeState", 0, [this] { ChangeState(_state); });
    }
    auto counts = Waiting();
    if (AllianceManager::IsInAlliance()) counts[eSocialState::CHAT] += AllianceBadges::Texts();
    for (std::size_t i = 0; i < _pages.size(); ++i)
        PanelMenuSubNavigationEvents::OnRefreshSubNavigationBadgeCount(
            int(i),
            NewsBadge::Of(_pages[i] == eSocialState::INBOX ? InboxMessage::CountGifts() : 0, counts[_pages[i]]));
    PanelMenuPlayerEvents::OnInboxRefreshEvent(InboxMessage::CountUnread(), 0);
}

void PanelMenuSocial::ChangeState(eSocialState state) {
    _state = state == eSocialState::NONE ? eSocialState::INBOX : state;
    inboxMessages.clear();
    if (!IsShown()) return;
    ShowTabs();
    ShowPages(false);
    Refresh();
}

static void Toggle(PanelBase& panel, bool shown, bool instant) {
    if (shown) panel.Enable(instant);
    else panel.Disable(instant);
}
void PanelMenuSocial::ShowPages(bool instant) {
    MenuEvents::OnPageShown("SOCIAL", NameOf(_state));
    bool isChat = _state == eSocialState::CHAT, isFriends = _state == eSocialState::FRIENDS;
    objInbox->SetActive(!isChat && !isFriends);
    Toggle(*panelUserChat, isChat, instant);
    ShowAllianceChat(instant);
    Toggle(*panelFriends, isFriends, instant);
}
void PanelMenuSocial::ShowAllianceChat(bool instant) {
    const bool hasAlliance = AllianceManager::IsInAlliance();
    Toggle(*panelChat, hasAlliance && _state == eSocialState::CHAT, instant);
    panelUserChat->transform().SetLocalPosition({hasAlliance ? 580 : 420, 0, 0});
}

// Whether a message was read. One with a gift counts as read once the gift is collected.
static bool IsRead(const InboxMessage& message) { return message.m_RefRewardMsg->IsRewardVisited(); }

void PanelMenuSocial::Refresh() {
    const std::int64_t shown = Message() ? Message()->m_RefRewardMsg->rewardId : -1;
    inboxMessages = InboxMessage::All();
    _known = inboxMessages.size();
    std::erase_if(inboxMessages,
                  [this](auto& message) { return message.m_isInvite != (_state == eSocialState::INVITES); });
    if (_state == eSocialState::INVITES) KeepOneOfEach(inboxMessages);
    auto same = std::ranges::find(inboxMessages, shown, [](auto& each) { return each.m_RefRewardMsg->rewardId; });
    auto wanted = std::ranges::find_if(inboxMessages, [this](auto& each) {
        return !_wanted.empty() && each.m_RefRewardMsg->uniqueIdForDev.starts_with(_wanted);
    });
    if (wanted != inboxMessages.end()) same = wanted, _wanted.clear();
    if (same != inboxMessages.end()) inboxIndex = std::size_t(same - inboxMessages.begin());
    else if (shown < 0) {
        inboxIndex = 0;
        if (Message() && IsRead(*Message())) inboxIndex = NextWaiting();
    } else inboxIndex = std::min(inboxIndex, std::max<std::size_t>(inboxMessages.size(), 1) - 1);
    LoadList();
    ShowInvitesToggle(true);
    SetActive(objMessage, Message() != nullptr);
    if (Message()) LoadMessage(inboxIndex);
    ShowCompany();
    ShowBadges();
}

void PanelMenuSocial::ShowCompany() {
    if (_state == eSocialState::FRIENDS) return;
    const bool isFull = _state == eSocialState::CHAT ? AllianceManager::IsInAlliance() : !inboxMessages.empty();
    if (isFull) MenuManagerEvents::OnCameraTransitionEvent(eMenuView::DEFAULT);
    else MenuManagerEvents::ShowBesidePage({PlayerData::Instance->m_bestCharacter});
}

void PanelMenuSocial::LoadList() {
    ShowTiles(inboxObjects, *gridInbox, inboxMessages.size(), [this](auto& row, std::size_t i) {
        row.EnableMessage(inboxMessages[i], {this, [this, i] { Choose(i); }});
    });
    scrollInbox->ResetPosition();
    ScrollToChosen();
    bool isEmpty = inboxMessages.empty(), isInvites = _state == eSocialState::INVITES;
    objEmpty->SetActive(isEmpty);
    Ptr<QV_Clan> clan = isInvites ? QV_SignedIn::Clan() : nullptr;
    labelEmpty->SetText(clan ? Localize("k_INVITES_MEMBER", UILabel::Plain(clan->name))
                             : Localize(isInvites ? "k_INVITES_EMPTY" : "k_INBOX_EMPTY"));
    labelAlliance->SetText(Localize(clan ? "k_INBOX_GO" : "k_PROFILE_NO_ALLIANCE"));
    buttonAlliance->SetActive(isInvites && XpLevels::IsModeOpen(eGameMode::ALLIANCE_EVENT));
    buttonGoals->SetActive(!isInvites);
    objInvites->transform.SetLocalPosition({isEmpty ? 390 : -500, isEmpty ? -310 : -420, 0});
    buttonClaimAll->SetActive(std::ranges::count_if(inboxMessages, &InboxMessage::CanClaim) > 1);
}

void PanelMenuSocial::OnButton_Alliance() { UIManager::Instance->ShowAlliance(eAlliancePage::JOIN); }
void PanelMenuSocial::OnButton_Goals() { UIManager::Instance->ShowObjectives(eObjectivesState::ACHIEVEMENTS); }

void PanelMenuSocial::ScrollToChosen() {
    constexpr std::size_t Seen = 4;
    if (inboxIndex >= Seen) scrollInbox->SetDragAmount(0, float(inboxIndex) / float(inboxMessages.size() - 1));
}

void PanelMenuSocial::Choose(std::size_t index) {
    _wanted.clear();
    LoadMessage(index);
}

void PanelMenuSocial::LoadMessage(std::size_t index) {
    inboxIndex = index;
    const InboxMessage& message = inboxMessages[index];
    InboxSystem::Reward& reward = *message.m_RefRewardMsg;
    UISteady::Shows(gridButtons->Object(), NumberText(reward.rewardId));
    const bool isSeen = objInbox->IsActive() && !InTransition();
    if (isSeen && !message.RewardValid() && !reward.IsRewardVisited()) {
        reward.SetIsRewardVisited(true);
        inboxObjects[index]->EnableMessage(message, {this, [this, index] { Choose(index); }});
        ShowBadges();
    }
    if (isSeen && message.CanClaim()) SessionStart::HasSeenGifts();
    for (std::size_t i = 0; i < inboxObjects.size(); ++i) inboxObjects[i]->Highlight(i == index);
    if (isSeen && std::exchange(_told, reward.rewardId) != reward.rewardId) OnMessageShown(message);
    const std::string& picture = reward.rwdUrl.empty() ? reward.npc_icon_url : reward.rwdUrl;
    if (textureMessage->Picture() != picture) textureMessage->Clear();
    textureMessage->SetPicture(picture);
    labelTitle->SetText(UILabel::Plain(reward.RewardName()));
    labelText->SetText(UILabel::Plain(reward.Description()) +
                       (message.m_isForNewerGame ? "\n\n" + Localize("k_INBOX_FOR_NEWER_GAME") : ""));
    labelTime->SetText(TimeLeft(message));
    ShowOwnRobot(message, picture.empty());
    LoadItems(message);
    LoadClan(message);

    ScreenTarget target{message.navigate, message.m_productId};
    bool canCollect = message.CanClaim() || message.IsProgressionReward();
    buttonCollect->SetActive(canCollect);
    buttonNext->SetActive(!canCollect && NextWaiting() != index);
    buttonDelete->SetActive(!message.CanClaim() && !message.m_isInvite);
    buttonURL->SetActive(!message.m_URL.empty());  // shown even if the link has no text
    labelURL->SetText(UILabel::Plain(message.m_URLText.empty() ? Localize("k_INBOX_READ") : message.m_URLText));
    buttonNavigate->Object().SetActive(message.m_isInvite || target.screen != UIFeedNavigation::NONE);
    buttonNavigate->SetEnabled(message.m_isInvite || target.IsForSale());
    labelNavigate->SetText(UILabel::Plain(ButtonText(message)));
    gridButtons->maxPerLine = std::max(3, int(gridButtons->Items().size()));
    gridButtons->transform().SetLocalScale(glm::vec3(3.0f / float(gridButtons->maxPerLine)));
    gridButtons->Reposition();
}

void PanelMenuSocial::ShowOwnRobot(const InboxMessage& message, bool hasNoPicture) {
    constexpr std::size_t Short = 150;
    const bool isShort = message.m_RefRewardMsg->Description().size() < Short && message.m_RewardItem.size() <= 2;
    const bool isShown = hasNoPicture && isShort && !message.m_isInvite;
    objOwn->SetActive(isShown);
    if (isShown) textureOwn->SetPicture(SquadLook::Portrait(PlayerData::Instance->m_bestCharacter));
    middle = isShown ? 230 : 0;
    labelText->SetWidth(isShown ? 440 : 820);
    labelText->SetPlace({middle, labelText->Place().y});
}

void PanelMenuSocial::LoadItems(const InboxMessage& message) {
    ShowTiles(itemObjects, *gridItems, message.m_RewardItem.size(), [&](auto& tile, std::size_t i) {
        tile.InitItem(false);
        tile.EnableItem(ItemInfo(message.m_RewardItem[i]));
        tile.SetInactive(!message.CanClaim());
    });
    // Shrinks several rows so that they fit between the text and the buttons.
    constexpr float Room = 290;
    const std::size_t line = std::size_t(gridItems->maxPerLine), rows = (message.m_RewardItem.size() + line - 1) / line;
    gridItems->transform().SetLocalPosition({middle, rows > 1 ? -92 : -130, 0});
    gridItems->transform().SetLocalScale(glm::vec3(rows > 1 ? Room / (float(rows) * gridItems->cellHeight) : 1));
    objClaimed->transform.SetLocalPosition({middle, objClaimed->transform.LocalPosition().y, 0});
    objClaimed->SetActive(message.IsClaimed());
}

void PanelMenuSocial::LoadClan(const InboxMessage& message) {
    Ptr<QV_ClanInvite> invite = message.m_isInvite ? InviteOf(message) : nullptr;
    objClan->SetActive(invite && invite->clan);
    if (!invite || !invite->clan) return;
    ShowClan(invite->clan);
    if (invite->clan->id == QV_SignedIn::ClanId()) return;
    AskService(GetClanInfo{invite->clan->id}, {this, [this, clan = invite->clan](auto& now) {
                                                   if (!now) return;
                                                   // Other players may have joined the alliance since the invitation.
                                                   clan->CopyFrom(**now);
                                                   auto shown = Message() ? InviteOf(*Message()) : nullptr;
                                                   if (shown && shown->clan == clan) ShowClan(clan);
                                               }});
}

void PanelMenuSocial::ShowClan(const Ptr<QV_Clan>& clan) {
    spriteClanIcon->Show(*clan);
    labelClanName->SetText(UILabel::Plain("[" + clan->tag + "] " + clan->name));
    ChangingText::Show(*labelClanMembers, [clan] {
        const std::string members = AllianceTexts::Members(*clan), wait = AllianceActions::TellWait(*clan);
        return wait.empty() ? members : members + " · " + wait;
    });
}

std::size_t PanelMenuSocial::NextWaiting() const {
    for (std::size_t step = 1; step < inboxMessages.size(); ++step) {
        std::size_t next = (inboxIndex + step) % inboxMessages.size();
        if (!IsRead(inboxMessages[next])) return next;
    }
    return inboxIndex;
}

Routine PanelMenuSocial::UpdateTime() {
    for (;; co_await RealSeconds(1)) {
        if (_state == eSocialState::INBOX && QV_AsyncRewards::Instance) QV_AsyncRewards::Instance->Hurry();
        bool hasEnded = false;
        for (auto& each : inboxMessages)
            if (each.m_RefRewardMsg->IsExpired()) OnMessageLeft(each, false), hasEnded = true;
        if (hasEnded || InboxMessage::All().size() != _known) Refresh();
        for (std::size_t i = 0; i < inboxMessages.size(); ++i) inboxObjects[i]->ShowTime(inboxMessages[i]);
        if (Message()) labelTime->SetText(TimeLeft(*Message()));
    }
}

// Asks for the invitations every few seconds: new ones arrive, and old ones end when their alliance does.
Routine PanelMenuSocial::AskForInvites() {
    for (;; co_await RealSeconds(5)) {
        co_await Until([this] { return _state == eSocialState::INVITES && QV_SignedIn::IsInitialized(); });
        AskService(GetPendingClanInvites{QV_SignedIn::Me()});
    }
}

void PanelMenuSocial::ShowInvitesToggle(bool instant) {
    objInvites->SetActive(_state == eSocialState::INVITES);
    toggleInvites->Toggle(AllianceManager::Instance->ReceiveInvites(), instant);
}
void PanelMenuSocial::OnButton_ToggleInvites() {
    AllianceManager& alliance = *AllianceManager::Instance;
    if (alliance.CanToggleReceiveInvites()) return alliance.SetReceiveInvites(!alliance.ReceiveInvites());
    std::string wait = QVAsyncTimer::ToldTime(alliance.ReceiveInviteToggleRemainingTime());
    PopupManager::Tell(Localize("k_RECEIVE_INVITE_TOGGLE_ERR_TITLE"), Localize("k_RECEIVE_INVITE_TOGGLE_ERR", wait));
}

void PanelMenuSocial::OnButton_Delete() {
    if (!Message()) return;
    OnMessageLeft(*Message(), false);
    Message()->m_RefRewardMsg->SetIsRewardCollected(true);
    Refresh();
}
void PanelMenuSocial::OnButton_URL() {
    if (Message()) engine::Window::OpenAddress(Message()->m_URL);
}
// Opens the screen to which the message leads. An invitation opens a popup about the alliance.
void PanelMenuSocial::OnButton_Navigate() {
    if (!Message()) return;
    OnMessageLeft(*Message(), true);
    if (!Message()->m_isInvite)
        return ScreenTarget{Message()->navigate, Message()->m_productId, Message()->m_showPopup}.Open();
    Ptr<QV_ClanInvite> invite = InviteOf(*Message());
    if (invite && invite->IsValid()) return PanelPopupAllianceClanInfo::Open(invite->clan, invite->inviteID);
    PopupManager::Tell(Localize("k_ALLIANCE_INVITE_EXPIRED_TITLE"), Localize("k_ALLIANCE_INVITE_EXPIRED"));
}
void PanelMenuSocial::OnButton_Collect() {
    if (!Message()) return;
    if (!Message()->IsProgressionReward()) return AttemptClaim({*Message()});
    auto taken = [reward = Message()->m_RefRewardMsg] { reward->SetIsRewardCollected(true); };
    PlayerSaveData::Instance->OfferEarlier(Message()->version, {this, taken});
}
void PanelMenuSocial::OnButton_Next() {
    if (!Message()) return;
    Choose(NextWaiting());
    ScrollToChosen();
}

void PanelMenuSocial::AttemptClaim(const std::vector<InboxMessage>& messages) {
    std::vector<RewardItem> items;
    for (const InboxMessage& message : messages)
        if (message.CanClaim()) items.insert(items.end(), message.m_RewardItem.begin(), message.m_RewardItem.end());
    FullPurses::Ask(items, {this, [this, messages] { Claim(messages); }});
}

void PanelMenuSocial::Claim(const std::vector<InboxMessage>& messages) {
    std::vector<RewardItem> items;
    std::vector<engine::Ptr<InboxSystem::Reward>> taken;
    std::vector<const InboxMessage*> given;
    for (const InboxMessage& message : messages) {
        if (!message.CanClaim() || !message.m_RefRewardMsg->IsActive()) continue;
        taken.push_back(message.m_RefRewardMsg);
        if (!Take(message.m_RefRewardMsg->rewardId)) continue;
        items.insert(items.end(), message.m_RewardItem.begin(), message.m_RewardItem.end());
        given.push_back(&message);
    }
    if (!items.empty()) {
        PanelMenuPlayerEvents::OnToggleTallyEvent(false);
        RewardAnalyser::ProcessRewardList(items);
    }
    for (const InboxMessage* message : given) OnMessageClaimed(*message, messages.size() > 1);
    for (auto& reward : taken)
        // A message that the game itself has made is marked as read before the save, so that the mark and the gift are
        // in the same save.
        if (reward->isLocal) reward->SetIsRewardVisited(true);
    PlayerSaveData::Instance->Save(SaveTo::Service);
    engine::FileWriter::Flush();  // the service must not delete a message before its gift is safely stored
    for (auto& reward : taken) reward->SetIsRewardVisited(true);
    if (items.empty()) return Refresh();
    std::vector<std::string> reasons;  // with several gifts, the popup names the message of each
    for (const InboxMessage* message : given) reasons.push_back(message->m_RefRewardMsg->RewardName());
    PopupManager::Open<PanelPopupItemReward>().ShowPopup(
        Localize(items.size() > 1 ? "k_INBOX REWARDS" : "k_INBOX REWARD"), Join(reasons, "\n"), items);
    Refresh();
    RestartRoutine("ShowFurtherRewards", ShowFurtherRewards());
}

// After the gifts, shows the rewards that still wait for a popup, such as those for further copies of a robot.
Routine PanelMenuSocial::ShowFurtherRewards() {
    do {
        while (PopupManager::Instance->PopupActive()) co_await NextFrame();
    } while (RewardAnalyser::DisplayOverdriveRewards({}) || RewardAnalyser::DisplayCachedRewards(eGameMode::MAX, {}));
}
