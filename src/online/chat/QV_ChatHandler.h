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

// The game's side of the chat. It keeps the rooms with their messages, and private messages, also to players who are
// offline. With silent notices, one member's game tells the others that something has changed on the service.
// QV_AsyncChat makes the handler, keeps it, and has the events for what arrives.
class QV_ChatHandler : public engine::Tracked {
public:
    // SilentMessagingEnable and ReConnectEnable are off during a fight. The first one says whether notices are sent and
    // processed, except those about who is online and those between the player's own devices.
    static inline bool SilentMessagingEnable = true;
    static inline bool ReConnectEnable = true;  // whether a broken connection is opened again
    static void EnableAll(bool on) { SilentMessagingEnable = ReConnectEnable = on; }

    explicit QV_ChatHandler(std::string clanId);  // empty without an alliance
    ~QV_ChatHandler();
    void Connect(const ChatConnectionInfo& info);  // also reconnects after the connection broke
    void Update();  // each step of the service: reports what has arrived since the last one
    // Why the server refused the last connection: it was full, or the player reconnected too soon.
    bool TakeServerFull() { return std::exchange(isServerFull_, false); }
    bool TakeThrottled() { return std::exchange(isThrottled_, false); }

    const std::string& ClanId() const { return clanId_; }
    bool IsConnected() const;
    bool IsConnecting() const;
    std::string Nick() const;  // the nick on the server; empty while not connected
    // Whether a message can be sent now: the chat is connected, and the last message is old enough.
    bool IsAvailable() const;
    void HandleApplicationPause(bool paused);
    void HandleNetworkBack();  // checks whether the connection has survived

    // --- the player's devices: he plays on the one that has claimed him last; each device tells the others when it did
    // The player has chosen this device, at that time of the service's clock; tells the other devices.
    void GoOnHere(std::int64_t saidAt);
    void GoOnElsewhere();  // until the player comes back to it, this device sends rooms no notices except SendLastSave
    std::int64_t SaidThere() const { return saidThere_; }  // when another device claimed the player last; 0: never
    void SendLastSave();  // tells the other devices that this one has saved everything to the service

    // --- rooms: names with or without "#"
    const List<QV_ChatChannel>& ChatChannelsConnected() const { return chatChannels_; }
    Ptr<QV_ChatChannel> GetChannel(const std::string& name) const;
    Ptr<QV_ChatChannel> GetChannel(QV_ChatChannel::ChannelType type) const;
    void JoinChatChannel(const std::string& name);
    void LeaveChatChannel(const std::string& name);
    // The user shares a room with the player, or was online when AskWhetherHere last asked.
    bool IsUserConnected(const std::string& userName) const;
    // Asks the chat server whether a user is online. Also works for users who share no room with the player.
    void AskWhetherHere(const std::string& userName, const Callback<>& known = {});
    bool HasEnoughToRead(const std::string& userName) const;  // the user is offline and can't be left any more messages

    // --- messages: sending returns false if it isn't possible now. The message appears in the room once it has
    // arrived.
    bool SendMessage(const Ptr<QV_ChatChannel>& channel, const std::string& text);
    bool SendPrivateMessage(const std::string& userName, const std::string& displayName, const std::string& text);

    List<QV_ChatMessage> TextsIn(const QV_ChatChannel& room) const;  // with those that the player is just sending

    // Call it when a player has a new name, whether it is this player or another one.
    void FollowNewName(const std::string& before, const std::string& now);
    // Marks the channel's messages as read. With `partner`, only the private messages with that user.
    void HaveRead(QV_ChatChannel& channel, const std::string& partner = "");

    // --- players whose messages this player doesn't want to see
    bool BanUser(const std::string& userName);  // false if nothing changed
    bool UnbanUser(const std::string& userName);
    bool IsBanned(const std::string& userName) const;

    // --- notices for the alliance's other members: their games then fetch what has changed
    void SendActivityRefresh();
    void SendClanProfileScoresRefresh();
    void SendClanWalletRefresh();
    void SendClanSaveDataRefresh(const std::vector<std::string>& keys);  // empty: all
    void SendLeaderboardRefresh(const std::string& leagueId, std::int64_t timestamp, const std::string& boardId);
    // --- notices for one player
    void SendNotificationRefresh(const std::string& toUserName);
    void SendClanJoiningRequestRefresh(const std::string& toUserName);
    void SendInvitesRefresh(const std::string& toUserName);
    void SendItemsRefresh(const std::string& toUserName);  // call it after an item was sent to this player
    static std::string Cut(std::string text);              // shortens a text so that it fits into one line
    void AskStatus();                                      // asks which members of the alliance are online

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
    bool IsOtherDevice(const IrcUser& from) const;  // another device of this player
    void OnMessage(const IrcUser& from, const std::string& to, const std::string& text);
    void Receive(const Ptr<QV_ChatChannel>& channel, const IrcUser& from, std::string text, std::int64_t time,
                 bool isHistory);
    void Add(const Ptr<QV_ChatChannel>& channel, const Ptr<QV_ChatMessage>& message);

    void SendToRoom(Type room, const std::string& code, const Fields& fields);
    void SendToAlliance(const std::string& code, const Fields& fields);
    void SendToUser(const std::string& userName, const std::string& code, const Fields& fields);
    // Tells the alliance's members whether the player is online, and his other devices since when he plays on this one.
    // During a fight he still counts as online, because he stays in his rooms.
    void SendStatus();
    void OnNotice(const Ptr<QV_ChatChannel>& channel, const IrcUser& from, const std::string& text);
    void Act(const Fields& fields);

    static std::int64_t ReadUntil(const QV_ChatChannel& room);  // the player has seen all messages up to this time
    static void FindLastRead(const QV_ChatChannel& room, const QV_ChatMessage& told);
    void FollowClock();
    void RequestHistory(const QV_ChatChannel& channel);
    void OnHistory(const std::string& text);
    void ForgetOldPrivate();
    void LoadSaved();  // adds the saved messages to the known ones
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
    std::vector<std::string> wanted_;                   // rooms that the player wants to be in
    std::vector<std::string> banList_;                  // user names
    bool isBanListNew_ = false;                         // the service hasn't saved it yet
    std::vector<Outgoing> outgoing_;                    // messages that the server hasn't confirmed yet
    engine::OrderedMap<std::string, int> offlineSent_;  // how many messages were left for each offline player
    double sentAt_ = -1000, savePrivateAt_ = 0;         // running time
    std::int64_t clockStart_ = 0;                       // the game's clock at running time 0
    std::vector<double> historyDue_;                    // running times at which to ask for the rooms' history
    std::uint64_t sentCount_ = 0;
    int aliasCount_ = 0, historyAnswers_ = 0;
    bool paused_ = false, isElsewhere_ = false;
    // --- what the next call of `Update` reports
    List<QV_ChatChannel> refreshed_, heard_;
    std::vector<Fields> notices_;  // each one once, however often it came
    bool isSecondDevice_ = false, hasAsked_ = false, hasSavedThere_ = false;
    bool owesStatus_ = false;  // others have asked for the player's status; one answer is enough for all
    bool isServerFull_ = false, isThrottled_ = false;
    bool isAskedThere_ = false;  // another device has asked whether the player plays here
    std::int64_t playsSince_ = 0, saidThere_ = 0;
};
