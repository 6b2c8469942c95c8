#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/base/Random.h"

namespace localservice {

// A name for a bot. If nearly all names are taken, the bot gets a longer number, or in the end a name that somebody
// has.
std::string NewName(Random& chance, const std::function<bool(const std::string&)>& isTaken);
// The part of a name by which players tell names apart: "spanner" of "Spanner 9", "ada" of "Ada S.".
std::string CoreOf(std::string name);
// True if the game lets players type this name, or creates it for guests.
bool CanBeUserName(std::string_view name);

// A name as other players see it. It may look like another one although it has other letters.
class SeenName {
public:
    explicit SeenName(std::string_view name);
    // False if the name has no visible characters, mixes alphabets, or has line breaks or odd forms of letters.
    bool IsReadable() const { return !letters_.empty(); }
    bool LooksLike(const SeenName& other) const;

private:
    // The name in Latin letters: in lower case; and as written, but with one letter for all that look the same.
    std::string letters_, drawn_;
    std::string capitals_;  // the name in capitals, with Latin letters for all that look like them
};

}  // namespace localservice
