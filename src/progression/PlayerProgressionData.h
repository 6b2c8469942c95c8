#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"
#include "player/store/StoreRecords.h"
#include "progression/UnFinishedFightData.h"

class AllianceSeason;
class AllianceWallet;
class EventCommonData;
class PvPProgressionData;
class PvPRivalProgressionData;
class StoryModeProgressionData;
class TutorialProgressionData;
namespace engine {
class Json;
}

// How far the player has come, in every mode.
class PlayerProgressionData : public StoreRecords {
public:
    PlayerProgressionData();
    ~PlayerProgressionData();
    static PlayerProgressionData* Instance;  // of this run

    Ptr<StoryModeProgressionData> m_storyMode;                  // the default story
    std::vector<Ptr<StoryModeProgressionData>> m_storyModeExt;  // the extended ones
    Ptr<EventCommonData> m_pveCommonData, m_allianceEventCommonData;
    Ptr<PvPProgressionData> m_PvPProgressionData;
    Ptr<PvPRivalProgressionData> m_pvpRivalMode;
    Ptr<AllianceSeason> m_AllianceSeasonData;
    Ptr<TutorialProgressionData> m_tutorial;
    Ptr<AllianceWallet> m_allianceWallet;  // also without an alliance: it holds what is on its way
    Ptr<UnFinishedFightData> m_unFinishedFightData;
    OrderedMap<std::string, std::string> ScoreValidation;  // "mode|league": points that its board lacks

    Ptr<StoryModeProgressionData> GetStoryModeData(int index) const;  // below 0 the default one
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
    std::unique_ptr<engine::Json> kept_;  // as it was read: what nobody here reads is written again
};
