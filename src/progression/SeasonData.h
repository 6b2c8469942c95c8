#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "core/KeptPieces.h"
#include "engine/base/Result.h"
#include "player/items/Reward.h"
#include "progression/EpisodeProgressionData.h"

class EpisodeData;
class SeasonProgressionData;

class SeasonData {
public:
    int m_id = 0;
    std::string m_name;                   // a text key
    std::vector<std::string> m_episodes;  // names of the episodes' files; a generated season has none
    Reward m_completionReward, m_completionReward100;
    int m_minXpLevel = 0;  // account level that opens the season, once the one before is finished
    FIELDS_SOME(m_id, m_name, m_episodes, m_completionReward, m_completionReward100, m_minXpLevel)

    std::vector<Ptr<EpisodeData>> m_episodeData;
    std::vector<std::string> m_templates;  // template names of a generated season, kept longer than its episodes

    Ptr<EpisodeData> GetEpisode(int index) const;
    void LoadEpisodes();

    std::string Pack(bool withEpisodes) const;
    Result<void> Load(std::string_view data, int storyIndex);
    void Saved(TextRecord::Fields& text, std::vector<TextRecord::Part>& maps);
    std::string Pack_ExtendedStroy() const;
    void Load_ExtendedStory(std::string_view data);
};

class SeasonDataList {
public:
    static constexpr const char* AssetPath = "12_ProgressionData/SeasonList";
    static constexpr const char* FilePath = "12_ProgressionData/Stories/";

    std::vector<Ptr<SeasonData>> m_seasons;
    Reward m_completionReward, m_completionReward100;
    FIELDS_SOME(m_seasons, m_completionReward, m_completionReward100)

    std::string name;
    std::string m_storyKey = "default";

    bool IsUsable() const { return !m_seasons.empty(); }
    int Count() const { return int(m_seasons.size()); }
    Ptr<SeasonData> GetSeason(int index) const;
    std::string GetSeasonName(int index) const;
    static Ptr<SeasonDataList> FromFile(const std::string& storyName);  // null if there is no such story
    static Ptr<SeasonDataList> Written();  // the default story, with as many seasons as the developers have opened

    // Each season followed by "9;". Only those that are open in the player's progress are saved with their episodes.
    std::string Pack(const std::vector<SeasonProgressionData>& progress) const;
    void Load(std::string_view data, int storyIndex);
    // Leaves out locked stories and seasons. The player hasn't seen them, so they may stay as their files say.
    std::string Pack_ExtendedSyory(const std::vector<SeasonProgressionData>& progress, bool isLocked) const;
    void Load_ExtendedStory(std::string_view data);

private:
    void AddNewSeasons();
};

class SeasonProgressionData {
public:
    int m_id = 0;
    eStatus m_status = eStatus::LOCKED, m_statusPrev = eStatus::LOCKED;
    std::vector<EpisodeProgressionData> m_episodes;
    std::string m_titleOfferItem;  // store offer for the season's title fight, as packed text
    bool m_Completion100RwdGiven = false, m_CompletionRwdGiven = false;

    void SetStatus(eStatus status) { m_statusPrev = std::exchange(m_status, status); }
    void InitFromSO(SeasonData& season, int storyIndex);
    EpisodeProgressionData* GetEpisodeData(int index);  // null outside the list
    bool IsAllNodesCaptured() const;

    std::string Pack(int storyIndex, int difficulty, int currentNode) const;
    void Load(std::string_view data, int storyIndex, const Ptr<SeasonData>& season);
    void Saved(TextRecord::Fields& text, TextRecord::Part& episodes);

private:
    KeptPieces kept_;  // saved episodes that this version of the game doesn't have
};
