#pragma once
#include <string>

#include "engine/base/Json.h"
#include "engine/resources/Settings.h"
#include "online/service/QV_AsyncMultiplayer.h"

// What the player has done for the alliance and the service hasn't received yet. It stays on this device, and is sent
// when there is a connection, even after a restart.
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
