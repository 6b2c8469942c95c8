#pragma once
#include <string>
#include <string_view>
#include <vector>

// Names for bots. Each name comes once before any is repeated.
class BotNames {
public:
    // `pattern` makes a name from a number. `countVariable` is the remote setting for how many names there are.
    BotNames(std::string_view countVariable, int defaultCount, std::string_view pattern)
        : countVariable_(countVariable), pattern_(pattern), defaultCount_(defaultCount) {}
    std::string Next();
    static std::string Opponent();  // such as "Bot_07"

private:
    std::string countVariable_, pattern_;
    int defaultCount_;
    std::vector<std::string> names_;
    std::size_t next_ = 0;
};
