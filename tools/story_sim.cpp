// Simulates a player who plays the story and upgrades robots, and prints how strong the player and the opponents are:
//   story_sim [difficulty] [episodes] [seed]
// A row has the number of the fight; the episode; the ratings of the player's best robot, of the three best and of the
// opponent; the result; account level, cash and gold; the number of robots; and the number of unused materials.
#include <fmt/format.h>

#include "StoryPlayer.h"
#include "engine/base/Text.h"

int main(int count, char** arguments) {
    auto argument = [&](int index, int fallback) { return index < count ? ParseInt(arguments[index]) : fallback; };
    Random::Game.Seed(std::uint32_t(argument(3, 1)));
    StoryPlayer player;
    player.difficulty = argument(1, 0);
    while (player.episode < argument(2, 20)) {
        StoryPlayer::Fight fight = player.PlayNextFight();
        fmt::print("{} {} {:.0f} {:.0f} {:.0f} {} {} {} {} {} {}\n", player.fights, player.episode, fight.mine,
                   player.data.m_averageRatingTopChars, fight.theirs, fight.won ? "won" : "lost",
                   player.data.m_XpLevels->m_CurrentXpLevel, player.data.m_wallet->Cash(), player.data.m_wallet->Gold(),
                   player.data.m_ownedCharacters.size(),
                   player.data.m_PlayerInventory->GetOwnedLevelUpMaterial().size());
        if (player.fights % 20 == 0) player.hands.Items().AddGacha(GachaType::DAILY, 1);
        player.hands.OpenCases();
        player.hands.Upgrade();
    }
}
