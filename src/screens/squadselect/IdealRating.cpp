#include "screens/squadselect/IdealRating.h"

#include <algorithm>

#include "characters/CharacterDetails.h"
#include "characters/TeamSystem.h"
#include "engine/base/Text.h"
#include "engine/widgets/Theme.h"
#include "progression/EntryEligibilty.h"
#include "save/PlayerData.h"

// As the page of the team will say: that of his own choice, or his best robots. Who may not enter has no say.
int RatingToSend(eGameMode mode, const EntryEligibilty* rules) {
    const PlayerData& player = *PlayerData::Instance;
    Team& team = *player.m_teamSystem->GetTeam(mode);
    auto robots = team.GetCharacterListForTeam();
    auto staysOut = [rules](auto& robot) { return rules && !rules->GetEligible(robot); };
    if (team.m_id != Team::PlayersChoice || robots.empty() || std::ranges::any_of(robots, staysOut)) {
        robots = player.AllCharacters();
        std::erase_if(robots, staysOut);
        robots.resize(std::min(robots.size(), std::size_t(team.GetUnlockedSlotCount())));
    }
    CharacterDetails::ComputeTotalStatsFromSynergies(robots, mode);  // they may have been in another team last
    return int(CharacterDetails::GetTeamRating(robots));
}

void ShowIdealRating(UILabel& label, int rating, eGameMode mode, const EntryEligibilty* rules) {
    label.SetText(rating > 0 ? FormatText("{0:n0}", rating) : "-");
    label.SetColor(Theme::GetColor(RatingToSend(mode, rules) < rating ? "red" : "white"));
}
