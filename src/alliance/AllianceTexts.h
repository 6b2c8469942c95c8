#pragma once
#include <string>
#include <utility>

#include "online/records/QV_Types.h"

class QV_ClanActivity;
struct SquadInfo;

// How alliances are spoken of.
namespace AllianceTexts {

std::string Role(ClanRole role, bool plural = false);   // empty for none
std::string Admission(ClanPrivacy privacy);             // who may come in
std::string Activity(const QV_ClanActivity& activity);  // what has happened; empty for what is told elsewhere

// An activity's tag and text for a robot that somebody has found, or raised to that rank.
std::pair<std::string, std::string> OfRobot(const SquadInfo& robot, int rank, const std::string& owner);

}  // namespace AllianceTexts
