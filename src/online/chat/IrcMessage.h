#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Somebody on the chat server: "nick!user@host". The game's players are known there by their user names: "Ana" has the
// nick "user-Ana-", which may end with a name to show, and the user field "username-Ana".
struct IrcUser {
    std::string Nick, User, Hostname;

    static IrcUser Parse(std::string_view host);
    static IrcUser Of(const std::string& userName);
    std::string Hostmask() const { return Nick + "!" + User + "@" + Hostname; }

    std::string UserName() const;             // the player's; empty for others, such as the server's own services
    std::string DisplayName() const;          // empty when the nick tells none
    std::string AliasNick(int number) const;  // for a second device of the same player
    // The same player, be it on another device.
    bool IsSameAccount(const IrcUser& other) const { return !User.empty() && User == other.User; }
};

// One line of the server: ":prefix COMMAND parameters :the last one".
struct IrcMessage {
    std::string Prefix, Command;
    std::vector<std::string> Parameters;

    static std::optional<IrcMessage> Parse(std::string_view line);  // none for what is no such line
    const std::string& At(std::size_t place) const;                 // empty when there are fewer
};
