#pragma once
#include <string>

#include "config/services/QV_API_REQUEST.h"

class QV_Clan;

// The service that knows which alliances are at war with each other. Answers come to QV_API_REQUEST's events, with the
// war's id as their tag.
struct AllianceWarAPI {
    static void UpdateParticipation(const QV_Clan& clan, const std::string& leagueId, bool bParticipate);
    static void GetMatchMakeInfo(const QV_Clan& clan, const std::string& leagueId);  // the rival, as far as he is known

    static constexpr int NoOpponent = 1012;  // the code of a refusal: this alliance has no rival in that war
};
