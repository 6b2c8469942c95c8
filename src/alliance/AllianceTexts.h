#pragma once
#include <cstdint>
#include <string>

#include "alliance/AllianceMessage.h"
#include "online/records/QV_Types.h"

class QV_ClanActivity;
struct ClanDetails;
struct PastWar;
struct SquadInfo;

// Texts about alliances.
namespace AllianceTexts {

std::string Role(ClanRole role, bool plural = false);  // an unknown role counts as a member
std::string RoleSprite(ClanRole role);
std::string Country(const std::string& code);
std::string Members(const ClanDetails& clan);           // number of members, and the limit: "07/30"
std::string Admission(ClanPrivacy privacy);             // who may join
std::string NoSeasonPoints();                           // for an alliance without season points
std::string Activity(const QV_ClanActivity& activity);  // what has happened; empty if there is nothing to tell
std::string Result(const PastWar& past);                // text about the result of a war or a duel
std::string PointsOfWarFight();  // points that the last fight has won for the alliance; empty outside a war
const char* Color(const QV_ClanActivity& activity);  // name of the theme's colour for this kind of news

// When the news happened. A request for help that has ended counts from the last gift.
std::int64_t When(const QV_ClanActivity& activity);

// A text that sums up further news of the same kind, with {0} for their number. Only fights and finds have one, because
// they often come in a row. For others it is empty.
std::string MoreLikeIt(const QV_ClanActivity& activity);

// Whether the news is about something that is over: a fight, a boost, an event or a war.
bool HasEnded(const QV_ClanActivity& activity);

// The news that are worth reading later, the oldest first. Of news that come again and again only the last one stays,
// except for what people have done.
List<QV_ClanActivity> News(const List<QV_ClanActivity>& activities);

// News that somebody has found a robot, or upgraded it to that rank.
AllianceMessage OfRobot(const SquadInfo& robot, int rank, const std::string& owner);

}  // namespace AllianceTexts
