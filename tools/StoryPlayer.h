#pragma once
#include <algorithm>
#include <cmath>

#include "characters/CharMasterCollection.h"
#include "characters/PlayerInventory.h"
#include "characters/TeamSystem.h"
#include "config/GameVariables.h"
#include "economy/Gacha.h"
#include "economy/ItemInventory.h"
#include "economy/OwnedGacha.h"
#include "economy/PlayerWallet.h"
#include "economy/UpgradeMaterials.h"
#include "economy/XpLevels.h"
#include "engine/base/Random.h"
#include "progression/EpisodeData.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "save/PlayerData.h"
#include "save/PlayerProgressionData.h"

// Plays the story as a player would who upgrades his three best robots with what he wins. Fights are decided by chance
// and the ratings.
struct StoryPlayer {
    PlayerData data;
    StoryModeManager stories;
    PlayerProgressionData progress;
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

    ItemInventory& Items() { return *data.m_PlayerInventory->m_ItemsInventory; }
    float Rating() const { return data.GetTopCharacters(1)[0]->m_CharRating; }

    // Of those that are not finished yet, the three robots that can become the best.
    PlayerData::Robots Favourites() const {
        auto best = data.GetTopCharacters(int(data.m_ownedCharacters.size()));
        std::ranges::stable_sort(best, std::greater(), &CharacterDetails::m_MaxCharRating);
        std::erase_if(best, [](const auto& robot) { return robot->IsMaxedOut(); });
        best.resize(std::min<std::size_t>(3, best.size()));
        return best;
    }

    void OpenCases() {
        for (GachaType type : EnumValues<GachaType>())
            while (LootRoll roll = Items().ClaimGacha(Items().GetGacha(type)))
                Items().DelayedClaimGacha({roll.item}, type, false, false, 1);
    }

    void Upgrade() {
        for (const auto& robot : Favourites()) {
            int cost = robot->CurrentRank()->m_rankUpCost;
            if (data.m_wallet->Cash() >= cost && robot->CheckAndUpgradeCharacterRank())
                data.m_wallet->AttemptDebit(eCurrency::Cash, cost, "RANK");
            for (const auto& unit : data.m_PlayerInventory->GetOwnedLevelUpMaterial()) {
                const LevelUpMaterial& material = *unit;
                bool same = material.m_color == robot->m_characterColors;
                if (robot->m_currentLevel == robot->CurrentRank()->MaxLevel()) break;
                if (!same && material.m_color != eCharacterColors::TRANSPERENT) continue;
                int price = GameVariables::Instance().GetCharacterUpgradeCost(material.m_tier, material.m_xp, same);
                if (!data.m_wallet->AttemptDebit(eCurrency::Cash, price, "LEVEL")) break;
                robot->UpgradeLevel(material.m_xp);
                data.m_PlayerInventory->Use(unit->Unit());
            }
        }
        data.CalculateTopCharactersAverage();
    }

    struct Fight {
        float mine = 0, theirs = 0;
        bool won = false;
    };
    Fight PlayNextFight() {
        StoryModeProgressionData& story = *progress.m_storyMode;
        while (!inEpisode_ || !story.GetCurrentNode()->HasFight()) {
            if (inEpisode_) inEpisode_ = story.HandleStoryModeProgression(true);
            if (!inEpisode_) BeginEpisode();
        }
        auto opponent = story.GetCurrentNode()->GetOpponent(0, 0);
        opponent->InitDetails();
        Fight fight{Rating(), opponent->m_characterDetails->m_CharRating};
        // A robot twice as strong nearly always wins, an equal one mostly.
        fight.won = Random::Game.Chance(1 / (1 + std::exp(-1 - 5 * (fight.mine / fight.theirs - 1))));
        if (fight.won) inEpisode_ = story.HandleStoryModeProgression(false);
        else story.ResetWinStreak();
        if (++fights % 6 == 0) Items().AddGacha(GachaType::HOURLY, 1);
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
