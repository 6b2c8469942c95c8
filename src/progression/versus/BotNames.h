#pragma once
#include <string>
#include <string_view>
#include <vector>

// Names for opponents that nobody plays: each comes once before any comes again.
class BotNames {
public:
    // `pattern` makes the name of a number; `countVariable` tells remotely how many there are.
    BotNames(std::string_view countVariable, int defaultCount, std::string_view pattern)
        : countVariable_(countVariable), pattern_(pattern), defaultCount_(defaultCount) {}
    std::string Next();
    static std::string Opponent();  // "Bot_07"

private:
    std::string countVariable_, pattern_;
    int defaultCount_;
    std::vector<std::string> names_;  // in their present order
    std::size_t next_ = 0;
};
