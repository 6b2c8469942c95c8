#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "online/backend/ChatConnectionInfo.h"
#include "online/chat/IrcMessage.h"
#include "online/chat/QV_ChatChannel.h"

class IrcClient;
struct IrcChannel;

// The game's side of the chat: rooms with what was said in them, texts between two players, also to one who is not
// there, and silent notices by which one member's game tells the others that something has changed on the service. What
// comes is told by the events of QV_AsyncChat, which makes the handler and keeps it.
class QV_ChatHandler : public engine::Tracked {
public:
    // Both are off while the player fights.
    static inline bool SilentMessagingEnable = true;  // notices are sent and heard
    static inline bool ReConnectEnable = true;        // a broken connection is made anew
    static void EnableAll(bool on) { SilentMessagingEnable = ReConnectEnable = on; }

    explicit QV_ChatHandler(std::string clanId);  // empty without an alliance
    ~QV_ChatHandler();
    void Connect(const ChatConnectionInfo& info);  // also again, after the connection broke
    void Update();                                 // each step of the service: tells what came since the last
    // Why the last connection was refused: there is no place, or he came back too soon.
    bool TakeServerFull() { return std::exchange(isServerFull_, false); }
    bool TakeThrottled() { return std::exchange(isThrottled_, false); }

    const std::string& ClanId() const { return clanId_; }
    bool IsConnected() const;
    bool IsConnecting() const;
    std::string Nick() const;  // by which the server knows the player; empty while not connected
    bool IsAvailable() const;  // a text may be sent now: not while disconnected, and not two at once
    void HandleApplicationPause(bool paused);
    void HandleNetworkBack();  // the connection may not have survived

    // --- the player's devices: he plays where he has said so last, which each tells the others
    void GoOnHere(std::int64_t saidAt);                    // by the service's clock
    void GoOnElsewhere();                                  // this device says nothing until he is back
    std::int64_t SaidThere() const { return saidThere_; }  // when he has said so last on another one; 0: not heard
    void SendLastSave();                                   // what was done here has reached the service

    // --- rooms: names with or without their "#"
    const List<QV_ChatChannel>& ChatChannelsConnected() const { return chatChannels_; }
    Ptr<QV_ChatChannel> GetChannel(const std::string& name) const;
    Ptr<QV_ChatChannel> GetChannel(QV_ChatChannel::ChannelType type) const;
    bool IsChannelConnected(const std::string& name) const { return IsConnected() && GetChannel(name); }
    void JoinChatChannel(const std::string& name);
    void LeaveChatChannel(const std::string& name);
    bool IsUserConnected(const std::string& userName) const;  // in any room, or as he was when last asked for
    void AskWhetherHere(const std::string& userName, const Callback<>& known = {});  // also who shares no room with him
    bool HasEnoughToRead(const std::string& userName) const;  // who is away: nothing more can be left for him

    // --- texts; false when it can't be sent now. It is in the room once the server has it.
    bool SendMessage(const Ptr<QV_ChatChannel>& channel, const std::string& text);
    bool SendPrivateMessage(const std::string& userName, const std::string& displayName, const std::string& text);

    List<QV_ChatMessage> TextsIn(const QV_ChatChannel& room) const;  // and the player's that are on their way there

    void FollowNewName(const std::string& before, const std::string& now);    // the player's own, or another's
    void HaveRead(QV_ChatChannel& channel, const std::string& partner = "");  // of texts between two, those with him

    // --- whom the player does not want to hear
    bool BanUser(const std::string& userName);  // false when nothing changed
    bool UnbanUser(const std::string& userName);
    bool IsBanned(const std::string& userName) const;

    // --- notices for the others of the alliance: they ask the service for what has changed
    void SendActivityRefresh();
    void SendClanProfileScoresRefresh();
    void SendClanWalletRefresh();
    void SendClanSaveDataRefresh(const std::vector<std::string>& keys);  // none: all
    void SendLeaderboardRefresh(const std::string& leagueId, std::int64_t timestamp, const std::string& boardId);
    // --- and for one player
    void SendNotificationRefresh(const std::string& toUserName);
    void SendClanJoiningRequestRefresh(const std::string& toUserName);
    void SendInvitesRefresh(const std::string& toUserName);
    void SendItemsRefresh(const std::string& toUserName);  // something was sent to him
    static std::string Cut(std::string text);              // to what one line of the wire holds
    void AskStatus();                                      // who of the alliance is there

private:
    using Fields = std::vector<std::string>;
    using Type = QV_ChatChannel::ChannelType;

    void OnConnectionComplete();
    void OnNickExists();
    void OnChannelList(const IrcChannel& room);
    void LookForOtherDevices(const IrcChannel& ownRoom);
    void AnswerOtherDevice();
    void AskOtherDevice();
    void HearWhoGoesOn(const IrcUser& there, const Fields& status);
    void OnJoined(const IrcChannel& room, const IrcUser& user);
    void OnLeft(const IrcChannel& room, const IrcUser& user);
    void SeeWhetherGone(const Ptr<QV_ChatChannel>& channel, const IrcUser& user);
    void OnCameToAlliance(const std::string& userName);
    void Refreshed(const Ptr<QV_ChatChannel>& channel);
    void SetOnline(const Ptr<QV_ChatChannel>& channel, const std::string& userName, bool online);

    struct Outgoing {
        Ptr<QV_ChatChannel> channel;
        Ptr<QV_ChatMessage> message;
    };
    Ptr<QV_ChatMessage> OwnMessage(const std::string& text);
    void Send(const Outgoing& text);
    void SendAgain(const Ptr<QV_ChatChannel>& channel);
    bool IsOtherDevice(const IrcUser& from) const;  // of the player himself
    void OnMessage(const IrcUser& from, const std::string& to, const std::string& text);
    void Receive(const Ptr<QV_ChatChannel>& channel, const IrcUser& from, std::string text, std::int64_t time,
                 bool isHistory);
    void Add(const Ptr<QV_ChatChannel>& channel, const Ptr<QV_ChatMessage>& message);

    void SendToRoom(Type room, const std::string& code, const Fields& fields);
    void SendToAlliance(const std::string& code, const Fields& fields);
    void SendToUser(const std::string& userName, const std::string& code, const Fields& fields);
    void SendStatus();  // when it changes, or somebody asks: a fight is no news, since he stays in the rooms
    void OnNotice(const Ptr<QV_ChatChannel>& channel, const IrcUser& from, const std::string& text);
    void Act(const Fields& fields);

    static std::int64_t ReadUntil(const QV_ChatChannel& room);  // by then the player has seen all that was said
    static void FindLastRead(const QV_ChatChannel& room, const QV_ChatMessage& told);
    void FollowClock();
    void RequestHistory(const QV_ChatChannel& channel);
    void OnHistory(const std::string& text);
    void ForgetOldPrivate();
    void LoadSaved();  // beside what is known
    void AskWhatWasLeft();
    TextMap PackPrivate() const;
    void SavePrivateSoon();
    void SavePrivateMessages();
    void LeaveOfflineMessage(const QV_ChatMessage& message, const Callback<bool /*false: he has enough*/>& told);
    std::string PackBanList() const;
    void SaveBanList();
    void HaveSaved();

    std::string clanId_;
    std::unique_ptr<IrcClient> client_;
    List<QV_ChatChannel> chatChannels_;
    std::vector<std::string> wanted_;                   // rooms to be in
    std::vector<std::string> banList_;                  // user names
    bool isBanListNew_ = false;                         // the service hasn't taken it yet
    std::vector<Outgoing> outgoing_;                    // the server has not said yet that it has them
    engine::OrderedMap<std::string, int> offlineSent_;  // texts left for players who were not there
    double sentAt_ = -1000, savePrivateAt_ = 0;         // running time
    std::int64_t clockStart_ = 0;                       // what the game's clock showed at running time 0
    std::vector<double> historyDue_;                    // running times
    std::uint64_t sentCount_ = 0;
    int aliasCount_ = 0, historyAnswers_ = 0;
    bool paused_ = false, isElsewhere_ = false;
    // --- what the next step tells
    List<QV_ChatChannel> refreshed_, heard_;
    std::vector<Fields> notices_;  // each once, however often it came
    bool isSecondDevice_ = false, hasAsked_ = false, hasSavedThere_ = false;
    bool owesStatus_ = false;  // others have asked for it: one answer serves all
    bool isServerFull_ = false, isThrottled_ = false;
    bool isAskedThere_ = false;  // by the player's other device, whether he plays here
    std::int64_t playsSince_ = 0, saidThere_ = 0;
};
