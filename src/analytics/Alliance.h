#pragma once
#include <cstdint>
#include <string>

#include "analytics/QVA.h"

class EventData;
class QV_Clan;
enum class ClanRole : int;

namespace QVA {

// The first twelve values of a report: the alliance, the player's level and energy, and the alliance's rank and points
// in the season. If the player has no alliance, `other` is described.
Places AlliancePlaces(int xpEarned = 0, const QV_Clan* other = nullptr);
QV_Clan* OwnAlliance();  // null if the player has no alliance
EventData* AllianceSeasonNow();
std::int64_t RankIn(const EventData& season);
std::string GetClanRoleString(ClanRole role);
std::string GetSelfClanRole();
std::string OwnerOf(const QV_Clan* alliance);

}  // namespace QVA
