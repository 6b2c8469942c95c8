#pragma once
#include <string>

#include "engine/base/Json.h"
#include "engine/resources/Settings.h"
#include "online/service/QV_AsyncMultiplayer.h"

// What the player has done for his alliance and its other members haven't heard yet, by the alliance's and the event's
// id: it outlives the program, and is told when there is a connection again. For sources.
namespace UnsentResults {

inline std::string Key(const std::string& clanId, const std::string& leagueId) {
    return "Untold " + QV_AsyncMultiplayer::userName + " " + clanId + " " + leagueId;
}
template <class Results>
void Keep(const std::string& key, const Results& results) {
    Settings::SetText(key, engine::PrintJson(results));
}
template <class Results>
Results Read(const std::string& key) {
    return engine::FromJson<Results>(Settings::GetText(key)).Or({});
}

}  // namespace UnsentResults
