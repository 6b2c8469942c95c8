#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "online/records/QV_User.h"

class QV_ClanInvites;
class QV_ClansLeft;
class QV_FriendRequests;
class QV_Friends;
class QV_GiftRequests;
class QV_League;
class QV_Leagues;
class QV_Login;
class QV_Rewards;
class QV_Sessions;

class QV_Player : public QV_User {
public:
    QV_Player();
    ~QV_Player();

    std::string prevUserName, event_group_id;
    std::string display_name;  // the rule for `name`, one of QV_ServerLayer::DisplayName
    Ptr<QV_Sessions> sessions;
    Ptr<QV_Login> login;
    Ptr<QV_Rewards> rewards;
    Ptr<QV_Leagues> leagues;
    Ptr<QV_Friends> friends;
    Ptr<QV_FriendRequests> friendRequests;
    Ptr<QV_GiftRequests> giftRequests;
    Ptr<QV_ClanInvites> clanInvites;
    Ptr<QV_ClansLeft> clansLeftData;
    TextMap devicesData;       // when each device was last seen
    TextMap unsentAttributes;  // changes of the profile that the service hasn't confirmed
    std::int64_t recentClanJoinedTimestamp = 0, clanJoinedTimeStamp = 0, loggedInOn = 0;
    double joinedDays = 0;

    bool IsGPLinked() const;

    std::string ShownName() const;
    void Initialize();
    void Follow(const QV_User& told, bool isFirst);
    void FollowAttributes(const TextMap& told);
    void InitializeClan(const QV_Clan& from);
    void UpdateClanRole();
    void ClearClan();
    static inline engine::Event<QV_Player&> OnUpdated;
    void Update(double seconds);
    void Clear();

    // Leagues in which the player takes part, each stored with its type, id, leaderboards and groups: "3_L7" ->
    // "L7|||board^;^group^,^".
    static std::string GetLeagueKey(const QV_League& league);
    std::string GetLeagueEncoded(const QV_League& league) const;
    static void GetLeagueDecoded(const std::string& entry, std::string& leagueId, TextMap& groupsByBoard);
    bool AddExistingLeague(const QV_League& league);
    // Also deletes the progress in these events, and in events whose league isn't stored.
    bool RemoveExistingLeagues(const std::vector<std::string>& leagueIds);

    // An empty text removes the entry.
    bool UpdateExistingEventsData(const std::string& eventId, const std::string& data, Callback<bool> saved = {});
    bool RemoveExistingEventsData(const std::vector<std::string>& eventIds);  // also removes the alliance's entries
    bool UpdateClanExistingEventsData(const std::string& eventId, const std::string& data);
};
