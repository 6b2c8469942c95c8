#pragma once
#include <string>

#include "engine/base/Event.h"

namespace engine {
class Json;
}
class QV_Clan;

// The service that knows which alliances are at war with each other. It tells what was asked for, or nothing and the
// code of its refusal, which is 0 when no answer came.
struct AllianceWarAPI {
    using Answer = Callback<const engine::Json& /*told*/, int /*refusal*/>;
    static constexpr int NoOpponent = 1012;  // this alliance has no rival in that war

    static void UpdateParticipation(const QV_Clan& clan, const std::string& leagueId, bool bParticipate, Answer answer);
    // The rival, as far as he is known.
    static void GetMatchMakeInfo(const QV_Clan& clan, const std::string& leagueId, Answer answer);
};
