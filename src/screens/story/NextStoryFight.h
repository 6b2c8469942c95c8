#pragma once
#include <string>

#include "screens/nodemap/MapFight.h"

class StoryModeProgressionData;

// The fight with which the story goes on, ready at one press: the first open node, played by the story squad.
class NextStoryFight : public MapFight {
public:
    NextStoryFight();
    std::string Title() const;            // of the episode
    std::string Season() const;           // and how strong they are, when that is settled and not the usual
    Ptr<CharacterDetails> Rival() const;  // who waits at the season's end; none before the player has chosen

    // How hard the episode is: the player's choice until he enters it.
    std::string Difficulty() const;
    bool CanChangeDifficulty() const;
    void SetDifficulty(int difficulty);  // nothing where it can't be changed
    void ChangeDifficulty();             // to the next one that his level opens, or back to the first

private:
    explicit NextStoryFight(StoryModeProgressionData* story);
    int OpenDifficulties() const;

    StoryModeProgressionData* story_ = nullptr;
};
