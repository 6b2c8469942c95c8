#pragma once
#include <cstdint>

#include "engine/base/Dates.h"
#include "engine/scene/Time.h"
#include "online/backend/QV_ServerLayer.h"
#include "online/backend/QV_SignedIn.h"
#include "online/service/QV_AsyncTopic.h"

class QV_User;
struct OBException;
struct QV_GameData;
struct ServiceGate;

// The game's only online service: sign-in, the clock, the gate that every request passes, and errors that any request
// can meet (see AsyncErrorHandler.h). Code that only needs the player includes QV_SignedIn.h.
class QV_AsyncMultiplayer : public QV_AsyncTopic, public QV_SignedIn {
public:
    static inline Ref<QV_AsyncMultiplayer> Instance;
    // Creates the service. `started` is called when the service has told the time, and again when it does so after a
    // sign-out. If the service can't be used, `started` gets the error.
    using Started = Callback<const OBException* /*null: the service has started*/>;
    static void Init(const Started& started = {});

    // --- signing in and out. `failed` gets the error; success is an event for everybody.
    using Failed = Callback<const OBException&>;
    void Login(Text userName, QV_Login_Type type, const Failed& failed = {});  // without a name: the last login
    struct NewProfile {
        TextMap details;  // firstName, lastName, email, FB_ID, GP_ID, country, language, ...
        Ptr<QV_GameData> gameData;
        std::string customData, extras;
        std::vector<std::string> roles;
        bool skipAutoLogin = false;
    };
    void CreateLogin(Text userName, QV_Login_Type type, const NewProfile& profile, const Failed& failed = {});
    void Logout();  // on this machine only; SocialBridge::Leaving tells the service
    static void SaveLogin(Text userName, Text displayName, QV_Login_Type type);  // for the next run
    static inline Event<Ptr<QV_Player>> OnCreateLoginSuccessEvent, OnLoginSuccessEvent;
    static inline Event<Text /*new*/, Text /*old*/, bool /*was a guest*/> OnUpdateUserNameSuccessEvent;

    // --- who is signed in
    Ptr<QV_Player> player;  // null before login and after logout
    static inline QV_Login_Type loginType = QV_Login_Type::None;
    static inline float latitude = 0, longitude = 0;
    static inline bool IsNewProfile = false;  // the profile was created in this run
    static inline bool IsUserLoggedIn = false;
    static bool IsLoginCreated() { return !userName.empty() && loginType != QV_Login_Type::None; }
    static std::string DeviceID() { return QV_ServerLayer::QV_DeviceID; }
    using QV_SignedIn::isPlayerValid;
    using QV_SignedIn::Player;
    void InitializePlayer(const UserId& user, const QV_User& told);  // fills `player` from the service's answer
    void FollowProfile(const TextMap& told);                         // takes over changes of the public profile

    // --- user names and display names
    static std::string GetUniqueID();                         // a new user name for a guest
    static std::string GetMappedLanguageCode(Text language);  // "English" becomes "en"
    using QV_SignedIn::GetName, QV_SignedIn::IsMatched;

    // --- the clock
    void GetCurrentTime();                            // asks the service
    static inline Event<> OnCurrentTimeSuccessEvent;  // the service has told the time

    // --- requests under way, without those in the background
    static bool IsBusy() { return requestCount_ > 0; }
    static int RequestCount() { return requestCount_; }
    static inline Event<> OnSuccessEvent;  // a request has succeeded

    // --- the network
    // Writes the error into the log and the developers' reports, and returns the text.
    static std::string TellFailure(const OBException& error);
    void StartAutoNetworkCheck(int seconds);

    void AddFloatingMessage(Text message) {  // shows short messages, one a frame
        if (!message.empty()) floatingMessages_.push_back(message);
    }

    void Created() override;
    void Start() override;
    void Update() override;
    void Paused(bool paused) override { HandleApplicationPause(paused); }
    void Focused(bool focused) override { HandleApplicationPause(!focused); }
    void Quitting() override;
    void Destroyed() override { player = nullptr; }
    void HandleApplicationPause(bool paused);

private:
    friend class QV_AsyncTopic;
    friend class QV_SignedIn;
    friend ServiceGate;
    void AddTopics();  // QV_AsyncTopics.cpp

    static void LoadLogin();
    static void KeepLogin();
    void KeepIdentity();
    void OnCreated(const UserId& user, const TextMap& attributes);
    void StartAccount();
    void OnLogin(const UserId& user, const QV_User& told);
    void RefreshIdentity();

    static void EndRequest();
    bool WatchNetwork();  // returns Online(), and reports a change
    static void TellNetwork(bool available);
    void Tell(const OBException& error);
    void TellServerError(const OBException& error);
    void LookForNewName(Text askedAs, const std::function<void(bool /*he still has this one*/)>& heard);

    void OnTime(std::int64_t seconds, double asked = engine::Time::Unscaled());
    void OnTimeFailed(const OBException& error);
    // Asks a second address for the time; `first` is the error of the first one.
    void GetCurrentTime_QV(const OBException& first);
    void AskAfterSleep();

    static inline Started whoStarts_;
    UserId account_;  // the player's id on the service
    static inline int requestCount_ = 0;
    static inline int signIn_ = 0;  // number of the current sign-in; answers for an earlier one are dropped
    double prevDeltaTime_ = -1, prevSyncTime_ = 0;  // running time: last step; last request or answer about the time
    bool mayRetryTime_ = true;
    double resentAt_ = 0;
    double networkInterval_ = 0, networkChecked_ = 0;
    bool networkStatus_ = true, paused_ = false;
    double pausedAt_ = 0, seenAt_ = 0;  // real seconds since the program's start
    double seenSinceBoot_ = 0;
    DateTime seenOn_;        // the machine's clock, at the same moment as seenAt_
    bool hasSlept_ = false;  // the machine has slept since the last answer
    std::vector<std::string> floatingMessages_;
};
