#pragma once
#include <string>

#include "screens/nodemap/MapFight.h"

class StoryModeProgressionData;

// The next fight of the story: the first open node, and the player's team for the story.
class NextStoryFight : public MapFight {
public:
    NextStoryFight();
    std::string Title() const;
    // The season's title. Includes the difficulty if that isn't the usual one and can't be changed any more.
    std::string Season() const;
    Ptr<CharacterDetails> Rival() const;  // the opponent at the season's end; null if the player hasn't chosen one yet

    std::string Difficulty() const;
    bool CanChangeDifficulty() const;
    void SetDifficulty(int difficulty);  // does nothing once the episode has begun
    void ChangeDifficulty();             // to the next difficulty that is unlocked, or back to the first

private:
    explicit NextStoryFight(StoryModeProgressionData* story);
    int OpenDifficulties() const;

    StoryModeProgressionData* story_ = nullptr;
};
