#include "analytics/Alliance.h"

#include "alliance/AllianceManager.h"
#include "alliance/AllianceNews.h"
#include "alliance/AllianceSeason.h"
#include "alliance/economy/AllianceGifts.h"
#include "alliance/economy/DonationRequestData.h"
#include "analytics/PlayerState.h"
#include "analytics/RewardTexts.h"
#include "config/ClanRulesData.h"
#include "core/LaunchEvents.h"
#include "engine/scene/Loop.h"
#include "hub/AsyncAllianceNotices.h"
#include "hub/AsyncGameManager.h"
#include "hub/GameManager.h"
#include "online/clan/ClanMembership.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanActivity.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_LeagueConfigs.h"
#include "online/records/QV_Login.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_User.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/PlayerModeEnergy.h"
#include "progression/MapPosition.h"
#include "progression/PlayerProfileData.h"
#include "progression/events/EventData.h"
#include "progression/events/Seasons.h"
#include "ui/PopUpBase.h"
#include "ui/events/MenuEvents.h"
#include "ui/events/PanelMenuAllianceTabEvents.h"
#include "ui/events/PanelMenuHomeEvents.h"

namespace QVA {

QV_Clan* OwnAlliance() { return QV_SignedIn::Clan().Get(); }
std::string OwnerOf(const QV_Clan* alliance) { return alliance && alliance->owner ? alliance->owner->userName : ""; }

EventData* AllianceSeasonNow() {
    Ptr<EventData> season = AllianceSeason::Active();
    return season && season->Status() == QV_LeagueStatus::Started ? season.Get() : nullptr;
}

std::int64_t RankIn(const EventData& season) { return season.rank > 0 ? std::int64_t(season.rank) : season.Place(); }

std::string GetClanRoleString(ClanRole role) {
    return role == ClanRole::owner       ? "CEO"
           : role == ClanRole::co_leader ? "GENERAL MANAGER"
           : role == ClanRole::member    ? "MEMBER"
                                         : "";
}
std::string GetSelfClanRole() {
    Ptr<QV_Player> player = QV_SignedIn::Player();
    return player ? GetClanRoleString(player->clanRole) : "";
}

Places AlliancePlaces(int xpEarned, const QV_Clan* other) {
    const ModeSpecificEnergy& energy =
        *PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(eEnergyMode::ALLIANCE_EVENTS);
    const EventData* season = AllianceSeasonNow();
    // Ignores the season of an alliance that the player has left.
    if (season && (!OwnAlliance() || season->clanId != OwnAlliance()->id)) season = nullptr;
    double score = season ? std::max(season->Score(), 0.0) : 0;
    std::int64_t rank = score > 0 ? RankIn(*season) : 0;
    Places places({{5, GetXPLevel()},
                   {6, xpEarned},
                   {7, GetXPBalance()},
                   {8, energy.m_EnergyLevel},
                   {9, rank > 0 ? Value(rank) : "NA"},
                   {10, score}},
                  Places::Record);
    const QV_Clan* clan = OwnAlliance() ? OwnAlliance() : other;
    if (!clan) return places;
    return places.Set(0, clan->name)
        .Set(1, clan->tag)
        .Set(2, clan->memberCount)
        .Set(3, clan->country)
        .Set(4, clan->privacy)
        .Set(11, clan->creationTime.Text("yyyy/MM/dd"));
}

namespace {

const char* AllianceState() { return OwnAlliance() ? "Active_alliance" : "No_Alliance"; }

Places Managed(const QV_Clan* other = nullptr) { return AlliancePlaces(0, other).Set(13, QV_SignedIn::userName); }

Places Standing(const QV_Clan* other = nullptr) {
    const EventData* season = OwnAlliance() ? AllianceSeasonNow() : nullptr;
    auto board = season ? Seasons::OwnBoard(*season) : nullptr;
    auto row = board && board->gameScores ? board->gameScores->you : nullptr;
    bool isOn = row && row->rank > 0 && row->score > 0;
    return Managed(other).Set(14, isOn ? Value(row->rank) : "NA").Set(15, row ? Value(row->score) : "NA");
}
Places Membership() { return Standing().Set(12, OwnerOf(OwnAlliance())).Set(16, GetSelfClanRole()); }

void Alliance_Info_Search(const QV_Clan& seen) {
    Places places = Managed();
    for (int place : {9, 10, 11, 13}) places.Set(place, "");
    Send("Alliance_info_Search", places.Set(0, seen.name)
                                     .Set(1, seen.tag)
                                     .Set(2, seen.memberCount)
                                     .Set(3, seen.country)
                                     .Set(4, seen.privacy)
                                     .Set(14, QV_SignedIn::userName)
                                     .Set(20, AllianceState()));
}

void Alliance_Search_Join(const PanelMenuAllianceTabEvents::Search& search) {
    if (OwnAlliance()) return;
    Places places = Managed();
    for (int place : {9, 10, 11}) places.Set(place, "");
    Send("Alliance_Search_Join", places.Set(0, search.name.empty() ? " " : search.name)
                                     .Set(1, search.tag)
                                     .Set(2, search.members)
                                     .Set(3, search.country.empty() ? "GLOBAL" : search.country)
                                     .Set(4, search.privacy == ClanPrivacy::none ? "any" : Value(search.privacy)));
}

void Alliance_Create() {
    const ClanRulesData& rules = ClanRulesData::Instance();
    Places places = Managed();
    for (int place : {2, 9, 10, 11}) places.Set(place, "");
    SendText("Alliance_Create", places.Set(25, "Sink").Text(), {rules.costType, rules.cost});
}

// The rank and the points of another alliance in the running season. Its data has them as
// "AEV_id~mode~time~points~rank".
std::pair<std::string, std::string> SeasonOf(const QV_Clan& clan) {
    const EventData* season = AllianceSeasonNow();
    auto saved = season ? clan.existingEventsData.find(season->LeagueID()) : clan.existingEventsData.end();
    auto fields = saved == clan.existingEventsData.end() ? std::vector<std::string>() : Split(saved->second, '~');
    const bool isPlaced = fields.size() >= 5 && ParseLong(fields[3]) > 0 && ParseLong(fields[4]) > 0;
    return isPlaced ? std::pair(fields[4], fields[3]) : std::pair("NA", "0");
}

void Alliance_Join_Request(const QV_Clan& asked) {
    auto [rank, points] = SeasonOf(asked);
    Send("Alliance_Join_Request", Standing(&asked)
                                      .Set(0, " ")
                                      .Set(1, "")
                                      .Set(12, OwnerOf(&asked))
                                      .Set(16, GetSelfClanRole())
                                      .Set(17, asked.tag)
                                      .Set(18, rank)
                                      .Set(19, points)
                                      .Set(20, AllianceState()));
}

void Alliance_Member_Gift(const QV_User& to, const ItemRequest& gift, int units) {
    SendText("Alliance_Member_Gift",
             Managed()
                 .Set(12, OwnerOf(OwnAlliance()))
                 .Set(14, GetItemNameQty(gift.Item))
                 .Set(15, units)
                 .Set(17, to.userName)
                 .Set(18, to.profileScores ? Value(to.profileScores->level) : "")
                 .Set(25, "Sink")
                 .Text(),
             {gift.Price.Type, int(gift.Price.Amount)});
}

void Alliance_PDT(const QV_ClanActivity& news) {
    using enum ActivityType;
    bool isTransfer = news.activityType == CLAN_OWNERSHIP_TRANSFER;
    const char* what = news.activityType == CLAN_MEMBER_PROMOTED  ? "Promoted"
                       : news.activityType == CLAN_MEMBER_DEMOTED ? "Demoted"
                       : isTransfer                               ? "Transfer"
                                                                  : nullptr;
    if (!what) return;
    Send("Alliance_PDT", Standing()
                             .Set(12, OwnerOf(OwnAlliance()))
                             .Set(16, GetClanRoleString(isTransfer ? ClanRole::none : news.prevRole))
                             .Set(17, GetClanRoleString(isTransfer ? ClanRole::owner : news.role))
                             .Set(18, what));
}

void Alliance_Player_Kick(const std::string& alliance) {
    Places places = Standing().Set(0, alliance).Set(16, GetSelfClanRole());
    for (int place : {1, 2, 3, 4, 11}) places.Set(place, "");
    Send("Alliance_Player_Kick", places);
}

// The tab that was reported last; it isn't reported twice in a row.
std::string toldTab;

void Alliance_Menu(std::string_view page) {
    static constexpr std::pair<const char*, const char*> tabs[] = {
        {"Members", "MEMBERS"}, {"Chat", "CHAT"}, {"Event", "EVENTS"}, {"War", "WAR"}, {"Treasury", "TREASURY"}};
    std::string tab = "ALLIANCE";
    for (auto [part, name] : tabs)
        if (page.find(part) != page.npos) tab = name;
    if (std::exchange(toldTab, tab) == tab) return;
    Send("Alliance_Menu", Places({{0, tab}}, Places::Record));
}

void Alliance_Events() { Send("Alliance_Events", Managed().Set(12, OwnerOf(OwnAlliance()))); }

void OnPlayer_Profile(const PlayerProfileData& profile) {
    Send("Player_Profile", Places({{0, Bars(QV_SignedIn::userName, AsyncGameManager::GetUserName())},
                                   {1, profile.allianceTag},
                                   {2, profile.totalExtendedStoryFightsCompleted},
                                   {3, profile.totalVersus1V1FightsWon},
                                   {4, profile.totalVersusFightsWon},
                                   {5, profile.highestVersusWinStreak},
                                   {6, profile.playerLevel},
                                   {7, profile.allianceNormalEventsComplete},
                                   {8, profile.allianceLoyaltyEarned},
                                   {9, profile.allianceGiftsGiven},
                                   {10, profile.allianceRating},
                                   {11, profile.totalBaseHeroRating},
                                   {12, profile.totalNumberOfHeroes},
                                   {13, profile.allianceName},
                                   {14, profile.playerRoleInAlliance}},
                                  Places::Record));
}

void Alliance_Member_VP(const PlayerProfileData& profile, const std::string& userName) {
    auto best = profile.GetTopCharacters(1)[0];
    Send("Alliance_Member_VP",
         Managed()
             .Set(12, OwnerOf(OwnAlliance()))
             .Set(14, best ? Bars(best->m_character->m_eNames, best->m_character->m_characterRarity) : "-1|-1")
             .Set(15, profile.totalBaseHeroRating)
             .Set(16, profile.totalNumberOfHeroes)
             .Set(17, userName)
             .Set(18, profile.playerLevel > 0 ? Value(profile.playerLevel) : ""));
}

void OnMultipleConnectionDetected() {
    if (!QV_SignedIn::IsInitialized()) return;
    Ptr<QV_Player> player = QV_SignedIn::Player();
    const QV_Clan* clan = OwnAlliance();
    Send("MULTIPLE_CONNECTION",
         {{0, QV_SignedIn::userName},
          {1, QV_AsyncMultiplayer::DeviceID()},
          {2, clan ? clan->name : ""},
          {3, clan ? clan->id : ""},
          {4, clan && player ? Value(player->clanRole) : ""},
          {5, QV_AsyncChat::IsConnected() ? QV_AsyncChat::Instance->ChatHandler()->Nick() : ""}});
}

void OnClanReset(const QV_Clan& clan) {
    Ptr<QV_Player> player = QV_SignedIn::Player();
    SendText("CLAN_RESET", fmt::format("{};{};{};{};{};{}", player->userName, player->name, player->login->FB_ID,
                                       player->login->FB_Email, clan.name, clan.id));
}

const Topic alliance([] {
    using Tabs = PanelMenuAllianceTabEvents;
    When(Tabs::OnAllianceShown, Alliance_Info_Search);
    When(Tabs::OnAllianceSearched, Alliance_Search_Join);
    When(Tabs::OnAllianceDeed, [](Tabs::Deed deed, const QV_Clan& clan) {
        if (deed == Tabs::Deed::Edited) Send("Alliance_Edit", Standing());
        if (deed == Tabs::Deed::AskedToJoin) Alliance_Join_Request(clan);
        if (deed == Tabs::Deed::Leaves) Send("Alliance_Leave", Membership());
        if (deed == Tabs::Deed::Dissolves) Send("Alliance_Dissolve", Standing());
    });
    engine::OnReset([] { toldTab.clear(); });
    When(LaunchEvents::OnGoTo, [](eGameState) { toldTab.clear(); });
    When(ClanMembership::OnPlayerJoinedClanEvent, [](Ptr<QV_Clan>, bool isFounder) {
        toldTab.clear();
        if (isFounder) Alliance_Create();
        else Send("Alliance_Join", Managed());
    });
    When(AsyncAllianceNotices::OnInvitedEvent,
         [](const QV_Clan& clan) { Send("Alliance_Invite", Membership().Set(17, clan.tag).Set(20, AllianceState())); });
    When(AllianceGifts::OnGiven, Alliance_Member_Gift);
    When(ClanMembership::OnClanResetEvent, OnClanReset);
    When(ClanMembership::OnPlayerKickedEvent, [](const std::string& clan, auto&&...) { Alliance_Player_Kick(clan); });
    When(AllianceNews::OnOwnNews, Alliance_PDT);
    When(MenuEvents::OnPageShown, [](std::string_view screen, std::string_view page) {
        // Without an alliance, the page only offers to join or found one, and has no tabs to report.
        if (screen == "ALLIANCE" && OwnAlliance()) Alliance_Menu(page);
        const bool isList = screen == "EVENTS" && page == "EVENTS";
        if (isList && MapPosition::Mode() == eGameMode::ALLIANCE_EVENT) Alliance_Events();
    });
    When(MenuEvents::OnModeAnnounced, [](eGameMode mode) {
        if (mode == eGameMode::ALLIANCE_EVENT) Send("Alliance_Unlocked", Places({{0, 0}}, Places::Record));
    });
    When(AllianceManager::OnMultipleConnectionDetected, OnMultipleConnectionDetected, true);
    When(PanelMenuAllianceTabEvents::OnRankingPressed, [] { Send("Alliance_Leaderboard", Membership()); });
    When(PanelMenuHomeEvents::OnProfileShown, [](const PlayerProfileData& profile, const std::string& userName) {
        Alliance_Member_VP(profile, userName.empty() ? QV_SignedIn::userName : userName);
        if (userName.empty()) OnPlayer_Profile(profile);
    });
});

}  // namespace
}  // namespace QVA
