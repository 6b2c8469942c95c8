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

// The center of the online client: sign-in, the clock, and the gate that every call passes. Code that only needs the
// player includes QV_SignedIn.h.
class QV_AsyncMultiplayer : public QV_AsyncTopic, public QV_SignedIn {
public:
    static inline Ref<QV_AsyncMultiplayer> Instance;
    using Started = Callback<const OBException* /*null: the service has started*/>;
    static void Init(const Started& started = {});

    // `failed` gets the error. After a success, an event tells everybody.
    using Failed = Callback<const OBException&>;
    // An empty name stands for the last login.
    void Login(Text userName, QV_Login_Type type, const Failed& failed = {});
    struct NewProfile {
        TextMap details;  // firstName, lastName, email, FB_ID, GP_ID, country, language, ...
        Ptr<QV_GameData> gameData;
        std::string customData, extras;
        std::vector<std::string> roles;
        bool skipAutoLogin = false;
    };
    void CreateLogin(Text userName, QV_Login_Type type, const NewProfile& profile, const Failed& failed = {});
    void Logout();  // on this machine only; SocialBridge::Leaving tells the service
    static void SaveLogin(Text userName, Text displayName, QV_Login_Type type);  // for the next run of the game
    static inline Event<Ptr<QV_Player>> OnCreateLoginSuccessEvent, OnLoginSuccessEvent;
    static inline Event<Text /*new*/, Text /*old*/, bool /*was a guest*/> OnUpdateUserNameSuccessEvent;

    Ptr<QV_Player> player;
    static inline QV_Login_Type loginType = QV_Login_Type::None;
    static inline float latitude = 0, longitude = 0;
    static inline bool IsNewProfile = false;
    static inline bool IsUserLoggedIn = false;
    static bool IsLoginCreated() { return !userName.empty() && loginType != QV_Login_Type::None; }
    static std::string DeviceID() { return QV_ServerLayer::QV_DeviceID; }
    using QV_SignedIn::isPlayerValid;
    using QV_SignedIn::Player;
    void InitializePlayer(const UserId& user, const QV_User& told);
    void FollowProfile(const TextMap& told);

    static std::string GetUniqueID();                         // a new user name for a guest
    static std::string GetMappedLanguageCode(Text language);  // "English" becomes "en"
    using QV_SignedIn::GetName, QV_SignedIn::IsMatched;

    void GetCurrentTime();
    static inline Event<> OnCurrentTimeSuccessEvent;

    static bool IsBusy() { return requestCount_ > 0; }
    static inline Event<> OnSuccessEvent;

    static std::string TellFailure(const OBException& error);
    void StartAutoNetworkCheck(int seconds);

    // Shows short messages, one a frame.
    void AddFloatingMessage(Text message) {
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
    void AddTopics();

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
    void LookForNewName(Text askedAs, const std::function<void(bool /*the player still has that name*/)>& heard);

    void OnTime(std::int64_t seconds, double asked = engine::Time::Unscaled());
    void OnTimeFailed(const OBException& error);
    void GetCurrentTime_QV(const OBException& first);
    void AskAfterSleep();

    static inline Started whoStarts_;
    UserId account_;
    static inline int requestCount_ = 0;
    static inline int signIn_ = 0;  // number of sign-outs; answers to calls from before the latest one arrive as lost
    // `prevDeltaTime_`: the last step. `prevSyncTime_`: the last request or answer about the time. Both in seconds
    // since the program's start.
    double prevDeltaTime_ = -1, prevSyncTime_ = 0;
    bool mayRetryTime_ = true;
    double resentAt_ = 0;
    double networkInterval_ = 0, networkChecked_ = 0;
    bool networkStatus_ = true, paused_ = false;
    double pausedAt_ = 0, seenAt_ = 0;
    double seenSinceBoot_ = 0;
    DateTime seenOn_;        // the machine's clock, at the same moment as seenAt_
    bool hasSlept_ = false;  // the machine has slept, and the game's clock hasn't been corrected since
    std::vector<std::string> floatingMessages_;
};
