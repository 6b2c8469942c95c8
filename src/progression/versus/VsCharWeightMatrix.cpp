#include "progression/versus/VsCharWeightMatrix.h"

#include "config/GameVariables.h"
#include "config/TextTable.h"
#include "config/iCDNZuvioJSON.h"
#include "core/CharacterTypes.h"
#include "progression/events/ConditionalConfigs.h"
#include "progression/events/EventData.h"
#include "robots/CharacterDetails.h"

void VsCharWeightMatrix::Initialize() {
    const std::string path = "29_VS_Revamp/VS_CHAR_WEIGHTS.txt";
    if (auto sent = TextTable::Sent(path).Numbers(); !sent.empty()) weights_ = std::move(sent);
    else iCDNZuvioJSON::ReadInto(path, weights_);
}

float VsCharWeightMatrix::GetMyCharVsTeamWeight(const CharacterDetails& character) const {
    auto* weights = weights_.Find(NameOf(character.m_characterRarity));
    std::size_t rank = std::size_t(character.m_currentRank);
    return weights && rank < weights->size() ? (*weights)[rank] : 0;
}

float VsCharWeightMatrix::GetMyVSTeamWeight(const Squad& team) const {
    float sum = 0;
    for (auto& character : team) sum += GetMyCharVsTeamWeight(*character);
    return team.empty() ? 0 : sum / float(team.size());
}

float VsCharWeightMatrix::TargetFor(int winStreak, const std::vector<int>& thresholds,
                                    const std::vector<float>& ratings) {
    for (std::size_t i = thresholds.size(); i-- > 0;)
        if (winStreak >= thresholds[i]) return i < ratings.size() ? ratings[i] : ratings.empty() ? 0 : ratings.back();
    return 0;
}

static const PVP_TAG_CONFIG& ConfigOf(const EventData& tagEvent) {
    const GameVariables& values = GameVariables::Instance();
    return tagEvent.IsSponsored()           ? values.m_PVP_Tag_Config_Brisko
           : tagEvent.m_TagPlayerCount == 3 ? values.m_PvP_Tag_Config_3v3
                                            : values.m_PvP_Tag_Config;
}

const std::vector<int>& VsCharWeightMatrix::StreakSteps(const EventData& tagEvent) {
    const auto& own = tagEvent.m_VsThresholdData;
    return own && !own->WinStreakThresholds_S.empty() ? own->WinStreakThresholds_S
                                                      : ConfigOf(tagEvent).WinStreakThresholds_S;
}

float VsCharWeightMatrix::GetTargetVersusTeamWeight(const EventData& tagEvent, int winStreak) {
    const auto& own = tagEvent.m_VsThresholdData;
    return TargetFor(winStreak, StreakSteps(tagEvent),
                     own && !own->VsRatingThresholds_L.empty() ? own->VsRatingThresholds_L
                                                               : ConfigOf(tagEvent).VsRatingThresholds_L);
}
