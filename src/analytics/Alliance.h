#pragma once
#include <cstdint>
#include <string>

#include "analytics/QVA.h"

class EventData;
class QV_Clan;
enum class ClanRole : int;

// What the reports of alliances have in common.
namespace QVA {

// In the first twelve places of a record: the alliance, the player's own strength, and how the season stands. Of the
// player's own alliance; without one, of that which is given.
Places AlliancePlaces(int xpEarned = 0, const QV_Clan* other = nullptr);
QV_Clan* OwnAlliance();  // null without one
EventData* AllianceSeasonNow();
std::int64_t RankIn(const EventData& season);  // the alliance's; 0 without one
std::string GetClanRoleString(ClanRole role);
std::string GetSelfClanRole();
std::string OwnerOf(const QV_Clan* alliance);

}  // namespace QVA
