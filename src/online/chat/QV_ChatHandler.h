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

// The game's side of the chat. With silent notices, games tell each other what has changed on the service.
class QV_ChatHandler : public engine::Tracked {
public:
    static inline bool SilentMessagingEnable = true;
    static inline bool ReConnectEnable = true;
    static void EnableAll(bool on) { SilentMessagingEnable = ReConnectEnable = on; }

    explicit QV_ChatHandler(std::string clanId);
    ~QV_ChatHandler();
    void Connect(const ChatConnectionInfo& info);
    void Update();
    // Why the server refused the last connection: it was full (TakeServerFull), or the player reconnected too soon
    // (TakeThrottled).
    bool TakeServerFull() { return std::exchange(isServerFull_, false); }
    bool TakeThrottled() { return std::exchange(isThrottled_, false); }

    const std::string& ClanId() const { return clanId_; }
    bool IsConnected() const;
    bool IsConnecting() const;
    std::string Nick() const;
    // False without a connection, and for two seconds after the player's last message.
    bool IsAvailable() const;
    void HandleApplicationPause(bool paused);
    void HandleNetworkBack();

    // Notes that the player plays on this device. `saidAt` is the time of this claim, in seconds since 1970.
    void GoOnHere(std::int64_t saidAt);
    // Notes that the player may be playing on another device.
    void GoOnElsewhere();
    // When another device last said that the player plays there; 0: never.
    std::int64_t SaidThere() const { return saidThere_; }
    void SendLastSave();  // tells the player's other devices that this one has saved its progress on the service

    const List<QV_ChatChannel>& ChatChannelsConnected() const { return chatChannels_; }
    Ptr<QV_ChatChannel> GetChannel(const std::string& name) const;
    Ptr<QV_ChatChannel> GetChannel(QV_ChatChannel::ChannelType type) const;
    void JoinChatChannel(const std::string& name);
    void LeaveChatChannel(const std::string& name);
    // True if the user is in one of the player's rooms, or was online when the chat last heard of the user.
    bool IsUserConnected(const std::string& userName) const;
    void AskWhetherHere(const std::string& userName, const Callback<>& known = {});
    bool HasEnoughToRead(const std::string& userName) const;  // the user is offline and can't be left any more messages

    // Returns false if the text is empty, or if nothing can be sent now.
    bool SendMessage(const Ptr<QV_ChatChannel>& channel, const std::string& text);
    bool SendPrivateMessage(const std::string& userName, const std::string& displayName, const std::string& text);

    List<QV_ChatMessage> TextsIn(const QV_ChatChannel& room) const;

    // Replaces a player's old name in the messages and in the list of banned users.
    void FollowNewName(const std::string& before, const std::string& now);
    // Marks the channel's messages as read. With `partner`, only the private messages with that user.
    void HaveRead(QV_ChatChannel& channel, const std::string& partner = "");

    bool BanUser(const std::string& userName);  // false if nothing changed
    bool UnbanUser(const std::string& userName);
    bool IsBanned(const std::string& userName) const;

    // Notices that make the games of other players fetch what has changed.
    void SendActivityRefresh();
    void SendClanProfileScoresRefresh();
    void SendClanWalletRefresh();
    void SendClanSaveDataRefresh(const std::vector<std::string>& keys);
    void SendLeaderboardRefresh(const std::string& leagueId, std::int64_t timestamp, const std::string& boardId);
    void SendNotificationRefresh(const std::string& toUserName);
    void SendClanJoiningRequestRefresh(const std::string& toUserName);
    void SendInvitesRefresh(const std::string& toUserName);
    void SendItemsRefresh(const std::string& toUserName);
    static std::string Cut(std::string text);  // shortens a text to `IrcClient::LongestText`
    void AskStatus();

private:
    using Fields = std::vector<std::string>;
    using Type = QV_ChatChannel::ChannelType;

    void OnConnectionComplete();
    void OnNickExists();
    void OnChannelList(const IrcChannel& room);
    void LookForOtherDevices(const IrcChannel& ownRoom);
    void AnswerOtherDevice();
    void AskOtherDevice();
    void HearClaim(const IrcUser& there, const Fields& status);
    void OnJoined(const IrcChannel& room, const IrcUser& user);
    void OnLeft(const IrcChannel& room, const IrcUser& user);
    void CheckWhetherGone(const Ptr<QV_ChatChannel>& channel, const IrcUser& user);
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
    bool IsOtherDevice(const IrcUser& from) const;
    void OnMessage(const IrcUser& from, const std::string& to, const std::string& text);
    void Receive(const Ptr<QV_ChatChannel>& channel, const IrcUser& from, std::string text, std::int64_t time,
                 bool isHistory);
    void Add(const Ptr<QV_ChatChannel>& channel, const Ptr<QV_ChatMessage>& message);

    void SendToRoom(Type room, const std::string& code, const Fields& fields);
    void SendToAlliance(const std::string& code, const Fields& fields);
    void SendToUser(const std::string& userName, const std::string& code, const Fields& fields);
    void SendStatus();
    void OnNotice(const Ptr<QV_ChatChannel>& channel, const IrcUser& from, const std::string& text);
    void ActOnNotices();
    void Act(const Fields& fields);

    static std::int64_t ReadUntil(const QV_ChatChannel& room);
    static void FindLastRead(const QV_ChatChannel& room, const QV_ChatMessage& told);
    void FollowClock();
    void RequestHistory(const QV_ChatChannel& channel);
    void OnHistory(const std::string& text);
    void ForgetOldPrivate();
    void LoadSaved();
    void AskWhatWasLeft();
    TextMap PackPrivate() const;
    void SavePrivateSoon();
    void SavePrivateMessages();
    void LeaveOfflineMessage(const QV_ChatMessage& message,
                             const Callback<bool /*false: it couldn't be left there*/>& told);
    std::string PackBanList() const;
    void SaveBanList();
    void HaveSaved();

    std::string clanId_;
    std::unique_ptr<IrcClient> client_;
    List<QV_ChatChannel> chatChannels_;
    std::vector<std::string> wanted_;
    std::vector<std::string> banList_;
    bool isBanListNew_ = false;
    std::vector<Outgoing> outgoing_;
    engine::OrderedMap<std::string, int> offlineSent_;  // how many messages were left for each offline player
    double sentAt_ = -1000, savePrivateAt_ = 0, actedAt_ = -1000;  // seconds since the program's start
    std::int64_t clockStart_ = 0;                                  // the game's clock at the program's start
    std::vector<double> historyDue_;
    std::uint64_t sentCount_ = 0;
    int aliasCount_ = 0, historyAnswers_ = 0;
    bool paused_ = false, isElsewhere_ = false;
    List<QV_ChatChannel> refreshed_, heard_;
    std::vector<Fields> notices_;
    bool isSecondDevice_ = false, hasAsked_ = false, hasSavedThere_ = false;
    bool owesStatus_ = false;
    bool isServerFull_ = false, isThrottled_ = false;
    bool isAskedThere_ = false;
    std::int64_t playsSince_ = 0, saidThere_ = 0;
};
