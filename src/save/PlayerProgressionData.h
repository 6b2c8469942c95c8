#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"
#include "save/UnFinishedFightData.h"

enum class eTutorial : int;
class AllianceSeason;
class EventCommonData;
class OfferSaveData;
class PvPProgressionData;
class PvPRivalProgressionData;
class StoreDataProgression;
class StoreSubscriptionSaveData;
class StoryModeProgressionData;
class TutorialProgressionData;
namespace engine {
class Json;
}

// How far the player has come, in every mode.
class PlayerProgressionData {
public:
    PlayerProgressionData();
    ~PlayerProgressionData();
    static PlayerProgressionData* Instance;     // of this run
    static bool HasLearnt(eTutorial tutorial);  // false without a player

    Ptr<StoryModeProgressionData> m_storyMode;                  // the default story
    std::vector<Ptr<StoryModeProgressionData>> m_storyModeExt;  // the extended ones
    Ptr<EventCommonData> m_pveCommonData, m_allianceEventCommonData;
    Ptr<PvPProgressionData> m_PvPProgressionData;
    Ptr<PvPRivalProgressionData> m_pvpRivalMode;
    Ptr<AllianceSeason> m_AllianceSeasonData;
    Ptr<TutorialProgressionData> m_tutorial;
    Ptr<StoreDataProgression> m_StoreData;
    Ptr<StoreSubscriptionSaveData> m_SubscriptionData;
    Ptr<OfferSaveData> m_OfferData;
    Ptr<UnFinishedFightData> m_unFinishedFightData;
    OrderedMap<std::string, std::string> ScoreValidation;  // "mode|league" whose board is not known: the points shown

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
