#include "screens/squadselect/IdealRating.h"

#include "characters/CharacterDetails.h"
#include "characters/TeamSystem.h"
#include "engine/base/Text.h"
#include "engine/widgets/Theme.h"
#include "save/PlayerData.h"

// As the page of the team will say: that of his own choice, or his best robots.
static int RatingToSend(eGameMode mode) {
    const PlayerData& player = *PlayerData::Instance;
    Team& team = *player.m_teamSystem->GetTeam(mode);
    auto robots = team.GetCharacterListForTeam();
    if (team.m_id != Team::PlayersChoice || robots.empty())
        robots = player.GetTopCharacters(team.GetUnlockedSlotCount());
    CharacterDetails::ComputeTotalStatsFromSynergies(robots, mode);  // they may have been in another team last
    return int(CharacterDetails::GetTeamRating(robots));
}

void ShowIdealRating(UILabel& label, int rating, eGameMode mode) {
    label.SetText(rating > 0 ? FormatText("{0:n0}", rating) : "-");
    label.SetColor(Theme::GetColor(RatingToSend(mode) < rating ? "red" : "white"));
}
