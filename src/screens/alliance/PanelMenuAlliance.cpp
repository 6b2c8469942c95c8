#include <string>
#include <vector>

#include "alliance/AllianceManager.h"
#include "alliance/war/AllianceWarManager.h"
#include "config/ClanRulesData.h"
#include "config/GameSwitches.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/CharacterTypes.h"
#include "core/GameClock.h"
#include "core/GameTypes.h"
#include "engine/base/Enum.h"
#include "engine/widgets/UIRoot.h"
#include "fight/menu/MenuManagerEvents.h"
#include "hub/AsyncGameManager.h"
#include "hub/GameManager.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/AsyncAlliance.h"
#include "online/clan/ClanActivityManager.h"
#include "online/clan/ClanMemberCalls.h"
#include "online/clan/ClanMembership.h"
#include "online/service/AsyncErrorHandler.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "player/AccountLevel.h"
#include "player/PlayerData.h"
#include "player/items/XpLevels.h"
#include "progression/MapPosition.h"
#include "progression/events/EventManager.h"
#include "save/PlayerSaveData.h"
#include "screens/alliance/AllianceActions.h"
#include "screens/alliance/AllianceBadges.h"
#include "screens/alliance/PanelMenuAllianceClanSearch.h"
#include "screens/alliance/PanelMenuAllianceCreate.h"
#include "screens/alliance/PanelMenuAllianceHome.h"
#include "screens/alliance/PanelMenuAllianceMembers.h"
#include "screens/alliance/chat/PanelMenuAllianceChat.h"
#include "screens/alliance/chat/PanelMenuAllianceUserChat.h"
#include "screens/alliance/events/EndOfEvent.h"
#include "screens/alliance/events/PanelMenuAllianceEvents.h"
#include "screens/alliance/treasury/PanelMenuAllianceTreasury.h"
#include "screens/alliance/war/PanelMenuAllianceWars.h"
#include "screens/frame/UIManager.h"
#include "screens/hub/ModeHub.h"
#include "ui/PanelBase.h"
#include "ui/PopupManager.h"
#include "ui/UISounds.h"
#include "ui/events/MenuEvents.h"
#include "ui/events/PanelMenuAllianceTabEvents.h"
#include "ui/events/PanelMenuLockedEvents.h"
#include "ui/events/PanelMenuNavigationEvents.h"
#include "ui/events/PanelMenuPlayerEvents.h"
#include "ui/events/PanelMenuSubNavigationEvents.h"
#include "ui/events/PanelNotificationEvents.h"
#include "ui/events/ScreenBackEvents.h"
#include "ui/widgets/NewsBadge.h"
#include "ui/widgets/PanelMenuEdgeObject.h"

// What the player can do here: join an alliance, or use the alliance's pages. LOCKED: neither yet.
ENUM(eAllianceState, NONE = -2, LOCKED, JOIN, HOME)

class PanelMenuAlliance : public PanelBase, public PanelMenuAllianceTabEvents {
public:
    eAllianceState State() const { return _state; }

private:
    WIDGET(PanelMenuEdgeObject, edges);
    WIDGET(PanelMenuAllianceClanSearch, panelPopupSearch);
    WIDGET(PanelMenuAllianceCreate, panelPopupCreate);
    WIDGET(PanelMenuAllianceHome, panelHome);
    WIDGET(PanelMenuAllianceMembers, panelMembers);
    WIDGET(PanelMenuAllianceEvents, panelEvents);
    WIDGET(PanelMenuAllianceWars, panelWars);
    WIDGET(PanelMenuAllianceChat, panelChat);
    WIDGET(PanelMenuAllianceUserChat, panelPopupChat);
    WIDGET(PanelMenuAllianceTreasury, panelTreasury);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void PrepareDisablePanel(bool instant) override;

    struct Tab {
        eAlliancePage id;
        std::string title;
        PanelBase* page;
        eGameMode mode = eGameMode::NONE;  // the mode of the fights that start on this page
        int (*news)() = nullptr;           // number on the tab's badge; 0: no badge
        bool hasRobots = false;            // robots stand beside the page
    };
    std::vector<Tab> Tabs() const;
    int FirstTab() const;
    void ToggleTabs(bool shown);
    void FitEdges();
    void ShowBadges();
    bool CloseSearch();
    eAllianceState StateNow() const;
    void ChangeState(eAllianceState state, bool instant);
    void ShowTab(int tab, bool instant);
    void ShowWanted(eAlliancePage page);
    void ShowOthers();
    void HidePage(bool instant);
    void ShowLocked(bool instant);
    void OnAllianceChanged();
    Routine DelayedGetClanMembers();
    Routine DelayedCorrectName();

    eAllianceState _state = eAllianceState::NONE;
    int _tab = 0;
    PanelBase* _page = nullptr;
    bool _hasTabs = false;
    EndOfDuel _duel;
};

LAYOUT_CLASS(PanelMenuAlliance);

using Navigation = PanelMenuLockedEvents::NavigationState;

static void TellServerError() {
    const GameSwitches& switches = GameSwitches::Now();
    if (switches.m_TellsAllianceErrors && !switches.m_TellsServerErrors)
        PanelNotificationTextEvents::AttemptShowText(Localize("k_TTL_SERVER_ERR_E014"), 3);
}

void PanelMenuAlliance::InitializePanel() {
    FitEdges();
    UIRoot::OnResize.Add(this, &PanelMenuAlliance::FitEdges);
    for (PanelBase* page : std::initializer_list<PanelBase*>{
             panelPopupSearch.Get(), panelPopupCreate.Get(), panelHome.Get(), panelMembers.Get(), panelEvents.Get(),
             panelWars.Get(), panelChat.Get(), panelPopupChat.Get(), panelTreasury.Get()})
        page->Initialize(false);
    AsyncAlliance::OnAllianceChangedEvent.Add(this, &PanelMenuAlliance::OnAllianceChanged);
    PanelMenuNavigationEvents::OnRefreshNavigationEvent.Add(this, [this](auto state) {
        if (state == Navigation::ALLIANCE) ShowBadges();
    });
    ClanMembership::OnPlayerLeftClanEvent.Add(this, [](const std::string&) {
        constexpr auto Here = UIManager::MenuState::ALLIANCE;
        bool isHere = UIManager::State() == UIManager::UIState::MENU && UIManager::StateMenu() == Here;
        if (isHere) PopupManager::Instance->CloseSeen();
        UIManager::Instance->LeaveSquads(Here);
    });
    QV_AsyncChat::OnChatChannelsRefreshedEvent.Add(this, [this](const List<QV_ChatChannel>&) {
        if (_page == panelMembers.Get() && IsShown()) panelMembers->Refresh();
    });
    EventManager::OnEventsAdded.Add(this, [this](auto&&...) { ShowBadges(); });
    AllianceWarManager::OnRefreshMemsInfoEvent.Add(this, &PanelMenuAlliance::ShowBadges);
    AllianceWarManager::OnWarStatusChanged.Add(this, [this](auto, auto) { ShowBadges(); });
    AsyncErrorHandler::OnAsyncNetworkErrorEvent.Add(
        this, [this](AsyncErrorHandler::AsyncErrorTypes type, const std::string& error) {
            if (type == AsyncErrorHandler::AsyncErrorTypes::serverError && IsShown()) return TellServerError();
            std::string locked = AllianceManager::GetLockedProfileUsername(error);
            bool isOther = !locked.empty() && !QV_SignedIn::IsMatched(locked, QV_SignedIn::userName);
            if (type == AsyncErrorHandler::AsyncErrorTypes::UserLock && isOther && _state == eAllianceState::HOME &&
                IsShown())
                AllianceActions::TellLocked(locked);
        });
    panelEvents->OnToggleTabs.Add(this, &PanelMenuAlliance::ToggleTabs);
    panelWars->OnToggleTabs.Add(this, &PanelMenuAlliance::ToggleTabs);
    panelHome->OnSearch.Add(this, &PanelMenuAlliance::ShowOthers);
    PanelMenuSubNavigationEvents::OnAttemptSubNavigationEvent.Add(this, [this](int tab) {
        if (IsShown() && tab == _tab) CloseSearch();
    });
    OnPageWantedEvent.Add(this, &PanelMenuAlliance::ShowWanted);
    ScreenBackEvents::OnAllianceEventsProgressEvent.Add(this, [this] {
        if (_page == panelEvents.Get() || _page == panelWars.Get()) return;
        panelEvents->ForgetFight();
        panelWars->ForgetFight();
        panelWars->EndTelling();
    });
    ScreenBackEvents::OnAllianceBackEvent.Add(this, [this] {
        bool isLookingAround = _state == eAllianceState::HOME && _page == panelPopupSearch.Get();
        if (isLookingAround) return ShowTab(_tab, false);
        if (CloseSearch()) return;
        if (auto* hub = dynamic_cast<ModeHub*>(_page)) hub->GoBack();
        else UIManager::OnMenuQuitPopupEvent();
    });
}

static bool IsUnlocked() {
    return GameSwitches::Now().AllowAlliance &&
           (AllianceManager::HasViewedAlliance() ||
            AccountLevel::OfPlayer() >= GameVariables::Instance().AllianceUnlockLevel);
}

static bool HasBadName() { return AsyncGameManager::IsNoTGuest() && AsyncGameManager::IsUserWithArbitraryUserName(); }

eAllianceState PanelMenuAlliance::StateNow() const {
    if (!IsUnlocked() || !AsyncGameManager::IsNoTGuest() || HasBadName()) return eAllianceState::LOCKED;
    return AllianceManager::IsInAlliance() ? eAllianceState::HOME : eAllianceState::JOIN;
}

static void RememberVisit() {
    if (AllianceManager::HasViewedAlliance()) return;
    AccountLevel::Open(eGameMode::ALLIANCE_EVENT);
    PlayerSaveData::Changed(PlayerSaveData::ALLIANCE | PlayerSaveData::MY_PLAYER);
}

// Tells the player how the alliance was lost. There is no text if the player has left it.
static void TellLoss() {
    std::string loss = AllianceManager::Instance->TakeLoss();
    if (!loss.empty()) PopupManager::Tell(Localize("k_POP_ALLIANCE_AL_REMOVED_TITLE"), loss);
}

void PanelMenuAlliance::PrepareEnablePanel(bool instant) {
    MenuManagerEvents::OnStageBackgroundEvent(eGameMode::ALLIANCE_EVENT);
    MenuManagerEvents::OnCameraTransitionEvent(eMenuView::FIGHT);
    UIManager::OnMenuSubstateChangeEvent(0);
    if (IsUnlocked()) RememberVisit();
    bool cameFromFight = _state == eAllianceState::NONE && MapPosition::Mode() == eGameMode::ALLIANCE_EVENT;
    ChangeState(StateNow(), instant);
    if (cameFromFight && _state == eAllianceState::JOIN) TellLoss();
    RestartRoutine("DelayedGetClanMembers", DelayedGetClanMembers());
}

void PanelMenuAlliance::PrepareDisablePanel(bool instant) {
    _duel.Leave();
    HidePage(instant);
    PanelMenuLockedEvents::OnHideLockedEvent(instant);
    PanelMenuSubNavigationEvents::HideTabs();
}

std::vector<PanelMenuAlliance::Tab> PanelMenuAlliance::Tabs() const {
    using enum eAlliancePage;
    Tab conversations{
        PRIVATE, Localize("k_ALLIANCE_CHAT_TITLE_02"), panelPopupChat.Get(), eGameMode::NONE, AllianceBadges::Private,
        true};
    if (_state == eAllianceState::JOIN)
        return {{JOIN, Localize("k_ALLIANCE_AL_JOIN_TITLE"), panelPopupSearch.Get(), eGameMode::NONE,
                 AllianceBadges::Invites},
                {CREATE, Localize("k_ALLIANCE_AL_CREATE_TITLE"), panelPopupCreate.Get()},
                conversations};
    if (_state == eAllianceState::HOME) {
        std::vector<Tab> tabs{
            {HOME, Localize("k_ALLIANCE_AL_ALLIANCE_TITLE"), panelHome.Get()},
            {MEMBERS, Localize("k_ALLIANCE_AL_MEMBERS"), panelMembers.Get(), eGameMode::NONE, AllianceBadges::Requests,
             true},
            {CHAT, Localize("k_ALLIANCE_AL_CHAT"), panelChat.Get(), eGameMode::NONE, AllianceBadges::Texts, true},
            {EVENTS, Localize("k_ALLIANCE_AL_EVENTS"), panelEvents.Get(), eGameMode::ALLIANCE_EVENT,
             AllianceBadges::Events},
            {WAR, Localize("k_WAR_TAB"), panelWars.Get(), eGameMode::ALLIANCE_WAR, AllianceBadges::War},
            {TREASURY, Localize("k_TREASURY"), panelTreasury.Get()},
            conversations};
        const GameVariables& rules = GameVariables::Instance();
        std::erase_if(tabs, [&](const Tab& tab) {
            return (tab.page == panelWars.Get() && !rules.m_AllianceWarConstants.EnableWarTab) ||
                   (tab.page == panelTreasury.Get() && !rules.m_AllianceBGConstants.EnableTreasuryTab);
        });
        return tabs;
    }
    return {};
}

void PanelMenuAlliance::ChangeState(eAllianceState state, bool instant) {
    const bool isOther = std::exchange(_state, state) != state;
    if (isOther) _tab = FirstTab();
    HidePage(instant);
    if (state == eAllianceState::LOCKED) return ShowLocked(instant);
    if (isOther) UISounds::Play("Transition");
    PanelMenuLockedEvents::OnHideLockedEvent(instant);
    ToggleTabs(true);
    ShowTab(_tab, instant);
}

// The page of the current game mode, or else the first page.
int PanelMenuAlliance::FirstTab() const {
    auto tabs = Tabs();
    eGameMode mode = MapPosition::Mode();
    auto fought = std::ranges::find_if(tabs, [mode](auto& tab) { return tab.mode == mode && mode != eGameMode::NONE; });
    return fought == tabs.end() ? 0 : int(fought - tabs.begin());
}

void PanelMenuAlliance::ToggleTabs(bool shown) {
    if (!IsShown()) return;
    _hasTabs = shown;
    if (shown) edges->EnableEdge(0.2f);
    else edges->DisableEdge(0.15f);  // pages without tabs get the whole window
    if (!shown) return PanelMenuSubNavigationEvents::HideTabs();
    std::vector<std::string> titles;
    for (Tab& tab : Tabs()) titles.push_back(tab.title);
    PanelMenuSubNavigationEvents::OnSubNavigationNavEvent(_tab, titles, [this](int tab) {
        if (tab == _tab || InTransition()) return false;
        ShowTab(tab, false);
        return true;
    });
    ShowBadges();
}

void PanelMenuAlliance::FitEdges() {
    edges->InitEdge(UIRoot::Screen().x);
    if (IsShown() && _hasTabs) edges->EnableEdge(0);
}

bool PanelMenuAlliance::CloseSearch() {
    auto* search = dynamic_cast<PanelMenuAllianceClanSearch*>(_page);
    return search && search->CloseSearch();
}

void PanelMenuAlliance::ShowBadges() {
    if (!IsShown() || !_page) return;
    int place = 0;
    for (Tab& tab : Tabs()) {
        const bool isNews = tab.page != _page && tab.news && tab.news();
        PanelMenuSubNavigationEvents::OnRefreshSubNavigationBadgeCount(place++, isNews ? NewsBadge::Dot : 0);
    }
}

// Updates the alliance regularly: members join and leave, invitations arrive, and levels and points grow.
Routine PanelMenuAlliance::DelayedGetClanMembers() {
    constexpr int SecondsBetweenCalls = 5;
    int second = 0;
    for (std::int64_t asked = GameClock::Seconds();; co_await Seconds(1)) {
        ShowBadges();
        if (_state == eAllianceState::HOME) _duel.Follow();
        else _duel.Leave();
        bool isDue = second++ % SecondsBetweenCalls == 0;
        if (isDue && _state == eAllianceState::HOME) ClanActivityManager::Instance->FetchNextActivities();
        if (isDue && _state == eAllianceState::JOIN) AskService(GetPendingClanInvites{QV_SignedIn::Me()});
        bool isFirst = _page == panelHome.Get(), showsThem = isFirst || _page == panelMembers.Get();
        if (isDue && showsThem) AskService(GetClanMembers{QV_SignedIn::ClanId()});
        if (GameClock::Seconds() - GameClock::Past(asked) < ClanRulesData::Instance().members_refresh_time_sec)
            continue;
        asked = GameClock::Seconds();
        if (_state != eAllianceState::HOME) continue;
        if (isFirst) panelHome->AskForSeason();
        else if (!showsThem) AskService(GetClanMembers{QV_SignedIn::ClanId()});
    }
}

Routine PanelMenuAlliance::DelayedCorrectName() {
    AsyncGameManager::Instance->ShowLoginPopUp(true);
    do co_await NextFrame();
    while (PopupManager::Instance->PopupActive() || QV_AsyncMultiplayer::IsBusy());
    if (HasBadName()) UIManager::OnMenuUITransitionEvent(UIManager::MenuState::HOME);
    else ChangeState(StateNow(), false);
}

void PanelMenuAlliance::ShowLocked(bool instant) {
    PanelMenuSubNavigationEvents::HideTabs();
    if (!IsUnlocked()) return PanelMenuLockedEvents::OnShowLockedEvent(Navigation::ALLIANCE, instant);
    if (HasBadName()) {
        // Closes the page for players without access, where the player may just have signed in.
        PanelMenuLockedEvents::OnHideLockedEvent(instant);
        return void(RestartRoutine("DelayedCorrectName", DelayedCorrectName()));
    }
    PanelMenuLockedEvents::OnShowLoginEvent(Navigation::ALLIANCE, instant, {this, [this](bool signedIn) {
                                                                                if (signedIn)
                                                                                    ChangeState(StateNow(), false);
                                                                            }});
}

static void LeaveMode(eGameMode next) {
    eGameMode& mode = MapPosition::Current().m_gameMode;
    bool hasEnergy = IsForAlliance(mode) || mode == eGameMode::ALLIANCE_DEFENSE;
    if (!hasEnergy || next == mode) return;
    mode = next;
    PanelMenuPlayerEvents::OnEnergyShownEvent(eEnergyMode::DEFAULT);
}

static void ShowRobots() {
    Ptr<QV_Clan> clan = AllianceManager::IsInAlliance() ? QV_SignedIn::Clan() : nullptr;
    std::vector<SquadInfo> robots = clan ? PanelMenuAllianceHome::RobotsOf(*clan) : std::vector<SquadInfo>();
    if (robots.empty()) robots.push_back(PlayerData::Instance->m_bestCharacter);
    MenuManagerEvents::ShowBesidePage(robots);
}

void PanelMenuAlliance::ShowTab(int tab, bool instant) {
    UIManager::OnMenuSubstateChangeEvent(0);
    HidePage(instant);
    _tab = tab;
    if (!_hasTabs) ToggleTabs(true);
    Tab shown = Tabs()[std::size_t(tab)];
    _page = shown.page;
    LeaveMode(shown.mode);
    if (_page != panelEvents.Get()) {  // resets music and background, in case the player has left a map of an event
        UISounds::OnMusic("");
        MenuManagerEvents::OnStageBackgroundEvent(eGameMode::ALLIANCE_EVENT);
    }
    if (!shown.hasRobots) MenuManagerEvents::OnCameraTransitionEvent(eMenuView::FIGHT);
    _page->Enable(instant);
    MenuEvents::OnPageShown("ALLIANCE", _page->Object().name);
    OnAllianceChanged();
}

void PanelMenuAlliance::ShowWanted(eAlliancePage page) {
    auto tabs = Tabs();
    auto wanted = std::ranges::find(tabs, page, &Tab::id);
    if (!IsShown() || wanted == tabs.end() || wanted->page == _page) return;
    _hasTabs = false;
    ShowTab(int(wanted - tabs.begin()), false);
}

void PanelMenuAlliance::ShowOthers() {
    HidePage(false);
    ToggleTabs(false);
    UIManager::OnMenuSubstateChangeEvent(1);
    _page = panelPopupSearch.Get();
    _page->Enable(false);
}

void PanelMenuAlliance::HidePage(bool instant) {
    if (_page) std::exchange(_page, nullptr)->Disable(instant);
}

void PanelMenuAlliance::OnAllianceChanged() {
    if (!IsShown() || !_page) return;
    if (StateNow() != _state) return ChangeState(StateNow(), false);
    ShowBadges();
    if (Tabs()[std::size_t(_tab)].hasRobots) ShowRobots();
    if (_page == panelHome.Get()) panelHome->Refresh();
    if (_page == panelMembers.Get()) panelMembers->Refresh();
    if (_page == panelTreasury.Get()) panelTreasury->Refresh();
}
