#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "core/KeptPieces.h"
#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

class SeasonDataList;
class StoryModeProgressionData;

// The stories: the default one, which never ends, and the extended ones, called tours, which open one after another. A
// story is named by its index, -1 for the default one.
class StoryModeManager {
public:
    StoryModeManager();
    ~StoryModeManager();
    static StoryModeManager& Instance();

    int m_storyIndex = -1;
    bool m_isTourOver = false;  // the last open season of the played tour is won
    Ptr<SeasonDataList> m_defaultStory;
    std::vector<Ptr<SeasonDataList>> m_extendedStoryList;

    void Instantiate_DefaultStory();
    void Instantiate_ExtendedStory();
    Ptr<SeasonDataList> GetStory(int index) const;
    bool IsExtendedStory() const { return m_storyIndex >= 0; }

    // The player's level that opens a season of a tour.
    int LevelOf(int index, int season) const;
    void UnlockStory(int index);
    void UnlockNextStory();
    void CheckForNewExtStories();  // adds stories that the player's progress doesn't have yet
    void UnlockNewStoryCheck();    // opens seasons and the next tour, if the player's level is enough
    void Play(int index);
    void LeaveFinishedTour();
    int GetExtendedStoryFightsWon() const;

    std::string PackDefaultStory() const;
    std::string Pack() const;
    void Load(std::string_view text);
    static std::string PackStoryExtended_Progression(const std::vector<Ptr<StoryModeProgressionData>>& list);
    static void LoadStoryExtended_Progression(std::vector<Ptr<StoryModeProgressionData>>& list, std::string_view text);
    void LoadStoryExtended_Story(std::string_view text);
    std::string PackStoryExtended_Story_ExtendedStory() const;  // has only what may differ from the stories' files
    void LoadStoryExtended_Story_ExtendedStory(std::string_view text);

private:
    KeptPieces kept_;  // progress in tours that the developers have closed
    static StoryModeManager* current_;
};
