#include "progression/mapfight/OpponentHealth.h"

#include <algorithm>

#include "core/MatchTypes.h"
#include "player/PlayerData.h"
#include "progression/EpisodeNode.h"
#include "progression/FightBase.h"
#include "progression/MapPosition.h"
#include "progression/MapProgress.h"
#include "progression/NodeFight.h"
#include "progression/OpponentData.h"
#include "progression/mapfight/MapPlace.h"
#include "robots/CharacterDetails.h"

// Stores full health for the opponents, who may have become stronger since the map was opened.
void OpponentHealth::StoreFull(const MapPlace& place) {
    MapProgress& map = *place.Progress();
    for (std::size_t fight = 0; fight < place.Node()->m_nodeFightList.size(); ++fight) {
        const auto& opponents = place.Node()->m_nodeFightList[fight]->m_opponentList;
        for (std::size_t i = 0; i < opponents.size(); ++i)
            map.SetOpponentHealthAfterFight(map.m_currentDifficultyIndex, map.m_currentNodeIndex, int(fight), int(i),
                                            opponents[i]->m_characterDetails->m_Health);
    }
}

// Giants keep all damage. So do opponents of a robot that the fight lends the player, who can't upgrade it. Opponents
// that are far too strong for the player are fully repaired, all others to at least 70 percent.
float OpponentHealth::PatchedUp(const CharacterDetails& opponent) {
    const Ptr<FightBase>& fight = MapPosition::Current().m_currentFight;
    const bool isRobotLent = fight && fight->m_fightType == eFightType::FIGHT_SURPRISE;
    if (opponent.StatOverrideValid() || isRobotLent) return 0;
    auto best = PlayerData::Instance->GetTopCharacters(1);
    return !best.empty() && best[0]->m_CharRating < 0.5f * opponent.m_CharRating ? 1 : 0.7f;
}

// On the player's own maps, opponents are partly repaired. Otherwise a player could beat any of them by coming back
// often enough.
void OpponentHealth::Restore(const MapPlace& from) {
    MapPosition& place = MapPosition::Current();
    const MapPlace::Robots opponents = place.m_currentFight->GetAllOpponents();
    place.opponentHealth = 0;
    for (std::size_t i = 0; i < opponents.size(); ++i) {
        CharacterDetails& robot = *opponents[i];
        float least = from.IsPlayersOwn() ? PatchedUp(robot) * robot.FullHealth() : 0;
        int left =
            from.Progress()->GetOpponentHealth(from.Progress()->m_currentNodeIndex, place.m_currentFightIndex, int(i));
        robot.SetCurrentHealth(std::max(float(left), least));
        place.opponentHealth += robot.CurrentHealth();
    }
}
