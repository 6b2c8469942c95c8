#include "progression/StoryModeProgressionData.h"

#include <algorithm>
#include <array>
#include <numeric>

#include "core/MatchTypes.h"
#include "core/TextRecord.h"
#include "player/PlayerData.h"
#include "progression/EpisodeData.h"
#include "progression/MapPosition.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryRecords.h"
#include "robots/CharacterDetails.h"

StoryModeProgressionData* StoryModeProgressionData::Of(int storyIndex) {
    const StoryRecords* player = StoryRecords::Instance;
    if (!player || (storyIndex >= 0 && !player->GetStoryModeDataValid(storyIndex))) return nullptr;
    return player->GetStoryModeData(storyIndex).Get();
}

StoryModeProgressionData* StoryModeProgressionData::Current() { return Of(StoryModeManager::Instance().m_storyIndex); }

void StoryModeProgressionData::InitFromSO(int storyIndex) {
    story_ = storyIndex;
    m_status = storyIndex < 1 ? eStatus::UNLOCKED : eStatus::LOCKED;
    m_seasonProgressionData.clear(), kept_ = {};
    auto story = StoryModeManager::Instance().GetStory(storyIndex);
    int seasons = story ? story->Count() : 0;
    if (m_currentSeasonIndex >= seasons) m_currentSeasonIndex = 0;
    for (int i = 0; i < seasons; ++i) {
        SeasonProgressionData& season = m_seasonProgressionData.emplace_back();
        season.m_id = i;
        season.m_status = i < m_currentSeasonIndex ? eStatus::COMPLETED : i == 0 ? eStatus::ACTIVE : eStatus::LOCKED;
        season.InitFromSO(*story->GetSeason(i), storyIndex);
    }
    ShowSeason();
    m_currentRivalCharacter = eCharacterNames::None;
    m_currentRivalRarity = eRarity::NONE;
    m_currentRivalData = {};
    if (auto* season = GetSeasonData(-1)) m_currentSeasonLength = int(season->m_episodes.size());
}

std::string StoryModeProgressionData::Pack(int storyIndex) const {
    if (m_status < eStatus::UNLOCKED) return fmt::format("{}33;{}33;", m_id, Number(m_status));
    TextRecord::Part rivals = m_currentRivalData.Pack(storyIndex);
    TextRecord::Part seasons = kept_.Pack(m_seasonProgressionData.size(), "3;", [&](std::size_t i) {
        return m_seasonProgressionData[i].Pack(storyIndex, m_currentDifficultyIndex, m_currentNodeIndex);
    });
    return TextRecord::Pack(*this, "33;", seasons, rivals);
}
void StoryModeProgressionData::Saved(TextRecord::Fields& text, TextRecord::Part& seasons, TextRecord::Part& rivals) {
    int unused = 0;
    text(m_id, m_status, m_currentSeasonIndex, m_currentEpisodeIndex, m_currentDifficultyIndex, m_currentNodeIndex,
         m_currentWinStreak, m_highestWinStreak, m_secondaryProgressionShards, m_totalEpisodesPlayed,
         m_highestLosingStreak, m_currentLosingStreak, m_currentRivalCharacter, m_currentRivalRarity,
         m_currentSeasonLength, seasons, rivals, unused, m_Completion100RwdGiven, m_CompletionRwdGiven);
}

void StoryModeProgressionData::Load(std::string_view data, int storyIndex) {
    if (data.empty()) return;
    story_ = storyIndex;
    TextRecord::Part seasons, rivals;
    TextRecord::Load(data, *this, "33;", seasons, rivals);
    m_prevEpisodeIndex = m_currentEpisodeIndex;
    m_prevDifficultyIndex = m_currentDifficultyIndex;
    if (m_status > eStatus::LOCKED) {
        m_statusPrev = eStatus::UNLOCKED;
        auto story = StoryModeManager::Instance().GetStory(storyIndex);
        kept_.Load(seasons, "3;", [&](std::string_view piece, std::size_t i) {
            if (i >= m_seasonProgressionData.size()) return storyIndex < 0;
            m_seasonProgressionData[i].Load(piece, storyIndex, story ? story->GetSeason(int(i)) : nullptr);
            return true;
        });
    }
    m_currentRivalData = StoryModeRivalCacheData::Load(rivals);
    AfterLoading();
}

void StoryModeProgressionData::AfterLoading() {
    if (m_seasonProgressionData.empty()) return;
    m_currentSeasonIndex = std::clamp(m_currentSeasonIndex, 0, int(m_seasonProgressionData.size()) - 1);
    SeasonProgressionData& season = *GetSeasonData(-1);
    int episodes = int(season.m_episodes.size());
    if (m_currentSeasonLength == 0) m_currentSeasonLength = episodes;
    m_currentEpisodeIndex = std::clamp(m_currentEpisodeIndex, 0, std::max(0, episodes - 1));
    if (story_ >= 0) ArrangeReplays();
    EnterDifficulty(m_currentDifficultyIndex);
    const DifficultyProgressionData* map = GetDifficultyData();
    m_currentNodeIndex = std::clamp(m_currentNodeIndex, 0, std::max(0, map ? map->NodesCount() - 1 : 0));
    ShowSeason();
    if (story_ < 0 && !GetCurrentNode()) {  // this version of the game doesn't have the saved season
        m_currentEpisodeIndex = m_currentDifficultyIndex = m_currentNodeIndex = 0;
        return GenerateNewSeason();
    }
    if (story_ >= 0 || m_currentSeasonIndex < 1 || CurrentRivalCharacterValid()) return;
    bool isLast = m_currentEpisodeIndex >= m_currentSeasonLength - 1;
    if (!isLast && !CurrentRivalChoiceValid()) GenerateRivalsForNewSeason();
    // A generated last episode already contains its rival: the first candidate, if the player hadn't chosen.
    if (isLast && IsDynamicEpisodeGenerationStarted()) AssignRivalForNewSeason(0);
}

void StoryModeProgressionData::ShowSeason() const {
    bool isPlayed = StoryModeManager::Instance().m_storyIndex == story_;
    if (isPlayed) MapPosition::Current().m_currentSeason = GetSeason();
}

Ptr<SeasonData> StoryModeProgressionData::GetSeason() const {
    auto story = StoryModeManager::Instance().GetStory(story_);
    return story ? story->GetSeason(m_currentSeasonIndex) : Ptr<SeasonData>();
}

float StoryModeProgressionData::OpponentMultiplierNow(int difficulty) {
    return GrowthForPlayer(m_currentSeasonIndex, m_currentEpisodeIndex, difficulty);
}

// Factor on the opponents' strength: the one that was kept since the player began the map, or else the one that would
// apply now.
float StoryModeProgressionData::OpponentMultiplierAt(int season, int episode, int difficulty) {
    const DifficultyProgressionData* map = GetDifficultyData(season, episode, difficulty);
    return map && map->m_opponentMultiplier > 0 ? map->m_opponentMultiplier
                                                : GrowthForPlayer(season, episode, difficulty);
}

float StoryModeProgressionData::StrongestOpponentBefore(int season, int index, int difficulty) {
    auto story = StoryModeManager::Instance().GetStory(story_);
    if (index == 0 && season > 0) index = int(story->GetSeason(--season)->m_episodeData.size());
    auto episode = story->GetSeason(season)->GetEpisode(index - 1);
    if (!episode) return 0;
    difficulty = std::min(difficulty, episode->GetValidDifficultyCount() - 1);
    return episode->GetDifficulty(difficulty).GetWrittenRating() * OpponentMultiplierAt(season, index - 1, difficulty);
}

// The rating that the strongest opponent of an episode should have. An easy difficulty with a harder one beside it asks
// for at most the average of the player's best three robots.
static float RatingToReach(int difficulty, bool hasHarderWay) {
    constexpr std::array Shares{0.7f, 0.9f, 1.1f};  // of the best robot's rating, by difficulty
    auto best = PlayerData::Instance ? PlayerData::Instance->GetTopCharacters(3) : std::vector<Ptr<CharacterDetails>>();
    if (best.empty()) return 0;
    const float aim = Shares[std::min(std::size_t(difficulty), Shares.size() - 1)] * best[0]->m_CharRating;
    if (difficulty > 0 || !hasHarderWay) return aim;
    float sum = 0;
    for (const auto& robot : best) sum += robot->m_CharRating;
    return std::min(aim, sum / 3);
}

// Generated opponents don't grow, because they were made for the player's strength.
float StoryModeProgressionData::GrowthForPlayer(int season, int index, int difficulty) {
    bool isMade = story_ < 0 && IsDynamicEpisodeGenerationStarted();
    auto of = StoryModeManager::Instance().GetStory(story_)->GetSeason(season);
    auto episode = of && !isMade ? of->GetEpisode(index) : Ptr<EpisodeData>();
    if (!episode || !episode->IsDifficultyValid(difficulty)) return 1;
    const EpisodeDifficulty& map = episode->GetDifficulty(difficulty);
    if (story_ >= 0) {  // in a replay, the opponents' strength is half-way to that of the next difficulty
        int next = std::min(difficulty + IsReplay(season, index, difficulty), Number(eDifficulty::INSANE));
        return std::max(1.0f, std::midpoint(map.GrowthAfterPlayer(eDifficulty(difficulty)),
                                            map.GrowthAfterPlayer(eDifficulty(next))));
    }
    // The strongest opponent should be at most so many times as strong as the one of the episode before.
    constexpr float LargestStep = 2;
    float written = map.GetWrittenRating();
    float aim = RatingToReach(difficulty, episode->GetValidDifficultyCount() > 1);
    // After the first season, opponents have at least their written rating, unless the limit below is lower.
    if (season > 0) aim = std::max(aim, written);
    if (float before = StrongestOpponentBefore(season, index, difficulty); before > 0)
        aim = std::min(aim, LargestStep * before);
    float grown = written > 0 ? std::max(season > 0 ? 0 : 1.0f, aim / written) : 1;
    float easier = difficulty > 0 ? GrowthForPlayer(season, index, difficulty - 1) : 1;
    return easier > 1 ? std::max(grown, easier * map.StepFrom(episode->GetDifficulty(difficulty - 1))) : grown;
}

void StoryModeProgressionData::FollowLevel() {
    if (auto episode = GetCurrentEpisode()) EpisodeProgressionData::FollowLevel(*episode, Mode(), story_);
}

Ptr<EpisodeData> StoryModeProgressionData::GetCurrentEpisode() const {
    auto season = GetSeason();
    return season ? season->GetEpisode(m_currentEpisodeIndex) : Ptr<EpisodeData>();
}

bool StoryModeProgressionData::IsDynamicEpisodeGenerationStarted() const {
    auto season = GetSeason();
    return !season || season->m_episodes.empty();
}

bool StoryModeProgressionData::CurrentRivalCharacterValid() const {
    return m_currentRivalCharacter != eCharacterNames::None && m_currentRivalRarity != eRarity::NONE;
}

bool StoryModeProgressionData::CurrentRivalChoiceValid() const {
    return m_currentSeasonIndex > 0 && m_currentRivalData.Choices.size() > 1;
}

SeasonProgressionData* StoryModeProgressionData::GetSeasonData(int season) {
    if (season < 0) season = m_currentSeasonIndex;
    bool there = std::size_t(season) < m_seasonProgressionData.size();
    return there ? &m_seasonProgressionData[std::size_t(season)] : nullptr;
}

EpisodeProgressionData* StoryModeProgressionData::GetEpisodeData(int season, int episode) {
    SeasonProgressionData* of = season < 0 ? nullptr : GetSeasonData(season);
    return of ? of->GetEpisodeData(episode) : nullptr;
}

DifficultyProgressionData* StoryModeProgressionData::GetDifficultyData(int season, int episode, int difficulty) {
    EpisodeProgressionData* of = GetEpisodeData(season, episode);
    return of ? of->GetDifficulty(difficulty) : nullptr;
}

DifficultyProgressionData* StoryModeProgressionData::GetDifficultyData(int difficulty) {
    return GetDifficultyData(m_currentSeasonIndex, m_currentEpisodeIndex, difficulty);
}

eStatus StoryModeProgressionData::GetSeasonStatus(int season) const {
    return m_seasonProgressionData.at(std::size_t(season)).m_status;
}

// The default story never returns to a finished season, so its save has no episodes of such a season.
eStatus StoryModeProgressionData::GetEpisodeStatus(int season, int episode) const {
    const SeasonProgressionData& of = m_seasonProgressionData.at(std::size_t(season));
    bool isPast = story_ < 0 && of.m_status == eStatus::COMPLETED;
    return isPast ? eStatus::COMPLETED : of.m_episodes.at(std::size_t(episode)).m_status;
}

// In the default story, all nodes of a finished season, episode or difficulty count as completed. Missing nodes count
// as locked.
eStatus StoryModeProgressionData::GetNodeStatus(int storyIndex, int season, int episode, int difficulty, int node) {
    const SeasonProgressionData* inSeason = GetSeasonData(season);
    const EpisodeProgressionData* inEpisode = GetEpisodeData(season, episode);
    DifficultyProgressionData* map = GetDifficultyData(season, episode, difficulty);
    auto isDone = [=](const auto* part) { return storyIndex < 0 && part && part->m_status == eStatus::COMPLETED; };
    if (isDone(inSeason) || isDone(inEpisode) || isDone(map)) return eStatus::COMPLETED;
    const NodeProgressionData* there = map ? map->GetNode(node) : nullptr;
    return there ? there->m_status : eStatus::LOCKED;
}

bool StoryModeProgressionData::GetDifficultyRewardsClaimed(int season, int episode, int difficulty) {
    const DifficultyProgressionData* map = GetDifficultyData(season, episode, difficulty);
    return map && map->m_replayIterationIndex > 0;
}

bool StoryModeProgressionData::GetDifficultyCompleteRewardsClaimed(int season, int episode, int difficulty) {
    const DifficultyProgressionData* map = GetDifficultyData(season, episode, difficulty);
    return map && map->m_Completion100RwdGiven;
}

// A tour unlocks its finished episodes again at each start of the game, so their status doesn't tell. They count as
// finished until the player begins them again.
bool StoryModeProgressionData::IsFinished(int season, int episode) {
    if (story_ < 0) return GetEpisodeStatus(season, episode) == eStatus::COMPLETED;
    const EpisodeProgressionData& of = *GetEpisodeData(season, episode);
    return of.WasFinished() &&
           std::ranges::none_of(of.m_difficultyProgressionData, &DifficultyProgressionData::IsBegun);
}

bool StoryModeProgressionData::IsSeasonOver() {
    const SeasonProgressionData* season = GetSeasonData(-1);
    if (!season || season->m_status != eStatus::COMPLETED || m_currentEpisodeIndex > 0) return false;
    return std::ranges::none_of(season->m_episodes, [](const EpisodeProgressionData& episode) {
        return std::ranges::any_of(episode.m_difficultyProgressionData, &DifficultyProgressionData::IsBegun);
    });
}

float StoryModeProgressionData::Completion() const {
    if (m_Completion100RwdGiven) return 1;
    int seen = 0, all = 0;
    auto story = StoryModeManager::Instance().GetStory(story_);
    for (int s = 0; story && s < story->Count(); ++s) {
        auto season = story->GetSeason(s);
        for (int e = 0; e < int(season->m_episodeData.size()); ++e)
            for (int d = 0; d < season->GetEpisode(e)->GetValidDifficultyCount(); ++d) {
                all += int(season->GetEpisode(e)->GetDifficulty(d).Nodes.size());
                auto* done = const_cast<StoryModeProgressionData*>(this)->GetDifficultyData(s, e, d);
                seen += done ? done->NodesWon() : 0;
            }
    }
    return all > 0 ? float(seen) / float(all) : 0;
}

bool StoryModeProgressionData::IsAllNodesCaptured() const {
    return std::ranges::all_of(m_seasonProgressionData, &SeasonProgressionData::IsAllNodesCaptured);
}
