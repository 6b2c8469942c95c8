/*
 * Translates between the text of IRC lines and the structures that the chat works with.
 * IrcMessage::Parse splits a line into prefix, command and parameters, and IrcUser::Parse splits
 * the prefix further. A player's name is packed into the nick, so Of and AliasNick write the form
 * that UserName and DisplayName read; a change to one side needs the same change to the other.
 */
#include "online/chat/IrcMessage.h"

#include <algorithm>

#include "engine/base/Text.h"

constexpr std::string_view NickStart = "user-", Alias = "_alias_", UserStart = "username-";

IrcUser IrcUser::Parse(std::string_view host) {
    std::size_t user = host.find('!'), server = host.find('@');
    // Without "!" the sender has no user field, as with a server's name.
    if (user == host.npos) return {std::string(host.substr(0, server)), "", ""};
    // A missing "@" makes the user field reach to the end and leaves the host empty.
    server = std::max(std::min(server, host.size()), user + 1);
    return {std::string(host.substr(0, user)), std::string(host.substr(user + 1, server - user - 1)),
            std::string(host.substr(std::min(server + 1, host.size())))};
}
IrcUser IrcUser::Of(const std::string& userName) {
    return {fmt::format("{}{}-", NickStart, userName), fmt::format("{}{}", UserStart, userName), ""};
}

std::string IrcUser::UserName() const {
    // Only the nick counts: anybody can write any name into the user field.
    if (!Nick.starts_with(NickStart)) return "";
    std::string name = Nick.substr(NickStart.size());
    // The name ends at the first hyphen, and the alias mark with its number is cut off:
    // "user-Ana_alias_3-" gives "Ana". A name that begins with the mark stays whole, since nothing
    // would be left of it.
    name = name.substr(0, name.find('-'));
    std::size_t alias = name.rfind(Alias);
    return alias == name.npos || alias == 0 ? name : name.substr(0, alias);
}
std::string IrcUser::DisplayName() const {
    // The search starts behind "user-" to skip the hyphen in that prefix.
    std::size_t end = Nick.starts_with(NickStart) ? Nick.find('-', NickStart.size()) : Nick.npos;
    // A nick can't have blanks, so non-breaking blanks stand for them.
    return end == Nick.npos ? "" : engine::Replace(Nick.substr(end + 1), "\u00a0", " ");
}
std::string IrcUser::AliasNick(int device) const {
    // Starting from the bare name keeps marks from piling up: device 1 turns "user-Ana_alias_0-"
    // into "user-Ana_alias_1-".
    std::string name = UserName();
    return name.empty() ? "" : fmt::format("{}{}{}{}-", NickStart, name, Alias, device);
}

static bool IsCommand(std::string_view word) {
    auto isLetter = [](char c) { return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z'); };
    auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
    return !word.empty() &&
           (std::ranges::all_of(word, isLetter) || (word.size() == 3 && std::ranges::all_of(word, isDigit)));
}

// Rejects control characters, which other chat programs use for colours and for commands of their own.
std::optional<IrcMessage> IrcMessage::Parse(std::string_view line) {
    auto isControl = [](char c) { return (c >= 0 && c < 32) || c == 127; };
    if (std::ranges::any_of(line, isControl) || !Utf8::IsValid(line)) return std::nullopt;
    // Cuts the next word and the blank after it from the line. At the end of the line it takes
    // what is left.
    auto next = [&line] {
        std::size_t end = std::min(line.find(' '), line.size());
        std::string word(line.substr(0, end));
        line.remove_prefix(std::min(end + 1, line.size()));
        return word;
    };
    IrcMessage message;
    if (line.starts_with(':')) message.Prefix = next().substr(1);
    message.Command = ToUpper(next());
    if (!IsCommand(message.Command)) return std::nullopt;
    // A parameter that begins with ":" takes the rest of the line, blanks included. ":srv 353 me =
    // #room :Ana Bob" gives the parameters "me", "=", "#room" and "Ana Bob".
    while (!line.empty()) {
        if (line.starts_with(':')) {
            message.Parameters.emplace_back(line.substr(1));
            break;
        }
        message.Parameters.push_back(next());
    }
    return message;
}

const std::string& IrcMessage::At(std::size_t place) const {
    // Static, so that the returned reference stays valid after the call.
    static const std::string none;
    return place < Parameters.size() ? Parameters[place] : none;
}
