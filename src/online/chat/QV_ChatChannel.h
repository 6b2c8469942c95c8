#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "online/records/QV_Types.h"

struct QV_ChatMessage;

// A room, or all that the player has exchanged with others in private: what was said lately, and who is there.
class QV_ChatChannel {
public:
    MEMBER_ENUM(ChannelType, None = -1, UserToUser, Group, Global, Clan, Alias, Max)
    static constexpr const char* Private = "#Private";
    static constexpr const char* EventRoom = "AllianceEventChat_<clan_id>";  // beside the maps of an alliance's events
    static constexpr int MessagesMinLimit = 5;

    static inline int usualLimit = 50;  // of messages, in rooms that are made from now on

    QV_ChatChannel(std::string channelName, ChannelType type) : name(std::move(channelName)), channelType(type) {
        if (type != ChannelType::UserToUser && usualLimit > MessagesMinLimit) limit_ = std::size_t(usualLimit);
    }

    std::string name;  // with its "#"
    ChannelType channelType;
    std::vector<std::string> usersOnline;
    List<QV_ChatMessage> messages;  // the oldest first

    bool AddMessage(const Ptr<QV_ChatMessage>& added);  // in its place by time; false for one that is there already
    int NewMessagesCount(std::int64_t since = 0, const std::function<bool(const std::string&)>& isHeard = {}) const;
    bool HasUser(const std::string& userName) const;
    bool SetOnline(const std::string& userName, bool online);  // false when that was known

private:
    void Correct(const Ptr<QV_ChatMessage>& told);
    std::size_t limit_ = 50;
};

// One text of a chat. Names are those of players.
struct QV_ChatMessage {
    QV_ChatChannel::ChannelType msgType = QV_ChatChannel::ChannelType::None;
    std::string fromName, displayName;
    std::string toName, toDisplayName;  // of a text to one player
    std::string message;
    std::int64_t timeStampSec = 0;  // since 1970
    std::string id;                 // "name|seconds|the sender's count"
    bool bHistory = false;          // was not heard as it was said
    bool bIsNew = false;            // the player has not seen it
    bool bIsTold = false;           // but has heard that it came

    bool IsValid() const { return !id.empty() && !message.empty(); }
    bool IsMine() const;
    const std::string& Partner() const { return IsMine() ? toName : fromName; }  // of a text between two

    std::string Pack() const;  // for saved data
    static Ptr<QV_ChatMessage> Unpack(const std::string& text);
};
