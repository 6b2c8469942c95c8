#include <algorithm>
#include <array>

#include "core/Arenas.h"
#include "core/MatchTypes.h"
#include "engine/base/Random.h"
#include "fight/match/MatchKinds.h"
#include "progression/EpisodeData.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "robots/CharMasterCollection.h"

// A player who replays an episode of a tour meets other opponents, in another arena and partly by other rules. All of
// this is calculated from how often the episode has been finished, so the choice needn't be saved.

namespace {

using Names = std::vector<eCharacterNames>;

Random ChanceOf(const EpisodeData& episode, int difficulty, int replays) {
    auto seed = std::uint32_t(100 * replays + difficulty);
    for (char letter : episode.m_episodeName) seed = seed * 31 + std::uint8_t(letter);
    return Random(seed);
}

// Each replay has another arena, until all arenas have been used.
eArenaType NextArena(eArenaType written, int replays) {
    constexpr int Count = Number(eArenaType::MAX), Step = Count % 5 ? 5 : 7;  // a step that reaches all arenas
    return eArenaType((std::max(0, Number(written)) + Step * replays) % Count);
}

// Replaces an opponent by a robot that isn't on the map yet, with the same rarity and gender, and a similar rating. If
// there is none, the opponent stays. So do opponents with fixed health or damage.
void ReplaceOpponent(OpponentData& opponent, const OpponentData& written, Names& taken, Random& chance) {
    if (written.m_overrideType > eOpponentOverride::NONE || !IsDefined(written.m_eName)) return;
    auto before = written.MakeDetails();
    Names candidates;
    for (const auto& robot : CharMasterCollection::Instance().m_CharCollection)
        if (!robot->m_disableCharacter && robot->m_eNames != eCharacterNames::Platzhalter &&
            robot->m_characterRarity == written.m_eRarityType && robot->m_IsMale == before->m_IsMale &&
            std::ranges::count(taken, robot->m_eNames) == 0)
            candidates.push_back(robot->m_eNames);
    if (candidates.empty()) return;
    opponent.m_eName = taken.emplace_back(chance.Pick(candidates));
    opponent.m_eRarityType = written.m_eRarityType;
    opponent.MatchRating(before->m_CharRating);
    opponent.m_aiBehaviour = eAiBalanceInfo(opponent.m_characterDetails->m_aiType);
}

void ArrangeFight(NodeFight& fight, const NodeFight& written, Names& taken, Random& chance) {
    static constexpr std::array Rules{eMatchType::STANDARD,        eMatchType::NoDQ,        eMatchType::BestOf3Rounds,
                                      eMatchType::RoundBaseFights, eMatchType::ELIMINATION, eMatchType::SUBMISSION};
    fight.m_narrationNodeList.clear();  // the dialogue would speak of the opponents that the episode had the first time
    if (fight.m_fightType == eFightType::FIGHT_1v1) fight.m_matchType = chance.Pick(Rules);
    for (std::size_t i = 0; i < std::min(fight.m_opponentList.size(), written.m_opponentList.size()); ++i)
        ReplaceOpponent(*fight.m_opponentList[i], *written.m_opponentList[i], taken, chance);
}

// Saves the fight's opponents. If they are the saved ones already, they keep the damage that they have.
void Record(FightSaveData& saved, const NodeFight& fight) {
    auto isSame = [](const OpponentSaveData& one, const Ptr<OpponentData>& other) {
        return one.m_charIndex == other->m_eName;
    };
    if (!std::ranges::equal(saved.m_opponentDataList, fight.m_opponentList, isSame))
        saved.CalculateOpponentStats(fight);
}

void ArrangeMap(EpisodeDifficulty& map, const EpisodeDifficulty& written, bool isBranching,
                DifficultyProgressionData& record, Random chance) {
    Names taken;
    for (const auto& node : written.Nodes)
        for (const auto& opponent : node->GetAllOpponentsList()) taken.push_back(opponent->m_eName);
    for (int i = 0; i < int(std::min(map.Nodes.size(), written.Nodes.size())); ++i) {
        EpisodeNode& node = *map.GetNode(i);
        NodeProgressionData* saved = record.GetNode(i);
        if (!saved || !node.HasFight() || map.IsLastNode(i, isBranching)) continue;
        const auto& before = written.GetNode(i)->m_nodeFightList;
        std::size_t count = std::min({node.m_nodeFightList.size(), before.size(), saved->m_fightDataList.size()});
        for (std::size_t fight = 0; fight < count; ++fight) {
            ArrangeFight(*node.m_nodeFightList[fight], *before[fight], taken, chance);
            Record(saved->m_fightDataList[fight], *node.m_nodeFightList[fight]);
        }
    }
}

}  // namespace

void StoryModeProgressionData::ArrangeReplay(int season, int index) {
    EpisodeProgressionData& record = *GetEpisodeData(season, index);
    int replays = 0;
    for (const auto& difficulty : record.m_difficultyProgressionData) replays += difficulty.m_replayIterationIndex;
    EpisodeData& episode = *StoryModeManager::Instance().GetStory(story_)->GetSeason(season)->GetEpisode(index);
    EpisodeData written;
    if (replays == 0 || !written.LoadFromFile(episode.m_episodeName)) return;
    episode.m_arenaType = NextArena(written.m_arenaType, replays);
    for (int i = 0; i < int(record.m_difficultyProgressionData.size()); ++i) {
        DifficultyProgressionData& done = *record.GetDifficulty(i);
        if (!done.WasFinished() || !episode.IsDifficultyValid(i) || !written.IsDifficultyValid(i)) continue;
        EpisodeDifficulty& map = episode.GetDifficulty(i);
        map.ResetTitleFight(episode.GetBranching());
        ArrangeMap(map, written.GetDifficulty(i), episode.GetBranching(), done,
                   ChanceOf(episode, i, done.m_replayIterationIndex));
    }
}

void StoryModeProgressionData::ArrangeReplays() {
    auto tour = StoryModeManager::Instance().GetStory(story_);
    for (int season = 0; tour && season < tour->Count(); ++season)
        for (int i = 0; i < int(tour->GetSeason(season)->m_episodeData.size()); ++i)
            if (GetEpisodeData(season, i)) ArrangeReplay(season, i);
}

bool StoryModeProgressionData::IsReplay(int season, int episode, int difficulty) const {
    const auto& records = m_seasonProgressionData.at(std::size_t(season)).m_episodes.at(std::size_t(episode));
    const auto& maps = records.m_difficultyProgressionData;
    return std::size_t(difficulty) < maps.size() && maps[std::size_t(difficulty)].WasFinished();
}
