// Plays the story as a player would who upgrades his robots with what he wins, and prints how strong he and his
// opponents are: story_sim [difficulty] [episodes] [seed]. A row holds the fight's number, the episode, the ratings of
// the player's best robot, of his best three and of the opponent, whether he won, his level, his cash and gold, the
// number of his robots, and that of the materials which wait to be used.
#include <fmt/format.h>

#include <algorithm>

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
#include "engine/base/Text.h"
#include "progression/EpisodeData.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "save/PlayerData.h"
#include "save/PlayerProgressionData.h"

namespace {

struct Player {
    PlayerData data;
    StoryModeManager stories;
    PlayerProgressionData progress;

    Player() {
        data.InitialiazeTeamSystem();
        data.m_wallet->Initialize();
        data.AddedCharactersToOwnedList(eCharacterNames::UNIT_K7R, eRarity::STAR_1, 1);
        data.AddedCharactersToOwnedList(eCharacterNames::Gourd_Helm, eRarity::STAR_1, 1);
        data.Initialiaze();
        stories.Instantiate_DefaultStory();
        progress.InitializeStoryMode();
    }

    ItemInventory& Items() { return *data.m_PlayerInventory->m_ItemsInventory; }

    void OpenCases() {
        for (GachaType type : EnumValues<GachaType>())
            while (LootRoll roll = Items().ClaimGacha(Items().GetGacha(type)))
                Items().DelayedClaimGacha({roll.item}, type, false, false, 1);
    }

    // All materials go to the three robots that can become the best.
    void Upgrade() {
        auto best = data.GetTopCharacters(int(data.m_ownedCharacters.size()));
        std::ranges::stable_sort(best, std::greater(), &CharacterDetails::m_MaxCharRating);
        best.resize(std::min<std::size_t>(3, best.size()));
        for (const auto& robot : best) {
            int cost = robot->CurrentRank()->m_rankUpCost;
            if (data.m_wallet->Cash() >= cost && robot->CheckAndUpgradeCharacterRank())
                data.m_wallet->AttemptDebit(eCurrency::Cash, cost, "RANK");
            for (const auto& owned : data.m_PlayerInventory->GetOwnedLevelUpMaterial()) {
                const LevelUpMaterial& material = *owned->m_LevelUpMaterial;
                bool same = material.m_color == robot->m_characterColors;
                if (robot->m_currentLevel == robot->CurrentRank()->MaxLevel()) break;
                if (!same && material.m_color != eCharacterColors::TRANSPERENT) continue;
                int price = GameVariables::Instance().GetCharacterUpgradeCost(material.m_tier, material.m_xp, same);
                if (!data.m_wallet->AttemptDebit(eCurrency::Cash, price, "LEVEL")) break;
                robot->UpgradeLevel(material.m_xp);
                data.m_PlayerInventory->ConsumeLevelUpMaterials({owned});
            }
        }
        data.CalculateTopCharactersAverage();
    }

    float Rating() const { return data.GetTopCharacters(1)[0]->m_CharRating; }
};

}  // namespace

int main(int count, char** arguments) {
    auto argument = [&](int index, int fallback) { return index < count ? ParseInt(arguments[index]) : fallback; };
    int difficulty = argument(1, 0), episodes = argument(2, 20);
    Random::Game.Seed(std::uint32_t(argument(3, 1)));
    Player player;
    StoryModeProgressionData& story = *player.progress.m_storyMode;
    int fights = 0;
    for (int episode = 0; episode < episodes; ++episode) {
        story.AssignRandomRivalForNewSeason();
        story.m_currentDifficultyIndex = std::min(difficulty, story.GetCurrentEpisode()->GetValidDifficultyCount() - 1);
        for (bool goesOn = true; goesOn;) {
            const EpisodeNode& node = *story.GetCurrentNode();
            if (!node.HasFight()) {
                goesOn = story.HandleStoryModeProgression(true);
                continue;
            }
            auto opponent = node.GetOpponent(0, 0);
            opponent->InitDetails();
            float theirs = opponent->m_characterDetails->m_CharRating;
            // A robot twice as strong nearly always wins, an equal one mostly.
            bool won = Random::Game.Chance(1 / (1 + std::exp(-1 - 5 * (player.Rating() / theirs - 1))));
            fmt::print("{} {} {:.0f} {:.0f} {:.0f} {} {} {} {} {} {}\n", ++fights, episode, player.Rating(),
                       player.data.m_averageRatingTopChars, theirs, won ? "won" : "lost",
                       player.data.m_XpLevels->m_CurrentXpLevel, player.data.m_wallet->Cash(),
                       player.data.m_wallet->Gold(), player.data.m_ownedCharacters.size(),
                       player.data.m_PlayerInventory->GetOwnedLevelUpMaterial().size());
            if (won) goesOn = story.HandleStoryModeProgression(false);
            else story.ResetWinStreak();
            if (fights % 6 == 0) player.Items().AddGacha(GachaType::HOURLY, 1);
            if (fights % 20 == 0) player.Items().AddGacha(GachaType::DAILY, 1);
            player.OpenCases();
            player.Upgrade();
        }
    }
}
