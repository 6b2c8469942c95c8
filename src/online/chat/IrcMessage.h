#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// A user of the chat server: "nick!user@host". The player "Ana" has the nick "user-Ana-", which may end with a display
// name, and the user field "username-Ana".
struct IrcUser {
    std::string Nick, User, Hostname;

    static IrcUser Parse(std::string_view host);
    static IrcUser Of(const std::string& userName);
    std::string Hostmask() const { return Nick + "!" + User + "@" + Hostname; }

    std::string UserName() const;     // empty for others than players, such as the server's own services
    std::string DisplayName() const;  // empty if the nick has none
    static constexpr int MostDevices = 100;
    std::string AliasNick(int device) const;  // nick for the player's other devices; `device` counts from 0
    bool IsSameAccount(const IrcUser& other) const { return !User.empty() && User == other.User; }
};

// One line from the server: ":prefix COMMAND parameters :the last parameter".
struct IrcMessage {
    std::string Prefix, Command;
    std::vector<std::string> Parameters;

    static std::optional<IrcMessage> Parse(std::string_view line);  // null if the line can't be read
    const std::string& At(std::size_t place) const;                 // empty if there are fewer parameters
};
