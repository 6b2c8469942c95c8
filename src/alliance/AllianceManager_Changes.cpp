#include <algorithm>

#include "alliance/AllianceManager.h"
#include "alliance/AllianceMessage.h"
#include "alliance/AllianceSeason.h"
#include "alliance/economy/AllianceParcels.h"
#include "config/GameSwitches.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/AsyncAlliance.h"
#include "online/clan/ClanActivityManager.h"
#include "online/clan/ClanDataCalls.h"
#include "online/clan/ClanMembership.h"
#include "online/clan/QV_AsyncClanData.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanActivity.h"
#include "online/clan/QV_ClanInvites.h"
#include "online/clan/QV_ClanJoinRequests.h"
#include "online/clan/QV_ClanProfileScores.h"
#include "online/clan/QV_ClanWallet.h"
#include "online/frontend/MachineSign.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Leagues.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_User.h"
#include "online/records/ScoreCalls.h"
#include "online/service/QV_AsyncLeagues.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "player/items/InboxMessage.h"
#include "progression/PlayerProfileData.h"
#include "progression/events/EventManager.h"
#include "ui/events/PanelNotificationEvents.h"

using S = QV_AsyncMultiplayer;
using Text = const std::string&;

static void Toast(Text text, float seconds = 1.75f, Text tag = "Alliance", std::function<bool()> isNews = {}) {
    PanelNotificationEvents::AddMessage(tag, text, seconds, 0, std::move(isNews));
}
static void Changed() { AsyncAlliance::OnAllianceChangedEvent(); }
static bool HasEvents() { return EventManager::Instance && EventManager::Instance->Count() > 0; }

void AllianceManager::ListenToMembership() {
    ClanMembership::OnPlayerJoinedClanEvent.Add(this, [this](Ptr<QV_Clan> clan, bool isFounder) {
        joinedBeforeEvents_ = !HasEvents();
        AllianceSeason::BeginAnew();
        // The loyalty is also reset when the player leaves an alliance, but perhaps the game wasn't running then.
        PlayerProfileData::Mine->SetAllianceLoyaltyEarnedForAlliance(0);
        PanelNotificationEvents::Forget("Alliance");
        TakeLoss();
        // Tells the player "You have joined", even if the alliance is open: it may have been closed when the player
        // asked to join.
        if (!isFounder) Toast(Localize("k_DD_JOINREQUEST", clan->name), 1.75f, "Joined");
        ResetRequestsInvites(), Changed();
    });
    QV_AsyncLeagues::OnRefreshedEvent.Add(this, [this] {
        if (HasEvents() && std::exchange(joinedBeforeEvents_, false)) AllianceSeason::BeginAnew();
    });
    ClanMembership::OnPlayerLeftClanEvent.Add(this, [this](Text) {
        // Resets the loyalty, and saves the profile, which no longer names an alliance.
        PlayerProfileData::Mine->SetAllianceLoyaltyEarnedForAlliance(0);
        for (auto& league : S::Player()->leagues->RunningLeagues()) league->EmptyGameScores();
        ForgetAction();
        Changed();
    });
    ClanMembership::OnClanJoinRequestRejected.Add(this, [this](Ptr<QV_Clan> clan) {
        Toast(Localize("k_DD_JOINREQUEST_REJECTED", clan->name), 4);
        if (AttemptRemoveJoinRequest(clan->id)) Changed();
    });
    ClanMembership::OnClanResetEvent.Add(this, [this](auto&&) {
        const std::string text = Localize("k_POP_ALLIANCE_AL_REMOVE_YOU");
        TellLoss(text, text);
    });
    ClanMembership::OnClanDissolvedEvent.Add(this, &AllianceManager::OnDissolved);
    ClanMembership::OnPlayerKickedEvent.Add(this, &AllianceManager::OnKicked);
    QV_ClanInvites::OnInvitesEvent.Add(this, [this](auto&&) {
        ResetRefreshInvite(GameClock::Seconds());
        const QV_Player& player = *S::Player();
        // Reports how many invitations wait for a reply. A player who wants none reports the limit.
        int waiting = ReceiveInvites() ? player.clanInvites->PendingReplies()
                                       : GameVariables::Instance().m_allianceData.m_MaxInviteLimitPerPlayer;
        if (player.profileScores->x8 != waiting) SendProfileScores({{"x8", std::to_string(waiting)}});
    });
}

void AllianceManager::OnDissolved(const QV_Clan& clan) {
    if (clan.owner && clan.owner->IsMatched(S::userName)) return;
    const std::string text = clan.owner
                                 ? Localize("k_DD_ALLIANCE_DISSOLVED_BY", clan.name, MachineSign::InText(*clan.owner))
                                 : Localize("k_DD_ALLIANCE_DISSOLVED", clan.name);
    InboxMessage::Push(Localize("k_POP_ALLIANCE_AL_REMOVED_TITLE"), text);
    TellLoss(text, text);
}

void AllianceManager::OnKicked(Text clanName, Text clanId, Ptr<QV_User> by) {
    std::string text = Localize("k_DD_KICKED_YOU_NO_USER", by ? MachineSign::InText(*by) : "", clanName);
    InboxMessage::Push(Localize("k_DD_KICKED_YOU_NO_USER_TITLE"), text);
    if (!IsInAlliance()) TellLoss(text, Localize("k_POP_ALLIANCE_AL_REMOVE_YOU"));
    else if (QV_SignedIn::ClanId() != clanId) Toast(text, 3);  // the player has another alliance by now
    AttemptRemoveJoinRequest(clanId);
}

// Shows a banner about the loss of the alliance, unless the alliance's page has told the player first.
void AllianceManager::TellLoss(Text onBanner, Text onPage) {
    loss_ = onPage;
    PanelNotificationEvents::AddMessage("Alliance", onBanner, 3, PanelNotificationEvents::AboutPlayer,
                                        [onPage] { return Instance->loss_ == onPage; });
}

// Tells the player if somebody who has asked to join is in another alliance by now.
void AllianceManager::TellIfJoinedElsewhere(Text userName) {
    AskService(GetProfile::Of(userName),
               {this, [](auto& now) {
                    Ptr<QV_Clan> clan = now && *now ? (*now)->GetClan() : nullptr;
                    if (clan && clan->id != QV_SignedIn::ClanId())
                        Toast(Localize("k_DD_JOINED_ELSEWHERE", MachineSign::Name(**now), clan->name), 3);
                }});
}

// News about data that the members share: sets and their fighters, shared opponents, and boosts.
static bool IsOfSharedData(const QV_ClanActivity& activity) {
    using enum eAllianceActivityCustomMessageState;
    constexpr eAllianceActivityCustomMessageState shared[] = {JOINED_BATTLE_GROUP, FIGHT_START,   FIGHT_END,
                                                              TARGET_BEATEN,       BOOST_STARTED, MULTIPLIER_STARTED};
    if (activity.activityType != ActivityType::CLAN_CUSTOM_MSG)
        return activity.activityType == ActivityType::CLAN_EVENT_START;
    return std::ranges::count(shared, AllianceMessage::Read(activity.tag, "").state) > 0;
}

void AllianceManager::ListenToChanges() {
    ClanMembership::OnClanMembersEvent.Add(this, [] { Changed(); });
    ClanMembership::OnClanInfoEvent.Add(this, [] { Changed(); });
    QV_Clan::OnSavedDataEvent.Add(this, [](const QV_Clan&) { Changed(); });
    QV_ClanWallet::OnClanWalletUpdatedEvent.Add(this, [] { Changed(); });
    QV_ClanProfileScores::OnUpdatedEvent.Add(this, [] { Changed(); });
    AllianceParcels::OnArrivedEvent.Add(this, [] { Changed(); });
    using Requests = List<QV_ClanJoinRequest>;
    ClanMembership::OnClanJoinRequestsEvent.Add(this, [this](const Requests& added, const Requests& gone) {
        if (!added.empty() && GameSwitches::Now().AllowAlliance && AsyncAlliance::CanAcceptClanJoinRequest())
            Toast(added.size() > 1 ? Localize("k_DD_ALLJOINREQUESTS", added.size())
                                   : Localize("k_DD_ALLJOINREQUEST", MachineSign::Name(*added[0]->user)),
                  3, "JoinRequest", [added] {  // the message is dropped if another leader has answered a request
                      return std::ranges::all_of(added, [](auto& request) { return request->IsOpen(); });
                  });
        for (auto& request : gone) TellIfJoinedElsewhere(request->userName());
        Changed();
    });
    ClanActivityManager::OnClanActivitiesReceived.Add(this, [this](const QV_ClanActivities::News& news) {
        for (auto& activity : news.added)
            if (activity->activityType == ActivityType::CLAN_JOINED && activity->about)
                AttemptRemoveInvite(activity->about->userName);
        if (!news.added.empty()) Changed();
        // Bots don't announce changes of the shared data as members' games do. So the data is loaded when there is news
        // about it.
        auto isNew = [](auto& told) { return told->bIsNew && !told->IsCreatedByMe() && IsOfSharedData(*told); };
        if (std::ranges::any_of(news.added, isNew)) AskService(GetClanSavedData::Own());
    });
}
