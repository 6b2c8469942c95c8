#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Dates.h"
#include "engine/base/Event.h"
#include "online/service/QV_AsyncTopic.h"
#include "online/service/QV_ServerLayer.h"

namespace engine {
class Json;
}
class OBUser;
class QV_Clan;
class QV_GameScore;
class QV_GameScores;
class QV_League;
class QV_Leagues;
class QV_Login;
class QV_Player;
class QV_Session;
class QV_Sessions;
class QV_User;
struct OBAppState;
struct OBException;
struct OBNotificationMessage;
struct QV_GameData;
struct QV_LeaderboardConfig;
struct QV_LeagueGroup;
struct QV_LeagueRewardData;
struct QV_ProfileScores;
struct OBLeaderboard;
struct OBLeague;
struct OBSession;
struct LBEntry;

// The game's one online service: who is signed in, the clock, the gate that every request passes, and errors that any of
// them may meet. Each topic beside it has a class, a header and events of its own: QV_AsyncTopic.h. Those that follow
// here, with the events in QV_AsyncEvents.list, are on their way there.
class QV_AsyncMultiplayer : public QV_AsyncTopic {
public:
    using QV_Login_Type = ::QV_Login_Type;
    using Json = engine::Json;
#define EVENT(name, ...) static Event<__VA_ARGS__> name;
#define CALL(success, failure, ...)                       \
    static Event<__VA_ARGS__ __VA_OPT__(, ) Tag> success; \
    static FailureEvent failure;
#include "online/service/QV_AsyncEvents.list"
#undef EVENT
#undef CALL

    static Ref<QV_AsyncMultiplayer> Instance;
    static void Init();  // makes the service; when it is there and has the time, says so once more

    // --- who is signed in
    Ptr<QV_Player> player;  // none before login and after logout
    Ptr<OBUser> currentPlayerUser, currentOpponentUser;
    static std::string userName, name;  // of the last login, kept across runs
    static QV_Login_Type loginType;
    static float latitude, longitude;
    static bool IsNewProfile;  // made in this run
    static bool IsUserLoggedIn;
    static bool IsInitialized();  // somebody is signed in
    static bool IsLoginCreated() { return !userName.empty() && loginType != QV_Login_Type::None; }
    static bool HasMultipleDevices();
    static std::string OB_ID();
    static std::string DeviceID() { return QV_ServerLayer::QV_DeviceID; }
    using QV_AsyncTopic::isPlayerValid;
    Ptr<QV_Clan> Clan() const;
    QV_ServerLayer::DisplayName PlayerDisplaySetting = QV_ServerLayer::DisplayName::Default;

    // --- the clock: the service's time, which goes on with the program's running time, never with the device's clock
    static std::int64_t TimeInSeconds();  // since 1970; 0 before the service was heard
    static DateTime CurrentDateTime();
    static std::int64_t LocalTimeInSeconds() { return DateTime::Now().UnixSeconds(); }
    static bool IsTimerInitialized;
    static std::string FormattedTime(std::int64_t seconds);  // "2d 3h 4m"; "00m 00s" when nothing is left
    void GetCurrentTime(Tag tag);

    // --- the requests under way, and the network
    static bool IsBusy() { return requestCount_ > 0; }
    static int RequestCount() { return requestCount_; }
    static void IncrementAPICount() { ++APICount; }
    static std::int64_t APICount;
    static bool IgnoreIndicator;  // the next request does not count as busy
    static bool DisableIndicatorEvent;
    void StartAutoNetworkCheck(int seconds);
    void StopAutoNetworkCheck();
    bool IsNetworkAvailable();

    // --- login
    static void SaveLogin(Text userName, Text displayName, QV_Login_Type type);  // for the next run
    void Login(Text userName, QV_Login_Type type, Tag tag);                      // empty: the last login
    struct NewProfile {
        TextMap details;  // firstName, lastName, email, FB_ID, GP_ID, country, language, ...
        Ptr<QV_GameData> gameData;
        std::string customData, extras;
        std::vector<std::string> roles;
        bool skipAutoLogin = false;
    };
    void CreateLogin(Text userName, QV_Login_Type type, const NewProfile& profile, Tag tag);
    void Logout();
    Ptr<OBUser> GetUser(QV_Login_Type type, Text userName);  // the player's own handle for the player's name
    static std::string GetUniqueID();                        // a name for a guest
    static bool IsNumeric(Text text);
    static std::string GetMappedLanguageCode(Text language);  // "en" of "English"
    static bool IsMatched(Text name1, Text name2);            // as this game compares user names
    static bool IsMatched(const OBUser& user, Text name);
    static std::string GetName(Text userName, Text firstName, Text lastName, Text email);
    static std::string GetName(QV_ServerLayer::DisplayName rule, Text userName, Text firstName, Text lastName,
                               Text email);

    // --- profiles
    void GetProfile(Text userName, Tag tag, bool forced = false);  // forced: also when nobody is signed in
    void UpdateProfile(const TextMap& attributes, Tag tag);        // empty: the whole profile
    void DeleteProfileAttributes(const std::vector<std::string>& names, Tag tag);
    void UpdateDeviceID(Text deviceId, Text userName, QV_Login_Type type, Tag tag);
    void UpdateDisplayName(QV_ServerLayer::DisplayName rule, Tag tag);
    void UpdateUserName(Text newName, Tag tag);
    void UpdateGameData(Tag tag);
    void UpdateExistingLeagues(bool withEventsData, Tag tag);
    void UpdateExistingEventsData(Tag tag);
    void SearchProfiles(const TextMap& queries, const std::vector<std::string>& extraFields, Tag tag);
    void SearchUsers(Text name, bool userNameOnly, Tag tag);
    const List<QV_Login>& MultipleLoginProfiles() const { return loginsFound_; }  // of the last profile search

    // --- saved data: texts by key, of which the service keeps a whole copy
    static bool IsSaveDataBusy() { return saveBusy_; }
    void GetUserSavedData(Text userName, std::vector<std::string> keys, Text version, Tag tag);
    void GetUserSavedData(const std::vector<std::string>& keys, Text version, Tag tag);  // the player's
    // While one is under way, the newest other waits; none is lost. Refused when another device has saved meanwhile.
    void UpdatePlayerSavedData(TextMap data, bool overWriteAll, Tag tag);
    static const TextMap& SavedData() { return savedData_; }
    void QVPlugin_SetData(const TextMap& data);
    TextMap QVPlugin_GetData();

    // --- scores, notices
    void UpdateProfileScores(Text userName, TextMap scores, Text leagueId, Tag tag);  // "+5" adds
    void GetProfileScores(Text userName, Tag tag);
    void GetProfileScores(Ptr<QV_User> user, Tag tag);
    void StartPollingNotifications(int seconds, Tag tag);
    void PollNotificationsOnce(Tag tag);
    void StopPollingNotifications();
    static bool IsPollNotificationsActive;
    static bool IsNotificationsPolledOnce;
    void RegisterDeviceToken(Text token, Tag tag);
    void UnRegisterDeviceToken(Tag tag);
    void PostNotification(Text userName, Text message, int config, bool pushOnly, const TextMap& customData, Tag tag);

    // --- fights against other players' teams: choose an opponent, fight, write the result into the session, send it
    void GetUsers(int limit, const TextMap& query, Tag tag);  // opponents, at random
    const List<QV_User>& MatchMakingUsers() const { return matchMakingUsers_; }
    void SelectOpponent(Text userName, Ptr<QV_League> league, Tag tag);
    void SelectOpponent(Ptr<QV_User> opponent, Ptr<QV_Session> revenge, Ptr<QV_League> league, Tag tag);
    void TakeRevenge(Ptr<QV_Session> lost, bool looping, Tag tag);  // selects the one who won it
    Ptr<QV_Session> CreateSession(Ptr<QV_User> opponent, Ptr<QV_Session> revenge, Ptr<QV_League> league);
    void ClearCurrentSession() { currentSession = nullptr; }
    void SendSession(Ptr<QV_Session> session, Tag tag);  // none: the current one
    void GetSessions(int limit, Tag tag);                // the player's history
    Ptr<QV_User> opponent;
    Ptr<QV_Session> currentSession;

    // --- leagues: lists come from the web service, one by its id from where it belongs
    void GetRunningLeagues_QV(Tag tag);
    void GetUpcomingLeagues_QV(int count, Tag tag);
    void GetCompletedLeagues_QV(int count, std::int64_t endedSinceSeconds, Tag tag);
    void GetRunningLeagues(Tag tag);  // the backend's own
    void GetFutureLeagues(int start, int limit, Tag tag);
    void GetLeagueInfo(Text leagueId, Tag tag);
    void GetLeagueGroup(Ptr<QV_League> league, Tag tag);  // joins the group that competes with the player
    static bool IsLeagueInHouse(Text leagueId) { return leagueId.starts_with("QV"); }
    // Those that the player takes part in are kept in the profile until they are over.
    void SelectLeagues(const List<QV_League>& leagues, Ptr<QV_League> current);
    bool SelectLeague(Ptr<QV_League> league);
    void SetLeaguesOver(const std::vector<std::string>& leagueIds);
    void SetLeagueOver(Text leagueId) { SetLeaguesOver({leagueId}); }
    Ptr<QV_League> CurrentLeague() const;
    bool IsLeagueInExisting(const QV_League& league) const;
    bool IsLeagueInPast(const QV_League& league) const;
    bool IsLeaguePlayed(const QV_League& league) const { return IsLeagueInExisting(league) || IsLeagueInPast(league); }
    std::string GetExistingLeagueTypeID(const QV_League& league) const;
    std::string GetExistingEventsData(Text leagueId) const;
    std::string GetExistingClanEventsData(Text leagueId) const;
    // A league that is over is checked for the player's places; OnCanProcessLeagueRewards hands them over, again and
    // again until they are marked as rewarded.
    void ScheduleCheckForLeagueRewards();
    void CheckForLeagueRewards();

    // --- leaderboards; the parameters choose one part of a divided board
    void GetGlobalGameScores(Text boardId, int limit, const TextMap& params, Tag tag);
    void GetGameScores(Text boardId, int limit, const TextMap& params, Tag tag);
    void GetGameScores(Text userName, Text boardId, int limit, const TextMap& params, Tag tag);
    void GetMyGameScores(Text boardId, const TextMap& params, Tag tag);
    void GetNearByGameScores(Text boardId, int top, int higher, int lower, const TextMap& params, Tag tag);
    void ResetGameScores(Text boardId, std::optional<double> resetTo, const TextMap& params, Tag tag);

    void AddFloatingMessage(Text message) { floatingMessages_.push_back(message); }

    QV_AsyncMultiplayer();
    ~QV_AsyncMultiplayer() override;
    void Created() override;
    void Start() override;
    void Update() override;
    void Paused(bool paused) override { HandleApplicationPause(paused); }
    void Focused(bool focused) override { HandleApplicationPause(!focused); }
    void Quitting() override;
    void Destroyed() override;
    void HandleApplicationPause(bool paused);

private:
    friend class QV_Player;
    // What a profile update was for travels in its tag, so that several may be under way.
    enum class ProfileUpdate {
        General,
        GameData,
        LinkFB,
        LinkGP,
        DeLink,
        DeviceID,
        DisplayName,
        Leagues,
        Events,
        UserName
    };

    friend class QV_AsyncTopic;
    void AddTopics();  // QV_AsyncTopics.cpp
    void WireErrors();
    void WireLogin();
    void WireProfiles();
    void WireUpdates();
    void WireSearch();
    void WireSavedData();
    void WireScores();
    void WireNotices();
    void WireMatches();
    void WireLeagues();
    void WireBoards();
    static void SetRequestCount(int count);
    void OnNetworkEvent(bool available, Tag tag);
    void ReportError(const OBException& error, Tag tag);
    void OnServerError(const OBException& error, Tag tag);
    void OnTime(std::int64_t seconds, Tag tag);
    void OnTimeFailed(const OBException& error, Tag tag);
    void GetCurrentTime_QV(Tag tag);
    void AdvanceClock(double seconds);
    void AskAfterSleep();
    void SendLeaguesAgain();

    static void LoadLogin();
    static void KeepLogin();
    void OnLogin(Ptr<OBUser> user, Tag tag);
    void OnCreated(Ptr<OBUser> user, Tag tag);
    void RefreshIdentity();
    void InitializePlayer(Ptr<OBUser> user);
    void ReadProfile(const OBUser& user, bool withMaps);
    void ReadAttribute(const std::string& key, const std::string& value, bool withMaps);
    void FillIdentity(TextMap& attributes) const;
    TextMap WholeProfile() const;
    void updateDeviceData();
    void SendProfileUpdate(Ptr<OBUser> user, ProfileUpdate kind, Tag tag);
    void OnProfile(Ptr<OBUser> user, Tag tag);
    void OnProfileUpdated(Ptr<OBUser> user, Tag tag);
    void OnProfileUpdateFailed(const OBException& error, Tag tag);
    void OnLeaguesSaved(std::string tag);
    void OnSearched(const List<OBUser>& users, Tag tag);
    void ContinueUserSearch(Tag tag);
    void OnStateRetrieved(Ptr<OBUser> user, Text version, const OBAppState& state, Tag tag);
    void OnStateUpdated(Ptr<OBUser> user, const OBAppState& state, Tag tag);
    void EndSave();
    bool IsPlayers(const OBUser& user) const;
    bool OnNotices(const List<OBNotificationMessage>& messages, Tag tag);  // whether it asked for leagues
    void OnOpponentProfile(Ptr<QV_User> user, Tag tag);
    void OnSessionSent(const OBSession& session, Tag tag);

    struct Competition;  // leagues and boards beyond the player's record
    struct RewardTag;
    bool MayAskForLeagues(Tag tag);
    Json LeagueCriteria() const;
    void AskForLeagues(Text address, QV_LeagueStatus status, Json criteria, Tag tag);
    void OnLeagues(QV_LeagueStatus status, const Json& reply, Tag tag);
    void OnLeaguesFailed(QV_LeagueStatus status, const OBException& error, Tag tag);
    void GetLeagueInfo_QV(Text leagueId, Tag tag);
    Ptr<QV_League> AddServiceLeague(const Json& league, QV_LeagueStatus status);
    void AnnounceLeagues(QV_LeagueStatus status, const List<QV_League>& found, Tag tag);
    void OnLeagueInfo(const OBLeague& league, Tag tag);
    void CheckLeagueInfoRewards(Ptr<QV_League> league, Tag tag);
    void CheckRewards(const List<QV_League>& leagues);
    void AskForPlace(const QV_League& league, const QV_LeaderboardConfig& board);
    void AddRewardedLeague(Ptr<QV_League> league, Ptr<QV_GameScore> row);
    void RemoveRewardedLeagues();
    void HandOverRewards();
    void RunLeagueTimers();
    void CheckUnknownLeagues();
    void CheckUnknownPastLeagues();
    void OnRewardAnswer(Ptr<QV_GameScore> row, Tag tag);
    void OnRewardFailure(int code, Tag tag);
    Ptr<QV_GameScores> StoreBoard(const OBLeaderboard& board, const LBEntry* own, Tag tag);

    Ptr<QV_ProfileScores> ProcessScores(const OBUser& user);
    void UpdateRows(Ptr<QV_ProfileScores> scores, Tag tag);

    static int requestCount_;
    static double currentTime_;
    double prevDeltaTime_ = -1, prevSyncTime_ = 0;  // running time of the last step of the clock, of the last answer
    bool mayRetryTime_ = true;
    double networkInterval_ = 0, networkChecked_ = 0;
    bool networkStatus_ = true, paused_ = false;
    double pausedAt_ = 0, seenAt_ = 0;  // running time
    DateTime seenOn_;                   // the machine's clock, at the same moment as seenAt_
    std::int64_t leaguesSentAgain_ = 0;
    bool skipAutoLogin_ = false, pollInProgress_ = false;
    static TextMap savedData_;
    static std::int64_t savedOn_;
    static bool saveBusy_;
    // Of the state that this device knows. Until it has heard of one, it may only write where there is none.
    std::int64_t savedRevision_ = 0;
    struct WaitingSave {
        TextMap data;
        bool overWriteAll;
        std::string tag;
    };
    std::unique_ptr<WaitingSave> waitingSave_;
    List<QV_Login> loginsFound_;
    List<QV_User> usersFound_;
    enum class UserSearch { None, UserNameOnly, Name, UserName, FirstName } userSearch_ = UserSearch::None;
    std::string searchedName_;
    List<QV_User> matchMakingUsers_;
    Ptr<QV_Session> revengeSession_;
    bool takesRevenge_ = false;
    std::unique_ptr<Competition> competition_;
    std::vector<std::string> floatingMessages_;
};
