#include "progression/SeasonData.h"

#include <algorithm>

#include "config/GameVariables.h"
#include "config/iCDNZuvioJSON.h"
#include "core/GameTypes.h"
#include "core/ItemCategory.h"
#include "core/TextRecord.h"
#include "engine/base/Log.h"
#include "progression/EpisodeData.h"

Ptr<EpisodeData> SeasonData::GetEpisode(int index) const {
    bool there = index >= 0 && std::size_t(index) < m_episodeData.size();
    return there ? m_episodeData[std::size_t(index)] : Ptr<EpisodeData>();
}

void SeasonData::LoadEpisodes() {
    m_episodeData.clear();
    for (const std::string& episode : m_episodes)
        if (auto data = EpisodeData::FromAsset(episode)) m_episodeData.push_back(data);
}

std::string SeasonData::Pack(bool withEpisodes) const {
    std::vector<TextRecord::Part> maps;
    if (withEpisodes)
        for (const auto& episode : m_episodeData) maps.push_back(episode->Pack());
    return TextRecord::Pack(*this, "1;", maps);
}
void SeasonData::Saved(TextRecord::Fields& text, std::vector<TextRecord::Part>& maps) {
    text(maps, m_episodes, m_templates);
}

Result<void> SeasonData::Load(std::string_view data, int storyIndex) {
    SeasonData read;
    std::vector<TextRecord::Part> maps;
    TextRecord::Load(data, read, "1;", maps);
    std::vector<Ptr<EpisodeData>> episodes;
    for (const TextRecord::Part& map : maps) TRY(episodes.emplace_back(Make<EpisodeData>())->Load(map));
    std::vector<std::string>&names = read.m_episodes, &templates = read.m_templates;
    if (names.empty() && templates.empty())
        for (const auto& episode : episodes) templates.push_back(episode->m_episodeName);
    // Only the map's file has the links of a branching map, and which nodes lend their abilities.
    for (const auto& episode : episodes) {
        EpisodeData file;
        if (storyIndex < 0 || episode->m_episodeName.empty() || !file.LoadFromFile(episode->m_episodeName)) continue;
        episode->m_nodeLinkData = file.m_nodeLinkData, episode->m_nodeInfluenceData = file.m_nodeInfluenceData;
        episode->m_IsBranchNode = episode->LoadNodeLinkData();
        episode->LoadNodeInfluenceData();
    }
    m_episodeData = std::move(episodes);
    m_episodes = std::move(names);
    m_templates = std::move(templates);
    return {};
}

std::string SeasonData::Pack_ExtendedStroy() const {
    std::string text;
    for (const auto& episode : m_episodeData) text += episode->Pack_ExtendedStory() + "1;";
    return text;
}

void SeasonData::Load_ExtendedStory(std::string_view data) {
    TextRecord::Fields text(data, "1;");
    for (const auto& episode : m_episodeData)
        text.With(*episode, &EpisodeData::Pack_ExtendedStory, &EpisodeData::Load_ExtendedStory);
}

Ptr<SeasonData> SeasonDataList::GetSeason(int index) const {
    return index >= 0 && index < Count() ? m_seasons[std::size_t(index)] : Ptr<SeasonData>();
}
std::string SeasonDataList::GetSeasonName(int index) const {
    auto season = GetSeason(index);
    return season ? season->m_name : std::string();
}

Ptr<SeasonDataList> SeasonDataList::FromFile(const std::string& storyName) {
    auto story = iCDNZuvioJSON::GetObject<SeasonDataList>(FilePath + storyName + ".txt");
    if (!story) return {};
    std::erase(story->m_seasons, nullptr);
    story->name = storyName;
    return story;
}

Ptr<SeasonDataList> SeasonDataList::Written() {
    auto story = FromFile("SeasonList");
    const int open = std::max(1, GameVariables::Instance().StoryModeConfig.FixedSeasonCount);
    if (story && story->Count() > open) story->m_seasons.resize(std::size_t(open));
    return story;
}

std::string SeasonDataList::Pack(const std::vector<SeasonProgressionData>& progress) const {
    std::string text = fmt::format("{}9;", m_seasons.size());
    for (std::size_t i = 0; i < m_seasons.size(); ++i) {
        const eStatus status = i < progress.size() ? progress[i].m_status : eStatus::ACTIVE;
        text += m_seasons[i]->Pack(status == eStatus::UNLOCKED || status == eStatus::ACTIVE) + "9;";
    }
    return text;
}

void SeasonDataList::Load(std::string_view data, int storyIndex) {
    if (data.empty()) return;
    auto file = storyIndex < 0 ? Ptr<SeasonDataList>() : FromFile(fmt::format("ExtendedStory_{}", storyIndex));
    if (file) m_completionReward = file->m_completionReward, m_completionReward100 = file->m_completionReward100;
    m_seasons.clear();
    std::vector<TextRecord::Part> seasons;
    TextRecord::Load(data, seasons, "9;");
    for (const TextRecord::Part& text : seasons) {
        auto season = m_seasons.emplace_back(Make<SeasonData>());
        if (auto shipped = file ? file->GetSeason(Count() - 1) : Ptr<SeasonData>()) *season = Clone(*shipped);
        season->m_id = Count() - 1;
        if (auto read = season->Load(text, storyIndex); !read)
            Log::Error("Story", "season {} can't be read: {}", Count(), read.Error());
    }
    if (storyIndex < 0) AddNewSeasons();
}

// Adds seasons that were written since the save. Seasons whose maps are in the save keep these.
void SeasonDataList::AddNewSeasons() {
    auto shipped = Written();
    if (!shipped) return;
    for (int i = 0; i < shipped->Count(); ++i) {
        auto known = GetSeason(i);
        if (!known) m_seasons.push_back(shipped->GetSeason(i));
        else if (known->m_episodeData.empty()) *known = *shipped->GetSeason(i);
        else if (!known->m_episodes.empty()) known->m_name = shipped->GetSeason(i)->m_name;
    }
}

std::string SeasonDataList::Pack_ExtendedSyory(const std::vector<SeasonProgressionData>& progress,
                                               bool isLocked) const {
    std::string text;
    for (std::size_t i = 0; i < m_seasons.size(); ++i) {
        bool isSeen = !isLocked && (i >= progress.size() || progress[i].m_status != eStatus::LOCKED);
        text += (isSeen ? m_seasons[i]->Pack_ExtendedStroy() : "") + "9;";
    }
    return text;
}

void SeasonDataList::Load_ExtendedStory(std::string_view data) {
    TextRecord::Fields text(data, "9;");
    for (const auto& season : m_seasons)
        text.With(*season, &SeasonData::Pack_ExtendedStroy, &SeasonData::Load_ExtendedStory);
}

void SeasonProgressionData::InitFromSO(SeasonData& season, int storyIndex) {
    m_episodes.clear(), kept_ = {};
    if (season.m_episodeData.empty()) season.LoadEpisodes();
    for (std::size_t i = 0; i < season.m_episodeData.size(); ++i) {
        EpisodeProgressionData& episode = m_episodes.emplace_back();
        episode.m_id = int(i);
        episode.m_status = i == 0 ? eStatus::ACTIVE : eStatus::LOCKED;
        episode.InitFromSO(*season.m_episodeData[i], eGameMode::STORY_MODE, storyIndex);
    }
}

EpisodeProgressionData* SeasonProgressionData::GetEpisodeData(int index) {
    return index >= 0 && std::size_t(index) < m_episodes.size() ? &m_episodes[std::size_t(index)] : nullptr;
}

bool SeasonProgressionData::IsAllNodesCaptured() const {
    return std::ranges::all_of(m_episodes, &EpisodeProgressionData::IsAllNodesCaptured);
}

std::string SeasonProgressionData::Pack(int storyIndex, int difficulty, int currentNode) const {
    bool whole = m_status >= eStatus::UNLOCKED && (storyIndex >= 0 || m_status <= eStatus::ACTIVE);
    if (!whole) return fmt::format("{}22;{}22;", m_id, Number(m_status));
    TextRecord::Part episodes = kept_.Pack(m_episodes.size(), "2;", [&](std::size_t i) {
        return m_episodes[i].Pack(difficulty, eGameMode::STORY_MODE, currentNode);
    });
    return TextRecord::Pack(*this, "22;", episodes);
}
void SeasonProgressionData::Saved(TextRecord::Fields& text, TextRecord::Part& episodes) {
    text(m_id, m_status, episodes, m_titleOfferItem, m_Completion100RwdGiven, m_CompletionRwdGiven);
}

void SeasonProgressionData::Load(std::string_view data, int storyIndex, const Ptr<SeasonData>& season) {
    TextRecord::Part episodes;
    TextRecord::Load(data, *this, "22;", episodes);
    // Notes that the season was open before, so that it isn't announced again.
    if (m_status > eStatus::LOCKED) m_statusPrev = eStatus::UNLOCKED;
    kept_.Load(episodes, "2;", [&](std::string_view piece, std::size_t i) {
        if (!season || i >= season->m_episodeData.size() || i >= m_episodes.size() || !m_episodes[i].HasMap())
            // Keeps progress without a map only for tours, because the save has the maps of the default story.
            return storyIndex < 0;
        m_episodes[i].Load(piece, eGameMode::STORY_MODE, storyIndex, *season->m_episodeData[i]);
        return true;
    });
}
