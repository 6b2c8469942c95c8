#include "localservice/ClanDuels.h"

#include <cmath>

#include "localservice/ClanPoints.h"
#include "localservice/Clans.h"

namespace localservice {

// A new rival is the alliance whose bots win about as many points. This alliance's last rival doesn't count, and
// neither do alliances that have had a rival in this duel.
std::vector<std::string> DuelOf(State& state, const Turn& turn, const std::string& clan, bool wasMissed) {
    if (clan.empty()) return {};
    const std::string folder = "duel/" + turn.Id() + "/", known = state.store.Get(folder + clan).Text();
    if (state.store.Find("clan/" + known)) return {clan, known};
    if (turn.end <= state.now() && !known.empty()) return {clan};
    if (turn.end <= state.now() && !wasMissed) return {};
    std::string best, last = state.store.Get("lastduel/" + clan).Text();
    double least = 0;
    const double own = PointsOfBots(state, turn, clan);
    for (const std::string& id : Clan::All(state)) {
        if (id == clan || id == last || state.store.Find(folder + id)) continue;
        double distance = std::abs(PointsOfBots(state, turn, id) - own);
        if (best.empty() || distance < least) best = id, least = distance;
    }
    if (best.empty()) return {};
    for (auto [one, other] : {std::pair(clan, best), std::pair(best, clan)}) {
        state.store.Put(folder + one, other);
        state.store.Put("lastduel/" + one, other);
        BeginEvents(state, one);
    }
    if (!known.empty()) RestartDuelBonus(state, turn, {clan, best});
    return {clan, best};
}

}  // namespace localservice
