#pragma once
#include <string>

#include "online/records/QV_Types.h"

class QV_ClanActivity;

// How alliances are spoken of.
namespace AllianceTexts {

std::string Role(ClanRole role, bool plural = false);   // empty for none
std::string Activity(const QV_ClanActivity& activity);  // what has happened; empty for what is told elsewhere

}  // namespace AllianceTexts
