// Checks that the code uses every switch, because developers who change one expect an effect.
#include <regex>

#include "Test.h"
#include "engine/base/Files.h"

TEST(Switches, EveryGameSwitchIsUsedInTheCode) {
    std::string sources = Files::ContentFolder() + "/../src/", all;
    for (const std::string& file : Files::List(sources, true))
        if (file != "config/GameSwitches.h") all += *Files::Read(sources + file);
    auto isWord = [](char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; };
    auto isAsked = [&](const std::string& name) {
        std::size_t at = all.find(name);
        while (at != all.npos && (isWord(all[at - 1]) || isWord(all[at + name.size()]))) at = all.find(name, at + 1);
        return at != all.npos;
    };
    const std::regex member("\\n    \\S+ (\\w+) = ");
    std::string switches = *Files::Read(sources + "config/GameSwitches.h");
    int count = 0;
    for (std::sregex_iterator at(switches.begin(), switches.end(), member), end; at != end; ++at, ++count)
        EXPECT_TRUE(isAsked((*at)[1])) << (*at)[1] << " isn't used";
    EXPECT_GT(count, 20);
}
