#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "core/KeptPieces.h"
#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

class SeasonDataList;
class StoryModeProgressionData;

// The stories: the default one, which never ends, and the extended ones, which open one after another. A story is named
// by its index, -1 for the default one. What the player has done in them stands in StoryModeProgressionData.
class StoryModeManager {
public:
    StoryModeManager();
    ~StoryModeManager();
    static StoryModeManager& Instance();  // the running game's

    int m_storyIndex = -1;      // the story that is played
    bool m_isTourOver = false;  // its last open season has just been won
    Ptr<SeasonDataList> m_defaultStory;
    std::vector<Ptr<SeasonDataList>> m_extendedStoryList;

    void Instantiate_DefaultStory();
    void Instantiate_ExtendedStory();
    Ptr<SeasonDataList> GetStory(int index) const;  // none outside the list
    bool IsExtendedStory() const { return m_storyIndex >= 0; }

    // From which on a season of a tour opens, behind the one before: there is to be something new for months.
    int LevelOf(int index, int season) const;
    void UnlockStory(int index);
    void UnlockNextStory();
    void CheckForNewExtStories();  // after loading: stories that are new since the last time
    void UnlockNewStoryCheck();    // seasons and the next tour, once they are due
    void Play(int index);          // from now on the player goes on with that story
    void LeaveFinishedTour();      // for the default story, where something is always left to win
    int GetExtendedStoryFightsWon() const;

    std::string Pack() const;
    void Load(std::string_view text);
    static std::string PackStoryExtended_Progression(const std::vector<Ptr<StoryModeProgressionData>>& list);
    static void LoadStoryExtended_Progression(std::vector<Ptr<StoryModeProgressionData>>& list, std::string_view text);
    void LoadStoryExtended_Story(std::string_view text);
    std::string PackStoryExtended_Story_ExtendedStory() const;  // only what differs from the stories' files
    void LoadStoryExtended_Story_ExtendedStory(std::string_view text);

private:
    KeptPieces kept_;  // records of tours that the makers have closed
    static StoryModeManager* current_;
};
