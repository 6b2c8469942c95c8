#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "online/records/QV_Types.h"

class OBUser;
class QV_Clan;
class QV_ClanInvites;
class QV_ClansLeft;
class QV_FriendRequests;
class QV_Friends;
class QV_GiftRequests;
class QV_Gifts;
class QV_League;
class QV_Leagues;
class QV_Login;
class QV_Rewards;
class QV_Sessions;
class QV_User;
class QV_Wallet;
struct QV_GameData;
struct QV_ProfileScores;

// The signed-in player as the service knows them. The online service fills it at login and keeps it current.
class QV_Player {
public:
    QV_Player();
    ~QV_Player();

    std::string ob_id;  // the service's own number for the account
    std::string userName, prevUserName, group, roles, firstName, lastName, email;
    std::string name;          // to show
    std::string display_name;  // the rule behind it: a name of QV_ServerLayer::DisplayName
    std::string country, language, picUrl, customData, extras, event_group_id;
    float latitude = 0, longitude = 0;
    bool bIsDeleted = false, bIsLocked = false, bIsGuest = false, bIsBot = false, bIsClanOwner = false;
    Ptr<QV_GameData> gameData;
    Ptr<QV_ProfileScores> profileScores;
    Ptr<QV_Sessions> sessions;
    Ptr<QV_Wallet> wallet;
    Ptr<QV_Login> login;
    Ptr<QV_Rewards> rewards;
    Ptr<QV_Leagues> leagues;
    Ptr<QV_Gifts> gifts;
    Ptr<QV_Friends> friends;
    Ptr<QV_FriendRequests> friendRequests;
    Ptr<QV_GiftRequests> giftRequests;
    Ptr<QV_ClanInvites> clanInvites;
    Ptr<QV_ClansLeft> clansLeftData;
    TextMap existingLeagues, pastLeagues;  // see "leagues" below
    TextMap existingEventsData;            // how far the player is in each live event, by event id
    TextMap clanMiscData, customAttributes;
    TextMap devicesData;  // when each device was last seen
    Ptr<QV_Clan> clan;
    ::ClanRole clanRole = ::ClanRole::none;
    std::int64_t recentClanJoinedTimestamp = 0, clanJoinedTimeStamp = 0, loggedInOn = 0, joinedTimestamp = 0;
    double joinedDays = 0;

    bool IsAbandoned() const { return bIsLocked; }
    bool HasJoinedClan() const;
    bool IsFBLinked() const;
    bool IsGPLinked() const;

    std::string ShownName() const;  // by the rule for names that holds now
    void Initialize();              // makes the child records that are missing, and names their owner
    Ptr<QV_User> CreateUser();
    bool IsMatched(const std::string& userName) const;
    bool IsMatched(const OBUser& user) const;
    bool IsJoinedToClan(const std::string& clanId) const;
    void InitializeClan(const QV_Clan& from);  // as the service tells it now
    void UpdateClanRole();
    void ClearClan();
    void Update(double seconds);  // the countdowns
    void Clear();

    // --- the public profile: the record itself takes a change when the service confirmed it
    Ptr<OBUser> GetOBUser();
    void UpdateAttribute(const std::string& key, const std::string& value, const std::string& tag);
    void UpdateAttributes(const TextMap& attributes, const std::string& tag);
    void DeleteAttributes(const std::vector<std::string>& names, const std::string& tag);

    // --- leagues that the player takes part in: "3_L7" -> "L7|||board^;^group^,^". Each change is saved at once.
    static std::string GetLeagueKey(const QV_League& league);
    std::string GetLeagueEncoded(const QV_League& league) const;
    static void GetLeagueDecoded(const std::string& entry, std::string& leagueId, TextMap& groupsByBoard);
    bool AddExistingLeagues(const List<QV_League>& leagues, bool forced);
    bool AddExistingLeague(Ptr<QV_League> league, bool forced);
    bool RemoveExistingLeagues(const std::vector<std::string>& leagueIds);  // also forgets unknown events

    // --- live events: an empty text removes the entry. "Cache" changes it here only.
    bool Cache_UpdateClanExistingEventsData(const std::string& eventId, const std::string& data);
    bool UpdateExistingEventsData(const std::string& eventId, const std::string& data, const std::string& clanData = "",
                                  const std::string& tag = "");
    bool UpdateClanExistingEventsData(const std::string& eventId, const std::string& data);
    bool RemoveExistingEventsData(const std::vector<std::string>& eventIds);
    bool RemoveClanExistingEventsData(const std::vector<std::string>& eventIds);

private:
    bool PutExistingLeague(const QV_League& league, bool forced, std::string& tag);
    bool MoveToPast(const std::string& leagueId, std::string& tag, bool& eventsChanged);
    Ptr<OBUser> obUser_;
    Ptr<QV_User> tempUser_;
};
