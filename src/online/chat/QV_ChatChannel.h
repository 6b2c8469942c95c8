#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "online/records/QV_Types.h"

struct QV_ChatMessage;

// A chat room with its latest messages and the users online there, or the player's private messages.
class QV_ChatChannel {
public:
    MEMBER_ENUM(ChannelType, None = -1, UserToUser, Group, Global, Clan, Alias, Max)
    static constexpr const char* Private = "#Private";
    static constexpr const char* EventRoom = "AllianceEventChat_<clan_id>";
    static constexpr int MessagesMinLimit = 5;

    // Largest number of messages in rooms that are created from now on. A value up to MessagesMinLimit is ignored.
    static inline int usualLimit = 50;

    QV_ChatChannel(std::string channelName, ChannelType type) : name(std::move(channelName)), channelType(type) {
        if (type != ChannelType::UserToUser && usualLimit > MessagesMinLimit) limit_ = std::size_t(usualLimit);
    }

    std::string name;  // of the chat room; begins with "#", such as "#Private"
    ChannelType channelType;
    std::vector<std::string> usersOnline;
    List<QV_ChatMessage> messages;  // the oldest first

    // Inserts the message by its time. Returns false if the message is invalid or already there.
    bool AddMessage(const Ptr<QV_ChatMessage>& added);
    int NewMessagesCount(std::int64_t since = 0, const std::function<bool(const std::string&)>& isHeard = {}) const;
    bool HasUser(const std::string& userName) const;
    bool SetOnline(const std::string& userName, bool online);  // false if nothing changed

private:
    void Correct(const Ptr<QV_ChatMessage>& told);
    List<QV_ChatMessage>::iterator LeastNeeded();
    std::size_t limit_ = 50;
};

struct QV_ChatMessage {
    QV_ChatChannel::ChannelType msgType = QV_ChatChannel::ChannelType::None;
    std::string fromName, displayName;
    std::string toName, toDisplayName;
    std::string message;
    std::int64_t timeStampSec = 0;  // seconds since 1970
    std::string id;                 // "name|seconds|the sender's message count"
    bool bHistory = false;          // comes from the server's history or the saved data, not live
    bool bIsNew = false;
    bool bIsTold = false;  // the message was passed on to the notifications

    // Begins the key under which a message waits in the saved data of a player who is away.
    static constexpr const char* OfflineKey = "#OLH#|#Private|0|";

    bool IsValid() const { return !id.empty() && !message.empty(); }
    bool IsMine() const;
    const std::string& Partner() const { return IsMine() ? toName : fromName; }

    std::string Pack() const;
    static Ptr<QV_ChatMessage> Unpack(const std::string& text);
};
