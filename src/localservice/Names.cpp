#include "localservice/Names.h"

#include "engine/base/Text.h"
#include "localservice/ServiceRoutes.h"

namespace localservice {

std::string NewName(Random& chance) {
    static const Json plans = OwnContent("alliances");
    const Json &first = plans["first"], &nick = plans["nick"];
    std::string given = first[std::size_t(chance.Range(0, int(first.Size())))].Text();
    std::string called = nick[std::size_t(chance.Range(0, int(nick.Size())))].Text();
    switch (chance.Range(0, 4)) {
        case 0:
            return given + fmt::format(" {:02}", chance.Range(1, 100));
        case 1:
            return called;
        case 2:
            return called + fmt::format(" {}", chance.Range(2, 10));
        default:
            return given + " " + called.substr(0, 1) + ".";
    }
}

std::string CoreOf(std::string name) {
    auto isSuffix = [](char last) { return last == '.' || (last >= '0' && last <= '9'); };
    for (std::size_t end; !name.empty() && isSuffix(name.back()) && (end = name.rfind(' ')) != name.npos;)
        name.resize(end);
    return ToLower(name);
}

}  // namespace localservice
