#pragma once
#include <cstdint>

#include "engine/base/Dates.h"
#include "engine/scene/Time.h"
#include "online/service/QV_AsyncTopic.h"
#include "online/service/QV_ServerLayer.h"
#include "online/service/QV_SignedIn.h"

class QV_User;
struct OBException;
struct QV_GameData;
struct ServiceGate;

// The game's one online service: who is signed in, the clock, the gate that every request passes, and errors that any
// of them may meet, which AsyncErrorHandler.h tells. Who only wants to know the player includes QV_SignedIn.h.
class QV_AsyncMultiplayer : public QV_AsyncTopic, public QV_SignedIn {
public:
    static inline Ref<QV_AsyncMultiplayer> Instance;
    // Makes the service. Whoever starts it hears when it has told the time, also when it does so anew after signing
    // out; or why it can't be used.
    using Started = Callback<const OBException* /*none: it has*/>;
    static void Init(const Started& started = {});

    // --- signing in and out. Who asked hears why it failed; that it has worked, everybody.
    using Failed = Callback<const OBException&>;
    void Login(Text userName, QV_Login_Type type, const Failed& failed = {});  // empty: the last login
    struct NewProfile {
        TextMap details;  // firstName, lastName, email, FB_ID, GP_ID, country, language, ...
        Ptr<QV_GameData> gameData;
        std::string customData, extras;
        std::vector<std::string> roles;
        bool skipAutoLogin = false;
    };
    void CreateLogin(Text userName, QV_Login_Type type, const NewProfile& profile, const Failed& failed = {});
    void Logout();  // on this machine; what the service hears of it is SocialBridge::Leaving
    static void SaveLogin(Text userName, Text displayName, QV_Login_Type type);  // for the next run
    static inline Event<Ptr<QV_Player>> OnCreateLoginSuccessEvent, OnLoginSuccessEvent;
    static inline Event<Text /*new*/, Text /*old*/, bool /*was a guest*/> OnUpdateUserNameSuccessEvent;

    // --- who is signed in
    Ptr<QV_Player> player;  // none before login and after logout
    static inline QV_Login_Type loginType = QV_Login_Type::None;
    static inline float latitude = 0, longitude = 0;
    static inline bool IsNewProfile = false;  // made in this run
    static inline bool IsUserLoggedIn = false;
    static bool IsLoginCreated() { return !userName.empty() && loginType != QV_Login_Type::None; }
    static std::string DeviceID() { return QV_ServerLayer::QV_DeviceID; }
    using QV_SignedIn::isPlayerValid;
    using QV_SignedIn::Player;
    void InitializePlayer(const UserId& user, const QV_User& told);  // makes `player` what the service says of him
    void FollowProfile(const TextMap& told);                         // what his public profile says from now on

    // --- names that players have and show
    static std::string GetUniqueID();                         // for a guest
    static std::string GetMappedLanguageCode(Text language);  // "en" of "English"
    using QV_SignedIn::GetName, QV_SignedIn::IsMatched;
    static std::string GetName(QV_ServerLayer::DisplayName rule, Text userName, Text firstName, Text lastName,
                               Text email);

    // --- the clock
    void GetCurrentTime();                            // asks the service
    static inline Event<> OnCurrentTimeSuccessEvent;  // it has answered

    // --- the requests under way. How many there were and how large, the log says: no page shows their rate.
    static bool IsBusy() { return requestCount_ > 0; }
    static int RequestCount() { return requestCount_; }
    static inline Event<> OnSuccessEvent;  // one was answered

    // --- the network
    static std::string TellFailure(const OBException& error);  // to the makers
    void StartAutoNetworkCheck(int seconds);

    void AddFloatingMessage(Text message) {  // a short line, one a frame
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
    bool WatchNetwork();  // Online(), and tells when that has changed
    static void TellNetwork(bool available);
    void Tell(const OBException& error);
    void TellServerError(const OBException& error);
    void LookForNewName(Text askedAs, const std::function<void(bool /*he still has this one*/)>& heard);

    void OnTime(std::int64_t seconds, double asked = engine::Time::Unscaled());
    void OnTimeFailed(const OBException& error);
    void GetCurrentTime_QV(const OBException& first);  // why it is asked there
    void AskAfterSleep();

    static inline Started whoStarts_;
    UserId account_;  // by which the service knows the player
    static inline int requestCount_ = 0;
    static inline int signIn_ = 0;                  // counts them: an answer for an earlier one is nobody's
    double prevDeltaTime_ = -1, prevSyncTime_ = 0;  // running time of the last step, of the last answer about the time
    bool mayRetryTime_ = true;
    double resentAt_ = 0;
    double networkInterval_ = 0, networkChecked_ = 0;
    bool networkStatus_ = true, paused_ = false;
    double pausedAt_ = 0, seenAt_ = 0;  // running time
    double seenSinceBoot_ = 0;
    DateTime seenOn_;        // the machine's clock, at the same moment as seenAt_
    bool hasSlept_ = false;  // the machine, since the last answer
    std::vector<std::string> floatingMessages_;
};
