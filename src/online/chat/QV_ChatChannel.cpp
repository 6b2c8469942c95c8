#include "online/chat/QV_ChatChannel.h"

#include <algorithm>
#include <cstdlib>
#include <map>

#include "engine/base/Text.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/QV_Player.h"

// After a change of name, some of the player's older private messages may still have the old name.
bool QV_ChatMessage::IsMine() const {
    using S = QV_SignedIn;
    if (fromName.empty() || S::IsMatched(fromName, S::userName)) return !fromName.empty();
    bool isToAnother = !toName.empty() && !S::IsMatched(toName, S::userName);
    return isToAnother && S::isPlayerValid() && S::IsMatched(fromName, S::Player()->prevUserName);
}

// Separates the fields by "<", which the chat removes from messages.
std::string QV_ChatMessage::Pack() const {
    return fmt::format("{}<{}<{}<{}<{}<{}<{}<{}<{}", Number(msgType), fromName, displayName, toName, toDisplayName,
                       message, timeStampSec, id, bIsNew ? "new" : "");
}
Ptr<QV_ChatMessage> QV_ChatMessage::Unpack(const std::string& text) {
    std::vector<std::string> fields = Split(text, '<');
    if (fields.size() != 9) return nullptr;
    auto read = Make<QV_ChatMessage>();
    read->msgType = QV_ChatChannel::ChannelType(ParseInt(fields[0], -1));
    read->fromName = fields[1], read->displayName = fields[2], read->toName = fields[3],
    read->toDisplayName = fields[4];
    read->message = fields[5], read->timeStampSec = ParseLong(fields[6]), read->id = fields[7];
    read->bHistory = true, read->bIsNew = fields[8] == "new";
    return read->IsValid() && read->timeStampSec > 0 ? read : nullptr;
}

static bool IsAlike(const QV_ChatMessage& a, const QV_ChatMessage& b) {
    auto count = [](const std::string& id) { return id.substr(id.rfind('|') + 1); };
    return a.fromName == b.fromName && a.toName == b.toName && a.message == b.message && count(a.id) == count(b.id);
}
// The message's time in the server's history may differ a little from the time when it was heard live.
static bool IsSame(const QV_ChatMessage& a, const QV_ChatMessage& b) {
    constexpr std::int64_t Seconds = 60;
    return IsAlike(a, b) && std::abs(a.timeStampSec - b.timeStampSec) < Seconds;
}

// Removes the live copy of a message that the room's history has told, because only the history has the exact time.
void QV_ChatChannel::Correct(const Ptr<QV_ChatMessage>& told) {
    auto heard =
        std::ranges::find_if(messages, [&](auto& message) { return !message->bHistory && IsAlike(*message, *told); });
    if (heard == messages.end()) return;
    told->bIsNew = (*heard)->bIsNew;
    messages.erase(heard);
}

bool QV_ChatChannel::AddMessage(const Ptr<QV_ChatMessage>& added) {
    bool knowsWhen = added->bHistory && channelType != ChannelType::UserToUser;
    auto isKnown = [&](const Ptr<QV_ChatMessage>& message) {
        return IsSame(*message, *added) && (message->bHistory || !knowsWhen);
    };
    if (!added->IsValid()) return false;
    if (auto known = std::ranges::find_if(messages, isKnown); known != messages.end()) {
        if (channelType == ChannelType::UserToUser) (*known)->bIsNew &= added->bIsNew;
        return false;
    }
    if (knowsWhen) Correct(added);
    // The player's clock may have been put back. A new message still belongs behind the earlier ones.
    if (!added->bHistory && !messages.empty())
        added->timeStampSec = std::max(added->timeStampSec, messages.back()->timeStampSec);
    auto isLater = [&](const Ptr<QV_ChatMessage>& message) { return message->timeStampSec > added->timeStampSec; };
    messages.insert(std::ranges::find_if(messages, isLater), added);
    if (messages.size() > limit_) messages.erase(LeastNeeded());
    return true;
}

// The oldest message. In private talks, that of the partner with the most messages, so that nobody can push out those
// of others.
List<QV_ChatMessage>::iterator QV_ChatChannel::LeastNeeded() {
    if (channelType != ChannelType::UserToUser) return messages.begin();
    std::map<std::string, int> ofEach;
    for (auto& message : messages) ++ofEach[message->Partner()];
    const auto& most = std::ranges::max_element(ofEach, {}, [](auto& one) { return one.second; })->first;
    return std::ranges::find(messages, most, [](auto& message) { return message->Partner(); });
}

int QV_ChatChannel::NewMessagesCount(std::int64_t since, const std::function<bool(const std::string&)>& isHeard) const {
    auto isNew = [&](auto& message) {
        return message->bIsNew && message->timeStampSec >= since && (!isHeard || isHeard(message->fromName));
    };
    return int(std::ranges::count_if(messages, isNew));
}

static auto FindUser(auto& users, const std::string& userName) {
    return std::ranges::find_if(users, [&](const std::string& user) { return QV_SignedIn::IsMatched(user, userName); });
}
bool QV_ChatChannel::HasUser(const std::string& userName) const {
    return FindUser(usersOnline, userName) != usersOnline.end();
}
bool QV_ChatChannel::SetOnline(const std::string& userName, bool online) {
    auto known = FindUser(usersOnline, userName);
    const bool isServer = userName == "joker" || userName == "history";  // accounts of the service, not players
    if (userName.empty() || isServer || online == (known != usersOnline.end())) return false;
    if (online) usersOnline.push_back(userName);
    else usersOnline.erase(known);
    return true;
}
