#pragma once
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

class CharacterDetails;
class EpisodeNode;
class MatchUp;
class StoryModeProgressionData;

// The fight with which the story goes on, ready at one press: the first open node, played by the story squad.
class NextStoryFight {
public:
    using Robots = std::vector<Ptr<CharacterDetails>>;
    NextStoryFight();  // looks; nothing changes yet
    bool IsThere() const { return node_ != nullptr; }
    std::string Title() const;  // of the episode
    std::string Season() const;
    int Number() const { return number_; }  // of the node, from 1
    int Count() const { return count_; }
    int EnergyCost() const;  // of the step to this node; nothing once the player has come here
    bool IsReward() const;   // it waits to be collected, without a fight
    bool IsChoice() const;   // the player takes one of two fights
    const EpisodeNode* Node() const { return node_; }
    Robots Opponents() const;
    Ptr<CharacterDetails> Rival() const;  // who waits at the season's end; none before the player has chosen

    // How hard the episode is: the player's choice until he enters it.
    std::string Difficulty() const;
    bool CanChangeDifficulty() const;
    void ChangeDifficulty();  // to the next one that his level opens, or back to the first

    void CollectRewards();  // of the nodes without a fight on the way

    // Goes towards a fight. A guided one is entered through the caller; of another the player says who goes, and comes
    // back from there or enters it. When he has to stay he is told why, and the answer is false.
    static bool Begin(int fight, Callback<> enter);
    bool PayEntry();  // that energy; false, and a word to the player, when he has too little

    enum class Outcome { Ready, NoFight, NoEnergy, NoRobots };
    // Both teams and the place of the fight: what remains is to enter it. `fight`: among those that the node offers.
    Outcome Prepare(int fight = 0);
    static void SetFighters(const Robots& robots);  // the player's, in place of the ones that were chosen for him
    void Introduce(bool isChosen, Callback<> then) const;  // lets those speak who have something to say

private:
    void CarryOverHealth(const Robots& opponents);
    static Robots Squad(const MatchUp& match);
    int OpenDifficulties() const;

    StoryModeProgressionData* story_ = nullptr;
    EpisodeNode* node_ = nullptr;
    int number_ = 0, count_ = 0;
};
