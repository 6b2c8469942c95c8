#include "screens/squadselect/IdealRating.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "engine/widgets/Theme.h"
#include "player/PlayerData.h"
#include "player/TeamSystem.h"
#include "progression/EpisodeData.h"
#include "progression/MatchUp.h"
#include "robots/CharacterDetails.h"

// The rating of the player's team, without the robots that may not fight. If the player has built no team, or none of
// its robots may fight, the strongest robots are rated instead.
int RatingToSend(eGameMode mode, const Team::Robots& able) {
    Team& team = *PlayerData::Instance->m_teamSystem->GetTeam(mode);
    auto mates = team.GetCharacters(), robots = mates;
    std::erase_if(robots, [&](auto& robot) { return !std::ranges::count(able, robot); });
    if (team.m_id != Team::PlayersChoice || robots.empty()) {
        robots = able;
        robots.resize(std::min(robots.size(), std::size_t(team.GetUnlockedSlotCount())));
        mates = robots;
    }
    return int(CharacterDetails::GetTeamRating(robots, mates, mode));
}

bool ShowIdealRating(UILabel& label, const EpisodeData& map, int difficulty, float grown, eGameMode mode,
                     const EntryEligibilty* rules) {
    const int rating = map.GetIdealRating(difficulty, grown);
    const auto able =
        MatchUp::WhoMayFight(PlayerData::Instance->AllCharacters(), map.GetDifficulty(difficulty), rules, mode, grown);
    label.SetText(rating > 0 ? FormatText("{0:n0}", rating) : "-");
    const bool isEnough = RatingToSend(mode, able) >= rating;
    label.SetColor(Theme::GetColor(isEnough ? "white" : "red"));
    return isEnough;
}
