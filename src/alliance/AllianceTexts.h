#pragma once
#include <cstdint>
#include <string>

#include "alliance/AllianceMessage.h"
#include "online/records/QV_Types.h"

class QV_ClanActivity;
struct ClanDetails;
struct PastWar;
struct SquadInfo;

namespace AllianceTexts {

std::string Role(ClanRole role, bool plural = false);  // an unknown role counts as a member
std::string RoleSprite(ClanRole role);
std::string Country(const std::string& code);
std::string Members(const ClanDetails& clan);  // number of members, and the limit: "07/30"
std::string Admission(ClanPrivacy privacy);
std::string NoSeasonPoints();
std::string Activity(const QV_ClanActivity& activity);  // empty if there is nothing to tell
std::string Result(const PastWar& past);
std::string PointsOfWarFight();  // points that the latest fight in a war has won for the alliance; or empty
const char* Color(const QV_ClanActivity& activity);

// When the news happened. A request for help that has ended has the time of its last gift.
std::int64_t When(const QV_ClanActivity& activity);

// A text that sums up further news of the same kind, with {0} for their number. Empty for most kinds.
std::string MoreLikeIt(const QV_ClanActivity& activity);

bool HasEnded(const QV_ClanActivity& activity);

List<QV_ClanActivity> News(const List<QV_ClanActivity>& activities);

AllianceMessage OfRobot(const SquadInfo& robot, int rank, const std::string& owner);

}  // namespace AllianceTexts
