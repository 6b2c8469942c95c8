#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"
#include "player/store/StoreRecords.h"
#include "progression/UnFinishedFightData.h"

struct AllianceSeasonRecord;
struct EventCommonData;
class PvPProgressionData;
class PvPRivalProgressionData;
class StoryModeProgressionData;
class TutorialProgressionData;
namespace engine {
class Json;
}

// The player's progress in every game mode.
class PlayerProgressionData : public StoreRecords {
public:
    PlayerProgressionData();
    ~PlayerProgressionData();
    static PlayerProgressionData* Instance;

    Ptr<StoryModeProgressionData> m_storyMode;                  // the default story
    std::vector<Ptr<StoryModeProgressionData>> m_storyModeExt;  // the extended stories, called tours
    Ptr<EventCommonData> m_pveCommonData, m_allianceEventCommonData;
    Ptr<PvPProgressionData> m_PvPProgressionData;
    Ptr<PvPRivalProgressionData> m_pvpRivalMode;
    Ptr<AllianceSeasonRecord> m_AllianceSeasonData;
    Ptr<TutorialProgressionData> m_tutorial;
    Ptr<UnFinishedFightData> m_unFinishedFightData;
    // Points that a leaderboard hasn't received yet, by "mode|league|alliance".
    OrderedMap<std::string, std::string> ScoreValidation;

    Ptr<StoryModeProgressionData> GetStoryModeData(int index) const;  // below 0: the default story
    bool GetStoryModeDataValid(int index) const;
    int GetExtStoryCount() const { return int(m_storyModeExt.size()); }
    void AddExtendedStory(Ptr<StoryModeProgressionData> story) { m_storyModeExt.push_back(std::move(story)); }
    void InitializeStoryMode();
    void InitializeStoryMode_Ext();

    engine::Json Pack() const;
    void Load(const engine::Json& saved);

private:
    void PackStories(engine::Json& saved) const;
    void LoadStories(const engine::Json& saved);
    template <class Visit>
    void ForEachText(Visit visit) const;
    // The save as it was read, to write back the fields that this version doesn't know.
    std::unique_ptr<engine::Json> kept_;
};
