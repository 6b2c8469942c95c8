#pragma once
#include <algorithm>
#include <cmath>

#include "Collector.h"
#include "engine/base/Random.h"
#include "player/TeamSystem.h"
#include "progression/EpisodeData.h"
#include "progression/PlayerProgressionData.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "robots/CharMasterCollection.h"

// Plays the story like a player who upgrades the three best robots. Chance and the ratings decide the fights.
struct StoryPlayer {
    PlayerData data;
    StoryModeManager stories;
    PlayerProgressionData progress;
    Collector hands{data};
    int difficulty = 0, episode = -1, fights = 0;

    StoryPlayer() {
        data.InitialiazeTeamSystem();
        data.m_wallet->Initialize();
        data.AddedCharactersToOwnedList(eCharacterNames::UNIT_K7R, eRarity::STAR_1, 1);
        data.AddedCharactersToOwnedList(eCharacterNames::Gourd_Helm, eRarity::STAR_1, 1);
        data.Initialiaze();
        stories.Instantiate_DefaultStory();
        progress.InitializeStoryMode();
    }

    float Rating() const { return data.GetTopCharacters(1)[0]->m_CharRating; }

    struct Fight {
        float mine = 0, theirs = 0;
        bool won = false;
    };
    Fight PlayNextFight() {
        StoryModeProgressionData& story = *progress.m_storyMode;
        while (!inEpisode_ || !story.GetCurrentNode()->HasFight()) {
            if (inEpisode_) inEpisode_ = story.HandleStoryModeProgression();
            if (!inEpisode_) BeginEpisode();
        }
        auto opponent = story.GetCurrentNode()->GetOpponent(0, 0);
        opponent->InitDetails();
        Fight fight{Rating(), opponent->m_characterDetails->m_CharRating};
        // An equally strong robot usually wins, and one that is twice as strong nearly always.
        fight.won = Random::Game.Chance(1 / (1 + std::exp(-1 - 5 * (fight.mine / fight.theirs - 1))));
        if (fight.won) inEpisode_ = story.HandleStoryModeProgression();
        else story.ResetWinStreak();
        if (++fights % 6 == 0) hands.Items().AddGacha(GachaType::HOURLY, 1);
        return fight;
    }

private:
    void BeginEpisode() {
        StoryModeProgressionData& story = *progress.m_storyMode;
        ++episode;
        story.AssignRandomRivalForNewSeason();
        story.m_currentDifficultyIndex = std::min(difficulty, story.GetCurrentEpisode()->GetValidDifficultyCount() - 1);
        inEpisode_ = true;
    }
    bool inEpisode_ = false;
};
