#include "progression/StoryModeManager.h"

#include <algorithm>

#include "config/GameVariables.h"
#include "core/SaveChanges.h"
#include "core/TextRecord.h"
#include "player/AccountLevel.h"
#include "progression/EpisodeData.h"
#include "progression/MapPosition.h"
#include "progression/SeasonData.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/StoryRecords.h"

StoryModeManager* StoryModeManager::current_ = nullptr;

StoryModeManager::StoryModeManager() : m_defaultStory(Make<SeasonDataList>()) { current_ = this; }

StoryModeManager::~StoryModeManager() {
    if (current_ == this) current_ = nullptr;
}

StoryModeManager& StoryModeManager::Instance() {
    static std::unique_ptr<StoryModeManager> first;
    if (!current_) first = std::make_unique<StoryModeManager>();
    return *current_;
}

namespace {

std::string NameOfExtended(int index) { return fmt::format("ExtendedStory_{}", index); }

Ptr<SeasonDataList> Extended(int index) {
    auto story = SeasonDataList::FromFile(NameOfExtended(index));
    if (story) story->m_storyKey = "ext";
    return story;
}

int ExtendedStories() { return GameVariables::Instance().StoryModeConfig.ExtStoryCount; }

}  // namespace

void StoryModeManager::Instantiate_DefaultStory() {
    auto story = SeasonDataList::Written();
    m_defaultStory = story ? story : Make<SeasonDataList>();
}

void StoryModeManager::Instantiate_ExtendedStory() {
    m_extendedStoryList.clear();
    for (int i = 0; i < ExtendedStories(); ++i)
        if (auto story = Extended(i)) m_extendedStoryList.push_back(story);
}

Ptr<SeasonDataList> StoryModeManager::GetStory(int index) const {
    if (index < 0) return m_defaultStory;
    return std::size_t(index) < m_extendedStoryList.size() ? m_extendedStoryList[std::size_t(index)]
                                                           : Ptr<SeasonDataList>();
}

int StoryModeManager::LevelOf(int index, int season) const {
    auto story = GetStory(index);
    auto of = story ? story->GetSeason(season) : Ptr<SeasonData>();
    return of ? of->m_minXpLevel : 0;
}

void StoryModeManager::UnlockStory(int index) {
    auto* story = StoryModeProgressionData::Of(index);
    if (story && AccountLevel::OfPlayer() >= LevelOf(index, 0)) story->SetStatus(eStatus::UNLOCKED);
}

void StoryModeManager::UnlockNextStory() {
    if (m_storyIndex < int(m_extendedStoryList.size()) - 1) UnlockStory(m_storyIndex + 1);
}

void StoryModeManager::CheckForNewExtStories() {
    StoryRecords* player = StoryRecords::Instance;
    for (int i = player ? player->GetExtStoryCount() : 0; player && i < ExtendedStories(); ++i) {
        if (!GetStory(i)) {
            auto story = Extended(i);
            // Stops at a story without a file, or at one that is in the list already, because an earlier file was
            // missing.
            if (!story || std::ranges::count(m_extendedStoryList, story->name, [](auto& known) { return known->name; }))
                break;
            m_extendedStoryList.push_back(story);
        }
        auto record = Make<StoryModeProgressionData>();
        player->AddExtendedStory(record);
        record->InitFromSO(i);
    }
    UnlockNewStoryCheck();
    // Returns to the default story if the developers have closed the tour that was played.
    if (player && !StoryModeProgressionData::Current()) Play(-1);
    StoryModeProgressionData* played = StoryModeProgressionData::Current();
    m_isTourOver = played && played->IsSeasonOver();
}

void StoryModeManager::UnlockNewStoryCheck() {
    for (int i = 0; StoryModeProgressionData::Of(i) && i < int(m_extendedStoryList.size()); ++i) {
        StoryModeProgressionData& tour = *StoryModeProgressionData::Of(i);
        if (tour.WaitsForSeason()) tour.EnterNextSeason();
        else tour.OpenDueSeasons();
    }
    int last = StoryRecords::Instance ? StoryRecords::Instance->GetExtStoryCount() - 1 : -1;
    for (; last > 0 && StoryModeProgressionData::Of(last)->m_status != eStatus::UNLOCKED; --last) {
    }
    StoryModeProgressionData* story = last < 0 ? nullptr : StoryModeProgressionData::Of(last);
    if (!story || story->m_seasonProgressionData.empty()) return;
    SeasonProgressionData& season = story->m_seasonProgressionData.back();
    if (season.m_episodes.empty()) return;
    // Finishing the last episode on any difficulty opens the next tour.
    bool isWon = std::ranges::any_of(season.m_episodes.back().m_difficultyProgressionData,
                                     [](auto& difficulty) { return !difficulty.m_TraversedNodePathsStr.empty(); });
    if (isWon) UnlockStory(last + 1);
}

void StoryModeManager::Play(int index) {
    if (std::exchange(m_storyIndex, index) == index) return;
    StoryModeProgressionData& story = *StoryModeProgressionData::Current();
    MapPosition::Current().m_currentSeason = GetStory(index)->GetSeason(story.m_currentSeasonIndex);
    SaveChanges::Changed(SaveChanges::PROGRESSION);
}

void StoryModeManager::LeaveFinishedTour() {
    if (std::exchange(m_isTourOver, false)) Play(-1);
}

int StoryModeManager::GetExtendedStoryFightsWon() const {
    int won = 0;
    auto count = [&](const EpisodeDifficulty& map, DifficultyProgressionData& done) {
        for (int i = 0; i < int(map.Nodes.size()); ++i) {
            eNodeType type = map.GetNode(i)->m_nodeType;
            bool taken = done.m_Completion100RwdGiven || std::ranges::count(done.m_CapturedNodes, i) > 0 ||
                         (done.GetNode(i) && done.GetNode(i)->m_status == eStatus::COMPLETED);
            won += taken && (type == eNodeType::FIGHT_REWARD || type == eNodeType::CHOICE_NODE);
        }
    };
    for (int s = 0; s < int(m_extendedStoryList.size()); ++s) {
        StoryModeProgressionData* story = StoryModeProgressionData::Of(s);
        for (int i = 0; story && i < m_extendedStoryList[std::size_t(s)]->Count(); ++i) {
            auto season = m_extendedStoryList[std::size_t(s)]->GetSeason(i);
            for (int e = 0; e < int(season->m_episodeData.size()); ++e)
                for (int d = 0; d < int(season->GetEpisode(e)->m_difficulty.size()); ++d)
                    if (auto* done = story->GetDifficultyData(i, e, d))
                        count(season->GetEpisode(e)->GetDifficulty(d), *done);
        }
    }
    return won;
}

static const std::vector<SeasonProgressionData>& SeasonsOf(int story) {
    static const std::vector<SeasonProgressionData> none;
    const StoryModeProgressionData* progress = StoryModeProgressionData::Of(story);
    return progress ? progress->m_seasonProgressionData : none;
}

std::string StoryModeManager::PackDefaultStory() const { return m_defaultStory->Pack(SeasonsOf(-1)); }

std::string StoryModeManager::Pack() const { return std::to_string(m_storyIndex); }
void StoryModeManager::Load(std::string_view text) { m_storyIndex = ParseInt(text, -1); }

std::string StoryModeManager::PackStoryExtended_Progression(const std::vector<Ptr<StoryModeProgressionData>>& list) {
    return Instance().kept_.Pack(list.size(), "&%", [&](std::size_t i) { return list[i]->Pack(int(i)); });
}

void StoryModeManager::LoadStoryExtended_Progression(std::vector<Ptr<StoryModeProgressionData>>& list,
                                                     std::string_view text) {
    StoryModeManager& stories = Instance();
    // Loads the list of tours first, because no saved record can be read without it.
    if (!text.empty() && stories.m_extendedStoryList.empty()) stories.Instantiate_ExtendedStory();
    stories.kept_.Load(text, "&%", [&](std::string_view piece, std::size_t i) {
        if (!stories.GetStory(int(i))) return false;
        if (Trim(piece).empty()) return true;
        if (list.size() == i) list.push_back(Make<StoryModeProgressionData>());
        if (i >= list.size()) return true;
        *list[i] = {};
        list[i]->InitFromSO(int(i));
        list[i]->Load(piece, int(i));
        return true;
    });
}

void StoryModeManager::LoadStoryExtended_Story(std::string_view text) {
    std::size_t index = 0;
    TextRecord::ForEachPiece(text, "!@", [&](std::string_view piece) {
        std::size_t i = index++;
        if (piece.empty()) return;
        if (m_extendedStoryList.size() == i) m_extendedStoryList.push_back(Make<SeasonDataList>());
        if (i < m_extendedStoryList.size()) m_extendedStoryList[i]->Load(piece, int(i));
    });
}

std::string StoryModeManager::PackStoryExtended_Story_ExtendedStory() const {
    std::string text;
    for (int i = 0; i < int(m_extendedStoryList.size()); ++i) {
        const StoryModeProgressionData* progress = StoryModeProgressionData::Of(i);
        const bool isLocked = progress && progress->m_status == eStatus::LOCKED;
        text += GetStory(i)->Pack_ExtendedSyory(SeasonsOf(i), isLocked) + "!@";
    }
    return text;
}

void StoryModeManager::LoadStoryExtended_Story_ExtendedStory(std::string_view text) {
    Instantiate_ExtendedStory();
    for (const auto& story : m_extendedStoryList)
        for (const auto& season : story->m_seasons) season->LoadEpisodes();
    std::size_t index = 0;
    TextRecord::ForEachPiece(text, "!@", [&](std::string_view piece) {
        std::size_t i = index++;
        if (!piece.empty() && i < m_extendedStoryList.size()) m_extendedStoryList[i]->Load_ExtendedStory(piece);
    });
}
