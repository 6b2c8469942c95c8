#pragma once
#include <cstdint>
#include <string>

#include "online/records/QV_Types.h"
#include "progression/alliance/AllianceMessage.h"

class QV_ClanActivity;
struct ClanDetails;
struct PastWar;
struct SquadInfo;

// How alliances are spoken of.
namespace AllianceTexts {

std::string Role(ClanRole role, bool plural = false);  // of a member when none is known
std::string RoleSprite(ClanRole role);
std::string Country(const std::string& code);
std::string Members(const ClanDetails& clan);           // how many, and how many find room: "07/30"
std::string Admission(ClanPrivacy privacy);             // who may come in
std::string NoSeasonPoints();                           // for an alliance without any
std::string Activity(const QV_ClanActivity& activity);  // what has happened; empty when there is nothing to tell
std::string Result(const PastWar& past);                // of a war or a duel
const char* Color(const QV_ClanActivity& activity);     // of the theme: each kind of news has its own

// What it tells of has happened; a wish becomes news once more when the last gift has come.
std::int64_t When(const QV_ClanActivity& activity);

// What stands for further news of this kind, with {0} for their number: many fights or finds come in a row. Empty for
// all others.
std::string MoreLikeIt(const QV_ClanActivity& activity);

// It called to something that is over: a fight, a boost, an event or a war.
bool HasEnded(const QV_ClanActivity& activity);

// Those that are worth reading later, the oldest first. Of what comes again and again only the last one is, but for
// what people do.
List<QV_ClanActivity> News(const List<QV_ClanActivity>& activities);

// That somebody has found a robot, or raised it to that rank.
AllianceMessage OfRobot(const SquadInfo& robot, int rank, const std::string& owner);

}  // namespace AllianceTexts
