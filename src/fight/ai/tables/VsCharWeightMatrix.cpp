#include "fight/ai/tables/VsCharWeightMatrix.h"

#include "characters/CharacterDetails.h"
#include "config/GameVariables.h"
#include "engine/base/Text.h"
#include "fight/ai/tables/MatrixContainer.h"
#include "progression/events/ConditionalConfigs.h"
#include "progression/events/EventData.h"

void VsCharWeightMatrix::Initialize() {
    auto table = MatrixContainer::Open("29_VS_Revamp/VS_CHAR_WEIGHTS");
    if (!table) return;
    table->LoadVSWeightMatrix();
    CreateSortedHashMap(*table);
}

void VsCharWeightMatrix::CreateSortedHashMap(const MatrixContainer& table) {
    m_hashMap.clear();
    for (std::size_t row = 0; row < table.rows.size(); ++row) {
        std::vector<VsCharWeight> weights;
        for (std::size_t column = 0; column < table.columns.size(); ++column) {
            auto cell = table.GetObject(row, column);
            auto* text = std::get_if<std::string>(&cell);
            weights.push_back({text ? ParseFloat(*text, -1) : -1, ParseInt(table.columns[column])});
        }
        m_hashMap.emplace(ParseEnum(Trim(table.rows[row]), eRarity::MAX), std::move(weights));
    }
}

float VsCharWeightMatrix::GetMyCharVsTeamWeight(const CharacterDetails& character) const {
    auto weights = m_hashMap.find(character.m_characterRarity);
    std::size_t rank = std::size_t(character.m_currentRank);
    return weights == m_hashMap.end() || rank >= weights->second.size() ? 0 : weights->second[rank].m_weight;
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

float VsCharWeightMatrix::GetTargetVersusTeamWeight(const EventData& tagEvent, int winStreak) {
    const GameVariables& values = GameVariables::Instance();
    const PVP_TAG_CONFIG& config = tagEvent.IsSponsored()           ? values.m_PVP_Tag_Config_Brisko
                                   : tagEvent.m_TagPlayerCount == 3 ? values.m_PvP_Tag_Config_3v3
                                                                    : values.m_PvP_Tag_Config;
    auto* thresholds = &config.WinStreakThresholds_S;
    auto* ratings = &config.VsRatingThresholds_L;
    if (auto& own = tagEvent.m_VsThresholdData) {
        if (!own->WinStreakThresholds_S.empty()) thresholds = &own->WinStreakThresholds_S;
        if (!own->VsRatingThresholds_L.empty()) ratings = &own->VsRatingThresholds_L;
    }
    return TargetFor(winStreak, *thresholds, *ratings);
}

bool VsCharWeightMatrix::ShouldDeathSquadTrigger(const EventData& tagEvent, int winStreak, const Squad& team) const {
    return ShouldDeathSquadTrigger(GetTargetVersusTeamWeight(tagEvent, winStreak), GetMyVSTeamWeight(team));
}
